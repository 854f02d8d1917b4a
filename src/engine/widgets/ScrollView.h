#pragma once

#include "engine/input/PointerHandlers.h"
#include "engine/objects/SceneEvent.h"
#include "engine/widgets/ScrollBar.h"

/// Lets the player drag a content that is larger than its own rectangle. The content may be pulled
/// past its ends and comes back; let go in motion, it runs on.
///
/// Normalised positions run from 0 at the left and lower ends to 1 at the right and upper ends;
/// past an end they are less than 0 or more than 1. A smaller content rests at the side of its
/// pivot.
///
/// Of views within one another the outer one takes the drags that go across the inner one's
/// direction, and also drags and wheel where the inner one has nothing more to show.
class ScrollView : public Component,
                   public PotentialDragHandler,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public ScrollHandler {
 public:
  Handle<RectTransform> content;
  bool horizontal = false, vertical = true;
  Handle<ScrollBar> horizontalBar, verticalBar;
  /// Otherwise the content stops at its ends.
  bool elastic = true;
  float elasticity = 0.1f;  ///< about the seconds that it takes to come back from there
  bool inertia = true;
  Vector2 velocity;  ///< of the content, in units per second

  /// Told once a frame, and only when the position has changed.
  SceneEvent<Vector2> onValueChanged;
  /// A finger takes hold of the content, and lets it go: possibly past an end.
  SceneEvent<> onBeginDrag, onEndDrag;
  bool IsDragging() const { return dragging_; }
  /// The finger let go of a content that it had pulled past its first end, at the left or top, or
  /// past its last one: for what loads more.
  SceneEvent<> onPulledPastStart, onPulledPastEnd;
  /// A finger rests on one of the bars.
  bool IsHeldByBar() const;

  /// Glides until that part of the content, in the content's space, stands in the middle or as near
  /// to it as the ends allow. It is asked for in every frame, and ends the glide when it is
  /// nowhere; so does a finger.
  void GlideTo(Callback<std::optional<Rect>()> part);
  void GlideTo(const Handle<RectTransform>& entry);

  Vector2 NormalisedPosition() const { return {HorizontalPosition(), VerticalPosition()}; }
  float HorizontalPosition() const { return Position(&Vector2::x); }
  float VerticalPosition() const { return Position(&Vector2::y); }
  /// Moves the content as if it had always been there: fingers and glides go on.
  void Shift(Vector2 by);
  void SetNormalisedPosition(Vector2 position);
  void SetHorizontalPosition(float position) { SetPosition(&Vector2::x, position); }
  void SetVerticalPosition(float position) { SetPosition(&Vector2::y, position); }
  /// To the left and upper ends, at rest: for new content.
  void ResetScroll();
  /// To the right or, if it is vertical, the lower end, at rest.
  void ScrollToEnd();
  /// Nothing is hidden behind that one.
  bool IsAtEnd() const;

  void OnPotentialDrag(PointerEventData& data) override;
  void OnBeginDrag(PointerEventData& data) override;
  void OnDrag(PointerEventData& data) override;
  void OnEndDrag(PointerEventData& data) override;
  void OnScroll(PointerEventData& data) override;

 protected:
  // Those who override these call them.
  void OnEnable() override;
  void OnDisable() override;
  void OnLateUpdate() override;

 private:
  using Axis = float Vector2::*;
  struct Span;

  ScrollView* Outer() const;
  ScrollView* OuterFor(Vector2 way) const;
  ScrollView* OuterWithMore(Axis axis) const;
  /// Some of the content is hidden along that axis.
  bool HasMore(Axis axis) const;
  Span SpanAlong(Axis axis) const;
  float Position(Axis axis) const;
  void SetPosition(Axis axis, float position);
  void Move(Axis axis, float distance);
  void RunOn(Axis axis, float seconds);
  void Glide(float seconds);
  void StopGliding() { glidesTo_ = {}; }
  void ShowBars();
  void FollowHorizontalBar(float value);
  void FollowVerticalBar(float value);

  bool dragging_ = false, showingBars_ = false;
  int finger_ = 0;         // that drags it
  Vector2 grabbedAt_;      // by the finger, in the view's space
  Vector3 contentAt_;      // when it was grabbed
  Vector3 lastContentAt_;  // in the frame before
  Callback<std::optional<Rect>()> glidesTo_;
  float glided_ = 0;             // seconds
  std::optional<Vector2> told_;  // the position that the event told last
};
