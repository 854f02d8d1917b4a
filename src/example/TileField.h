#pragma once

#include "engine/objects/SceneObject.h"

/// Sets out tiles in a square on the ground, as its rows of letters say. The first row is the
/// farthest one.
class TileField : public Component {
 public:
  struct Kind {
    std::string letter;
    Handle<SceneObject> tile;  // a template
  };
  std::vector<Kind> kinds;
  std::vector<std::string> rows;
  float spacing = 3.62f;

 protected:
  void OnCreate() override;
};
