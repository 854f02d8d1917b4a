/*
 * Wraps the network's plug-in, whose answers come later through the On... methods and do not say
 * which request they belong to. So each request waits in a queue, and an answer takes the oldest
 * one. A login passes through two queues: LogIn, then VerifyLogIn, which checks the user and asks
 * for the profile, then OnProfileAnswered, which fills Name and Email and reports success. An
 * invitation logs in first if nobody is logged in. Events and purchases wait for no answer.
 */
#include "diagnostics/native/FacebookPlugin.h"

#include <deque>

#include "engine/language/JsonValue.h"
#include "engine/objects/Members.h"
#include "engine/platform/Settings.h"

MEMBERS(FacebookPlugin, OnInitialised, OnLogInAnswered, OnProfileAnswered, OnAppRequestAnswered)

Global<std::string> FacebookPlugin::Name, FacebookPlugin::Email;

namespace {

using ErrorCode = FacebookPlugin::ErrorCode;

const NativeClass Sdk("com.keldra.ashenreach3.marketing.SocialNetwork");
const NativeClass EventClass("com.keldra.ashenreach3.marketing.Event");

struct LogInRequest {
  std::string expectedUserId;
  Callback<void()> onSuccess;
  FacebookPlugin::Cancelled onCancel;
  bool loggedOut = false;  // since it was sent
};
struct InviteRequest {
  FacebookPlugin::Invited onSuccess;
  FacebookPlugin::Cancelled onCancel;
};

/// What the plug-in has not answered yet; it does so in order.
struct Unanswered {
  std::deque<LogInRequest> logIns, profiles;
  std::deque<InviteRequest> invites;
};
Global<Unanswered> unanswered;

template <class Request>
Request Take(std::deque<Request>& requests) {
  if (requests.empty()) return {};
  Request first = std::move(requests.front());
  requests.pop_front();
  return first;
}

void Activate() {
  Sdk.Call("activateApp");
  Sdk.Call("fetchDeferredAppLinkData");
}

void VerifyLogIn(LogInRequest request) {
  // An empty expected id accepts anyone. A wrong user is logged out again before the caller hears
  // of it, and no profile is asked for.
  if (!request.expectedUserId.empty() && request.expectedUserId != FacebookPlugin::UserId()) {
    Sdk.Call("logOut");
    request.onCancel(ErrorCode::IncorrectId);
    return;
  }
  FacebookPlugin::Name = FacebookPlugin::Email = "";
  Sdk.Call("get", "/me?fields=name,email");
  // Queued after the call, so the answer must not arrive before Call returns: Take would miss this
  // request.
  unanswered.profiles.push_back(std::move(request));
}

void AppRequest(InviteRequest request) {
  Sdk.Call("appRequest", "Come play this great game!");
  unanswered.invites.push_back(std::move(request));
}

bool EventsActive() { return Settings::Flag("facebook_EventsActive"); }

}  // namespace

void FacebookPlugin::Init() {
  // Runs at the start and at each return from a pause. Until the plug-in is initialised, Activate
  // has to wait for OnInitialised; afterwards it follows at once, so each return counts as an
  // opening.
  if (Sdk.Call<bool>("isInitialised")) {
    Activate();
  } else {
    Sdk.Call("initialise");
  }
}

void FacebookPlugin::OnInitialised() { Activate(); }

bool FacebookPlugin::IsLoggedIn() { return Sdk.Call<bool>("isLoggedIn"); }
std::string FacebookPlugin::Token() {
  return IsLoggedIn() ? Sdk.Call<std::string>("accessToken") : "";
}
std::string FacebookPlugin::UserId() { return IsLoggedIn() ? Sdk.Call<std::string>("userId") : ""; }

void FacebookPlugin::LogIn(const std::string& expectedUserId, Callback<void()> onSuccess,
                           Cancelled onCancel) {
  LogInRequest request{expectedUserId, std::move(onSuccess), std::move(onCancel)};
  if (IsLoggedIn()) return VerifyLogIn(std::move(request));
  Sdk.Call("logIn", "public_profile,email,user_friends");
  unanswered.logIns.push_back(std::move(request));
}

void FacebookPlugin::OnLogInAnswered() {
  LogInRequest request = Take(unanswered.logIns);
  // The answer itself carries no outcome, so the plug-in is asked whether anybody is logged in
  // now.
  if (IsLoggedIn()) {
    VerifyLogIn(std::move(request));
  } else {
    request.onCancel(ErrorCode::UserCancelled);
  }
}

void FacebookPlugin::OnProfileAnswered(const std::string& json) {
  LogInRequest request = Take(unanswered.profiles);
  if (request.loggedOut) return request.onCancel(ErrorCode::UserCancelled);
  const JsonValue profile = JsonValue::ParseOrNull(json);
  // A login without both a name and an e-mail field is undone, so that the user is not left logged
  // in after a reported failure.
  if (profile.Has("error") || !profile.Has("name") || !profile.Has("email")) {
    Sdk.Call("logOut");
    request.onCancel(ErrorCode::GraphResult);
    return;
  }
  Name = profile.TextOf("name").value_or("");
  Email = profile.TextOf("email").value_or("");
  request.onSuccess();
}

void FacebookPlugin::LogOut() {
  Sdk.Call("logOut");
  Name = Email = "";
  // Marked, not removed: their answers are still to come, and a missing entry would pair those
  // answers with the wrong requests.
  for (LogInRequest& request : unanswered.profiles) request.loggedOut = true;
}

void FacebookPlugin::Invite(Invited onSuccess, Cancelled onCancel) {
  InviteRequest request{std::move(onSuccess), std::move(onCancel)};
  if (IsLoggedIn()) return AppRequest(std::move(request));
  // The request is copied into the callback, as its onCancel is also needed here to report a
  // failed login. The empty id lets any user invite.
  LogIn({}, {kNoOwner, [request] { AppRequest(request); }}, request.onCancel);
}

void FacebookPlugin::OnAppRequestAnswered(const std::string& json) {
  InviteRequest request = Take(unanswered.invites);
  const JsonValue answer = JsonValue::ParseOrNull(json);
  if (answer.Has("cancelled")) return request.onCancel(ErrorCode::UserCancelled);
  if (!answer.Has("to")) return request.onCancel(ErrorCode::AppRequest);
  std::vector<std::string> userIds;
  for (const JsonValue& id : answer.ListOf("to")) {
    if (auto* text = id.As<std::string>()) userIds.push_back(*text);
  }
  request.onSuccess(userIds);
}

void FacebookPlugin::LogEvent(const std::string& eventName,
                              const VNPlugin::TelemetryParams& values) {
  if (!EventsActive()) return;
  NativeObject event = EventClass.New(eventName);
  values.AddTo(event);
  Sdk.Call("logEvent", event);
}

void FacebookPlugin::LogPurchase(float amount, const std::string& currency,
                                 const VNPlugin::TelemetryParams& values) {
  if (!EventsActive()) return;
  NativeObject event = EventClass.New("purchase");
  values.AddTo(event);
  Sdk.Call("logPurchase", ToText(amount), currency, event);
}

void FacebookPlugin::OnPause(bool paused) {
  if (!paused) Init();
}
