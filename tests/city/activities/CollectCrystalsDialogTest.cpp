/*
 * Tests that the dialog for a residence asks for its crystals once and closes at the right moment.
 * A tap sends the request, and the tests shape the answer by holding it back or leaving it without
 * effect. The dialog closes for the residence that it shows, not for an answer about another one.
 */
#include "city/activities/CollectCrystalsDialog.h"

#include "city/alerts/BuildingAlert.h"
#include "city/buildings/BuildingPageParameters.h"
#include "city/ground/CityTest.h"
#include "model/GivenOnceTest.h"
#include "protocol/Bases.h"
#include "ui/pages/DialogSystem.h"

namespace {

class CollectCrystalsDialogTest : public CityTest {
 protected:
  static Ref<Entity> Residence(const char* id) { return EntityState::Instance->EntitiesById[id]; }
  static bool IsOpen() {
    return DialogSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_dialog_collect_crystals;
  }
  void Open(const char* id) {
    DialogSystem::ShowPage(
        {GuiPageIdentifier::s_dialog_collect_crystals, BuildingParameters{Residence(id)}});
    ASSERT_TRUE(Until(&IsOpen));
    Frames(10, 0.05);  // it grows into its place
  }
};

TEST_F(CollectCrystalsDialogTest, ClosesOnceTheyAreCollected) {
  Open("c2");
  Tap("crystals/collect");
  EXPECT_TRUE(Until([] { return !IsOpen(); }));
}

TEST_F(CollectCrystalsDialogTest, AsksOnceThoughTheResidenceComesLater) {
  // The handler changes nothing, so the residence still looks full after the tap. The dialog must
  // close all the same and not ask again.
  world.game.On<Server::CollectCrystals>([](auto&, const auto&) {});  // takes its time
  Open("c2");
  const Handle<CityTile> slot = CityMapView::TileAt(Residence("c2")->Location);
  // Waits until the sign over the building could collect too, so that there are two ways by which
  // a second request might go out.
  ASSERT_TRUE(Until([&] { return slot->Signs.Alert() && slot->Signs.Alert()->CanActivate; }));
  Tap("crystals/collect");
  EXPECT_TRUE(Until([] { return !IsOpen(); }));
  Frames(20, 0.05);
  EXPECT_TRUE(world.game.Take<Server::CollectCrystals>());
  // The first Take has removed the one request, so this finds something only if there was another.
  EXPECT_FALSE(world.game.Take<Server::CollectCrystals>());
}

TEST_F(CollectCrystalsDialogTest, StaysOpenForAnotherResidence) {
  const DateTime before = Residence("c2")->LastClearTime;
  // The answer for "c2" is kept back until the dialog stands open for "c3".
  world.game.Hold<Server::CollectCrystals>();
  Open("c2");
  Tap("crystals/collect");
  DialogSystem::CloseAllPages();
  Open("c3");
  world.game.Release();
  // Only when "c2" has been emptied has the late answer arrived. Before that, an open dialog would
  // prove nothing.
  ASSERT_TRUE(Until([=] { return Residence("c2")->LastClearTime > before; }));
  Frames(5);
  EXPECT_TRUE(IsOpen());
}

TEST_F(GivenOnceTest, CrystalsAreCollectedOnce) {
  GiveTwice<Server::CollectCrystals>([this] {
    Open({GuiPageIdentifier::s_dialog_collect_crystals,
          BuildingParameters{EntityState::Instance->EntitiesById["c2"]}});
    PressIfLet("crystals/collect");
  });
}

}  // namespace
