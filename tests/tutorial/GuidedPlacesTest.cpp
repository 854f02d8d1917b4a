// Steps and parts of scenes that lead the player over the map and through his city.
#include "TutorialTest.h"
#include "city/ground/CityCamera.h"
#include "city/ground/CityMapView.h"
#include "enums/CityTiles.h"
#include "enums/Entities.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/TileStates.h"
#include "map/camera/MapCamera.h"
#include "map/land/MapView.h"
#include "map/land/TileSelection.h"
#include "model/map/MapData.h"
#include "protocol/Cards.h"
#include "store/CardDrawRevealOverlay.h"
#include "support/ContentFolder.h"
#include "tutorial/guide/GuideObjects.h"
#include "tutorial/map/MapTargets.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContentHider.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"
#include "ui/pages/UIElementIdentifier.h"
#include "views/context/ContextUIManager.h"
#include "views/tiles/PooledTile.h"

namespace {

using enum GuiPageIdentifier;
using Command = Server::FTUECommandDefinition;

class GuidedPlacesTest : public TutorialTest {
 protected:
  // Touches are worked out from positions on the screen, so the size is fixed and does not depend
  // on an earlier test.
  GuidedPlacesTest() { Screen::size = Vector2{1280, 720}; }

  void Play(const std::vector<Command>& commands) {
    Define({.type = FTUETypes::Intro, .enforced = true}, {{kFirst, commands}, {kLast, {}}});
    PutInto(kFirst);
  }
  static bool IsLit() {
    const auto lit = FTUEManager::Instance->GetUIBlocker().Get<GuideObjects>()->touchable->lit;
    // The whole chain of parents has to be active, as a lit mark under a hidden cover cannot be
    // touched.
    return lit->Object().ActiveInHierarchy();
  }
  /// Taps what is lit.
  void Touch() {
    ASSERT_TRUE(Until(IsLit));
    Frames(40, 0.05);  // cameras come to rest
    // The object is looked up again after the frames above, so the tap goes to what is lit by
    // then.
    Tap(FTUEManager::Instance->GetUIBlocker().Get<GuideObjects>()->touchable->lit->Object());
  }
  // A zero vector stands for no selection, so these tests cannot tell a selected tile at 0,0 from
  // none.
  static IntVector2 Selected() {
    const Ref<Tile>& tile = MapView::Instance->selection->Selected();
    return tile ? IntVector2{tile->X, tile->Y} : IntVector2();
  }
  void OpenMap() {
    MenuSystem::MoveToPage({s_menu_main_map});
    // An open page is not enough. The steps need something to attack, which is known once the
    // tiles of the map have come.
    ASSERT_TRUE(Until([] { return MapTargets::Attackable().has_value(); }));
  }
};

// The place of the target in the world that the fixture provides. The expected cells below are
// counted from here.
constexpr IntVector2 kTarget{42, 26};

TEST_F(GuidedPlacesTest, TheMapGoesToATileThatThePlayerTouches) {
  // "2,-1" moves the camera away from the target: 42,26 becomes 44,25. The tile to be touched is
  // still the target itself.
  Play({{.type = Types::OpenScene, .sceneName = "s_menu_main_map"},
        {.type = Types::DisableMapCamera},
        {.type = Types::ActivateMapTile, .sceneElementName = "2,-1"},
        {.type = Types::WaitForPhaseComplete}});
  ASSERT_TRUE(Until(IsLit));
  EXPECT_EQ(MapView::Instance->mapCamera->Cell(), (IntVector2{44, 25}));
  // Lighting a tile does not select it. That takes the player's touch.
  EXPECT_EQ(Selected(), IntVector2());
  Touch();
  EXPECT_TRUE(Until([] { return Selected() == kTarget; }));
  PutInto(kLast);
  // The selection belonged to the phase and ends with it.
  EXPECT_EQ(Selected(), IntVector2());
}

TEST_F(GuidedPlacesTest, TilesOfTheMapAreChosenForThePlayer) {
  OpenMap();
  // The press is simulated, so nobody has to touch the screen, and the step after it takes the
  // selection back.
  Play({{.type = Types::SimulateMapTilePress, .durationSeconds = 5, .mapTargetIndex = -1},
        {.type = Types::DeactivateMapTile},
        {.type = Types::SelectMapTile, .entityType = Entities::City, .mapTargetIndex = 1},
        {.type = Types::WaitForPhaseComplete}});
  EXPECT_TRUE(Until([] { return Selected() == kTarget; }));
  EXPECT_TRUE(Until([] { return Selected() == IntVector2(); }));
}

TEST_F(GuidedPlacesTest, WhatIsMissingLocksNobodyOut) {
  // Every command is paired with a part of the line that it has to log. No map or city is opened
  // first, so each lacks what it needs.
  const std::pair<Command, std::string> cases[] = {
      {{.type = Types::SimulateMapTilePress}, "MapView not initialised."},
      {{.type = Types::DeactivateMapTile}, "Map not activated"},
      {{.type = Types::ActivateMapTile, .mapTargetIndex = -1}, "Invalid map target: -1/1."},
      {{.type = Types::PressCityTile, .cityTileType = CityTiles::Castle}, "City tile is not valid"},
      {{.type = Types::ActivateCityBuilding, .entityType = Entities::Castle},
       "City tile is not valid"}};
  for (const auto& [command, error] : cases) {
    Play({command});
    EXPECT_TRUE(Until([&] {
      // The log may hold other lines too, so the text is looked for in all of them.
      return std::ranges::any_of(
          logged, [&](const std::string& line) { return line.find(error) != std::string::npos; });
    })) << error;
    PutInto(kLast);
    // The last two cases expect the same text. Without this, the line left by the first would
    // satisfy the second.
    logged.clear();
  }
}

TEST_F(GuidedPlacesTest, BuildingsAreTouched) {
  // Compares the selected object with that of the tile at the given place, so another selected
  // building does not pass.
  const auto isSelected = [](CityTiles location) {
    const Handle<SceneObject>& selected = ContextUIManager::Instance->Selected();
    return selected && selected == &CityMapView::Instance->FindTile(location)->Object();
  };
  const auto isNoneSelected = [] { return !ContextUIManager::Instance->Selected(); };
  // Two commands wait for a touch, the false press on the gate and the true one on the castle. The
  // castle is then deselected and selected again without the player.
  Play(
      {{.type = Types::OpenScene, .sceneName = "s_menu_city_map"},
       {.type = Types::PressCityTileFake, .cityTileType = CityTiles::Gate},
       {.type = Types::PressCityTile, .cityTileType = CityTiles::Castle, .durationSeconds = 5},
       {.type = Types::DeactivateCityTile, .cityTileType = CityTiles::Castle, .durationSeconds = 5},
       {.type = Types::ActivateCityBuilding, .entityType = Entities::Castle},
       {.type = Types::WaitForPhaseComplete}});
  Touch();
  EXPECT_TRUE(Until([] { return !IsLit(); }));
  // The false press leads the player's finger to the gate but opens nothing there.
  EXPECT_TRUE(isNoneSelected());
  Touch();
  EXPECT_TRUE(Until([&] { return isSelected(CityTiles::Castle); }));
  EXPECT_TRUE(Until(isNoneSelected));
  // This second selection comes from ActivateCityBuilding, which finds the place by the kind of
  // building and needs no touch.
  EXPECT_TRUE(Until([&] { return isSelected(CityTiles::Castle); }));
  PutInto(kLast);
  EXPECT_TRUE(Until(isNoneSelected));
}

TEST_F(GuidedPlacesTest, AnEmptyPlotIsTouchedByItsName) {
  // The marker of a plot is addressed like a button, with the name of the plot inside the
  // identifier. Touching it selects the tile of that plot.
  Play({{.type = Types::OpenScene, .sceneName = "s_menu_city_map"},
        {.type = Types::PressUIButton, .sceneElementName = "plot-marker-Plot52-button"},
        {.type = Types::WaitForPhaseComplete}});
  Touch();
  EXPECT_TRUE(Until([] {
    return ContextUIManager::Instance->Selected() ==
           &CityMapView::TileAt(CityTiles::Plot52)->Object();
  }));
}

/// What a step has hidden of the page that the player is on.
TEST_F(GuidedPlacesTest, PagesAreWholeAgainAfterTheTutorial) {
  OpenMap();
  const auto hasBar = [] { return OverlaySystem::IsOpen(s_overlay_main_menu_bar); };
  // The bar has to be open before it is hidden, or its return at the end would prove nothing.
  ASSERT_TRUE(Until(hasBar));
  SceneObject& page = GuiPageLoader::GetLoadedPage(s_menu_main_map)->Object();
  SceneObject& sign = SceneObject::New("sign", &page.GetTransform());
  // The sign is the one element that this page can hide. It gets no identifier, so the name
  // "nothing" in the command below does not match it.
  page.Add<GuiPageContentHider>().uiElements = {&sign.Add<UIElementIdentifier>()};
  Play({{.type = Types::HideOverlay, .sceneName = "s_overlay_main_menu_bar"},
        {.type = Types::OpenScene, .sceneName = "s_menu_main_map", .sceneElementName = "nothing"},
        {.type = Types::WaitForPhaseComplete}});
  EXPECT_TRUE(Until([&] { return !hasBar() && !sign.ActiveSelf(); }));
  // Ending the tutorial has to undo both the closed bar and the hidden sign, although the player
  // has stayed on the page.
  PutInto(FTUEPhaseTypes::None);
  EXPECT_TRUE(Until(hasBar));
  EXPECT_TRUE(sign.ActiveSelf());
}

/// Parts of scenes that take part in phases, beside the map.
class GuidedSceneTest : public GuidedPlacesTest {
 protected:
  // Writes a scene with a single object called "lesson" and loads it. The argument is JSON text
  // that starts with the components. As it is pasted in unchecked, it may also go on with further
  // fields of the object, such as children, and must leave the last brackets to this method.
  void Begin(const std::string& components) {
    WriteContent("scenes/lesson.json",
                 R"({"objects": [{"name": "lesson", "components": )" + components + "}]}");
    EXPECT_EQ(Load("lesson"), "");
    // The content folder was turned to the written scene, and is turned back so that later loading
    // finds the game's own content.
    Folders::content = ContentFolder();
  }
};

TEST_F(GuidedSceneTest, OnlyTheTargetCanBeChosenUntilTheTutorialEnds) {
  OpenMap();
  Frames(2);
  // Kept from before the override, to compare with the zoom after the tutorial.
  const float zoom = MapView::Instance->mapCamera->ZoomAmount;
  Play({});
  // Both ends of the zoom curve are 0.5, so the result does not depend on where along the curve it
  // is read. The collider and the override sit on the same object, which is why the override names
  // "lesson".
  Begin(R"({"BoxCollider": {"size": [2, 1, 2]},
      "FTUEMapOverride": {"boxCollider": "lesson", "constrainMovement": true,
                          "zoomOverride": [[-1, 0.5], [1, 0.5]], "incrementPhaseStep": true},
      "FTUEShowCurrentAttackableTile": {"tileIdentifierPrefab": {"template": "tutorial_target"}},
      "FTUEShowAllAttackableTiles": {"tileIndicator": {"template": "tutorial_target"}}})");
  // The step rises without a touch, through incrementPhaseStep.
  EXPECT_TRUE(Until([] { return FTUEManager::ActivePhaseStep == 1; }));
  EXPECT_TRUE(Until([] { return MapView::Instance->mapCamera->Cell() == kTarget; }));
  const auto marks = [] {
    int count = 0;
    // Returning false keeps the visit going, so that all the marks are counted and not just the
    // first.
    Scenes::VisitAll(SceneObject::Inactive::Skipped, [&](SceneObject& object) {
      count += object.name == "tutorial_target";
      return false;
    });
    return count;
  };
  // One mark comes from the component for the current target and one from that for all targets.
  EXPECT_TRUE(Until([&] { return marks() == 2; }));
  EXPECT_EQ(MapView::Instance->mapCamera->ZoomAmount, 0.5f);
  const auto canChooseAnother = [this] {
    const IntVector2 other = kTarget + IntVector2{1, 0};
    const MapCamera& camera = *MapView::Instance->mapCamera;
    // Touches the cell beside the target, 43,26. Its place in the world is turned into a point on
    // the screen, so the touch fits whatever the camera shows.
    finger.Down(camera.Camera->WorldToScreen(Grid::GridReferenceToPosition(other.x, other.y)).XY());
    Frames(2);
    finger.Up();
    Frames(3);
    return Selected() == other;
  };
  EXPECT_FALSE(canChooseAnother());
  Named("lesson").SetActive(false);
  Frames(2);
  // One mark leaves with the object of the scene, and the other stays until the tutorial ends.
  EXPECT_EQ(marks(), 1);
  PutInto(FTUEPhaseTypes::None);
  Frames(2);
  EXPECT_EQ(marks(), 0);
  EXPECT_EQ(MapView::Instance->mapCamera->ZoomAmount, zoom);
  Frames(4, 0.1);  // or it would count as a quick second tap
  EXPECT_TRUE(canChooseAnother());
}

