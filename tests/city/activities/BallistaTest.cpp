// What the player does with his ballista, by touches.
#include "city/activities/BallistaDialog.h"
#include "city/alerts/BallistaNotification.h"
#include "city/buildings/BuildingPageParameters.h"
#include "model/entities/EntityState.h"
#include "net/ServerTime.h"
#include "session/SessionTest.h"

namespace {

// Runs a whole session for each test, so a touch goes through the dialog to the game server and
// its answer comes back through the entity's state.
class BallistaTest : public SessionTest {
 protected:
  // Must come first in each test, since the entity "c19" and the dialog are available only within
  // a running game.
  void Open() {
    Start();
    ASSERT_TRUE(EntersGame());
    DialogSystem::ShowPage({Page::s_dialog_ballista, BuildingParameters{Ballista()}});
    ASSERT_TRUE(Until([] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_ballista; }));
  }
  static Ref<Entity> Ballista() { return EntityState::Instance->EntitiesById["c19"]; }
  BallistaDialog& Dialog() { return The<BallistaDialog>("ballista"); }
};

TEST_F(BallistaTest, MeetsAttackersForAWhileAndRecovers) {
  Open();
  // The sign is a second observer of the same building. It must follow the change that the dialog
  // has caused without being told by it.
  auto& sign = SceneObject::New("sign").Add<BallistaNotification>();
  sign.Building = Ballista();
  ASSERT_TRUE(Until([&] { return *sign.IsReadyToActivate; })) << "somebody comes";

  TapOnceThere("begin");
  EXPECT_FALSE(UsableWidget("begin")) << "one touch is enough";
  ASSERT_TRUE(Until([this] { return *Dialog().IsActivePhase; }));
  EXPECT_FALSE(sign.IsReadyToActivate);
  EXPECT_GT(*Dialog().PhaseEndTime, *Dialog().PhaseStartTime);

  ServerTime::IsTimeSynced = false;  // the device's clock counts, which can be set
  // Five seconds past the end of the phase. No message from the server is awaited for this, so the
  // dialog has to find the recovery by the clock.
  DateTime::SetUtcNow(*Dialog().PhaseEndTime + TimeSpan::FromSeconds(5));
  ASSERT_TRUE(Until([this] { return *Dialog().IsRecoveryPhase; }));
  EXPECT_FALSE(Dialog().IsReadyToActivate);
}

TEST_F(BallistaTest, IsNotAskedAgainBeforeTheServerTellsOfIt) {
  Open();
  using Request = Server::RequestActivateBallistaInterception;
  // The handler takes the request but sends no new state of the building, so nothing tells the
  // dialog that its request has had an effect.
  world.game.On<Request>([](auto&, const auto&) {});  // says nothing of it
  TapOnceThere("begin");
  ASSERT_TRUE(Until([this] { return bool(world.game.Take<Request>()); }));
  Frames(20, 0.05);  // by now the acknowledgement has come
  EXPECT_FALSE(UsableWidget("begin"));
}

TEST_F(BallistaTest, ARefusalIsToldAndLeavesItReady) {
  Open();
  // After the refusal the button must work again, or the player could not try a second time.
  world.game.Refuse<Server::RequestActivateBallistaInterception>();
  TapOnceThere("begin");
  ASSERT_TRUE(Shows(Page::s_dialog_general_info));
  DialogSystem::CloseCurrentPage();
  EXPECT_TRUE(Until([] { return bool(UsableWidget("begin")); }));
  EXPECT_FALSE(Dialog().IsActivePhase);
}

}  // namespace
