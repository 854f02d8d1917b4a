#pragma once

#include <optional>

#include "definitions/Definition.h"
#include "definitions/ResourceAmount.h"
#include "engine/language/DateTime.h"
#include "engine/values/Ref.h"
#include "model/battles/BattleLogEntry.h"
#include "model/battles/BattleLogReport.h"
#include "net/NetworkItem.h"

class Squad;

/// A battle that was fought, with both squads as they were then. SquadState knows these two by
/// their ids for as long as somebody holds the log.
class BattleLog : public NetworkItem {
 public:
  explicit BattleLog(Server::BattleLog record);
  ~BattleLog();

  const std::string Id;
  const std::string TharnumId;        // the world that it was fought in
  const std::string LogHash;          // by which it is shared
  std::optional<BattleLogEntry> Log;  // all that happened; only where it was asked for
  const Ref<BattleLogReport> Report;
  const Ref<Squad> AttackerSquad, DefenderSquad;
  const BattleTypes BattleType;  // 0 where the server says none; the report has one always
  const std::vector<ResourceAmount> Loot;
  const StatMap Stats;
  const FlagMap Flags;
  const std::string HTML, HTMLHost;  // the log as a page, and where its links start from

  bool IsArena() const;
  DateTime GetTimeStamp() const;
};
