/*
 * Shows the guide's speech at a chosen spot and moves it off a place that must stay visible. Say
 * records the wanted position and MoveTo applies it; KeepClearOf starts from that position again
 * and tries the corners until Covers reports no overlap.
 */
#include "tutorial/guide/GuideSpeech.h"

#include <algorithm>

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"

MEMBERS(GuideSpeech, text, figure, portrait, top)

using enum UIPosition;

void GuideSpeech::Say(const std::string& words, UIPosition position) {
  Object().SetActive(true);
  wanted_ = position;
  // Forgotten so that the same place is tested again against the new words.
  clear_.reset();
  text->SetCurrentUIText(words);
  MoveTo(position);
}

void GuideSpeech::KeepClearOf(std::optional<Rect> place) {
  // While the guide is hidden the place isn't stored, so it still counts as new once he shows. An
  // unchanged place moves nothing.
  if (!Object().ActiveSelf() || std::exchange(clear_, place) == place) return;
  MoveTo(wanted_);
  // If every corner overlaps, he stays at the last one tried, TopRight.
  for (UIPosition other : {BottomLeft, BottomRight, TopLeft, TopRight}) {
    if (!place || !Covers(*place)) return;
    MoveTo(other);
  }
}

void GuideSpeech::MoveTo(UIPosition position) {
  Object().Get<UIObjectPositioner>()->SetUIPosition(position);
  const bool stands = position <= BottomLeft || position == BottomRight;
  figure->SetActive(stands);
  portrait->SetActive(!stands);
  // Long speeches need more room upwards than there may be.
  constexpr float kMargin = 8;
  const RectTransform& screen = *GetTransform().Parent()->AsRect();
  // With the top at 100 and the screen's edge at 90, 100 + 8 - 90 moves him down by 18.
  const float missing = top->RectIn(screen).Max().y + kMargin - screen.LocalRect().Max().y;
  RectTransform& place = RectTransform::Of(*this);
  place.anchoredPosition = *place.anchoredPosition - Vector2(0, std::max(missing, 0.0f));
}

/// With any of its parts: the guide is higher than what he says.
bool GuideSpeech::Covers(Rect place) const {
  const RectTransform& screen = *GetTransform().Parent()->AsRect();
  const Vector2 corner = screen.LocalRect().Min();
  for (int i = 0; i < GetTransform().ChildCount(); ++i) {
    const RectTransform& part = *GetTransform().Child(i).AsRect();
    const Rect own = part.RectIn(screen);
    const bool meets = Rect::Between(own.Min() - corner, own.Max() - corner).Meets(place);
    if (meets && part.Object().ActiveSelf()) return true;
  }
  return false;
}
