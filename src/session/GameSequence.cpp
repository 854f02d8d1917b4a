/*
 * Drives a session with the game server from the open socket into the game and out again. The open
 * socket is answered with a request for authorisation; that leads to the asset list, then to the
 * request for the initial data, and the login listener's signal at last to a tutorial or the
 * starting page. Flags carry over between these steps whether the player was let in, is being
 * made, or may reconnect without all data. Whoever leaves on purpose notes his way before the
 * connection ends, and the disconnect handler follows it; without such a note the disconnect is
 * shown as an error.
 */
#include "session/GameSequence.h"

#include <algorithm>

#include "assets/BundleDownload.h"
#include "core/ResourceUtils.h"
#include "core/StartTimes.h"
#include "definitions/GameDefinitions.h"
#include "definitions/TutorialDefinitions.h"
#include "diagnostics/ApplicationUtils.h"
#include "diagnostics/VNOutput.h"
#include "diagnostics/native/EventTrackerPlugin.h"
#include "diagnostics/native/NativePlugin.h"
#include "diagnostics/native/Plugin.h"
#include "diagnostics/telemetry/MetricsCollector.h"
#include "engine/objects/Members.h"
#include "engine/platform/Application.h"
#include "engine/platform/Device.h"
#include "engine/platform/Settings.h"
#include "enums/FTUEPhaseTypes.h"
#include "enums/FTUETypes.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/HeroAvatars.h"
#include "model/chat/ChatState.h"
#include "model/map/MapFacts.h"
#include "model/player/PlayerState.h"
#include "net/Client.h"
#include "net/GameServer4X.h"
#include "net/ServerTime.h"
#include "net/SessionEvents.h"
#include "protocol/Account.h"
#include "protocol/ProtoHash.h"
#include "protocol/Session.h"
#include "saving/PropertyStore.h"
#include "session/AuthenticationManager.h"
#include "session/LoadingPage.h"
#include "texts/Language.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/TutorialFacts.h"

MEMBERS(GameSequence, initialPlayerConnectionPage, allowedReconnectionPages)

Global<bool> GameSequence::SkipIntroForNewPlayer;
Global<Event<>> GameSequence::_onOrdersDropped;

namespace {

using Login = GameServer4X::Login;
using Server::CloseReason;
using Server::StatusCode;

constexpr double kSecondsBeforeReconnect = 5;

/// East of UTC is positive.
int TimezoneOffsetMinutes() {
  // Both values are the same moment: where 12:00 UTC is 14:00 on the local clock, the result is
  // 120.
  DateTime now = ServerTime::CurrentTime();
  return int((now.ToLocalTime() - now).TotalMinutes());
}

/// What the player is told when the server ends the connection with this code.
ConnectionErrors ErrorOf(CloseReason reason) {
  using enum ConnectionErrors;
  // The position is the only link between the two enumerations, so the entries must keep the order
  // of the close codes, beginning with UnknownError.
  static constexpr ConnectionErrors kErrors[] = {UnknownError,
                                                 IncompatibleVersion,
                                                 Unauthorized,
                                                 Unverified,
                                                 MultipleLogIns,
                                                 ServerGoingDown,
                                                 NotAcceptingConnections,
                                                 AccountRemoved,
                                                 AccountBanned,
                                                 AccountOverride,
                                                 TooManyConnections,
                                                 ClientReportedWrongHash,
                                                 ClientHasIncorrectTag,
                                                 ClientNotEnabled,
                                                 UnknownClientBuild};
  // The subtraction is unsigned: a code below the first wraps round to a huge index, and so the
  // one bounds check catches it as well as a code beyond the 15 entries. Both become UnknownError.
  std::size_t index = std::size_t(reason) - std::size_t(CloseReason::UnknownError);
  return index < std::size(kErrors) ? kErrors[index] : UnknownError;
}

bool IsLoadingPageOpen() {
  return MenuSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_menu_loading_page;
}

/// For good.
void EndConnections() {
  for (const Handle<ServerConnection>& connection :
       {GameServer4X::Connection(), ChatState::Connection()}) {
    // Either handle may be empty, and a connection that is over is left alone. False rules out the
    // reconnect that DelayedReconnect asks for with true.
    if (connection && !connection->IsOver()) connection->ForceDisconnect(false);
  }
}

void MoveToStart(GuiPageIdentifier page) {
  // Dialogs have been held back since the data were requested. They are let go only when the page
  // is shown, so that none opens during the change.
  MenuSystem::MoveToPage({page},
                         {.replaceCurrent = true, .whenShown = {kNoOwner, [] {
                                                                  MenuSystem::FlattenMenuStack();
                                                                  DialogSystem::SetReady(true);
                                                                }}});
}

void MoveToLoginPage() {
  MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_login_page}, {.replaceCurrent = true});
}