TEST_F(GuidedSceneTest, CamerasFlyToWhatItIsAbout) {
  // Shared by both flights. The zoom is 8 at either end and so stays constant, and the last two
  // braces close the component and the list of components.
  const std::string curves =
      R"("movementCurve": [[0, 0], [1, 1]], "zoomCurve": [[0, 8], [1, 8]]}})";
  OpenMap();
  Play({});
  // Far from what the map shows now.
  Begin(R"({"FTUECameraLerp": {"pointOfInterest": "DefenderCity", "targetOffset": [30, 2], )" +
        curves);
  const MapCamera& camera = *MapView::Instance->mapCamera;
  // The offset is added to the city of the defender, which stands at the target: 42,26 plus 30,2
  // gives 72,28.
  EXPECT_TRUE(Until([&] { return camera.Cell() == kTarget + IntVector2{30, 2}; }));
  // The map's own camera control is off during the flight, so that the two do not pull against
  // each other. The end of the tutorial has to switch it on again.
  EXPECT_FALSE(camera.Enabled());
  PutInto(FTUEPhaseTypes::None);
  EXPECT_TRUE(camera.Enabled());

  MenuSystem::MoveToPage({s_menu_city_map});
  ASSERT_TRUE(Until([] { return bool(CityCamera::Current()); }));
  Begin(R"({"FTUECityCameraLerp": {"endTile": "Gate", )" + curves);
  EXPECT_TRUE(Until([] {
    const auto gate = CityMapView::TileAt(CityTiles::Gate)->GetTransform().Position();
    // The flight ends near the gate and not exactly on it, so a distance below 1 is enough.
    return (*CityCamera::Current()->movement.Place() - gate).Length() < 1;
  }));
}

