/*
 * Keeps one shared record per alliance id, fed by server pushes and by answers to batched
 * requests, and works out from those records where the local player belongs. Handlers write into
 * the cached AllianceData before they settle me, own_ and the Player record, because the later
 * steps read what the earlier ones wrote. me and own_ are set and cleared together, so code that
 * has checked me may use own_. Unknown ids wait in pending_, move to inFlight_ when a poll sends
 * them, and leave it with the result, the acknowledgement or a lost connection.
 */
#include "model/alliance/AllianceState.h"

#include <algorithm>

#include "core/TimeUtils.h"
#include "engine/objects/Members.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/AlliancePermissions.h"
#include "enums/PrerequisiteTypes.h"
#include "model/notifications/NotificationState.h"
#include "model/player/OnceKnown.h"
#include "model/player/PlayerState.h"
#include "model/player/PrerequisiteProgress.h"
#include "net/GameServer4X.h"
#include "net/ServerTime.h"
#include "protocol/AllianceTrade.h"
#include "protocol/Rankings.h"

MEMBERS(AllianceState)

Global<Ref<AllianceMember>> AllianceState::me;
Global<Event<const Ref<AllianceData>&>> AllianceState::OnAllianceUpdated;
Global<Event<const Ref<AllianceData>&>> AllianceState::OnMemberListUpdated;
Global<Event<const Ref<AllianceData>&>> AllianceState::OnRequestListUpdated;
// Raised for news of the player's own alliance or membership, and also when his waiting time
// before joining another one ends.
Global<Event<>> AllianceState::OnPlayerAllianceUpdated;
Global<Event<>> AllianceState::OnPlayerJoinedAlliance;
Global<Event<>> AllianceState::OnPlayerLeftAlliance;
Global<Event<>> AllianceState::OnFormerAllianceOver;
Global<Event<>> AllianceState::OnTopAlliancesUpdated;
Global<Event<>> AllianceState::OnFindAlliancesUpdated;
Global<Event<>> AllianceState::OnRequestedAlliancesUpdated;

namespace {

// With one batch per poll and a second between polls, 45 waiting ids go out as 20, 20 and 5.
constexpr std::size_t kAlliancesPerRequest = 20;

/// Empty while the local player is not known.
std::string_view MyId() {
  // The view points into the id string of the Player record, so it is for immediate use and not
  // for keeping.
  return PlayerState::me ? std::string_view(PlayerState::me->PlayerId) : std::string_view();
}

Ref<AllianceData> MyAlliance() { return PlayerState::me ? PlayerState::me->Alliance() : nullptr; }

/// By what the server says of the player, or by the members that it names.
bool IsMine(const Server::Alliance& record) {
  if (!PlayerState::me) return false;
  const auto isMe = [](const auto& member) { return member.playerId == MyId(); };
  // Naming him as a member catches a join that the Player record does not show yet. The id catches
  // a record that no longer names him, for which UpdatePlayerAllianceState then finds no member
  // and resets his state.
  return record.allianceId == PlayerState::me->AllianceId ||
         std::ranges::any_of(record.members, isMe);
}

// Tells whether anything was removed, so that callers raise an event only for a list that changed.
bool RemoveFrom(AllianceState::Alliances& list, std::string_view allianceId) {
  return std::erase_if(list, [&](const auto& one) { return one->AllianceId == allianceId; }) > 0;
}

}  // namespace

void AllianceState::OnCreate() {
  ServerStateBase::OnCreate();
  using enum PrerequisiteTypes;
  // Membership counts as 1 or 0. Both counts are callbacks, so they read the alliance when they
  // are called and not the one known now.
  PrerequisiteProgress::Counts.Set(AllianceMembership,
                                   {this, [] { return int(bool(MyAlliance())); }});
  PrerequisiteProgress::Counts.Set(Wisdom, {this, [] {
                                              const Ref<AllianceData> alliance = MyAlliance();
                                              return alliance ? alliance->Wisdom : 0;
                                            }});
}

