// Every file of the content folder, with every room there is.
#include <climits>

#include "diagnostics/native/StandIns.h"
#include "engine/content/Assets.h"
#include "engine/objects/Template.h"
#include "engine/platform/Folders.h"
#include "engine/values/TypeName.h"
#include "engine/widgets/LayoutGroup.h"
#include "engine/widgets/Selectable.h"
#include "support/ContentFolder.h"
#include "support/EngineTest.h"
#include "ui/lists/ViewManager.h"

namespace {

class ContentTest : public EngineTest {
 protected:
  ContentTest() {
    Folders::content = ContentFolder();
    StandIns::Provide();
  }

  static std::vector<std::string> Names(const std::string& kind) {
    std::vector<std::string> names;
    const std::filesystem::path folder = Folders::content / kind;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
      if (!file.is_regular_file()) continue;
      names.push_back(std::filesystem::relative(file, folder).replace_extension());
    }
    return names;
  }

  /// Widgets without a rectangle do not work, and of two on one object only one shows.
  static void CheckWidgets(const SceneObject& root, const std::string& file) {
    root.Visit(SceneObject::Inactive::Included, [&](SceneObject& object) {
      const std::size_t graphics = object.GetAll<Graphic>().size();
      const bool needsRect = graphics > 0 || object.Get<LayoutGroup>() || object.Get<Selectable>();
      EXPECT_TRUE(!needsRect || object.GetTransform().AsRect())
          << file << ": " << object.Path() << " has widgets and needs a \"rect\"";
      EXPECT_LE(graphics, 1u) << file << ": " << object.Path()
                              << " has several images or texts: give each an object of its own";
      return false;
    });
  }
};

TEST_F(ContentTest, EverySceneAndTemplateLoads) {
  for (const std::string& name : Names("scenes")) {
    EXPECT_EQ(Load(name), "");
    if (!Scenes::Find(name)) continue;
    for (const auto& root : Scenes::Find(name)->Roots()) CheckWidgets(*root, "scenes/" + name);
  }
  for (const std::string& name : Names("templates")) {
    EXPECT_NO_THROW(CheckWidgets(Assets::Find<Template>(name)->Root(), "templates/" + name));
  }
  Frames(3);
}

// A listener holds the life of the component that it belongs to: what was added and not removed
// again shows there.
TEST_F(ContentTest, ComponentsStopListeningWhenTheyAreSwitchedOff) {
  for (const std::string& name : Names("scenes")) EXPECT_EQ(Load(name), "");
  for (const std::string& name : Names("templates")) {
    SceneObject::Clone(Assets::Find<Template>(name)->Root());
  }
  Frames(3);
  const std::vector<Handle<Component>> all = Scenes::FindAll<Component>();
  // Views that wait for their turn are held by their queue.
  for (const Handle<Component>& component : all) {
    if (auto* queue = dynamic_cast<ViewQueue*>(component.get())) queue->maxOperations = INT_MAX;
  }
  for (const Handle<Component>& component : all) {
    if (!component || !component->Enabled()) continue;
    auto switchTwice = [&] {
      component->SetEnabled(false);
      component->SetEnabled(true);
      return component->LifeOf()->holders;
    };
    component->SetEnabled(false);
    if (!component) continue;  // it ends with that
    const auto once = switchTwice();
    EXPECT_EQ(switchTwice(), once)
        << component->Object().Path() << ", " << TypeName(typeid(*component));
  }
}

// The leak sanitizer looks at what is left when the process ends.
TEST_F(ContentTest, ScenesComeAndGoWithoutATrace) {
  std::size_t kept = 0;  // what outlives its scene does so once
  for (int round = 0; round < 3; ++round) {
    for (const std::string& name : Names("scenes")) {
      if (name == "boot") continue;  // opens others, which stay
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
