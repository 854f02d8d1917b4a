// What the player's alliance has researched, and who gives the most for it.
#include "protocol/AllianceResearch.h"

#include <algorithm>
#include <functional>
#include <set>

#include "enums/EntityCategories.h"
#include "enums/LeaderboardPeriods.h"
#include "protocol/Definitions.h"
#include "protocol/Entities.h"
#include "world/game/AllianceRecords.h"
#include "world/game/Holdings.h"
#include "world/game/Players.h"

namespace {

/// Each alliance has its own, which its members know.
class Research {
 public:
  explicit Research(LocalWorld& world)
      : game_(world.game),
        all_(world.Shared<Holdings>().all),
        allianceId_(world.Shared<Players>().Me().allianceId) {
    // The definitions say which kinds are research; the holdings say which nodes of those kinds
    // there are. Each becomes a template at level 0 without upgrades, while the real nodes stay in
    // the holdings as those of the present alliance.
    std::set<Entities> kinds;
    for (const auto& kind : world.Read<Server::UpdateGameDefinitions>("definitions").entities) {
      if (kind.category == EntityCategories::AllianceResearch) kinds.insert(kind.type);
    }
    for (const Server::Entity& one : all_) {
      if (kinds.contains(one.type)) nodes_.push_back({.id = one.id, .type = one.type, .level = 0});
    }
  }

  /// The player is in that alliance now, or in none.
  void Follow(const std::string& allianceId) {
    if (allianceId == allianceId_) return;
    // The exchange stores the new id and yields the old one, under which the nodes are put away.
    // The key is empty when the player comes from no alliance.
    std::vector<Server::Entity>& former = others_[std::exchange(allianceId_, allianceId)];
    // The predicate copies each node out before it is removed. It runs exactly once for each
    // element, so no node is put away twice.
    std::erase_if(all_, [&](const Server::Entity& one) {
      const bool isNode = std::ranges::count(nodes_, one.type, &Server::Entity::type) > 0;
      if (isNode) former.push_back(one);
      return isNode;
    });
    // The flag is sent even when the player is in no alliance now; the list of entities is then
    // empty.
    Server::UpdateEntityState update{.clearAllianceResearch = true};
    if (!allianceId.empty()) update.entities = Open(allianceId);
    all_.insert(all_.end(), update.entities.begin(), update.entities.end());
    game_.Tell(update);
  }

 private:
  // Nodes are either in the holdings or put away in others_. This takes those of an alliance back
  // out, or copies the templates for one the player has not been in before.
  std::vector<Server::Entity> Open(const std::string& allianceId) {
    const auto known = others_.find(allianceId);
    std::vector<Server::Entity> nodes = known == others_.end() ? nodes_ : known->second;
    // The nodes were copied above, since this destroys the stored ones.
    others_.erase(allianceId);
    for (Server::Entity& node : nodes) {
      // The part before the slash names the alliance: "a1/x" becomes "a3/x" for the alliance "a3".
      // An id without a slash would make substr throw.
      node.id = allianceId + node.id.substr(node.id.find('/'));
      const bool isDone =
          !node.upgrades.empty() && node.upgrades.front().endTime <= LocalWorld::Now();
      // An upgrade that still runs is handed back as it is, with its end time.
      if (!isDone) continue;
      node.level = node.upgrades.front().level;  // while the player was away
      node.upgrades.clear();
    }
    return nodes;
  }

  PacketServer& game_;
  std::vector<Server::Entity>& all_;
  std::string allianceId_;
  std::vector<Server::Entity> nodes_;  // as an alliance begins
  std::map<std::string, std::vector<Server::Entity>> others_;
};

// The factor for the points of the other givers: 200 points count as 200 daily, 1000 weekly and
// 12000 in any other period.
int DaysOf(LeaderboardPeriods period) {
  return period == LeaderboardPeriods::Daily ? 1 : period == LeaderboardPeriods::Weekly ? 5 : 60;
}

/// What has been given since the world began counts in each of them.
Server::AllianceDonationLeaderboard RankGivers(Server::AllianceDonationLeaderboard givers,
                                               LeaderboardPeriods period, Players& players,
                                               AllianceRecords& alliances) {
  const Server::Player& me = players.Me();
  // Membership is looked up for each request, so givers who have changed alliance or are unknown
  // drop out.
  std::erase_if(givers.entries, [&](const auto& entry) {
    const Server::Player* giver = players.Find(entry.playerId);
    return !giver || giver->allianceId != me.allianceId;
  });
  for (auto& entry : givers.entries) entry.researchPoints *= DaysOf(period);
  // Added after the multiplication, so the player's own points are the same in each period. With
  // nothing given he is not listed.
  if (const std::int32_t own = alliances.researchGifts[me.allianceId]; own > 0) {
    givers.entries.push_back({.playerId = me.playerId, .researchPoints = own});
  }
  // Equal entries keep their order, which puts the player behind others with as many points. They
  // still get different ranks: 500, 300, 300 become 1, 2, 3.
  std::ranges::stable_sort(givers.entries, std::greater(),
                           &Server::AllianceDonationLeaderboardEntry::researchPoints);
  for (std::int32_t rank = 0; auto& entry : givers.entries) entry.rank = ++rank;
  givers.generationTime = LocalWorld::Now();
  givers.period = period;
  return givers;
}

/// Those of the player count only in the alliance that got them.
void TakeOwnGifts(Server::AllianceDonationLeaderboard& givers, const Server::Player& me,
                  AllianceRecords& alliances) {
  // Moves the player's entries into the shared sums, under the alliance he is in at the start.
  // RankGivers can then add a single entry for him without listing him twice.
  std::erase_if(givers.entries, [&](const auto& entry) {
    if (entry.playerId != me.playerId) return false;
    alliances.researchGifts[me.allianceId] += entry.researchPoints;
    return true;
  });
}

const LocalWorld::Answers answers([](LocalWorld& world) {
  const auto research = std::make_shared<Research>(world);
  auto& players = world.Shared<Players>();
  auto& alliances = world.Shared<AllianceRecords>();
  // The bound pointer keeps the Research alive as long as the watcher exists.
  players.allianceWatchers.push_back(std::bind_front(&Research::Follow, research));
  auto today = world.Read<Server::AllianceDonationLeaderboard>("research_donations");
  // Has to happen before the handler below copies the list. That copy stays unscaled, because
  // RankGivers takes its own by value.
  TakeOwnGifts(today, players.Me(), alliances);
  world.game.On<Server::RequestAllianceDonationLeaderboard>(
      [&players, &alliances, today](PacketServer::Client& client, const auto& request) {
        client.Push(RankGivers(today, request.period, players, alliances));
      });
});

}  // namespace
