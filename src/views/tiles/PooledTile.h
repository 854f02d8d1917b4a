#pragma once

#include "engine/world/SpriteRenderer.h"
#include "model/map/Tile.h"

struct SpriteLayout;

/// One sprite on a tile.
class PooledTile : public Component {
 public:
  Handle<SpriteRenderer> spriteRenderer;

  void Apply(const SpriteLayout& layout, bool capturable);
};

/// In a template of a building: how one of its sprites is coloured.
class AdditionalMapSpriteData : public Component {
 public:
  bool IgnoreCapturableMaterial = false;
  bool DisableMaterialOffsetting = false;
};

/// The root of what is shown of a tile.
class SimpleTileView : public Component {
 public:
  const Ref<::Tile> Tile = New<::Tile>();  // a copy of what it was built from
  Handle<SceneObject> Content;             // what the tile shows; what others add is beside it
};
