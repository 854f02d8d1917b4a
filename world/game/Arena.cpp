// The arena: campaigns of contests, each against a squad that waits there. A won contest opens the
// next one and has something to collect.
#include <algorithm>

#include "enums/BattleTypes.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/ReportTypes.h"
#include "enums/SquadGridTypes.h"
#include "enums/Stats.h"
#include "protocol/Arena.h"
#include "world/game/Battles.h"
#include "world/game/Cards.h"
#include "world/game/Players.h"
#include "world/game/Progress.h"
#include "world/game/SquadRoster.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;
using Campaign = Server::ArenaCampaignDefinition;
using Contest = Server::ArenaContestDefinition;

// Holds the campaigns and contests in memory and answers requests from them. The contests carry
// the real state, haveAttempted, haveWon and haveClaimedLoot, while the flags of a campaign are
// worked out from its stages by OpenCampaigns, which has to run after each change. Enter checks
// that the contest is open, fights, marks the contest and sends the new state before the result.
// Collect works only on a contest that Enter has marked as won or that was read as won.
class Arena {
 public:
  explicit Arena(LocalWorld& world)
      : world_(world),
        campaigns_(world.Read<Server::ArenaCampaignsResult>("arena").arenaCampaigns),
        contests_(world.Read<Server::ArenaContestsResult>("contests").arenaContests) {
    // Both lists must be loaded by now, because the campaign flags are computed from the contests.
    OpenCampaigns();
  }

  void TellCampaigns(Client& client, const Server::RequestArenaCampaigns&) const {
    client.Push(Server::ArenaCampaignsResult{.arenaCampaigns = campaigns_});
  }
  void TellContests(Client& client, const Server::RequestArenaContests& request) {
    Tell(client, request.arenaContestIds);
  }

  /// Fights at once: the client hears of the contest first, and then that it is over.
  void Enter(Client& client, const Server::EnterArenaCampaign& request) {
    const Campaign& campaign = At(campaigns_, request.arenaCampaignId);
    Contest& contest = At(contests_, request.arenaContestId);
    // A contest that is not a stage of this campaign fails here too, while one that is already won
    // may be fought again.
    if (!campaign.canEnter || !IsOpen(campaign, contest)) Fail("is not open yet");
    // SquadOf throws before anything has changed, so a squad that cannot fight leaves the contest
    // as it was.
    const bool hasWon = FightAll(contest, SquadOf(request.squadId));
    contest.haveAttempted = true;
    // A later defeat does not take an earlier win away.
    contest.haveWon = contest.haveWon || hasWon;
    // Goes by this fight and not by contest.haveWon, so winning the same contest again counts
    // again.
    if (hasWon) world_.Shared<Progress>().Count(Stats::PlayerBattleVictories);
    // Has to come before the push, since this win can change the flags of the campaigns.
    OpenCampaigns();
    client.Push(Server::ArenaCampaignsResult{.arenaCampaigns = campaigns_});
    Tell(client, campaign.stageIds);
    client.Push(Server::ArenaBattleFinished{.arenaContestId = contest.id,
                                            .battleLogIds = contest.battleLogIds,
                                            .playerId = Me().playerId,
                                            .playerWon = hasWon});
  }

  void Collect(Client& client, const Server::ClaimArenaContestLoot& request) {
    Contest& contest = At(contests_, request.arenaContestId);
    // haveWon stays set for good, so haveClaimedLoot is what limits the loot to one time, even if
    // the contest is won again.
    if (!contest.haveWon || contest.haveClaimedLoot) Fail("nothing to collect");
    for (const Server::ArenaContestLoot& loot : contest.loot) {
      world_.Shared<Stock>().Give({{.type = loot.resourceType, .amount = loot.maxAmount}});
    }
    world_.Shared<Stock>().Push(client);
    contest.haveClaimedLoot = true;
    // The request names only the contest, and more than one campaign may list it, so each that
    // does has its stages sent again.
    for (const Campaign& campaign : campaigns_) {
      if (std::ranges::count(campaign.stageIds, contest.id) > 0) Tell(client, campaign.stageIds);
    }
  }

  void TellReports(Client& client, const Server::RequestArenaContestReports& request) {
    Server::ArenaContestReports page{.contestId = request.contestId};
    // A contest without reports gets an empty list from the map here and no error.
    TakePage(page, reports_[request.contestId], request.page);
    client.Push(page);
  }

 private:
  [[noreturn]] static void Fail(const char* reason) { throw std::runtime_error(reason); }
  template <class Thing>
  static Thing& At(std::vector<Thing>& all, const std::optional<std::string>& id) {
    // A missing id is looked up as an empty string. The result refers to the element itself, so
    // callers can change it in place, and it stays valid because neither list grows or shrinks
    // after the constructor.
    const auto found = std::ranges::find(all, id.value_or(""), &Thing::id);
    return found == all.end() ? throw std::runtime_error("nothing has this id") : *found;
  }
  const Server::Player& Me() { return world_.Shared<Players>().Me(); }

