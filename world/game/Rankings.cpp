// Who is the strongest: of all players, of all alliances, and of the members of one.
#include <algorithm>
#include <ranges>

#include "enums/RankingCriteria.h"
#include "protocol/Rankings.h"
#include "world/game/AllianceRecords.h"
#include "world/game/Players.h"

namespace {

using Client = PacketServer::Client;
using enum RankingCriteria;

// Numbers that fit a player's power, since nobody counts them here.
Server::PlayerPower PowerOf(const Server::Player& player) {
  // Hero level 10 makes 600. Of a power of 2000 that leaves 1400, half of which counts as
  // military: 700. Without hero info the hero's part is 0.
  const std::int32_t hero = player.heroInfo ? player.heroInfo->heroLevel * 60 : 0;
  return {.total = player.power, .military = (player.power - hero) / 2, .hero = hero};
}
// The points come from power alone, so they stay the same from one request to the next while it
// does. A power of 2000 gives 222 for war, 165 for Vorrack and 600 for support.
Server::AllianceMemberRankingEntry DeedsOf(const Server::Player& player) {
  return {.playerId = player.playerId,
          .playerName = player.name,
          .playerOnline = player.isOnline,
          .power = PowerOf(player),
          .pointsWar = player.power / 9,
          .pointsVorrack = player.power % 13 * 15,
          .pointsSupport = player.power % 700};
}

// There is one overload for each kind of entry, so that PieceOf can sort them alike. A criterion
// that doesn't suit the entry falls back to total power.
std::int64_t ScoreOf(const Server::PlayerPowerRankingEntry& entry, RankingCriteria by) {
  return by == PowerHero       ? entry.power->hero
         : by == PowerMilitary ? entry.power->military
                               : entry.power->total;
}
std::int64_t ScoreOf(const Server::AlliancePowerRankingEntry& entry, RankingCriteria by) {
  return by == PowerDominion   ? entry.power->dominion
         : by == PowerCombined ? entry.power->combined
                               : entry.power->total;
}
std::int64_t ScoreOf(const Server::AllianceMemberRankingEntry& entry, RankingCriteria by) {
  return by == PointsWar       ? entry.pointsWar
         : by == PointsSupport ? entry.pointsSupport
         : by == PointsVorrack ? entry.pointsVorrack
                               : entry.power->total;
}

/// The piece that was asked for, or the one with the place of `specific`.
template <class Answer, class Request, class IsSpecific>
Answer PieceOf(decltype(Answer::entries) all, const Request& request, IsSpecific isSpecific) {
  // Highest score first. Equal scores keep the order in which they were gathered, and still get
  // different ranks.
  std::ranges::stable_sort(all, std::greater(), [&](const auto& entry) {
    return ScoreOf(entry, request.sortCriterion);
  });
  const int total = int(all.size());
  for (int i = 0; i < total; ++i) {
    all[std::size_t(i)].rank = i + 1;
    all[std::size_t(i)].rankTotal = total;
  }
  const auto specific = std::ranges::find_if(all, isSpecific);
  // Ranks begin at 1, so 0 says that the one asked for isn't in the list.
  const int ownRank = specific == all.end() ? 0 : specific->rank;
  // A given start wins. Otherwise the piece is laid around the own place: rank 50 with 10 wanted
  // begins at 45.
  const int wanted = request.rankStart > 0 ? request.rankStart : ownRank - request.rankCount / 2;
  // The piece is kept inside the list: of 100 entries with 10 wanted, it begins at 91 at the
  // latest. The inner max keeps the upper limit at 1 or more when the list is shorter than the
  // piece, as clamp needs its limits in order.
  const int start = std::clamp(wanted, 1, std::max(total - request.rankCount + 1, 1));
  // The start counts from 1, the view from 0. When the list is shorter than the piece, take yields
  // fewer than were wanted, and the answer's rankCount tells how many there are.
  const auto piece = all | std::views::drop(start - 1) | std::views::take(request.rankCount);
  Answer answer{.countTotal = total,
                .rankStart = start,
                .rankCount = int(std::ranges::distance(piece)),
                .sortCriterion = request.sortCriterion,
                .entries = {piece.begin(), piece.end()},
                .lastUpdated = LocalWorld::Now()};
  // Decided when compiling: answers about alliances name the one asked for in other fields than
  // those about players.
  if constexpr (requires { answer.specificAllianceRank; }) {
    answer.specificAllianceId = request.specificAllianceId;
    answer.specificAllianceRank = ownRank;
  } else {
    answer.specificPlayerId = request.specificPlayerId;
    answer.specificPlayerRank = ownRank;
  }
  return answer;
}

// Each request gathers its entries anew from the live players and alliances and hands them to
// PieceOf, so there is no stored ranking to keep up to date.
class Rankings {
 public:
  explicit Rankings(LocalWorld& world)
      : players_(world.Shared<Players>()), alliances_(world.Shared<AllianceRecords>().all) {}

