// The battles that the player has fought lately, and the reports of them.
#include "world/game/Battles.h"

#include <algorithm>

#include "engine/content/ContentFile.h"
#include "engine/language/CRCUtils.h"
#include "engine/platform/Files.h"
#include "enums/BattleReportContextTypes.h"
#include "enums/BattleReportTypes.h"
#include "enums/BattleTypes.h"
#include "enums/EffectTypes.h"
#include "enums/LabelTypes.h"
#include "enums/SquadGridTypes.h"
#include "enums/Stats.h"
#include "protocol/Definitions.h"
#include "world/game/Cards.h"
#include "world/game/Leadership.h"

namespace {

using Client = PacketServer::Client;

// Joins two sources: the file gives texts under readable ids, the definitions know them by the
// checksum of the id. Hashing the file's ids makes them match.
MonsterNames NamesOf(const std::vector<Server::MonsterDefinition>& kinds, const LocalWorld& world) {
  const std::filesystem::path file = world.settings.content / "world/strings/cards.json";
  std::map<Strings, std::string> texts;
  ContentFile({file, Files::Read(file).value()})
      .Value()
      .ForEach([&](const std::string& id, const auto& text) {
        texts[Strings(CRCUtils::GenerateInt(id))] = text.Text();
      });
  MonsterNames names;
  for (const Server::MonsterDefinition& kind : kinds) {
    for (const Server::Label& label : kind.label) {
      // A label whose text is not in the file gives an empty name, and a kind without a name label
      // gets no entry.
      if (label.type == LabelTypes::Name) names[kind.uniqueId] = texts[label.id];
    }
  }
  return names;
}

bool IsOfKind(const Server::BattleLogReport& battle, BattleReportTypes kind) {
  if (kind == BattleReportTypes() || kind == BattleReportTypes::All) return true;
  if (kind == BattleReportTypes::Attacker) return battle.attackersPerspective;
  if (kind == BattleReportTypes::Defender) return !battle.attackersPerspective;
  // Compares the bare numbers of two enums, so the values that both have must stay equal.
  return int(kind) == int(battle.battleType);  // the others have the name of what was fought for
}

// Every condition must hold, but one left empty in the request lets all battles through. If a
// place is asked for, a battle without one is left out.
bool IsAskedFor(const Server::BattleLogReport& battle, const std::string& me,
                const Server::RequestPlayerReports& request) {
  const bool isOwn = battle.attackerPlayerId == me || battle.defenderPlayerId == me;
  const std::string& name = request.battleReportPlayerName;
  const OptionalRecord<Server::Coord>&place = request.battleReportLocation,
        &at = battle.mapLocation;
  // A request for the alliance wants the battles that the player took no part in, any other
  // request his own.
  return isOwn == (request.battleReportContextType != BattleReportContextTypes::Alliance) &&
         IsOfKind(battle, request.battleReportType) &&
         (name.empty() || battle.attackerName == name || battle.defenderName == name) &&
         (!place || (at && at->x == place->x && at->y == place->y));
}

}  // namespace

// The names are made from monsters_, so that member has to stay declared before names_. The
// reports that were read go through Fight like new ones, which gives each its log.
Battles::Battles(LocalWorld& world)
    : players_(world.Shared<Players>()),
      boosts_(world.Shared<Boosts>()),
      cards_(world.Shared<Cards>()),
      leadership_(world.Shared<Leadership>()),
      monsters_(world.Read<Server::UpdateGameDefinitions>("definitions").monsters),
      names_(NamesOf(monsters_, world)),
      siege_(world) {
  auto reports = world.Read<Server::UpdatePlayerReports>("reports").reports;
  // Oldest first, because each is put at the front in turn and the newest has to end up there.
  std::ranges::stable_sort(reports, {}, &Server::Report::timeStamp);
  for (Server::Report& report : reports) {
    report.timeStamp += LocalWorld::Now();  // given as how long ago it was
    if (report.battleLogReport) {
      const std::string id = report.battleLogReport->battleLogId.value();
      // "forest-2" is fought as "forest" was.
      auto log = world.Read<Server::BattleLog>("battles/" + id.substr(0, id.find('-')));
      // The full id is put back, so that battles sharing one file still have logs of their own.
      log.id = id;
      if (log.attacker) log.attacker->playerId = report.battleLogReport->attackerPlayerId;
      log.report = report;
      Fight(std::move(log));
    } else {
      reports_.insert(reports_.begin(), report);
    }
  }
}

