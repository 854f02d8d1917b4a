/*
 * Feeds GiftState with pushes of added and removed gifts and checks the sorted inbox, the badge
 * count and the claiming of a gift. Expiry is judged against a clock that the tests move with
 * Skip. Claims go out as requests that mark the gift busy until an answer or a lost connection
 * frees it, and the gift itself leaves the inbox through a push.
 */
#include "model/gifts/GiftState.h"

#include "enums/ImageTypes.h"
#include "enums/Monsters.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/cards/Monster.h"
#include "model/notifications/NotificationState.h"
#include "protocol/Rewards.h"
#include "ui/pages/DialogSystem.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Update = Server::UpdateGiftState;

class GiftStateTest : public StateTest {
 protected:
  GiftStateTest() { SessionEvents::_onShutdown(); }  // without what the world gave at the login
  static GiftState& State() { return *GiftState::Instance; }
  static std::vector<std::string> Inbox() {
    std::vector<std::string> ids;
    for (const Ref<Gift>& gift : State().SortedGifts) ids.push_back(gift->Id);
    return ids;
  }
  static int Badge() { return NotificationState::UnseenNotifications[NotificationBadges::Gifts]; }
};

TEST_F(GiftStateTest, WhatExpiresSoonComesFirstThenTheOldest) {
  // This makes 31,449,860 seconds. With days of 86,400 seconds both gifts placed 60 seconds around
  // the limit would lie beyond it, and the test would no longer tell the two sides apart.
  constexpr double year = 365 * 86164.0;  // as long as an expiry shows ahead
  server.Push(
      Update{.giftsAdded = {{.id = "young", .sentTime = 20},
                            {.id = "old", .sentTime = 10},
                            {.id = "next year", .sentTime = 15, .expiryTime = In(year + 60)},
                            {.id = "this year", .sentTime = 5, .expiryTime = In(year - 60)},
                            {.id = "over", .sentTime = 30, .expiryTime = In(-60)},
                            {.id = "gone", .sentTime = 1}},
             .giftsRemoved = {"gone", "never there"}});
  // "next year" expires too far ahead to count, so it is sorted by its sent time of 15, between
  // "old" at 10 and "young" at 20. "gone" is added and removed by the same push and must not
  // remain.
  EXPECT_THAT(Inbox(), ElementsAre("over", "this year", "old", "next year", "young"));
  EXPECT_EQ(Badge(), 4) << "what is over can't be claimed";
  EXPECT_TRUE(State().Gifts["over"]->HasExpired());
  EXPECT_FALSE(State().Gifts["this year"]->HasExpired());
  Skip(year);
  EXPECT_TRUE(State().Gifts["this year"]->HasExpired());
  EXPECT_FALSE(State().Gifts["old"]->HasExpired());
  // The clock now stands a year before the start. Expiry is worked out from the current time and
  // not remembered, so "over" is valid again.
  Skip(-2 * year);  // the device's clock is set back
  EXPECT_FALSE(State().Gifts["over"]->HasExpired());
  SessionEvents::_onShutdown();
  EXPECT_THAT(Inbox(), IsEmpty());
}

TEST_F(GiftStateTest, HoldsResourcesCardsAndWhatTheyAreFor) {
  Server::Gift record{.id = "a",
                      .contents = {{Resources::Wood, 5}, {Resources::Gold, 2}},
                      .cards = {MonsterTypes(11), MonsterTypes(12)},
                      .sentTime = 1,
                      .event = 1,
                      .eventImages = {{ImageTypes::Icon, 99}},
                      .eventRank = 3};
  server.Push(Update{.giftsAdded = {record, {.id = "b", .sentTime = 2, .eventRank = 3}}});
  const Ref<Gift> gift = State().Gifts["a"];
  EXPECT_EQ(gift->Cards.at(1)->CardId(), Monsters(12));
  // Contents are sorted on arrival: wood was sent first, but gold leads.
  EXPECT_THAT(gift->Contents,
              ElementsAre(ResourceAmount::Gold(2), ResourceAmount(Resources::Wood, 5)));
  EXPECT_EQ(gift->EventImage[ImageTypes::Icon], 99);
  EXPECT_TRUE(gift->IsEventRank());
  EXPECT_FALSE(gift->IsEventMilestone());
  // A rank alone is not enough: "b" has rank 3 but no event.
  EXPECT_FALSE(State().Gifts["b"]->IsEventRank());
  EXPECT_EQ(State().CountGiftsWithCards(), 1);

  // The record still carries its event images, so it is the missing event that empties EventImage.
  record.event = 0;
  record.cards.clear();
  server.Push(Update{.giftsAdded = {record}});
  EXPECT_EQ(State().Gifts["a"], gift);
  EXPECT_TRUE(gift->EventImage.empty());
  EXPECT_EQ(State().CountGiftsWithCards(), 0);
}

TEST_F(GiftStateTest, AGiftIsClaimedOnceAtATimeAndLeavesWithThePush) {
  server.Push(Update{.giftsAdded = {{.id = "a", .sentTime = 1}}});
  const Ref<Gift> gift = State().Gifts["a"];
  world.game.Refuse<Server::ClaimGift>();
  State().ClaimGift(gift);
  // The second call falls while the gift is busy and must send nothing, which the Take below
  // confirms.
  State().ClaimGift(gift);
  EXPECT_EQ(server.Next<Server::ClaimGift>().giftId, "a");
  EXPECT_TRUE(Until([&] { return !gift->NetworkBusy; }));
  EXPECT_FALSE(world.game.Take<Server::ClaimGift>());
  // A refused claim leaves the gift where it was, free to be claimed again.
  EXPECT_THAT(Inbox(), ElementsAre("a"));

  world.game.Hold<Server::ClaimGift>();
  State().ClaimGift(gift);
  // The claim needs some frames to reach the server before the connection is cut.
  Frames(5);
  world.game.Cut();
  EXPECT_TRUE(Until([&] { return !gift->NetworkBusy; }));
  EXPECT_EQ(DialogSystem::PageCount(), 2) << "of the refusal, and that the answer was lost";
}

TEST_F(GiftStateTest, TheBadgeFollowsWhatExpires) {
  server.Push(Update{.giftsAdded = {{.id = "soon", .expiryTime = In(60)}, {.id = "stays"}}});
  EXPECT_EQ(Badge(), 2);
  // Badge() reads a number kept by NotificationState, so after the clock has moved the model gets
  // frames in which to count again.
  Skip(61);
  Frames(62, 1);
  EXPECT_EQ(Badge(), 1);
}

}  // namespace
