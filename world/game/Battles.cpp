// The battles that the player has fought lately, and the reports of them.
#include <algorithm>

#include "engine/content/ContentFile.h"
#include "engine/language/CRCUtils.h"
#include "engine/platform/Files.h"
#include "enums/LabelTypes.h"
#include "enums/Stats.h"
#include "protocol/Definitions.h"
#include "protocol/Reports.h"
#include "protocol/Snapshots.h"
#include "world/LocalWorld.h"
#include "world/game/Fight.h"

namespace {

using Client = PacketServer::Client;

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
      if (label.type == LabelTypes::Name) names[kind.uniqueId] = texts[label.id];
    }
  }
  return names;
}

/// Monsters fight with the stats and the first skill of their kind.
void Equip(OptionalRecord<Server::BattleSquad>& squad,
           const std::vector<Server::MonsterDefinition>& kinds) {
  for (Server::BattleSquadSlot& slot : squad->cards) {
    const auto kind =
        std::ranges::find(kinds, Monsters(slot.cardId), &Server::MonsterDefinition::uniqueId);
    if (kind == kinds.end()) continue;  // a commander
    slot.skills = {{.type = kind->skill.front(), .level = 1}};
    slot.stats.push_back({Stats::Attack, float(kind->statAttack)});
    slot.stats.push_back({Stats::Defence, float(kind->statDefence)});
    slot.stats.push_back({Stats::Speed, float(kind->statSpeed)});
    slot.stats.push_back({Stats::Siege, float(kind->statSiege)});
  }
}

class Battles {
 public:
  explicit Battles(const LocalWorld& world)
      : reports_(world.Read<Server::UpdatePlayerReports>("reports").reports) {
    const auto monsters = world.Read<Server::UpdateGameDefinitions>("definitions").monsters;
    const MonsterNames names = NamesOf(monsters, world);
    for (Server::Report& report : reports_) {
      report.timeStamp += LocalWorld::Now();  // given as how long ago it was
      if (!report.battleLogReport) continue;
      const std::string id = report.battleLogReport->battleLogId.value();
      auto log = world.Read<Server::BattleLog>("battles/" + id);
      log.id = log.logHash = id;
      log.battleType = report.battleLogReport->battleType;
      log.report = report;
      Equip(log.attacker, monsters);
      Equip(log.defender, monsters);
      Fight(log, names);
      report = *log.report;
      logs_[id] = std::move(log);
    }
  }

  void TellReports(Client& client, const Server::RequestPlayerReports& request) const {
    Server::UpdatePlayerReports page{
        .start = request.start, .type = request.reportType, .requested = true};
    for (const Server::Report& report : reports_) {
      if (report.type != request.reportType) continue;
      const int place = page.totalCount++;
      if (place >= request.start && place - request.start < request.count) {
        page.reports.push_back(report);
      }
    }
    client.Push(page);
  }
  void Tell(Client& client, const Server::RequestBattleLog& request) const {
    Server::BattleLog log = logs_.at(request.battleLogId.value());
    if (!request.fullLog) log.log.reset();
    client.Push(log);
  }
  void TakeSnapshot(Client& client, const Server::SnapshotBattleLog& request) const {
    client.Push(Server::SnapshotBattleLogResult{
        .logSnapshotHash = logs_.at(request.battleLogHash.value()).logHash});
  }
  void ShowSnapshot(Client& client, const Server::RequestBattleLogSnapshot& request) const {
    client.Push(Server::RequestBattleLogSnapshotResult{.battleLog =
                                                           logs_.at(request.snapshotHash.value())});
  }

 private:
  std::vector<Server::Report> reports_;  // the last one first
  std::map<std::string, Server::BattleLog> logs_;
};

const LocalWorld::Answers battles([](LocalWorld& world) {
  const auto battles = std::make_shared<const Battles>(world);
  auto answer = [&](auto operation) { return std::bind_front(operation, battles); };
  world.game.On<Server::RequestPlayerReports>(answer(&Battles::TellReports));
  world.game.On<Server::RequestBattleLog>(answer(&Battles::Tell));
  world.game.On<Server::SnapshotBattleLog>(answer(&Battles::TakeSnapshot));
  world.game.On<Server::RequestBattleLogSnapshot>(answer(&Battles::ShowSnapshot));
});

}  // namespace
