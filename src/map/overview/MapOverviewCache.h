#pragma once

#include <vector>

#include "engine/language/Dictionary.h"
#include "model/map/Grid.h"

namespace Server {
struct MapChunkOverview;
}

/// Whose the land is, as the server tells it in short of whole chunks.
class MapOverviewCache {
 public:
  /// How the owner stands to the player.
  enum class OwnershipKind : std::uint8_t {
    Free,
    Enemy,
    Self,
    Allied,
    AlliedNoMatch,
    Subjugator,
    Vassal,
    VassalSameMaster
  };

  /// Free where it is not known.
  OwnershipKind At(IntVector2 cell) const;
  /// Those of a region about which nothing is known.
  std::vector<IntVector2> MissingChunks(const Grid::Region& region) const;
  void Add(const Server::MapChunkOverview& chunk);
  void Clear() { chunks_.Clear(); }

 private:
  /// Row by row.
  Dictionary<std::int32_t, std::vector<OwnershipKind>> chunks_;
};