  bool HasWon(const std::string& contestId) { return At(contests_, contestId).haveWon; }
  bool IsOpen(const Campaign& campaign, const Contest& contest) {
    // With stages a, b and c, a is open from the start, b once a is won and c once b is won. Only
    // the stage directly before is looked at.
    const auto stage = std::ranges::find(campaign.stageIds, contest.id);
    if (stage == campaign.stageIds.end()) return false;
    return stage == campaign.stageIds.begin() || HasWon(*(stage - 1));
  }
  void OpenCampaigns() {
    for (Campaign& campaign : campaigns_) {
      const auto& stages = campaign.stageIds;
      // Later stages open only after the one before is won, so the first stage tells whether the
      // campaign was begun. Each campaign needs at least one stage for this.
      campaign.haveAttempted = At(contests_, stages.front()).haveAttempted;
      campaign.haveWon = std::ranges::all_of(stages, [&](const auto& id) { return HasWon(id); });
      // A campaign without prerequisites can be entered from the start, as all_of is true for an
      // empty list.
      campaign.canEnter = std::ranges::all_of(campaign.prerequisites, [&](const auto& needed) {
        return At(campaigns_, needed.campaignId).haveWon;
      });
    }
  }
  void Tell(Client& client, const std::vector<std::string>& contestIds) {
    Server::ArenaContestsResult result;
    // Keeps the order of the ids. An unknown id throws before anything is sent.
    for (const std::string& id : contestIds) result.arenaContests.push_back(At(contests_, id));
    client.Push(result);
  }

  /// One squad after the other, until one wins or all are beaten.
  bool FightAll(Contest& contest, Server::BattleSquad squad) {
    // The contest lists the battles of the latest attempt only, while reports_ keeps those of
    // earlier ones as well.
    contest.battleLogIds.clear();
    // With three squads and a defeat by the second, two battles are logged and the result is
    // false. With npcSquads at 0 the loop is skipped and the contest counts as won.
    for (int number = 1; number <= contest.npcSquads; ++number) {
      const Server::Report& report = Fight(contest, squad, number);
      const std::string& id = report.battleLogReport->battleLogId.value();
      // Goes in at the front to keep the newest first, whereas battleLogIds below follows the
      // order of the fights.
      reports_[contest.id].insert(reports_[contest.id].begin(), report);
      contest.battleLogIds.push_back(id);
      // Anything but a victory of the player ends the attempt, so a battle without a victor counts
      // as a defeat.
      if (report.battleLogReport->victorId != Me().playerId) return false;
      // Squad is a copy of its own, so the next round can start from the outcome of this battle
      // without changing what the caller passed.
      squad = AttackersAfter(world_.Shared<Battles>().At(id));
    }
    return true;
  }
  const Server::Report& Fight(const Contest& contest, const Server::BattleSquad& squad,
                              int number) {
    // One id serves the battle, its log and its report, which lets FightAll find the battle again
    // through the id in the report.
    const std::string id = world_.Shared<Battles>().NewId("arena");
    const Server::BattleLogReport summary{.battleLogId = id,
                                          .attackerPlayerId = Me().playerId,
                                          .attackerName = Me().name,
                                          .defenderPlayerId = "arena",
                                          .battleNumber = number,
                                          .numBattlesThatHappened = contest.npcSquads,
                                          .defenderNPC = true,
                                          .battleType = BattleTypes::Arena,
                                          .attackersPerspective = true};
    // The first squad is read from opponents/ and the contest id, the second from the same name
    // with _2 at the end, and so on. It is read anew for each fight, so losses from an earlier
    // attempt do not stay.
    return world_.Shared<Battles>().Fight(
        {.id = id,
         .attacker = squad,
         .defender = world_.Read<Server::BattleSquad>(
             "opponents/" + contest.id + (number > 1 ? "_" + std::to_string(number) : "")),
         .report = Server::Report{.reportId = id,
                                  .type = ReportTypes::ArenaLog,
                                  .timeStamp = LocalWorld::Now(),
                                  .battleLogReport = summary}});
  }
  Server::BattleSquad SquadOf(const std::optional<std::string>& id) {
    const auto squad = world_.Shared<Cards>().InBattle(world_.Shared<SquadRoster>().At(id));
    // A commander alone does not make a squad, and neither does an empty grid.
    const bool hasMonsters = std::ranges::any_of(squad.cards, [](const auto& slot) {
      return slot.squadGridType != SquadGridTypes::Commander;
    });
    return hasMonsters ? squad : throw std::runtime_error("nobody is there to fight");
  }

  LocalWorld& world_;
  std::vector<Campaign> campaigns_;
  std::vector<Contest> contests_;
  std::map<std::string, std::vector<Server::Report>> reports_;  // by contest, the last one first
};

// Each handler holds a share of the same Arena, so they all see one state, and it lives as long as
// one of them does.
const LocalWorld::Answers answers([](LocalWorld& world) {
  const auto arena = std::make_shared<Arena>(world);
  auto answer = [&](auto operation) { return std::bind_front(operation, arena); };
  world.game.On<Server::RequestArenaCampaigns>(answer(&Arena::TellCampaigns));
  world.game.On<Server::RequestArenaContests>(answer(&Arena::TellContests));
  world.game.On<Server::EnterArenaCampaign>(answer(&Arena::Enter));
  world.game.On<Server::ClaimArenaContestLoot>(answer(&Arena::Collect));
  world.game.On<Server::RequestArenaContestReports>(answer(&Arena::TellReports));
});

}  // namespace