void TrackUpgrade(int status) {
  // Both upgrade answers end in the same event, and only when their status counts as handled.
  if (IsHandled(status)) EventTrackerPlugin::TrackEvent(EventTrackerPlugin::Event::AccountRegistry);
}

}  // namespace

void GameSequence::OnCreate() {
  MonoSingleton::OnCreate();
  // A duplicate must not subscribe, or each event would be handled twice.
  if (Instance != this) return;
  LoadingPage::Provide();
  Handle<ServerConnection> connection = GameServer4X::Connection();
  connection->_onUnrecoverableDisconnect += {this, &GameSequence::OnUnrecoverableDisconnect};
  connection->_onSocketOpen += {this, &GameSequence::OnSocketOpen};
  connection->_onResumeReconnect += {this, &GameSequence::OnResumeReconnect};
  GameServer4X::_onSimpleStatus += {this, &GameSequence::OnSimpleStatus};
  GameServer4X::_onAuthorised += {this, &GameSequence::OnAuthorised};
  GameServer4X::_onUpgradeAccountStatus +=
      {this, [](const Server::UpgradeAccountStatus& answer) { TrackUpgrade(answer.status); }};
  GameServer4X::_onUpgradeToFacebookAccountStatus +=
      {this,
       [](const Server::UpgradeToFacebookAccountStatus& answer) { TrackUpgrade(answer.status); }};
  GameServer4X::_onInitialDataRequestResponse +=
      {this, &GameSequence::OnInitialDataRequestResponse};
  BundleDownload::_onBundlesReadyToDownload += {this, &GameSequence::OnBundlesReady};
  BundleDownload::_onPriorityDownloadComplete += {this, &GameSequence::GoOnWithNewBundles};
  // It hears of the initial data after the sequence, which begins to download what is missing.
  loginListener_ = std::make_unique<LoginListener>();
  LoginListener::_onGameReadyToStart += {this, &GameSequence::EnterGame};
  // Until a connection is interrupted there is no other page to return to; OnResumeReconnect
  // replaces this one.
  reconnectingPlayerPage_ = initialPlayerConnectionPage;
  PropertyStore::SavingFailed +=
      {this, [] {
         GeneralInfoDialog::ShowDialog({Strings::SAVING_FAILED_TITLE, Strings::SAVING_FAILED});
       }};
}

void GameSequence::ConnectToTharnumServer(const std::string& url, const std::string& name) {
  LoadingPage::MoveToPage({});
  AuthenticationManager::Instance->LastServerURL = url;
  AuthenticationManager::Instance->LastServerName = name;
  GameServer4X::Instance->Connect(url, name);
  // This comes last, because it is the connection begun just before that has to be followed.
  AuthenticationManager::Instance->FollowWorld();
}

void GameSequence::OnSocketOpen() {
  StartTimes::Reached(StartTimes::Stage::Connected);
  // A reconnect still waiting after an earlier error would cut the connection that has just
  // opened.
  delayedReconnect_.Stop();
  // The account is read anew for each opened socket, so a token that was renewed meanwhile goes
  // out with the next request.
  const AuthenticationManager& account = *AuthenticationManager::Instance;
  Server::AuthRequest request{.AccessToken = account.AccessToken,
                              .ProtoHash = std::string(Server::ProtoHash),
                              .BundleId = Application::identifier,
                              .PlatformId = ResourceUtils::GetPlatformIdentifier(),
                              .buildCode = ApplicationUtils::BuildCode(),
                              .platform = "Android",
                              .language = Language::GetLanguage(LanguagePurpose::UI),
                              .timezoneOffsetMinutes = TimezoneOffsetMinutes(),
                              .osVersion = Device::facts.operatingSystem,
                              .deviceModel = NativePlugin::GetDeviceModel(),
                              .deviceLocale = VNPlugin::Plugin::GetDeviceLocale(),
                              .deviceId = account.DeviceIdentifier,
                              .appVersion = ApplicationUtils::Version()};
  // No login is needed here, since this request is what asks for it.
  GameServer4X::Send(request, {}, Login::NotNeeded);
}

