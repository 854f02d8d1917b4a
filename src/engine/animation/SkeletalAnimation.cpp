/*
 * Plays the animations of a skeleton on a mesh that OnCreate cuts and gives to the object's
 * renderer. Each late update moves the playhead, poses that mesh and then tells of the events on
 * the way. Playing another animation or resetting sets the playhead to the start and poses at
 * once.
 */
#include "engine/animation/SkeletalAnimation.h"

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Log.h"
#include "engine/world/MeshRenderer.h"

MEMBERS(SkeletalAnimation, skeleton, animation, loops, timeScale, Play, Reset)

void SkeletalAnimation::OnCreate() {
  // Without a skeleton mesh_ stays empty, and Pose then does nothing.
  if (!*skeleton) return;
  Handle<MeshRenderer> renderer = Object().Get<MeshRenderer>();
  if (!renderer) renderer = Object().Add<MeshRenderer>();
  mesh_ = renderer->mesh = (*skeleton)->Cut();
  renderer->OwnMaterial().texture = (*skeleton)->picture;
  Reset();
}

void SkeletalAnimation::OnLateUpdate() { Advance(Clock::DeltaTime()); }

const Skeleton::Animation* SkeletalAnimation::Motion() const {
  return *skeleton ? (*skeleton)->Find(animation) : nullptr;
}

bool SkeletalAnimation::HasAnimation(const std::string& name) const {
  return *skeleton && (*skeleton)->Find(name);
}

float SkeletalAnimation::Length() const { return Motion() ? Motion()->length : 0; }

void SkeletalAnimation::Play(const std::string& name) {
  // An unknown name leaves the current animation running.
  if (!HasAnimation(name)) return;
  animation = name;
  Reset();
}

void SkeletalAnimation::Reset() {
  if (const Skeleton::Animation* motion = Motion()) playhead_ = {motion->length, loops, 0};
  Pose();
}

void SkeletalAnimation::Pose() {
  if (*skeleton && mesh_) (*skeleton)->Pose(Motion(), playhead_.Moment(), *mesh_);
}

/// Answers with the events on the way.
std::vector<const Skeleton::Event*> SkeletalAnimation::Move(float seconds) {
  const Skeleton::Animation* motion = Motion();
  float passing = Playhead::Valid(seconds * timeScale);
  if (!motion || passing == 0) return {};
  // Asked before the move, so the step that reaches the end still poses and later ones don't.
  bool rests = playhead_.Ended();
  std::vector<const Skeleton::Event*> events = playhead_.Move(passing, motion->events);
  if (!rests) Pose();
  return events;
}

// Poses as usual but drops the events, which count as passed and aren't told later.
void SkeletalAnimation::Skip(float seconds) { Move(seconds); }

void SkeletalAnimation::Advance(float seconds) {
  for (const Skeleton::Event* event : Move(seconds)) {
    Guarded([&] { return Name() + " (SkeletalAnimation), " + event->name; },
            [&] { Happened(event->name); });
  }
}
