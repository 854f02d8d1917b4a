#include "TutorialTest.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Slider.h"
#include "tutorial/guide/GuideObjects.h"
#include "ui/pages/DialogSystem.h"

namespace {

/// A page with a few things, and a tutorial about them.
class GuidedStepsTest : public TutorialTest {
 protected:
  GuidedStepsTest() {
    WriteContent("scenes/desk.json", R"({"objects": [
      {"name": "desk", "rect": {}, "components": {"Canvas": {"referenceResolution": [1280, 720]}, "CanvasRaycaster": {}},
       "children": [
        {"template": "button", "name": "gate", "rect": {"left": 900, "top": 80}, "components": {"UIElementIdentifier": {"id": "desk/gate"}}},
        {"template": "button", "name": "market", "rect": {"left": 900, "top": 500}, "components": {"UIElementIdentifier": {"id": "desk/market"}}},
        {"template": "slider", "name": "amount", "rect": {"left": 300, "top": 80}, "components": {"UIElementIdentifier": {"id": "desk/amount"}}}
       ]}]})");
    EXPECT_EQ(Load("desk"), "");
    for (const char* name : {"gate", "market"}) {
      The<Button>(name).onClick += {kNoOwner, [this, name] { heard += std::string(name) + " "; }};
    }
  }

  void Play(const std::vector<Server::FTUECommandDefinition>& commands) {
    Define({.type = FTUETypes::Intro, .enforced = true}, {{kFirst, commands}, {kLast, {}}});
    PutInto(kFirst);
  }
  std::string DoneStep() { return server.Next<Server::FTUEStepIncremented>().stepContent; }
  GuideObjects& Guide() { return The<GuideObjects>("tutorial_cover"); }
  bool IsLit() { return Guide().touchable->lit->Object().ActiveInHierarchy(); }
};

TEST_F(GuidedStepsTest, OnlyWhatIsLitReacts) {
  Play({{.type = Types::PressUIButton, .sceneElementName = "desk/gate"},
        {.type = Types::PressUIButton, .sceneElementName = "desk/market"}});
  ASSERT_TRUE(Until([&] { return IsLit(); }));
  Tap("market");
  EXPECT_EQ(heard, "");
  Tap("gate");
  EXPECT_EQ(DoneStep(), "PressUIButton: desk/gate");
  ASSERT_TRUE(Until([&] { return IsLit(); }));
  Tap("gate");
  Tap("market");
  EXPECT_EQ(DoneStep(), "PressUIButton: desk/market");
  EXPECT_EQ(heard, "gate market ");
  EXPECT_TRUE(Enters(kLast));
  EXPECT_FALSE(IsLit());
}

}  // namespace
