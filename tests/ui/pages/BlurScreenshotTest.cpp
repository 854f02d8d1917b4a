// What the player sees behind a dialog.
#include "PagesTest.h"
#include "engine/assets/Texture.h"
#include "engine/content/Assets.h"
#include "engine/drawing/Painter.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/RawImage.h"
#include "engine/world/Camera.h"

namespace {

// Paints pages of one plain colour each into a picture in memory, so that a single pixel tells
// which page was caught behind a dialog.
class BlurScreenshotTest : public PagesTest {
 protected:
  BlurScreenshotTest() {
    Screen::SetPainter(&painter);
    WritePages({"s_menu_city_map", "s_dialog_quests", "s_dialog_vip_rules"});
    Open(s_menu_city_map, {1, 0, 0, 1});
  }
  // The painter is a member and goes away after this body, so the screen has to let go of it
  // first.
  ~BlurScreenshotTest() override { Screen::SetPainter(nullptr); }

  /// With a page of that colour.
  void Open(GuiPageIdentifier identifier, Colour colour) {
    // The prefix of the name decides which system opens the page. Overlays are not handled here.
    const std::string page = EnumName(identifier);
    if (page.starts_with("s_menu")) {
      MenuSystem::MoveToPage({identifier});
    } else {
      DialogSystem::ShowPage({identifier});
    }
    HeardOnceLoaded();
    // Takes the page's last root, whose content is filled with a plain white sprite so that the
    // colour comes out unmixed.
    Image& ground = *Scenes::Find(page)->Roots().back()->Find("content")->Get<Image>();
    ground.sprite = Assets::Find<Sprite>("white");
    ground.colour = colour;
    Frames(2);
  }
  /// The colour of the picture that stands behind the dialog; nothing where there is none.
  std::optional<Colour8> Behind() {
    const Handle<Texture> texture = *The<RawImage>("picture").texture;
    // A blur that is switched off counts as no picture, even if its texture is still there.
    if (!The<Canvas>("blur").Enabled() || !texture) return {};
    return texture->picture.At(texture->picture.Width() / 2, texture->picture.Height() / 2);
  }

