/*
 * Splits each stat of a monster into the parts that add up to its total. Split estimates them from
 * the definition and the card; where the server has sent its own calculation, Apply puts those
 * figures over the estimate. SetServerData rebuilds the contained stats whenever that source
 * changes. RequestStats only asks and reports success: the figures themselves have to arrive
 * through SetServerData.
 */
#include "model/cards/CardStatsBreakdown.h"

#include <cmath>

#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "engine/language/Numbers.h"
#include "enums/GlobalSettings.h"
#include "enums/Stats.h"
#include "model/cards/Monster.h"
#include "model/entities/Entity.h"
#include "net/GameServer4X.h"

const std::array<Stats, 6> CardStatsBreakdown::ContainedStats = {
    Stats::Attack, Stats::Defence, Stats::Intelligence, Stats::Speed, Stats::Range, Stats::Siege};

CalculateStartingStatsResponse::CalculateStartingStatsResponse(
    const Server::CalculateStartingStatsResponse& response)
    : BaseValues(response.baseValues),
      ResearchBonuses(response.researchBonus),
      AffinityBonuses(response.affinityBonus),
      SameRaceBonuses(response.sameRaceBonus),
      SkillBonuses(response.skillBonus),
      StatBonuses(response.statBonus),
      TotalValues(response.totalValues),
      CardId(response.cardId.value_or("")),
      IsCurrent(!response.pointsSpent),
      UnspentPoints(response.statPoints) {
  for (const Server::SkillInfo& skill : response.skillInfo) {
    Skills[skill.databaseId.value_or("")] = skill;
  }
}

CardDetailStat::CardDetailStat(::Stats stat, const Monster& card,
                               const CalculateStartingStatsResponse* response)
    : Stat(stat) {
  Split(card);
  if (response) Apply(*response);
}

void CardDetailStat::Split(const Monster& card) {
  const Ref<MonsterDefinition> definition = card.Definition();
  // Without a definition, or for a stat that it lacks, the figures keep their initial values.
  if (!definition || !definition->Stats.ContainsKey(Stat)) return;
  const float first = definition->Stats[Stat];
  BaseValue = first;
  Total = card.Stats[Stat];
  if (const auto base = GameDefinitions::Monsters[definition->VariantBase]) {
    // Compares the values of the first level, so it is 0 for a kind that is its own base.
    VariantBonus = first - base->Stats[Stat];
  }
  if (Stat == Stats::Range) return;  // grows with nothing

  const Ref<MonsterTypeDefinition> race = GameDefinitions::MonsterTypes[definition->MonsterType];
  const float perLevel = GameDefinitions::GlobalSettingAsFloat(GlobalSettings::StatBoostPerLevel);
  const float base = first + (card.Stats[Stats::Level] - 1) * first * perLevel;
  ResearchBonus = first * ((race ? race->Stats[Stat] : 0) * 0.01f);
  // Of what isn't the player's own, nobody tells how it has grown.
  if (card.IsFake && Total == first) Total = base + ResearchBonus;
  constexpr float kRounding = 0.01f;  // by whoever has added it up
  // The points are what level and research don't explain. With first 100, level 5, 0.1 per level
  // and 20 percent research, base is 140 and research 20; a total of 175.3 leaves 15 points, and
  // BaseValue becomes 140.3. The small addition keeps a remainder of 14.995 from being cut to 14.
  StatBonus = std::floor(Total - (base + ResearchBonus) + kRounding);
  BaseValue = Total - (StatBonus + ResearchBonus);  // points are whole: it takes the rest
}

void CardDetailStat::Apply(const CalculateStartingStatsResponse& response) {
  // The estimate must not survive where the server tells of no points. Other parts that it leaves
  // out keep the values from Split.
  StatBonus = 0;
  auto take = [this](float& value, const StatMap& told) {
    if (const float* its = told.Find(Stat)) value = *its;
  };
  take(BaseValue, response.BaseValues);
  take(StatBonus, response.StatBonuses);
  take(ResearchBonus, response.ResearchBonuses);
  take(AffinityBonus, response.AffinityBonuses);
  take(SameRaceBonus, response.SameRaceBonuses);
  take(SkillBonus, response.SkillBonuses);
  take(Total, response.TotalValues);
}

CardStatsBreakdown::CardStatsBreakdown(const Monster& card,
                                       const Server::CalculateStartingStatsResponse* response)
    : UnspentPoints(ToInt(card.Stats[Stats::StatPoints])), card_(card) {
  SetServerData(response);
}

void CardStatsBreakdown::SetServerData(const Server::CalculateStartingStatsResponse* response) {
  // Keeps a copy, so the response may go once this returns. Null drops the server's figures but
  // leaves UnspentPoints and IsCurrent as they are.
  serverData_.reset(response ? new CalculateStartingStatsResponse(*response) : nullptr);
  if (serverData_) {
    UnspentPoints = serverData_->UnspentPoints;
    IsCurrent = serverData_->IsCurrent;
  }
  contents_.Clear();
  for (Stats stat : ContainedStats) {
    contents_.Add(stat, CardDetailStat(stat, *card_, serverData_.get()));
  }
}

const CardDetailStat& CardStatsBreakdown::Get(Stats stat) {
  const CardDetailStat* known = contents_.Find(stat);
  // Stats outside ContainedStats are worked out at the first request, from the card alone, and
  // kept until SetServerData clears them.
  return known ? *known : contents_.Add(stat, CardDetailStat(stat, *card_));
}

const Server::SkillInfo* CardStatsBreakdown::GetSkillInfo(const Entity& skill) const {
  const Server::SkillInfo* info = serverData_ ? serverData_->Skills.Find(skill.ID) : nullptr;
  // Figures for another level are no use: once a skill has risen from 3 to 4, those told for 3 are
  // withheld.
  return info && info->level == skill.Level ? info : nullptr;
}

void CardStatsBreakdown::RequestStats(const Callback<void(bool)>& answered) {
  // Where nothing can or need be asked, the caller is answered before this returns.
  if (!card_ || card_->IsFake || card_->IsSnapshot || serverData_) return answered(!IsLocal());
  waiting_.push_back(answered);
  // Callers who come while a request is out share its answer.
  if (isRequesting_) return;
  isRequesting_ = true;
  GameServer4X::Send(
      Server::CalculateStartingStats{.cardId = card_->InventoryId, .squadId = card_->SquadId},
      {kNoOwner,
       [self = shared_from_this()](int, int status) { self->OnAnswered(IsHandled(status)); }});
}

void CardStatsBreakdown::OnAnswered(bool success) {
  isRequesting_ = false;
  // The list is emptied and the flag cleared before anyone is called, so a callback may request
  // again without being lost or called twice.
  for (const Callback<void(bool)>& answered : std::exchange(waiting_, {})) answered(success);
}
