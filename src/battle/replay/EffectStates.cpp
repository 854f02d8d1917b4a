/*
 * Plays animators, skeletal figures, particle effects and movements by the timeline's clock
 * instead of their own. Animators and figures stand at speed 0 and are let go only for the time
 * that a step hands them. Enter may begin in the middle of an effect, Update goes on from there,
 * Apply leaves what should remain after the step, and Revert undoes it. Targets are held by
 * handles and checked before use, so a step whose target is gone does nothing to the scene.
 */
#include "battle/replay/EffectStates.h"

#include <algorithm>

#include "core/math/VectorExtensions.h"
#include "engine/animation/Animator.h"
#include "engine/animation/SkeletalAnimation.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Transform.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/platform/Application.h"

namespace {

/// What lies further back than this many seconds was sought past, not played: nobody hears it.
constexpr float kHeard = 0.2f;

const AnimatorState& Beginning(const Animator& animator) {
  return (*animator.controller)->states.front();
}

}  // namespace

// Animators

void HoldAt(Animator& animator, int state, float part) {
  // The speed is 1 only while the state is set and shown; back at 0, the animator stays at this
  // moment.
  animator.speed = 1;
  animator.PlayAt(state, part);
  animator.Advance(0);
  animator.speed = 0;
}

void HoldAt(SkeletalAnimation& figure, float moment) {
  // For an earlier moment the figure begins anew. At 0.3 seconds with 0.5 wanted, it just skips
  // the 0.2 between.
  if (moment < figure.Time()) figure.Reset();
  figure.timeScale = 1;
  figure.Skip(moment - figure.Time());
  figure.timeScale = 0;
}

PlayAnimatorState::PlayAnimatorState(const SceneObject& object, const std::string& state)
    : animator_(object.Get<Animator>()), state_(AnimatorState::Hash(state)) {}

bool PlayAnimatorState::IsPlayable() const {
  return animator_ && animator_->ActiveAndEnabled() && *animator_->controller;
}

void PlayAnimatorState::Remember() {
  // Only the first call counts until Revert empties it, so entering and then applying does not
  // take the step's own state for the previous one.
  if (!previous_ && IsPlayable()) previous_ = animator_->State().hash;
}

/// Goes on to a later moment, so that the events on the way happen, and begins anew for an earlier
/// one. Between the steps of the timeline the animator stands still.
void PlayAnimatorState::Show(float moment) {
  if (!IsPlayable()) return;
  Animator& animator = *animator_;
  const AnimatorState& shown = animator.State();
  // Seconds still to go: at a quarter of a state of 2 seconds, moment 0.8 gives 0.8 - 0.5 = 0.3.
  // The small negative limit below lets rounding pass without a restart.
  const float way = moment - animator.NormalisedTime() * shown.length;
  if (shown.hash == state_ && way > -1e-3f && !animator.InTransition()) {
    animator.speed = 1;
    animator.Advance(way);
    animator.speed = 0;
  } else {
    // HoldAt wants a part, not seconds; an unknown state or one without length is shown at its
    // start, which also avoids dividing by zero.
    const AnimatorState* wanted = (*animator.controller)->Find(state_);
    HoldAt(animator, state_, wanted && wanted->length > 0 ? moment / wanted->length : 0);
  }
}

void PlayAnimatorState::Enter(float elapsed) {
  Remember();
  elapsed_ = elapsed;
  if (!IsPlayable()) return;
  animator_->PlayAt(state_, 0);  // anew, also if it shows the same state
  if (elapsed <= kHeard) animator_->Advance(0);
  Show(std::min(elapsed, CalculatePredictedDuration()));
}

bool PlayAnimatorState::Update(float seconds) {
  const float duration = CalculatePredictedDuration();
  elapsed_ += seconds;
  Show(duration == kEndless ? elapsed_ : std::min(elapsed_, duration));
  // An animator that cannot play counts as done, so it does not hold up the timeline.
  return !IsPlayable() || elapsed_ >= duration;
}

void PlayAnimatorState::Apply() {
  Remember();
  const float duration = CalculatePredictedDuration();
  // A loop has no end to hold, so its start is shown.
  Show(duration == kEndless ? 0 : duration);
}

void PlayAnimatorState::Revert() {
  // Emptied here, so that the next run notes afresh what it replaces.
  const int previous = std::exchange(previous_, std::nullopt).value_or(0);
  if (IsPlayable()) HoldAt(*animator_, previous, 0);
}

float PlayAnimatorState::CalculatePredictedDuration() {
  const Handle<AnimatorController> controller =
      animator_ ? *animator_->controller : Handle<AnimatorController>();
  const AnimatorState* state = controller ? controller->Find(state_) : nullptr;
  if (!state) return 0;
  return state->loops ? kEndless : state->length;
}

// Figures

