/*
 * Signs the player in, brings him to a world and renews his tokens. A start goes from the server
 * list through a token check, a refresh or a guest login to the list of worlds and the connection;
 * account logins join at that list. The callbacks of these steps belong to signIn_, which
 * CancelRetry replaces, so that a new attempt drops the answers to the last one. Failures end on
 * the login page or in a countdown to another attempt. lostWorld_ notes a world that could not be
 * joined, and keys_ the account whose world is remembered.
 */
#include "session/AuthenticationManager.h"

#include "core/StartTimes.h"
#include "diagnostics/GameFacts.h"
#include "diagnostics/telemetry/MetricsCollector.h"
#include "engine/input/Input.h"
#include "engine/objects/Members.h"
#include "engine/platform/Application.h"
#include "engine/platform/Clock.h"
#include "enums/GuiPageIdentifier.h"
#include "net/Client.h"
#include "net/GameServer4X.h"
#include "net/SessionEvents.h"
#include "protocol/Account.h"
#include "protocol/Session.h"
#include "saving/PropertyStore.h"
#include "session/GameSequence.h"
#include "session/LoadingPage.h"
#include "session/ServerURL.h"
#include "session/SocialState.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"

MEMBERS(AuthenticationManager)

using Server::CloseReason;

namespace {

// In seconds. Each full countdown makes the next one longer by one: 4, 5, 6 and so on up to 30,
// until a game is entered or the program is paused or resumed.
constexpr int kDefaultConnectionRetryWaitTime = 4, kMaxConnectionRetryWaitTime = 30;
constexpr float kProgressOfStep = 0.25f;
constexpr int kSecondsForWorld = 30;
constexpr int kMostRefusals = 3;
/// Somebody has just started the program, and its last login may still count as another device's:
/// once, or two devices would throw each other out.
constexpr double kSecondsAfterStart = 60;

ConnectionErrors ErrorOf(AuthStatus status) {
  switch (status) {
    case AuthStatus::ConnectionFailure:
      return ConnectionErrors::ConnectionFailure;
    case AuthStatus::MalformedResponse:
      return ConnectionErrors::MalformedResponse;
    case AuthStatus::ServerError:
      return ConnectionErrors::AuthServerError;
    case AuthStatus::InvalidClient:
      return ConnectionErrors::InvalidClient;
    case AuthStatus::InvalidGrant:
      return ConnectionErrors::InvalidGrant;
    case AuthStatus::InvalidRequest:
      return ConnectionErrors::InvalidRequest;
    case AuthStatus::InvalidScope:
      return ConnectionErrors::InvalidScope;
    // The statuses for a ban, an unverified or duplicate account and associated accounts land here
    // too. They have a text in MessageFor, which the logins ask first.
    default:
      return ConnectionErrors::UnknownError;
  }
}

/// The world takes nobody at the moment.
bool IsClosed(ConnectionErrors error) {
  using enum ConnectionErrors;
  return error == ServerGoingDown || error == NotAcceptingConnections ||
         error == TooManyConnections;
}

/// The world does not take this client, whatever the list says.
bool RefusesClient(ConnectionErrors error) {
  using enum ConnectionErrors;
  return error == IncompatibleVersion || error == ClientReportedWrongHash ||
         error == ClientHasIncorrectTag || error == ClientNotEnabled || error == UnknownClientBuild;
}

/// What only the player can mend. Empty where another attempt may help.
std::optional<LoginPageParameters> MessageFor(AuthStatus status) {
  using enum Strings;
  switch (status) {
    case AuthStatus::InvalidGrant:
      return {{LOGIN_ERROR, ACCOUNT_INVALID_GRANT}};
    case AuthStatus::PendingVerification:
      return {{ACCOUNT_TITLE_ERROR, LOGIN_UNVERIFIED_ACCOUNT}};
    case AuthStatus::AccountBanned:
      return {{ACCOUNT_TITLE_ERROR, ACCOUNT_BANNED_GENERIC}};
    case AuthStatus::DuplicateUsername:
      return {{ACCOUNT_TITLE_ERROR, ACCOUNT_DUPLICATE_USERNAME}};
    case AuthStatus::AccountAssociated:
    case AuthStatus::MultipleAssociated:
      return {{ACCOUNT_TITLE_INFO, ACCOUNT_MULTIPLE_ACCOUNTS}};
    default:
      return {};
  }
}

void MoveToLoginPage(GuiPageParameters parameters = {}) {
  MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_login_page, std::move(parameters)},
                         {.replaceCurrent = true});
}
void ShowOnLoginPage(const OptionallyLocalisedString& title,
                     const OptionallyLocalisedString& message) {
  MoveToLoginPage(LoginPageParameters{title, message});
}

