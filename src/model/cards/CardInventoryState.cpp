/*
 * Keeps the player's cards as the server's pushes tell of them, with indexes by id, by kind and by
 * skill that have to change together. A push goes through UpdateInventoryState, which adds or
 * refreshes cards, removes others, raises the event and then lets waiting discards go on. Cards
 * that are only shown live in maps of their own, which pushes don't touch. Discards go out in
 * batches, and the next batch is set off by the push or by the acknowledgement, so both paths work
 * on the same begin and end of a Discard.
 */
#include "model/cards/CardInventoryState.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "diagnostics/VNOutput.h"
#include "engine/language/Format.h"
#include "engine/language/Numbers.h"
#include "engine/objects/Members.h"
#include "enums/CommanderStates.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/Stats.h"
#include "model/StateFacts.h"
#include "model/cards/CardStatsBreakdown.h"
#include "model/entities/Entity.h"
#include "model/player/PrerequisiteProgress.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(CardInventoryState)

Global<Event<const Server::UpdateInventoryState&>> CardInventoryState::_onUpdateInventoryState;
Global<Event<const Server::CardBundlePreview&>> CardInventoryState::_onUpdateCardBundlePreview;
Global<Event<const Server::Card&>> CardInventoryState::_onDiscardedCard;

namespace {

// An order to discard 25 cards goes out as messages of 10, 10 and 5.
constexpr std::size_t kMaxDiscardBatchSize = 10;

/// A level of 0 is reached by everything that is there.
bool HasLevel(const Card& card, const Prerequisite& prerequisite) {
  return RoundToInt(card.Stats[Stats::Level]) >= std::max(prerequisite.level, 1);
}

template <class Kind>
bool IsAnyOr(Kind wanted, Kind kind) {
  // The zero value of a kind means that the prerequisite names none, and then every card fits.
  return wanted == Kind() || wanted == kind;
}

/// How many of the cards fit.
template <class Cards, class Fits>
int Count(const Cards& cards, Fits fits) {
  return int(std::ranges::count_if(cards, [&](const auto& entry) { return fits(*entry.value); }));
}

}  // namespace

void CardInventoryState::OnCreate() {
  ServerStateBase::OnCreate();
  // Answers for the player's own monsters only; a skill that none of them has gives no owner.
  StateFacts::OwnerOfSkill = {
      this, [this](const std::string& skillId) -> std::optional<StateFacts::SkillOwner> {
        const Ref<Monster> owner = monsterBySkillId_[skillId];
        if (!owner) return {};
        return StateFacts::SkillOwner{owner->Race, owner->CardRarity};
      }};
  CountForPrerequisites();
}

void CardInventoryState::OnEnable() {
  Listen(GameServer4X::_onUpdateInventoryState, &CardInventoryState::UpdateInventoryState);
  Listen(GameServer4X::_onUpdateDiscardedCards, &CardInventoryState::UpdateDiscardedCards);
  Listen(GameServer4X::_onCardBundlePreview, &CardInventoryState::OnCardPreviewResult);
  Listen(GameServer4X::_onCalculateStartingStats,
         &CardInventoryState::OnCalculateStartingStatsResponse);
  Listen(GameServer4X::_onInvalidateMonsterStats, &CardInventoryState::OnInvalidateMonsterStats);
}

void CardInventoryState::CountForPrerequisites() {
  PrerequisiteProgress::Counts.Set(PrerequisiteTypes::MonsterLevel,
                                   {this, [this](const Prerequisite& wanted) {
                                      return Count(monsters_, [&](const Monster& monster) {
                                        return IsAnyOr(wanted.monsterId, monster.CardId()) &&
                                               HasLevel(monster, wanted);
                                      });
                                    }});
  PrerequisiteProgress::Counts.Set(PrerequisiteTypes::CommanderLevel,
                                   {this, [this](const Prerequisite& wanted) {
                                      return Count(commanders_, [&](const Commander& commander) {
                                        // Commanders in the collection that aren't hired don't
                                        // count, whatever their level.
                                        return commander.CommanderState == CommanderStates::Hired &&
                                               IsAnyOr(wanted.commanderId, commander.CardId()) &&
                                               HasLevel(commander, wanted);
                                      });
                                    }});
  PrerequisiteProgress::Counts.Set(
      PrerequisiteTypes::MonsterSkillLevel,
      {this, [this](const Prerequisite& wanted) {
         int count = 0;
         for (const auto& [id, monster] : monsters_) {
           // Counts skills, not monsters: one monster with two fitting skills adds 2. A skill
           // without an entity is passed over.
           count += int(std::ranges::count_if(monster->Skills, [&](const Ref<BattleSkill>& skill) {
             const Ref<Entity> entity = skill->Entity();
             return entity && entity->Level >= std::max(wanted.level, 1) &&
                    IsAnyOr(std::int32_t(wanted.skillType), std::int32_t(entity->Type));
           }));
         }
         return count;
       }});
}

