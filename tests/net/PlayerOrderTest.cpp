/*
 * Checks how long a player's order counts as open, which keeps him from giving it twice.
 * UntilAnswered opens it and returns the handler for the acknowledgement; the tests call that
 * handler with a status and then let go of it, as a connection would. Frames then pass for an
 * order that stays open a little longer.
 */
#include "net/PlayerOrder.h"

#include "core/CoroutineUtils.h"
#include "engine/objects/SceneObject.h"
#include "net/NetworkItem.h"
#include "protocol/Squads.h"
#include "support/EngineTest.h"

namespace {

class PlayerOrderTest : public EngineTest {
 protected:
  PlayerOrderTest() { SceneObject::New("utils").Add<CoroutineUtils>(); }
  ~PlayerOrderTest() override { ResetProcess(); }

  const PlayerOrder order = PlayerOrder::Of<Server::SquadQuickReturn>("s1");
};

TEST_F(PlayerOrderTest, IsOpenUntilTheNewsAreThere) {
  const struct {
    const char* name;
    int status;
    bool staysAMoment;
  } cases[] = {{"handled", 0, true}, {"refused", 5, false}, {"lost", -1, false}};
  for (const auto& [name, status, staysAMoment] : cases) {
    SCOPED_TRACE(name);
    AckHandler acknowledged = order.UntilAnswered();
    EXPECT_TRUE(order.IsOpen());
    // An order is told apart by its kind of request and by its id, so the same request for "s2"
    // and another request for "s1" are both free.
    EXPECT_FALSE(PlayerOrder::Of<Server::SquadQuickReturn>("s2").IsOpen());
    EXPECT_FALSE(PlayerOrder::Of<Server::SquadCancelAction>("s1").IsOpen());
    acknowledged(1, status);
    acknowledged = {};
    EXPECT_EQ(order.IsOpen(), staysAMoment);
    // Twelve frames of 0.05 seconds make 0.6 seconds, by which time the moment is over.
    Frames(12, 0.05);
    EXPECT_FALSE(order.IsOpen());
  }
}

/// What was bought is used at once: he has paid for one.
TEST_F(PlayerOrderTest, StaysOpenWhileItsAnswerLeadsToTheNextRequest) {
  AckHandler next;
  int changes = 0;
  // Counts only the notices at which the order is closed, so a brief gap between the two requests
  // would show here.
  PlayerOrder::Changed += {kNoOwner, [&] { changes += order.IsOpen() ? 0 : 1; }};
  AckHandler first =
      order.UntilAnswered({kNoOwner, [&](int, int) { next = order.UntilAnswered(); }});
  first(1, 0);
  first = {};
  // Five seconds are far more than the moment after an answer; what holds the order open now is
  // the second request.
  Frames(100, 0.05);
  EXPECT_TRUE(order.IsOpen());
  EXPECT_EQ(changes, 0);
  next(2, 5);
  next = {};
  EXPECT_FALSE(order.IsOpen());
  EXPECT_EQ(changes, 1);
}

TEST_F(PlayerOrderTest, ItsObjectIsBusyForAsLong) {
  auto squad = std::make_unique<NetworkItem>();
  AckHandler acknowledged = order.UntilAnswered(*squad);
  acknowledged(1, 0);
  acknowledged = {};
  EXPECT_TRUE(squad->NetworkBusy);
  Frames(12, 0.05);
  EXPECT_FALSE(squad->NetworkBusy);
  acknowledged = order.UntilAnswered(*squad);
  squad.reset();  // the server has told of another one in its place
  // The handler outlives the item it was made for and is released without a call. That alone has
  // to close the order.
  acknowledged = {};
  EXPECT_FALSE(order.IsOpen());
}

/// The page is unloaded, or its request is dropped with the session.
TEST_F(PlayerOrderTest, IsOverWithWhoeverShouldHearTheAnswer) {
  struct Page : Trackable {};
  auto page = std::make_unique<Page>();
  AckHandler acknowledged = order.UntilAnswered({page.get(), [](int, int) { FAIL(); }});
  page.reset();
  EXPECT_TRUE(order.IsOpen()) << "it is still on its way";
  // The page is gone, so its own callback must not run, but the answer still closes the order.
  acknowledged(1, 5);
  acknowledged = {};
  EXPECT_FALSE(order.IsOpen());
}

}  // namespace
