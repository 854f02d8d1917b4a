/*
 * Places the hand at an area and mirrors it so that it stays on the screen.
 */
#include "tutorial/guide/FTUEHandController.h"

#include <algorithm>

#include "engine/objects/Members.h"
#include "engine/objects/RectTransform.h"

MEMBERS(FTUEHandController)

void FTUEHandController::PointAt(Rect place, bool fromBelow) {
  RectTransform& hand = RectTransform::Of(*this);
  const Vector2 screen = hand.Parent()->AsRect()->Size(), room = hand.Size();
  const Vector2 middle = place.Centre();
  // On a screen 1000 wide, a hand of 200 at 850 would reach 1050, so it is mirrored and comes from
  // the left.
  const bool fromLeft = middle.x + room.x > screen.x;
  fromBelow |= middle.y > screen.y / 2;
  // What reaches up to the edge of the screen is touched further inside.
  const float edge =
      fromBelow ? std::max(place.Min().y, room.y) : std::min(place.Max().y, screen.y - room.y);
  hand.SetLocalScale({fromLeft ? -1.0f : 1.0f, fromBelow ? 1.0f : -1.0f, 1});
  hand.anchoredPosition = {middle.x, edge};
}
