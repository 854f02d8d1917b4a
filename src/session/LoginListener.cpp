/*
 * Gathers what a login waits for and raises _onGameReadyToStart when nothing is missing any more.
 * Each handler notes its part and then checks the whole, so the order of arrival doesn't matter.
 * The flags fall only in ResetConnectionStatus, which therefore has to run before the next login;
 * once the game is entered, later player data raises nothing.
 */
#include "session/LoginListener.h"

#include "assets/BundleDownload.h"
#include "enums/FTUEPhaseTypes.h"
#include "net/GameServer4X.h"
#include "net/SessionEvents.h"
#include "protocol/Session.h"

Global<Event<>> LoginListener::_onGameReadyToStart;

LoginListener::LoginListener() {
  GameServer4X::_onInitialDataRequestResponse +=
      {this, &LoginListener::OnInitialDataRequestResponse};
  GameServer4X::_onPlayerDataUpdated += {this, &LoginListener::OnPlayerData};
  SessionEvents::_onGameEntered += {this, [this] { gameEntered_ = true; }};
  BundleDownload::_onPriorityDownloadComplete += {this, &LoginListener::NotifyIfGameIsReady};
}

void LoginListener::ResetConnectionStatus() {
  playerDataReceived_ = initialDataReceived_ = gameEntered_ = false;
}

bool LoginListener::IsGameReadyToStart() const {
  // Without an instance the answer is simply no.
  const Handle<BundleDownload> bundles = BundleDownload::Instance;
  return playerDataReceived_ && initialDataReceived_ && !gameEntered_ && bundles &&
         bundles->HasDownloadedPriorityBundles();
}

void LoginListener::OnInitialDataRequestResponse(const Server::InitialDataRequestResponse& data) {
  initialDataReceived_ = true;
  // Whoever still has to create a player has no data to wait for, so this answer counts for both.
  if (data.ftuePhaseType == FTUEPhaseTypes::CreatePlayer) playerDataReceived_ = true;
  NotifyIfGameIsReady();
}

void LoginListener::OnPlayerData() {
  playerDataReceived_ = true;
  NotifyIfGameIsReady();
}

void LoginListener::NotifyIfGameIsReady() const {
  if (IsGameReadyToStart()) _onGameReadyToStart();
}
