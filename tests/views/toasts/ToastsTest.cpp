/*
 * Checks the life of toasts on screen: their queue, big and small overlays, the resources that fly
 * off, blocking, and what a touch does. News come from the server or straight from QueueToast, and
 * simulated frames of a tenth of a second carry them through. Since the tests look at fixed
 * moments, their frame counts depend on how long a toast takes to appear, stay and leave. Blocking
 * and the tutorial hook are shared state that outlives a single toast.
 */
#include "engine/assets/Sprite.h"
#include "engine/content/Assets.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/CanvasRaycaster.h"
#include "engine/widgets/Text.h"
#include "enums/BookmarkTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/ImageTypes.h"
#include "enums/NotificationTypes.h"
#include "enums/Resources.h"
#include "protocol/Definitions.h"
#include "protocol/Toasts.h"
#include "support/GameTest.h"
#include "ui/flights/ResourceAttractionManager.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/TutorialFacts.h"
#include "views/toasts/ToastOverlayManager.h"

namespace {

class ToastsTest : public GameTest {
 protected:
  ToastsTest() { EXPECT_EQ(Load("s_gui"), ""); }

  // Looks at the canvas of the big overlay first and then of the little one. An enabled canvas
  // counts even if its toast has already faded.
  std::string Shown() {
    for (const ToastOverlay* overlay : {ToastOverlayManager::Instance->BigToast.get(),
                                        ToastOverlayManager::Instance->LittleToast.get()}) {
      if (overlay->canvas->Enabled()) return *overlay->Title;
    }
    return "";
  }
  static void Queue(const char* title) {
    ToastSystem::QueueToast({.Type = NotificationTypes::BookmarkShared, .Title = title});
  }
};

TEST_F(ToastsTest, NewsComeOneAfterTheOther) {
  Server::Toast toast{.type = NotificationTypes::TileBattleVictory,
                      .resources = {{.type = Resources::Gold, .amount = 200},
                                    {.type = Resources::Power, .amount = 500},
                                    {.type = Resources::Wood}}};
  toast.title = Server::OptionallyLocalisedString{.content = "Won"};
  server.Push(toast);
  Queue("second");
  // Half a second after queueing nothing is to be seen yet; a second later the first toast is
  // there.
  Frames(5, 0.1);
  EXPECT_EQ(Shown(), "");
  Frames(10, 0.1);
  EXPECT_EQ(Shown(), "Won");
  const ToastOverlay& overlay = *ToastOverlayManager::Instance->BigToast;
  EXPECT_EQ(*overlay.PowerGained, 500);
  // Wood came without an amount and is left out. Gold and power remain, and only gold once power
  // is taken away.
  EXPECT_EQ(overlay.Contents->size(), 2u);
  ASSERT_EQ(overlay.ContentsWithoutPower->size(), 1u);

  std::string flown;
  ResourceEmitter::onResourceEmission +=
      {kNoOwner, [&](Resources type) { flown += EnumName(type); }};
  Frames(30, 0.1);
  // The power of a battle is told in PowerGained but doesn't fly, unlike that of the gift at the
  // end of this test.
  EXPECT_EQ(flown, "Gold");
  Frames(40, 0.1);
  EXPECT_EQ(Shown(), "second");

  // Nothing defines its type.
  ToastSystem::QueueToast({.Title = "gift", .Resources = {{Resources::Wood, 5}}});
  auto& picture = ToastOverlayManager::Instance->BigToast->Images[ImageTypes::Icon];
  // A picture is planted as if an earlier toast had left it. The gift brings none, so showing it
  // must clear the slot and not keep the old one.
  picture = Assets::Find<Sprite>("icons/gold");
  Frames(100, 0.1);
  EXPECT_EQ(flown, "GoldWood");
  EXPECT_TRUE(picture.IsNull()) << "the last news had it";

  ToastSystem::QueueToast({.Type = NotificationTypes::GiftReceived,
                           .Title = "gift",
                           .Resources = {{Resources::Power, 500}}});
  Frames(100, 0.1);
  EXPECT_EQ(flown, "GoldWoodPower");
}

TEST_F(ToastsTest, WhatHasFadedIsInNobodysWay) {
  Queue("news");
  Frames(20, 0.1);
  ASSERT_EQ(Shown(), "news");
  const Vector2 place = On("slab");
  EXPECT_TRUE(CanvasRaycaster::TopmostAt(place));
  // After 4.5 seconds in all the canvas is still enabled, yet it no longer catches touches meant
  // for what lies below.
  Frames(25, 0.1);
  EXPECT_EQ(Shown(), "news") << "the next ones have to wait";
  EXPECT_FALSE(CanvasRaycaster::TopmostAt(place));
}

TEST_F(ToastsTest, SmallOnesTellWhatHasComeToo) {
  constexpr auto kType = NotificationTypes::TileBattleVictory;
  server.Push(
      Server::UpdateGameDefinitions{.notificationTypes = {{.type = kType, .smallToast = true}}});
  std::string flown;
  ResourceEmitter::onResourceEmission +=
      {kNoOwner, [&](Resources type) { flown += EnumName(type); }};
  // The first message differs from the title and gets its own line. The second repeats the title,
  // so that line is hidden. The resource shows its amount and flies off in both rounds.
  for (const char* message : {"He has sent you stone.", "Osric thanks you"}) {
    ToastSystem::QueueToast({.Type = kType,
                             .Title = "Osric thanks you",
                             .Message = message,
                             .Resources = {{Resources::Stone, 77}}});
    Frames(20, 0.1);
    EXPECT_EQ(Shown(), "Osric thanks you");
    EXPECT_EQ(Named("little/message").ActiveInHierarchy(), message != Shown()) << message;
    EXPECT_EQ(*Named("little/resource_chip").Find("value")->Get<Text>()->text, "77");
    Frames(60, 0.1);
  }
  EXPECT_EQ(flown, "StoneStone");
}

TEST_F(ToastsTest, WhatIsTakenDownComesBackBehindTheOthers) {
  Queue("one");
  Queue("two");
  Frames(15, 0.1);
  EXPECT_EQ(Shown(), "one");
  // Blocking hides the current toast at once and puts it back at the end of the queue. That is why
  // "two" comes first after the release and "one" only then.
  ToastSystem::BlockToastTriggering(true);
  EXPECT_EQ(Shown(), "");
  Frames(30, 0.1);
  EXPECT_EQ(Shown(), "");
  ToastSystem::BlockToastTriggering(false);
  Frames(15, 0.1);
  EXPECT_EQ(Shown(), "two");
  Frames(65, 0.1);
  EXPECT_EQ(Shown(), "one");
  Queue("for another player");
  // Clearing drops what waits, and nothing follows once the toast on screen is gone.
  ToastSystem::ClearToastQueue();
  Frames(30, 0.1);
  EXPECT_EQ(Shown(), "");

  Queue("three");
  Frames(40, 0.1);  // it has left again
  // A toast that has run its course isn't queued again by a block, in contrast to "one" above,
  // which was interrupted.
  ToastSystem::BlockToastTriggering(true);
  ToastSystem::BlockToastTriggering(false);
  Frames(15, 0.1);
  EXPECT_EQ(Shown(), "") << "it was seen";
}

// So the squads' dialog keeps back what tells how the replay ends, which may never come.
TEST_F(ToastsTest, WhoBlocksThemDoesSoUntilTheNextPageShows) {
  Queue("news");
  ToastSystem::BlockToastTriggering(true);
  Frames(30, 0.1);
  EXPECT_EQ(Shown(), "");
  // No call with false follows. The dialog's appearance alone lifts the block, and the waiting
  // toast is shown.
  GeneralInfoDialog::ShowAtOnce({});
  Frames(20, 0.1);
  EXPECT_EQ(Shown(), "news");
}

TEST_F(ToastsTest, TouchingNewsLeadsToWhatTheyAreAbout) {
  Screen::size = Vector2{1280, 720};
  Queue("no place");
  ToastSystem::QueueToast({.Title = "Look",
                           .LinkedBookmark = BookmarkData{.type = BookmarkTypes::MenuLink,
                                                          .data = R"({"pageName":"city_map"})"},
                           .StayOnscreen = true});
  Frames(20, 0.1);
  EXPECT_EQ(Shown(), "no place");
  // A toast without a link can be touched too; the next one follows as usual.
  Tap("slab");
  Frames(60, 0.1);
  EXPECT_EQ(Shown(), "Look");
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_vip_rules});
  // Nine seconds after the touch the toast is still up, because of StayOnscreen. It also stays
  // while a dialog is opened.
  Frames(30, 0.1);
  EXPECT_EQ(Shown(), "Look");
  TutorialFacts::BlocksInterface = {kNoOwner, [] { return true; }};
  Tap("slab");
  Frames(2);
  EXPECT_FALSE(DialogSystem::Empty()) << "the tutorial leads the player";
  // The hook is static, so it has to be taken away again, both for the next touch and for later
  // tests.
  TutorialFacts::BlocksInterface = {};
  Frames(5, 0.1);
  Tap("slab");
  // Frames run inside the condition because the page can only open while the game goes on.
  // Following the link also closes the dialog that was open.
  EXPECT_TRUE(TestServer::WaitUntil([this] {
    Frames(1);
    return MenuSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_menu_city_map;
  }));
  EXPECT_TRUE(DialogSystem::Empty());
}

}  // namespace