void GameSequence::OnAuthorised() {
  loginListener_->ResetConnectionStatus();
  // The sequence goes on in OnBundlesReady when the list has been dealt with.
  BundleDownload::Instance->RequestAssetList();
}

void GameSequence::OnBundlesReady() {
  // Once the data are on their way, only the download goes on.
  const int login = GameServer4X::Connection()->GetClient().Openings();
  // The number of openings tells a new connection from a repeated signal. With 2 stored and 3
  // current, the data are requested and 3 is stored; the next signal during 3 only starts the
  // download.
  if (std::exchange(loginWithData_, login) == login) {
    return BundleDownload::Instance->StartAssetBundleDownload();
  }
  StartTimes::Reached(StartTimes::Stage::AssetsReady);
  // The permission is used up here and comes back only when the server has handled the request. If
  // the line breaks in between, the next login therefore asks for everything. This must be worked
  // out before BeginAnew, which clears isLetIn_.
  const bool reconnecting = std::exchange(minimalReconnectAllowed_, false) && isLetIn_;
  // Where a player is loaded, the old game data are reset first; BeginAnew includes ExpectAllData.
  if (!reconnecting) PlayerState::me ? BeginAnew() : ExpectAllData();
  RequestInitialData(reconnecting, HeroAvatars::Default,
                     {this, &GameSequence::HandleDataRequestCallback}, Login::NotNeeded);
}

void GameSequence::CreatePlayer(HeroAvatars avatar, Callback<void()> answered) {
  // The game server knows by this one that the player wants no tutorials.
  if (std::exchange<bool>(SkipIntroForNewPlayer, false)) {
    // The setting holds the avatar as a number in text, and takes the place of the one passed in.
    avatar = HeroAvatars(std::stoi(Settings::Text("avatarWithoutTutorials")));
  }
  isLetIn_ = false;  // until the new one enters, also when a login goes before the request
  // As long as this is set and no player has arrived, EnterGame doesn't count him as let in.
  isMakingPlayer_ = true;
  // The caller hears of any answer, but only a refusal ends the making here. Otherwise the flag
  // stays until EnterGame finds the player, or the game data are reset.
  auto finish = [=, this](int, int status) {
    answered();
    if (!IsRefused(status)) return;
    isMakingPlayer_ = false;
    // RequestInitialData has held the dialogs back; they are released before the refusal is shown.
    DialogSystem::SetReady(true);
    GeneralInfoDialog::ShowDialog({Strings::ACCOUNT_TITLE_ERROR, Strings::CREATE_PLAYER_REFUSED});
  };
  // Unlike the request in OnBundlesReady, which is itself part of logging in, this one comes from
  // a page and needs a finished login.
  RequestInitialData(/*reconnecting=*/false, avatar, {this, finish}, Login::Needed);
}

void GameSequence::RequestInitialData(bool reconnecting, HeroAvatars avatar,
                                      AckHandler acknowledged, Login login) {
  DialogSystem::SetReady(false);
  ServerTime::RequestServerClockSync();
  const Server::RequestInitialData request{.language = Language::GetLanguage(LanguagePurpose::UI),
                                           .reconnect = reconnecting,
                                           .definitionsHash = GameDefinitions::Hash,
                                           .stringsHash = StringTable::Hash,
                                           .avatarId = avatar,
                                           .timezoneOffsetMinutes = TimezoneOffsetMinutes()};
  // Runs ahead of the caller's own handler. If the request is lost while the loading page is open,
  // dialogs stay held back, as the next connection asks again.
  const auto finish = [=](int messageId, int status) {
    // While the line is away, the player goes on in the game.
    if (IsLost(status) && !IsLoadingPageOpen()) DialogSystem::SetReady(true);
    acknowledged(messageId, status);
  };
  GameServer4X::Send(request, {kNoOwner, finish}, login);
}

