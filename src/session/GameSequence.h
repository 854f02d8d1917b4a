#pragma once

#include "core/MonoSingleton.h"

namespace Server {
enum class CloseReason : std::int32_t;
}

/// Leads every new connection to the game server through the login:
///
///   AuthRequest         ->
///                       <- AuthResponse
///   AssetListRequest    ->
///                       <- AssetList
///   SyncClocks          ->
///   RequestInitialData  ->
///                       <- the player's data
///
/// Once the server has taken the last request, all other messages may go.
class GameSequence : public MonoSingleton<GameSequence> {
 protected:
  void OnCreate() override;

 private:
  void OnSocketOpen();
  void OnAuthorised();
  void RequestInitialData();
  void HandleDataRequestCallback(int messageId, int status);
  void OnUnrecoverableDisconnect(Server::CloseReason reason);

  bool gameEntered_ = false;              // in this session
  bool minimalReconnectAllowed_ = false;  // the server still has the state of the last login
};
