#pragma once

#include "engine/world/Listed.h"
#include "engine/world/SortingLayer.h"

class Camera;
class ScenePainter;

/// A component that is drawn: a sprite, a mesh, an effect, a canvas. All that a camera sees is
/// drawn in one pass, by sorting layer, then by order, then from far to near: by the places of
/// their objects.
class Drawable : public Listed<Drawable> {
 public:
  SortingLayer sortingLayer;
  int sortingOrder = 0;

  /// Drawn on the screen itself, over what all cameras see, and by none of them.
  virtual bool OnScreen() const { return false; }
  /// Asked for each camera that draws the object's layer.
  virtual bool SeenBy(const Camera&) const { return true; }
  /// False where drawing it now would surely show nothing, because it lies elsewhere.
  virtual bool MayShow(const ScenePainter&) const { return true; }
  virtual void Draw(ScenePainter& painter) = 0;

  /// Leaves those that the camera draws, or that lie on the screen itself if there is none. The
  /// first is covered by all others. Of a painter's, only those that may show anything.
  static void PutInOrder(std::vector<Drawable*>& drawables, const Camera* camera,
                         const ScenePainter* painter = nullptr);
};