std::string Battles::NewId(const std::string& kind) {
  // The counter tells apart two battles in the same millisecond, and the time those of different
  // runs, as the counter starts over: "raid" at 5000 gives "raid5000-1".
  return kind + std::to_string(LocalWorld::Now()) + "-" + std::to_string(++fought_);
}

// Equips both squads, lets them fight, settles loot and title by the outcome, then files the
// report and the log. The reference it returns holds only until the next report is put into the
// inbox.
const Server::Report& Battles::Fight(Server::BattleLog battle, float catapults) {
  // The id serves as the hash too, and under it the log is found again later.
  battle.logHash = battle.id.value();
  Name(*battle.report->battleLogReport);
  battle.battleType = battle.report->battleLogReport->battleType;
  Equip(battle.attacker);
  Equip(battle.defender);
  if (!battle.log) {  // else it is told already
    // Each monster is told of with what is its own.
    const auto attacker = battle.attacker, defender = battle.defender;
    // Leaders change the squads for the fight alone. The copies taken above, equipped but not yet
    // led, are put back into the log afterwards.
    for (auto* squad : {&battle.attacker, &battle.defender}) {
      if (*squad) leadership_.Lead(**squad);
    }
    ::Fight(battle, names_, siege_, catapults);
    battle.attacker = attacker;
    battle.defender = defender;
  }
  Server::BattleLogReport& report = *battle.report->battleLogReport;
  const bool hasWon = report.victorId == report.attackerPlayerId;
  const bool holds = report.battleObjectiveRemainingHP > 0;
  // Read after the fight, since the victor and the remaining hit points may come from it.
  if (!hasWon || holds) battle.loot.clear();
  if (report.mapLocation && !report.title) {
    report.title = Server::OptionallyLocalisedString{
        .content = !hasWon ? "Your squad was beaten back"
                   : holds ? "Your squad has won, but the place still holds"
                           : "Your squad has reached its goal"};
  }
  // Has to be copied before the next line moves the battle away.
  reports_.insert(reports_.begin(), *battle.report);
  logs_[battle.logHash] = std::move(battle);
  return reports_.front();
}

// Fills in what the slots lack and keeps the stats that were given.
void Battles::Equip(OptionalRecord<Server::BattleSquad>& squad) const {
  if (!squad) return;
  float strength = 1;
  if (squad->playerId == players_.Me().playerId) {
    for (const Server::EffectDefinition& effect : boosts_.Now()) {
      // The boosts add up before they are applied: 10 and 5 make 1.15, not 1.1 times 1.05.
      if (effect.type == EffectTypes::MonsterStatModifier) strength += float(effect.delta) / 100;
    }
  }
  for (Server::BattleSquadSlot& slot : squad->cards) {
    // A monster that already has skills is left alone, so the boosts are not applied to it a
    // second time.
    const bool hasFought = !slot.skills.empty();
    if (slot.squadGridType == SquadGridTypes::Commander || hasFought) continue;
    const auto kind =
        std::ranges::find(monsters_, Monsters(slot.cardId), &Server::MonsterDefinition::uniqueId);
    if (kind == monsters_.end()) throw std::runtime_error("a monster of an unknown kind fights");
    slot.skills = {{.type = kind->skill.front(), .level = 1}};
    const auto level = std::ranges::find(slot.stats, Stats::Level, &Server::Stat::type);
    // Taken as a plain value, because adding stats below may invalidate the iterator. Without a
    // level the monster counts as level 1.
    const float reached = level == slot.stats.end() ? 1 : level->value;
    const auto addUnlessKnown = [&](Stats type, float value) {
      const bool isKnown = std::ranges::count(slot.stats, type, &Server::Stat::type) > 0;
      if (!isKnown) slot.stats.push_back({type, value});
    };
    using enum Stats;
    for (const Stats type : {Attack, Defence, Intelligence, Speed, Siege}) {
      addUnlessKnown(type, cards_.StatOf(*kind, type, reached));
    }
    addUnlessKnown(Stamina, 100);
    // Attack is the one stat that boosts raise: 200 at a strength of 1.15 becomes 230. It is sure
    // to be found, as the loop has added it where it was missing.
    std::ranges::find(slot.stats, Stats::Attack, &Server::Stat::type)->value *= strength;
  }
}

