#pragma once

#include "engine/assets/Sprite.h"
#include "engine/widgets/Graphic.h"

/// Shows a sprite across its rectangle; without one it shows nothing. The sprite's border keeps its
/// size.
class Image : public Graphic {
 public:
  Property<Handle<Sprite>> sprite{this};
  /// Shown in its place for as long as it is set. Buttons and the like show their state with it.
  Property<Handle<Sprite>> stateSprite{this};
  /// The sprite is not distorted, and leaves room at two sides instead.
  Property<bool> keepsShape{this};
  /// Not distorted either, but as large as it takes to cover the rectangle: what does not fit
  /// reaches over two sides. For paintings behind a page.
  Property<bool> covers{this};
  /// Cuts off its corners at the slope of a tile, so many units across. For plain pictures.
  Property<float> cutCorners{this};
  /// Shows only a part of it, as progress bars and cooling clocks do: from 0 to 1.
  Property<bool> filled{this};
  Property<float> fillAmount{this, 1};
  Property<ImageFill> fillDirection{this};

 protected:
  void BuildMesh(Triangles& mesh, Rect area) override;
  const Picture* Pixels() const override;

 private:
  const Handle<Sprite>& Shown() const { return *stateSprite ? *stateSprite : *sprite; }
};
