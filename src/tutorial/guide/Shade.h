#pragma once

#include "engine/widgets/Graphic.h"

/// Darkens all of its rectangle but one place.
class Shade : public Graphic {
 public:
  /// In units from the lower left corner; nothing while its size is 0.
  Property<Rect> opening{this};
  Property<float> cornerRadius{this, 14};

 protected:
  void BuildMesh(Triangles& mesh, Rect area) override;
};
