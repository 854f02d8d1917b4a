#pragma once

#include <vector>

#include "diagnostics/telemetry/TelemetryParams.h"
#include "engine/objects/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/Global.h"

/// The social network: logging in with an account there, inviting friends, and its record of what
/// players do. The network's own plug-in answers to the component on the object "FacebookPlugin".
class FacebookPlugin : public Component {
 public:
  enum class ErrorCode {
    UserCancelled,
    IncorrectId,      // somebody else is logged in
    AccountCreation,  // the game server refuses the account; told by those who ask it
    GraphResult,      // the name or the e-mail address is kept from us
    AppRequest,
  };
  using Cancelled = Callback<void(ErrorCode)>;
  using Invited = Callback<void(const std::vector<std::string>& userIds)>;

  /// Sets the plug-in up, and counts that the game was opened.
  static void Init();

  static bool IsLoggedIn();
  /// Empty while nobody is logged in.
  static std::string Token();
  static std::string UserId();
  /// Known once a login has succeeded.
  static Global<std::string> Name, Email;

  /// With an expected user, nobody else will do.
  static void LogIn(const std::string& expectedUserId, Callback<void()> onSuccess,
                    Cancelled onCancel);
  static void LogOut();
  static void Invite(Invited onSuccess, Cancelled onCancel);

  /// Both only where the setting "facebook_EventsActive" is on.
  static void LogEvent(const std::string& eventName, const VNPlugin::TelemetryParams& values);
  static void LogPurchase(float amount, const std::string& currency,
                          const VNPlugin::TelemetryParams& values);

  // The plug-in's answers.
  void OnInitialised();
  void OnLogInAnswered();
  void OnProfileAnswered(const std::string& json);
  void OnAppRequestAnswered(const std::string& json);

 protected:
  void OnPause(bool paused) override;
};
