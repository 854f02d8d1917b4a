#pragma once

#include <set>

#include "model/ServerStateBase.h"
#include "model/cards/Commander.h"
#include "model/cards/Monster.h"
#include "net/AckHandler.h"

enum class StoreBundles : std::int32_t;
namespace Server {
struct CardBundlePreview;
struct InvalidateMonsterStats;
struct UpdateDiscardedCards;
struct UpdateInventoryState;
}  // namespace Server

/// Which commanders a list shows.
enum class CommanderFilterType { All, Unlocked, Hired };

/// The player's cards, and beside them those that are only shown: of squads in battle reports, for
/// example.
class CardInventoryState : public ServerStateBase<CardInventoryState> {
 public:
  enum class Group {
    Real,  // the player's own, by their ids
    Fake   // only shown, by ids that the client has made
  };
  using Monsters = DictionaryWithDefault<std::string, Ref<Monster>>;
  using Commanders = DictionaryWithDefault<std::string, Ref<Commander>>;

  /// A push is applied.
  static Global<Event<const Server::UpdateInventoryState&>> _onUpdateInventoryState;
  static Global<Event<const Server::CardBundlePreview&>> _onUpdateCardBundlePreview;
  /// For each card that was thrown away; it is still in the inventory.
  static Global<Event<const Server::Card&>> _onDiscardedCard;

  /// What each card pack may hold, as far as it was asked for.
  DictionaryWithDefault<StoreBundles, std::vector<Ref<Card>>> CardBundlePreviews;
  /// Ids of the cards that were new or changed in the last push.
  std::set<std::string, std::less<>> CardsAddedLastUpdate;

  const Monsters& GetMonsters(Group group) const;
  const Commanders& GetCommanders(Group group) const;
  /// The player's own; none where he hasn't it. The next session has another object for it.
  Ref<Card> GetCard(const std::string& inventoryId) const;
  /// In that order; those that he hasn't are left out.
  std::vector<Ref<Card>> GetCards(const std::vector<std::string>& inventoryIds) const;
  Ref<Monster> GetMonsterBySkillId(std::string_view skillId, Group group) const;
  /// The player's own monsters of this kind and its variants.
  const std::vector<Ref<Monster>>& GetMonstersByType(::Monsters variantBase) const {
    return monstersByType_[variantBase];
  }
  /// None where the player has none of that kind.
  Ref<Commander> GetCommanderByType(::Commanders kind) const { return commandersByType_[kind]; }

  /// Keeps a card that is only shown until the session ends.
  void KeepFake(const Ref<Monster>& card);
  void KeepFake(const Ref<Commander>& card);
  /// Makes a copy of a monster and keeps that, with its skills.
  Ref<Monster> AddFakeMonster(const Monster& source);
  /// The squad of these cards has changed, and so have their stats.
  void MarkMonsterStatsAsDirty(const std::vector<std::string>& inventoryIds);

  /// It is gone, whenever the server tells that.
  void Forget(const std::string& inventoryId);
  /// `answered` hears whether all of them are gone; for none it hears nothing.
  void RequestDiscardCards(const std::vector<std::string>& inventoryIds,
                           const Callback<void(bool)>& answered);
  /// Whoever else asks meanwhile hears the same answer.
  void RequestCardPreviews(StoreBundles bundle);

  /// For lists of commanders: his own and, but for Hired, those that the player could hire, too.
  /// `isValid` has no say in All.
  std::vector<Ref<Commander>> GetCommanders(CommanderFilterType filter,
                                            const Callback<bool(const Card&)>& isValid) const;
  static bool CanAffordCommander(const CommanderDefinition& definition, int commanderPoints);
  int NumAffordableCommanders() const;
  bool CanHireACommander() const { return NumAffordableCommanders() > 0; }

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void ResetState() override;

 private:
  /// Cards that the player throws away, a few with each message.
  struct Discard {
    std::vector<std::string> ids;
    Callback<void(bool)> answered;
    std::size_t begin = 0, end = 0;  // of those that were sent last
  };

  void UpdateInventoryState(const Server::UpdateInventoryState& update);
  void UpdateDiscardedCards(const Server::UpdateDiscardedCards& update);
  void OnCardPreviewResult(const Server::CardBundlePreview& result);
  void OnCalculateStartingStatsResponse(const Server::CalculateStartingStatsResponse& response);
  void OnInvalidateMonsterStats(const Server::InvalidateMonsterStats& update);

  bool AddCardToInventory(const Server::Card& record);
  void AddCommander(const Server::Card& record);
  void AddMonster(const Server::Card& record);
  void RemoveCardFromInventory(const std::string& inventoryId);
  void ForgetSkills(const Monster& monster);

  void SendDiscards(const Ref<Discard>& discard);
  bool HasAnyOf(const Discard& discard, std::size_t begin, std::size_t end) const;
  void OnDiscardsAnswered(const Ref<Discard>& discard, std::size_t end, bool success);
  void GoOnWithDiscards(const std::vector<std::string>& removedCards);

  void CountForPrerequisites();

  Monsters monsters_, fakeMonsters_;
  Monsters monsterBySkillId_, fakeMonsterBySkillId_;
  Commanders commanders_, fakeCommanders_;
  DictionaryWithDefault<::Monsters, std::vector<Ref<Monster>>> monstersByType_;
  DictionaryWithDefault<::Commanders, Ref<Commander>> commandersByType_;
  std::vector<Ref<Discard>> discards_;
  std::set<StoreBundles> awaitedPreviews_;
};
