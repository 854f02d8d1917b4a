/*
 * Checks how a page goes from loaded to shown, covered, faded and hidden, and what its content
 * notices of it. Dialogs are asked for through the dialog system, while the tests look at the
 * page's own objects: whether the content is active, how opaque the group is, and which events
 * reach a script that listens while the page is open.
 */
#include "PagesTest.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "engine/widgets/CanvasGroup.h"

namespace {

/// A page's script that follows the game while the page is open.
class Follower : public GuiPageContent {
 public:
  static inline Event<int, const std::string&> news;
  static inline Bindable<int> gold{0};
  std::string heard;

 protected:
  void OnEnable() override {
    ListenWhileOpen(news, &Follower::Hear);
    ListenWhileOpen(gold.Changed, [this] { heard += "gold "; });
  }

 private:
  void Hear(int number, const std::string& text) { heard += text + std::to_string(number) + " "; }
};

}  // namespace

MEMBERS(Follower)

namespace {

using GuiPageTest = PagesTest;

TEST_F(GuiPageTest, FadesWhenItIsHiddenAndBeginsAnewWhenItIsAskedForMeanwhile) {
  WritePage("s_dialog_quests", R"(, "fadesFor": 0.2)");
  DialogSystem::ShowPage({s_dialog_quests});
  EXPECT_EQ(HeardOnceLoaded(), "+quests");
  const SceneObject& content =
      *GuiPageLoader::GetLoadedPage(s_dialog_quests)->Object().Find("content");
  const CanvasGroup& group = The<CanvasGroup>("s_dialog_quests");
  // Kept as a count, since looking at whether the content is active cannot tell a new beginning
  // from a fade that was merely stopped.
  const int shown = content.Activations();

  DialogSystem::CloseCurrentPage();
  EXPECT_EQ(Heard(), "-quests") << "without waiting for what only looks so";
  // A few frames into the fade of 0.2 seconds: the page counts as closed, but its content is still
  // active.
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

TEST_F(GuiPageTest, WhatListensWhileItIsOpenHearsNothingBehindAnotherPage) {
  WritePages({"s_dialog_general_info", "s_menu_vip"});
  WriteContent("scenes/s_dialog_quests.json", R"({"objects": [{"name": "quests", "rect": {},
    "components": {"Canvas": {}, "GuiPage": {}, "Follower": {}}}]})");
  // Loads the page without showing it, as no system has asked for it yet.
  GuiPageLoader::LoadPage(s_dialog_quests);
  HeardOnceLoaded();
  Follower& page = *GuiPageLoader::GetLoadedPage(s_dialog_quests)->Object().Get<Follower>();
  // Raises both events and empties what was heard, so each call tells of itself alone. An open
  // page gives "quest7 gold ".
  const auto hears = [&] {
    Follower::news(7, "quest");
    Follower::gold = Follower::gold + 1;
    return std::exchange(page.heard, {});
  };
  EXPECT_EQ(hears(), "") << "it is only loaded";

  DialogSystem::ShowPage({s_dialog_quests});
  HeardOnceLoaded();
  EXPECT_EQ(hears(), "quest7 gold ");
  MenuSystem::MoveToPage({s_menu_vip});
  HeardOnceLoaded();
  EXPECT_EQ(hears(), "quest7 gold ") << "the page behind it is another matter";

  DialogSystem::ShowPage({s_dialog_general_info});
  HeardOnceLoaded();
  EXPECT_EQ(hears(), "") << "it is covered";
  DialogSystem::CloseCurrentPage();
  HeardOnceLoaded();
  EXPECT_EQ(hears(), "quest7 gold ") << "each once, however often it has been shown";
  DialogSystem::CloseCurrentPage();
  EXPECT_EQ(hears(), "");
}

TEST_F(GuiPageTest, AnExampleShowsAtOnceAndIsNoPage) {
  WritePage("example_page");
  // Loaded as a plain scene and not through the menus, which is why they stay empty while its
  // content shows.
  EXPECT_EQ(Load("example_page"), "");
  Frames(1);
  EXPECT_TRUE(Named("content").ActiveSelf());
  EXPECT_TRUE(MenuSystem::Empty());
}

}  // namespace
