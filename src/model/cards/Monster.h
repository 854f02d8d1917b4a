#pragma once

#include "engine/language/StableSort.h"
#include "model/cards/Card.h"

class CardStatsBreakdown;
struct CardDetailStat;
struct MonsterDefinition;
struct MonsterSortParams;
enum class Monsters : std::int32_t;
enum class MonsterTypes : std::int32_t;
namespace Server {
struct Auction;
struct BattleSquadSlot;
struct CalculateStartingStatsResponse;
struct SpendStatPoints;
}  // namespace Server

/// A monster card. Where its kind has no definition, it stays without texts and figures.
class Monster : public Card {
 public:
  explicit Monster(const Server::Card& record, bool fakeCard = false);
  /// As it fought in a squad, or as it was shared.
  Monster(const Server::BattleSquadSlot& slot, const std::string& squadId, bool isSnapshot);
  /// For sale.
  explicit Monster(const Server::Auction& auction);
  /// Any of that kind, as it comes to players.
  explicit Monster(Monsters kind);
  ~Monster();

  /// What a card pack may hold.
  static Ref<Monster> InPack(Monsters kind, bool isNew);
  /// A fake one to try things with. It has all skills of its kind: at level 0 where the source has
  /// none.
  static Ref<Monster> CopyOf(const Monster& source);

  MonsterTypes Race{};
  Ref<CardStatsBreakdown> StatsBreakdown;  // none for a card as it fought

  Monsters CardId() const { return Monsters(UniqueCardId); }
  Ref<MonsterDefinition> Definition() const;
  /// Of its definition; 0 where that has none.
  float GetStat(::Stats stat) const;

  void Refresh(const Server::Card& record) override;
  CardTypes GetCardType() const override;
  std::optional<Prerequisite> GetResearchBuildingPrerequisite() const override;
  bool LevelUnlocksSkill(int level) const override;

  /// How much the monster counts in a siege.
  int GetSiegeCapability() const;
  CardDetailStat GetSingleStatBreakdown(::Stats stat) const;
  void SetStatsBreakdown(const Server::CalculateStartingStatsResponse* response);
  void ClearStatsBreakdown() { SetStatsBreakdown(nullptr); }
  void ResetStatsBreakdownToLocalData();
  /// Applies points that are about to be spent.
  void AssignStatPoints(const Server::SpendStatPoints& request);
  /// Takes all spent points back.
  void ResetStatPoints();

  /// Sorts any list of cards.
  template <class Cards>
  static void Sort(Cards& cards, const MonsterSortParams& by) {
    auto monster = [](const auto& card) { return dynamic_cast<const Monster*>(card.get()); };
    StableSort(cards, [&](const auto& a, const auto& b) {
      return SortMonsterCards(by, monster(a), monster(b));
    });
  }
  /// New cards come first. Null is a card that is no monster: it comes before all monsters, or
  /// after them where the first key descends.
  static int SortMonsterCards(const MonsterSortParams& by, const Monster* a, const Monster* b);

 private:
  void RefreshFromMonsterDefinition();
  int UnlockLevelOf(std::size_t slot) const;
};
