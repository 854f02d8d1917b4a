#pragma once

#include "engine/widgets/LayoutGroup.h"

/// Places the children one after another: the base of the vertical and the horizontal layout. Where
/// they want more room than there is, those with a share or that give way get less, and texts take
/// more lines.
class LinearLayout : public LayoutGroup {
 public:
  Property<float> spacing{this};
  /// The children are as wide as a vertical layout, or as high as a horizontal one.
  Property<bool> stretch{this, true};
  /// All children get the same size and fill the layout.
  Property<bool> equal{this};
  /// The last child comes first.
  Property<bool> reversed{this};

 protected:
  explicit LinearLayout(Axis along) : along_(along) {}
  float Measure(Axis axis) const override;
  void Arrange(Axis axis, float room) override;

 private:
  float Length(const RectTransform& child) const;
  bool GivesWay(const RectTransform& child) const;
  void ArrangeAlong(float room);

  const Axis along_;
};
