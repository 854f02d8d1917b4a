// What the player does to the heroes of those whom he subjugated, by touches.
#include "enums/GlobalSettings.h"
#include "heroes/captives/MagicPrisonDialog.h"
#include "model/PagesTest.h"
#include "model/heroes/HeroInfo.h"
#include "protocol/Heroes.h"
#include "protocol/Player.h"
#include "saving/PropertyStore.h"

namespace {

using enum GuiPageIdentifier;
using testing::ElementsAre;

class CaptivesTest : public PagesTest {
 protected:
  CaptivesTest() { OpenPage(s_menu_dungeon); }
  const std::vector<std::string>& Listed() { return The<MagicPrisonDialog>("prison").PlayerIds; }
  bool Holds(const std::vector<std::string>& captives) {
    // The whole list must match, order included. It is looked at until it does, since the answer
    // of the game comes some time after the touch.
    return Until([&] { return Me().HeroInfo->Captives == captives; });
  }
};

TEST_F(CaptivesTest, AHeroIsCapturedShamedAndReleased) {
  // Ingrith is there already: she goes, so that there is one captive only.
  Press("held_here");
  EXPECT_THAT(Listed(), ElementsAre("8"));
  Press("release");
  Press("ok");
  ASSERT_TRUE(Holds({}));
  EXPECT_TRUE(Listed().empty());

  Press("to_capture");
  // The released "8" can be captured again, so it stands beside "7" here.
  EXPECT_THAT(Listed(), ElementsAre("7", "8"));
  Press("capture");
  ASSERT_TRUE(Holds({"7"}));
  EXPECT_THAT(Listed(), ElementsAre("8"));

  Press("held_here");
  // Waiting for one button first shows that the row is there, so that the missing "shame" means
  // too early and not still loading.
  ASSERT_TRUE(Until([] { return bool(Usable("release")); }));
  EXPECT_FALSE(Usable("shame")) << "not yet";
  Skip(GameDefinitions::GlobalSettingAsInt(GlobalSettings::SacrificeCaptureDurationSeconds));
  Press("shame");
  ASSERT_TRUE(Shows(s_dialog_shame_hero));
  Enter("shame_hero/field", "Sir Turnip");
  Press("shame_hero/ok");
  EXPECT_TRUE(Until([] { return PlayerState::GetPlayer("7", false)->Name() == "Sir Turnip"; }));
  EXPECT_TRUE(Shows(None));

  Press("release");
  Press("ok");
  EXPECT_TRUE(Holds({}));
}

TEST_F(CaptivesTest, TheListThatThePlayerChoseComesBackWithTheNextStart) {
  Press("everybody");
  PropertyStore::Save();
  // The pages go between saving and loading, so the page that opens next has to get the choice
  // from the store.
  GuiPageLoader::UnloadAllPages();
  PropertyStore::Load();
  OpenPage(s_menu_dungeon);
  EXPECT_THAT(Listed(), ElementsAre("7", "8"));
}

TEST_F(CaptivesTest, ARefusedCaptureCanBeTriedAgain) {
  world.game.Refuse<Server::RequestCaptureHero>();
  // The refusal is held back so that the push below arrives while the capture still waits for its
  // answer.
  world.game.Hold<Server::RequestCaptureHero>();
  Press("to_capture");
  Press("capture");
  server.Push(Server::UpdatePlayerData{});  // of others
  world.game.Release();
  ASSERT_TRUE(Shows(s_dialog_general_info));
  Press("message/ok");
  // The refusal still stands, so a second message proves that the button sent a second request.
  Press("capture");
  EXPECT_TRUE(Shows(s_dialog_general_info)) << "its row waits for nothing";
}

}  // namespace
