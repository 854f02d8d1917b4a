#pragma once

#include "protocol/Entities.h"
#include "protocol/Shared.h"
#include "world/LocalWorld.h"

/// How far the player has come, for all that depends on it: quests, events. What he does is counted
/// from the world's beginning; a second may pass before it shows.
class Progress {
 public:
  explicit Progress(LocalWorld& world);

  /// He has done it again, or that often.
  void Count(Stats deed, int times = 1) { deeds_[deed] += times; }
  int TimesDone(Stats deed) const;
  /// What he has built or researched since then has given him so much power.
  int PowerBy(Stats upgrades) const;
  /// Of a requirement, and what has to be reached: a number of things, or a level of one.
  int Of(const Server::Prerequisite& needed) const;
  static int Target(const Server::Prerequisite& needed);

  /// Called each second.
  std::vector<std::function<void()>> watchers;

 private:
  void Watch();
  void CountUpgrades();
  void CountPower();

  LocalWorld& world_;
  const std::int32_t firstPower_;
  std::map<Entities, Stats> upgradeDeeds_;  // what an upgrade counts as
  std::map<std::string, std::int32_t> levels_;
  std::map<Stats, int> deeds_;
};
