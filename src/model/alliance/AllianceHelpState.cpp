/*
 * Holds the alliance's open help requests by id. Server updates remove and add entries, set the
 * notification badge and then raise OnAllianceHelpUpdated; the player's own actions remove entries
 * early and raise the same event. The list is emptied when the session ends or the player's former
 * alliance is over. Through StateFacts, lower layers can ask whether an entity has a request.
 */
#include "model/alliance/AllianceHelpState.h"

#include <algorithm>

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/GlobalSettings.h"
#include "model/StateFacts.h"
#include "model/alliance/AllianceState.h"
#include "model/notifications/NotificationState.h"
#include "model/player/OnceKnown.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "net/ServerTime.h"
#include "net/SessionEvents.h"
#include "protocol/AllianceHelp.h"

MEMBERS(AllianceHelpState)

Global<Event<>> AllianceHelpState::OnAllianceHelpUpdated;

void AllianceHelpState::OnCreate() {
  ServerStateBase::OnCreate();
  // Kept out of ResetState, which also runs on a change of alliance: the pause between
  // notifications carries on then and is forgotten only with the session.
  SessionEvents::_onShutdown += {this, [this] { lastHelpNotificationUpdate_ = DateTime(); }};
  StateFacts::AllianceHelpRequested = {
      this, [this](const std::string& entityId) { return bool(FindHelpForEntity(entityId)); }};
}

void AllianceHelpState::OnEnable() {
  Listen(GameServer4X::_onUpdateAllianceHelp,
         OnceKnown::Hear(this, &AllianceHelpState::OnUpdateAllianceHelp));
  Listen(AllianceState::OnFormerAllianceOver, &AllianceHelpState::ResetState);
}

void AllianceHelpState::ResetState() {
  HelpRequests.Clear();
  OnAllianceHelpUpdated();
}

void AllianceHelpState::OnUpdateAllianceHelp(const Server::UpdateAllianceHelp& update) {
  // Removals come first, so an id that is in both lists ends up present with its new record.
  for (const std::string& id : update.removedRequests) HelpRequests.Remove(id);
  for (const Server::AllianceHelpRequest& request : update.helpRequests) {
    HelpRequests[request.id.value_or("")] = New<Server::AllianceHelpRequest>(request);
  }
  UpdateBadge(update);
  OnAllianceHelpUpdated();
}

/// Counts what is new to the player. What follows too soon after that is no news.
void AllianceHelpState::UpdateBadge(const Server::UpdateAllianceHelp& update) {
  const DateTime now = ServerTime::CurrentTime();
  const TimeSpan pause = TimeSpan::FromSeconds(GameDefinitions::GlobalSettingAsInt(
      GlobalSettings::AllianceHelpNotificationRefreshDurationSeconds));
  // The time is stored with every update, news or not, so the pause runs from the last update.
  // With a pause of 60 seconds and updates at 0, 40 and 90, neither of the later two is news.
  const bool isNews = now - std::exchange(lastHelpNotificationUpdate_, now) >= pause;
  const auto isNew = [](const Server::AllianceHelpRequest& request) {
    // CanPlayerContribute has to come first: it is false without a local player, which keeps the
    // right side from reading through null.
    return CanPlayerContribute(request) && TimeUtils::FromUnixTime(request.requestTime) >=
                                               PlayerState::me->LastHelpRequestCheckTime;
  };
  const auto count = isNews ? std::ranges::count_if(update.helpRequests, isNew) : 0;
  NotificationState::SetUnseenNotifications(NotificationBadges::AllianceHelp, int(count));
}

Ref<const Server::AllianceHelpRequest> AllianceHelpState::FindHelpForEntity(
    std::string_view entityId) const {
  // The dictionary is keyed by request id, so an entity has to be searched for.
  for (const auto& [id, request] : HelpRequests) {
    if (request->entityId == entityId) return request;
  }
  return {};
}

bool AllianceHelpState::CanPlayerContribute(const Server::AllianceHelpRequest& request) {
  if (!PlayerState::me) return false;
  const std::string& me = PlayerState::me->PlayerId;
  // With a limit of 5, a fifth helper is still accepted and a sixth is not. Nobody helps himself
  // or helps twice.
  return request.playerId != me && int(request.contributors.size()) < request.contributionLimit &&
         std::ranges::count(request.contributors, me) == 0;
}

void AllianceHelpState::RemoveHelpRequest(const std::string& id) {
  HelpRequests.Remove(id);
  OnAllianceHelpUpdated();
}

void AllianceHelpState::RemoveAllContributableHelpRequests() {
  for (auto [id, request] : HelpRequests) {
    // Goes by the owner alone, so requests that are full or already helped with are removed too.
    if (request->playerId != PlayerState::me->PlayerId) HelpRequests.Remove(id);
  }
  OnAllianceHelpUpdated();
}
