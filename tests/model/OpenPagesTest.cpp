// Buttons whose page depends on the player, or on what he wants there.
#include "MapPageTest.h"
#include "model/alliance/AllianceMember.h"
#include "model/alliance/AllianceState.h"
#include "model/alliance/OpenAlliance.h"
#include "model/store/OpenStore.h"

namespace {

TEST_F(MapPageTest, ButtonsLeadToTheAllianceAndToTheStore) {
  using enum GuiPageIdentifier;
  // The pages must exist before a button leads to them; they are empty, as only their opening and
  // their records count.
  for (const char* page : {"s_menu_city_map", "s_menu_alliance_overview", "s_menu_alliance_info",
                           "s_dialog_general_store"}) {
    WritePage(page, "Menu");
  }
  MenuSystem::MoveToPage({s_menu_city_map});
  // The first call needs a member; the empty reference set further down sends the same call to the
  // other page.
  ASSERT_TRUE(AllianceState::me);
  OpenAlliance::OpenAllianceMenu();
  Shown<AlliancePageParameters>(s_menu_alliance_overview);
  EXPECT_TRUE(MenuSystem::CanMoveBack()) << "the city stays behind it";
  AllianceState::me = Ref<AllianceMember>();
  OpenAlliance::OpenAllianceMenu();
  Shown<AlliancePageParameters>(s_menu_alliance_info);

  // No scene holds this button, so it is clicked by a direct call, and its filter must arrive in
  // the page's record.
  OpenStore& button = SceneObject::New("gold").Add<OpenStore>();
  button.StoreFilter = StoreBundleItemTypes::Gold;
  button.OnClick();
  const auto* store = Shown<CardStorePageParameters>(s_dialog_general_store);
  ASSERT_TRUE(store);
  EXPECT_EQ(store->DefaultFilter, StoreBundleItemTypes::Gold);
  EXPECT_TRUE(MenuSystem::CanMoveBack());
}

}  // namespace
