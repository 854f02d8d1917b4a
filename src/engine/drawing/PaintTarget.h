#pragma once

#include <memory>

#include "engine/drawing/Painter.h"

/// Triangles that are filled alike. Here y grows downwards, for positions and textures, and texture
/// coordinates stay within 0..1.
struct PaintBatch {
  const Picture* picture = nullptr;
  Brush::Blend blend{};
  struct Area {
    int left = 0, top = 0, right = 0, bottom = 0;
    bool operator==(const Area&) const = default;
  } clip;
  std::vector<Vertex> vertices;
  std::vector<int> indices;
};

/// What a painter works on: the graphics driver, or memory where there is none.
class PaintTarget {
 public:
  static std::unique_ptr<PaintTarget> On(Window& window);
  static std::unique_ptr<PaintTarget> On(Picture& canvas);
  virtual ~PaintTarget() = default;

  virtual Vector2 Size() const = 0;
  virtual void Begin(Colour8 background) = 0;
  virtual void Fill(const PaintBatch& batch) = 0;
  virtual void End() = 0;
  virtual Picture Capture() = 0;
};
