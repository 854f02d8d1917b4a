// Members of the player's alliance help each other with what they build and research.
#include "world/game/AllianceHelp.h"

#include <algorithm>

#include "enums/Stats.h"
#include "protocol/Entities.h"
#include "world/Pace.h"
#include "world/game/Players.h"
#include "world/game/Progress.h"

namespace {

using Client = PacketServer::Client;

// Goes out as the contribution limit of what Ask adds; requests read at the start keep the limit
// they were read with.
constexpr std::int32_t kMostHelpers = 10;

}  // namespace

AllianceHelp::AllianceHelp(LocalWorld& world)
    : game_(world.game),
      players_(world.Shared<Players>()),
      progress_(world.Shared<Progress>()),
      all_(world.Read<Server::UpdateAllianceHelp>("help").helpRequests) {
  // Times in the data count from the start of the world, in milliseconds, and become absolute
  // here. The end is a duration that Pace scales first: if Pace made 60000 into 6000, the request
  // would end 6000 after now.
  for (Server::AllianceHelpRequest& request : all_) {
    request.startTime += LocalWorld::Now();
    request.endTime = LocalWorld::Now() + Pace::Of(request.endTime);
    request.requestTime += LocalWorld::Now();
    // The timer keeps the entity id and not a reference, because all_ grows and shrinks before it
    // fires.
    game_.After(std::chrono::milliseconds(request.endTime - LocalWorld::Now()),
                [this, upgraded = request.entityId] { End(*upgraded); });
  }
}

Server::UpdateAllianceHelp AllianceHelp::Open() const {
  Server::UpdateAllianceHelp open;
  std::ranges::copy_if(all_, std::back_inserter(open.helpRequests),
                       [this](const auto& request) { return IsOfOwnAlliance(request); });
  return open;
}

bool AllianceHelp::IsOfOwnAlliance(const Server::AllianceHelpRequest& request) const {
  // Without the test for an empty id, a player in no alliance would match everybody else who is in
  // none.
  const std::string& alliance = players_.Me().allianceId;
  return !alliance.empty() && players_.At(*request.playerId).allianceId == alliance;
}

std::string AllianceHelp::Helper() const {
  for (const std::string& id : players_.MembersOf(players_.Me().allianceId)) {
    if (id != players_.Me().playerId) return id;
  }
  return "";
}

void AllianceHelp::Ask(const Server::Entity& entity) {
  // The entity must already have its upgrade, as front() of an empty list is undefined.
  const Server::EntityUpgrade& upgrade = entity.upgrades.front();
  all_.push_back({.id = "own/" + entity.id,
                  .playerId = players_.Me().playerId,
                  .contributionLimit = kMostHelpers,
                  .level = upgrade.level,
                  .startTime = upgrade.startTime,
                  .endTime = upgrade.endTime,
                  .requestTime = LocalWorld::Now(),
                  .type = entity.type,
                  .entityId = entity.id});
  // The helper is entered before the request is told, so one message carries both.
  if (const std::string helper = Helper(); !helper.empty()) {
    all_.back().contributors.push_back(helper);
  }
  game_.Tell(Server::UpdateAllianceHelp{.helpRequests = {all_.back()}});
}

void AllianceHelp::End(const std::string& entityId) {
  const auto over = std::ranges::find(all_, entityId, &Server::AllianceHelpRequest::entityId);
  // Nothing is left to do if the request has already ended, so a timer may fire after an earlier
  // End.
  if (over == all_.end()) return;
  // The id has to be read before the erasure, which invalidates the iterator.
  game_.Tell(Server::UpdateAllianceHelp{.removedRequests = {*over->id}});
  all_.erase(over);
}

void AllianceHelp::Contribute(const std::string& id) {
  const std::string& me = players_.Me().playerId;
  Server::UpdateAllianceHelp update;
  for (Server::AllianceHelpRequest& request : all_) {
    const bool isMeant =
        id.empty() ? request.playerId != me && IsOfOwnAlliance(request) : request.id == id;
    // Whoever has helped already is skipped, so helping everybody twice in a row ends in the
    // exception below unless a new request has come.
    if (!isMeant || std::ranges::count(request.contributors, me) > 0) continue;
    // Only an explicit id gets here, since an empty one leaves out the player's own requests.
    if (request.playerId == me) throw std::runtime_error("is his own");
    request.contributors.emplace_back(me);
    update.helpRequests.push_back(request);
  }
  if (update.helpRequests.empty()) throw std::runtime_error("nobody needs help");
  // Counts requests and not calls: helping three at once counts 3.
  progress_.Count(Stats::AllianceMembersHelped, int(update.helpRequests.size()));
  game_.Tell(update);
}

namespace {

const LocalWorld::Answers answers([](LocalWorld& world) {
  AllianceHelp& help = world.Shared<AllianceHelp>();
  Players& players = world.Shared<Players>();
  world.initialState.push_back([&](Client& client) { client.Push(help.Open()); });
  // Open depends on the player's alliance, so the watchers must run after his membership has
  // changed.
  players.allianceWatchers.push_back([&](const std::string&) { world.game.Tell(help.Open()); });
  world.game.On<Server::RequestAllianceHelpContribution>(
      [&](Client&, const auto& request) { help.Contribute(request.helpId); });
  world.game.On<Server::NotifyAllianceHelpRequestsChecked>(
      [&](Client&, const auto&) { players.Me().lastHelpRequestCheckTime = LocalWorld::Now(); });
});

}  // namespace
