#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "texts/OptionallyLocalisedString.h"
#include "ui/pages/GuiPageContent.h"

struct Benefit;
enum class Broadcasts : std::int32_t;
namespace Server {
struct UpgradeAccountStatus;
struct UpgradeToFacebookAccountStatus;
}  // namespace Server

/// For s_menu_account_management: what went wrong with the registration, if anything did.
struct AccountManagementPageParameters {
  OptionallyLocalisedString RegisterError;

  /// Every message is one of its own.
  bool operator==(const AccountManagementPageParameters&) const { return false; }
};

/// Shows what the player's account is linked to, and signs him in to either of the two, or out.
class AccountManagementPage : public GuiPageContent {
 public:
  Broadcasts registerBroadcast;  ///< what it tells of is what registering brings

  Bindable<bool> AccountTypeIsEmail, AccountEmailLoggedIn, EmailIsPendingVerification;
  Bindable<std::string> AccountEmail;
  Bindable<bool> AccountTypeIsFacebook, FacebookLoggedIn;
  Bindable<std::string> FacebookName, FacebookEmail;
  /// Signing in with the network or linking it has begun, and isn't answered.
  Bindable<bool> NetworkBusy, FacebookIsPendingVerification;
  Bindable<std::vector<Ref<Benefit>>> RegistrationBenefits;

  AccountManagementPage();
  /// Opens the page of the player's account: this one, or GuestLoginPage until it is a full one.
  static void Open();

  void ShowRegistrationGift();
  void Register();  // with an e-mail address
  void LoginEmailAccount();
  void LogoutEmailAccount();
  void LoginFacebookAccount();
  void LogoutFacebookAccount();
  void RegisterFacebook();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;

 private:
  void Refresh();
  void PopulateRegistrationBenefits();
  void LogOut(bool isFacebook);
  void OnFacebookFailed();
  void OnRegistered(const Server::UpgradeAccountStatus& answer);
  void OnLinked(const Server::UpgradeToFacebookAccountStatus& answer);
  void OnAccountVerified();
};
