/*
 * Copies the account's state into bindables for the page and starts linking, signing in and
 * signing out. Refresh does the copying; it runs when the page is shown, when the account type
 * changes, when a dialog closes and after most answers. NetworkBusy and
 * FacebookIsPendingVerification are raised together before anything is asked of Facebook, and each
 * way out has to lower them again. The outcome of a registration or linking arrives as a server
 * event, apart from the call that asked for it, so OnEnable has to subscribe before the buttons
 * are of use.
 */
#include "session/pages/AccountManagementPage.h"

#include "definitions/GameDefinitions.h"
#include "definitions/InterstitialDefinitions.h"
#include "diagnostics/native/FacebookPlugin.h"
#include "engine/language/CRCUtils.h"
#include "engine/objects/Members.h"
#include "enums/Broadcasts.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/StoreBundles.h"
#include "model/interstitials/BroadcastBenefits.h"
#include "model/player/Benefit.h"
#include "model/store/StoreBundleState.h"
#include "net/GameServer4X.h"
#include "protocol/Account.h"
#include "protocol/Session.h"
#include "saving/PropertyStore.h"
#include "session/AuthenticationManager.h"
#include "session/SocialState.h"
#include "session/pages/GuestLoginPage.h"
#include "session/pages/SignOut.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/MenuSystem.h"

MEMBERS(AccountManagementPage, registerBroadcast, AccountTypeIsEmail, AccountEmailLoggedIn,
        EmailIsPendingVerification, AccountEmail, AccountTypeIsFacebook, FacebookLoggedIn,
        FacebookName, FacebookEmail, NetworkBusy, FacebookIsPendingVerification,
        RegistrationBenefits, ShowRegistrationGift, Register, LoginEmailAccount, LogoutEmailAccount,
        LoginFacebookAccount, LogoutFacebookAccount, RegisterFacebook)

using enum Strings;
using Page = GuiPageIdentifier;

AccountManagementPage::AccountManagementPage() : registerBroadcast(Broadcasts::RegisterNow) {}

void AccountManagementPage::Open() {
  if (AuthenticationManager::Instance->AccountType != Server::AccountType::Full) {
    return MenuSystem::MoveToPage({Page::s_menu_guest_login});
  }
  MenuSystem::MoveToPage({Page::s_menu_account_management, AccountManagementPageParameters()});
}

void AccountManagementPage::OnEnable() {
  ListenWhileOpen(GameServer4X::_onUpgradeAccountStatus, &AccountManagementPage::OnRegistered);
  ListenWhileOpen(GameServer4X::_onUpgradeToFacebookAccountStatus,
                  &AccountManagementPage::OnLinked);
  ListenWhileOpen(GameServer4X::_onAccountVerified, &AccountManagementPage::OnAccountVerified);
  // Register and LoginEmailAccount open dialogs that hand nothing back to this page, so it reads
  // the account again whenever a dialog closes.
  ListenWhileOpen(DialogSystem::OnPageClosed, &AccountManagementPage::Refresh);
  ListenWhileOpen(AuthenticationManager::Instance->AccountType.Changed,
                  &AccountManagementPage::Refresh);
}

void AccountManagementPage::OnShow(const GuiPageParameters& parameters) {
  // A wait left over from an earlier showing would keep the page busy. Both are cleared before
  // Refresh, which reads NetworkBusy.
  NetworkBusy = FacebookIsPendingVerification = false;
  Refresh();
  // The page may be opened with other parameters, so the pointer is checked before the error is
  // read.
  const auto* told = parameters.As<AccountManagementPageParameters>();
  if (told && told->RegisterError.HasContent()) {
    GeneralInfoDialog::ShowDialog({REGISTRATION_ERROR, told->RegisterError});
  }
}

