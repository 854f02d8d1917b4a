/*
 * Lights a place of the interface, darkens what is around it, and points and speaks beside it. The
 * methods that light something clear the former highlight and then record what to cover.
 * OnLateUpdate finds out in each frame where that is now, and arranges the hands, the shade and
 * the speeches by it.
 */
#include "tutorial/guide/GuideObjects.h"

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"

MEMBERS(GuideObjects, blocker, shade, touchable, slidable, hand, draggingHand, speech, otherSpeech,
        advanceSpeech)

void GuideObjects::ShowTouchableArea(const std::string& element) {
  RemoveButtonHighlight();
  touchable->CoverElement(element);
  points_ = true;
}

void GuideObjects::ShowTouchableArea(const TouchableArea::Place& place) {
  RemoveButtonHighlight();
  touchable->Cover(place);
  points_ = true;
}

void GuideObjects::ShowElement(const std::string& element) {
  RemoveButtonHighlight();
  // RemoveButtonHighlight has left points_ false, and so no hand appears here.
  touchable->Cover(TouchableArea::Over(element));
}

void GuideObjects::ShowSlidableArea(const std::string& element, float part) {
  RemoveButtonHighlight();
  slidable->CoverElement(element);
  slidable->Reached = 0;
  const TouchableArea::Place slider = TouchableArea::Over(element);
  // Gives a point, not an area: a slider at x 100 with a width of 200 gives x 200 for a part of
  // 0.5. It is worked out at each call, so the hand follows a slider that moves.
  const auto at = [slider](float along) -> TouchableArea::Place {
    return {kNoOwner, [slider, along] {
              std::optional<Rect> place = slider();
              if (place) place = Rect{place->x + along * place->width, place->Centre().y, 0, 0};
              return place;
            }};
  };
  ShowAnimatedHand(at(0), at(part));
}

void GuideObjects::ShowAnimatedHand(const TouchableArea::Place& from,
                                    const TouchableArea::Place& to) {
  dragFrom_ = from;
  dragTo_ = to;
}

void GuideObjects::RemoveButtonHighlight() {
  touchable->Uncover();
  slidable->Uncover();
  // The places must go too, or ShowDrag would switch the hand on again in the next frame.
  ShowAnimatedHand({}, {});
  points_ = false;
  hand->Object().SetActive(false);
  draggingHand->Object().SetActive(false);
}

void GuideObjects::RemoveStaticPUD() {
  speech->Object().SetActive(false);
  otherSpeech->Object().SetActive(false);
}

void GuideObjects::Clear() {
  RemoveButtonHighlight();
  RemoveStaticPUD();
  advanceSpeech->Object().SetActive(false);
}

/// After the pages have moved what is lit.
void GuideObjects::OnLateUpdate() {
  std::optional<Rect> lit = touchable->Follow();
  hand->Object().SetActive(points_ && lit);
  // What the tutorial's own dialog explains stays readable beside its button.
  const std::optional<Rect> explained = lit ? touchable->OnCover(explanation_()) : std::nullopt;
  if (lit) hand->PointAt(*lit, explained.has_value());
  // Comes after the pointing hand has been placed, so a slider steers only the shade and the
  // speeches.
  if (const std::optional<Rect> slider = slidable->Follow()) lit = slider;
  ShowDrag();

  for (const Handle<GuideSpeech>& one : {speech, otherSpeech, advanceSpeech}) one->KeepClearOf(lit);
  const bool speaks = advanceSpeech->Object().ActiveSelf();
  // Of the speeches, only the one that is tapped to go on darkens the pages by itself.
  shade->Object().SetActive(blocker->catchesTouches && (lit || speaks));
  shade->opening = explained.value_or(lit.value_or(Rect()));
  shade->tint.a = lit ? 1 : 0.55f;  // the player shall see what the guide speaks of
}

void GuideObjects::ShowDrag() {
  const std::optional<Rect> from = dragFrom_(), to = dragTo_();
  const bool shown = from && to;
  if (shown) draggingHand->SetDragPositions(from->Centre(), to->Centre());
  // Goes on only when the visibility changes, so that a drag under way isn't set up anew in each
  // frame.
  if (draggingHand->Object().ActiveSelf() == shown) return;
  draggingHand->Object().SetActive(shown);
  if (shown) draggingHand->UseReferencedTransforms();
}
