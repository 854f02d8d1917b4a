#pragma once

#include "core/ConnectionErrors.h"
#include "core/MonoSingleton.h"
#include "model/player/SavedPlayerIds.h"
#include "net/ServerConnection.h"
#include "session/LoginListener.h"

enum class GuiPageIdentifier : std::int32_t;
enum class HeroAvatars : std::int32_t;
namespace Server {
struct InitialDataRequestResponse;
struct SimpleStatus;
}  // namespace Server

/// Leads every new connection to the game server through the login and the player into the game:
///
///   AuthRequest         ->
///                       <- AuthResponse
///   AssetListRequest    ->
///                       <- AssetList
///   SyncClocks          ->
///   RequestInitialData  ->
///                       <- the player's data
///
/// When a session ends for good, nothing of it stays, and the sign-in begins anew.
class GameSequence : public MonoSingleton<GameSequence> {
 public:
  /// Where a player starts who is not led by a tutorial.
  GuiPageIdentifier initialPlayerConnectionPage{};
  /// Where else he may go on after he was away for long.
  std::vector<GuiPageIdentifier> allowedReconnectionPages;

  /// Joins a world, behind the loading page.
  void ConnectToTharnumServer(const std::string& url, const std::string& name);
  /// Ends the session because the player wants it. What he is signed in with by then leads on; with
  /// a forced login it is a guest's account.
  void ManualDisconnect(bool forceGuestLogin = false);
  /// The same, but he chooses there how to go on, also where he is still signed in.
  void LeaveForLoginPage();
  /// He stays signed in, and chooses a world.
  void LeaveForWorlds();

  /// For a new player, once he has chosen what he looks like. The game is entered when the server
  /// has made him; `answered` follows whatever came of it.
  void CreatePlayer(HeroAvatars avatar, Callback<void()> answered);
  /// The next new player comes without tutorials.
  static Global<bool> SkipIntroForNewPlayer;
  /// Opens the page that the player starts on.
  void LoadStartingPage();

  /// What the player has asked for and the server has not heard yet does not go out any more.
  static Global<Event<>> _onOrdersDropped;

 protected:
  void OnCreate() override;

 private:
  // The login.
  void OnSocketOpen();
  void OnAuthorised();
  void OnBundlesReady();
  static void RequestInitialData(bool reconnecting, HeroAvatars avatar, AckHandler acknowledged,
                                 ServerConnection::Login login);
  void HandleDataRequestCallback(int messageId, int status);
  void OnInitialDataRequestResponse(const Server::InitialDataRequestResponse& data);
  void EnterGame();
  void WelcomePlayer();
  bool LetTutorialLead() const;

  // What the server wants in between.
  void OnSimpleStatus(const Server::SimpleStatus& status);
  static void DropOrders();
  void BeginAnew();
  static void ExpectAllData();
  void ReconnectQuickly();
  void GoOnWithNewBundles();
  void ShowStatus(const Server::SimpleStatus& status);
  Task DelayedReconnect();

  // The end, and the way back.
  enum class Leaving { No, ToSignIn, ToLoginPage, ToWorlds, AsGuest };
  void Leave(Leaving way);
  static void GoOn(Leaving way);
  void OnUnrecoverableDisconnect(Server::CloseReason reason);
  void EndSession();
  void ResetGameData();
  void OnResumeReconnect();

  std::unique_ptr<LoginListener> loginListener_;
  GuiPageIdentifier reconnectingPlayerPage_{};
  SavedPlayerIds welcomed_{"SEEN_INITIAL_LOGIN"};
  TaskHandle delayedReconnect_;

  int loginWithData_ = 0;                 // the connection on which they were asked for last
  bool minimalReconnectAllowed_ = false;  // the server still has the state of the last login
  /// All that the player needs has been there, or he has none yet and makes one. Only then does a
  /// later login go on with what the client holds.
  bool isLetIn_ = false;
  bool isMakingPlayer_ = false;  // he was asked for, and hasn't entered
  Leaving leaving_ = Leaving::No;
};
