// Every file of the content folder, with every room there is.
#include "diagnostics/native/StandIns.h"
#include "engine/content/Assets.h"
#include "engine/objects/Template.h"
#include "engine/platform/Folders.h"
#include "support/EngineTest.h"

namespace {

class ContentTest : public EngineTest {
 protected:
  ContentTest() {
    Folders::content = CONTENT_FOLDER;
    StandIns::Provide();
  }

  static std::vector<std::string> Names(const std::string& kind) {
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(Folders::content / kind)) {
      names.push_back(file.path().stem());
    }
    return names;
  }
};

TEST_F(ContentTest, EverySceneAndTemplateLoads) {
  for (const std::string& name : Names("scenes")) EXPECT_EQ(Load(name), "");
  for (const std::string& name : Names("templates")) {
    EXPECT_NO_THROW(EXPECT_TRUE(Assets::Find<Template>(name)) << name);
  }
  Frames(3);
}

// The leak sanitizer looks at what is left when the process ends.
TEST_F(ContentTest, ScenesComeAndGoWithoutATrace) {
  std::size_t kept = 0;  // what outlives its scene does so once
  for (int round = 0; round < 3; ++round) {
    for (const std::string& name : Names("scenes")) {
      Scenes::Load(name);
      Frames(2);
      Scenes::Unload(name);
      Frames(1);
      ASSERT_FALSE(Scenes::Find(name));
    }
    if (round == 0) kept = Scenes::FindAll<Component>().size();
    ASSERT_EQ(Scenes::FindAll<Component>().size(), kept);
  }
}

}  // namespace
