/*
 * Records a panel's height, horizontal anchors and x when it is created, and later places it by
 * rewriting its anchors and anchored position. Both anchors get the same height in the parent, so
 * the panel does not stretch vertically. SetUIPosition relies on the values from OnCreate, which
 * are zero before it has run.
 */
#include "ui/widgets/UIObjectPositioner.h"

#include "engine/objects/Members.h"
#include "engine/objects/RectTransform.h"

MEMBERS(UIObjectPositioner, topBorder, bottomBorder, mainMenuOffset, SetUIPosition)
ENUM_MEMBERS(UIPosition, Bottom, BottomLeft, Left, TopLeft, Top, TopRight, Right, BottomRight,
             Middle, BottomOffset)

void UIObjectPositioner::OnCreate() {
  // Read once, before any move: SetUIPosition overwrites these same anchors and x, so later
  // readings would describe the last place instead of the first.
  const RectTransform& rect = RectTransform::Of(*this);
  height_ = rect.Size().y;
  left_ = rect.anchorMin->x;
  right_ = rect.anchorMax->x;
  x_ = rect.anchoredPosition->x;
}

void UIObjectPositioner::SetUIPosition(UIPosition position) {
  struct Place {
    float left, right, height;  // of the anchors
    Vector2 position;
  };
  const float width = right_ - left_;
  auto place = [&]() -> Place {
    switch (position) {
      case UIPosition::Bottom:
        return {left_, right_, 0, {x_, bottomBorder}};
      case UIPosition::BottomLeft:
        return {0, width, 0, {}};
      case UIPosition::Left:
        return {0, width, 0.5f, {0, -height_ / 2}};
      case UIPosition::TopLeft:
        return {0, width, 1, {0, -height_}};
      case UIPosition::Top:
        // With the pivot on the lower edge, a height of 100 and a topBorder of 20 give y = -120,
        // which leaves the upper edge 20 below the parent's top.
        return {left_, right_, 1, {x_, -topBorder - height_}};
      case UIPosition::TopRight:
        // For equal margins, 2 * left_ is 1 - width: anchors 0.2 and 0.8 have width 0.6, and at
        // the right they become 0.4 and 1.
        return {2 * left_, 1, 1, {1, -height_}};
      case UIPosition::Right:
        return {2 * left_, 1, 0.5f, {1, -height_ / 2}};
      case UIPosition::BottomRight:
        return {2 * left_, 1, 0, {1, 0}};
      case UIPosition::Middle:
        return {left_, right_, 0.5f, {x_, -height_ / 2}};
      case UIPosition::BottomOffset:
        return {2 * left_, 1, mainMenuOffset, {1, 0}};
    }
    return {left_, right_, 0, {x_, 0}};
  };
  const Place at = place();
  RectTransform& rect = RectTransform::Of(*this);
  rect.anchorMin = {at.left, at.height};
  rect.anchorMax = {at.right, at.height};
  rect.anchoredPosition = at.position;
}
