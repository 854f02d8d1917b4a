#pragma once

#include "engine/widgets/Selectable.h"

/// Base of the widgets whose handle the player drags along a track, which is the rectangle that the
/// handle stands in: sliders and scroll bars.
class Slidable : public Selectable,
                 public PotentialDragHandler,
                 public BeginDragHandler,
                 public DragHandler,
                 public EndDragHandler {
 public:
  Property<bool> vertical{this};
  /// Moved by its anchors.
  Handle<RectTransform> handle;

  void OnPointerDown(PointerEventData& data) override;
  void OnPotentialDrag(PointerEventData& data) override { data.useDragThreshold = false; }
  void OnBeginDrag(PointerEventData&) override {}
  void OnDrag(PointerEventData& data) override;
  void OnEndDrag(PointerEventData&) override {}

 protected:
  /// The player wants the handle to start there, 0 to 1 along the track.
  virtual void OnHandleMoved(float start) = 0;
  /// Puts a rectangle's anchors along the track.
  void PlaceOnTrack(RectTransform& rect, float start, float end) const;

 private:
  float PartOfTrack(const PointerEventData& data) const;

  float grabbedAt_ = 0;  // how far behind the handle's start the finger holds it
};
