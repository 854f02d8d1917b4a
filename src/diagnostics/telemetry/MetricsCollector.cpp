/*
 * Turns moments of starting, logging in, downloading and connecting into named telemetry events
 * with keys and values. Each method puts its parameters together and leaves the event in the queue
 * of Analytics, so none of them waits for the native plug-in. No state is kept here: nothing
 * checks the order of calls or pairs a request with its response, which is up to the callers.
 */
#include "diagnostics/telemetry/MetricsCollector.h"

#include "diagnostics/CrashReporter.h"
#include "diagnostics/GameFacts.h"
#include "diagnostics/VNBuildConfiguration.h"
#include "diagnostics/telemetry/Analytics.h"
#include "engine/platform/Application.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/values/TypeName.h"
#include "protocol/Session.h"

using Server::AccountType;
ENUM_MEMBERS(AccountType, Guest, GuestPendingVerification, Full, LinkEmail, LinkFacebook,
             FacebookPendingEmailVerification)

namespace {

// FormatArgument lets one list mix texts, numbers, flags and enumeration members. The keys are
// string literals, so the bare pointers stay valid.
struct Parameter {
  const char* key;
  FormatArgument value;
};

// Adds the parameters in the order of the list; without a list the event goes out with its name
// alone.
void Send(const char* event, std::initializer_list<Parameter> parameters = {}) {
  VNPlugin::TelemetryParams all;
  for (const auto& [key, value] : parameters) all.Add(key, value);
  VNPlugin::Analytics::SendTelemetryEvent(event, std::move(all));
}

// Two digits after the point, as text: 75.5 becomes "75.50". Both the boot time and the download
// durations go out in this form.
std::string InSeconds(double seconds) { return ToText(seconds, "F2"); }

}  // namespace

void MetricsCollector::Boot() {
  // The memory figures are those of the moment of this call. "ui_navigation" sends the same three
  // keys, so later values can be compared with these. Mind the names: "usedHeapSize" is the memory
  // in use, "monoUsedSize" the heap in use.
  Send("boot", {{"buildVersion", Application::version},
                {"buildCode", CrashReporter::GetAppBuildCode()},
                {"buildConfig", VNBuildConfiguration::Build(VNBuildConfiguration::Current)},
                {"deviceModel", Device::facts.model},
                {"deviceType", Device::facts.kind},
                {"systemMemorySize", Device::facts.memoryMegabytes},
                {"operatingSystem", Device::facts.operatingSystem},
                {"monoHeapSize", Device::HeapReserved()},
                {"usedHeapSize", Device::MemoryInUse()},
                {"monoUsedSize", Device::HeapInUse()}});
}

void MetricsCollector::GameplayStarted(bool completedFTUE) {
  // The boot time is the clock's reading at this call, not a difference between two times, so
  // calling later reports a longer boot.
  Send("gameplayStarted",
       {{"completedFTUE", completedFTUE}, {"bootTime", InSeconds(Clock::RealTime())}});
}

// Event names mix two spellings, "application_paused" and "beginAuth". They are the names the
// service knows, so making them alike would split the data.
void MetricsCollector::ApplicationPaused() { Send("application_paused"); }
void MetricsCollector::ApplicationResumed() { Send("application_resumed"); }
void MetricsCollector::ApplicationLaunchedFromPushNotification() {
  Send("application_launched_from_push_notification");
}

void MetricsCollector::BeginAuthentication() { Send("beginAuth"); }
void MetricsCollector::SendGuestLoginRequest(bool force) {
  Send("guestLoginRequest", {{"force", force}});
}
// Success and failure go out as the same event and differ only in the status. The other login,
// token and server list responses work alike.
void MetricsCollector::ReceivedGuestLoginResponse(const FormatArgument& status) {
  Send("guestLoginResponse", {{"status", status}});
}
void MetricsCollector::SendAccountLoginRequest() { Send("accountLoginRequest"); }
void MetricsCollector::ReceivedAccountLoginResponse(const FormatArgument& status) {
  Send("accountLoginResponse", {{"status", status}});
}
// Nothing in this event or its response ties the two together; only their order tells which answer
// belongs to which request.
void MetricsCollector::SendRefreshTokenRequest() { Send("refreshTokenRequest"); }
void MetricsCollector::ReceivedRefreshTokenResponse(const FormatArgument& status) {
  Send("refreshTokenResponse", {{"status", status}});
}
void MetricsCollector::SendServerListRequest() { Send("serverListRequest"); }
void MetricsCollector::ReceivedServerListResponse(const FormatArgument& status) {
  Send("serverListResponse", {{"status", status}});
}
// Sent for false as well, so a player who declines is reported too. The key is "subscribed",
// unlike the parameter's name.
void MetricsCollector::SendRequestNewsletter(bool request) {
  Send("requestNewsletter", {{"subscribed", request}});
}

// Fills the parameters itself instead of going through Send, with the same result. The three
// server names are read from GameFacts at this moment, so they have to be set before the call.
void MetricsCollector::EnteredGame(AccountType accountType, const std::string& sessionId) {
  VNPlugin::TelemetryParams parameters;
  parameters.Add("accountType", accountType);
  parameters.Add("serverSessionId", sessionId);
  parameters.Add("authServer", GameFacts::AuthServer());
  parameters.Add("gameServer", GameFacts::GameServer());
  parameters.Add("chatServer", GameFacts::ChatServer());
  VNPlugin::Analytics::SendTelemetryEvent("enteredGame", std::move(parameters));
}

void MetricsCollector::DownloadStarted(const std::string& downloadPath, bool firstTime) {
  Send("download_started", {{"path", downloadPath}, {"firstTime", firstTime}});
}
void MetricsCollector::BundleDownload(const std::string& bundleName) {
  Send("bundle_downloaded", {{"name", bundleName}});
}
void MetricsCollector::PriorityDownloadComplete(int bundlesDownloaded, int totalBundles,
                                                TimeSpan duration) {
  // TotalSeconds is the whole span, not its seconds part: 1 minute 15.5 seconds gives "75.50", not
  // "15.50".
  Send("priority_download_complete", {{"bundlesDownloaded", bundlesDownloaded},
                                      {"totalBundles", totalBundles},
                                      {"duration", InSeconds(duration.TotalSeconds())}});
}
// Unlike the priority download, this one also tells a status, so its end can be reported whatever
// the outcome, with the counts showing how far it came.
void MetricsCollector::FullDownloadComplete(const FormatArgument& status, int bundlesDownloaded,
                                            int totalBundles, TimeSpan duration) {
  Send("full_download_complete", {{"bundlesDownloaded", bundlesDownloaded},
                                  {"totalBundles", totalBundles},
                                  {"duration", InSeconds(duration.TotalSeconds())},
                                  {"status", status}});
}

// This and the two methods below may run on any thread because they work on local values and the
// queue they put the event into is locked.
void MetricsCollector::ConnectedToServer(const FormatArgument& type) {
  Send("server_connect", {{"type", type}});
}
void MetricsCollector::DisconnectedFromServer(const FormatArgument& type, int closeCode,
                                              const std::string& message) {
  // The connection's close code goes out under the key "errCode".
  Send("server_disconnect", {{"type", type}, {"errCode", closeCode}, {"message", message}});
}
void MetricsCollector::ServerConnectionError(const FormatArgument& type,
                                             const std::exception& error) {
  // The reference is to a polymorphic type, so typeid gives the class that was really thrown, not
  // std::exception. The text is that class's name, a colon and the message.
  Send("server_error",
       {{"type", type}, {"exception", TypeName(typeid(error)) + ": " + error.what()}});
}