/// The session stands, or the connection is being renewed.
bool IsInGame() {
  const Handle<ServerConnection> connection = GameServer4X::Connection();
  return connection && !connection->IsOver();
}

}  // namespace

void AuthenticationManager::OnCreate() {
  MonoSingleton::OnCreate();
  // An instance other than the one in Instance must not register, or saves and server answers
  // would be handled twice.
  if (Instance != this) return;
  // Has to exist before any request names it as the owner of its callback.
  signIn_ = std::make_unique<SignIn>();
  PropertyStore::AddSaveHandler({this, &AuthenticationManager::Save});
  PropertyStore::AddLoadHandler({this, &AuthenticationManager::Load});
  GameFacts::AuthServer = {kNoOwner,
                           [] { return std::optional<std::string>(ServerURL::ServerRoot); }};
  GameServer4X::AuthoriseAccount = {this, &AuthenticationManager::AuthoriseAccount};
  GameServer4X::_onAccountVerified += {this, [this](const Server::AccountVerified& account) {
                                         const std::string email = account.email.value_or("");
                                         AddEmailAccount(email);
                                         // The Facebook half stays as it is, so a verified e-mail
                                         // joins an existing link and does not replace it.
                                         Link({email, keys_.facebookId});
                                       }};
  GameServer4X::_onUpgradeToFacebookAccountStatus +=
      {this, [this](const Server::UpgradeToFacebookAccountStatus& answer) {
         if (answer.status != 0) return;
         AddFacebookAccount(FacebookPlugin::UserId(), FacebookPlugin::Token());
         Link({keys_.email, FacebookPlugin::UserId()});
       }};
  ServerConnection::RenewAccessToken = {this, &AuthenticationManager::RenewAccessToken};
  ServerConnection::AccessToken = {this, [this] { return AccessToken; }};
  ServerConnection::_onAccountRefused += {this, &AuthenticationManager::OnAccountRefused};
  SessionEvents::_onGameEntered += {this, &AuthenticationManager::OnGameEntered};
}

// Ends all trouble of earlier attempts: the next failure starts with the shortest wait, refusals
// count from 0, and no world is held to be lost.
void AuthenticationManager::OnGameEntered() {
  connectionRetryWaitTime_ = kDefaultConnectionRetryWaitTime;
  refusals_ = 0;
  lostWorld_ = {};
  MayChooseWorld = false;
}

void AuthenticationManager::OnUpdate() {
  // Stays set until the game server accepts a login, so a single touch in between is enough.
  if (!Input::Touches().empty() || !Input::Typed().empty()) isTouched_ = true;
}

void AuthenticationManager::OnPause(bool paused) {
  // Going away and coming back both shorten the next wait to 4 seconds, but only coming back
  // counts as a sign of the player.
  connectionRetryWaitTime_ = kDefaultConnectionRetryWaitTime;
  if (!paused) isTouched_ = true;
}

/// And not only the game that he has left open.
bool AuthenticationManager::IsPlayerHere() const {
  // The allowance for a fresh start ends with the first MultipleLogIns. At 40 seconds without a
  // touch, the first one still counts down, while a second one waits for the player.
  const bool hasJustStarted = !hasMetOther_ && Clock::RealTime() < kSecondsAfterStart;
  return (isTouched_ || hasJustStarted) && !Application::paused;
}

// Ends whatever attempt is running: answers on their way to the old SignIn are dropped with it,
// and the countdown or the watch over the world stops.
void AuthenticationManager::CancelRetry() {
  signIn_ = std::make_unique<SignIn>();
  secondTry_ = nullptr;
  waiting_.Stop();
  ConnectionRetryCountdown = 0;
  AwaitsPlayer = false;
}

void AuthenticationManager::Begin(std::function<void()> firstStep) {
  // Has to come first, as it replaces signIn_ and the first step must belong to the new one. It
  // also clears secondTry_ and stops waiting_, so whatever is to outlast it is set within the
  // step.
  CancelRetry();
  LoadingPage::MoveToPage({signIn_.get(), std::move(firstStep)});
}