void AccountManagementPage::Refresh() {
  const AuthenticationManager& account = *AuthenticationManager::Instance;
  AccountTypeIsEmail = account.EmailAccountValid();
  AccountEmail = *account.Username;
  AccountEmailLoggedIn = account.EmailAccountLoggedIn;
  EmailIsPendingVerification = account.GetAccountPendingVerification();
  // Has to follow the assignment of AccountTypeIsEmail, which decides whether there are benefits
  // to show.
  PopulateRegistrationBenefits();
  AccountTypeIsFacebook = account.FacebookAccountValid();
  FacebookName = FacebookPlugin::Name;
  FacebookEmail = FacebookPlugin::Email;
  FacebookLoggedIn = account.FacebookAccountLoggedIn;
  // After a break of the line the login tells what came of it.
  if (AccountTypeIsFacebook && !NetworkBusy) FacebookIsPendingVerification = false;
}

void AccountManagementPage::PopulateRegistrationBenefits() {
  // The list is emptied, not left as it was, when the broadcast isn't defined or an e-mail account
  // exists already, so benefits from before a registration don't stay on the page.
  const Ref<BroadcastDefinition> offer = GameDefinitions::Broadcasts[registerBroadcast];
  RegistrationBenefits =
      offer && !AccountTypeIsEmail ? BenefitsOf(*offer) : std::vector<Ref<Benefit>>();
}

void AccountManagementPage::ShowRegistrationGift() {
  const std::string& name =
      GameDefinitions::GlobalSettingAsString(GlobalSettings::GiftRegistrationStoreBundle);
  // The setting holds a bundle's name, while the table is keyed by number; the checksum of the
  // name is that number. A name that matches no bundle ends at the null check below, and no dialog
  // opens.
  const auto gift = StoreBundles(CRCUtils::GenerateInt(name));  // the client may not name it
  const Ref<StoreBundleDefinition> bundle = StoreBundleState::Instance->StoreBundles[gift];
  if (!bundle) return;
  DialogSystem::ShowPage(
      {Page::s_dialog_promo_contents, StoreBundlePromotionDialogParameters{bundle}});
}

void AccountManagementPage::Register() { DialogSystem::ShowPage({Page::s_dialog_registration}); }

void AccountManagementPage::LoginEmailAccount() {
  // GuestLoginPage::OnShow takes true as signing in to an existing account; Register passes no
  // such parameter.
  DialogSystem::ShowPage({Page::s_dialog_email_registration, BooleanPageParameters{true}});
}

void AccountManagementPage::LogoutEmailAccount() {
  if (AccountTypeIsEmail) LogOut(/*isFacebook=*/false);
}
void AccountManagementPage::LogoutFacebookAccount() {
  if (AccountTypeIsFacebook) LogOut(/*isFacebook=*/true);
}

/// Out of one of two, the game goes on with the other.
void AccountManagementPage::LogOut(bool isFacebook) {
  AuthenticationManager& account = *AuthenticationManager::Instance;
  // With both signed in there is no question and no return to the login page. For example, with
  // isFacebook true the Facebook session ends and its flag becomes false, while
  // EmailAccountLoggedIn stays true. With only one signed in, the code goes on to the question
  // below.
  if (account.EmailAccountLoggedIn && account.FacebookAccountLoggedIn) {
    if (isFacebook) SocialState::FacebookLogout();
    (isFacebook ? account.FacebookAccountLoggedIn : account.EmailAccountLoggedIn) = false;
    PropertyStore::Save();
    return Refresh();
  }
  // Uses a copy of isFacebook and nothing of the page, so it can run without an owner after the
  // page has gone.
  auto leave = [=] {
    if (isFacebook) SocialState::FacebookLogout();
    SignOut::ToLoginPage();
  };
  auto ask = [=] { SignOut::Announce({kNoOwner, leave}); };
  // Three steps follow each other: the player agrees, ask announces the departure, and leave then
  // ends the Facebook session, if that was the one, and goes to the login page.
  ConfirmationDialog::ShowConfirm({.headingText = ACCOUNT_TITLE_LOGOUT,
                                   .infoText = ACCOUNT_LOGOUT_QUESTION,
                                   .okAction = {this, ask},
                                   .okText = ACCOUNT_TITLE_LOGOUT,
                                   .cancelText = BUTTON_STAY});
}

