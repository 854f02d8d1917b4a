#include "ui/lists/ItemView.h"

#include <gtest/gtest.h>

#include "engine/assets/Sprite.h"
#include "engine/drawing/Picture.h"
#include "engine/widgets/Text.h"
#include "enums/FlagTypes.h"
#include "enums/ImageTypes.h"
#include "enums/Stats.h"
#include "net/NetworkItemView.h"
#include "support/EngineTest.h"

namespace {

struct Quest : NetworkItem {
  explicit Quest(std::string name) : name(std::move(name)) {}
  std::string name;
};

class QuestView : public NetworkItemView<ItemView<Ref<Quest>>> {
 public:
  int refreshes = 0;
  void Refresh() override {
    NetworkItemView::Refresh();
    ++refreshes;
    Flags[FlagTypes::Active] = bool(Item());
    Stats[::Stats::Level] = Item() ? float(Item()->name.size()) : 0;
  }
  void ShowPicture(const char* name) {
    PopulateImages(ImageMap({{ImageTypes::Icon, CRCUtils::GenerateInt(name)}}));
  }
};
MEMBERS(QuestView, NetworkBusy)

enum class Race { Beast };
class RaceView : public ItemView<Race> {};
MEMBERS(RaceView)

class ItemViewTest : public EngineTest {};

TEST_F(ItemViewTest, ShowsItsItemThroughBinders) {
  WriteContent("scenes/page.json", R"({"objects": [{"name": "row", "rect": {}, "components": {
      "QuestView": {}, "SimpleBinder": [
        {"Source": "QuestView.Stats.Level", "Target": "title:Text.text"},
        {"Source": "QuestView.Flags.Active", "Target": "title:active"}]},
      "children": [{"name": "title", "rect": {}, "components": {"Text": {}}}]}]})");
  ASSERT_EQ(Load("page"), "");
  QuestView& view = *Scenes::FindFirst<QuestView>();
  EXPECT_FALSE(view.ValidItemSet);
  EXPECT_EQ(view.refreshes, 1);
  Ref<Quest> quest = New<Quest>("march");
  view.SetItem(quest);
  EXPECT_TRUE(view.ValidItemSet);
  EXPECT_EQ(*Scenes::FindFirst<Text>()->text, "5");
  view.SetItem(quest);
  EXPECT_EQ(view.refreshes, 2);
  quest->NetworkUpdateRequested();
  EXPECT_TRUE(view.NetworkBusy);
  view.Object().SetActive(false);
  view.SetItem({});
  quest->NetworkUpdateReceived();
  EXPECT_EQ(view.refreshes, 3);
  view.Object().SetActive(true);
  EXPECT_EQ(view.refreshes, 4);
  EXPECT_FALSE(view.ValidItemSet);
  EXPECT_FALSE(view.NetworkBusy);
}

TEST_F(ItemViewTest, EveryValueOfAnEnumerationIsAnItem) {
  EXPECT_TRUE(SceneObject::New("race").Add<RaceView>().ValidItemSet);
}

TEST_F(ItemViewTest, ShowsTheDefaultPictureForOneThatIsMissing) {
  for (const char* name : {"sword", "default_sprite"}) {
    std::string file = std::string("pictures/") + name + ".png";
    WriteContent(file, "");
    Picture(1, 1).SavePng(folder / file);
  }
  auto& view = SceneObject::New("row").Add<QuestView>();
  view.ShowPicture("sword");
  EXPECT_EQ((*view.Images[ImageTypes::Icon])->name, "sword");
  view.ShowPicture("lost");
  EXPECT_EQ((*view.Images[ImageTypes::Icon])->name, "default_sprite");
}

}  // namespace