void AuthenticationManager::BeginAuthentication() { Instance->Authenticate(/*again=*/false); }

// A first start passes false; a restart after an error passes true, which has the server list
// loaded anew.
void AuthenticationManager::Authenticate(bool again) {
  MetricsCollector::BeginAuthentication();
  Begin([=, this] {
    LoadingPage::SetProgress(0, Strings::LOADING_AUTHENTICATION);
    ServerURL::LoadServerList({signIn_.get(), [this] { ChooseLogin(); }}, again);
  });
}

void AuthenticationManager::ChooseLogin() {
  StartTimes::Reached(StartTimes::Stage::ServersKnown);
  // Comes before the checks of the server list, so that its absence does not stop a player who can
  // join his last world directly.
  if (IsAccessTokenValid()) return JoinLastServer();
  // Usually a known server root is enough. The list itself has to be valid only where the player
  // is about to be asked how he wants to sign in.
  const bool needsList = ShouldPrompt && !IsRefreshTokenValid();
  if (ServerURL::ServerRoot.empty() || (needsList && !ServerURL::ServerURLListValid)) {
    return ShowMessageAndRestartAuth(ConnectionErrors::NoAuthList);
  }
  if (IsRefreshTokenValid()) {
    ShowStep(Strings::LOADING_REFRESH_TOKENS);
    return SendTokenRefresh({this, &AuthenticationManager::JoinLastServer});
  }
  // Where ShouldPrompt is set this is only a question, and its success leads to the login page.
  // Otherwise it signs the guest in.
  SendGuestLogin(!ShouldPrompt);
}

void AuthenticationManager::BeginForceGuestLogin() {
  // Kept beyond this attempt, so that a restart which comes through ChooseLogin signs the guest in
  // as well and does not prompt him.
  ShouldPrompt = false;
  Begin([this] { SendGuestLogin(true); });
}

void AuthenticationManager::BeginEmailAccountLogin() {
  BeginAccountLogin(&AuthenticationManager::SendEmailAccountLogin, /*again=*/false);
}
void AuthenticationManager::BeginFacebookAccountLogin() {
  BeginAccountLogin(&AuthenticationManager::SendFacebookAccountLogin, /*again=*/false);
}

// Tries a login at most twice by itself. The first attempt uses the server list at hand and leaves
// secondTry_ for RefuseLogin; the second loads the list anew and leaves none, so that its failure
// is shown to the player.
void AuthenticationManager::BeginAccountLogin(AccountLogin login, bool again) {
  Begin([=, this] {
    ShowStep(Strings::LOADING_AUTHENTICATION);
    const auto send = [=, this] {
      (this->*login)({this, &AuthenticationManager::BeginServerListFetch}, &ShowOnLoginPage);
    };
    if (again) return ServerURL::LoadServerList({signIn_.get(), send}, again);
    // Set within the step, since Begin has cleared it just before.
    secondTry_ = [=, this] { BeginAccountLogin(login, /*again=*/true); };
    send();
  });
}

void AuthenticationManager::BeginFacebookLogin() {
  CancelRetry();
  SocialState::FacebookLogout();
  SocialState::FacebookLogin("", {signIn_.get(), [this] { BeginFacebookAccountLogin(); }}, {});
}

void AuthenticationManager::SendGuestLogin(bool force) {
  ShowStep(Strings::LOADING_AUTHENTICATION);
  MetricsCollector::SendGuestLoginRequest(force);
  // Here the old tokens go before the answer is known, while the account logins leave them alone
  // until they succeed.
  ClearTokens({.resetCredentials = true});
  AuthServer::GuestLogin(DeviceIdentifier, force,
                         {signIn_.get(), [=, this](AuthStatus status, const TokenResponse& tokens) {
                            MetricsCollector::ReceivedGuestLoginResponse(status);
                            OnGuestLogin(force, status, tokens);
                          }});
}

