// The player sorts his monsters.
#include "enums/GuiPageIdentifier.h"
#include "model/StateTest.h"
#include "ui/pages/DialogSystem.h"
#include "ui/scrolling/ScrollRectSnap.h"
#include "views/skills/MonsterSortTypeView.h"
#include "views/skills/UnitSortingDialog.h"

namespace {

using enum MonsterSortTypes;

class UnitSortingDialogTest : public StateTest {
 protected:
  // The scene is checked with EXPECT, as the ASSERT macros return from the function and cannot be
  // used in a constructor.
  UnitSortingDialogTest() { EXPECT_EQ(Load("s_gui"), ""); }
  void Open() {
    // The dialog gets the shared object behind "by", so a confirmed choice can be seen there as
    // well as in the callback, which fills "confirmed".
    DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_units_sorting,
                            UnitSortingDialogParameters{by, {kNoOwner, [this](const auto& chosen) {
                                                               confirmed = chosen;
                                                             }}}});
    ASSERT_TRUE(Until([] { return !DialogSystem::Empty(); }));
    Frames(20, 0.05);
  }
  MonsterSortTypeListView& Wheel(const std::string& key) {
    return The<MonsterSortTypeListView>(key + "/wheel");
  }
  void Turn(const std::string& key, MonsterSortTypes type) {
    const auto& types = Wheel(key).Items();
    // The index of a type among the wheel's items is its page. The frames after it let the wheel
    // come to rest before anything else is read or tapped.
    Wheel(key).snap->SetPage(int(std::find(types.begin(), types.end(), type) - types.begin()));
    Frames(40, 0.05);
  }

  Ref<MonsterSortParams> by = New<MonsterSortParams>();
  // Stays empty until the callback runs, which tells a closed dialog from a confirmed one.
  std::optional<MonsterSortParams> confirmed;
};

TEST_F(UnitSortingDialogTest, NoTwoKeysAreTheSame) {
  Open();
  EXPECT_EQ(Wheel("third").CurrentSortType(), Race);
  EXPECT_TRUE(The<Selectable>("sorting/ok").CanBeUsed());
  // The second key is still Rarity at this point, so the first one repeats it and the button is
  // blocked.
  Turn("first", Rarity);
  EXPECT_FALSE(The<Selectable>("sorting/ok").CanBeUsed());
  // None is the exception: two keys may have it at once, and the choice can be confirmed.
  Turn("second", None);
  Turn("third", None);
  // Turns the order of the third key round, which is the false at the end of the expected value.
  Tap("third/order");
  Tap("sorting/ok");
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
  EXPECT_EQ(confirmed, (MonsterSortParams{Rarity, true, None, true, None, false}));
  EXPECT_EQ(*by, confirmed);
}

TEST_F(UnitSortingDialogTest, ClosingItChangesNothing) {
  Open();
  EXPECT_EQ(Wheel("first").Items().front(), Level);  // in the server's order
  Turn("first", Attack);
  Tap("sorting/close");
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
  EXPECT_FALSE(confirmed);
  EXPECT_EQ(*by, MonsterSortParams());

  // The second opening starts from the untouched "by", so the wheel is back at Level and not at
  // Attack.
  Open();
  EXPECT_EQ(Wheel("first").CurrentSortType(), Level) << "and not what was chosen before";
}

}  // namespace
