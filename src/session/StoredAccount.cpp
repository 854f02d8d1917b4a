/*
 * Keeps the account's tokens and credentials and works out its type from what it is linked to.
 * Methods that change stored values end with PropertyStore::Save; Save and Load translate between
 * the fields and their "AM_" properties. The type itself isn't stored, so it has to be set again
 * in each run. Signing out also empties the list of worlds in WorldServerManager.
 */
#include "session/StoredAccount.h"

#include "core/TimeUtils.h"
#include "engine/platform/Device.h"
#include "protocol/Session.h"
#include "saving/PropertyStore.h"
#include "session/ProtectedText.h"

using Type = Server::AccountType;

namespace {

constexpr TimeSpan kTokenRetryMinimumInterval{30 * TimeSpan::kSecond};

int CurrentEpochTime() { return int((DateTime::UtcNow() - TimeUtils::Epoch).TotalSeconds()); }

bool IsOneOf(Type type, std::initializer_list<Type> types) {
  return std::ranges::find(types, type) != types.end();
}

}  // namespace

// The token must outlast the seconds required. One that expires at 1000 with 60 required is valid
// at 939 (940 > 939), but no longer at 940.
bool StoredAccount::IsAccessTokenValid(int secondsRequired) const {
  return !AccessToken.empty() && TokenExpires - secondsRequired > CurrentEpochTime();
}

/// Where the clock was set back, nobody knows.
bool StoredAccount::RecentlyGotRefreshToken() const {
  // Negative after the clock was set back, which then counts as not recent. At 29 seconds the
  // answer is true, at 30 false.
  const TimeSpan since = DateTime::UtcNow() - lastSuccessfulRefreshTime_;
  return since >= TimeSpan() && since < kTokenRetryMinimumInterval;
}

void StoredAccount::PromptFromNowOn() {
  // The store is written only when the flag really changes, so repeated calls cost nothing.
  if (!std::exchange(ShouldPrompt, true)) PropertyStore::Save();
}

void StoredAccount::UpdateAccessToken(const TokenResponse& tokens) {
  lastSuccessfulRefreshTime_ = DateTime::UtcNow();
  AccessToken = tokens.AccessToken;
  RefreshToken = tokens.RefreshToken;
  // The server gives a duration; it is stored as a point in time, so that it still holds after a
  // restart. 3600 seconds received at 1000 become 4600.
  TokenExpires = tokens.ExpiresIn + CurrentEpochTime();
  PropertyStore::Save();
}

void StoredAccount::ClearTokens(Clearing clearing) {
  AccessToken = RefreshToken = LastServerURL = LastServerName = "";
  TokenExpires = 0;
  WorldServerManager::WorldServers.clear();
  // With this false, MayBeElsewhere answers true again until a new list has come.
  WorldServerManager::ServersValidated = false;
  if (clearing.resetCredentials) {
    Username = "";
    Password = FacebookToken = FacebookUserId = "";
    // Without credentials nobody can stay signed in, so both logouts follow from the reset.
    clearing.emailLogout = clearing.facebookLogout = true;
  }
  if (clearing.emailLogout) EmailAccountLoggedIn = false;
  if (clearing.facebookLogout) FacebookAccountLoggedIn = false;
  // Depends on the linked names, not on who is signed in: after an emailLogout alone the Username
  // stays, and the account still counts as linked to it. Must come after the reset above.
  SetAccountType(!Username->empty(), !FacebookUserId.empty());
  PropertyStore::Save();
}

void StoredAccount::SetAccountType(bool hasEmail, bool hasFacebook) {
  AccountType = hasEmail && hasFacebook ? Type::Full
                : hasEmail              ? Type::LinkEmail
                : hasFacebook           ? Type::LinkFacebook
                                        : Type::Guest;
}

void StoredAccount::RegenerateDeviceIdentifier() {
  const TimeSpan time = DateTime::UtcNow() - DateTime::Of(1601, 1, 1);
  // The time makes the identifier differ from earlier ones of the same device. It has to be saved,
  // or Load would fall back to the plain device id.
  DeviceIdentifier = Device::UniqueId() + std::to_string(time.ticks);
  PropertyStore::Save();
}