void AuthenticationManager::OnGuestLogin(bool force, AuthStatus status,
                                         const TokenResponse& tokens) {
  if (status == AuthStatus::Success && force) {
    Adopt(tokens, DeviceIdentifier);
    return BeginServerListFetch();
  }
  // The player chooses how to sign in.
  if (status == AuthStatus::Success) return MoveToLoginPage();
  const std::optional<LoginPageParameters> message = MessageFor(status);
  // InvalidGrant has a text as well, but a guest has typed no password that he could correct, so
  // it goes on to the countdown.
  if (message && status != AuthStatus::InvalidGrant) return MoveToLoginPage(*message);
  ShowMessageAndRestartAuth(ErrorOf(status));
}

void AuthenticationManager::SendEmailAccountLogin(Callback<void()> onSuccess, Refused onError) {
  MetricsCollector::SendAccountLoginRequest();
  // The lambda keeps the e-mail as it was sent, because Username may have changed when the answer
  // comes.
  AuthServer::GrantForEmail(
      DeviceIdentifier, Username, Password,
      {signIn_.get(), [=, this, email = *Username](AuthStatus status, const TokenResponse& tokens) {
         MetricsCollector::ReceivedAccountLoginResponse(status);
         if (status != AuthStatus::Success) {
           // Dropped only where the player has to act. After a failed connection it stays, as the
           // second attempt sends it again.
           if (MessageFor(status)) Password = "";
           return RefuseLogin(status, onError);
         }
         const bool isOther = email != keys_.email;
         AddEmailAccount(email);
         Accept(tokens, isOther, email, onSuccess);
       }});
}

void AuthenticationManager::SendFacebookAccountLogin(Callback<void()> onSuccess, Refused onError) {
  MetricsCollector::SendAccountLoginRequest();
  AuthServer::GrantForFacebook(
      DeviceIdentifier, FacebookToken, FacebookUserId,
      {signIn_.get(), [=, this](AuthStatus status, const TokenResponse& tokens) {
         MetricsCollector::ReceivedAccountLoginResponse(status);
         if (status == AuthStatus::InvalidGrant) {  // he has typed nothing that could be wrong
           return RefuseLogin(status, {kNoOwner, [=](const auto& title, const auto&) {
                                         onError(title, Strings::LOGIN_AUTHORISATION_FAILED);
                                       }});
         }
         if (status != AuthStatus::Success) return RefuseLogin(status, onError);
         AddFacebookAccount(FacebookUserId, FacebookToken);
         Accept(tokens, FacebookUserId != keys_.facebookId, FacebookUserId, onSuccess);
       }});
}

/// The present game can't go on with another account's tokens.
void AuthenticationManager::Accept(const TokenResponse& tokens, bool isOther,
                                   const std::string& key, const Callback<void()>& onSuccess) {
  // Asked before onSuccess, which may already change the connection. The disconnect comes last,
  // when the new tokens are in place.
  const bool leavesGame = isOther && IsInGame();
  Adopt(tokens, key);
  onSuccess();
  if (leavesGame) GameSequence::Instance->ManualDisconnect();
}

/// Where somebody else has played on this device does not count.
void AuthenticationManager::Adopt(const TokenResponse& tokens, const std::string& key) {
  // An account that has no world on record gives an empty address. If "a" was the last world and
  // this account's is "b" or none, both last values are emptied, and JoinLastServer then goes
  // through the list of worlds. If it is "a" too, they stay and the world is joined directly.
  GameServer4X::LastUsedServerURL = worlds_.Of(key);
  if (LastServerURL != GameServer4X::LastUsedServerURL) LastServerURL = LastServerName = "";
  UpdateAccessToken(tokens);
}

void AuthenticationManager::RememberWorld(const std::string& address) {
  // The device is a key only while neither an e-mail nor a Facebook user is known. An account with
  // both has its world stored under both, so either way of signing in finds it.
  const bool isGuest = keys_.email.empty() && keys_.facebookId.empty();
  const std::string guest = isGuest ? DeviceIdentifier : "";
  for (const std::string& key : {keys_.email, keys_.facebookId, guest}) {
    if (!key.empty()) worlds_.Set(key, address);
  }
}

/// The next guest on this device will be another one.
void AuthenticationManager::Link(Keys keys) {
  // Has to run while keys_ still holds the old account. The present world is then stored under the
  // new keys.
  ForgetWorld();
  keys_ = std::move(keys);
  RememberWorld(LastServerURL);
  PromptFromNowOn();
}