  // Must stay before the painter, which is built from it.
  Picture canvas{1000, 500};
  Painter painter{canvas};
};

TEST_F(BlurScreenshotTest, EachDialogStandsBeforeAPictureOfWhatItCovers) {
  const Colour8 red{255, 0, 0}, green{0, 255, 0};
  EXPECT_EQ(Behind(), std::nullopt);
  Open(s_dialog_quests, {0, 1, 0, 1});
  EXPECT_EQ(Behind(), red);
  // The second dialog covers the first, so its picture is green like that dialog and not red like
  // the page.
  Open(s_dialog_vip_rules, {0, 0, 1, 1});
  EXPECT_EQ(Behind(), green);
  DialogSystem::CloseCurrentPage();
  Frames(3);
  EXPECT_EQ(Behind(), red) << "not that of the dialog which has just closed";
  DialogSystem::CloseCurrentPage();
  Frames(3);
  EXPECT_EQ(Behind(), std::nullopt);
  EXPECT_EQ(canvas.At(500, 250), red) << "the page is drawn again";
}

TEST_F(BlurScreenshotTest, ADialogThatMadeRoomForAnotherLeavesNoPicture) {
  WritePages({"s_dialog_speedup"});
  Open(s_dialog_quests, {0, 1, 0, 1});
  Open(s_dialog_vip_rules, {0, 0, 1, 1});
  DialogSystem::ShowPage(
      {s_dialog_speedup},
      {.whenLoaded = {kNoOwner, [](GuiPage&) { DialogSystem::CullPage(s_dialog_vip_rules); }}});
  HeardOnceLoaded();
  EXPECT_EQ(Behind(), (Colour8{0, 0, 255}));
  DialogSystem::CloseCurrentPage();
  Frames(3);
  EXPECT_EQ(Behind(), (Colour8{255, 0, 0})) << "the page, behind the first dialog";
}

TEST_F(BlurScreenshotTest, AnAnswerIsAskedAboutBeforeThePageAlone) {
  WritePage("s_dialog_quests", R"(, "fadesFor": 0.12)");
  Open(s_dialog_quests, {0, 1, 0, 1});
  DialogSystem::CloseCurrentPage();
  // Asked for while the green dialog is still fading, as no frame has passed since it was closed.
  DialogSystem::ShowPage({s_dialog_vip_rules});
  HeardOnceLoaded();
  EXPECT_EQ(Behind(), (Colour8{255, 0, 0})) << "not the dialog that fades away";
}

TEST_F(BlurScreenshotTest, APageThatHasJustOpenedIsSeenBehindTheDialogThatFollowsIt) {
  WritePages({"s_menu_vip"});
  Open(s_menu_vip, {0, 0, 0, 1});
  MenuSystem::MoveToPreviousPage();
  Image& ground = *Scenes::Find("s_menu_city_map")->Roots().back()->Find("content")->Get<Image>();
  ground.colour = Colour{0, 0, 0, 1};
  // The page is still coming in and is black. It turns green two short frames later, and since
  // green is expected, a picture from the moment of asking would not do.
  DialogSystem::ShowPage({s_dialog_quests});
  Frames(2, 0.05);
  ground.colour = Colour{0, 1, 0, 1};  // it has come in
  Frames(10, 0.05);
  EXPECT_EQ(Behind(), (Colour8{0, 255, 0}));

  DialogSystem::CloseCurrentPage();
  Frames(3);
  // Here the request comes from within the page's own opening, and the picture must show that
  // page, which is black, and not the green one before it.
  GuiPageLoader::GetLoadedPage(s_menu_vip)->onShow +=
      {kNoOwner, [] { DialogSystem::ShowPage({s_dialog_quests}); }};
  MenuSystem::MoveToPage({s_menu_vip});
  Frames(10, 0.05);
  EXPECT_EQ(Behind(), (Colour8{0, 0, 0})) << "the page itself has asked for the dialog";
}

TEST_F(BlurScreenshotTest, TheSecondOfTwoLikeDialogsStandsBeforeThePageToo) {
  const Colour8 red{255, 0, 0};
  Open(s_dialog_quests, {0, 1, 0, 1});
  // Waits behind a dialog of the same kind and opens when that one closes. What it covers is the
  // red page, so the green picture of its predecessor may not be caught.
  DialogSystem::EnqueuePage({s_dialog_quests, Subject{"second"}});
  DialogSystem::CloseCurrentPage();
  Frames(5);
  EXPECT_EQ(Heard(), "-quests +quests(second)");
  EXPECT_EQ(Behind(), red) << "not a picture of the first";
}

TEST_F(BlurScreenshotTest, TheWorldIsSeenAgainThoughItsPageWasLeftMeanwhile) {
  WritePages({"s_menu_vip"});
  SceneObject& eye = SceneObject::New("eye");
  eye.tag = "City Camera";
  const Camera& camera = eye.Add<Camera>();
  Open(s_dialog_quests, {0, 1, 0, 1});
  EXPECT_FALSE(camera.Enabled());
  // The camera was switched off while the dialog covered the world. Its object is inactive when
  // the dialog closes, and the camera must be switched on again all the same.
  eye.SetActive(false);
  DialogSystem::CloseCurrentPage();
  HeardOnceLoaded();
  eye.SetActive(true);
  EXPECT_TRUE(camera.Enabled());
}

TEST_F(BlurScreenshotTest, StaysWhileAnotherPageOpensBehindTheDialog) {
  WritePages({"s_menu_vip"});
  Open(s_dialog_quests, {0, 1, 0, 1});
  Open(s_menu_vip, {0, 0, 1, 1});
  EXPECT_TRUE(Behind());
  // A page that opens under the dialog is kept invisible, as the picture already stands for what
  // lies there. The overlay, sorted above the dialog, has to be visible.
  EXPECT_EQ(Named("s_menu_vip").Get<CanvasGroup>()->opacity, 0) << "it rests like the one before";
  WritePage("s_overlay_card_draw_animation", R"(, "sortOrderOffset": 100)");
  OverlaySystem::ShowPage({s_overlay_card_draw_animation});
  HeardOnceLoaded();
  EXPECT_EQ(Named("s_overlay_card_draw_animation").Get<CanvasGroup>()->opacity, 1)
      << "it lies over the dialog";
  OverlaySystem::HidePage(s_overlay_card_draw_animation);
  DialogSystem::CloseCurrentPage();
  Frames(3);
  EXPECT_EQ(Behind(), std::nullopt);
  // With the dialog gone the blue page is drawn itself, though it was opened while covered.
  EXPECT_EQ(canvas.At(500, 250), (Colour8{0, 0, 255}));
}

}  // namespace