void StoredAccount::AddEmailAccount(const std::string& email) {
  // Read before the type changes. A guest, pending or not, becomes LinkEmail; an account that has
  // Facebook becomes Full.
  const bool isOnlyOne =
      IsOneOf(AccountType, {Type::Guest, Type::GuestPendingVerification, Type::LinkEmail});
  Username = email;  // first: pages look at it when they hear of the type
  EmailAccountLoggedIn = true;
  AccountType = isOnlyOne ? Type::LinkEmail : Type::Full;
  PropertyStore::Save();
}

void StoredAccount::AddFacebookAccount(const std::string& userId, const std::string& token) {
  const bool isOnlyOne = IsOneOf(AccountType, {Type::Guest, Type::LinkFacebook});
  // An address that still waits for verification keeps waiting: GuestPendingVerification becomes
  // FacebookPendingEmailVerification, whereas LinkEmail becomes Full.
  AccountType = isOnlyOne                         ? Type::LinkFacebook
                : GetAccountPendingVerification() ? Type::FacebookPendingEmailVerification
                                                  : Type::Full;
  FacebookToken = token;
  FacebookUserId = userId;
  FacebookAccountLoggedIn = true;
  PropertyStore::Save();
}

// Moves between a type and its pending form. Pending turns Guest and LinkEmail into
// GuestPendingVerification, and an account with Facebook into FacebookPendingEmailVerification.
// The way back leads to Guest or LinkFacebook, and leaves LinkEmail alone. Nothing is saved here,
// since the type isn't stored.
void StoredAccount::SetAccountPendingVerification(bool pending) {
  const bool isGuest = IsOneOf(AccountType, {Type::Guest, Type::GuestPendingVerification});
  const bool hasOnlyEmail = AccountType == Type::LinkEmail;
  if (pending) {
    AccountType = isGuest || hasOnlyEmail ? Type::GuestPendingVerification
                                          : Type::FacebookPendingEmailVerification;
  } else if (!hasOnlyEmail) {
    AccountType = isGuest ? Type::Guest : Type::LinkFacebook;
  }
}

bool StoredAccount::GetAccountPendingVerification() const {
  return IsOneOf(AccountType,
                 {Type::GuestPendingVerification, Type::FacebookPendingEmailVerification});
}

bool StoredAccount::EmailAccountValid() const {
  // The pending types are left out: an address counts only once it is verified.
  return IsOneOf(AccountType, {Type::Full, Type::LinkEmail}) && !Username->empty();
}

bool StoredAccount::FacebookAccountValid() const {
  return IsOneOf(AccountType,
                 {Type::Full, Type::LinkFacebook, Type::FacebookPendingEmailVerification});
}

void StoredAccount::Save(PropertyList& properties) {
  // The property names are the link to files already on devices; a renamed one would read as
  // missing. Tokens go through ProtectedText here and back through it in Load, so the two must
  // stay in step.
  properties.AddProperty("AM_AccessToken", ProtectedText::Protect(AccessToken));
  properties.AddProperty("AM_RefreshToken", ProtectedText::Protect(RefreshToken));
  properties.AddProperty("AM_TokenExpires", TokenExpires);
  properties.AddProperty("AM_Username", *Username);
  properties.AddProperty("AM_LastServerURL", LastServerURL);
  properties.AddProperty("AM_LastServerName", LastServerName);
  properties.AddProperty("AM_ShouldPrompt", ShouldPrompt);
  properties.AddProperty("AM_DeviceIdentifier", DeviceIdentifier);
  properties.AddProperty("AM_FacebookToken", ProtectedText::Protect(FacebookToken));
  properties.AddProperty("AM_FacebookUserId", FacebookUserId);
}

void StoredAccount::Load(const PropertyList& properties, bool) {
  AccessToken = ProtectedText::Unprotect(properties.AsString("AM_AccessToken"));
  RefreshToken = ProtectedText::Unprotect(properties.AsString("AM_RefreshToken"));
  TokenExpires = properties.AsInt("AM_TokenExpires", 0);
  Username = properties.AsString("AM_Username");
  LastServerURL = properties.AsString("AM_LastServerURL");
  LastServerName = properties.AsString("AM_LastServerName");
  ShouldPrompt = properties.AsBool("AM_ShouldPrompt", false);
  // The first start has nothing stored and takes the device's own id.
  DeviceIdentifier = properties.AsString("AM_DeviceIdentifier", Device::UniqueId());
  FacebookToken = ProtectedText::Unprotect(properties.AsString("AM_FacebookToken"));
  FacebookUserId = properties.AsString("AM_FacebookUserId");
}
