// What pop-ups tell, and where their buttons lead.
#include "definitions/InterstitialDefinitions.h"
#include "engine/widgets/Toggle.h"
#include "enums/InterstitialTypes.h"
#include "enums/LabelTypes.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "events/interstitials/BroadcastInterstitialDialog.h"
#include "events/interstitials/SmallInterstitialDialog.h"
#include "model/MapPageTest.h"
#include "model/gifts/GiftState.h"
#include "model/interstitials/InterstitialsDialogParameters.h"
#include "model/player/Benefit.h"
#include "support/ContentFolder.h"
#include "views/interstitials/InterstitialButtons.h"

namespace {

using Page = GuiPageIdentifier;
using enum InterstitialTypes;

class InterstitialDialogsTest : public MapPageTest {
 protected:
  InterstitialDialogsTest() {
    for (const char* name : {"s_dialog_interstitials_small", "s_dialog_interstitials_broadcast"}) {
      const std::string file = "scenes/" + std::string(name) + ".json";
      // Links the program's own scenes into the test's folder, so the tests follow any change to
      // their layout. Creating a link fails with an exception if a file of that name is already
      // there.
      std::filesystem::create_symlink(ContentFolder() / file, folder / file);
    }
    WritePage("s_menu_main_map", "Menu");
    WritePage("s_menu_player_inventory", "Menu");
    WritePage("s_dialog_vip_rules", "Dialog");
  }
  // Draws a frame at each try, since dialogs open and close only as frames pass. Gives false if
  // the dialog hasn't come when the waiting time is over.
  bool Shows(Page dialog) {
    return TestServer::WaitUntil([this, dialog] {
      Frames(1, 0.05);
      return DialogSystem::CurrentlyOpenPage() == dialog;
    });
  }
  // The frames before the touch, half a second in all, let the dialog finish opening; those after
  // it let the button take effect.
  void Press(const std::string& button) {
    Frames(10, 0.05);
    Tap("buttons/" + button);
    Frames(5, 0.05);
  }
  // A failed assertion leaves only this helper, not the test that called it, so the test goes on
  // after the failure.
  void Announce(const Server::BroadcastDefinition& record) {
    DialogSystem::ShowPage(
        {Page::s_dialog_interstitials_broadcast,
         BroadcastInterstitialsDialogParameters{New<BroadcastDefinition>(record)}});
    ASSERT_TRUE(Shows(Page::s_dialog_interstitials_broadcast));
  }
  // Asks for the whole chain of parents, so a widget inside a hidden part counts as not there.
  bool IsThere(const std::string& widget) { return Named(widget).ActiveInHierarchy(); }
};

TEST_F(InterstitialDialogsTest, NewsOfAPlaceLeadThere) {
  struct Case {
    InterstitialTypes type;
    bool vip, place;
  };
  // In the third case the button to the place takes the position of the one that just closes the
  // dialog; the button for VIP stands beside the latter.
  for (const auto& [type, vip, place] :
       {Case{NewbieMilestone, false, false}, Case{VIPDailyStreak, true, false},
        Case{DebrisSpawn, false, true}}) {
    SmallInterstitialsDialogParameters news;
    news.type = type;
    news.message = "Look!";
    // All three cases carry the place, so it is the type that decides whether a button leads
    // there.
    news.location = {12, 34};
    DialogSystem::ShowPage({Page::s_dialog_interstitials_small, news});
    ASSERT_TRUE(Shows(Page::s_dialog_interstitials_small));
    EXPECT_EQ(IsThere("buttons/vip"), vip) << EnumName(type);
    EXPECT_EQ(IsThere("buttons/place"), place) << EnumName(type);
    EXPECT_EQ(IsThere("buttons/ok"), !place) << EnumName(type);
    Press(place ? "place" : "ok");
    EXPECT_TRUE(DialogSystem::Empty());
  }
  // Only the last case pressed the button to the place, and the map must now look at the location
  // sent with the news.
  EXPECT_EQ(ShownOnMap().DesiredFocusPoint, (Vector2{12, 34}));
}

TEST_F(InterstitialDialogsTest, AnAnnouncementLeadsToItsPage) {
  // One resource gives one benefit. With neither a menu nor a dialog to open there is no button
  // for it.
  Announce({.resourceType = {Resources::Wood}, .amount = {10}});
  EXPECT_FALSE(IsThere("buttons/open"));
  EXPECT_FALSE(IsThere("pictures"));
  EXPECT_EQ(The<BroadcastInterstitialDialog>("announcement").Benefits->size(), 1u);
  Press("ok");

  Announce({.label = {{LabelTypes::RequestText, Strings::BUTTON_OK}},
            .dialogToOpen = Page::s_dialog_vip_rules,
            .disableDontShowAgain = true});
  EXPECT_FALSE(IsThere("never"));
  // The dialog is used again, so the benefit of the wood before must be gone.
  EXPECT_TRUE(The<BroadcastInterstitialDialog>("announcement").Benefits->empty());
  Press("read");
  Press("open");
  EXPECT_TRUE(Shows(Page::s_dialog_vip_rules));
  DialogSystem::CloseCurrentPage();

  // The parameter decides whether the page opens at the gifts: 1 means yes and 0 no. Trying 0
  // second shows that the 1 isn't kept.
  for (const int parameter : {1, 0}) {
    Announce({.menuToOpen = Page::s_menu_player_inventory, .openParameter = parameter});
    Press("open");
    const auto* inbox = Shown<GiftInboxPageParameters>(Page::s_menu_player_inventory);
    // The pointer is null unless the page was opened with parameters of this type, so it is
    // checked before it is read.
    ASSERT_TRUE(inbox);
    EXPECT_EQ(inbox->OpenGiftbox, parameter != 0);
  }
}

TEST_F(InterstitialDialogsTest, EachAnnouncementAsksAnewWhetherItMayComeBack) {
  std::vector<bool> mayComeBack;
  InterstitialResurface::_onToggleResurface +=
      {kNoOwner, [&](bool may) { mayComeBack.push_back(may); }};
  // The toggle is switched on in the first round and must be off again at the start of the second.
  for (int i = 0; i < 2; ++i) {
    Announce({});
    Frames(10, 0.05);
    EXPECT_FALSE(*The<Toggle>("never").on);
    Tap("never");
    Press("ok");
  }
  // Each round reports once, and a toggle that is on means that the announcement may not come
  // back.
  EXPECT_EQ(mayComeBack, std::vector({false, false}));
}

TEST_F(InterstitialDialogsTest, ALongAnnouncementScrolls) {
  // Opens an announcement with the given number of benefits, measures its frame once the layout
  // has settled, and closes it so that the next one can open.
  const auto height = [this](std::size_t promises) {
    Announce({.resourceType = std::vector(promises, Resources::Wood)});
    Frames(10, 0.05);
    const float height = Named("frame").GetTransform().AsRect()->Size().y;
    Press("ok");
    return height;
  };
  const float one = height(1);
  EXPECT_GT(height(2), one);
  // Up to a limit the frame grows with its content; thirty benefits have to scroll inside it.
  EXPECT_LT(height(30), 720) << "higher than the screen";
  // Measured again after the long one, to show that the frame shrinks back.
  EXPECT_EQ(height(1), one);
}

}  // namespace
