#pragma once

#include <array>
#include <memory>

#include "core/DictionaryWithDefault.h"
#include "definitions/Definition.h"
#include "engine/values/Callback.h"
#include "engine/values/Handle.h"
#include "net/NetworkItem.h"
#include "protocol/Cards.h"

class Entity;
class Monster;

/// What the server told last of the stats of one monster.
struct CalculateStartingStatsResponse {
  explicit CalculateStartingStatsResponse(const Server::CalculateStartingStatsResponse& response);

  StatMap BaseValues, ResearchBonuses, AffinityBonuses, SameRaceBonuses, SkillBonuses, StatBonuses,
      TotalValues;
  std::string CardId;
  bool IsCurrent = true;  // else a forecast with points that are not spent yet
  int UnspentPoints = 0;
  Dictionary<std::string, Server::SkillInfo> Skills;  // by the ids of their entities
};

/// Where one stat of a monster comes from: as far as the client can tell, or as the server says.
struct CardDetailStat {
  CardDetailStat(::Stats stat, const Monster& card,
                 const CalculateStartingStatsResponse* response = nullptr);

  ::Stats Stat;
  float BaseValue = 0;     // at the monster's level
  float VariantBonus = 0;  // what the base value owes to the variant
  float StatBonus = 0;     // of points spent
  float ResearchBonus = 0;
  float Total = 0;
  float AffinityBonus = 0, SameRaceBonus = 0, SkillBonus = 0;  // known to the server only

  float Bonus() const { return Total - BaseValue; }

 private:
  void Split(const Monster& card);
  void Apply(const CalculateStartingStatsResponse& response);
};

/// Explains the stats of one monster. Always made by `New<CardStatsBreakdown>(...)`.
class CardStatsBreakdown : public NetworkItem,
                           public std::enable_shared_from_this<CardStatsBreakdown> {
 public:
  explicit CardStatsBreakdown(const Monster& card,
                              const Server::CalculateStartingStatsResponse* response = nullptr);

  static const std::array<::Stats, 6> ContainedStats;

  int UnspentPoints = 0;
  bool IsCurrent = true;  // else a forecast with points that are not spent yet

  /// The server has not told anything.
  bool IsLocal() const { return !serverData_; }
  bool IsRequesting() const { return isRequesting_; }
  /// Null forgets what the server told.
  void SetServerData(const Server::CalculateStartingStatsResponse* response);
  const CardDetailStat& Get(::Stats stat);
  bool HasStat(::Stats stat) const { return contents_.ContainsKey(stat); }
  /// Null where the server has not told of the skill at its present level.
  const Server::SkillInfo* GetSkillInfo(const Entity& skill) const;

  /// Asks the server, and tells whether it has answered. The answer is found in the monster's
  /// breakdown, which may be another one by then.
  void RequestStats(const Callback<void(bool)>& answered);
  void ClearRequestStatsCallback() { waiting_.clear(); }

 private:
  void OnAnswered(bool success);

  Handle<const Monster> card_;
  Dictionary<::Stats, CardDetailStat> contents_;
  std::unique_ptr<CalculateStartingStatsResponse> serverData_;
  bool isRequesting_ = false;
  std::vector<Callback<void(bool)>> waiting_;
};
