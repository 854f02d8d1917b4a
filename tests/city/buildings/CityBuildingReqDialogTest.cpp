/*
 * Opens the requirements dialog for buildings in different conditions and compares the step it
 * names, and whether gold can do that step at once, with a table. Open() closes what was shown
 * before, so each row is judged by a dialog opened for its own building.
 */
#include "city/buildings/CityBuildingReqDialog.h"

#include "city/buildings/BuildingPageParameters.h"
#include "city/ground/CityTest.h"
#include "ui/pages/DialogSystem.h"

namespace {

class CityBuildingReqDialogTest : public CityTest {
 protected:
  // The wait makes the dialog ready before it is read. A failed wait is reported but does not stop
  // the function, which has to return a reference.
  const CityBuildingReqDialog& Open(const Ref<Entity>& building) {
    const GuiPageIdentifier page = GuiPageIdentifier::s_dialog_city_build_req;
    DialogSystem::CloseAllPages();
    DialogSystem::ShowPage({page, BuildingParameters{building}});
    EXPECT_TRUE(Until([=] { return DialogSystem::CurrentlyOpenPage() == page; }));
    return The<CityBuildingReqDialog>("needs_dialog");
  }
};

TEST_F(CityBuildingReqDialogTest, OffersTheNextStepAndGoldOnlyForWhatIsOpen) {
  const auto known = [](const char* id) { return EntityState::Instance->EntitiesById[id]; };
  // An empty step means that the dialog offers none. Both "c12" and "c30" are to be cleared, yet
  // gold helps with just one of them, so the name of the step alone does not decide it.
  struct {
    Ref<Entity> building;
    const char* step;
    bool canBeBought;
  } const cases[] = {{New<Entity>(Entities::Residence, CityTiles::Plot56, 0), "Build", true},
                     {known("c2"), "Upgrade", true},
                     {known("c12"), "Clear", false},
                     {known("c30"), "Clear", true},
                     {known("c31"), "Upgrade", false},  // a dock whose ark is away
                     {known("c15"), "", false}};        // it has but one level, and stays
  for (const auto& [building, step, canBeBought] : cases) {
    const CityBuildingReqDialog& dialog = Open(building);
    // StepName is read only when there is a step, so a text left in it does not count.
    EXPECT_EQ(dialog.HasStep ? *dialog.StepName : "", step) << building->ID;
    EXPECT_EQ(dialog.HasInstantStep, canBeBought) << building->ID;
  }
}

}  // namespace
