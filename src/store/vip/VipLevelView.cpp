#include "store/vip/VipLevelView.h"

#include <algorithm>

#include "core/DictionaryExtensions.h"
#include "definitions/GameDefinitions.h"
#include "model/player/PlayerState.h"
#include "ui/scrolling/ScrollRectSnap.h"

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
