#pragma once

#include "engine/assets/FontAsset.h"
#include "engine/drawing/TextLayout.h"
#include "engine/values/Global.h"
#include "engine/widgets/Graphic.h"

/// Shows a text. It is laid out when somebody asks for it or the frame is drawn, and then kept.
class Text : public Graphic {
 public:
  Property<std::string> text{this};
  Property<Handle<FontAsset>> font{this};  ///< missing: the default font
  Property<float> size{this, 20};
  /// The letters get smaller, down to this, where a line has no room; 0: for long words alone.
  Property<float> leastSize{this};
  Property<bool> bold{this}, italic{this};
  Property<TextAlignment> alignment{this};
  /// Reads the tags color, size, b and i. Off for what players wrote.
  Property<bool> richText{this, true};
  Property<bool> wrap{this, true};
  /// Leaves out the lines that its rectangle has no height for.
  Property<bool> cut{this};
  Property<float> lineSpacing{this, 1};

  /// From the lower left of its rectangle.
  const TextLayout& Layout() const;
  /// How another text would look here.
  TextLayout TryLayout(std::string_view other) const;

  std::optional<float> PreferredWidth() const override { return Wish().x; }
  std::optional<float> PreferredHeight() const override { return Wish().y; }
  bool Wraps() const override { return wrap; }

  /// So many texts were laid out since the start.
  static Global<int> layouts;

 protected:
  void OnChanged(const void* property) override;
  void BuildMesh(Triangles& mesh, Rect area) override;
  const Picture* Pixels() const override { return layout_.picture.get(); }
  bool OnWholePixels() const override { return true; }

 private:
  TextSettings Settings() const;
  Vector2 Wish() const;

  mutable TextLayout layout_;
  mutable TextSettings laidOutAs_;
  mutable Vector2 laidOutIn_;
  mutable Vector2 wish_;
  mutable bool isLaidOut_ = false;
};
