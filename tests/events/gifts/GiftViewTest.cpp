#include "events/gifts/GiftView.h"

#include "enums/Resources.h"
#include "model/StateTest.h"
#include "protocol/Rewards.h"

namespace {

class GiftViewTest : public StateTest {
 protected:
  GiftViewTest() {
    SceneObject& row = SceneObject::New("row");
    list.ViewPrefab = &row.Add<GiftView>();
  }
  GiftListView& list = SceneObject::New("list").Add<GiftListView>();
};

TEST_F(GiftViewTest, AGiftExpiresBeforeThePlayersEyes) {
  list.SetItems({New<Gift>(Server::Gift{.id = "a", .expiryTime = In(3)})});
  EXPECT_TRUE(list.ValidGiftsInList);
  EXPECT_FALSE(list.ExpiredGiftsInList);
  Frames(30, 0.1);
  EXPECT_TRUE(list.ValidGiftsInList);
  Frames(20, 0.1);
  EXPECT_FALSE(list.ValidGiftsInList);
  EXPECT_TRUE(list.ExpiredGiftsInList);
  list.SetItems({New<Gift>(Server::Gift{.id = "b"})});
  EXPECT_TRUE(list.ValidGiftsInList);
  EXPECT_FALSE(list.ExpiredGiftsInList);
}

TEST_F(GiftViewTest, AReusedViewKeepsNothingOfTheGiftBefore) {
  list.SetItems({New<Gift>(Server::Gift{.id = "a", .contents = {{Resources::Wood, 5}}})});
  GiftView& view = *list.Views().begin();
  EXPECT_EQ(*view.FirstGift, Resources::Wood);
  EXPECT_EQ(view.FirstGiftAmount, 5);
  view.SetItem(New<Gift>(Server::Gift{.id = "b", .cards = {MonsterTypes(1)}}));
  EXPECT_EQ(*view.FirstGift, Resources::Nothing);
  EXPECT_EQ(view.FirstGiftAmount, 0);
}

}  // namespace
