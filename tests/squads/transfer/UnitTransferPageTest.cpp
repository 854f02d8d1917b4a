// How squads change places between bases, by touches.
#include "squads/transfer/UnitTransferPage.h"

#include "model/squads/SquadState.h"
#include "session/SessionTest.h"

namespace {

// Opens the transfer page in a running session and moves squads by touch. The proof of a change is
// the BaseId in SquadState, not just the rows on the page.
class UnitTransferPageTest : public SessionTest {
 protected:
  void Open() {
    Start();
    ASSERT_TRUE(EntersGame());
    MenuSystem::MoveToPage({Page::s_menu_unit_transfer});
    ASSERT_TRUE(Reaches(Page::s_menu_unit_transfer));
    Frames(20, 0.05);
    // The rows are named after their squads once the lists have been filled, so that touches can
    // find "s1" or "s3".
    NameRows(page().fromSquads);
    NameRows(page().toSquads);
  }
  UnitTransferPage& page() { return The<UnitTransferPage>("transfer"); }
  static void NameRows(const Handle<SquadListView>& list) {
    for (SquadView& view : list->Views()) view.Object().name = view.Item()->SquadId;
  }
  static std::string BaseOf(const std::string& squad) {
    return SquadState::Instance->Squads[squad]->BaseId;
  }
};

TEST_F(UnitTransferPageTest, TwoThatAreTouchedChangePlaces) {
  Open();
  EXPECT_EQ(*page().ToName, "Gull");
  EXPECT_FALSE(page().HasChoice);
  EXPECT_EQ(page().fromSquads->Views().size(), 3);
  TapOnceThere("s1");
  EXPECT_EQ(page().Chosen->get(), SquadState::Instance->Squads["s1"].get());
  // A second touch on the same squad takes the choice back, so the exchange below needs "s1" to be
  // touched anew.
  TapOnceThere("s1");
  EXPECT_FALSE(*page().Chosen);
  TapOnceThere("s1");
  TapOnceThere("s3");
  EXPECT_TRUE(Until([] { return BaseOf("s1") == "b3" && BaseOf("s3") == "b1"; }));
  EXPECT_EQ(page().toSquads->Views()[0].Item()->SquadId, "s1");
}

TEST_F(UnitTransferPageTest, OneIsDraggedOntoTheOther) {
  Open();
  finger.Down(On("s3"));
  Frames(10, 0.05);
  finger.Move(On("s2"));
  Frames(2, 0.05);
  // Must be looked for before the finger is lifted, while "s3" still hovers over "s2".
  EXPECT_TRUE(Search("s2/valid", SceneObject::Inactive::Skipped));
  finger.Up();
  Frames(2, 0.05);
  EXPECT_TRUE(Until([] { return BaseOf("s2") == "b3" && BaseOf("s3") == "b1"; }));
}

}  // namespace