PlaySkeletalAnimationState::PlaySkeletalAnimationState(const SceneObject& figure,
                                                       const std::string& animation)
    : figure_(figure.Get<SkeletalAnimation>()), animation_(animation) {
  if (!figure_) return;
  // Taken while the timeline is made, so each of several steps for one figure goes back to this
  // animation and not to that of the step before.
  idle_ = figure_->animation;
  idleLoops_ = figure_->loops;
  if (!figure_->HasAnimation(animation)) animation_ = idle_;
}

void PlaySkeletalAnimationState::Enter(float elapsed) {
  elapsed_ = elapsed;
  if (!figure_) return;
  figure_->loops = false;
  figure_->timeScale = 1;
  figure_->Play(animation_);
  const float passed = std::min(elapsed, figure_->Length());
  // A late entry skips what has passed; a timely one plays it.
  elapsed > kHeard ? figure_->Skip(passed) : figure_->Advance(passed);
  figure_->timeScale = 0;
}

bool PlaySkeletalAnimationState::Update(float seconds) {
  elapsed_ += seconds;
  // If something else has changed the animation since, this step only counts its time.
  if (figure_ && figure_->animation == animation_) {
    figure_->timeScale = 1;
    figure_->Advance(seconds);
    figure_->timeScale = 0;
  }
  return elapsed_ >= CalculatePredictedDuration();
}

void PlaySkeletalAnimationState::Revert() {
  if (!figure_) return;
  figure_->loops = idleLoops_;
  figure_->Play(idle_);
}

float PlaySkeletalAnimationState::CalculatePredictedDuration() {
  const Skeleton::Animation* animation =
      figure_ && *figure_->skeleton ? (*figure_->skeleton)->Find(animation_) : nullptr;
  return animation ? animation->length : 0;
}

// Particles

EmitParticleState::EmitParticleState(ParticleSystem& emitter) : emitter_(&emitter) {}

void EmitParticleState::Enter(float elapsed) {
  elapsed_ = elapsed;
  if (!emitter_) return;
  wasActive_ = emitter_->Object().ActiveSelf();
  emitter_->Object().SetActive(true);
  Show();
}

bool EmitParticleState::Update(float seconds) {
  elapsed_ += seconds;
  if (emitter_) Show();
  return elapsed_ >= duration_;
}

void EmitParticleState::Show() const {
  // Takes the whole time since the start, not the seconds since the last call, so playing and
  // seeking show the same.
  emitter_->Simulate(elapsed_);
  for (const auto& animator : emitter_->Object().GetAllInChildren<Animator>()) {
    const AnimatorState& state = Beginning(*animator);
    // After 0.3 seconds a state of 0.6 is at part 0.5; past its end it stays at 1.
    HoldAt(*animator, state.hash, std::min(1.0f, elapsed_ / state.length));
  }
}

void EmitParticleState::Revert() {
  if (!emitter_) return;
  emitter_->Stop();
  emitter_->Clear();
  emitter_->Object().SetActive(wasActive_);
}

float EmitParticleState::CalculatePredictedDuration() {
  duration_ = 0;
  if (!emitter_) return 0;
  for (const auto& one : emitter_->Object().GetAllInChildren<ParticleSystem>()) {
    // The longest delay plus lifetime counts, or the longest animation below if that takes more.
    // Update compares with this value, so the prediction must be made before the step runs.
    if (one->emits) duration_ = std::max(duration_, one->startDelay + one->startLifetime);
  }
  for (const auto& animator : emitter_->Object().GetAllInChildren<Animator>()) {
    duration_ = std::max(duration_, Beginning(*animator).length);
  }
  // The extra frame is only in the answer; duration_ stays without it.
  return duration_ + 1.0f / float(Application::targetFrameRate);
}

// Movements

MoveTargetToPositionState::MoveTargetToPositionState(Vector3 start, Vector3 end, Transform& target,
                                                     Curves curves, Space space)
    : start_(start),
      end_(end),
      target_(&target),
      curves_(std::move(curves)),
      space_(space),
      duration_(std::max({curves_.x.Duration(), curves_.y.Duration(), curves_.z.Duration()})) {}

void MoveTargetToPositionState::Enter(float elapsed) {
  elapsed_ = elapsed;
  Place(elapsed);
}

bool MoveTargetToPositionState::Update(float seconds) {
  elapsed_ += seconds;
  Place(elapsed_);
  return elapsed_ >= duration_;
}

void MoveTargetToPositionState::Place(float moment) {
  if (!target_) return;
  // Starts from where the target is now, so axes without a curve keep their value. The others are
  // worked out from the start each time: from 10 to 4 with the curve at 0.5 gives 7.
  Vector3 place = space_ == Space::World ? target_->Position() : target_->LocalPosition();
  const auto move = [moment](const Curve& curve, float from, float to, float& at) {
    if (!curve.keys.empty()) at = from + (to - from) * curve.At(moment);
  };
  move(curves_.x, start_.x, end_.x, place.x);
  move(curves_.y, start_.y, end_.y, place.y);
  move(curves_.z, start_.z, end_.z, place.z);
  place = VectorExtensions::Validate(place);
  space_ == Space::World ? target_->SetPosition(place) : target_->SetLocalPosition(place);
}
