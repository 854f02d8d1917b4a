#pragma once

#include "engine/assets/Sprite.h"
#include "model/cards/Card.h"
#include "net/NetworkItemView.h"
#include "ui/lists/ItemView.h"

/// For s_dialog_stat_breakdown, s_dialog_stat_points and s_dialog_reset_stat_points.
struct CardStatBreakdownDialogParameters {
  Ref<::Card> Card;
  ::Stats Stat{};  // for the first of them
  bool operator==(const CardStatBreakdownDialogParameters&) const = default;
};

/// Shows one stat of a monster and where it comes from.
class CardDetailStatView : public NetworkItemView<ItemView<Ref<Card>>> {
 public:
  Bindable<::Stats> Stat;

  Bindable<std::string> StatName, MonsterTypeName;
  Bindable<Handle<Sprite>> StatIcon;
  Bindable<bool> CanAddStatPoints;
  Bindable<bool> PassiveSkillsOnly;  // nothing but skills changes it
  Bindable<float> BaseValue, StatBonus, VariantBonus, ResearchBonus, AffinityBonus, SameRaceBonus,
      SkillBonus;
  Bindable<float> StaticTotal;   // the monster's own: what it has and the points spent on it
  Bindable<float> DynamicBonus;  // all else
  Bindable<float> TotalValue;

  static bool CanSpendPointsOn(::Stats stat);

  void Refresh() override;
  void ViewBreakdownDialog();

 protected:
  void OnEnable() override;
};
