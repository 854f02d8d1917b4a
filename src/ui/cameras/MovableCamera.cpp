/*
 * Moves a camera by the ground point in the middle of its view: drags, journeys and corrections
 * are worked out as ways on the plane y = 0 and applied through Shift, which keeps the height.
 * OnDrag shifts at once and notes the way in recent_; Update makes a velocity of that, lets it run
 * out after the release, or travels to target_. A journey takes precedence over a finger. Excess
 * measures how far the view lies outside the area, and both kinds of movement are corrected by it.
 */
#include "ui/cameras/MovableCamera.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/Transform.h"
#include "engine/world/Camera.h"

void MovableCamera::SetCamera(Handle<Camera> camera) {
  camera_ = camera;
  Reset();
}

void MovableCamera::Reset() {
  dragged_ = moving_ = arrived_ = false;
  velocity_ = recent_ = {};
  speed_ = 0;
}

std::optional<Vector3> MovableCamera::GroundAt(Vector2 viewport) const {
  if (!camera_) return {};
  const Ray ray = camera_->ViewportRay(viewport);
  if (std::abs(ray.direction.y) < 1e-4f) return {};
  // From a height of 10 with a direction of y = -0.5 the quotient is -20, so the point lies 20
  // directions ahead.
  const Vector3 point = ray.origin - ray.direction * (ray.origin.y / ray.direction.y);
  return Vector3{point.x, 0, point.z};
}

// Needs a camera. Update checks for one, and the other callers come here only after Place has
// found a point, which it can't without a camera.
void MovableCamera::Shift(Vector3 by) {
  Transform& place = camera_->GetTransform();
  place.SetPosition(place.Position() + Vector3{by.x, 0, by.z});
}

void MovableCamera::OnDrag(Vector2 way) {
  if (moving_) return;
  if (!std::exchange(dragged_, true)) velocity_ = recent_ = {};
  const auto middle = Place(), finger = GroundAt(Vector2{0.5f, 0.5f} + way);
  if (locked_ || !middle || !finger) return;
  const Vector3 by = Damped(*middle - *finger);
  recent_ += by;
  Shift(by);
}

void MovableCamera::MoveTo(Vector3 place) {
  dragged_ = false;
  velocity_ = {};
  // A camera that is sent elsewhere on its way keeps its speed instead of starting from rest.
  if (!std::exchange(moving_, true)) speed_ = 0;
  Refresh(place);
}

void MovableCamera::Refresh(Vector3 place) {
  if (place != target_) arrived_ = false;
  target_ = place;
}

void MovableCamera::SnapTo(Vector3 place) {
  Reset();
  target_ = place;
  if (const auto middle = Place()) Shift(place - *middle);
}

void MovableCamera::EndTravel() {
  if (moving_) SnapTo(target_);
}

void MovableCamera::Travel(float seconds) {
  const auto middle = Place();
  Vector3 way = middle ? target_ - *middle : Vector3();
  way.y = 0;
  // For a target outside the area this shortens the way to what the area allows, so that the
  // camera can arrive at all.
  way += Excess(0, way);
  const float distance = way.Length();
  // The way it needs to stop: at a speed of 100 and a deceleration of 50 that is 10000 / 100 = 100
  // units.
  const float braking = speed_ * speed_ / (2 * deceleration);
  if (distance > 0 && distance <= braking) {
    // Such a deceleration stops it exactly there.
    speed_ = std::max(speed_ - speed_ * speed_ / (2 * distance) * seconds, 0.0f);
  } else {
    speed_ = std::min(speed_ + acceleration * seconds, maxVelocity);
  }
  // The least speed keeps braking from stalling just before the target. A distance of 0 counts as
  // arrival, so the division below never meets it.
  const float step = std::max(speed_, 0.1f) * seconds;
  arrived_ = step >= distance || distance <= 0.1f;
  Shift(arrived_ ? way : way * (step / distance));
}

