/*
 * Checks how a building's name, its id and the choice of its template depend on one another. The
 * fixture writes three templates, and Find looks them up by type, level and version, giving an
 * empty string where nothing fits.
 */
#include "views/tiles/BuildingValidator.h"

#include "engine/assets/Sprite.h"
#include "engine/language/CRCUtils.h"
#include "engine/objects/SceneObject.h"
#include "enums/Entities.h"
#include "support/EngineTest.h"
#include "views/tiles/BuildingImageValidator.h"

namespace {

class BuildingValidatorTest : public EngineTest {
 protected:
  BuildingValidatorTest() {
    // Tower has only its usual version and Castle only the alternate one, so a lookup has to
    // change level or version to find some of them.
    for (std::string name : {"Tower-2-0", "Castle-1-0_alt", "Castle-3-0_alt"}) {
      WriteContent("templates/" + name + ".json",
                   R"({"name": ")" + name + R"(", "components": {"BuildingValidator": {}}})");
    }
  }
  static std::string Find(Entities type, int level, bool alternate) {
    auto found = BuildingValidator::GetBuildingPrefab(type, level, 0, alternate);
    return found ? found->Name() : "";
  }
};

TEST_F(BuildingValidatorTest, IdsAreThoseOfTheNames) {
  auto& tower = SceneObject::New("Tower-3-0").Add<BuildingValidator>();
  tower.type = Entities::Tower;
  tower.baseLevel = 3;
  EXPECT_TRUE(tower.ValidateName());
  tower.alternateVersion = true;
  EXPECT_EQ(tower.GetCorrectName(), "Tower-3-0_alt");
  // The id equals that of the name in capitals.
  EXPECT_EQ(tower.CalculateCRC(), CRCUtils::GenerateInt("TOWER-3-0_ALT"));
  EXPECT_EQ(BuildingImageValidator::CalculateCRC(Entities::Tower),
            CRCUtils::GenerateInt(BuildingImageValidator::GetCorrectName(Entities::Tower)));
}

TEST_F(BuildingValidatorTest, ALowerLevelOrTheOtherVersionStandsIn) {
  EXPECT_EQ(Find(Entities::Tower, 5, false), "Tower-2-0");
  EXPECT_EQ(Find(Entities::Castle, 3, false), "Castle-3-0_alt");
  // Level 2 lies between the templates of levels 1 and 3, and the lower one is taken.
  EXPECT_EQ(Find(Entities::Castle, 2, false), "Castle-1-0_alt");
  EXPECT_EQ(Find(Entities::None, 2, false), "");
  EXPECT_EQ(logged.size(), 0u);
  // Level 1 is below the only Tower template, which has level 2. The second round gives the same
  // empty answer without a second message.
  for (int round = 0; round < 2; ++round) EXPECT_EQ(Find(Entities::Tower, 1, false), "");
  EXPECT_EQ(logged.size(), 1u) << "a miss is reported once";
}

}  // namespace
