#pragma once

#include <optional>
#include <vector>

#include "engine/drawing/TextLayout.h"
#include "engine/objects/Property.h"
#include "engine/objects/RectTransform.h"
#include "engine/values/Global.h"
#include "engine/widgets/Padding.h"

/// Places its object's children in their order. Inactive ones, and those that a LayoutElement
/// excepts, are left alone.
///
/// Layouts wait for the end of the frame. Then, or as soon as somebody asks for the size or place
/// of a rectangle, those are worked out whose children, settings or sizes have changed.
class LayoutGroup : public Component {
 public:
  Property<Padding> padding{this};
  /// Where the children stand when they leave room.
  Property<TextAlignment> alignment{this};
  /// The object's own rectangle takes the size that the children need.
  Property<bool> fitWidth{this}, fitHeight{this};
  /// So much of the parent it then leaves free on each side, and its children get less. Less than
  /// 0: it may grow beyond its parent.
  Property<float> margin{this, -1};

  /// What it places, in order. The list stays the same one and follows every later layout.
  const std::vector<Handle<RectTransform>>& Children() const;
  /// What the children need, with the padding.
  float PreferredWidth() const;
  float PreferredHeight() const;

  static void UpdateAll();
  static void UpdateChanged() {
    if (anyChanged_) UpdateAll();
  }
  /// So many layouts were worked out since the start.
  static Global<int> updates;

  /// For those who change what layouts depend on.
  void MarkChanged();
  static void MarkWish(const RectTransform& child);
  static void MarkResized(const RectTransform& rect);

 protected:
  /// A direction: &Vector2::x or &Vector2::y.
  using Axis = float Vector2::*;

  // Those who override these call them.
  void OnEnable() override;
  void OnDisable() override;
  void OnChanged(const void*) override { MarkChanged(); }

  /// The size of all children together. The widths are settled before heights are asked for.
  virtual float Measure(Axis axis) const = 0;
  /// Calls PlaceChild for each child; the room is what the padding leaves.
  virtual void Arrange(Axis axis, float room) = 0;

  /// The size that a child asks for: by its LayoutElement, its own layout or its text.
  static std::optional<float> Wish(const RectTransform& child, Axis axis);
  /// At that distance from the left or top of the room.
  void PlaceChild(RectTransform& child, Axis axis, float start, float size);
  /// How much of free room goes before the children: none, half or all of it.
  float Before(Axis axis, float freeRoom) const;

 private:
  LayoutGroup* Outer() const;
  bool Fits(Axis axis) const { return axis == &Vector2::x ? fitWidth : fitHeight; }
  float Preferred(Axis axis) const;
  float MostRoom(Axis axis) const;
  void CollectChildren() const;
  void Update(Axis axis);

  static Global<bool> anyChanged_;

  mutable std::vector<Handle<RectTransform>> children_;
  mutable Vector2 preferred_;  // not a number until measured
  int changedFor_ = 0;         // the pass that has to work it out; 0: none
};
