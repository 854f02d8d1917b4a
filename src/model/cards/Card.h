#pragma once

#include <optional>

#include "definitions/Definition.h"
#include "definitions/Prerequisite.h"
#include "engine/language/DateTime.h"
#include "engine/math/Vector2.h"
#include "model/cards/BattleSkill.h"

class Squad;
enum class CardTypes : std::int32_t;
enum class CommanderStates : std::int32_t;
enum class Rarities : std::int32_t;
enum class Resources : std::int32_t;
enum class SquadStates : std::int32_t;
namespace Server {
struct Card;
struct ProduceMonsters;
}  // namespace Server

/// One card: a monster or a commander. It is the player's own, as the server told of it last, or
/// one that is only shown. Stamina and production go on by themselves until the next record.
class Card : public NetworkItem {
 public:
  virtual ~Card();

  std::string InventoryId;        // of the card itself, by which the inventory and squads know it
  std::int32_t UniqueCardId = 0;  // its kind: one of Monsters or of Commanders
  std::string SquadId;            // as the server's record says; empty for none
  LabelMap Labels;
  Rarities CardRarity{};
  StatMap Stats;
  ImageMap Images;
  std::vector<Ref<BattleSkill>> Skills;     // by skill slot
  CommanderStates CommanderState{};         // of commanders
  std::vector<Prerequisite> Prerequisites;  // of commanders that are locked
  bool IsNew = false;                       // newly revealed
  bool IsFake = false;                      // only shown, in CardInventoryState::Group::Fake
  bool IsSnapshot = false;                  // as it was in a battle
  bool IsFavourite = false;
  bool IsAuctionCard = false;
  DateTime ProductionStartTime, ProductionEndTime;  // of troops
  DateTime LastStaminaUpdate;                       // when the stamina was exact
  DateTime StaminaMaxTime;                          // when it will be full

  virtual void Refresh(const Server::Card& record) = 0;
  virtual CardTypes GetCardType() const = 0;
  bool IsSameThing(const Card& other) const {
    return InventoryId == other.InventoryId && UniqueCardId == other.UniqueCardId;
  }

  int TroopCount() const;
  int TroopsInProduction() const;
  /// As the client predicts it; 0 after every record of the server.
  int FinalTroopCount() const;

  /// The squad that it is in, but for those of the arena.
  Ref<::Squad> Squad() const;
  bool IsInSquad() const { return bool(Squad()); }
  /// -1 in no squad.
  int SquadIndex() const;
  /// Invalid in no squad.
  SquadStates State() const;
  std::string BaseId() const;
  std::string BaseName() const;
  /// Its squad is the local player's.
  bool IsPlayers() const;
  /// Its squad's base is an ark that is not at home.
  bool BaseIsAway() const;
  bool AwayFromBase() const;

  float StaminaCap() const;
  /// Counts what was regained since; call it before showing stamina.
  void UpdateStaminaValue();
  float MillisecondsPerStaminaPoint() const;
  /// Points, however full it is.
  float PredictStaminaRecovery(TimeSpan duration) const;
  /// Of a march so far over the map.
  static float CalculateStaminaCost(float distance);
  /// Below 0 where the march takes more than there is.
  int PredictStaminaOnArrival(Vector2 deployment, TimeSpan travelTime);

  /// The building that its race needs; none where it needs none.
  virtual std::optional<Prerequisite> GetResearchBuildingPrerequisite() const { return {}; }
  bool AvailableForUseInSquads() const;
  /// A level of the first skill that opens another slot.
  virtual bool LevelUnlocksSkill(int /*level*/) const { return false; }

  /// Applies a production that was just ordered. The costs are those of all troops, with the time
  /// in seconds as Duration.
  void PredictProduction(const Server::ProduceMonsters& request,
                         const DictionaryWithDefault<Resources, std::int32_t>& resourceCosts);
  /// The server refused what was ordered: shows again what it told last.
  void TakeBackProduction();
  void CancelProduction();
  /// Puts the player's mark on the card, which shows at once.
  void SetFavourite(bool favourite);

 protected:
  Card() = default;
  /// The figures of the server's record over those of the definition.
  void RefreshStats(const Server::Card& record);

 private:
  struct Production {
    float troops = 0, finalCount = 0;
    DateTime end;
  };
  Production ShownProduction() const;
  void Show(const Production& production);
  void Foretell(int troops, DateTime end);

  Production told_;      // by the server's last record
  Production expected_;  // that, or what was ordered since: what a refused cancellation leaves
};
