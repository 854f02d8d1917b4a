/*
 * Each frame Process takes the touches, the wheel and the Enter key from Input and calls the
 * matching handlers on scene objects. What is known of a finger stays in fingers_ between frames:
 * ProcessTouch refreshes it, then Press, Enter and Drag follow while the finger is down, and
 * Release or Cancel ends it. Press and Release agree through Pressed: a click needs the same
 * object at both ends. Apart from that, lastTap_, strayFinger_ and seenUntil_ hold back presses on
 * things that appeared too recently.
 */
#include "engine/input/InputModule.h"

#include <algorithm>

#include "engine/input/EventSystem.h"
#include "engine/input/Input.h"
#include "engine/input/PointerEvents.h"
#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"

MEMBERS(InputModule, secondsToSee)

namespace {

constexpr double kDoubleClick = 0.3;  // seconds at most from one press to the next
constexpr float kSteadyTaps = 1.4f;   // so much slower than quick ones

/// What a press there is for.
Handle<SceneObject> WidgetUnder(const PointerEventData& data) {
  // A down handler wins even if it is a farther ancestor than a click handler. Press chooses its
  // pressed object in the same order.
  Handle<SceneObject> widget = PointerEvents::FindHandler<PointerDownHandler>(data.hit);
  return widget ? widget : PointerEvents::FindHandler<PointerClickHandler>(data.hit);
}

/// Tells the objects that the finger left or came over.
void Enter(PointerEventData& data, Handle<SceneObject> object) {
  std::vector<Handle<SceneObject>> now;
  for (SceneObject* at = object.get(); at; at = at->ParentObject()) now.push_back(at);
  // The new list is stored before any handler runs. From one child of a panel to another, only the
  // children differ between the lists, so the panel hears nothing.
  std::vector<Handle<SceneObject>> before = std::exchange(data.entered, now);
  auto in = [](const auto& all, const auto& one) {
    return std::find(all.begin(), all.end(), one) != all.end();
  };
  for (const auto& left : before) {
    if (!in(now, left)) PointerEvents::Send(left, &PointerExitHandler::OnPointerExit, data);
  }
  for (const auto& entered : now) {
    if (!in(before, entered)) {
      PointerEvents::Send(entered, &PointerEnterHandler::OnPointerEnter, data);
    }
  }
}

}  // namespace

bool InputModule::ShouldActivate() const {
  return std::any_of(Input::Touches().begin(), Input::Touches().end(),
                     [](const Touch& touch) { return !touch.Over(); });
}

void InputModule::Process() {
  for (const Touch& touch : Input::Touches()) ProcessTouch(touch);
  ProcessWheel();
  ProcessKeys();
  // A finger that came during so long a frame may have come at its beginning.
  if (Clock::RealDeltaTime() >= secondsToSee) seenUntil_ = Clock::TouchTime();
}

void InputModule::Deactivate() {
  // Fingers lifted earlier are still in the map, but with nothing pressed, dragged or entered they
  // send no events.
  for (auto& [finger, data] : fingers_) Cancel(data);
}

bool InputModule::IsOverInterface(int finger) const {
  auto data = fingers_.find(finger);
  // The stray finger counts as over the interface even where nothing lies under it. For others the
  // last hit decides, which Release clears.
  return finger == strayFinger_ || (data != fingers_.end() && data->second.hit);
}

bool InputModule::HasBeenSeen(const SceneObject& widget) const {
  // With secondsToSee at 0.5, a widget new since 10.0 is unseen at 10.3 and seen at 10.5, or
  // earlier if a long frame has moved seenUntil_ past 10.0.
  return widget.NewSince() < seenUntil_ || Clock::TouchTime() - widget.NewSince() >= secondsToSee;
}

void InputModule::ForgetPress(const SceneObject& changed) {
  for (auto& [finger, data] : fingers_) {
    const Handle<SceneObject> pressed = data.Pressed();
    if (pressed &&
        (pressed == &changed || pressed->GetTransform().IsBelow(changed.GetTransform()))) {
      // Only the click is lost: the object stays pressed, so it still gets its OnPointerUp, and a
      // drag can go on.
      data.eligibleForClick = false;
    }
  }
}

