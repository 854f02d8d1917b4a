#pragma once

#include <memory>

#include "engine/drawing/Picture.h"
#include "engine/drawing/Triangles.h"
#include "engine/math/Matrix4.h"

class PaintTarget;
class Window;

/// How triangles are filled.
struct Brush {
  enum class Blend { Normal, Additive };

  /// None: the vertices' colours alone. It must last, and stay as it is, until the frame's End().
  const Picture* picture = nullptr;
  Colour tint{};  ///< multiplies every vertex; more than 1 brightens
  Blend blend = Blend::Normal;
  /// Moves upright drawings onto whole pixels, so that text stays crisp wherever it stands.
  bool snap = false;
};

/// Draws frames, in pixels with the origin at the lower left, on a window or into a picture.
/// Consecutive triangles of one picture become one call of the driver; those outside the clip none.
/// A frame that equals the last one is not painted again. In a window, the last one stays while
/// pixels of the next are being made; everything else goes on meanwhile.
class Painter {
 public:
  explicit Painter(Window& window);
  /// Works without a screen. The picture must outlive this.
  explicit Painter(Picture& canvas);
  explicit Painter(std::unique_ptr<PaintTarget> target);
  ~Painter();

  Vector2 Size() const;

  void Begin(Colour background = {0, 0, 0, 1});
  /// The placement takes the vertices to pixels; depth plays no part.
  void Draw(const Triangles& triangles, const Brush& brush, const Matrix4& placement = {});
  /// Until the matching PopClip, only what lies inside this area and those around it is drawn.
  void PushClip(Rect area);
  void PopClip();
  Rect Clip() const;
  void End();

  /// What the frame shows. Call it between the last drawing and End().
  Picture Capture();

  /// The device runs out of memory: only what is on the screen stays ready to be painted.
  void FreeUnused();

 private:
  struct Impl;
  std::unique_ptr<Impl> impl_;
};
