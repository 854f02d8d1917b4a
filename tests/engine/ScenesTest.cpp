/*
 * Loads, replaces and unloads scenes and watches what survives and in which order the last hooks
 * run. The changes take effect as frames pass, so the tests run one or two before they look. The
 * components report through two variables outside the fixture, an action to run on destruction and
 * a string of words, and these outlive a single test. The last test turns from scenes to templates
 * that cannot be loaded.
 */
#include "engine/objects/Scenes.h"

#include "engine/content/Assets.h"
#include "engine/objects/Members.h"
#include "engine/objects/Template.h"
#include "support/EngineTest.h"

namespace {

std::function<void()> whenDestroyed;

class LastWord : public Component {
  void OnDestroy() override {
    // The action is taken out before it runs, so it happens once, even if it makes another
    // LastWord that is destroyed in its turn.
    if (whenDestroyed) std::exchange(whenDestroyed, {})();
  }
};
MEMBERS(LastWord)

std::string words;

class Leaning : public Component {
 public:
  Handle<Leaning> other;

 private:
  // This writes the name of the other object, not its own, so the handle must still lead somewhere
  // when the hook runs.
  void OnDisable() override { words += other->Name() + " leaves "; }
  void OnDestroy() override { words += other->Name() + " goes "; }
};
MEMBERS(Leaning, other)

class ScenesTest : public EngineTest {
 protected:
  ScenesTest() {
    // An action left over from an earlier test would otherwise run in this one.
    whenDestroyed = {};
    for (const char* name : {"first", "second"}) {
      WriteContent(std::string("scenes/") + name + ".json",
                   R"({"objects": [{"name": "root", "components": {"LastWord": {}}}]})");
    }
  }
};

TEST_F(ScenesTest, OnlySceneTakesOverAndADamagedOneDoesNot) {
  Load("first");
  Scenes::Keep(SceneObject::New("kept"));
  WriteContent("scenes/damaged.json", R"({"objects": [)");
  // The error is read from the answer after a frame; the scene that was there before must still be
  // found.
  auto damaged = Scenes::LoadOnly("damaged");
  Frames(1);
  EXPECT_NE(damaged->error, "");
  EXPECT_TRUE(Scenes::Find("first"));

  Scenes::LoadOnly("second");
  Frames(1);
  EXPECT_FALSE(Scenes::Find("first"));
  EXPECT_EQ(SceneObject::New("new").GetScene(), Scenes::Find("second"));
  // The three are the root of "second", the object made in the line above, and "kept", which
  // outlived its scene.
  EXPECT_EQ(Scenes::FindAll<Transform>().size(), 3u);
}

TEST_F(ScenesTest, ASceneThatIsLoadedTwiceGoesOneAtATime) {
  Load("first");
  Load("first");
  // Two copies are loaded and each Unload takes one, which leaves 1 and then 0.
  for (std::size_t left : {1, 0}) {
    Scenes::Unload("first");
    Frames(2);
    EXPECT_EQ(Scenes::FindAll<LastWord>().size(), left);
  }
}

TEST_F(ScenesTest, TheRootsOfASceneFindEachOtherInTheirLastHooks) {
  WriteContent("scenes/pair.json", R"({"objects": [
    {"name": "a", "components": {"Leaning": {"other": "b"}}},
    {"name": "b", "components": {"Leaning": {"other": "a"}}}]})");
  Load("pair");
  Scenes::Unload("pair");
  Frames(2);
  // "b leaves" comes from a, which names its partner. Both objects are disabled before either is
  // destroyed.
  EXPECT_EQ(std::exchange(words, ""), "b leaves a leaves b goes a goes ");
  EXPECT_TRUE(logged.empty());
}

TEST_F(ScenesTest, WhatIsMadeWhileASceneGoesGoesWithIt) {
  Load("first");
  // The root's LastWord makes this object while its scene is being taken down; it must not be left
  // behind.
  whenDestroyed = [] { SceneObject::New("late").Add<LastWord>(); };
  Scenes::Unload("first");
  Frames(2);
  EXPECT_FALSE(Scenes::FindFirst<LastWord>());
}

TEST_F(ScenesTest, HostileFilesAreMistakesLikeOthers) {
  std::string deep;
  // The brackets match in the end, so their depth is the only mistake. The templates a and b are
  // each well formed too, but contain each other.
  for (int i = 0; i < 100'000; ++i) deep += R"({"name": "a", "children": [)";
  for (int i = 0; i < 100'000; ++i) deep += "]}";
  WriteContent("templates/deep.json", deep);
  WriteContent("templates/a.json", R"({"name": "a", "children": [{"template": "b"}]})");
  WriteContent("templates/b.json", R"({"name": "b", "children": [{"template": "a"}]})");
  const std::pair<const char*, const char*> cases[] = {
      {"deep", "deep.json: the brackets are nested too deep"},
      {"a", "templates/a.json: contains itself or is nested too deep, by way of templates/b.json"},
      {"b", "templates/b.json: contains itself"},
  };
  for (const auto& [name, message] : cases) {
    try {
      Assets::Find<Template>(name);
      ADD_FAILURE() << name << " was loaded";
    } catch (const ContentError& error) {
      EXPECT_NE(std::string(error.what()).find(message), std::string::npos) << error.what();
    }
  }
}

}  // namespace
