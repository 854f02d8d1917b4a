/*
 * Holds all squads by id: the player's own from the server's pushes, and attackers built from the
 * marches in SquadMovementState. Requests share the status Requesting: loading and configuring
 * give up if it is set, swaps and quick returns wait for it to end in AskWhenIdle, and a
 * cancellation is sent regardless. A push with a reset replaces the Squad objects, so whatever
 * waits or expects an answer keeps ids and looks the squads up again.
 */
#include "model/squads/SquadState.h"

#include <algorithm>
#include <array>
#include <numeric>

#include "engine/objects/Members.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/SquadStates.h"
#include "model/StateFacts.h"
#include "model/bases/SquadMovementState.h"
#include "model/player/PrerequisiteProgress.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "net/ServerTime.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(SquadState)

Global<Event<const Server::UpdateSquadStates&>> SquadState::_onUpdateSquadStates;

namespace {

/// The troops of each squad that has cards of the player.
std::vector<int> TroopsOf(const DictionaryWithDefault<std::string, Ref<Squad>>& squads) {
  // The leading 0 keeps the list from being empty, for which std::ranges::max is undefined; it
  // changes neither the sum nor the maximum.
  std::vector<int> troops = {0};
  for (const auto& [id, squad] : squads) {
    if (squad->RealSquad) troops.push_back(squad->GetTroopCountWithProduction().count);
  }
  return troops;
}

/// The news may still be on their way.
bool HasArrived(const Squad& squad) {
  return squad.CurrentTask && ServerTime::HasUnixTimeBeenPassed(squad.CurrentTask->endTime);
}

// Asked before the order is accepted and again after waiting, since the squad may get home in
// between.
bool CanHurryHome(const Squad& squad) {
  return squad.State == SquadStates::Returning && !HasArrived(squad);
}

}  // namespace

void SquadState::OnCreate() {
  ServerStateBase::OnCreate();
  // These callbacks look into Squads whenever they are asked, so they hold no copy that would need
  // updating. An unknown id gives zero troops.
  StateFacts::TroopsOfSquad = {this, [this](const std::string& id) {
                                 const Ref<Squad> squad = Squads[id];
                                 return squad ? squad->GetTroopCountWithProduction()
                                              : StateFacts::Troops();
                               }};
  // One requirement takes the sum over the squads, the other the largest of them: with 120 and 80
  // troops they get 200 and 120.
  PrerequisiteProgress::Counts.Set(PrerequisiteTypes::TotalMonsterCount,
                                   {this, [this](const Prerequisite&) {
                                      const std::vector<int> troops = TroopsOf(Squads);
                                      return std::accumulate(troops.begin(), troops.end(), 0);
                                    }});
  PrerequisiteProgress::Counts.Set(
      PrerequisiteTypes::SquadMonsterCount,
      {this, [this](const Prerequisite&) { return std::ranges::max(TroopsOf(Squads)); }});
}

void SquadState::OnEnable() {
  Listen(GameServer4X::_onUpdateSquadStates, &SquadState::LoadSquadState);
  Listen(SquadMovementState::OnIncomingAttacksUpdated, &SquadState::OnIncomingAttacksUpdated);
}

void SquadState::ResetState() { Squads.Clear(); }

void SquadState::LoadSquadState(const Server::UpdateSquadStates& update) {
  if (update.reset) {
    ResetState();
    // The reset has also removed the attackers, which this push doesn't bring back.
    SquadMovementState::Instance->RequestAttacksAgain();
  }
  for (const Server::Squad& record : update.squads) {
    if (const Ref<Squad> known = Squads[record.squadId]) {
      // Refreshed in place, so that pages holding a Ref stay up to date. Squads that the push
      // doesn't name stay as they are unless it resets.
      known->Refresh(record);
    } else {
      Squads.Set(record.squadId, New<Squad>(record));
    }
  }
  SetStatus(StateStatus::Idle);
  // Told last, when Squads is complete and a listener may already send a new request.
  _onUpdateSquadStates(update);
}

void SquadState::OnIncomingAttacksUpdated(const std::vector<std::string>& removedAttacks) {
  for (const std::string& id : removedAttacks) Squads.Remove(id);
  for (const auto& [id, attack] : SquadMovementState::Instance->IncomingAttacks) {
    // Attackers are built anew each time, so a Ref taken earlier no longer follows the one in
    // Squads.
    Squads.Set(id, New<Squad>(*attack));
  }
}

std::vector<Ref<Squad>> SquadState::GetSquadsInBase(std::string_view baseId) const {
  std::vector<Ref<Squad>> found;
  for (const auto& [id, squad] : Squads) {
    if (squad->BaseId == baseId) found.push_back(squad);
  }
  return found;
}

Ref<Squad> SquadState::GetSquadContainingCard(std::string_view inventoryId) const {
  return Squads.FindValue([&](const Ref<Squad>& squad) {
    // A card that sits only in an arena squad counts as being in none.
    return !squad->IsForArena() && squad->ContainsCard(inventoryId);
  });
}

// Whoever gets true has taken the status and must see to it that it returns to Idle, or later
// requests are refused or wait forever.
bool SquadState::BeginRequest() {
  if (Status() == StateStatus::Requesting) return false;
  SetStatus(StateStatus::Requesting);
  return true;
}

void SquadState::RequestSquadState() {
  if (!BeginRequest()) return;
  GameServer4X::Send(Server::RequestSquads(), {this, [this](int, int status) {
                                                 // Else the push has said so, or will.
                                                 if (!IsHandled(status))
                                                   SetStatus(StateStatus::Idle);
                                               }});
}

