#include "PagesTest.h"
#include "engine/widgets/CanvasGroup.h"

namespace {

using GuiPageTest = PagesTest;

TEST_F(GuiPageTest, FadesWhenItIsHiddenAndBeginsAnewWhenItIsAskedForMeanwhile) {
  WritePage("s_dialog_quests", R"(, "fadesFor": 0.2)");
  DialogSystem::ShowPage({s_dialog_quests});
  EXPECT_EQ(HeardOnceLoaded(), "+quests");
  const SceneObject& content =
      *GuiPageLoader::GetLoadedPage(s_dialog_quests)->Object().Find("content");
  const CanvasGroup& group = The<CanvasGroup>("s_dialog_quests");
  const int shown = content.Activations();

  DialogSystem::CloseCurrentPage();
  EXPECT_EQ(Heard(), "-quests") << "without waiting for what only looks so";
  Frames(3);
  EXPECT_TRUE(content.ActiveSelf());
  EXPECT_LT(group.opacity, 1);
  EXPECT_TRUE(group.swallowsTouches) << "they don't reach what is uncovered";

  DialogSystem::ShowPage({s_dialog_quests});
  EXPECT_EQ(HeardOnceLoaded(), "+quests");
  Frames(60);
  EXPECT_TRUE(content.ActiveSelf());
  EXPECT_EQ(content.Activations(), shown + 1);
  EXPECT_EQ(group.opacity, 1);
  EXPECT_FALSE(group.swallowsTouches);

  DialogSystem::CloseCurrentPage();
  Frames(60);
  EXPECT_FALSE(content.ActiveSelf());
}

TEST_F(GuiPageTest, AnExampleShowsAtOnceAndIsNoPage) {
  WritePage("example_page");
  EXPECT_EQ(Load("example_page"), "");
  Frames(1);
  EXPECT_TRUE(Named("content").ActiveSelf());
  EXPECT_TRUE(MenuSystem::Empty());
}

}  // namespace