// Discards and preview requests that are under way are not dropped here, so their answers still
// find their entries in discards_ and awaitedPreviews_.
void CardInventoryState::ResetState() {
  commanders_.Clear();
  commandersByType_.Clear();
  monsters_.Clear();
  monstersByType_.Clear();
  monsterBySkillId_.Clear();
  CardsAddedLastUpdate.clear();
  fakeCommanders_.Clear();
  fakeMonsters_.Clear();
  fakeMonsterBySkillId_.Clear();
}

const CardInventoryState::Monsters& CardInventoryState::GetMonsters(Group group) const {
  return group == Group::Real ? monsters_ : fakeMonsters_;
}

const CardInventoryState::Commanders& CardInventoryState::GetCommanders(Group group) const {
  return group == Group::Real ? commanders_ : fakeCommanders_;
}

Ref<Card> CardInventoryState::GetCard(const std::string& inventoryId) const {
  if (const Ref<Monster> monster = monsters_[inventoryId]) return monster;
  return commanders_[inventoryId];
}

std::vector<Ref<Card>> CardInventoryState::GetCards(
    const std::vector<std::string>& inventoryIds) const {
  std::vector<Ref<Card>> cards;
  for (const std::string& id : inventoryIds) {
    if (const Ref<Card> card = GetCard(id)) cards.push_back(card);
  }
  return cards;
}

Ref<Monster> CardInventoryState::GetMonsterBySkillId(std::string_view skillId, Group group) const {
  return (group == Group::Real ? monsterBySkillId_ : fakeMonsterBySkillId_)[skillId];
}

void CardInventoryState::KeepFake(const Ref<Monster>& card) {
  fakeMonsters_.Set(card->InventoryId, card);
}

void CardInventoryState::KeepFake(const Ref<Commander>& card) {
  fakeCommanders_.Set(card->InventoryId, card);
}

Ref<Monster> CardInventoryState::AddFakeMonster(const Monster& source) {
  const Ref<Monster> copy = Monster::CopyOf(source);
  KeepFake(copy);
  // KeepFake enters the card by its id alone. The skills are entered here, so that
  // GetMonsterBySkillId finds the copy in the Fake group.
  for (const Ref<BattleSkill>& skill : copy->Skills) {
    fakeMonsterBySkillId_.Set(skill->EntityId(), copy);
  }
  return copy;
}

void CardInventoryState::MarkMonsterStatsAsDirty(const std::vector<std::string>& inventoryIds) {
  for (const std::string& id : inventoryIds) {
    if (const Ref<Monster> monster = monsters_[id]) monster->ResetStatsBreakdownToLocalData();
  }
}

void CardInventoryState::UpdateInventoryState(const Server::UpdateInventoryState& update) {
  CardsAddedLastUpdate.clear();
  for (const Server::Card& card : update.cardsAdded) {
    if (AddCardToInventory(card)) CardsAddedLastUpdate.insert(card.id.value_or(""));
  }
  // Removals come after additions: a card that one push names in both lists ends up removed,
  // though its id stays in CardsAddedLastUpdate.
  for (const std::string& id : update.cardsRemoved) RemoveCardFromInventory(id);
  SetStatus(StateStatus::Idle);
  _onUpdateInventoryState(update);
  // Has to follow SetStatus(Idle), since sending the next batch sets Requesting, which Idle would
  // otherwise overwrite. Listeners have heard of the removal by then.
  GoOnWithDiscards(update.cardsRemoved);
}

void CardInventoryState::Forget(const std::string& inventoryId) {
  // Takes the way of a server's push, so the indexes, the listeners and waiting discards all learn
  // of it. For an id that isn't there, no event is raised. CardsAddedLastUpdate is emptied as with
  // any push.
  if (GetCard(inventoryId)) UpdateInventoryState({.cardsRemoved = {inventoryId}});
}

void CardInventoryState::UpdateDiscardedCards(const Server::UpdateDiscardedCards& update) {
  for (const Server::Card& card : update.cardsDiscarded) {
    // The record is applied like one of a push, so a card that isn't in the inventory yet is
    // added. No event comes for a monster of unknown kind.
    if (AddCardToInventory(card)) _onDiscardedCard(card);
  }
}

