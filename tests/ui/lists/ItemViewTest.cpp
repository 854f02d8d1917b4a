/*
 * Checks when a view refreshes and what it then shows: its item, network state and picture.
 * ErrandView turns its item into flags and stats in Refresh, and binders of the scene carry these
 * to the title. A view that was switched off catches up with one refresh when it is switched on.
 */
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

struct Errand : NetworkItem {
  explicit Errand(std::string name) : name(std::move(name)) {}
  std::string name;
};

class ErrandView : public NetworkItemView<ItemView<Ref<Errand>>> {
 public:
  int refreshes = 0;
  // The base goes first; then the item, or its absence, becomes values for binders. Level is the
  // length of the name, so march gives 5.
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
MEMBERS(ErrandView, NetworkBusy)

enum class Weather { Rain };
class WeatherView : public ItemView<Weather> {};
MEMBERS(WeatherView)

class ItemViewTest : public EngineTest {};

TEST_F(ItemViewTest, ShowsItsItemThroughBinders) {
  WriteContent("scenes/page.json", R"({"objects": [{"name": "row", "rect": {}, "components": {
      "ErrandView": {}, "SimpleBinder": [
        {"Source": "ErrandView.Stats.Level", "Target": "title:Text.text"},
        {"Source": "ErrandView.Flags.Active", "Target": "title:active"}]},
      "children": [{"name": "title", "rect": {}, "components": {"Text": {}}}]}]})");
  ASSERT_EQ(Load("page"), "");
  ErrandView& view = *Scenes::FindFirst<ErrandView>();
  EXPECT_FALSE(view.ValidItemSet);
  // Loading the page refreshes the view once, still without an item.
  EXPECT_EQ(view.refreshes, 1);
  Ref<Errand> errand = New<Errand>("march");
  view.SetItem(errand);
  EXPECT_TRUE(view.ValidItemSet);
  EXPECT_EQ(*Scenes::FindFirst<Text>()->text, "5");
  // The same item again is no reason to refresh.
  view.SetItem(errand);
  EXPECT_EQ(view.refreshes, 2);
  errand->NetworkUpdateRequested();
  EXPECT_TRUE(view.NetworkBusy);
  view.Object().SetActive(false);
  view.SetItem({});
  errand->NetworkUpdateReceived();
  EXPECT_EQ(view.refreshes, 3);
  view.Object().SetActive(true);
  // Switching on adds one refresh, after which the view has no item and is no longer busy.
  EXPECT_EQ(view.refreshes, 4);
  EXPECT_FALSE(view.ValidItemSet);
  EXPECT_FALSE(view.NetworkBusy);
}

TEST_F(ItemViewTest, EveryValueOfAnEnumerationIsAnItem) {
  // An enumeration has no empty value as a Ref has, so even the default Rain counts as set.
  EXPECT_TRUE(SceneObject::New("race").Add<WeatherView>().ValidItemSet);
}

TEST_F(ItemViewTest, ShowsTheDefaultPictureForOneThatIsMissing) {
  for (const char* name : {"sword", "default_sprite"}) {
    std::string file = std::string("pictures/") + name + ".png";
    WriteContent(file, "");
    Picture(1, 1).SavePng(folder / file);
  }
  auto& view = SceneObject::New("row").Add<ErrandView>();
  view.ShowPicture("sword");
  EXPECT_EQ((*view.Images[ImageTypes::Icon])->name, "sword");
  view.ShowPicture("lost");
  EXPECT_EQ((*view.Images[ImageTypes::Icon])->name, "default_sprite");
}

}  // namespace