/// The tokens stay: the player may still be in the game, or go back to it.
void AuthenticationManager::RefuseLogin(AuthStatus status, const Refused& onError) {
  if (const auto message = MessageFor(status)) {
    return onError(message->LoginTitle, message->LoginMessage);
  }
  // There is none in the repeated attempt, so the error is shown and the login does not go round
  // in circles.
  if (!secondTry_) return onError(Strings::LOGIN_ERROR, InfoOf(ErrorOf(status)).message);
  RestartAfter(ErrorOf(status), secondTry_);
}

void AuthenticationManager::SendTokenRefresh(Callback<void()> onSuccess) {
  // Goes on with the tokens at hand, without a request.
  if (RecentlyGotRefreshToken()) return onSuccess();
  MetricsCollector::SendRefreshTokenRequest();
  AuthServer::RefreshTokens(
      RefreshToken, {signIn_.get(), [=, this](AuthStatus status, const TokenResponse& tokens) {
                       MetricsCollector::ReceivedRefreshTokenResponse(status);
                       if (status != AuthStatus::Success) return OnRefreshRefused(status);
                       UpdateAccessToken(tokens);
                       onSuccess();
                     }});
}

/// Who has no network for a while stays signed in. Whose login has run out has typed nothing that
/// could be wrong; the login page tells a guest how he goes on.
void AuthenticationManager::OnRefreshRefused(AuthStatus status) {
  using enum AuthStatus;
  if (status == ConnectionFailure || status == MalformedResponse || status == ServerError ||
      status == UnknownError) {
    return ShowMessageAndRestartAuth(ErrorOf(status));
  }
  const bool hasRunOut = status == InvalidGrant;
  // Asked before ClearTokens, which may change the answer.
  GuestAccountLoggedOut = hasRunOut && IsGuest();
  ClearTokens({.resetCredentials = hasRunOut});
  if (GuestAccountLoggedOut) return MoveToLoginPage();
  if (hasRunOut) {
    return ShowOnLoginPage(Strings::ACCOUNT_TITLE_INFO, Strings::LOGIN_AUTHORISATION_FAILED);
  }
  // A ban has a text of its own; InvalidClient, for one, has none and gets the general one.
  const std::optional<LoginPageParameters> message = MessageFor(status);
  ShowOnLoginPage(Strings::ACCOUNT_TITLE_ERROR,
                  message ? message->LoginMessage : Strings::ACCOUNT_CONNECTION_FAILURE);
}

void AuthenticationManager::CheckRefreshAccessToken(Callback<void(AuthStatus)> answered,
                                                    int secondsRequired) {
  // Here the callback runs before the method returns, so a caller must be ready for that;
  // otherwise it comes with the server's answer.
  if (IsAccessTokenValid(secondsRequired)) return answered(AuthStatus::Success);
  MetricsCollector::SendRefreshTokenRequest();
  RefreshSession(answered);
}

/// While the game goes on. What belongs to somebody who has signed out meanwhile is not kept.
void AuthenticationManager::RefreshSession(Callback<void(AuthStatus)> answered) {
  // Owned by the manager and not by signIn_, so a sign-in that begins meanwhile does not drop the
  // answer. Hence the check against the token that was asked with: without it, the old account's
  // tokens would replace the new ones.
  AuthServer::RefreshTokens(
      RefreshToken,
      {this, [=, this, asked = RefreshToken](AuthStatus status, const TokenResponse& tokens) {
         MetricsCollector::ReceivedRefreshTokenResponse(status);
         if (status == AuthStatus::Success && asked == RefreshToken) UpdateAccessToken(tokens);
         answered(status);
       }});
}

void AuthenticationManager::RenewAccessToken(ServerConnection::Reauthorised answer) {
  MetricsCollector::SendRefreshTokenRequest();
  // An empty answer names no reason to close the connection.
  if (RecentlyGotRefreshToken()) return answer({});
  RefreshSession({this, [=, this, asked = RefreshToken](AuthStatus status) {
                    // Somebody may have signed in since.
                    if (status == AuthStatus::Success || asked != RefreshToken) return answer({});
                    const bool isBanned = status == AuthStatus::AccountBanned;
                    // A fault of the line or the server says nothing about the account, so the
                    // tokens stay. Only a ban or InvalidGrant clears them.
                    if (!isBanned && status != AuthStatus::InvalidGrant) {
                      return answer(CloseReason::UnknownError);
                    }
                    ClearTokens({.resetCredentials = true});
                    answer(isBanned ? CloseReason::AccountBanned : CloseReason::Unauthorized);
                  }});
}

