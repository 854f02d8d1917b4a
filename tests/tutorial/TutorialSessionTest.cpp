/*
 * Plays complete sessions against the test world and checks when a tutorial takes hold of the
 * player, when it leaves him alone, and what follows when one of its steps throws. The world's
 * player and the packets sent at login are prepared before the session starts, because the client
 * learns its phase and definitions from them. After that the tests touch widgets, let frames pass
 * and poll FTUEManager::Phase. LeadThrough() is the exception: it pushes a tutorial into a running
 * game.
 */
#include "definitions/TutorialDefinitions.h"
#include "engine/language/CRCUtils.h"
#include "enums/DailyRewards.h"
#include "enums/FTUECommandTypes.h"
#include "enums/FTUEPhaseTypes.h"
#include "enums/FTUETypes.h"
#include "protocol/Definitions.h"
#include "session/SessionTest.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/GuidedProcess.h"
#include "world/game/Players.h"

namespace {

constexpr FTUECommandTypes kFail{301};
constexpr FTUEPhaseTypes kPhase{302};

// The throw comes after a suspension, so the error rises from a resumed coroutine a frame later
// and not from the call that began the step.
Task Fail(GuidedProcess&) {
  co_await NextFrame();
  throw std::runtime_error("gate missing");
}
// Nothing names this object again: its construction alone ties kFail to Fail, so that a pushed
// command of that type runs it.
const GuidedSteps kSteps{{kFail, Fail}};

class TutorialSessionTest : public SessionTest {
 protected:
  /// In the middle of the game.
  void LeadThrough(const std::vector<Server::FTUECommandDefinition>& commands) {
    TestServer server(world.game);
    // The definitions go first, so that the phase is known when the player's record names it.
    server.Push(Server::UpdateGameDefinitions{
        .ftueTutorials = {{.type = FTUETypes::Intro,
                           .phases = {{.type = kPhase, .commands = commands}},
                           .enforced = true}}});
    // The change is made to a copy and pushed to the client only. The world's own record keeps its
    // old phase, which the next login then gets.
    Server::Player me = world.Read<Server::Player>("player");
    me.ftuePhaseType = kPhase;
    server.Push(Server::UpdatePlayerData{.players = {me}});
  }

  static FTUEPhaseTypes PhaseOf(const char* name) {
    // A phase's value is the CRC of its name, so one can be named here without an enumerator.
    return FTUEPhaseTypes(CRCUtils::GenerateInt(name));
  }
  /// With a reward that begins a tutorial.
  void LogInWithReward(FTUEPhaseTypes phase, std::vector<FTUETypes> completed) {
    Server::Player& me = world.Shared<Players>().Me();
    me.ftuePhaseType = phase;
    me.ftueTypesCompleted = std::move(completed);
    // Put at the front, so the reward's definition is sent before the rest of the initial state.
    world.initialState.insert(world.initialState.begin(), [](PacketServer::Client& client) {
      constexpr auto kTutorial = FTUETypes(CRCUtils::GenerateInt("IntroEventBoard"));
      client.Push(
          Server::UpdateGameDefinitions{.dailyRewards = {{.rewardType = DailyRewards::CityReward,
                                                          .fTUETypesOnActivate = kTutorial}}});
    });
    Start();
    ASSERT_TRUE(EntersGame());
  }
};

TEST_F(TutorialSessionTest, AnErrorIsToldAndTheGameBeginsAnew) {
  Start();
  ASSERT_TRUE(EntersGame());
  // Counted before the error, since only a higher number proves that the client has connected
  // again.
  const int login = GameServer4X::Connection()->GetClient().Openings();
  LeadThrough({{.type = kFail}});
  EXPECT_TRUE(Until([this] {
    const Handle<Text> info = TextOf("info");
    return info && info->text->find("gate missing") != std::string::npos;
  }));
  TapOnceThere("message/ok");
  EXPECT_TRUE(Until([=] { return GameServer4X::Connection()->GetClient().Openings() > login; }));
  EXPECT_TRUE(EntersGame());
  EXPECT_FALSE(FTUEManager::IsFTUEActive());
}

TEST_F(TutorialSessionTest, ARewardLeadsThePlayerOnceHeIsInTheGame) {
  LogInWithReward(FTUEPhaseTypes::None, {FTUETypes::CreatePlayer, FTUETypes::OnRails});
  const auto isLed = [] { return FTUEManager::Phase == PhaseOf("IntroEventBoardGuided"); };
  EXPECT_TRUE(Until(isLed));
  world.game.Cut();
  // The phase has to be left first. Without this wait the next check could pass on the state from
  // before the cut.
  EXPECT_TRUE(Until([&] { return !isLed(); }));
  EXPECT_TRUE(Until([&] { return isLed() && IsLoggedIn(); })) << "also when the line is back";
}

TEST_F(TutorialSessionTest, ARewardTakesNobodyFromHisFirstSteps) {
  LogInWithReward(PhaseOf("ComingHome"), {FTUETypes::CreatePlayer});
  // Nothing signals that a tutorial did not begin, so the test lets 100 frames of 0.05, five
  // seconds, go by before it looks.
  Frames(100, 0.05);
  EXPECT_EQ(FTUEManager::Phase, PhaseOf("ComingHome"));
}

// With anything but a page that he can be led to, which he is on his way to at each start.
TEST_F(TutorialSessionTest, HisFirstStepsMayBeginWithAnything) {
  // Shared with the callback below, which is installed once but reads the command anew at each
  // login. The loop can therefore swap it between starts.
  const auto first = std::make_shared<Server::FTUECommandDefinition>();
  world.Shared<Players>().Me().ftuePhaseType = kPhase;
  world.initialState.insert(world.initialState.begin(), [=](PacketServer::Client& client) {
    const Server::FTUECommandDefinition last{.type = FTUECommandTypes::WaitForPhaseComplete};
    client.Push(Server::UpdateGameDefinitions{
        .ftueTutorials = {{.type = FTUETypes::Intro,
                           .phases = {{.type = kPhase, .commands = {*first, last}}},
                           .enforced = true}}});
  });
  for (const Server::FTUECommandDefinition& one :
       {Server::FTUECommandDefinition{.type = FTUECommandTypes::OpenScene,
       .sceneName = "s_menu_no_such_page"},
        {.type = FTUECommandTypes::ShowAdvancePUD, .positionIndex = 1}}) {
    *first = one;
    StartAnew();
    EXPECT_TRUE(Reaches(Page::s_menu_city_map)) << "begins with \"" << one.sceneName << "\"";
  }
}

TEST_F(TutorialSessionTest, DevelopersCanBeginWithoutTutorials) {
  world.isNewToPlayers = true;
  // Has to be set before Start(), as the choice is made on the way into the game.
  GameSequence::SkipIntroForNewPlayer = true;
  Start();
  ASSERT_TRUE(Reaches(Page::s_menu_initial_player_info));
  TapOnceThere("avatar_card");
  TapOnceThere("start");
  EXPECT_TRUE(EntersGame());
  EXPECT_FALSE(FTUEManager::IsFTUEActive());
  EXPECT_FALSE(GameSequence::SkipIntroForNewPlayer) << "it is for one player";
}

}  // namespace
