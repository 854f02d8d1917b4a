#pragma once

#include "engine/math/Vector2.h"
#include "model/reports/Report.h"
#include "protocol/Reports.h"

/// A battle in short: who fought whom and where, under which conditions, and who won. It has the
/// fields of the server's record; the kinds that were left out there are named here, None or
/// Default for example.
class BattleLogReport : public Report, public Server::BattleLogReport {
 public:
  explicit BattleLogReport(const Server::Report& record, bool isDialog = false);

  bool IsDialog;  // one of a dialog's list, not of the inbox
  // Where it was fought: one of them at most.
  bool IsFromMap, IsFromCity, IsFromArena;
  // On the map, else 0.
  Vector2 MapLocation, MapStartLocation;
  Entities CityEntity;  // in the city, else 0
  // In the language of the time when the report came.
  std::string Title, SubTitle;

  // An unfinished battle has nobody won.
  bool AttackerWon() const { return !unfinished && victorId == attackerPlayerId; }
  /// The side for which the report was written has won.
  bool IsVictorious() const {
    return !unfinished && victorId == (attackersPerspective ? attackerPlayerId : defenderPlayerId);
  }
  bool IsDefeat() const { return !unfinished && !IsVictorious(); }
  /// Whose colours the attackers wear. Whoever watches others fight is for his allies, else for
  /// those who attack.
  bool IsAttackerFriend() const;
  /// Whoever attacked and was overwhelmed has seen nothing.
  bool CanViewBattle() const;
  /// Of the land, where nobody owned it and nothing stood on it.
  std::string GetDefenderName() const;
  /// What was fought for can be taken.
  bool IsSiegable() const;
  /// Land on which nothing stood belongs to the attackers now.
  bool TookLand() const;
};
