#pragma once

#include "definitions/EffectDefinitions.h"
#include "engine/assets/Sprite.h"
#include "engine/language/TimeSpan.h"
#include "ui/binding/BindingUtils.h"
#include "ui/pages/GuiPageContent.h"

/// The player has reached another VIP level, or several at once: what they bring him.
class VipRewardsDialog : public GuiPageContent {
 public:
  Bindable<int> OldLevel, NewLevel;
  BindableAsset<Sprite> VipOldLevelIcon, VipNewLevelIcon;
  /// What holds from now on, then what he gets once.
  Bindable<std::vector<EffectDefinition>> Rewards;
  Bindable<TimeSpan> TimeAdded;  ///< to his membership

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
};