// Raises the count of new reports with each call, so it is to be called once for a report. The
// total covers the reports of the same type only.
Server::UpdatePlayerReports Battles::News(const Server::Report& report) {
  const auto total = std::ranges::count(reports_, report.type, &Server::Report::type);
  return {.reports = {report},
          .newCount = ++newReports,
          .totalCount = std::int32_t(total),
          .type = report.type};
}

// A name that is given stays, but the avatar of a known player replaces the one in the report.
// Unknown players keep what the report says.
void Battles::Name(Server::BattleLogReport& battle) const {
  const auto name = [this](const std::optional<std::string>& id, std::string& shown,
                           HeroAvatars& avatar) {
    const Server::Player* player = players_.Find(id.value_or(""));
    if (player && shown.empty()) shown = player->name;
    if (player && player->heroInfo) avatar = player->heroInfo->heroAvatar;
  };
  name(battle.attackerPlayerId, battle.attackerName, battle.attackerHeroAvatarType);
  name(battle.defenderPlayerId, battle.defenderName, battle.defenderHeroAvatarType);
}

void Battles::TellReports(Client& client, const Server::RequestPlayerReports& request) const {
  Server::UpdatePlayerReports page{.newCount = newReports,
                                   .start = request.start,
                                   .type = request.reportType,
                                   .requested = true};
  for (const Server::Report& report : reports_) {
    if (report.type != request.reportType) continue;
    // The battle filters don't touch reports that are not of battles; for those the type is
    // enough.
    if (report.battleLogReport &&
        !IsAskedFor(*report.battleLogReport, players_.Me().playerId, request))
      continue;
    // Counts every match, also those outside the page, so the client learns the total: with start
    // 10 and count 5 it gets places 10 to 14.
    const int place = page.totalCount++;
    if (place >= request.start && place - request.start < request.count) {
      page.reports.push_back(report);
    }
  }
  client.Push(page);
}

// The request must name a location. The reports are filtered before they are cut into pages, so
// the number of pages is that of this place alone.
void Battles::TellHistory(Client& client, const Server::RequestMapTileReports& request) const {
  std::vector<Server::Report> there;
  std::ranges::copy_if(reports_, std::back_inserter(there), [&](const Server::Report& report) {
    const auto& place = report.battleLogReport ? report.battleLogReport->mapLocation : std::nullopt;
    return place && place->x == request.location->x && place->y == request.location->y;
  });
  Server::MapTileReports page{.location = request.location};
  TakePage(page, there, request.page);
  client.Push(page);
}

void Battles::Tell(Client& client, const Server::RequestBattleLog& request) {
  // A copy, so leaving out the course of the fight below doesn't take it from the stored log. An
  // unknown id throws.
  Server::BattleLog log = logs_.at(request.battleLogId.value());
  if (!request.fullLog) {
    log.log.reset();
  } else {
    const auto report =
        std::ranges::find(reports_, log.report->reportId, &Server::Report::reportId);
    // Marks the report in the inbox, which is a separate copy from the one inside the log.
    if (report != reports_.end()) report->read = true;
  }
  client.Push(log);
}

void Battles::TakeSnapshot(Client& client, const Server::SnapshotBattleLog& request) const {
  // Nothing is copied: the log is stored under its hash already, so the lookup only makes sure
  // that it exists.
  client.Push(Server::SnapshotBattleLogResult{.logSnapshotHash =
                                                  logs_.at(request.battleLogHash.value()).logHash});
}

void Battles::ShowSnapshot(Client& client, const Server::RequestBattleLogSnapshot& request) const {
  client.Push(
      Server::RequestBattleLogSnapshotResult{.battleLog = logs_.at(request.snapshotHash.value())});
}

namespace {

const LocalWorld::Answers battles([](LocalWorld& world) {
  // The world shares this object, so the handlers can do with a plain pointer to it.
  Battles& battles = world.Shared<Battles>();
  auto answer = [&](auto operation) { return std::bind_front(operation, &battles); };
  world.game.On<Server::RequestPlayerReports>(answer(&Battles::TellReports));
  world.game.On<Server::RequestMapTileReports>(answer(&Battles::TellHistory));
  world.game.On<Server::RequestBattleLog>(answer(&Battles::Tell));
  world.game.On<Server::SnapshotBattleLog>(answer(&Battles::TakeSnapshot));
  world.game.On<Server::RequestBattleLogSnapshot>(answer(&Battles::ShowSnapshot));
});

}  // namespace
