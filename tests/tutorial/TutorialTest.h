/*
 * A fixture for tutorials without a login: a test defines phases, puts the player into one and
 * waits until FTUEManager has entered it or a later one. A player record carries only the phase,
 * so Define() belongs before PutInto() for its commands to be found. Requests for a transition are
 * answered with the same kind of record that PutInto() pushes.
 */
#pragma once

#include "definitions/GameDefinitions.h"
#include "definitions/TutorialDefinitions.h"
#include "enums/FTUECommandTypes.h"
#include "enums/FTUEPhaseTypes.h"
#include "enums/FTUETypes.h"
#include "model/StateTest.h"
#include "net/SessionEvents.h"
#include "protocol/TutorialProgress.h"
#include "tutorial/FTUEManager.h"

/// Plays tutorials that the test makes up. The server puts the player into every phase that the
/// client asks for.
class TutorialTest : public StateTest {
 protected:
  using Types = FTUECommandTypes;
  static constexpr FTUEPhaseTypes kFirst{101}, kSecond{102}, kLast{103};

  TutorialTest() {
    for (const char* scene : {"s_gui", "tutorial"}) EXPECT_EQ(Load(scene), "");
    world.game.On<Server::RequestFTUETransitionTo>(
        [this](PacketServer::Client& client, const Server::RequestFTUETransitionTo& asked) {
          client.Push(RecordIn(asked.ftuePhaseType));
        });
    // Raised by hand, because no session runs here that would do it.
    SessionEvents::_onGameEntered();
  }

  struct Phase {
    FTUEPhaseTypes type;
    std::vector<Server::FTUECommandDefinition> commands;
  };
  // The tutorial is taken by value, so the phases are appended to a copy and the caller's
  // definition can be used again.
  static void Define(Server::FTUETutorialDefinition tutorial, const std::vector<Phase>& phases) {
    for (const auto& [type, commands] : phases) {
      tutorial.phases.push_back({.type = type, .commands = commands});
    }
    GameDefinitions::FTUETutorialDefinitions.Set(tutorial.type,
                                                 New<FTUETutorialDefinition>(tutorial));
  }

  Server::UpdatePlayerData RecordIn(FTUEPhaseTypes phase) const {
    // Starts from the stored record, so that the update differs from it in the phase alone.
    Server::Player me = world.Read<Server::Player>("player");
    me.ftuePhaseType = phase;
    return {.players = {me}};
  }
  void PutInto(FTUEPhaseTypes phase) { server.Push(RecordIn(phase)); }
  bool Enters(FTUEPhaseTypes phase) {
    return Until([=] { return FTUEManager::Phase == phase; });
  }
};
