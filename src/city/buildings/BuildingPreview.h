#pragma once

#include "engine/objects/SceneObject.h"

class CityTile;
enum class CityTiles : std::int32_t;
enum class Entities : std::int32_t;

/// Lets the player see in the city how a building would look on an empty plot.
class BuildingPreview {
 public:
  BuildingPreview() = default;
  BuildingPreview(const BuildingPreview&) = delete;
  ~BuildingPreview() { Hide(); }

  /// In place of the one that it showed before.
  void Show(Entities building, CityTiles slot);
  /// The empty plot is seen again, unless something stands there by now.
  void Hide();

 private:
  Handle<SceneObject> shown_;
  Handle<CityTile> slot_;
};