void GameSequence::HandleDataRequestCallback(int, int status) {
  if (IsLost(status)) return;  // with its connection; the next one asks again
  // The line is there but the request wasn't handled, so there are no data to go on with. Ending
  // the connections leads to OnUnrecoverableDisconnect.
  if (!IsHandled(status)) return EndConnections();
  // From here on a later login may ask for the short reconnect, provided that the player has also
  // been let in.
  minimalReconnectAllowed_ = GameServer4X::Connection()->LoginComplete = true;
}

void GameSequence::OnInitialDataRequestResponse(const Server::InitialDataRequestResponse&) {
  BundleDownload& bundles = *BundleDownload::Instance;
  const Ref<Player>& me = PlayerState::me;
  // Without a player nothing is known of the tutorial. The empty optional keeps that apart from
  // false, which means a player who hasn't completed it.
  bundles.DetermineBundleTierForPlayer(
      me ? std::optional(me->HasCompletedTutorial(FTUETypes::OnRails)) : std::nullopt);
  bundles.StartAssetBundleDownload();
}

/// Everything that the player needs is there.
void GameSequence::EnterGame() {
  SessionEvents::_onGameEntered();
  StartTimes::Reached(StartTimes::Stage::GameEntered);
  // Three cases: with a player, the making is over and he is let in. Without one he also counts as
  // let in, on the page where he is to make one, unless the making is already under way; then
  // isLetIn_ stays false and the next login asks for all data.
  if (PlayerState::me) isMakingPlayer_ = false;
  isLetIn_ = !isMakingPlayer_;
  delayedReconnect_.Stop();  // whatever was wrong, he is in
  if (!PlayerState::me) {
    loginListener_->ResetConnectionStatus();  // the player who is made then enters, too
  } else {
    MenuSystem::home = initialPlayerConnectionPage;
    WelcomePlayer();
  }
  // A tutorial that takes the lead opens its own way into the game, so the starting page is left
  // out.
  if (!LetTutorialLead()) LoadStartingPage();
}

// Requires a loaded player, which EnterGame checks before the call.
void GameSequence::WelcomePlayer() {
  const Handle<NativePlugin> device = NativePlugin::Instance;
  if (device && device->HasReceivedPushToken()) {
    GameServer4X::Send(Server::RegisterPushToken{.pushToken = device->GetPushToken()});
    if (device->AppLaunchedFromPushNotification()) {
      MetricsCollector::ApplicationLaunchedFromPushNotification();
    }
  }
  // Add succeeds only for an id not yet noted, so entering again after a reconnect doesn't send
  // the event twice.
  if (welcomed_.Add(PlayerState::me->PlayerId)) {
    EventTrackerPlugin::TrackEvent(EventTrackerPlugin::Event::InitialLogin);
  }
}

bool GameSequence::LetTutorialLead() const {
  // Without a player the phase is that of making one, so a tutorial can lead there, too.
  const FTUEPhaseTypes phase =
      PlayerState::me ? PlayerState::me->FTUEPhase : FTUEPhaseTypes::CreatePlayer;
  const Ref<FTUETutorialDefinition> tutorial = FTUETutorialDefinition::GetTutorial(phase);
  // The order matters: Resume is called only for an enforced tutorial, and its result tells
  // whether it has taken over.
  return tutorial && tutorial->enforced && TutorialFacts::Resume(tutorial->type, phase);
}

void GameSequence::LoadStartingPage() {
  // There is no game to resume yet, so the resume event below isn't raised.
  if (!PlayerState::me) return MoveToStart(GuiPageIdentifier::s_menu_initial_player_info);
  MoveToStart(reconnectingPlayerPage_);
  SessionEvents::_onApplicationResume();
}

void GameSequence::OnSimpleStatus(const Server::SimpleStatus& status) {
  switch (status.statusCode) {
    case StatusCode::FullConnect:
      // What is still queued was meant for the state that is about to be reset, so it goes first.
      DropOrders();
      return BeginAnew();
    case StatusCode::QuickReconnect:
      return ReconnectQuickly();
    default:
      return ShowStatus(status);
  }
}