void AllianceState::OnEnable() {
  using Server4X = GameServer4X;
  // These handlers are wrapped by OnceKnown::Hear, while the results further down are heard
  // directly. IsMine and MyId therefore have an answer for an empty PlayerState::me.
  const auto listen = [this](auto& event, auto hear) {
    Listen(event, OnceKnown::Hear(this, hear));
  };
  listen(Server4X::_onAllianceInfo, &AllianceState::OnAllianceInfo);
  listen(Server4X::_onAllianceMemberUpdate, &AllianceState::OnAllianceMemberUpdate);
  listen(Server4X::_onAllianceRequestAdded, &AllianceState::OnAllianceRequestAdded);
  listen(Server4X::_onAllianceRequestRemoved, &AllianceState::OnAllianceRequestRemoved);
  listen(Server4X::_onAllianceMergeRequestAdded, &AllianceState::OnAllianceMergeRequestAdded);
  listen(Server4X::_onAllianceMergeRequestRemoved, &AllianceState::OnAllianceMergeRequestRemoved);
  listen(Server4X::_onUpdateAllianceTrade, &AllianceState::OnUpdateAllianceTrade);
  Listen(Server4X::_onRequestAlliancePowerBreakdownResult,
         &AllianceState::OnAlliancePowerBreakdown);
  Listen(Server4X::_onMultipleAllianceResultReceived, &AllianceState::OnMultipleAllianceResult);
  Listen(Server4X::_onCreateAllianceResultReceived, &AllianceState::OnCreateAllianceResult);
  Listen(Server4X::_onFindAlliancesResultReceived, &AllianceState::OnFindAlliancesResult);
  Listen(Server4X::_onTopAlliancesResultReceived, &AllianceState::OnTopAlliancesResult);
  StartTask(PollPendingAlliances());
}

// Clears without raising events. tradeRequestedAt_ may stay, as it is read only while
// hasRequestedTradeData_ is set. With inFlight_ empty, a late acknowledgement finds none of its
// ids there and changes nothing.
void AllianceState::ResetState() {
  hasRequestedTradeData_ = false;
  me = Ref<AllianceMember>();
  own_ = {};
  pending_.clear();
  inFlight_.clear();
  alliances_.Clear();
  TopAlliances.clear();
  FindAlliances.clear();
  RequestedAlliances.clear();
}

Ref<AllianceData> AllianceState::Find(std::string_view allianceId) const {
  const Ref<AllianceData>* known = alliances_.Find(allianceId);
  return known ? *known : nullptr;
}

Ref<AllianceData> AllianceState::GetAlliance(std::string_view allianceId, bool requestIfNotFound) {
  if (allianceId.empty() || !Instance) return {};
  AllianceState& state = *Instance;
  // May return a record that has not been filled yet, even with requestIfNotFound false, if
  // someone asked for it earlier.
  if (const Ref<AllianceData> known = state.Find(allianceId)) return known;
  // An id can be queued and yet not cached when RemoveCachedAlliance ran in between. It is not
  // queued twice then, and the caller gets none.
  if (!requestIfNotFound || std::ranges::count(state.pending_, allianceId) > 0 ||
      std::ranges::count(state.inFlight_, allianceId) > 0) {
    return {};
  }
  // The unfilled record enters the cache at once, so later callers share this object, and Cache
  // fills the same one when the answer comes.
  const Ref<AllianceData> alliance =
      state.alliances_.Add(allianceId, New<AllianceData>(std::string(allianceId)));
  alliance->NetworkUpdateRequested();
  state.pending_.emplace_back(allianceId);
  return alliance;
}

/// Also tells when the player has waited long enough to join another alliance.
Task AllianceState::PollPendingAlliances() {
  bool hadToWait = false;
  while (true) {
    if (!pending_.empty()) RequestPendingAlliances();
    const bool hasToWait = PlayerState::me && PlayerState::me->IsOnAllianceJoinCooldown();
    // exchange hands back the previous value while storing the new one, so the event fires only on
    // the step from waiting to not waiting: true, true, false raises it once, at the third poll.
    // Starting with false keeps the first pass silent.
    if (std::exchange(hadToWait, hasToWait) && !hasToWait) OnPlayerAllianceUpdated();
    co_await Seconds(1);
  }
}

