#include "engine/language/CRCUtils.h"
#include "engine/objects/Members.h"
#include "enums/Terrains.h"
#include "map/overview/RegionPicture.h"
#include "model/map/MapData.h"
#include "model/player/PlayerState.h"

namespace {

/// What kind of land there is, as far as the player has seen it. Of a small region it also asks for
/// what is missing.
class MapOverviewGround : public RegionPicture {
 public:
  static constexpr int kGreatestAsked = 64;  // cells each way

  struct TerrainColour {
    std::string terrain;
    Colour colour;
  };
  std::vector<TerrainColour> colours;
  Colour unknown;  ///< of what he has not seen
  Colour others;   ///< of all terrains that have no colour

 protected:
  void OnEnable() override {
    RegionPicture::OnEnable();
    byTerrain_.Clear();
    for (const TerrainColour& one : colours) {
      byTerrain_[Terrains(CRCUtils::GenerateInt(one.terrain))] = one.colour;
    }
    Listen(Region, &MapOverviewGround::ShowAll);
    Listen(MapData::onTilesChanged, &MapOverviewGround::Show);
  }

 private:
  void ShowAll() {
    Begin(Colour8(unknown));
    // There may be many more cells than he has seen.
    for (const auto& [key, tile] : MapData::MainTileContainer().TileDictionary()) {
      if (tile->Valid) Paint({tile->X, tile->Y}, ColourOf(tile->Terrain));
    }
    const bool isSmall = Region->Width() <= kGreatestAsked && Region->Height() <= kGreatestAsked;
    if (!isSmall || !PlayerState::me) return;
    const Grid::Region shown = Region->IntersectionWith(PlayerState::me->MapBounds);
    if (IsMissingIn(shown)) MapData::RequestRegionMapData(shown);
  }

  static bool IsKnown(int x, int y) {
    const Ref<Tile>& tile = MapData::MainTileContainer().GetTile(x, y);
    return tile && tile->Valid;
  }
  static bool IsMissingIn(const Grid::Region& region) {
    for (int y = region.yMin; y <= region.yMax; ++y) {
      for (int x = region.xMin; x <= region.xMax; ++x) {
        if (!IsKnown(x, y)) return true;
      }
    }
    return false;
  }

  void Show(const Grid::Region& changed) {
    const Grid::Region shown = changed.IntersectionWith(Region);
    const TileContainer& tiles = MapData::MainTileContainer();
    for (int y = shown.yMin; y <= shown.yMax; ++y) {
      for (int x = shown.xMin; x <= shown.xMax; ++x) {
        Paint({x, y}, IsKnown(x, y) ? ColourOf(tiles.GetTile(x, y)->Terrain) : Colour8(unknown));
      }
    }
  }

  Colour8 ColourOf(Terrains terrain) const {
    const Colour8* colour = byTerrain_.Find(terrain);
    return colour ? *colour : Colour8(others);
  }

  Dictionary<Terrains, Colour8> byTerrain_;
};
using TerrainColour = MapOverviewGround::TerrainColour;
MEMBERS(MapOverviewGround, colours, unknown, others)
MEMBERS(TerrainColour, terrain, colour)

}  // namespace
