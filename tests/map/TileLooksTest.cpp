/*
 * Checks that each name in the file of tile layouts is one the map can ask for. Ids computes the
 * ids of all looks from the definitions of terrains and buildings, and the test hashes every name
 * it finds in the file and looks for it among them.
 */
#include <regex>
#include <set>

#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "engine/language/CRCUtils.h"
#include "engine/platform/Files.h"
#include "enums/Terrains.h"
#include "support/GameTest.h"
#include "views/tiles/BuildingValidator.h"
#include "views/tiles/TerrainValidator.h"

namespace {

class TileLooksTest : public GameTest {
 protected:
  /// The ids that the map may ask for.
  static std::set<std::int32_t> Ids() {
    std::set<std::int32_t> ids;
    for (const auto& [type, terrain] : GameDefinitions::Terrains) {
      const int pictures = type == Terrains::None ? 48 : terrain->variants;
      const int levels = std::max<int>(1, int(terrain->Levels.size()));
      // One counter stands for three: with 3 pictures, i = 1025 means edges 1, picture 1 and level
      // 1.
      for (int i = 0; i < pictures * levels * 256; ++i) {
        ids.insert(TerrainValidator::CalculateCRC(type, i / 256 % pictures, i / 256 / pictures,
                                                  Edges(i % 256)));
      }
    }
    for (const auto& [type, entity] : GameDefinitions::Entities) {
      if (entity->MapBuildings.empty()) continue;
      for (int i = 0; i < 20 * 10 * 2; ++i) {
        ids.insert(BuildingValidator::CalculateCRC(type, i / 20, i / 2 % 10, i % 2 != 0));
      }
    }
    return ids;
  }
};

// One that is misspelled shows nothing and says nothing.
TEST_F(TileLooksTest, EveryLookHasANameThatIsAskedFor) {
  const std::set<std::int32_t> ids = Ids();
  const std::string file =
      Files::Read(Folders::content / "tile_layouts/SerialisedTileInfo.json").value_or("");
  const std::regex named(R"re("([A-Za-z]+(-[0-9]+)+(_alt)?)":)re");
  int count = 0;
  for (std::sregex_iterator name(file.begin(), file.end(), named), end; name != end; ++name) {
    ++count;
    EXPECT_TRUE(ids.contains(CRCUtils::GenerateInt((*name)[1].str()))) << (*name)[1];
  }
  // If the file can't be read, the text is empty and the loop checks nothing; this makes the test
  // fail then.
  EXPECT_GT(count, 100);
}

}  // namespace