void AllianceState::RequestPendingAlliances() {
  const auto end =
      pending_.begin() + std::ptrdiff_t(std::min(pending_.size(), kAlliancesPerRequest));
  // Copied before the erase, which invalidates the iterators. The acknowledgement handler needs
  // the ids as well.
  const std::vector<std::string> ids(pending_.begin(), end);
  pending_.erase(pending_.begin(), end);
  inFlight_.insert(inFlight_.end(), ids.begin(), ids.end());
  GameServer4X::Send(Server::MultipleAllianceRequest{.allianceIds = ids},
                     {this, [this, ids](int, int status) {
                        if (IsLost(status)) return AskAgain(ids);
                        // Of those that the answer has left out nobody will tell.
                        for (const std::string& id : ids) {
                          // OnMultipleAllianceResult takes the ids it received out of inFlight_,
                          // so what is left here had no record in the answer. If A and B were
                          // asked for and only A came, B is marked as received and stops waiting;
                          // its unfilled record stays cached and is not asked for again.
                          const bool isAwaited = std::erase(inFlight_, id) > 0;
                          const Ref<AllianceData> gone = isAwaited ? Find(id) : nullptr;
                          if (gone) gone->NetworkUpdateReceived();
                        }
                      }});
}

/// The connection was lost before the answer came.
void AllianceState::AskAgain(const std::vector<std::string>& allianceIds) {
  for (const std::string& id : allianceIds) {
    // Ids that are no longer in inFlight_ have had their answer and are not asked for again. The
    // others go to the end of the queue for a later poll.
    if (std::erase(inFlight_, id) > 0) pending_.push_back(id);
  }
}

void AllianceState::RefreshTopAlliances(const AckHandler& answered) {
  GameServer4X::Send(Server::TopAlliancesRequest{.filterRecommended = true}, answered);
}

Ref<AllianceData> AllianceState::Cache(const Server::Alliance& record) {
  const std::string id = record.allianceId.value_or("");
  // A known alliance keeps its object and only gets new contents. Lists, pages and own_ hold on to
  // that object, and comparisons such as the one in Fill depend on it being the same.
  Ref<AllianceData>& known = alliances_[id];
  if (!known) known = New<AllianceData>(id);
  const Ref<AllianceData> alliance = known;
  alliance->SetDefinition(record);
  alliance->NetworkUpdateReceived();
  return alliance;
}

void AllianceState::RemoveCachedAlliance(const std::string& allianceId) {
  // own_ is left alone, so the player's membership does not end here; that takes
  // UpdatePlayerAllianceState or a member update.
  alliances_.Remove(allianceId);
  if (RemoveFrom(TopAlliances, allianceId)) OnTopAlliancesUpdated();
  if (RemoveFrom(FindAlliances, allianceId)) OnFindAlliancesUpdated();
  if (RemoveFrom(RequestedAlliances, allianceId)) OnRequestedAlliancesChanged();
}

void AllianceState::OnRequestedAlliancesChanged() {
  // The badge is recounted first, so that listeners of the event find it up to date.
  RefreshAllianceInvitations();
  OnRequestedAlliancesUpdated();
}

void AllianceState::OnAllianceInfo(const Server::AllianceInfo& info) {
  if (!info.alliance) return;
  const Ref<AllianceData> alliance = Cache(*info.alliance);
  // If the record no longer lists the player, UpdatePlayerAllianceState resets his state, and the
  // event is raised in that case too.
  if (IsMine(*info.alliance)) {
    UpdatePlayerAllianceState(alliance);
    OnPlayerAllianceUpdated();
  }
  OnAllianceUpdated(alliance);
}

