/*
 * Checks what a gift's view shows and how a list notices that one of its gifts has run out. The
 * list makes its rows from a prefab, which the fixture sets before a test hands over items. A view
 * may be given one gift after another, so the tests also look for leftovers of the former one.
 */
#include "events/gifts/GiftView.h"

#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/cards/Monster.h"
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
  EXPECT_FALSE(list.ExpiredGiftsInList);
  // 20 frames of 0.1 make 2, still short of the 3 after which the gift expires.
  Frames(20, 0.1);
  EXPECT_FALSE(list.ExpiredGiftsInList);
  Skip(4);
  Frames(2);
  EXPECT_TRUE(list.ExpiredGiftsInList);
  // New items replace the flag as well as the rows, and a gift without an expiry time doesn't set
  // it.
  list.SetItems({New<Gift>(Server::Gift{.id = "b"})});
  EXPECT_FALSE(list.ExpiredGiftsInList);
}

TEST_F(GiftViewTest, AReusedViewKeepsNothingOfTheGiftBefore) {
  list.SetItems({New<Gift>(Server::Gift{.id = "a", .contents = {{Resources::Wood, 5}}})});
  GiftView& view = *list.Views().begin();
  EXPECT_EQ(view.Contents->size(), 1u);
  view.SetItem(New<Gift>(Server::Gift{.id = "b", .cards = {MonsterTypes(1)}}));
  EXPECT_TRUE(view.Contents->empty());
  EXPECT_EQ(view.Cards->size(), 1u);
}

TEST_F(GiftViewTest, AGiftOfAnEventTellsWhatItIsFor) {
  // A milestone or a rank counts only together with an event: the last case has rank 7 but no
  // event, and so tells nothing.
  const std::pair<Server::Gift, const char*> cases[] = {
      {{.event = 1, .eventMilestone = 2}, "Silver reward"},
      {{.event = 1, .eventRank = 7}, "Rank 7"},
      {{.event = 1}, ""},
      {{.eventRank = 7}, ""}};
  auto& view = SceneObject::New("gift").Add<GiftView>();
  for (const auto& [gift, told] : cases) {
    view.SetItem(New<Gift>(gift));
    EXPECT_EQ(*view.WonFor, told);
  }
}

}  // namespace
