#pragma once

#include <optional>

#include "engine/input/PointerHandlers.h"
#include "engine/objects/RectTransform.h"
#include "engine/objects/SceneObject.h"

class Selectable;

/// Takes the player's touches in place of something that lies under the tutorial's cover, and shows
/// him where that is. It follows it, and is gone while the other can't be touched.
class TouchableArea : public Component,
                      public PointerDownHandler,
                      public PointerUpHandler,
                      public PointerClickHandler {
 public:
  /// Where it lies on the screen, in pixels; nothing while it can't be touched.
  using Place = Callback<std::optional<Rect>()>;

  Handle<RectTransform> lit;  ///< what the player sees and touches

  void Cover(const Place& place);
  /// An element of the interface, by its name: also one that comes later, or anew. It looks pressed
  /// while the player touches it.
  void CoverElement(const std::string& name);
  void Uncover();

  /// The player has touched it. In FTUEManager::TestMode that happens by itself, once he could.
  Event<> Touched;

  /// For elements of the interface: gone while the player couldn't touch them.
  static Place Over(const std::string& element);

  /// Of a place on the screen, in units from the lower left corner.
  std::optional<Rect> OnCover(std::optional<Rect> place) const;
  /// Follows what it covers. Where it lies now, in units from the lower left corner.
  std::optional<Rect> Follow();

  void OnPointerDown(PointerEventData& data) override;
  void OnPointerUp(PointerEventData& data) override;
  void OnPointerClick(PointerEventData&) override { Touched(); }

 protected:
  Handle<Selectable> pressed_;  // the covered control, which looks pressed, too

 private:
  Handle<Selectable> Control() const;
  void TouchInTestMode();

  Place place_;
  std::string element_;
  double litSince_ = 0;
};

/// The same for a slider, which goes with the finger.
class SlidableArea : public TouchableArea, public DragHandler {
 public:
  /// The finger was that far from the left, from 0 to 1, since it covers this slider.
  float Reached = 0;

  void OnPointerDown(PointerEventData& data) override;
  void OnDrag(PointerEventData& data) override;

 private:
  void Reach(const PointerEventData& data);
};
