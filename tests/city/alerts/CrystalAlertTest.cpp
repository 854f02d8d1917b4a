// What a tap on a residence does, by touches.
#include "city/alerts/CrystalAlert.h"
#include "city/ground/CityTest.h"
#include "enums/Resources.h"
#include "model/entities/CityFacts.h"
#include "ui/flights/ResourceAttractionManager.h"
#include "ui/pages/OverlaySystem.h"

namespace {

class CrystalAlertTest : public CityTest {
 protected:
  // The tests of this fixture all use this one slot, so the alert, the taps and the menu belong to
  // the same residence.
  static constexpr CityTiles kResidence = CityTiles::Plot14;

  static bool MenuIsOpen() {
    return OverlaySystem::IsOpen(GuiPageIdentifier::s_overlay_city_context_menu);
  }
  // Alert() may still be empty after the camera has arrived, so the handle is tested before
  // CanActivate is read. Without this wait a first tap could come before there is anything to
  // take, and the tests below count on that first tap taking it.
  void LookThere() {
    Tile(kResidence).SetCameraPosition(true, true);
    ComeToRest();
    ASSERT_TRUE(Until([] { return Alert() && Alert()->CanActivate; }));
  }
  static Handle<BuildingAlert> Alert() { return Tile(kResidence).Signs.Alert(); }
};

TEST_F(CrystalAlertTest, TakesCrystalsFirstAndOpensTheMenuThen) {
  LookThere();
  std::vector<Resources> flown;
  Vector2 start;
  // The icon's place is read inside the callback, at the moment of emission, because the icon
  // moves on afterwards. The handler calls front(), so it relies on an active emitter being there
  // when the event is raised.
  const auto flies = [&](Resources type) {
    flown.push_back(type);
    const auto icons = Scenes::FindAll<ResourceEmitter>(SceneObject::Inactive::Skipped);
    start = icons.front()->GetTransform().Position().XY();
  };
  ResourceEmitter::onResourceEmission += {kNoOwner, flies};

  TapSlot(kResidence);
  EXPECT_TRUE(Until([&] { return !flown.empty(); }));
  EXPECT_EQ(flown, std::vector{Resources::CrystalTickets});
  EXPECT_LT((start - On(Tile(kResidence).Object())).Length(), 200) << "from above the building";
  EXPECT_FALSE(MenuIsOpen());

  // The same touch now has the other effect, as the first one has used up what was waiting.
  TapSlot(kResidence);
  EXPECT_TRUE(Until([] { return MenuIsOpen(); }));
}

/// As quests do that want the building raised.
TEST_F(CrystalAlertTest, WhoIsLedThereSeesTheMenu) {
  LookThere();
  // This selects the slot without a touch, so the menu opens at once and the alert stays ready,
  // which the last check confirms.
  ASSERT_TRUE(CityFacts::SelectTile(kResidence, Entities::None));
  EXPECT_TRUE(Until([] { return MenuIsOpen(); }));
  EXPECT_TRUE(Alert()->CanActivate);
}

TEST_F(CrystalAlertTest, ClosesTheMenuWhenItIsReady) {
  LookThere();
  TapSlot(kResidence);
  TapSlot(kResidence);
  ASSERT_TRUE(Until([] { return MenuIsOpen(); }));
  // The first tap emptied the alert and the second opened the menu. After this jump in time the
  // alert is ready again, and both conditions must hold in the same moment.
  Skip(7200);
  EXPECT_TRUE(Until([] { return Alert()->CanActivate && !MenuIsOpen(); }));
}

}  // namespace
