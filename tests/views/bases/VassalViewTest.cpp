/*
 * Drives VassalView and VassalListView with vassals that the player really has and with ones made
 * up for the test. Releasing takes a confirmation first and a server request after it, and the row
 * may change between the two. Names and alliances of other players are not there at first, so
 * those tests wait until they fill in.
 */
#include "views/bases/VassalView.h"

#include "enums/GuiPageIdentifier.h"
#include "model/StateTest.h"
#include "model/heroes/HeroInfo.h"
#include "protocol/Conquest.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"

namespace {

using testing::ElementsAre;

class VassalViewTest : public StateTest {
 protected:
  // A vassal made here is not among the player's own, which is why a row that shows him offers no
  // release button.
  static Ref<Vassal> Held(const char* id, bool isPlayer) {
    return New<Vassal>(Server::Vassal{.vassalId = id, .isPlayer = isPlayer});
  }
};

TEST_F(VassalViewTest, WhoWasNamedIsReleasedWhateverTheRowShowsByThen) {
  EXPECT_EQ(Load("s_gui"), "");
  auto& view = SceneObject::New("view").Add<VassalView>();
  ASSERT_EQ(Me().Vassals.size(), 2u);
  // Both are kept as references of their own, because the player's list shrinks to one entry when
  // the release succeeds.
  const Ref<Vassal> bram = Me().Vassals[0], ingrith = Me().Vassals[1];
  ASSERT_THAT(Me().HeroInfo->Captives, ElementsAre(ingrith->Id));
  view.SetItem(ingrith);
  EXPECT_TRUE(view.ShowReleaseButton);
  view.ReleaseVassal();
  // Inactive objects are skipped, so that a hidden "ok" is not taken for the open question.
  EXPECT_TRUE(Until([] { return bool(Search("ok", SceneObject::Inactive::Skipped)); }));
  // The row is reused while the question is open. The answer must still concern the one who was
  // named in it, so ingrith turns busy and bram does not.
  view.SetItem(bram);
  Named("ok").GetInParents<ConfirmationDialog>()->OnOK();
  EXPECT_TRUE(ingrith->NetworkBusy);
  EXPECT_FALSE(bram->NetworkBusy);
  EXPECT_EQ(server.Next<Server::ReleaseVassal>().vassalId, ingrith->Id);
  EXPECT_TRUE(Until([] { return Me().Vassals.size() == 1; }));
  EXPECT_THAT(Me().HeroInfo->Captives, ElementsAre()) << "his hero goes, too";

  world.game.Refuse<Server::ReleaseVassal>();
  // The row still shows bram, so this second release is for him. The server refuses it, and the
  // player must be told in a dialog.
  view.ReleaseVassal();
  EXPECT_TRUE(Until([] { return bool(Search("ok", SceneObject::Inactive::Skipped)); }));
  Named("ok").GetInParents<ConfirmationDialog>()->OnOK();
  EXPECT_TRUE(
      Until([] { return DialogSystem::PageIsOpen(GuiPageIdentifier::s_dialog_general_info); }));
  view.SetItem(Held("5", true));
  EXPECT_FALSE(view.ShowReleaseButton);
}

TEST_F(VassalViewTest, HisProfileShowsBeforeTheOneThatListsHim) {
  EXPECT_EQ(Load("s_gui"), "");
  // The last entry in the list of pages counts as the one on show. The check for emptiness must
  // come first, since back() needs an element.
  const auto shows = [this](const char* playerId) {
    return Until([=] {
      return !DialogSystem::Empty() && DialogSystem::GetAllPageDatas().back().parameters ==
                                           GuiPageParameters(PlayerPageParameters{playerId});
    });
  };
  PlayerState::Instance->ShowPlayerProfile("1");
  ASSERT_TRUE(shows("1"));
  auto& view = SceneObject::New("view").Add<VassalView>();
  view.SetItem(Held("5", true));
  view.ViewVassal();
  EXPECT_TRUE(shows("5"));
}

TEST_F(VassalViewTest, WhoIsNotKnownYetFillsIn) {
  auto& view = SceneObject::New("view").Add<VassalView>();
  view.SetItem(Held("5", true));
  EXPECT_EQ(*view.Name, "");
  // The wait is for the alliance; the name must be there by then as well.
  EXPECT_TRUE(Until([&] { return !view.AllianceName->empty(); }));
  EXPECT_EQ(*view.Name, "Corvane");
}

TEST_F(VassalViewTest, AListHasPlayersOrAlliancesByTheirNames) {
  WriteContent("templates/held.json",
               R"({"name": "held", "rect": {}, "components": {"VassalView": {}}})");
  WriteContent("scenes/held.json", R"({"objects": [{"name": "list", "rect": {}, "components": {
      "VassalListView": {"ViewPrefab": {"template": "held"}, "vassalType": "Player"}}}]})");
  ASSERT_EQ(Load("held"), "");
  auto& list = The<VassalListView>("list");
  const std::vector held = {Held("2", true), Held("a1", false), Held("5", true),
                            Held("unknown", true)};
  // Names come in after this first call, so the list is set again below to be ordered by them. Of
  // the four, "a1" is no player and drops out. The rest stand by name, the nameless one first, and
  // "5" comes before "2", against the order given.
  list.SetItems(held);
  EXPECT_TRUE(Until([&] { return !held[0]->Name().empty() && !held[2]->Name().empty(); }));
  list.SetItems(held);
  std::vector<std::string> names;
  for (const auto& view : list.Views()) names.push_back(view.Name);
  EXPECT_THAT(names, ElementsAre("", "Corvane", "Maerwyn"));
}

}  // namespace