void InputModule::ProcessTouch(const Touch& touch) {
  // The entry outlives the lift, because the next press compares itself with its LastPressed and
  // clickTime.
  PointerEventData& data = fingers_[touch.finger];
  data.finger = touch.finger;
  data.position = touch.position;
  data.delta = touch.movement;
  data.hit = PointerEvents::topmostAt(touch.position);
  if (touch.phase == Touch::Phase::Began) Press(data);
  if (touch.phase == Touch::Phase::Cancelled) return Cancel(data);
  if (touch.phase == Touch::Phase::Ended) return Release(data);
  Enter(data, data.hit);
  Drag(data);
}

bool InputModule::IsStray(const PointerEventData& data) {
  if (secondsToSee <= 0 || !EventSystem::current) return false;
  const Handle<SceneObject> widget = WidgetUnder(data);
  const Tap now{data.position, Clock::TouchTime(), widget, bool(widget)};
  const float reach = float(EventSystem::current->dragThreshold);
  // It may have come at any time since the last frame.
  const double earliest = now.time - Clock::TouchDeltaTime();
  // Whoever taps steadily hasn't looked at what is new there by now.
  const bool goesOn = lastTap_ && (lastTap_->wentOn || (widget && !HasBeenSeen(*widget)));
  // With secondsToSee at 0.5, a next tap is held back for 0.5 seconds, or for 0.7 while the player
  // goes on tapping.
  const float longest = goesOn ? secondsToSee * kSteadyTaps : secondsToSee;
  const bool isSecond = lastTap_ && earliest - lastTap_->time < longest &&
                        (now.place - lastTap_->place).Length() <= reach;
  // wasOnWidget tells a tap on a widget that has since gone from a tap on no widget at all. Only
  // after the latter is a second tap on empty ground the same.
  const bool isSame =
      isSecond && lastTap_->widget == widget && lastTap_->wasOnWidget == bool(widget);
  if (!isSecond || isSame) {
    lastTap_ = now;
    return false;
  }
  // Place and widget remain those of the last tap that counted, so a later tap that meets that
  // widget again is accepted.
  lastTap_->time = now.time;  // nor does a third one
  lastTap_->wentOn = true;
  return true;
}

void InputModule::Press(PointerEventData& data) {
  if (data.finger == strayFinger_) strayFinger_.reset();
  if (IsStray(data)) {
    strayFinger_ = data.finger;
    // Without a dragged object Drag returns at once, and without eligibility Release sends no
    // click. The selection stays as it was.
    data.eligibleForClick = data.dragging = false;
    data.dragged = nullptr;
    return;
  }
  const Handle<SceneObject> widget = WidgetUnder(data);
  data.eligibleForClick = !widget || HasBeenSeen(*widget);
  // Set before the handlers run, so that one of them can clear it for this press and have the drag
  // begin with the first movement.
  data.useDragThreshold = true;
  data.dragging = false;
  data.pressPosition = data.position;
  data.pressHit = data.hit;
  // The old selection goes before OnPointerDown is sent; the other way round, an object selected
  // by that handler could be deselected again here.
  if (EventSystem::current &&
      PointerEvents::FindHandler<SelectHandler>(data.hit) != EventSystem::current->Selected()) {
    EventSystem::current->Select(nullptr, &data);
  }
  Enter(data, data.hit);

  Handle<SceneObject> pressed;
  if (data.eligibleForClick) {
    pressed = PointerEvents::SendUp(data.hit, &PointerDownHandler::OnPointerDown, data);
    // An object that handles only clicks must be remembered as pressed too, or Release would find
    // no match for it.
    if (!pressed) pressed = PointerEvents::FindHandler<PointerClickHandler>(data.hit);
  }
  double now = Clock::TouchTime();
  // Presses on one object at 5.0 and 5.2 make a clickCount of 2; another at 5.6 starts again at 1.
  // OnPointerDown has been sent by now, so its handlers still see the earlier count.
  bool again = pressed == data.LastPressed() && now - data.clickTime < kDoubleClick;
  data.clickCount = again ? data.clickCount + 1 : 1;
  data.clickTime = now;
  data.SetPressed(pressed);
  data.rawPressed = data.hit;

  // This happens for a widget that is too new for a click as well, so it can be dragged.
  data.dragged = PointerEvents::FindHandler<DragHandler>(data.hit);
  PointerEvents::Send(data.dragged, &PotentialDragHandler::OnPotentialDrag, data);
}