/// A game server that refuses new tokens may be at fault for a while. In the end the player has to
/// sign in anew.
void AuthenticationManager::OnAccountRefused(CloseReason reason) {
  if (reason == CloseReason::Unauthorized) {
    // The first two refusals change nothing else; the third goes on to clear the tokens, and the
    // player is prompted from then on. Entering a game sets the count back to 0.
    if (++refusals_ < kMostRefusals) return;
    PromptFromNowOn();
  }
  const bool isGone = reason == CloseReason::AccountRemoved;
  if (isGone) ForgetWorld();
  ClearTokens({.resetCredentials = isGone});
}

void AuthenticationManager::SendServerListFetch(Callback<void()> onSuccess) {
  RequestServerList(std::move(onSuccess), /*again=*/false);
}

void AuthenticationManager::RequestServerList(Callback<void()> onSuccess, bool again) {
  MetricsCollector::SendServerListRequest();
  AuthServer::ListWorlds(
      AccessToken,
      {signIn_.get(), [=, this](AuthStatus status, const std::vector<WorldServer>& worlds) {
         MetricsCollector::ReceivedServerListResponse(status);
         // The repeat passes true, so a second InvalidGrant is reported and does not lead to an
         // endless change of refresh and list.
         if (status == AuthStatus::InvalidGrant && !again) {
           return SendTokenRefresh({this, [=, this] { RequestServerList(onSuccess, true); }});
         }
         if (status != AuthStatus::Success) {
           lostWorld_ = {};  // the line may have been at fault
           return ShowMessageAndRestartAuth(ErrorOf(status));
         }
         // Stored before onSuccess, since AttemptConnectToServer picks from this list.
         WorldServerManager::WorldServers = worlds;
         WorldServerManager::ServersValidated = true;
         onSuccess();
       }});
}

void AuthenticationManager::BeginServerListFetch() {
  StartTimes::Reached(StartTimes::Stage::SignedIn);
  LoadingPage::BumpProgress(kProgressOfStep, Strings::LOADING_SERVER_LIST);
  SendServerListFetch({this, &AuthenticationManager::AttemptConnectToServer});
}

void AuthenticationManager::AttemptConnectToServer() {
  GuestAccountLoggedOut = false;
  const WorldServer* world = WorldServerManager::GetDefaultServer(LastServerName);
  if (world && MayJoinUnasked(*world)) {
    return GameSequence::Instance->ConnectToTharnumServer(world->Path, world->Name);
  }
  // From here on no world may be joined unasked. An empty list and one without a compatible world
  // each lead to a countdown and a new start; otherwise the player chooses.
  if (WorldServerManager::WorldServers.empty()) {
    return ShowMessageAndRestartAuth(ConnectionErrors::GameServerDown);
  }
  if (WorldServerManager::CountCompatibleServers() == 0) {
    return ShowMessageAndRestartAuth(ConnectionErrors::ProtocolIncompatible);
  }
  ChooseWorld();
}

/// Who can't get into his world is in another only if he wants it.
bool AuthenticationManager::MayJoinUnasked(const WorldServer& world) const {
  // Without a lost world the default one is fine. The lost one itself is tried again if it was
  // only closed or if there is no other compatible one. A different address counts only under the
  // old name: with "a" lost, a world at "b" is joined if it is called LastServerName, and else the
  // player is asked.
  if (lostWorld_.address.empty()) return true;
  if (world.Path == lostWorld_.address) {
    return lostWorld_.isClosed || WorldServerManager::CountCompatibleServers() == 1;
  }
  return world.Name == LastServerName;  // which has moved
}

void AuthenticationManager::ChooseWorld() {
  // Keeps a late answer or a countdown from taking the player off the page again.
  CancelRetry();
  MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_landing_page}, {.replaceCurrent = true});
}

void AuthenticationManager::JoinLastServer() {
  // With a lost world the list has to be fetched first, because MayJoinUnasked decides on what it
  // says.
  if (LastServerName.empty() || !lostWorld_.address.empty()) return BeginServerListFetch();
  StartTimes::Reached(StartTimes::Stage::SignedIn);
  ShowStep(Strings::LOADING_CONNECTING);
  GameSequence::Instance->ConnectToTharnumServer(LastServerURL, LastServerName);
}