void GameSequence::DropOrders() {
  GameServer4X::Connection()->FlushSendQueue();
  _onOrdersDropped();
}

/// The server tells everything once more. What opens by itself waits until the game is entered.
void GameSequence::BeginAnew() {
  ResetGameData();
  DialogSystem::SetReady(false);
  ExpectAllData();
  LoadingPage::MoveToPage({});
}

void GameSequence::ExpectAllData() {
  GameDefinitions::LoadFromCache();
  LoadingPage::ResetProgress(Strings::ACCOUNT_VERIFYING_GAME_DATA);
}

void GameSequence::ReconnectQuickly() {
  DialogSystem::CloseUnwrittenPages();
  DialogSystem::SetReady(true);
  // Without a player there is no game that the listener could resume.
  if (PlayerState::me) loginListener_->ResumeGame();
  BundleDownload& bundles = *BundleDownload::Instance;
  // If bundles that are needed first are still missing, the player stays on the loading page, and
  // GoOnWithNewBundles leads him back when they have come.
  if (IsLoadingPageOpen() && bundles.HasDownloadedPriorityBundles()) LoadStartingPage();
  MapFacts::ReRequestVisibleArea();
  bundles.StartAssetBundleDownload();  // unless it goes on
}

/// New ones that the player needs first keep him waiting in the middle of the game.
void GameSequence::GoOnWithNewBundles() {
  // Before the game is entered this does nothing, because EnterGame opens the first page then.
  const bool isWaiting = loginListener_->IsInGame() && IsLoadingPageOpen();
  if (isWaiting && !GuiPageLoader::IsLoading()) LoadStartingPage();
}

void GameSequence::ShowStatus(const Server::SimpleStatus& status) {
  const bool isError = status.statusCode == StatusCode::InvalidRequest;
  const bool isOk = status.statusCode == StatusCode::Ok;
  // The server need not say more than that something is wrong.
  auto text = [=](const auto& record, Strings otherwise) {
    const auto told = record ? OptionallyLocalisedString(*record) : OptionallyLocalisedString();
    return told.HasContent() || isOk ? told : OptionallyLocalisedString(otherwise);
  };
  const auto info = text(status.message, Strings::GENERIC_SERVER_ERROR_MESSAGE);
  if (isError) {
    // Without debug text no empty brackets are logged: "Refused" stays as it is, and with "x7" it
    // becomes "Refused (x7)".
    const std::string debug = status.debugInfo.empty() ? "" : " (" + status.debugInfo + ")";
    VNOutput::LogError(info.ToString() + debug, "ServerError");
  }
  if (IsLoadingPageOpen()) {
    // Other statuses are not shown on the loading page; an error appears on the page itself
    // instead of in a dialog, and a reconnect follows.
    if (!isError) return;
    LoadingPage::SetError(ConnectionErrors::GameServerError,
                          info.ToString() + "\n" + status.debugInfo);
    // Two errors in quick succession thus lead to one reconnect, timed from the later.
    delayedReconnect_.Stop();
    delayedReconnect_ = StartTask(DelayedReconnect());
    return;
  }
  // The error may arrive while dialogs are held back for the initial data.
  if (isError) DialogSystem::SetReady(true);
  // The dialog can outlast its connection. If it was opened during login 3 and is closed during
  // login 4, the number differs and the new connection is kept.
  const int login = GameServer4X::Connection()->GetClient().Openings();
  auto leave = [=] {
    const Handle<ServerConnection> connection = GameServer4X::Connection();
    const bool isSameLogin = connection && connection->GetClient().Openings() == login;
    // Closing the dialog costs the connection for every status but Ok that gets here, not just for
    // InvalidRequest.
    if (!isOk && isSameLogin) connection->ForceDisconnect(false);
  };
  GeneralInfoDialog::ShowAtOnce(
      {.headingText = text(status.header, Strings::GENERIC_SERVER_ERROR_TITLE),
       .infoText = info,
       .debugText = status.debugInfo,
       .onDialogClosed = {kNoOwner, leave}});
}

// An opened socket, entry into the game or a newer error stops the wait; so do Leave and
// EndSession, which stop all tasks.
Task GameSequence::DelayedReconnect() {
  co_await Seconds(kSecondsBeforeReconnect);
  GameServer4X::Connection()->ForceDisconnect(true);
}

