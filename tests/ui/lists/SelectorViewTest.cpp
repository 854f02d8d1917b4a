/*
 * Steps a selector of strings through its items and notes each index that it announces.
 */
#include "ui/lists/SelectorView.h"

#include "support/EngineTest.h"

namespace {

class SelectorViewTest : public EngineTest {};

TEST_F(SelectorViewTest, StepsRoundAndTells) {
  auto& selector = SceneObject::New("selector").Add<StringSelectorView>();
  std::string heard;
  selector.OnSelection += {kNoOwner, [&](int index) { heard += std::to_string(index); }};
  selector.SelectNextItem();
  selector.SetItems({"", "b", "c"});
  // From index 0 it goes to 1, 2 and round to 0, then back round to 2. The step taken before there
  // were items told nothing.
  for (int i = 0; i < 3; ++i) selector.SelectNextItem();
  selector.SelectPreviousItem();
  EXPECT_EQ(heard, "1202");
  selector.Select("b");
  // Neither an unknown item, nor the index already selected, nor one past the end is announced.
  selector.Select("lost");
  selector.SetSelection(1);
  selector.SetSelection(3);
  EXPECT_EQ(heard, "12021");
  EXPECT_EQ(*selector.SelectedLabel, "b");
  selector.SetItems({"d"});
  selector.SelectNextItem();
  EXPECT_EQ(*selector.SelectedItem, "d");
}

}  // namespace
