#pragma once

#include <memory>
#include <span>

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
  std::span<const Vertex> vertices{};
  std::span<const int> indices{};
};

/// All that a frame consists of, in the order of its drawing.
struct PaintFrame {
  Colour8 background;
  std::span<const PaintBatch> batches;
  uint64_t number = 0;  ///< counts all frames, also those that were not painted
};

/// What a painter works on: the graphics driver, or memory where there is none.
class PaintTarget {
 public:
  static std::unique_ptr<PaintTarget> On(Window& window);
  static std::unique_ptr<PaintTarget> On(Picture& canvas);
  virtual ~PaintTarget() = default;

  virtual Vector2 Size() const = 0;
  /// False while pixels that it needs are still being made. Until then the last frame stays.
  virtual bool IsReady(const PaintFrame&) { return true; }
  virtual void Show(const PaintFrame& frame) = 0;
  /// False when the frame that was shown last may have suffered since, so that it has to be shown
  /// again even if nothing on it has changed.
  virtual bool StillShows() const { return true; }
  /// The frame as a picture. It need not be shown for that.
  virtual Picture Capture(const PaintFrame& frame) = 0;
  /// Lets go what the last frame did not need.
  virtual void FreeUnused() {}
};
