#include <algorithm>

#include "core/DictionaryExtensions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/RewardDefinitions.h"
#include "model/player/PlayerState.h"
#include "ui/lists/DynamicListView.h"
#include "ui/scrolling/ScrollRectSnap.h"

namespace {

/// One VIP level: what it takes, and what it gives while the player has it.
class VipLevelView : public ItemView<Ref<VipLevelDefinition>> {
 public:
  Bindable<int> Level, Xp;
  Bindable<bool> IsCurrentLevel;
  Bindable<std::vector<EffectDefinition>> Effects;

  void Refresh() override;

 protected:
  void OnEnable() override;
};

/// All levels side by side, beside a ScrollRectSnap. It opens at the player's next one, and follows
/// him when he rises meanwhile.
class VipLevelsListView : public DynamicListView<VipLevelView> {
 protected:
  void OnEnable() override;

 private:
  int PlaceOfNextLevel() const;
};

}  // namespace

MEMBERS(VipLevelView, Level, Xp, IsCurrentLevel, Effects)
MEMBERS(VipLevelsListView)

namespace {

int LevelOfPlayer() { return PlayerState::me ? PlayerState::me->VipLevel : 0; }

}  // namespace

void VipLevelView::OnEnable() {
  ItemView::OnEnable();
  Listen(PlayerState::_onVipStateUpdated, &VipLevelView::Refresh);
}

void VipLevelView::Refresh() {
  ItemView::Refresh();
  if (!Item()) return;
  const VipLevelDefinition& level = *Item();
  Level = level.level;
  Xp = level.xp;
  IsCurrentLevel = level.level == LevelOfPlayer();
  Effects.SetListValue(level.Effects);
  PopulateImages(level.Images);
}

void VipLevelsListView::OnEnable() {
  DynamicListView::OnEnable();
  SetItems(GetValues(GameDefinitions::VipLevels));
  const Handle<ScrollRectSnap> snap = Object().Get<ScrollRectSnap>();
  snap->SetStartingPage(PlaceOfNextLevel());
  Listen(PlayerState::_onVipStateUpdated, [this, snap] {
    if (snap->CurrentPage < PlaceOfNextLevel()) snap->SetPage(PlaceOfNextLevel());
  });
}

/// The last one for who has reached it.
int VipLevelsListView::PlaceOfNextLevel() const {
  const auto next = std::ranges::find_if(
      Items(), [](const auto& level) { return level->level > LevelOfPlayer(); });
  return int(std::min(next - Items().begin(), std::ssize(Items()) - 1));
}
