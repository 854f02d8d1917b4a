/*
 * Plays the native social network class in memory, with two flags as its whole state. The calls
 * that FacebookPlugin makes arrive in AnswerForNetwork, which sends replies to its On... methods
 * by name.
 */
#include "diagnostics/native/StandInRecord.h"
#include "diagnostics/native/StandIns.h"
#include "engine/platform/Settings.h"

namespace {

constexpr const char* kClass = "com.keldra.ashenreach3.marketing.SocialNetwork";

/// Knows one user, who logs in whenever asked to, unless the setting "standIn_SocialLogin" is
/// "Cancelled".
struct Network {
  bool initialised = false, loggedIn = false;
};
Global<Network> network;

void Answer(const char* operation, const std::string& json = {}) {
  NativeBridge::Send("FacebookPlugin", operation, json);
}

NativeValue AnswerForNetwork(const std::string& method, const std::vector<NativeValue>& arguments) {
  // Plain questions return before StandInRecord::Add, so only the other calls are recorded.
  if (method == "isInitialised") return bool(network.initialised);
  if (method == "isLoggedIn") return bool(network.loggedIn);
  if (method == "accessToken") return "stand-in-token";
  if (method == "userId") return "1000001";
  StandInRecord::Add(kClass, method, arguments);
  if (method == "initialise") {
    network.initialised = true;
    Answer("OnInitialised");
  } else if (method == "logIn") {
    // An answer goes out even when the login is cancelled; FacebookPlugin learns the outcome by
    // asking isLoggedIn.
    network.loggedIn = Settings::Text("standIn_SocialLogin") != "Cancelled";
    Answer("OnLogInAnswered");
  } else if (method == "logOut") {
    network.loggedIn = false;
  } else if (method == "get") {
    Answer("OnProfileAnswered", R"({"name": "Robin Fields", "email": "robin@example.com"})");
  } else if (method == "appRequest") {
    Answer("OnAppRequestAnswered", R"({"to": ["1000002", "1000003"]})");
  }
  // Methods without a branch, such as logEvent, are recorded and get an empty value.
  return {};
}

}  // namespace

void StandIns::ProvideSocialNetwork() { NativeBridge::Provide(kClass, &AnswerForNetwork); }
