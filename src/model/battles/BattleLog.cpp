/*
 * Turns the server's record of a battle into the object that the game shows. Missing parts of the
 * record become empty ones, so Report and both squads always exist. The squads take their place
 * from the report, and are then entered in SquadState under their ids; the destructor takes these
 * ids out again.
 */
#include "model/battles/BattleLog.h"

#include "core/TimeUtils.h"
#include "enums/BattleTypes.h"
#include "model/squads/SquadState.h"
#include "net/GameServer4X.h"

namespace {

Ref<Squad> SquadOf(const OptionalRecord<Server::BattleSquad>& record) {
  return New<Squad>(record ? *record : Server::BattleSquad());
}

}  // namespace

BattleLog::BattleLog(Server::BattleLog record)
    : Id(record.id.value_or("")),
      TharnumId(record.tharnumId.empty() ? *GameServer4X::ServerName : record.tharnumId),
      LogHash(std::move(record.logHash)),
      Report(New<BattleLogReport>(record.report ? *record.report : Server::Report())),
      AttackerSquad(SquadOf(record.attacker)),
      DefenderSquad(SquadOf(record.defender)),
      BattleType(record.battleType),
      Loot(record.loot.begin(), record.loot.end()),
      Stats(std::move(record.stat)),
      Flags(std::move(record.flag)),
      HTML(std::move(record.html)),
      HTMLHost(std::move(record.htmlHost)) {
  // Stays empty where the server sent the log without its steps.
  if (record.log) Log.emplace(std::move(*record.log));
  for (const Ref<Squad>& squad : {AttackerSquad, DefenderSquad}) {
    if (Report->IsFromMap) {
      squad->MapLocation = Report->MapLocation;
    } else {
      // For a battle in the arena, or one without any place, this is 0.
      squad->CityEntity = Report->CityEntity;
    }
    SquadState::Instance->Squads.Set(squad->SquadId, squad);
  }
}

BattleLog::~BattleLog() {
  // When the last logs go, SquadState may be gone before them.
  if (!SquadState::Instance) return;
  for (const Ref<Squad>& squad : {AttackerSquad, DefenderSquad}) {
    SquadState::Instance->Squads.Remove(squad->SquadId);
  }
}

bool BattleLog::IsArena() const { return BattleType == BattleTypes::Arena; }

DateTime BattleLog::GetTimeStamp() const { return TimeUtils::FromUnixTime(Report->TimeStamp); }