void InputModule::Drag(PointerEventData& data) {
  if (!data.dragged || data.delta == Vector2{}) return;
  if (!data.dragging) {
    // The straight distance from the press counts, not the path: with a threshold of 10, a finger
    // 6 to the right and 8 up begins to drag.
    float moved = (data.position - data.pressPosition).Length();
    bool enough = EventSystem::current && moved >= float(EventSystem::current->dragThreshold);
    if (data.useDragThreshold && !enough) return;
    PointerEvents::Send(data.dragged, &BeginDragHandler::OnBeginDrag, data);
    data.dragging = true;
    // Whoever drags a list does not click the entry under the finger.
    data.eligibleForClick = false;
    // If the pressed object is itself the dragged one, it stays pressed and gets its OnPointerUp
    // from Release.
    if (data.Pressed() != data.dragged) {
      PointerEvents::Send(data.Pressed(), &PointerUpHandler::OnPointerUp, data);
      data.SetPressed(nullptr);
      data.rawPressed = nullptr;
    }
  }
  PointerEvents::Send(data.dragged, &DragHandler::OnDrag, data);
}

void InputModule::Release(PointerEventData& data) {
  PointerEvents::Send(data.Pressed(), &PointerUpHandler::OnPointerUp, data);
  Handle<SceneObject> clicked = PointerEvents::FindHandler<PointerClickHandler>(data.hit);
  if (data.eligibleForClick && clicked && clicked == data.Pressed()) {
    PointerEvents::Send(clicked, &PointerClickHandler::OnPointerClick, data);
    // Asked again because the click's handlers may have cleared the flag or destroyed the object.
    if (data.eligibleForClick && clicked) OnClicked(*clicked);
  } else if (data.dragging) {
    // The drop comes before OnEndDrag, while data.dragged still names what is let go.
    PointerEvents::SendUp(data.hit, &DropHandler::OnDrop, data);
  }
  data.eligibleForClick = false;
  // This moves the object to LastPressed, where the double click and ProcessKeys look for it.
  data.SetPressed(nullptr);
  data.rawPressed = nullptr;

  if (data.dragging) PointerEvents::Send(data.dragged, &EndDragHandler::OnEndDrag, data);
  data.dragging = false;
  data.dragged = nullptr;
  data.hit = nullptr;
  Enter(data, nullptr);
}

void InputModule::Cancel(PointerEventData& data) {
  data.eligibleForClick = false;
  // With no hit, Release finds neither a click nor a drop handler, but still sends up, end of drag
  // and exit.
  data.hit = nullptr;
  Release(data);
}

void InputModule::ProcessWheel() {
  if (Input::Wheel() == Vector2{}) return;
  // A record of its own leaves those of the fingers untouched, and the wheel causes no enter or
  // exit.
  PointerEventData data;
  data.position = Input::MousePosition();
  data.scroll = Input::Wheel();
  data.hit = PointerEvents::topmostAt(data.position);
  PointerEvents::SendUp(data.hit, &ScrollHandler::OnScroll, data);
}

void InputModule::ProcessKeys() {
  if (!Input::WentDown(Key::Enter) || !EventSystem::current) return;
  const Handle<SceneObject> chosen = EventSystem::current->Selected();
  // By now a dialog may lie over what the player has pressed.
  const bool isCovered = std::ranges::any_of(fingers_, [&](const auto& finger) {
    const PointerEventData& data = finger.second;
    // The spot where the chosen object was pressed is looked up anew. If it no longer leads to
    // that object, Enter is not sent. An object selected without a press matches no finger and is
    // not held back.
    const Handle<SceneObject> seen = PointerEvents::topmostAt(data.pressPosition);
    return data.LastPressed() == chosen &&
           PointerEvents::FindHandler<SubmitHandler>(seen) != chosen;
  });
  if (!isCovered) PointerEvents::Send(chosen, &SubmitHandler::OnSubmit);
}
