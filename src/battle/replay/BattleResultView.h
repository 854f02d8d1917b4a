#pragma once

#include "assets/BindableAsset.h"
#include "battle/replay/BattlePlayback.h"
#include "definitions/ResourceAmount.h"
#include "ui/lists/DynamicListView.h"

class ResourceView;
enum class Strings : std::int32_t;

/// What a battle has cost a fighter.
struct BattleLoss {
  Handle<Sprite> figure, base;
  bool leads = false;
  float troops = 0;
};

class BattleLossView : public ItemView<Ref<BattleLoss>> {
 public:
  Bindable<Handle<Sprite>> Figure, Base;
  Bindable<bool> Leads;
  Bindable<std::string> Lost;  ///< "- 240"

  void Refresh() override;
};

/// What came of a battle, for the side that its report was written for: shown when its replay has
/// come to the end.
class BattleResultView : public Component {
 public:
  Handle<BattlePlayback> playback;
  Handle<DynamicListView<BattleLossView>> losses;
  Handle<DynamicListView<ResourceView>> loot;

  Bindable<bool> IsShown;
  Bindable<bool> HasWon, HasLost, IsUndecided;         // one of them
  Bindable<std::string> AttackersLeft, DefendersLeft;  ///< "180 of 300"
  Bindable<Strings> WithoutLoot;                       ///< what is said where there is none

  /// The player looks at the field again.
  void Hide() { IsShown = false; }
  /// Shows it again, if the replay is at its end.
  void Refresh();

 protected:
  void OnEnable() override;

 private:
  std::vector<ResourceAmount> ArenaLoot() const;
  void ShowLosses(const BattleTeam& team);
};
