// The borders of land, of which each tile has its part.
#include <algorithm>
#include <array>

#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "enums/TileStates.h"
#include "map/land/Ground.h"
#include "model/bases/Base.h"
#include "model/map/MapFacts.h"
#include "model/map/TileContainer.h"

namespace {

/// In the layer of marks, from below.
enum Order { kHeld = 40, kBorders = 50, kTargets = 55, kLinked = 60, kRange = 65 };

// The key under which the range line is stored in its sheet. It must differ from the hash codes of
// chunks, so that building or dropping one leaves the line alone.
constexpr std::int32_t kNoChunk = -1;
constexpr Colour8 kRangeColour{250, 217, 138};

}  // namespace

void Ground::AddBorders(const Tile& tile) {
  AddOwnersBorder(tile);
  // Linked land is shown only while no teleport is being chosen, and targets only during one, so
  // the two never mix.
  if (*MapFacts::InTeleportType == Teleports()) return AddLinkedLand(tile);
  if (!tile.CanTeleportTo) return;
  AddBorder(tile, kTargets, {.place = LandPiece::PlaceOf({tile.X, tile.Y})},
            [](const Tile& other) { return other.Busy || !other.CanTeleportTo; });
}

void Ground::AddOwnersBorder(const Tile& tile) {
  const Ref<TileStateDefinition>& state = GameDefinitions::TileStates[tile.OccupiedBy];
  if (tile.OccupiedBy == TileStates::Empty || !state) return;
  LandPiece piece{.place = LandPiece::PlaceOf({tile.X, tile.Y}), .colour = state->color};
  LandPiece held = piece;
  // 33 of 255 is about 13 percent, so the ground shows through the tint.
  held.colour.a = 33;
  AddMark(kHeld, held, heldLand);
  // Pieces point to the shared material, so PulseOwnBorder takes effect without building any chunk
  // again.
  if (tile.OccupiedBy == TileStates::Mine) piece.material = &ownBorder;
  // A busy neighbour counts as foreign even if it has the same owner, so the border also runs
  // around it.
  AddBorder(tile, kBorders, piece,
            [&](const Tile& other) { return other.Busy || other.OccupiedBy != tile.OccupiedBy; });
}

void Ground::ShowRange(IntVector2 middle, int range) {
  std::vector<LandPiece> line;
  const auto add = [&](std::size_t side, IntVector2 from) {
    line.push_back(
        {.sprite = linkedSides.at(side).get(), .place = LandPiece::PlaceOf(middle + from)});
  };
  // Each side is 2 * range + 1 cells long: range 2 gives 4 times 5 pieces, with two of them on
  // each corner cell. With 0 the line stays empty, and replacing the old one with it removes that.
  for (int i = -range; range > 0 && i <= range; ++i) {
    add(0, {i, range});
    add(1, {range, i});
    add(2, {i, -range});
    add(3, {-range, i});
  }
  SheetAt({SortingLayer::Named("Marks"), kRange}).drawn->Replace(kNoChunk, line);
}

/// Around all land that the player could take runs one line, and another around what appears only
/// for him.
void Ground::AddLinkedLand(const Tile& tile) {
  const LandPiece piece{.place = LandPiece::PlaceOf({tile.X, tile.Y})};
  const auto add = [&](const Material& material, auto isOutside) {
    const auto around = tile.ParentContainer->GetAdjacentTiles(tile.X, tile.Y, false);
    // Relies on exactly four neighbours, with null for those beyond the map, in the same order as
    // the pictures in linkedSides.
    std::array<const Tile*, 4> neighbours;
    std::ranges::copy(around, neighbours.begin());
    LandPiece line = piece;
    line.material = &material;
    for (std::size_t side = 0; side < neighbours.size(); ++side) {
      if (isOutside(neighbours[side])) AddMark(kLinked, line, linkedSides.at(side));
    }
  };
  if (Base::CanShowUnlinkedLandBorder(tile.BuildingType)) {
    // Nothing is compared here, so such a tile gets all four sides even beside another of its
    // kind.
    add(virtualTargetLand, [](const Tile*) { return true; });
  }
  if (tile.DetermineIfCapturable()) {
    // Beyond the map counts as outside, which closes the line at its edge. AddBorder does the
    // opposite and leaves the edge open.
    add(linkedLand, [](const Tile* other) { return !other || !other->DetermineIfCapturable(); });
  }
}

/// A side stands towards each neighbour that differs, a corner where only the tile across it does.
template <class Differs>
void Ground::AddBorder(const Tile& tile, int order, const LandPiece& piece, Differs differs) {
  std::array<bool, 8> isForeign;
  std::ranges::transform(tile.ParentContainer->GetAdjacentTiles(tile.X, tile.Y, true),
                         isForeign.begin(),
                         [&](const Tile* other) { return other && differs(*other); });
  for (std::size_t i = 0; i < isForeign.size(); ++i) {
    // The eight neighbours go round the tile, sides at even and corners at odd places. Corner 7 is
    // checked against sides 6 and 0; a foreign side already draws the line there. Halving the
    // place gives the picture: corner 5 uses borderCorners[2].
    const bool isCorner = i % 2 != 0, besideSide = isForeign[(i + 7) % 8] || isForeign[(i + 1) % 8];
    if (!isForeign[i] || (isCorner && besideSide)) continue;
    AddMark(order, piece, (isCorner ? borderCorners : borderSides).at(i / 2));
  }
}

void Ground::AddMark(int order, LandPiece piece, const Handle<Sprite>& picture) {
  piece.sprite = picture.get();
  // Pictures that aren't set in the scene are left out here, because LandSheet reads the sprite
  // without a check.
  if (piece.sprite) Add({SortingLayer::Named("Marks"), order}, piece);
}