void AuthenticationManager::FollowWorld() {
  CancelRetry();
  // Zero means that the world has accepted no login since this watch began; AuthoriseAccount sets
  // it.
  answeredLogin_ = 0;
  waiting_ = StartTask(WatchWorld());
}

/// One that lets nobody in for a while may have moved or be down. Whom it has taken before goes on
/// waiting for it as long as it is where it was.
Task AuthenticationManager::WatchWorld() {
  // Counts seconds without an answer. At 30, a world that has not accepted a login is left, while
  // one that has is looked up in the list. The count then starts again, so that a world which
  // stays silent is looked up every 30 seconds.
  for (int silent = 0;; ++silent) {
    if (HasWorldAnswered()) silent = 0;
    if (silent == kSecondsForWorld) {
      answeredLogin_ ? AskWhetherWorldMoved() : LeaveWorld();
      silent = 0;
    }
    co_await Seconds(1);
  }
}

bool AuthenticationManager::HasWorldAnswered() const {
  // Being connected is not enough: the login must have been accepted on this very opening. If it
  // was accepted at opening 1 and the socket has opened again, 2 is not 1, and the world counts as
  // silent until AuthoriseAccount notes the new number.
  const Client& client = GameServer4X::Connection()->GetClient();
  return client.ConnectionState() == WebSocket::State::Connected &&
         client.Openings() == answeredLogin_;
}

// Each step is the callback of the one before, so it runs from the last line upwards: the server
// list is loaded anew, the access token renewed if it has expired, and the worlds listed. The
// player stays in his world meanwhile.
void AuthenticationManager::AskWhetherWorldMoved() {
  const auto look = [this](AuthStatus status, const std::vector<WorldServer>& worlds) {
    const bool isThere = std::ranges::count(worlds, LastServerURL, &WorldServer::Path) > 0;
    const bool hasMoved = status == AuthStatus::Success && !isThere;
    // Another environment's server knows nobody from the one that is gone.
    const bool isUnknown = status == AuthStatus::InvalidGrant;
    // A failed request proves nothing, so the world is left only if a proper list lacks its
    // address or the grant is unknown. It may also have answered while the requests ran, hence the
    // last check.
    if ((hasMoved || isUnknown) && !HasWorldAnswered()) LeaveWorld();
  };
  const auto ask = [=, this](AuthStatus status) {
    // The empty list does not pass for a move, as that takes Success as well.
    if (status != AuthStatus::Success) return look(status, {});
    AuthServer::ListWorlds(AccessToken, {signIn_.get(), look});
  };
  const auto renewToken = [=, this] { CheckRefreshAccessToken({signIn_.get(), ask}, 0); };
  ServerURL::LoadServerList({signIn_.get(), renewToken}, /*anew=*/true);
}

/// The player can choose another, where there is one. One that was closed may say nothing before it
/// opens again.
void AuthenticationManager::LeaveWorld() {
  // Silence alone does not mark a world as closed, so MayJoinUnasked lets the player choose if
  // there is another compatible one. The mark is kept only for the same address.
  const bool isClosed = lostWorld_.isClosed && lostWorld_.address == LastServerURL;
  lostWorld_ = {LastServerURL, isClosed};
  GameServer4X::Connection()->ForceDisconnect(false);
}

void AuthenticationManager::ShowStep(Strings job) {
  // Keeps the progress of an earlier attempt from adding to this one's.
  LoadingPage::ResetProgress();
  LoadingPage::BumpProgress(kProgressOfStep, job);
}

void AuthenticationManager::ShowMessageAndRestartAuth(ConnectionErrors error) {
  AuthenticationManager& manager = *Instance;
  if (error != ConnectionErrors::Unverified) {
    // Only errors that concern the world itself mark it as lost. Others, such as a failed
    // connection, leave lostWorld_ as it was.
    if (IsClosed(error) || RefusesClient(error)) {
      manager.lostWorld_ = {manager.LastServerURL, IsClosed(error)};
    }
    return manager.RestartAfter(error, [] { Instance->Authenticate(/*again=*/true); });
  }
  DialogSystem::CloseAllPages();
  // This way does not go through Begin, so the running attempt has to be ended here.
  manager.CancelRetry();
  ShowOnLoginPage(Strings::ACCOUNT_TITLE_ERROR, InfoOf(error).message);
}

