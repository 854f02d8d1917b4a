#pragma once

#include "definitions/EffectDefinitions.h"
#include "engine/math/Colour.h"
#include "protocol/MapDefinitions.h"

namespace definitions {
Colour ToColour(const OptionalRecord<Server::Color>& rgb);
}

/// A kind of terrain.
struct TerrainDefinition : Definition<Server::TerrainDefinition> {
  explicit(false) TerrainDefinition(Server::TerrainDefinition record);

  std::int32_t sceneCrc = 0;                          // asset id of its scene art
  std::vector<std::vector<EffectDefinition>> Levels;  // by how far the land is degraded
  std::vector<Server::Loot> Loot;                     // the most important last
};

/// The colour of tiles that stand in one relation to the player.
struct TileStateDefinition {
  explicit(false) TileStateDefinition(Server::TileStates record);
  Colour color;
};

struct TeleportDefinition : Definition<Server::TeleportDefinition> {
  using Definition::Definition;
};
struct ArkLevelDefinition : Definition<Server::ArkLevelDefinition> {
  using Definition::Definition;
};
struct ArkStateDefinition : Definition<Server::ArkStateDefinition> {
  using Definition::Definition;
};
struct SquadStateDefinition : Definition<Server::SquadStateDefinition> {
  using Definition::Definition;
};
