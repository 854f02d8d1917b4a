#pragma once

#include "assets/BindableAsset.h"
#include "battle/replay/BattlePlayback.h"
#include "definitions/ResourceAmount.h"
#include "ui/lists/DynamicListView.h"

class ResourceView;

/// What a battle has cost a fighter.
struct BattleLoss {
  Handle<Sprite> figure;
  bool leads = false;
  float troops = 0;
};

class BattleLossView : public ItemView<Ref<BattleLoss>> {
 public:
  Bindable<Handle<Sprite>> Figure;
  Bindable<bool> Leads;
  Bindable<std::string> Lost;  ///< "- 240"

  void Refresh() override;
};

/// What came of a battle, for the one who looks at it: shown when its replay has come to the end.
/// Who watches others fight sees it as those do who attacked.
class BattleResultView : public Component {
 public:
  Handle<BattlePlayback> playback;
  Handle<DynamicListView<BattleLossView>> losses;
  Handle<DynamicListView<ResourceView>> loot;

  Bindable<bool> IsShown;
  Bindable<bool> HasWon, HasLost, IsUndecided;  // one of them

  /// The player looks at the field again.
  void Hide() { IsShown = false; }

 protected:
  void OnEnable() override;

 private:
  void Refresh();
  void ShowLosses(const BattleTeam& team);
};