void AllianceState::OnMultipleAllianceResult(const Server::MultipleAllianceResult& result) {
  for (const Server::Alliance& record : result.alliances) {
    // Marks the id as answered, so that neither the acknowledgement nor a lost connection deals
    // with it again.
    std::erase(inFlight_, record.allianceId.value_or(""));
    const Ref<AllianceData> alliance = Cache(record);
    if (IsMine(record)) {
      UpdatePlayerAllianceState(alliance);
      OnPlayerAllianceUpdated();
    } else if (alliance->HasJoinRequest(MyId())) {
      AddRequestedAlliance(alliance);
    }
    OnAllianceUpdated(alliance);
  }
}

void AllianceState::OnCreateAllianceResult(const Server::CreateAllianceResult& result) {
  if (result.alliance) UpdatePlayerAllianceState(Cache(*result.alliance));
}

void AllianceState::Fill(Alliances& list, const std::vector<Server::Alliance>& records) {
  list.clear();
  for (const Server::Alliance& record : records) {
    const Ref<AllianceData> alliance = list.emplace_back(Cache(record));
    if (alliance == own_) UpdatePlayerAllianceState(alliance);  // its members may be others now
  }
}

void AllianceState::OnFindAlliancesResult(const Server::FindAlliancesResult& result) {
  Fill(FindAlliances, result.alliances);
  OnFindAlliancesUpdated();
}

void AllianceState::OnTopAlliancesResult(const Server::TopAlliancesResult& result) {
  // The search results make way for the top list, but only the top list is announced.
  FindAlliances.clear();
  Fill(TopAlliances, result.alliances);
  OnTopAlliancesUpdated();
}

void AllianceState::OnAllianceMemberUpdate(const Server::AllianceMemberUpdate& update) {
  const Ref<AllianceData> alliance = Find(update.allianceId.value_or(""));
  if (!alliance) return;
  // After a reset, me still points to the old member object until the player's own entry in the
  // list below leads to UpdatePlayerAllianceState.
  if (update.resetList) alliance->ResetMemberList();
  for (const Server::AllianceMember& member : update.membersUpdated) {
    alliance->UpdateMember(member);
    if (!PlayerState::me || member.playerId != MyId()) continue;
    UpdatePlayerAllianceState(alliance);
    OnPlayerAllianceUpdated();
  }
  for (const std::string& playerId : update.membersRemoved) {
    alliance->RemoveMember(playerId);
    // own_ is compared as well, because a removal from a former alliance may arrive when the
    // player is already in another one and must not end the new membership.
    if (me && me->PlayerId == playerId && own_ == alliance) ResetLocalAllianceData();
  }
  alliance->NetworkUpdateReceived();
  OnMemberListUpdated(alliance);
}

void AllianceState::AddRequestedAlliance(const Ref<AllianceData>& alliance) {
  // Keeps the list free of duplicates, and raises no event when nothing was added.
  if (std::ranges::count(RequestedAlliances, alliance) > 0) return;
  RequestedAlliances.push_back(alliance);
  OnRequestedAlliancesChanged();
}

void AllianceState::OnAllianceRequestAdded(const Server::AllianceRequestAdded& added) {
  if (!added.request) return;
  const std::string id = added.allianceId.value_or("");
  const bool isMine = PlayerState::me && added.request->playerId == MyId();
  const Ref<AllianceData> alliance = Find(id);
  if (!alliance) {
    // OnMultipleAllianceResult then finds the request in the record and adds the alliance to
    // RequestedAlliances. Requests of other players to an unknown alliance are dropped.
    if (isMine) GetAlliance(id, true);  // its record lists the request
    return;
  }
  // Has to come before AddRequestedAlliance, whose recount of the badge reads the player's level
  // from the alliance.
  alliance->AddRequest(*added.request);
  if (isMine) AddRequestedAlliance(alliance);
  alliance->NetworkUpdateReceived();
  UpdateLocalPlayerRequestNotifications(alliance);
}

