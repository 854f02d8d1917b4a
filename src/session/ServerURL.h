#pragma once

#include "core/MonoSingleton.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"

class PropertyList;
class WebResponse;

/// Where the authentication server and the forum are. There may be several of them, called
/// environments: a list on the web names them, the device keeps a copy of it, and the player stays
/// with the one that he has been in.
class ServerURL : public MonoSingleton<ServerURL> {
 public:
  static Global<std::string> ServerRoot;  // of the authentication server
  static Global<std::string> ForumServerUrl;
  static Global<std::string> CurrentEnvironment;
  /// What gives tokens, and what sends mails to those who have forgotten their password.
  static std::string VN4XAuthenticationServer() { return ServerRoot + "/auth/token"; }
  static std::string VN4XForgotPasswordServer() { return ServerRoot + "/account/forgot"; }

  /// Chooses the environment, then goes on. That waits for the web where the device has no list, or
  /// where nobody was reached by it: `anew`. Otherwise a newer one counts as soon as it is there.
  /// Only who has waited for a list leaves an environment that is gone from it, for the default
  /// one.
  static void LoadServerList(Callback<void()> loaded, bool anew = false);
  /// False where there is neither a copy of the list nor a new one.
  static Global<bool> ServerURLListValid;

  /// The player is signed out after a change of the environment.
  static void RebootAuthentication();
  static Global<Event<>> _onURLsChanged;

 protected:
  void OnCreate() override;

 private:
  void Save(PropertyList& properties);
  void Load(const PropertyList& properties, bool isNewFile);
};
