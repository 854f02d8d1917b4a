/*
 * Opens the real dialog scene with a picker of rarities, scrolls the picker to three places and
 * collects what is answered on "ok". Each round asks anew, and the rows must be gone before the
 * next one.
 */
#include "ui/lists/SortFilterDialog.h"

#include "core/EnumUtils.h"
#include "enums/Rarities.h"
#include "pages/PagesTest.h"
#include "support/ContentFolder.h"

namespace {

class PickedRarityView : public ItemView<std::optional<Rarities>> {};
class PickedRarityListView : public EnumTypesListView<PickedRarityView> {};
MEMBERS(PickedRarityView)
MEMBERS(PickedRarityListView)

class SortFilterDialogTest : public PagesTest {
 protected:
  SortFilterDialogTest() {
    const std::string scene = "scenes/s_dialog_auction_filter.json";
    std::filesystem::create_symlink(ContentFolder() / scene, folder / scene);
    entry = &SceneObject::NewRect("entry").Add<PickedRarityView>();
    RectTransform::Of(*entry).SetSize({400, 64});
  }
  void Ask() {
    SortFilterDialog::Ask<PickedRarityListView>(
        Strings::NONE, Strings::NONE, entry,
        {kNoOwner, [this](std::optional<int> value) { answers.push_back(value); }});
    HeardOnceLoaded();
    Frames(10);
  }

  Handle<ItemViewBase> entry;
  std::vector<std::optional<int>> answers;
};

TEST_F(SortFilterDialogTest, AnswersWithTheEntryThatThePlayerScrolledTo) {
  const auto& values = EnumUtils::GetValues<Rarities>();
  std::vector<std::optional<int>> expected{std::nullopt, int(values.at(1)), int(values.back())};
  // The empty choice stands before the N values, so the picker has N steps from top to bottom. A
  // way of 2 / N stops at entry 2, which is values.at(1); 0 stops at the empty choice and 1 at the
  // last value.
  for (float way : {0.0f, 2 / float(values.size()), 1.0f}) {
    Ask();
    The<ScrollView>("picker").SetVerticalPosition(1 - way);
    Tap("ok");
    Frames(10);
    EXPECT_EQ(Named("rows").GetTransform().ChildCount(), 0);
  }
  EXPECT_EQ(answers, expected);
}

}  // namespace