void GameSequence::ManualDisconnect(bool forceGuestLogin) {
  Leave(forceGuestLogin ? Leaving::AsGuest : Leaving::ToSignIn);
}

void GameSequence::LeaveForLoginPage() { Leave(Leaving::ToLoginPage); }
void GameSequence::LeaveForWorlds() { Leave(Leaving::ToWorlds); }

void GameSequence::Leave(Leaving way) {
  TutorialFacts::Leave();
  // This also ends a waiting reconnect, which would otherwise bring back the connection that is
  // being left.
  StopAllTasks();
  BundleDownload::Instance->StopAssetDownload();
  loginListener_->ResetConnectionStatus();
  AuthenticationManager::Instance->CancelRetry();
  if (!GameServer4X::Connection()->IsOver()) {
    // The way must be noted before the connections end, since OnUnrecoverableDisconnect reads it
    // to tell leaving from an error.
    leaving_ = way;
    return EndConnections();
  }
  // The connection is over, so no disconnect is to be waited for and the way is taken at once.
  // ToSignIn becomes ToLoginPage here; the other ways stay as they are.
  GoOn(way == Leaving::ToSignIn ? Leaving::ToLoginPage : way);
}

void GameSequence::GoOn(Leaving way) {
  switch (way) {
    case Leaving::No:
      return;
    case Leaving::ToSignIn:
      return AuthenticationManager::BeginAuthentication();
    case Leaving::ToLoginPage:
      return MoveToLoginPage();
    case Leaving::ToWorlds:
      return AuthenticationManager::Instance->ChooseWorld();
    case Leaving::AsGuest:
      return AuthenticationManager::Instance->BeginForceGuestLogin();
  }
}

void GameSequence::OnUnrecoverableDisconnect(CloseReason reason) {
  // Comes first in either case, so that the old session is cleared away before a new sign-in
  // begins.
  EndSession();
  if (leaving_ == Leaving::No) {
    return AuthenticationManager::ShowMessageAndRestartAuth(ErrorOf(reason));
  }
  // The exchange clears the note, or the next disconnect, unasked for, would pass for leaving
  // instead of being shown as an error.
  GoOn(std::exchange(leaving_, Leaving::No));
}

/// The next player may be another.
void GameSequence::EndSession() {
  StopAllTasks();
  DropOrders();
  // The game server's disconnect has led here, but the chat has its own connection, which may
  // still be open.
  EndConnections();
  if (ChatState::Instance) ChatState::Instance->ClearChatState();
  ResetGameData();
  // The data are gone, so the next login must not ask for the short reconnect.
  minimalReconnectAllowed_ = false;
  reconnectingPlayerPage_ = initialPlayerConnectionPage;
  GuiPageLoader::UnloadAllPages({GuiPageIdentifier::s_menu_loading_page,
                                 GuiPageIdentifier::s_menu_login_page,
                                 GuiPageIdentifier::s_dialog_general_info});
}

void GameSequence::ResetGameData() {
  // This makes the next login ask for all data even where minimalReconnectAllowed_ is still set.
  isLetIn_ = isMakingPlayer_ = false;
  MenuSystem::home = GuiPageIdentifier::None;
  loginListener_->ResetConnectionStatus();
  // One state forgets after the other: no page may look at that, or come back from behind another.
  GuiPageLoader::ReturnToLoadingPage();
  SessionEvents::_onShutdown();
}

void GameSequence::OnResumeReconnect() {
  // The open page has to be read before the return to the loading page, which replaces it.
  const GuiPageIdentifier open = MenuSystem::CurrentlyOpenPage();
  const bool mayReturn = std::ranges::count(allowedReconnectionPages, open) > 0;
  // LoadStartingPage leads back to this page; one that isn't on the list gives way to the initial
  // page.
  reconnectingPlayerPage_ = mayReturn ? open : initialPlayerConnectionPage;
  GuiPageLoader::ReturnToLoadingPage();
  DialogSystem::SetReady(false);  // until he is back
  LoadingPage::ResetProgress(Strings::LOADING_RECONNECT);
}
