/*
 * Checks that a state fed by the server returns to its initial value when the session shuts down,
 * and in which order listeners learn of it.
 */
#include "model/ServerStateBase.h"

#include <gmock/gmock.h>

#include "support/EngineTest.h"

namespace {

class TideState : public ServerStateBase<TideState> {
 public:
  int height = 0;
  void Ask() { SetStatus(StateStatus::Requesting); }
  void Hear(int now) {
    height = now;
    SetStatus(StateStatus::Idle);
  }

 protected:
  void ResetState() override { height = 0; }
};

class ServerStateBaseTest : public EngineTest {};

TEST_F(ServerStateBaseTest, ForgetsWhatItKnewWhenTheSessionIsOver) {
  auto& tide = SceneObject::New("states").Add<TideState>();
  std::vector<std::pair<StateStatus, int>> heard;
  // Noting the height along with each status shows which of the two changed first.
  TideState::_onStatusChanged +=
      {kNoOwner, [&](StateStatus status) { heard.emplace_back(status, tide.height); }};
  tide.Ask();
  tide.Hear(5);
  EXPECT_TRUE(tide.IsUpToDate());
  SessionEvents::_onShutdown();
  EXPECT_EQ(tide.height, 0);
  using enum StateStatus;
  // Hear stores 5 before it reports Idle, while at shutdown None is reported with 5 still there,
  // before the reset to 0.
  EXPECT_THAT(heard, testing::ElementsAre(std::pair(Requesting, 0), std::pair(Idle, 5),
                                          std::pair(None, 5)));
}

}  // namespace