void SquadState::RequestConfigureSquads(const std::vector<Server::Squad>& squads,
                                        const Callback<void(int status)>& answered) {
  // When nothing is sent, `answered` is not called either.
  if (squads.empty() || !BeginRequest()) return;
  Server::ConfigureSquads request;
  for (const Server::Squad& squad : squads) {
    request.squads.push_back({.squadId = squad.squadId,
                              .cards = squad.cards,
                              .name = squad.name,
                              .baseId = squad.baseId});
  }
  // Why one can't fight in the arena, its page says itself.
  const bool isForArena = std::ranges::any_of(squads, [](const Server::Squad& squad) {
    return squad.isInArena || squad.isSpecialArenaSquad;
  });
  GameServer4X::Send(request, {this, [this, answered, isForArena](int, int status) {
                                 // Has to come before RequestSquadState below, which would
                                 // otherwise find the status still taken and do nothing.
                                 SetStatus(StateStatus::Idle);
                                 answered(status);
                                 // Those that were lost are sent again.
                                 if (IsRefused(status) && !isForArena) {
                                   RefusalMessage::ShowIfRefused(status);
                                 }
                                 // The player's pages already show them as he wanted them.
                                 if (!IsHandled(status)) RequestSquadState();
                               }});
}

void SquadState::SetBusy(const std::vector<std::string>& ids, bool busy) const {
  for (const std::string& id : ids) {
    const Ref<Squad> squad = Squads[id];
    // Squads that have gone meanwhile are skipped.
    if (squad) busy ? squad->NetworkUpdateRequested() : squad->NetworkUpdateReceived();
  }
}

/// All squads may be sent anew meanwhile, so it goes by their ids.
Task SquadState::AskWhenIdle(std::vector<std::string> ids, Callback<bool(const Squad&)> isMeant,
                             Callback<void(const AckHandler&)> send) {
  SetBusy(ids, true);
  co_await Until([&] { return Status() != StateStatus::Requesting; });
  // Holds copies, because the acknowledgement uses it after this coroutine has ended.
  const auto areStillMeant = [this, ids, isMeant] {
    return std::ranges::all_of(ids, [&](const std::string& id) {
      const Ref<Squad> squad = Squads[id];
      return squad && isMeant(*squad);
    });
  };
  const bool isStillMeant = areStillMeant();
  // Set once more, since a reset during the wait may have put new objects, without the mark, in
  // place of the old ones. If the order no longer makes sense the mark is taken off instead.
  SetBusy(ids, isStillMeant);
  if (!isStillMeant) co_return;
  // Nothing is awaited between the end of the wait and this line, so no other request can take the
  // status first.
  SetStatus(StateStatus::Requesting);
  send({this, [=, this](int, int status) {
          SetStatus(StateStatus::Idle);
          SetBusy(ids, false);
          // A refusal is of no interest once a squad is gone or no longer fits the order, for
          // example because it got home in the meantime.
          if (areStillMeant()) RefusalMessage::ShowIfRefused(status);
        }});
}

void SquadState::RequestSwapSquads(const Squad& squad1, const Squad& squad2) {
  const Server::RequestSwapSquads request{.firstSquadId = squad1.SquadId,
                                          .secondSquadId = squad2.SquadId};
  // The bases show whether the swap took place: squads at A and B are at B and A afterwards.
  const auto homes = [this, first = squad1.SquadId, second = squad2.SquadId] {
    const Ref<Squad> one = Squads[first], other = Squads[second];
    return std::pair(one ? one->BaseId : "", other ? other->BaseId : "");
  };
  const auto send = [=, this](const AckHandler& answered) {
    // `before` is read at the moment of sending, so changes during the wait don't pass for the
    // result of this swap.
    GameServer4X::Send(request, {this, [=, before = homes()](int messageId, int status) {
                                   answered(messageId, WithResult(status, homes() != before));
                                 }});
  };
  // Any state will do for a swap; both squads just have to exist still.
  StartTask(AskWhenIdle({squad1.SquadId, squad2.SquadId},
                        {kNoOwner, [](const Squad&) { return true; }}, {kNoOwner, send}));
}

void SquadState::RequestSquadQuickReturn(const Squad& squad, const Callback<void()>& onRequest) {
  const auto order = PlayerOrder::Of<Server::SquadQuickReturn>(squad.SquadId);
  if (order.IsOpen() || !CanHurryHome(squad)) return;
  // `open` is not used inside, but as long as the callback holds it the order counts as open, so a
  // second tap during the wait is turned away above.
  const auto send = [=, open = order.KeepOpen(), id = squad.SquadId](const AckHandler& answered) {
    onRequest();
    GameServer4X::Send(Server::SquadQuickReturn{.squadId = id}, order.UntilAnswered(answered));
  };
  StartTask(AskWhenIdle({squad.SquadId}, &CanHurryHome, {kNoOwner, send}));
}

void SquadState::RequestSquadCancelAction(Squad& squad) {
  const auto order = PlayerOrder::Of<Server::SquadCancelAction>(squad.SquadId);
  if (order.IsOpen() || !squad.CanCancel()) return;
  // The order is moot if the squad is gone, can't be cancelled any more or has reached its target.
  // Arrival counts only while deploying, as a reinforcing squad can still be called back from
  // where it stands.
  const auto isOver = [this, id = squad.SquadId] {
    const Ref<Squad> now = Squads[id];
    return !now || !now->CanCancel() || (now->State == SquadStates::Deploying && HasArrived(*now));
  };
  GameServer4X::Send(Server::SquadCancelAction{.squadId = squad.SquadId},
                     order.UntilAnswered(squad, RefusalMessage::UnlessOver({this, isOver})));
}
