/*
 * Asks a building view what the player may do with a building, presses its buttons, and checks the
 * flags, dialogs and server requests that follow. One view serves a whole test: ViewOf() gives it
 * another building and refreshes it at once, so later reads of the view concern the building set
 * last. Asked() then looks at the newest dialog and its parameters. Buildings come from the city's
 * state by id, are made on the spot, or are pushed as if by the server.
 */
#include "city/buildings/BuildingView.h"

#include "city/buildings/panels/EventBoardSimpleView.h"
#include "city/ground/CityTest.h"
#include "engine/language/CRCUtils.h"
#include "enums/EffectTypes.h"
#include "enums/EntityCategories.h"
#include "enums/GlobalSettings.h"
#include "enums/Resources.h"
#include "model/player/PlayerState.h"
#include "net/PlayerOrder.h"
#include "protocol/Definitions.h"
#include "protocol/Entities.h"
#include "protocol/Rewards.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"

namespace {

using enum CityTiles;
using Page = GuiPageIdentifier;
using State = CityTile::State;
using Unlock = BuildingView::UnlockType;

class BuildingViewTest : public CityTest {
 protected:
  // The immediate refresh matters, as the flags are read right after the call with no frame in
  // between. An empty reference is allowed and stands for a plot without a building.
  BuildingView& ViewOf(const Ref<Entity>& building) {
    view.SetItem(building);
    view.RefreshImmediate();
    return view;
  }
  BuildingView& ViewOf(const char* id) { return ViewOf(EntityState::Instance->EntitiesById[id]); }
  template <class T>
  static const T* Asked(Page page) {
    // Looks at the last page in the list and gives null when there is none or it is a different
    // one. The result points into the page's own parameters, so it must not be used once the page
    // is closed.
    const auto pages = DialogSystem::GetAllPageDatas();
    return !pages.empty() && pages.back().identifier == page ? pages.back().parameters.As<T>()
                                                             : nullptr;
  }

