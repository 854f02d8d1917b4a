#include "enums/HeroStates.h"
#include "enums/Resources.h"
#include "model/PagesTest.h"
#include "model/heroes/HeroInfo.h"
#include "protocol/Player.h"

namespace {

class HeroPageTest : public PagesTest {};

TEST_F(HeroPageTest, AFallenHeroIsBroughtBackForGoldThatThePlayerHas) {
  OpenPage(GuiPageIdentifier::s_menu_hero);
  EXPECT_FALSE(Usable("resurrect"));
  const auto fall = [this] {
    PushMe([](Server::Player& me) { me.heroInfo->heroState = HeroStates::Sacrificed; });
  };
  fall();
  const int gold = PlayerState::StockOf(Resources::Gold);
  Press("resurrect");
  EXPECT_TRUE(Until([] { return Me().HeroInfo->HeroState == HeroStates::Free; }));
  EXPECT_TRUE(Until([&] { return PlayerState::StockOf(Resources::Gold) == gold - 150; }));

  Me().ProcessTransaction({{Resources::Gold, gold - 150}});
  PlayerState::_onUpdatePlayerResources();
  fall();
  Frames(20, 0.05);
  EXPECT_FALSE(Usable("resurrect"));
}

}  // namespace