void AccountManagementPage::LoginFacebookAccount() {
  NetworkBusy = FacebookIsPendingVerification = true;
  // Refresh comes last because it reads NetworkBusy.
  auto finish = [this] {
    NetworkBusy = FacebookIsPendingVerification = false;
    Refresh();
  };
  // The wait ends before the message appears, so the page is usable again while the player reads
  // it.
  auto refuse = [=](const OptionallyLocalisedString& title,
                    const OptionallyLocalisedString& message) {
    finish();
    GeneralInfoDialog::ShowAtOnce({title, message});
  };
  AuthenticationManager& account = *AuthenticationManager::Instance;
  // Facebook has to sign the player in first; only then is the game's server asked. The lambda's
  // reference is to the manager itself, not to a local variable, so it still holds after this
  // method has returned.
  SocialState::FacebookLogin(account.LinkedFacebookUser(),
                             {this,
                              [=, this, &account] {
                                account.SendFacebookAccountLogin({this, finish}, {this, refuse});
                              }},
                             {this, &AccountManagementPage::OnFacebookFailed});
}

void AccountManagementPage::RegisterFacebook() {
  NetworkBusy = FacebookIsPendingVerification = true;
  // Ends only half of the wait: the request is out, but the server hasn't decided.
  // FacebookIsPendingVerification stays true through this Refresh as long as no Facebook account
  // is valid, and OnLinked lowers it.
  auto sent = [this] {
    NetworkBusy = false;
    Refresh();
  };
  SocialState::FacebookUpgradeAccount({this, sent},
                                      {this, &AccountManagementPage::OnFacebookFailed});
}

void AccountManagementPage::OnFacebookFailed() {
  // Runs when the message is closed, so the page goes on showing the wait behind it.
  auto done = [this] { NetworkBusy = FacebookIsPendingVerification = false; };
  GeneralInfoDialog::ShowAtOnce({.headingText = REGISTRATION_ERROR,
                                 .infoText = ACCOUNT_CONNECTION_FAILURE,
                                 .onDialogClosed = {this, done}});
}

void AccountManagementPage::OnLinked(const Server::UpgradeToFacebookAccountStatus& answer) {
  if (answer.status == 0) {
    // Forms still open would offer a registration that the linking has overtaken.
    CloseAccountForms();
    FacebookIsPendingVerification = false;
    Refresh();
    return GeneralInfoDialog::ShowAtOnce({REGISTER_FACEBOOK, ACCOUNT_REGISTERED});
  }
  // Only this status gets a text of its own; all others but 0 share the general failure.
  const bool isTaken = StoredAccount::ErrorStatus(answer.status) ==
                       StoredAccount::ErrorStatus::UpgradeDuplicateFacebook;
  // Drops the token and user of the refused linking once the player has closed the message, and
  // ends the wait that RegisterFacebook began.
  auto forget = [this] {
    AuthenticationManager::Instance->FacebookToken = "";
    AuthenticationManager::Instance->FacebookUserId = "";
    SocialState::FacebookLogout();
    FacebookIsPendingVerification = false;
  };
  GeneralInfoDialog::ShowAtOnce(
      {.headingText = REGISTRATION_ERROR,
       .infoText = isTaken ? ACCOUNT_REGISTER_DUPLICATE_FACEBOOK : ACCOUNT_REGISTER_FAILURE,
       .onDialogClosed = {this, forget}});
}

void AccountManagementPage::OnRegistered(const Server::UpgradeAccountStatus& answer) {
  // Refusals are passed over here; GuestLoginPage listens for the same answer.
  if (answer.status != 0) return;
  AskToVerifyEmail();
  Refresh();
}

void AccountManagementPage::OnAccountVerified() {
  GeneralInfoDialog::ShowDialog({.headingText = ACCOUNT_VERIFIED_TITLE,
                                 .infoText = ACCOUNT_VERIFIED_MESSAGE,
                                 .onDialogClosed = {this, &AccountManagementPage::Refresh}});
}
