/*
 * Glides a scroll view towards a target between 0 and 1, covering a share of the remaining way
 * each frame. SnapTo sets the target and OnLateUpdate follows it until it arrives. A drag clears
 * the target, and its end reports the position, from which the owner may call SnapTo again.
 */
#include "ui/scrolling/ScrollRectElasticSnap.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"
#include "engine/widgets/ScrollView.h"

MEMBERS(ScrollRectElasticSnap, onReleased, StopSnapping)

void ScrollRectElasticSnap::OnEnable() {
  view_ = Object().Get<ScrollView>();
  Listen(view_->onBeginDrag, &ScrollRectElasticSnap::StopSnapping);
  Listen(view_->onEndDrag, [this] { onReleased(Position()); });
}

float ScrollRectElasticSnap::Position() const {
  return view_->vertical ? view_->VerticalPosition() : view_->HorizontalPosition();
}

void ScrollRectElasticSnap::SetPosition(float position) {
  view_->velocity = {};
  if (view_->vertical) {
    view_->SetVerticalPosition(position);
  } else {
    view_->SetHorizontalPosition(position);
  }
}

void ScrollRectElasticSnap::SnapTo(float position, bool immediate) {
  target_.reset();
  if (immediate) return SetPosition(position);
  target_ = std::clamp(position, 0.0f, 1.0f);
}

void ScrollRectElasticSnap::OnLateUpdate() {
  constexpr float kClose = 1e-4f;
  if (!target_) return;
  // The view's own elasticity tells what part of the way it goes in a sixtieth of a second.
  const float left =
      std::pow(std::clamp(1 - view_->elasticity, 0.0f, 1.0f), Clock::RealDeltaTime() * 60);
  // With an elasticity of 0.1 and a frame of 1/60 s, 0.9 of the way is left: from 1.0 towards 0.5
  // it comes to 0.95.
  const float rest = (Position() - *target_) * left;
  const bool arrives = std::abs(rest) < kClose;
  SetPosition(arrives ? *target_ : *target_ + rest);
  if (arrives) target_.reset();
}
