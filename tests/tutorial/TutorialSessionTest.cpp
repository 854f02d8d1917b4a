#include "definitions/TutorialDefinitions.h"
#include "enums/FTUECommandTypes.h"
#include "enums/FTUEPhaseTypes.h"
#include "enums/FTUETypes.h"
#include "protocol/Definitions.h"
#include "session/SessionTest.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/GuidedProcess.h"

namespace {

constexpr FTUECommandTypes kFail{301};
constexpr FTUEPhaseTypes kPhase{302};

Task Fail(GuidedProcess&) {
  co_await NextFrame();
  throw std::runtime_error("gate missing");
}
const GuidedSteps kSteps{{kFail, Fail}};

class TutorialSessionTest : public SessionTest {
 protected:
  /// In the middle of the game.
  void LeadThrough(const std::vector<Server::FTUECommandDefinition>& commands) {
    TestServer server(world.game);
    server.Push(Server::UpdateGameDefinitions{
        .ftueTutorials = {{.type = FTUETypes::Intro,
                           .phases = {{.type = kPhase, .commands = commands}},
                           .enforced = true}}});
    Server::Player me = world.Read<Server::Player>("player");
    me.ftuePhaseType = kPhase;
    server.Push(Server::UpdatePlayerData{.players = {me}});
  }
};

TEST_F(TutorialSessionTest, AnErrorIsToldAndTheGameBeginsAnew) {
  Start();
  ASSERT_TRUE(EntersGame());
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

TEST_F(TutorialSessionTest, DevelopersCanBeginWithoutTutorials) {
  world.isNewToPlayers = true;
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
