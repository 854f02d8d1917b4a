/*
 * Lays a lit, touchable rectangle over something else on the screen and passes presses on to the
 * control beneath. Cover or CoverElement sets where to look, and Follow must be called repeatedly,
 * as it asks for the place anew, shows or hides the rectangle and fits it. SlidableArea adds
 * dragging and records how far the finger got.
 */
#include "tutorial/guide/TouchableArea.h"

#include <algorithm>
#include <limits>

#include "core/scenes/TransformUtils.h"
#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"
#include "engine/widgets/Slidable.h"
#include "engine/world/Screen.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/GuidedProcess.h"
#include "ui/pages/UIElementRepository.h"

MEMBERS(TouchableArea, lit)
MEMBERS(SlidableArea)

void TouchableArea::Cover(const Place& place) {
  place_ = place;
  element_.clear();
}

void TouchableArea::CoverElement(const std::string& name) {
  Cover(Over(name));
  // Set after Cover, which clears the name so that a plain place passes no presses to an earlier
  // element.
  element_ = name;
}

void TouchableArea::Uncover() {
  Cover({});
  lit->Object().SetActive(false);
}

TouchableArea::Place TouchableArea::Over(const std::string& name) {
  return {kNoOwner, [name]() -> std::optional<Rect> {
            // Looked up on each call, so an element that is created later or replaced is still
            // found.
            const Handle<SceneObject> element = UIElementRepository::GetNamedElement(name);
            if (!element || !UIElementRepository::CanBeTouched(*element)) return {};
            return TransformUtils::CalculateScreenRect(element->GetTransform());
          }};
}

std::optional<Rect> TouchableArea::OnCover(std::optional<Rect> place) const {
  if (!place) return {};
  // Pixels per unit: on a screen 1080 pixels wide and 540 units across it is 2, so pixel 200
  // becomes unit 100.
  const float unit = Screen::size.x / RectTransform::Of(*this).Size().x;
  return Rect::Between(place->Min() / unit, place->Max() / unit);
}

std::optional<Rect> TouchableArea::Follow() {
  std::optional<Rect> place = place_();
  if (place && !Rect::Between({}, Screen::size).Contains(place->Centre())) place = {};
  // Must come before SetActive: the time restarts only while the rectangle is still hidden.
  if (!lit->Object().ActiveSelf()) litSince_ = Clock::Time();
  lit->Object().SetActive(place.has_value());
  if (!place) return {};
  if (FTUEManager::TestMode) TouchInTestMode();
  place = OnCover(place);
  lit->anchoredPosition = place->Min();
  lit->sizeDelta = place->Size();
  return place;
}

void TouchableArea::TouchInTestMode() {
  if (Clock::Time() < litSince_ + GuidedProcess::kShortPause) return;
  // Allows one touch per showing; Follow sets a real time again only after the rectangle was
  // hidden.
  litSince_ = std::numeric_limits<double>::infinity();
  Touched();
}

Handle<Selectable> TouchableArea::Control() const {
  const Handle<SceneObject> element = UIElementRepository::GetNamedElement(element_);
  return element ? element->Get<Selectable>() : nullptr;
}

void TouchableArea::OnPointerDown(PointerEventData& data) {
  // Kept until the release, so that it reaches the control that got the press even if the name
  // leads elsewhere by then.
  pressed_ = Control();
  if (pressed_) pressed_->OnPointerDown(data);
}

void TouchableArea::OnPointerUp(PointerEventData& data) {
  if (pressed_) pressed_->OnPointerUp(data);
}

void SlidableArea::OnPointerDown(PointerEventData& data) {
  TouchableArea::OnPointerDown(data);
  Reach(data);
}

void SlidableArea::OnDrag(PointerEventData& data) {
  if (auto* slider = dynamic_cast<Slidable*>(pressed_.get())) slider->OnDrag(data);
  Reach(data);
}

void SlidableArea::Reach(const PointerEventData& data) {
  const Rect area = TransformUtils::CalculateScreenRect(*lit);
  // Keeps the furthest point: with the area at 100 and 400 wide, a finger at 300 gives 0.5, and
  // going back to 200 leaves it there.
  Reached = std::max(Reached, (data.position.x - area.x) / area.width);
}