  BuildingView& view = SceneObject::New("view").Add<BuildingView>();
};

TEST_F(BuildingViewTest, TellsWhatThePlayerCanDoNext) {
  struct {
    const char* building;
    bool canUpgrade, canUnlock, canClear, canDemolish;
  } const cases[] = {{"c1", true, false, false, false},     // the castle
                     {"c2", true, false, false, true},      // a homestead
                     {"c12", false, false, true, false},    // boulders
                     {"c18", false, false, true, false},    // a rockfall over two plots
                     {"c17", false, false, false, false}};  // a nest, which must be beaten
  for (const auto& [building, canUpgrade, canUnlock, canClear, canDemolish] : cases) {
    ViewOf(building);
    EXPECT_EQ(view.CanUpgrade, canUpgrade) << building;
    EXPECT_EQ(view.CanUnlock, canUnlock) << building;
    EXPECT_EQ(view.CanClear, canClear) << building;
    EXPECT_EQ(view.CanDemolish, canDemolish) << building;
  }
  // The count goes over buildings of the same type: the city has two of the four it may have.
  EXPECT_EQ(ViewOf("c2").CurrentCount, 2);
  EXPECT_EQ(view.MaxCount, 4);
  EXPECT_EQ(ViewOf("c18").ObstructedPlotCount, 2);
  EXPECT_TRUE(ViewOf(New<Entity>(Entities::Residence, Plot56, 0)).NewBuild);
  EXPECT_FALSE(view.CanDelete);
  // The castle, which can be upgraded, is set first, so that the check below shows the flag being
  // cleared and not just never set.
  ViewOf("c1");
  ViewOf(Ref<Entity>());
  EXPECT_FALSE(view.CanUpgrade) << "an empty plot";
  EXPECT_TRUE(view.Open);
}

TEST_F(BuildingViewTest, AsSoonAsAnOrderIsOverTheNextCanBeGiven) {
  ViewOf("c2");
  {
    // The order stays open as long as this object lives, and the end of the block ends it. Its key
    // is made from the building's location, which ties it to this building. The two frames before
    // each check give the view time to notice.
    const auto order =
        PlayerOrder::Of<Server::RequestEntityUpgrade>(Format("{0}", view.Item()->Location))
            .KeepOpen();
    Frames(2);
    EXPECT_FALSE(view.CanUpgrade);
  }
  Frames(2);
  EXPECT_TRUE(view.CanUpgrade);
}

/// Costs count as met: gold can buy them.
TEST_F(BuildingViewTest, ALockedBuildingOpensByItselfOnlyWhereThatCostsNothing) {
  const Ref<Entity> boulders = EntityState::Instance->EntitiesById["c12"];
  EXPECT_EQ(BuildingView::GetUnlockType(*boulders), Unlock::Plot);
  EXPECT_EQ(BuildingView::GetUnlockType(*EntityState::Instance->EntitiesById["c2"]), Unlock::None);
  // Unlock() answers None because it has not unlocked anything by itself; it opens the dialog with
  // the requirements, where the player decides.
  EXPECT_EQ(ViewOf(boulders).Unlock(), Unlock::None);
  EXPECT_TRUE(DialogSystem::PageIsOpen(Page::s_dialog_city_build_req));
}

TEST_F(BuildingViewTest, ThePlayerConfirmsWhatHeCantUndo) {
  // What he would miss keeps the building from going at all.
  server.Push(Server::UpdateGameDefinitions{
      .globalSettings = {{.type = GlobalSettings::CastleLevelForAdvanceThreshold, .value = "5"}}});
  ViewOf("c2").OnBuildingDestroyPressed(false);
  const auto* question = Asked<ConfirmationDialogParameters>(Page::s_dialog_confirmation);
  ASSERT_TRUE(question);
  // The action is copied out before the pages are closed, because the question belongs to the
  // dialog's data and goes with it.
  const auto remove = question->okAction;
  DialogSystem::CloseAllPages();
  remove();
  // The request is looked for after the confirmed action has run, and it must name the building
  // that was in the view when the button was pressed.
  EXPECT_EQ(server.Next<Server::RequestEntityRemoval>().id, "c2");
  EXPECT_TRUE(Until([&] { return *ViewOf("c2").DemolishInProgress; }));
  EXPECT_EQ(StateOf(Plot14), State::Removing);

  // The castle brings up a different dialog, the teleport warning, before anything is done.
  ViewOf("c1").OnBuildingUpgradePressed(true);
  EXPECT_TRUE(Asked<ConfirmationDialogParameters>(Page::s_dialog_teleport_warning));
}

TEST_F(BuildingViewTest, OverABuildingFloatsItsOwnBusiness) {
  // The sign appears some time after the city does, so each try starts from the tile and accepts
  // that sign or board is still missing.
  EXPECT_TRUE(Until([] {
    const Handle<SceneObject> sign = Tile(CityTiles::EventBoard).Signs.Level().Object();
    const auto board = sign ? sign->GetInChildren<EventBoardSimpleView>() : nullptr;
    return board && *board->IsUnlocked && board->NumberOfRunningEvents > 0;
  }));
}

TEST_F(BuildingViewTest, TheAllianceHelpsOnce) {
  ViewOf("c4").OnBuildingUpgradePressed(false);
  ASSERT_TRUE(Until([&] { return *ViewOf("c4").CanGetHelpForUpgrade; }));
  // The end is noted before the help arrives. ViewOf() in the loops refreshes the view each time,
  // so CurrentUpgrade is read from the latest state in both places.
  const DateTime before = (*view.CurrentUpgrade)->EndTime;
  view.RequestHelp();
  EXPECT_TRUE(Until([&] { return !*ViewOf("c4").CanGetHelpForUpgrade; }));
  EXPECT_LT((*view.CurrentUpgrade)->EndTime, before);
}

TEST_F(BuildingViewTest, ABuildingThatIsNeededStays) {
  // The captive is what makes the prison needed. An info dialog opens in place of the question, so
  // there is no action to confirm.
  PushMe([](Server::Player& me) { me.heroInfo->captives = {"7"}; });
  PushBuilding({.id = "prison", .type = Entities::MagicPrison, .level = 1, .location = {Plot56}});
  ViewOf("prison").OnBuildingDestroyPressed(false);
  EXPECT_TRUE(Asked<GeneralInfoDialogParameters>(Page::s_dialog_general_info));
}

/// The player has 9 of 12 commander points.
TEST_F(BuildingViewTest, ABuildingStaysWhereWhatItKeepsHasNoOtherRoom) {
  // Losing the building takes its room away from the 12. With 3 less, 9 remain and the 9 points
  // just fit, so it may go. With 4 less, 8 remain, one too few, and it stays.
  for (const auto& [room, stays] : {std::pair{3, false}, {4, true}}) {
    const Server::EffectDefinition effect{.type = EffectTypes::MaxResourceAmount,
                                          .delta = room,
                                          .resourceType = Resources::CommanderPoints};
    Server::EntityDefinition lodge{.type = Entities::CommanderHouse};
    lodge.category = EntityCategories::City;
    lodge.upgrades = {{.level = 0}, {.level = 1, .effects = {effect}}};
    // The definition comes before the building, so that the building is already known with this
    // round's room when it is pushed.
    server.Push(Server::UpdateGameDefinitions{.entities = {lodge}});
    PushBuilding({.id = "c8", .type = lodge.type, .level = 1, .location = {Plot54}});
    // A dialog left from the round before would otherwise be the newest page and could be taken
    // for this round's answer.
    DialogSystem::CloseAllPages(true);
    ViewOf("c8").OnBuildingDestroyPressed(false);
    EXPECT_EQ(bool(Asked<GeneralInfoDialogParameters>(Page::s_dialog_general_info)), stays) << room;
  }
}

}  // namespace
