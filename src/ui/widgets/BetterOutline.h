#pragma once

#include "engine/widgets/Shadow.h"

/// Draws an outline of `effectColour` around an image or text, made of copies on an ellipse. Texts
/// that stand on the map or a painting need one.
class BetterOutline : public Shadow {
 public:
  Property<int> vertexMultiplier{this, 4};  ///< how many copies

  void ModifyMesh(Triangles& mesh) override;
};