bool CardInventoryState::AddCardToInventory(const Server::Card& record) {
  if (record.isCommander) {
    AddCommander(record);
    return true;
  }
  // AddMonster reads the definition of a new monster to find its family, so a kind without one has
  // to be turned away before. Commanders are not checked.
  if (!GameDefinitions::Monsters[::Monsters(record.cardId)]) {
    VNOutput::LogError(
        Format("Card {0} is of the unknown kind {1}", record.id.value_or(""), record.cardId));
    return false;
  }
  AddMonster(record);
  return true;
}

void CardInventoryState::AddCommander(const Server::Card& record) {
  const std::string id = record.id.value_or("");
  if (const Ref<Commander> known = commanders_[id]) {
    // The known object is refreshed and not replaced, so every Ref to it that is held elsewhere
    // shows the new record.
    known->Refresh(record);
    return known->NetworkUpdateReceived();
  }
  const auto commander = New<Commander>(record);
  commanders_.Set(id, commander);
  commandersByType_.Set(commander->CardId(), commander);
}

void CardInventoryState::AddMonster(const Server::Card& record) {
  const std::string id = record.id.value_or("");
  Ref<Monster> monster = monsters_[id];
  const bool isKnown = bool(monster);
  if (isKnown) {
    // Has to come before Refresh. Afterwards the monster has the skills of the new record, and ids
    // that it lost could no longer be found to take them out of the index.
    ForgetSkills(*monster);
    monster->Refresh(record);
  } else {
    monster = New<Monster>(record);
    monsters_.Set(id, monster);
    // A kind and its variants share one list, under the kind that they vary. A monster enters it
    // once, when it is new; a refresh leaves the list alone.
    const ::Monsters family = monster->Definition()->VariantBase;
    if (!monstersByType_.ContainsKey(family)) monstersByType_.Set(family, {});
    monstersByType_.Find(family)->push_back(monster);
  }
  for (const Ref<BattleSkill>& skill : monster->Skills) {
    monsterBySkillId_.Set(skill->EntityId(), monster);
  }
  // Comes once the skills are indexed again, so that whatever it sets off can find the monster by
  // them.
  if (isKnown) monster->NetworkUpdateReceived();
}

void CardInventoryState::RemoveCardFromInventory(const std::string& inventoryId) {
  // The local Ref keeps the card alive while it is taken out of the maps, and ForgetSkills and the
  // family list still need it. An id that neither map knows changes nothing.
  if (const Ref<Commander> commander = commanders_[inventoryId]) {
    // Another card of his kind may have come in the same push.
    if (commandersByType_[commander->CardId()] == commander) {
      commandersByType_.Remove(commander->CardId());
    }
    commanders_.Remove(inventoryId);
  } else if (const Ref<Monster> monster = monsters_[inventoryId]) {
    ForgetSkills(*monster);
    if (auto* family = monstersByType_.Find(monster->Definition()->VariantBase)) {
      std::erase(*family, monster);
    }
    monsters_.Remove(inventoryId);
  }
}

void CardInventoryState::ForgetSkills(const Monster& monster) {
  for (const Ref<BattleSkill>& skill : monster.Skills) {
    const Ref<Monster> owner = monsterBySkillId_[skill->EntityId()];
    // Another card may have got the skill in the same push.
    if (owner.get() == &monster) monsterBySkillId_.Remove(skill->EntityId());
  }
}

void CardInventoryState::OnCardPreviewResult(const Server::CardBundlePreview& result) {
  std::vector<Ref<Card>> cards;
  for (const Server::CardDrawChances& one : result.cards) {
    cards.push_back(Monster::InPack(one.cardId, one.newCard));
  }
  // Replaces what was known of this bundle, and does so before the event, so that listeners can
  // read the cards from CardBundlePreviews.
  CardBundlePreviews.Set(result.storeBundleId, std::move(cards));
  _onUpdateCardBundlePreview(result);
}

void CardInventoryState::OnCalculateStartingStatsResponse(
    const Server::CalculateStartingStatsResponse& response) {
  // Figures that count points as spent don't become the monster's breakdown. An answer for a
  // monster that has left the inventory is dropped as well.
  if (response.pointsSpent) return;
  const Ref<Monster> monster = monsters_[response.cardId.value_or("")];
  if (monster) monster->SetStatsBreakdown(&response);
}

void CardInventoryState::OnInvalidateMonsterStats(const Server::InvalidateMonsterStats& update) {
  for (const auto& [id, monster] : monsters_) {
    // A breakdown that is local already has no figures of the server to lose, and other races keep
    // theirs.
    if (monster->StatsBreakdown->IsLocal() || !std::ranges::count(update.races, monster->Race)) {
      continue;
    }
    monster->ResetStatsBreakdownToLocalData();
  }
}

