#pragma once

#include "engine/values/Event.h"
#include "engine/values/Global.h"

namespace Server {
struct InitialDataRequestResponse;
}

/// Decides when a login may enter the game: the player's data, the answer to the request for the
/// initial data and the bundles that he needs first come in any order.
class LoginListener : public Trackable {
 public:
  /// Once in every login.
  static Global<Event<>> _onGameReadyToStart;

  LoginListener();
  /// A login begins.
  void ResetConnectionStatus();
  /// The server has kept the session: all that the player had is still there.
  void ResumeGame() { playerDataReceived_ = initialDataReceived_ = gameEntered_ = true; }
  bool IsInGame() const { return gameEntered_; }
  bool IsGameReadyToStart() const;

 private:
  void OnInitialDataRequestResponse(const Server::InitialDataRequestResponse& data);
  void OnPlayerData();
  void NotifyIfGameIsReady() const;

  bool playerDataReceived_ = false;  // or there is no player yet
  bool initialDataReceived_ = false;
  bool gameEntered_ = false;
};
