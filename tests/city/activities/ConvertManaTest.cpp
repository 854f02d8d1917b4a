/*
 * Tests the page where resources are turned into mana, within a running session. A choice on a
 * resource's row sets the amount, the view derives the mana from it, and a tap sends the request.
 * Success leads to the city map, while a refusal leaves the page open. The tests also follow what
 * happens to a choice when the stock shrinks or the connection breaks.
 */
#include "city/activities/ConvertManaView.h"
#include "city/buildings/BuildingPageParameters.h"
#include "engine/widgets/Slider.h"
#include "enums/Entities.h"
#include "enums/Resources.h"
#include "model/entities/Entity.h"
#include "session/SessionTest.h"
#include "world/game/Stock.h"

namespace {

class ConvertManaTest : public SessionTest {
 protected:
  void Open() {
    Start();
    ASSERT_TRUE(EntersGame());
    MenuSystem::MoveToPage({Page::s_menu_mana_convert, BuildingParameters{Well()}});
    ASSERT_TRUE(Reaches(Page::s_menu_mana_convert));
    Frames(10, 0.05);
  }
  static Ref<Entity> Well() { return New<Entity>(Entities::Resource4Works, 1); }
  static int Owned(Resources type) { return PlayerState::me->GetResourceCurrentAmount(type); }
  ConvertManaView& View() { return The<ConvertManaView>("convert"); }
};

TEST_F(ConvertManaTest, TurnsWhatThePlayerGivesIntoMana) {
  Open();
  EXPECT_FALSE(UsableWidget("turn")) << "nothing chosen";
  Tap("from_wood/part");
  auto& wood = The<ResourceToConvert>("from_wood");
  // The argument is a share of what he owns. Anything above 1 is cut down to the whole stock.
  wood.Choose(2);
  EXPECT_EQ(wood.Chosen, wood.Owned);
  wood.Choose(0.3333f);
  // The share counts in thousandths, rounded down: 0.3333 becomes 333 of 1000, so from 1000 wood
  // he gives 333.
  const auto given = wood.Owned * 333 / 1000;
  EXPECT_EQ(wood.Chosen, given);
  EXPECT_EQ(View().MyEfficiencyPercent, 53) << "his hero has a still mind";
  const int output = View().ManaOutput;
  EXPECT_NEAR(output, given * 0.53, 1);

  const int mana = Owned(Resources::Mana);
  TapOnceThere("turn");
  ASSERT_TRUE(Reaches(Page::s_menu_city_map));
  // At least, not exactly, because the stock may have grown by other means in the meantime.
  EXPECT_GE(Owned(Resources::Mana), mana + output);
  MenuSystem::MoveToPage({Page::s_menu_mana_convert, BuildingParameters{Well()}});
  ASSERT_TRUE(Reaches(Page::s_menu_mana_convert));
  // The same row as before is read here, so the page is kept between visits and has to clear its
  // choices itself.
  EXPECT_EQ(wood.Chosen, 0);
  EXPECT_EQ(The<Slider>("from_wood/part").value, 0) << "where the player left it";
}

TEST_F(ConvertManaTest, NobodyGivesMoreThanHeHasByNow) {
  Open();
  auto& wood = The<ResourceToConvert>("from_wood");
  wood.Choose(1);
  // With 10 left the choice shrinks to 10. When the stock rises to 500 it stays there, since the
  // player has not chosen more.
  for (const int owned : {10, 500}) {
    world.game.Tell(
        Server::UpdatePlayerResources{.resources = {{.type = Resources::Wood, .amount = owned}}});
    EXPECT_TRUE(Until([&] { return wood.Owned == owned; }));
    EXPECT_EQ(wood.Chosen, 10);
  }
}

TEST_F(ConvertManaTest, ARefusalIsToldAndLeavesThePageAsItIs) {
  Open();
  The<ResourceToConvert>("from_iron").Choose(0.5f);
  world.game.Refuse<Server::ConvertToMana>();
  TapOnceThere("turn");
  ASSERT_TRUE(Shows(Page::s_dialog_general_info));
  DialogSystem::CloseCurrentPage();
  EXPECT_TRUE(Until([] { return bool(UsableWidget("turn")); }));
  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), Page::s_menu_mana_convert);
}

TEST_F(ConvertManaTest, AnAnswerThatIsLostIsMissedOnlyWhereNothingWasGiven) {
  Open();
  for (const bool isDone : {false, true}) {
    // Replaced in each round. The connection is cut before an answer in both, but only in the
    // second has the stock been paid, and by that the client can tell whether the request was
    // carried out.
    world.game.On<Server::ConvertToMana>([=, this](auto&, const auto& request) {
      if (isDone) world.Shared<Stock>().Pay(request.resources);
      world.game.Cut();
    });
    The<ResourceToConvert>("from_wood").Choose(0.5f);
    TapOnceThere("turn");
    if (isDone) {
      EXPECT_TRUE(Reaches(Page::s_menu_city_map));
      EXPECT_TRUE(DialogSystem::Empty());
    } else {
      ASSERT_TRUE(Shows(Page::s_dialog_general_info));
      DialogSystem::CloseCurrentPage();
    }
  }
}

}  // namespace