void AllianceState::OnAllianceRequestRemoved(const Server::AllianceRequestRemoved& removed) {
  const Ref<AllianceData> alliance = Find(removed.allianceId.value_or(""));
  if (!alliance) return;
  alliance->RemoveRequest(removed.playerId.value_or(""));
  if (PlayerState::me && removed.playerId == MyId()) {
    std::erase(RequestedAlliances, alliance);
    OnRequestedAlliancesChanged();
  }
  alliance->NetworkUpdateReceived();
  UpdateLocalPlayerRequestNotifications(alliance);
}

void AllianceState::OnAllianceMergeRequestAdded(const Server::AllianceMergeRequestAdded& added) {
  if (!added.request) return;
  const std::string asked = added.allianceId.value_or("");
  // If A asks B to merge, B gets an incoming request from A, and A an outgoing one that names B.
  // Either may be missing from the cache, and the other is still updated.
  if (const Ref<AllianceData> alliance = Find(asked)) {
    alliance->AddMergeInRequest(*added.request);
    OnMergeRequestsChanged(alliance);
  }
  if (const Ref<AllianceData> alliance = Find(added.request->allianceId.value_or(""))) {
    alliance->AddMergeOutRequest(asked);
    OnMergeRequestsChanged(alliance);
  }
}

void AllianceState::OnAllianceMergeRequestRemoved(
    const Server::AllianceMergeRequestRemoved& removed) {
  const std::string one = removed.allianceId.value_or("");
  const std::string other = removed.removedAllianceId.value_or("");
  // Both sides are cleared whichever of them had asked: for A and B, A drops its request with B,
  // and B the one with A.
  for (const auto& [id, with] : {std::pair(one, other), std::pair(other, one)}) {
    const Ref<AllianceData> alliance = Find(id);
    if (!alliance) continue;
    alliance->RemoveMergeRequest(with);
    OnMergeRequestsChanged(alliance);
  }
}

void AllianceState::OnMergeRequestsChanged(const Ref<AllianceData>& alliance) {
  alliance->NetworkUpdateReceived();
  UpdateLocalPlayerRequestNotifications(alliance);
}

void AllianceState::OnAlliancePowerBreakdown(
    const Server::RequestAlliancePowerBreakdownResult& result) {
  const Ref<AllianceData> alliance = Find(result.allianceId.value_or(""));
  // Only the total is kept here. When UpdatePower returns false, no listener is told.
  if (!alliance || !result.power || !alliance->UpdatePower(float(result.power->total))) return;
  alliance->NetworkUpdateReceived();
  OnAllianceUpdated(alliance);
}

void AllianceState::OnUpdateAllianceTrade(const Server::UpdateAllianceTrade& update) {
  // A member always has own_, so it is used below without a check of its own.
  if (!me) return;
  const Ref<AllianceData> alliance = own_;
  for (const Server::PlayerTrade& trade : update.trades) {
    const Ref<AllianceMember> member = alliance->GetMember(trade.playerId.value_or(""));
    if (member) member->UpdateTrade(trade);
  }
  alliance->NetworkUpdateReceived();
  OnAllianceUpdated(alliance);
}

void AllianceState::UpdatePlayerAllianceState(const Ref<AllianceData>& alliance) {
  const Ref<AllianceMember> member = alliance->GetMember(MyId());
  // The alliance does not list the player, which is handled as leaving.
  if (!member) return ResetLocalAllianceData();
  // Both are worked out before me and own_ are overwritten. A direct move from one alliance to
  // another sets isAnother but not isFirst, so it raises OnFormerAllianceOver and not
  // OnPlayerJoinedAlliance.
  const bool isFirst = !me, isAnother = own_ && own_ != alliance;
  // A new member knows nothing of trades, which may be on a page.
  const bool asksForTradesAgain = me != member && std::exchange(hasRequestedTradeData_, false);
  me = member;
  own_ = alliance;
  member->GeneratePermissions();
  // The Player record must be up to date before the events below, whose listeners may read his
  // alliance from it.
  UpdatePlayerAllianceData();
  if (isFirst) OnPlayerJoinedAlliance();
  if (isAnother) ForgetFormerAlliance();
  // Runs only if trades had been asked for and the member object is a new one. The mark was
  // cleared above, so the request really goes out.
  if (asksForTradesAgain) EnsureAllianceTradeRequested();
  UpdateLocalPlayerRequestNotifications(alliance);
  std::erase(RequestedAlliances, alliance);
}

