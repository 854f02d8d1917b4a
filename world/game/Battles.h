#pragma once

#include <algorithm>

#include "protocol/MonsterDefinitions.h"
#include "protocol/Reports.h"
#include "protocol/Snapshots.h"
#include "world/LocalWorld.h"
#include "world/game/Boosts.h"
#include "world/game/Fight.h"
#include "world/game/Players.h"

class Cards;
class Leadership;

/// What a history of battles shows at a time.
template <class Page>
void TakePage(Page& page, const std::vector<Server::Report>& all, int number) {
  constexpr int kReportsOnAPage = 4;
  const int count = int(all.size());
  const int first = std::clamp(number * kReportsOnAPage, 0, count);
  page.reports.assign(all.begin() + first, all.begin() + std::min(first + kReportsOnAPage, count));
  page.pageTotal = (count + kReportsOnAPage - 1) / kReportsOnAPage;
}

/// The battles that the player has fought lately, and the reports in his inbox.
class Battles {
 public:
  explicit Battles(LocalWorld& world);

  /// Of a battle of that kind. Never one of a former run: clients keep the logs that they have
  /// read.
  std::string NewId(const std::string& kind);

  /// Has the two squads fight, with the battle's id and report given. The report comes first in the
  /// inbox. Of an attack on land without a title it tells how that went. The loot is for a victory
  /// that leaves nothing standing. Catapults help in a siege, with so much damage.
  const Server::Report& Fight(Server::BattleLog battle, float catapults = 0);

  /// What tells the player of a report that has just come.
  Server::UpdatePlayerReports News(const Server::Report& report);
  /// How many the player has not looked at: a few at first.
  int newReports = 2;

  const Server::BattleLog& At(const std::string& id) const { return logs_.at(id); }

  void TellReports(PacketServer::Client& client, const Server::RequestPlayerReports& request) const;
  void TellHistory(PacketServer::Client& client,
                   const Server::RequestMapTileReports& request) const;
  /// With that the player has read its report.
  void Tell(PacketServer::Client& client, const Server::RequestBattleLog& request);
  void TakeSnapshot(PacketServer::Client& client, const Server::SnapshotBattleLog& request) const;
  void ShowSnapshot(PacketServer::Client& client,
                    const Server::RequestBattleLogSnapshot& request) const;

 private:
  /// As they are called now.
  void Name(Server::BattleLogReport& battle) const;

  /// Monsters fight with the stats of their level and the first skill of their kind, the player's
  /// with his boosts.
  void Equip(OptionalRecord<Server::BattleSquad>& squad) const;

  Players& players_;
  const Boosts& boosts_;
  const Cards& cards_;
  const Leadership& leadership_;
  const std::vector<Server::MonsterDefinition> monsters_;
  const MonsterNames names_;
  const Siege siege_;
  std::vector<Server::Report> reports_;  // the last one first
  std::map<std::string, Server::BattleLog> logs_;
  int fought_ = 0;
};
