#pragma once

#include <optional>

#include "model/bases/Base.h"
#include "ui/lists/DynamicListView.h"

/// An arrow at the edge of the map towards a base of the player's that is out of sight, with the
/// way there. Pressed, it leads to the base.
class MapLocationIndicatorView : public ItemView<Ref<Base>> {
 public:
  Bindable<bool> IsActive;
  Bindable<bool> IsCity;
  Bindable<int> Distance;  ///< in tiles

  Handle<Transform> arrow;  ///< turns; drawn, it points to the right

  void MoveToLocation();

 protected:
  void OnLateUpdate() override;
  /// The camera moves first.
  int Order() const override { return 2; }

 private:
  /// Where the base lies on the screen; none while the player sees it.
  std::optional<Vector2> OutOfSight() const;
  void PointTo(Vector2 base);
  Vector2 FreePlace(Vector2 edge, const Rect& area) const;
};

/// The player's city, and his arks that are away from it.
class MapLocationIndicatorListView : public DynamicListView<MapLocationIndicatorView> {
 protected:
  void OnEnable() override;

 private:
  void ShowBases();
};
