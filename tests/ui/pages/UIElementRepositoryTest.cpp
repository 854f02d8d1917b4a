/*
 * Checks which scene object UIElementRepository returns for an id when several carry the same one,
 * and how GuiPageContentHider uses such ids to hide parts of a page. Objects are built from JSON,
 * then switched, renamed or destroyed, and the lookup is repeated after each step, so every
 * expectation depends on the steps before it.
 */
#include "ui/pages/UIElementRepository.h"

#include "engine/widgets/Button.h"
#include "engine/widgets/CanvasGroup.h"
#include "support/WidgetTest.h"
#include "ui/pages/GuiPageContentHider.h"
#include "ui/pages/UIElementIdentifier.h"

namespace {

class UIElementRepositoryTest : public WidgetTest {
 protected:
  static Handle<SceneObject> Find(std::string_view name) {
    return UIElementRepository::GetNamedElement(name);
  }
};

TEST_F(UIElementRepositoryTest, FindsTheOneThatWasEnabledLast) {
  Show(R"({"name": "a", "components": {"UIElementIdentifier": {"id": "build"}}},
          {"name": "b", "components": {"UIElementIdentifier": {"id": "build"}}})");
  SceneObject &a = Named("a"), &b = Named("b");
  EXPECT_EQ(Find("build"), &b);
  a.SetActive(false);
  // Switching a off and on makes it the one enabled last, ahead of b.
  a.SetActive(true);
  EXPECT_EQ(Find("build"), &a);
  a.SetActive(false);
  EXPECT_EQ(Find("build"), &b);
  b.SetActive(false);
  // With both inactive the order of enabling decides again, and a was enabled after b.
  EXPECT_EQ(Find("build"), &a) << "inactive ones are found";
  a.Destroy();
  EXPECT_EQ(Find("build"), &b);
  b.Get<UIElementIdentifier>()->SetID("");
  b.Get<UIElementIdentifier>()->SetID("upgrade");
  // a is destroyed and b has moved to another id, so nothing is left under the old one.
  EXPECT_FALSE(Find("build"));
  EXPECT_EQ(Find("upgrade"), &b);
}

TEST_F(UIElementRepositoryTest, PrefersWhatThePlayerCanTouch) {
  Show(
      R"({"template": "scroll_list", "name": "list", "rect": {"width": 300, "height": 200}, "children": [
             {"template": "button", "name": "used", "in": "rows", "components": {"UIElementIdentifier": {"id": "take"}}},
             {"template": "button", "name": "next", "in": "rows", "components": {"UIElementIdentifier": {"id": "take"}}},
             {"name": "space", "in": "rows", "rect": {}, "components": {"LayoutElement": {"preferredHeight": 300}}},
             {"template": "button", "name": "last", "in": "rows", "components": {"UIElementIdentifier": {"id": "take"}}}]})");
  // "last" was enabled latest, but 300 units of space push it out of the 200-unit view, so the
  // later of the two visible buttons wins.
  EXPECT_EQ(Find("take"), &Named("next"));
  The<Button>("next").interactable = false;
  EXPECT_EQ(Find("take"), &Named("used"));
  The<Button>("used").interactable = false;
  // Neither visible button can be used any more, so the usable one out of sight is preferred to
  // them.
  EXPECT_EQ(Find("take"), &Named("last"));
}

TEST_F(UIElementRepositoryTest, TheTutorialHidesElementsByTheirNames) {
  Show(
      R"({"name": "page", "components": {"GuiPageContentHider": {"uiElements": ["a", "b"], "alphaFade": 0.3}}},
          {"name": "a", "rect": {}, "components": {"CanvasGroup": {}, "UIElementIdentifier": {"id": "build"}}},
          {"name": "b", "components": {"UIElementIdentifier": {"id": "train"}}})");
  auto& hider = The<GuiPageContentHider>("page");
  // No element has this id, so both are hidden: a has a CanvasGroup and fades to alphaFade, while
  // b has none and is switched off.
  hider.ShowElements({"none"});
  EXPECT_FLOAT_EQ(The<CanvasGroup>("a").opacity, 0.3f);
  EXPECT_FALSE(Named("b").ActiveSelf());
  // The hider lists its elements by object, but ShowElements takes their ids: "train" belongs to
  // b.
  hider.ShowElements({"train"});
  EXPECT_TRUE(Named("b").ActiveSelf());
  hider.ShowAllElements();
  EXPECT_EQ(The<CanvasGroup>("a").opacity, 1);
}

}  // namespace
