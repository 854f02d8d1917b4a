/*
 * Shows, hides and lifts fighters at once, without taking time; parts that do not exist are passed
 * over.
 */
#include "battle/replay/FighterStates.h"

#include "engine/objects/SceneObject.h"
#include "engine/world/Drawable.h"

SetAnimationVisibilityState::SetAnimationVisibilityState(const BattleGridSlot& slot, bool visible,
                                                         bool hudVisible)
    : shown_{{{slot.Figure, visible, true},
              {slot.OccupantBindings->EffectsRoot, visible, true},
              {slot.OccupantBindings->HUDRoot, hudVisible, true}}} {}

void SetAnimationVisibilityState::Apply() {
  for (Shown& one : shown_) {
    if (!one.object) continue;
    // Noted at each Apply, so Revert brings back what was there just before.
    one.wasVisible = one.object->ActiveSelf();
    one.object->SetActive(one.isVisible);
  }
}

void SetAnimationVisibilityState::Revert() {
  for (const Shown& one : shown_) {
    if (one.object) one.object->SetActive(one.wasVisible);
  }
}

void RaiseFighterState::Raise(int step) {
  if (!fighter_) return;
  // Added, not set, so parts keep their order among themselves: 3 and 5 become 23 and 25.
  for (const auto& drawable : fighter_->GetAllInChildren<Drawable>())
    drawable->sortingOrder += step;
}