/// Whoever waits for the cards hears, too, that none will come.
void CardInventoryState::RequestCardPreviews(StoreBundles bundle) {
  // While a bundle is awaited, further requests for it send nothing; their callers hear the event
  // of the first.
  if (!awaitedPreviews_.insert(bundle).second) return;
  const auto answered = [this, bundle](int, int status) {
    awaitedPreviews_.erase(bundle);
    // If the request is granted, OnCardPreviewResult stores the cards and raises the event. After
    // a refusal the event carries the bundle's id without cards, and CardBundlePreviews stays as
    // it was.
    if (!IsRefused(status)) return;
    _onUpdateCardBundlePreview(Server::CardBundlePreview{.storeBundleId = bundle});
  };
  GameServer4X::Send(
      Server::RequestCardBundlePreview{.storeBundleId = bundle},
      IfCutOff({this, [this, bundle] { RequestCardPreviews(bundle); }}, {this, answered}));
}

void CardInventoryState::RequestDiscardCards(const std::vector<std::string>& inventoryIds,
                                             const Callback<void(bool)>& answered) {
  if (inventoryIds.empty()) return;
  discards_.push_back(New<Discard>(inventoryIds, answered));
  SendDiscards(discards_.back());
}

void CardInventoryState::SendDiscards(const Ref<Discard>& discard) {
  // Moves on to the ids after the last batch. Of 25 ids the ranges are 0 to 10, 10 to 20 and 20 to
  // 25, with the end excluded. Call it only while end is below the number of ids, or the message
  // would be empty.
  discard->begin = discard->end;
  discard->end = std::min(discard->begin + kMaxDiscardBatchSize, discard->ids.size());
  const auto ids = discard->ids.begin();
  SetStatus(StateStatus::Requesting);
  GameServer4X::Send(
      Server::DiscardCards{.inventoryIds = {ids + std::ptrdiff_t(discard->begin),
                                            ids + std::ptrdiff_t(discard->end)}},
      {this, [this, discard, begin = discard->begin, end = discard->end](int, int told) {
         // The result also takes in whether any card of this very batch is still in the inventory,
         // not just what the server's status says.
         const int status = WithResult(told, !HasAnyOf(*discard, begin, end));
         OnDiscardsAnswered(discard, end, IsHandled(status));
         RefusalMessage::ShowIfRefused(status);
       }});
}

bool CardInventoryState::HasAnyOf(const Discard& discard, std::size_t begin,
                                  std::size_t end) const {
  return std::ranges::any_of(std::span(discard.ids).subspan(begin, end - begin),
                             [this](const std::string& id) { return bool(GetCard(id)); });
}

/// Whichever comes first, the cards' removal or the acknowledgement, sends the next ones.
void CardInventoryState::GoOnWithDiscards(const std::vector<std::string>& removedCards) {
  // Goes over a copy, so that the loop holds even if discards_ changes while a batch is being
  // sent.
  for (const Ref<Discard>& discard : std::vector(discards_)) {
    const auto sent =
        std::span(discard->ids).subspan(discard->begin, discard->end - discard->begin);
    // One removed card of the batch is enough. Sending moves the range on, so a later push with
    // the rest of the same batch no longer matches and sends nothing twice.
    const bool isDone = std::ranges::find_first_of(sent, removedCards) != sent.end();
    // The last batch is left to its acknowledgement, as the caller gets his answer only from
    // OnDiscardsAnswered.
    if (isDone && discard->end < discard->ids.size()) SendDiscards(discard);
  }
}

void CardInventoryState::OnDiscardsAnswered(const Ref<Discard>& discard, std::size_t end,
                                            bool success) {
  if (!std::ranges::count(discards_, discard)) return;  // has failed before
  if (success && end < discard->ids.size()) {
    // If the two ends differ, the push was quicker and the next batch is out already. Of 25 ids,
    // the answer to the first batch has end 10: with discard->end still 10 it sends the next one,
    // with 20 it does nothing.
    if (end == discard->end) SendDiscards(discard);
    return;
  }
  // Reached when the last batch is done or any batch was refused. After a refusal the remaining
  // ids are never sent, since GoOnWithDiscards no longer finds the discard.
  std::erase(discards_, discard);
  // Other discards may still be waiting, so only the last one sets Idle. A status of None is left
  // alone.
  if (discards_.empty() && Status() != StateStatus::None) SetStatus(StateStatus::Idle);
  // Comes last, when the entry is gone and the status is set, so the caller may order the next
  // discard from within his callback.
  discard->answered(success);
}