  void TellPlayers(Client& client, const Server::RequestPlayerPowerRanking& request) {
    std::vector<Server::PlayerPowerRankingEntry> all;
    for (const Server::Player& player : players_.All()) {
      const Server::Alliance* alliance = AllianceOf(player.allianceId);
      all.push_back({.playerId = player.playerId,
                     .playerName = player.name,
                     .allianceId = player.allianceId,
                     .allianceName = alliance ? alliance->allianceName : std::nullopt,
                     .power = PowerOf(player)});
    }
    client.Push(PieceOf<Server::PlayerPowerRanking>(
        std::move(all), request,
        [&](const auto& entry) { return entry.playerId == request.specificPlayerId; }));
  }

  void TellAlliances(Client& client, const Server::RequestAlliancePowerRanking& request) {
    std::vector<Server::AlliancePowerRankingEntry> all;
    for (const Server::Alliance& alliance : alliances_) {
      // EntryOf takes the first member as the leader, so an alliance without members can't have an
      // entry.
      if (!alliance.members.empty()) all.push_back(EntryOf(alliance));
    }
    client.Push(PieceOf<Server::AlliancePowerRanking>(
        std::move(all), request,
        [&](const auto& entry) { return entry.allianceId == request.specificAllianceId; }));
  }

  void TellMembers(Client& client, const Server::RequestAllianceMemberRanking& request) {
    std::vector<Server::AllianceMemberRankingEntry> all;
    for (const std::string& id : players_.MembersOf(request.allianceId.value_or("none"))) {
      all.push_back(DeedsOf(players_.At(id)));
    }
    client.Push(PieceOf<Server::AllianceMemberRanking>(
        std::move(all), request,
        [&](const auto& entry) { return entry.playerId == request.specificPlayerId; }));
  }

 private:
  // Null when no alliance has this id, and TellPlayers then leaves the name out.
  const Server::Alliance* AllianceOf(const std::string& id) const {
    const auto found = std::ranges::find(alliances_, id, &Server::Alliance::allianceId);
    return found == alliances_.end() ? nullptr : &*found;
  }
  Server::AlliancePowerRankingEntry EntryOf(const Server::Alliance& alliance) {
    const Server::Player& leader = players_.At(*alliance.members.front().playerId);
    // Each 100 alliance points add a level to the first: 250 make level 3.
    return {.allianceId = alliance.allianceId,
            .allianceName = alliance.allianceName,
            .allianceTagLine = alliance.tagLine,
            .allianceLeaderId = leader.playerId,
            .allianceLeaderName = leader.name,
            .allianceLevel = 1 + alliance.alliancePoints / 100,
            .allianceMembers = int(alliance.members.size()),
            .allianceMembersMax = 30,
            .power = players_.PowerOf(alliance),
            .allianceLanguage = alliance.language};
  }

  Players& players_;
  const std::vector<Server::Alliance>& alliances_;
};

const LocalWorld::Answers answers([](LocalWorld& world) {
  const auto rankings = std::make_shared<Rankings>(world);
  world.game.On<Server::RequestPlayerPowerRanking>(
      std::bind_front(&Rankings::TellPlayers, rankings));
  world.game.On<Server::RequestAlliancePowerRanking>(
      std::bind_front(&Rankings::TellAlliances, rankings));
  world.game.On<Server::RequestAllianceMemberRanking>(
      std::bind_front(&Rankings::TellMembers, rankings));
});

}  // namespace
