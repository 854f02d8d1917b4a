/*
 * Turns queued input events into a state that holds still for a frame. Take only queues them,
 * apart from the mouse position; Advance, called once per frame, clears what lasted one frame and
 * applies the queue. The left mouse button and fingers both become touches. Events that would hide
 * a touch's phase from the frame's readers go back into the queue for the next one.
 */
#include "engine/input/Input.h"

#include <algorithm>

namespace {

using Kind = InputEvent::Kind;
using Phase = Touch::Phase;

/// Tells one finger from another as long as they are down.
struct Source {
  bool mouse = false;
  std::int64_t finger = 0;
  bool operator==(const Source&) const = default;
};

struct State {
  std::vector<InputEvent> waiting;
  std::vector<Touch> touches;
  // Runs parallel to `touches`: the same index means the same finger, so both lists must grow and
  // shrink together.
  std::vector<Source> sources;  // of the touches
  std::vector<InputEvent> typed;
  std::vector<Key> used;
  Vector2 mouse, wheel;
};
Global<State> state;

Touch* Find(Source source) {
  auto found = std::find(state.sources.begin(), state.sources.end(), source);
  return found == state.sources.end() ? nullptr
                                      : &state.touches[std::size_t(found - state.sources.begin())];
}

int FreeFinger() {
  auto taken = [](int finger) {
    return std::any_of(state.touches.begin(), state.touches.end(),
                       [&](const Touch& touch) { return touch.finger == finger; });
  };
  // The lowest free number: with 0 and 2 down, the next finger is 1.
  int finger = 0;
  while (taken(finger)) ++finger;
  return finger;
}

/// Changes the touch list, or says no when the finger has done enough for one frame: whoever looks
/// once per frame must see it go down, move and be lifted, however quick it was.
bool ApplyTouch(const InputEvent& event, Source source) {
  bool down = event.kind == Kind::MouseDown || event.kind == Kind::TouchDown;
  bool up = event.kind == Kind::MouseUp || event.kind == Kind::TouchUp;
  Touch* touch = Find(source);
  if (!touch) {
    // A move or lift without a press, such as a hovering mouse, is used up without effect.
    if (!down) return true;
    state.touches.push_back(
        {.finger = FreeFinger(), .phase = Phase::Began, .position = event.position});
    state.sources.push_back(source);
    return true;
  }
  // A quick tap takes two frames: the press gives Began and the lift is refused, then the next
  // frame gives Ended. If the lift is also at a new place, that frame gives Moved and a third one
  // Ended.
  if (touch->phase == Phase::Began || touch->Over()) return false;
  if (event.position != touch->position) {
    touch->movement += event.position - touch->position;
    touch->position = event.position;
    touch->phase = Phase::Moved;
  }
  if (!up) return true;
  if (touch->phase == Phase::Moved) return false;
  touch->phase = Phase::Ended;
  return true;
}

bool IsMouse(Kind kind) {
  return kind == Kind::MouseMove || kind == Kind::MouseDown || kind == Kind::MouseUp;
}

std::optional<Source> SourceOf(const InputEvent& event) {
  Kind kind = event.kind;
  // Moves carry button 0 and so reach the touch. Other buttons get no source, and ApplyOther
  // ignores them.
  if (IsMouse(kind) && event.button == 0) return Source{.mouse = true};
  if (kind == Kind::TouchDown || kind == Kind::TouchMove || kind == Kind::TouchUp) {
    return Source{.finger = event.finger};
  }
  return {};
}

void ApplyOther(const InputEvent& event) {
  if (event.kind == Kind::KeyDown || event.kind == Kind::Text) state.typed.push_back(event);
  if (event.kind == Kind::Wheel) state.wheel += event.wheel;
  if (event.kind == Kind::FocusLost) {
    for (Touch& touch : state.touches) touch.phase = Phase::Cancelled;
  }
}

void ForgetLifted() {
  // Backwards, so that erasing does not shift entries still to be looked at.
  for (std::size_t i = state.touches.size(); i-- > 0;) {
    if (!state.touches[i].Over()) continue;
    state.touches.erase(state.touches.begin() + std::ptrdiff_t(i));
    state.sources.erase(state.sources.begin() + std::ptrdiff_t(i));
  }
}

}  // namespace

Global<std::optional<Rect>> Input::textArea;

void Input::Take(const InputEvent& event) {
  if (IsMouse(event.kind) || event.kind == Kind::Wheel) state.mouse = event.position;
  state.waiting.push_back(event);
}

void Input::Advance() {
  // Must come before the loop, which overwrites the phases that mark touches as over.
  ForgetLifted();
  for (Touch& touch : state.touches) {
    touch.phase = Phase::Stationary;
    touch.movement = {};
  }
  state.typed.clear();
  state.used.clear();
  state.wheel = {};

  std::vector<InputEvent> later;
  std::vector<Source> late;
  for (const InputEvent& event : std::exchange(state.waiting, {})) {
    std::optional<Source> source = SourceOf(event);
    if (!source) {
      ApplyOther(event);
      // What was held back belongs to touches that have just been cancelled.
      if (event.kind == Kind::FocusLost) later.clear();
    } else if (std::count(late.begin(), late.end(), *source) || !ApplyTouch(event, *source)) {
      // Once one event of a finger has to wait, its later ones wait too, which keeps them in
      // order. Other fingers go on.
      late.push_back(*source);
      later.push_back(event);
    }
  }
  state.waiting = std::move(later);
}

const std::vector<Touch>& Input::Touches() { return state.touches; }
const std::vector<InputEvent>& Input::Typed() { return state.typed; }
Vector2 Input::MousePosition() { return state.mouse; }
Vector2 Input::Wheel() { return state.wheel; }

void Input::Use(Key key) { state.used.push_back(key); }

bool Input::WentDown(Key key) {
  // A key passed to Use reads as not pressed for the rest of the frame, so one press is not
  // answered twice.
  if (std::count(state.used.begin(), state.used.end(), key)) return false;
  return std::any_of(state.typed.begin(), state.typed.end(), [&](const InputEvent& event) {
    return event.kind == Kind::KeyDown && event.key == key;
  });
}