void AllianceState::ResetLocalAllianceData() {
  if (me) {
    me = Ref<AllianceMember>();
    own_ = {};
    hasRequestedTradeData_ = false;
    // Written when the player leaves, despite the name.
    if (PlayerState::me) PlayerState::me->LastAllianceJoinTime = ServerTime::CurrentTime();
    // With me empty, this clears the alliance id in the Player record. RefreshAllianceInvitations
    // below needs that, since it does nothing while the player has an alliance.
    UpdatePlayerAllianceData();
    OnPlayerLeftAlliance();
  }
  // This and the recount run even if the player was in no alliance, so OnFormerAllianceOver may
  // come without OnPlayerLeftAlliance.
  ForgetFormerAlliance();
  RefreshAllianceInvitations();
}

void AllianceState::UpdatePlayerAllianceData() {
  const Ref<Player>& player = PlayerState::me;
  if (!player) return;
  player->AllianceId = me ? own_->AllianceId : "";
  player->AllianceMemberLevel = me ? me->MemberLevel : AllianceMemberLevels();
}

void AllianceState::ForgetFormerAlliance() {
  NotificationState::ClearUnseenNotifications(NotificationBadges::AllianceHelp);
  OnFormerAllianceOver();
}

void AllianceState::UpdateLocalPlayerRequestNotifications(const Ref<AllianceData>& alliance) {
  if (me && own_ == alliance) {
    const bool isHisBusiness = me->MemberPermissions[AlliancePermissions::ManageRecruitment];
    // A member without the permission gets 0, which also wipes a count of invitations left from
    // before he joined.
    NotificationState::SetUnseenNotifications(NotificationBadges::AllianceRequest,
                                              isHisBusiness ? CountNewRequests(*alliance) : 0);
  }
  OnRequestListUpdated(alliance);
}

void AllianceState::MarkRequestsAsSeen() {
  Bindable<int>& count =
      NotificationState::UnseenNotifications[NotificationBadges::AllianceRequest];
  // With nothing unseen, the time stays as it is and the server is not bothered.
  if (count < 1 || !PlayerState::me) return;
  // Later counts start from this moment, so requests already looked at do not come back to the
  // badge.
  PlayerState::me->LastAllianceRequestCheckTime = ServerTime::CurrentTime();
  count = 0;
  GameServer4X::Send(Server::NotifyAllianceRequestsChecked());
}

int AllianceState::CountNewRequests(const AllianceData& alliance) {
  // Needs PlayerState::me, which the caller has to make sure of.
  const std::int64_t seen = TimeUtils::ToUnixTime(PlayerState::me->LastAllianceRequestCheckTime);
  // Strictly later: with seen at 1000, requests from 990, 1000 and 1005 count as 1. Wishes to join
  // and incoming merges are added up.
  const auto isNewWish = [&](const auto& request) { return request->TimeOfRequest > seen; };
  const auto isNewMerge = [&](const auto& request) { return request.timeOfRequest > seen; };
  return int(std::ranges::count_if(alliance.Requests, isNewWish) +
             std::ranges::count_if(alliance.MergeInRequests, isNewMerge));
}

void AllianceState::RefreshAllianceInvitations() {
  // The same badge shows requests to members and invitations to everyone else, so a member's count
  // must not be overwritten here.
  if (!PlayerState::me || MyAlliance()) return;
  int invitations = 0;
  for (const auto& [id, alliance] : alliances_) {
    const AllianceMemberLevels level = AllianceData::GetAllianceMemberLevel(alliance, MyId());
    // Adds 1 for each cached alliance where the player's level is Request; alliances that are not
    // cached do not count.
    invitations += level == AllianceMemberLevels::Request;
  }
  NotificationState::SetUnseenNotifications(NotificationBadges::AllianceRequest, invitations);
}
