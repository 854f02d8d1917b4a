/*
 * Plays the states of a controller on an object. Start only chooses a state; the next Advance
 * enters it, which finds the owners, remembers their values and poses them, and later ones move
 * the playhead, pose and raise events. The list written_ carries the original values from state to
 * state, so that PutBack can restore what the next one leaves alone. State and tracks are plain
 * pointers into the controller that source_ holds, so they have to change together with it.
 */
#include "engine/animation/Animator.h"

#include "engine/objects/SceneObject.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Log.h"

MEMBERS(Animator, controller, speed, Play, Stop, SetTrigger)

void Animator::OnEnable() {
  Listed::OnEnable();
  BeginAnew();
}

/// Also where it becomes active again within the same frame.
void Animator::OnDisable() {
  Listed::OnDisable();
  // Switching off just the component keeps the number, so the state goes on when it is enabled
  // again. Only an inactive object makes it begin anew.
  if (!Object().ActiveInHierarchy()) activation_ = 0;
}

void Animator::BeginAnew() {
  // Whichever of OnCreate, OnEnable and PlayAt comes first in an activation begins; the others
  // then find the same number and leave a state that was already asked for.
  if (activation_ == Object().Activations()) return;
  activation_ = Object().Activations();
  Begin();
}

void Animator::OnChanged(const void*) {
  if (Object().ActiveInHierarchy()) Begin();
}

void Animator::Begin() {
  if (source_ != *controller) {
    // Has to happen before source_ changes, as the written entries point to tracks of the old
    // controller.
    PutBack(std::exchange(written_, {}));
    source_ = *controller;
  }
  state_ = nullptr;
  if (source_ && !source_->states.empty()) Start(source_->states.front(), 0);
}

void Animator::PlayAt(int stateHash, float normalisedTime) {
  if (!Object().ActiveInHierarchy()) return;
  BeginAnew();
  const AnimatorState* state = source_ ? source_->Find(stateHash) : nullptr;
  if (state) Start(*state, normalisedTime);
}

void Animator::Start(const AnimatorState& state, float normalisedTime) {
  state_ = &state;
  // The share becomes seconds: 0.5 of a state of 2 seconds starts at 1.
  playhead_ = {state.length, state.loops, Playhead::Valid(normalisedTime * state.length)};
  shown_ = stopped_ = false;
}

void Animator::Stop() { stopped_ = true; }

const AnimatorState& Animator::State() const {
  static const AnimatorState none;
  return source_ && state_ ? *state_ : none;
}

float Animator::NormalisedTime() const {
  return State().name.empty() ? 0 : float(playhead_.Time() / state_->length);
}

void Animator::SetTrigger(const std::string& name) {
  if (!source_) return;
  auto leads = source_->triggers.find(name);
  // A trigger to the current state does nothing, rather than start it over.
  if (leads != source_->triggers.end() && leads->second != State().name) Play(leads->second);
}

void Animator::Advance(float seconds) {
  if (!source_ || !state_ || stopped_) return;
  if (!shown_) return Enter();
  float passing = Playhead::Valid(seconds * speed);
  if (passing == 0) return;
  // Asked before the move: a state that ends in this step still gets its last pose, while one that
  // had ended before writes nothing more.
  bool rests = playhead_.Ended();
  std::vector<const AnimationEvent*> events = playhead_.Move(passing, state_->events);
  if (!rests) Pose();
  for (const AnimationEvent* event : events) Raise(*event);
}

void Animator::Enter() {
  shown_ = true;
  if (auto offset = parameters_.find(state_->offset); offset != parameters_.end()) {
    // With an offset of 0.25, a state of 2 seconds begins 0.5 seconds further in.
    playhead_ = {state_->length, state_->loops,
                 float(playhead_.Time()) + Playhead::Valid(offset->second) * state_->length};
  }
  std::vector<Written> left = std::exchange(written_, {});
  for (const AnimationTrack& track : state_->tracks) {
    AnimationTarget::Owner owner = track.target.Below(Object());
    if (!owner) continue;
    auto known = std::find_if(left.begin(), left.end(), [&](const Written& one) {
      return one.owner == owner && one.track->target.IsLike(track.target);
    });
    // A field that the last state wrote too hands on its remembered value. Reading it now would
    // take an animated value for the original.
    if (known == left.end()) {
      written_.push_back({&track, owner, track.target.Read(owner), {}});
    } else {
      written_.push_back({&track, owner, std::move(known->before), {}});
      left.erase(known);
    }
  }
  // Held on to because the writes below may run hooks that start another state and change state_.
  const AnimatorState& entered = *state_;
  PutBack(std::move(left));
  Pose();
  Guarded([this] { return Name() + " (Animator), StateEntered"; }, [&] { StateEntered(entered); });
}

void Animator::PutBack(std::vector<Written> written) {
  if (!source_) return;
  for (const Written& one : written) {
    if (one.owner) one.track->target.Write(one.owner, one.before);
  }
}

void Animator::Pose() {
  float time = state_->KeyTime(playhead_.Moment());
  // What is written may run hooks, and these may show another state here and now.
  const AnimatorState* state = state_;
  for (std::size_t i = 0; i < written_.size() && state == state_; ++i) {
    Written& one = written_[i];
    if (one.owner) one.track->target.Write(one.owner, one.track->At(time, one.now));
  }
}

void Animator::Raise(const AnimationEvent& event) {
  // An event raised earlier in the same step may have destroyed this animator.
  if (Destroyed()) return;
  auto where = [&] { return Name() + " (Animator), event \"" + event.target.Name() + "\""; };
  if (AnimationTarget::Owner owner = event.target.Below(Object())) {
    Guarded(where, [&] { event.target.Write(owner, event.argument); });
  } else {
    Log::Warning(where() + " has nobody to call");
  }
}

void Animator::StepAll() {
  static std::vector<Animator*> now;  // kept for its memory
  now = All();                        // events may enable and disable any of them
  for (Animator* animator : now) {
    if (!animator->ActiveAndEnabled()) continue;
    Guarded([&] { return animator->Name() + " (Animator)"; },
            [&] { animator->Advance(Clock::DeltaTime()); });
  }
}
