/*
 * Carries the player's changes to the server and keeps them visible in SquadState until the
 * server's reports agree. A change starts in drafts_, moves to sent_ with the request, and once
 * handled to taken_, where it waits for a report that matches it. Meanwhile told_ keeps what the
 * server has reported, to fall back on. After each report the layers are shown again from oldest
 * to newest, taken_, sent_, drafts_, so that the latest change wins.
 */
#include "squads/army/SquadDrafts.h"

#include <algorithm>
#include <utility>

#include "core/CoroutineUtils.h"
#include "engine/objects/Members.h"
#include "enums/SquadGridTypes.h"
#include "model/squads/SquadState.h"
#include "net/AckStatus.h"
#include "session/GameSequence.h"

MEMBERS(SquadDrafts)

Global<Event<>> SquadDrafts::Changed;

void SquadDrafts::OnCreate() {
  MonoSingleton::OnCreate();
  SquadState::_onUpdateSquadStates += {this, &SquadDrafts::OnSquadsTold};
  GameSequence::_onOrdersDropped += {this, [this] {
                                       // A sent_ left over from dropped orders would keep Send
                                       // from ever asking again.
                                       for (Drafts* all : {&drafts_, &sent_, &taken_, &told_})
                                         all->Clear();
                                     }};
}

bool SquadDrafts::Draft::operator==(const Draft& other) const {
  // The order of the entries doesn't count, so a report that lists the same slots differently
  // still matches.
  return name == other.name && std::ranges::is_permutation(cards, other.cards);
}

Ref<Squad> SquadDrafts::HolderOf(const Card& card, const Squad& forSquad) {
  return SquadState::Instance->Squads.FindValue([&](const Ref<Squad>& squad) {
    return squad->RealSquad && squad->IsForArena() == forSquad.IsForArena() &&
           squad->ContainsCard(card.InventoryId);
  });
}

void SquadDrafts::Place(const Card& card, Squad& squad, SquadGridTypes slot) {
  const Ref<Squad> from = HolderOf(card, squad);
  // Copied before anything moves, as both squads may be one. If A in slot 1 is dropped on B in
  // slot 2, slot 1 is emptied and gets B, then slot 2 gets A.
  const std::string covered = squad.SquadCards[slot];
  if (from) {
    const SquadGridTypes left = from->GetCardSlot(card.InventoryId);
    from->SquadCards.Remove(left);
    if (!covered.empty()) from->SquadCards.Set(left, covered);
  }
  squad.SquadCards.Set(slot, card.InventoryId);
  if (from) Remember(*from);
  Remember(squad);
  CardInventoryState::Instance->MarkMonsterStatsAsDirty({covered});
  Changed();
}

void SquadDrafts::Remove(const Card& card, Squad& squad) {
  if (!squad.ContainsCard(card.InventoryId)) return;
  squad.SquadCards.Remove(squad.GetCardSlot(card.InventoryId));
  Remember(squad);
  CardInventoryState::Instance->MarkMonsterStatsAsDirty({card.InventoryId});
  Changed();
}

void SquadDrafts::Rename(Squad& squad, const std::string& name) {
  if (squad.Name == name) return;
  squad.Name = name;
  Keep(squad);
}

void SquadDrafts::Keep(const Squad& squad) {
  Remember(squad);
  Changed();
}

void SquadDrafts::Remember(const Squad& squad) {
  // A draft holds the squad's whole state, not a single step, so the newer one simply replaces the
  // older.
  drafts_.Set(squad.SquadId, {squad.SquadCards, squad.Name});
  squad.MarkSquadMonsterStatsAsDirty();
}

void SquadDrafts::Send() {
  // One request at a time: while sent_ waits for its answer, further changes gather in drafts_.
  if (drafts_.empty() || !sent_.empty() || !SquadState::Instance->IsUpToDate()) return;
  std::vector<Server::Squad> records;
  for (const auto& [id, draft] : drafts_) {
    if (const Ref<Squad> squad = SquadState::Instance->Squads[id]) {
      records.push_back(squad->ToServerSquad());
    }
  }
  if (!records.empty()) sent_ = drafts_;
  drafts_.Clear();
  SquadState::Instance->RequestConfigureSquads(records, {this, &SquadDrafts::OnAnswered});
}

void SquadDrafts::Show(const Drafts& drafts) {
  for (const auto& [id, draft] : drafts) {
    if (const Ref<Squad> squad = SquadState::Instance->Squads[id]) {
      squad->SquadCards = draft.cards;
      squad->Name = draft.name;
    }
  }
}

/// Maybe how they were before the player's changes reached it.
void SquadDrafts::OnSquadsTold(const Server::UpdateSquadStates& update) {
  for (const Server::Squad& record : update.squads) {
    if (!sent_.Find(record.squadId) && !taken_.Find(record.squadId)) continue;
    const Squad& squad = *SquadState::Instance->Squads[record.squadId];
    // Must come before Show, which covers the server's version with the player's.
    told_.Set(record.squadId, {squad.SquadCards, squad.Name});
  }
  ForgetTold();
  Show(taken_);
  Show(sent_);
  Show(drafts_);
  Changed();
}

/// What was lost with the connection goes again.
void SquadDrafts::OnAnswered(int status) {
  wereRefused_ = IsRefused(status);
  for (const auto& [id, draft] : std::exchange(sent_, {})) {
    if (IsHandled(status)) taken_.Set(id, draft);
    // A newer draft of the same squad stays, as it was made on top of the lost change.
    if (IsLost(status) && !drafts_.Find(id)) drafts_.Set(id, draft);
  }
  follow_.Stop();
  // No report will confirm what was refused or lost, so the server's word is shown at once, under
  // any changes still in drafts_.
  if (!IsHandled(status)) return FollowServer();
  ForgetTold();
  follow_ = CoroutineUtils::OnceTold({this, &SquadDrafts::FollowServer},
                                     {this, [this] { return taken_.empty(); }});
}

void SquadDrafts::ForgetTold() {
  // Walks a copy, because Remove changes taken_ on the way.
  for (const auto& [id, taken] : Drafts(taken_)) {
    const Draft* told = told_.Find(id);
    if (!told || *told != taken) continue;
    taken_.Remove(id);
    // If a further change of this squad is under way, the report is kept to fall back on.
    if (!sent_.Find(id)) told_.Remove(id);
  }
}

/// From now on the server's word counts again.
void SquadDrafts::FollowServer() {
  taken_.Clear();
  Show(std::exchange(told_, {}));
  Show(sent_);
  Show(drafts_);
  Changed();
}