// Takes restart by value, because it may come from secondTry_, which Begin clears.
void AuthenticationManager::RestartAfter(ConnectionErrors error, std::function<void()> restart) {
  DialogSystem::CloseAllPages();
  // Another world is on offer only if the player's own is closed and the list last fetched has at
  // least two compatible ones.
  MayChooseWorld = lostWorld_.isClosed && WorldServerManager::CountCompatibleServers() > 1;
  Begin([=, this] { waiting_ = StartTask(CountDown(error, restart)); });
}

Task AuthenticationManager::CountDown(ConnectionErrors error, std::function<void()> restart) {
  LoadingPage::SetError(error);
  // Read before hasMetOther_ is set, or the first MultipleLogIns after a start would already find
  // the allowance used up.
  const bool isPlayerHere = IsPlayerHere();
  if (error == ConnectionErrors::MultipleLogIns) hasMetOther_ = true;
  if (error == ConnectionErrors::MultipleLogIns && !isPlayerHere) {
    AwaitsPlayer = true;
    co_await Until([this] { return IsPlayerHere(); });
    // His touch may be meant for a button, which leads elsewhere.
    co_await Until([] { return Input::Touches().empty(); });
    co_return restart();
  }
  // With a wait of 4 it shows 4, 3, 2 and 1 for a second each and restarts at 0. It has a number
  // of its own, so a pause meanwhile changes only the wait that follows.
  for (ConnectionRetryCountdown = connectionRetryWaitTime_; *ConnectionRetryCountdown > 0;
       ConnectionRetryCountdown = *ConnectionRetryCountdown - 1) {
    co_await Seconds(1);
  }
  // Has to come before restart, whose Begin stops this very task.
  connectionRetryWaitTime_ = std::min(connectionRetryWaitTime_ + 1, kMaxConnectionRetryWaitTime);
  restart();
}

/// What the game server tells of the account counts, also where the network's sign-in fails.
void AuthenticationManager::AuthoriseAccount(const Server::AuthResponse& answer,
                                             Callback<void(Server::AccountType)> done) {
  using Type = Server::AccountType;
  const Type type = answer.accountType;
  const bool hasEmail = type == Type::Full || type == Type::LinkEmail;
  const bool hasFacebook = type == Type::Full || type == Type::LinkFacebook ||
                           type == Type::FacebookPendingEmailVerification;
  // Keeps only what the account type confirms. FacebookPendingEmailVerification, for one, keeps
  // the Facebook user and leaves the e-mail empty; the address goes to PendingEmail instead.
  keys_ = {hasEmail ? answer.email : "", hasFacebook ? answer.facebookId : ""};
  if (answer.status == 0) {
    // Tells WatchWorld that the login was accepted on this opening of the connection.
    answeredLogin_ = GameServer4X::Connection()->GetClient().Openings();
    // If another device takes over later, only a new sign of the player brings this one back.
    isTouched_ = false;
    RememberWorld(LastServerURL);
  }
  // First: pages look at it when they hear of the type.
  if (!keys_.email.empty()) Username = keys_.email;
  SetAccountType(!keys_.email.empty(), !keys_.facebookId.empty());
  if (type == Type::GuestPendingVerification || type == Type::FacebookPendingEmailVerification) {
    PendingEmail = answer.email;
    SetAccountPendingVerification(true);
  }
  if (!keys_.email.empty()) AddEmailAccount(keys_.email);
  if (hasEmail || hasFacebook) PromptFromNowOn();
  if (keys_.facebookId.empty()) return done(AccountType);
  // Serves both outcomes of the Facebook login, so done is called in either case.
  auto finish = [=, this] {
    // Nobody or somebody else may be signed in on this device. The account is linked all the same.
    FacebookAccountLoggedIn = FacebookPlugin::UserId() == keys_.facebookId;
    FacebookUserId = keys_.facebookId;
    // A token of somebody else is of no use for this user. Without one, the next login expects
    // nobody in particular.
    if (!FacebookAccountLoggedIn) FacebookToken = "";
    PropertyStore::Save();
    done(AccountType);
  };
  // Who has not signed in here before throws nobody out.
  const std::string expected = FacebookToken.empty() ? "" : FacebookUserId;
  SocialState::FacebookLogin(expected, {signIn_.get(), finish}, {signIn_.get(), finish});
}
