#pragma once

#include "engine/objects/Component.h"

enum class UIPosition {
  Bottom,
  BottomLeft,
  Left,
  TopLeft,
  Top,
  TopRight,
  Right,
  BottomRight,
  Middle,
  BottomOffset  // above the main menu
};

/// Puts a panel at one of the usual places of the screen, with the width that it had at first.
class UIObjectPositioner : public Component {
 public:
  float topBorder = 0, bottomBorder = 0;
  float mainMenuOffset = 0.123f;  ///< of the parent's height

  void SetUIPosition(UIPosition position);

 protected:
  void OnCreate() override;

 private:
  float height_ = 0, left_ = 0, right_ = 0;  // the anchors, across the parent
  float x_ = 0;
};
