// Who gives the most for the alliance's research.
#include "protocol/AllianceResearch.h"

#include "enums/LeaderboardPeriods.h"
#include "world/LocalWorld.h"

namespace {

int DaysOf(LeaderboardPeriods period) {
  return period == LeaderboardPeriods::Daily ? 1 : period == LeaderboardPeriods::Weekly ? 5 : 60;
}

const LocalWorld::Answers answers([](LocalWorld& world) {
  world.game.On<Server::RequestAllianceDonationLeaderboard>(
      [today = world.Read<Server::AllianceDonationLeaderboard>("research_donations")](
          PacketServer::Client& client, const auto& request) {
        Server::AllianceDonationLeaderboard answer = today;
        answer.generationTime = LocalWorld::Now();
        answer.period = request.period;
        for (auto& entry : answer.entries) entry.researchPoints *= DaysOf(request.period);
        client.Push(answer);
      });
});

}  // namespace