/// Along each side by itself: where the view is larger than the area, it stands in the middle.
Vector3 MovableCamera::Excess(float keepOff, Vector3 way) const {
  if (!bounds_) return {};
  const Vector2 corners[] = {{0, 0}, {1, 0}, {0, 1}, {1, 1}}, middle[] = {{0.5f, 0.5f}};
  const Vector2* points = holdsView ? corners : middle;
  const int count = holdsView ? 4 : 1;
  Vector3 back;
  for (const Vector3& side : {bounds_->across, bounds_->along}) {
    const float length = side.Length();
    if (length <= 0) continue;
    const Vector3 direction = side * (1 / length);
    float least = std::numeric_limits<float>::max(), most = std::numeric_limits<float>::lowest();
    for (int i = 0; i < count; ++i) {
      const auto point = GroundAt(points[i]);
      if (!point) return {};
      const float at = Vector3::Dot(*point + way - bounds_->corner, direction);
      least = std::min(least, at);
      most = std::max(most, at);
    }
    // How far the view sticks out at either end. On a side of 100 with 10 kept off, a view from 4
    // to 30 gives 6 and -60, and is pushed 6 inwards.
    const float before = keepOff - least, behind = most - (length - keepOff);
    if (most - least > length - 2 * keepOff) {
      // On a side of 20 a view from -10 to 20 gives 10 and 0, hence a push of 5: from -5 to 25 it
      // sticks out equally at both ends.
      back += direction * ((before - behind) / 2);
    } else {
      back += direction * (std::max(before, 0.0f) - std::max(behind, 0.0f));
    }
  }
  return back;
}

bool MovableCamera::IsAt(Vector3 place) const {
  constexpr float kNear = 0.1f;
  const std::optional<Vector3> middle = Place();
  if (!middle) return false;
  const Vector3 way{place.x - middle->x, 0, place.z - middle->z};
  return (way + Excess(0, way)).Length() < kNear;
}

/// The deeper in the margin, the less of what leads further out.
Vector3 MovableCamera::Damped(Vector3 way) const {
  const Vector3 back = Excess(margin);
  const float depth = back.Length();
  if (depth <= 0 || margin <= 0) return way;
  const Vector3 inwards = back * (1 / depth);
  const float outwards = -Vector3::Dot(way, inwards);
  if (outwards <= 0) return way;
  // With a margin of 10 and a depth of 5, half of the outward part is taken away; from a depth of
  // 10 on, all of it. The part along the edge stays whole.
  return way + inwards * (outwards * std::min(depth / margin, 1.0f));
}

void MovableCamera::Update(float seconds) {
  if (!camera_ || seconds <= 0) return;
  // The journey ends one update after the arrival, so MoveToTarget still holds in the frame in
  // which the camera gets there.
  if (std::exchange(arrived_, false)) moving_ = false;  // wherever the edge has put it
  if (moving_) {
    Travel(seconds);
    if (!arrived_) return;
  } else if (dragged_) {
    velocity_ = Vector3::Lerp(velocity_, recent_ * (1 / seconds), 0.5f);
    recent_ = {};
  } else {
    constexpr float kBack = 6;  // how fast it leaves the margin
    // All the way that it slides meanwhile, since a frame may last for seconds.
    const float left = std::pow(slide, seconds);
    // The sum of a speed that decays steadily over the frame: with a slide of 0.02 and one second
    // the factor is -0.98 / -3.91 = 0.25, so a speed of 10 carries it 2.5 units. A slide of
    // exactly 1 would make this 0 / 0.
    Shift(Damped(velocity_ * ((left - 1) / std::log(slide))));
    velocity_ = velocity_ * left;
    // Where it was sent, it stays.
    if (!IsAt(target_)) Shift(Excess(margin) * (1 - std::exp(-kBack * seconds)));
  }
  Shift(Excess(0));
}
