#pragma once

#include <optional>

#include "core/DictionaryWithDefault.h"
#include "definitions/Definition.h"
#include "engine/language/DateTime.h"
#include "engine/math/Vector2.h"
#include "engine/values/Ref.h"
#include "model/StateFacts.h"
#include "model/cards/CardInventoryState.h"
#include "model/map/IntVector2.h"
#include "net/NetworkItem.h"
#include "protocol/Squads.h"

class IncomingAttack;
class Squad;

/// For s_dialog_squad_overview: one of the player's squads, or any other that the server is asked
/// about by its id.
struct SquadOverviewDialogParameters {
  Ref<::Squad> Squad;
  std::string SquadId;
  bool operator==(const SquadOverviewDialogParameters&) const = default;
};

/// Up to six monsters and the commander who leads them, each in a place of the grid. SquadState
/// keeps the player's and those that attack him; others are made to be shown or compared.
class Squad : public NetworkItem {
 public:
  /// One of the player's.
  explicit Squad(const Server::Squad& record);
  /// As it fought, or as it was shared. Its cards are kept among those that are only shown.
  explicit Squad(const Server::BattleSquad& squad);
  /// On its way to attack the player, who sees its commander at most.
  explicit Squad(const IncomingAttack& attack);
  explicit Squad(const Server::EnemySquadDetails& details);
  /// Remembers how a squad was before it is edited: nobody's, and without real cards.
  Squad(const Squad& other);

  std::string SquadId;   // of an enemy: of his march
  std::string PlayerId;  // the owner
  std::string BaseId;    // where it belongs; empty for all but the player's own
  std::string Name;      // given by the player; may be empty
  SquadStates State{};
  DictionaryWithDefault<SquadGridTypes, std::string> SquadCards;  // ids of cards, of filled slots
  IntVector2 Destination;                                         // or where it stands
  Vector2 MapLocation;
  Entities CityEntity{};  // the building at which it fought, for battles in a city
  OptionalRecord<Server::Task> CurrentTask;
  std::int32_t SquadIndex = 0;  // its place among the player's squads
  bool RealSquad = false;       // its cards are the player's own, not those that are only shown
  bool IsInArena = false, IsSpecialArenaSquad = false;
  bool IsFocus = false;  // of the army page
  bool IsEnemySquad = false;
  Commanders FakeCommander{};      // of an enemy whose cards are hidden
  bool SelectedForAttack = false;  // by the dialog that sends squads out
  std::string StationedBaseId;     // where it stands, if at another base than its own
  Entities StationedBaseType{};

  void Refresh(const Server::Squad& record);
  Server::Squad ToServerSquad() const;

  bool IsActive() const;
  bool IsMoving() const;
  /// It marches, also to where it will stay and defend.
  bool IsOnItsWay() const;
  bool CanCancel() const;
  bool IsForArena() const { return IsInArena || IsSpecialArenaSquad; }
  /// Where it is by now.
  Vector2 LiveLocation() const;
  /// By their places among the player's squads.
  int CompareTo(const Squad* other) const;

  /// 0 without one, and while his card is not known.
  Commanders SquadCommander() const;
  bool HasCommander() const { return SquadCommander() != Commanders(); }
  /// Name: the commander's, or that of an empty squad.
  LabelMap Labels() const;
  std::string SquadOrCommanderName() const;

  bool ContainsCard(std::string_view inventoryId) const;
  /// The commander's for a card that is not there.
  SquadGridTypes GetCardSlot(std::string_view inventoryId) const;
  /// Those that are known, in the inventory's order.
  std::vector<Ref<Monster>> GetMonsters() const;
  StateFacts::Troops GetTroopCountWithProduction() const;
  /// The commander costs nothing here.
  int GetCost() const;
  int CalculateMonsterCost(std::string_view inventoryId) const;
  /// How much it counts in a siege: each monster by its card's id.
  DictionaryWithDefault<std::string, int> CardSiegeCapability() const;
  int GetSiegeCapability() const;

  // How long it travels: where it is going, or to a place where it could go.
  TimeSpan TotalTimeToDestination, TimeLeftToDestination;
  bool TimeToDestinationValid = false;  // these two are known
  /// Asks the server where that is needed. `answered` hears when that is done, also when it failed;
  /// while another request is under way it hears nothing.
  void CalculateTimesToDestination(Vector2 customDestination, const Callback<void()>& answered);
  /// Of what it is doing now.
  void CalculateTimeLeft();
  /// By how much the price of a quick return is multiplied: 0 where it is free.
  int CalculateQuickReturnMultiplier() const;

  void CancelProduction();
  // These ask the player first.
  void CancelDeployment();
  void QuickReturn(const Callback<void()>& onRequest = {});
  static void ShowSquadOverview(const Ref<Squad>& squad);

  /// It must be home by now, though the server has not said so yet.
  void ForceReachedDestination();
  /// Its make-up has changed, and with it what its monsters are worth.
  void MarkSquadMonsterStatsAsDirty() const;

 private:
  /// What a travel time depends on.
  struct Way {
    Vector2 from, to;
    std::vector<std::string> cards;
    std::int32_t speedBonus = 0;
    bool operator==(const Way&) const = default;
  };
  Way WayTo(Vector2 destination) const;

  CardInventoryState::Group CardGroup() const {
    return RealSquad ? CardInventoryState::Group::Real : CardInventoryState::Group::Fake;
  }
  Ref<Monster> GetMonster(std::string_view inventoryId) const;
  Ref<Commander> GetCommander() const;
  void SetTimes(TimeSpan total, TimeSpan left);
  /// The server answers with the speed.
  void RequestSpeed(const Way& way, const Callback<void()>& answered);
  void SquadMoveSpeedResultReceived(const Server::CalculateSquadMoveSpeedResponse& response);

  bool isRequestingTime_ = false;
  std::optional<Way> way_;  // to which the times belong; none for those of a task
};
