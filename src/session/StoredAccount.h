#pragma once

#include "engine/language/DateTime.h"
#include "engine/objects/Bindable.h"
#include "session/AuthServer.h"

class PropertyList;
namespace Server {
enum class AccountType : std::int32_t;
struct AuthResponse;
}  // namespace Server

/// Who plays on this device: the tokens and credentials of the account, and what kind of account it
/// is. It begins as a guest's, and can be linked to an e-mail address, to Facebook or to both. Kept
/// from one run to the next, but for the password.
class StoredAccount {
 public:
  // For the servers; never in a log.
  std::string AccessToken, RefreshToken;
  int TokenExpires = 0;  // in seconds since 1970

  /// By this the servers know the installation. It opens a guest's account.
  std::string DeviceIdentifier;
  /// A start without tokens shows the login page, in place of playing as a guest at once.
  bool ShouldPrompt = false;
  /// For who has chosen before, or has an account that is linked: the device would open another.
  void PromptFromNowOn();
  /// The login page tells that the guest's account can be had again.
  bool GuestAccountLoggedOut = false;
  /// As far as the device knows: his account is had by it alone.
  bool IsGuest() const { return Username->empty() && FacebookUserId.empty(); }

  Bindable<std::string> Username;      // the e-mail address
  Bindable<std::string> PendingEmail;  // where he has to follow the link in the mail
  std::string Password;
  bool EmailAccountLoggedIn = false;
  /// Without a token the account is linked to that user, who has not signed in here.
  std::string FacebookToken, FacebookUserId;
  bool FacebookAccountLoggedIn = false;

  /// The world that was joined last; empty after signing out.
  std::string LastServerURL, LastServerName;

  /// Nothing until the game server has told, or somebody has signed out.
  Bindable<Server::AccountType> AccountType;

  bool IsAccessTokenValid() const { return IsAccessTokenValid(0); }
  bool IsRefreshTokenValid() const { return !RefreshToken.empty(); }
  /// Asking for others so soon after would bring nothing new.
  bool RecentlyGotRefreshToken() const;

  void UpdateAccessToken(const TokenResponse& tokens);
  /// What else to forget along with the tokens and the last world.
  struct Clearing {
    bool resetCredentials = false, emailLogout = false, facebookLogout = false;
  };
  void ClearTokens(Clearing clearing);
  void ClearTokens() { ClearTokens(Clearing()); }
  /// For the servers this is another device from now on, without an account.
  void RegenerateDeviceIdentifier();

  void AddEmailAccount(const std::string& email);
  void AddFacebookAccount(const std::string& userId, const std::string& token);
  void SetAccountPendingVerification(bool pending);
  bool GetAccountPendingVerification() const;
  bool EmailAccountValid() const;
  /// Whether or not he is signed in there.
  bool FacebookAccountValid() const;

  /// How the game server answers requests about accounts; 0 is success.
  enum class ErrorStatus {
    None = 0,
    VerificationNotGuest = 2,
    UpgradeNotGuest,
    UpgradeDuplicateEmail,
    UpgradeDuplicateFacebook,
    UpgradeDuplicateUsername,
    UpgradeNotWhiteListed,
  };

 protected:
  /// By what the account can be had.
  void SetAccountType(bool hasEmail, bool hasFacebook);
  bool IsAccessTokenValid(int secondsRequired) const;
  void Save(PropertyList& properties);
  void Load(const PropertyList& properties, bool isNewFile);

 private:
  DateTime lastSuccessfulRefreshTime_;
};