TEST_F(GuidedSceneTest, SomethingElseStandsInPlaceOfTheCity) {
  OpenMap();
  const auto stands = [](const std::string& name) {
    const Vector2 city = Me().CityLocation;
    const auto view = MapView::Instance->tiles->At(IntVector2::FromVector2(city));
    // Tiles come and go with the view, and one may have no content yet. Both cases count as "not
    // standing there".
    return view && view->Content && view->Content->name == name;
  };
  Begin(R"({"CityBuildingReplacer": {"replacementPrefab": {"template": "tutorial_target"}}})");
  EXPECT_TRUE(Until([&] { return stands("tutorial_target"); }));
  Named("lesson").SetActive(false);
  // The count of tiles is checked too, since an empty map would also satisfy the second condition
  // without the city having returned.
  EXPECT_TRUE(
      Until([&] { return MapView::Instance->tiles->Count() > 0 && !stands("tutorial_target"); }));
}

TEST_F(GuidedSceneTest, CardsThatHaveComeCountAsAStep) {
  Play({{.type = Types::WaitForPhaseComplete}});
  // The text closes the components by itself and adds a child to the lesson. The child is the page
  // whose cards are watched, and it is inactive so that it does nothing of its own.
  Begin(R"({"FTUECardInventory": {"inventoryPage": "cards", "stepPhaseWhenCardsAvailable": true}},
      "children": [{"name": "cards", "active": false, "components": {"CardDrawRevealOverlay": {}}}])");
  // The inventory is asked for first. Until cards are there, the step stays at 0.
  server.Next<Server::RequestInventory>();
  EXPECT_EQ(FTUEManager::ActivePhaseStep, 0);
  // The cards come, go and come again. Two frames in between let the component see each change,
  // yet the step may rise once.
  for (const bool loaded : {true, false, true}) {
    The<CardDrawRevealOverlay>("lesson/cards").CardsLoaded = loaded;
    Frames(2);
  }
  EXPECT_EQ(FTUEManager::ActivePhaseStep, 1);
}

TEST_F(GuidedSceneTest, PagesStayClosed) {
  const auto opens = [] {
    DialogSystem::ShowPage({s_dialog_vip_rules});
    return DialogSystem::PageIsOpen(s_dialog_vip_rules);
  };
  // The first scene closes the page off and the second lifts that again. The lock has to outlast
  // the loading of another scene, or the second would have nothing to undo.
  Begin(R"({"FTUESuppressGuiPages": {"pagesToSuppress": ["s_dialog_vip_rules"]}})");
  EXPECT_FALSE(opens());
  Begin(R"({"FTUESuppressGuiPages": {"unsuppressPages": true}})");
  EXPECT_TRUE(opens());
}

}  // namespace
