/*
 * Brings errors to CrashLog by three ways: ReportError for those that code reports, OnHandleLog
 * for exceptions in the log, and the terminate handler for those that end the program. OnCreate
 * uploads the logs that earlier runs left, while OnEnable hooks up the listener and the handler
 * and starts the service's plug-in. Version texts come from that plug-in as well, and CrashLog
 * asks for them when it writes its headers.
 */
#include "diagnostics/CrashReporter.h"

#include "core/NetworkUtils.h"
#include "diagnostics/CrashLog.h"
#include "diagnostics/VNBuildConfiguration.h"
#include "engine/language/Format.h"
#include "engine/objects/Members.h"
#include "engine/objects/NativeClass.h"
#include "engine/objects/Scenes.h"
#include "engine/platform/Application.h"
#include "engine/platform/CallStack.h"
#include "engine/platform/Log.h"
#include "engine/platform/Settings.h"

MEMBERS(CrashReporter)

namespace {

constexpr std::string_view kCrashesPath = "api/2/apps/[APPID]/crashes/upload";

Global<std::string> cachedAppBuildCode, cachedAppVersion;

/// The service's own plug-in, which reports what crashes outside of this program's code.
const NativeClass& CrashService() {
  static const NativeClass plugin("com.keldra.ashenreach3.crashes.CrashService");
  return plugin;
}

// A failed call is logged and gives an empty text, so callers go on without the value.
std::string AskCrashService(const std::string& method) {
  try {
    return CrashService().Call<std::string>(method);
  } catch (const NativeError& error) {
    Log::Error(Format("Error calling {0}: {1}", method, error.what()));
    return {};
  }
}

// An empty text counts as not yet known: after a failed call the next one asks the plug-in again.
const std::string& Cached(std::string& text, const std::string& method) {
  if (text.empty()) text = AskCrashService(method);
  return text;
}

std::string AppId() {
  bool third = Application::identifier.find("ashenreach3") != std::string::npos;
  return Settings::Text(third ? "crashService_AppID_ashenreach3" : "crashService_AppID");
}

void StartCrashManager() {
  constexpr bool kUpdates = false, kSendsBySelf = true;
  try {
    CrashService().Call("start", NativeObject(NativeBridge::activity),
                        Settings::Text("crashService_BaseURL"), AppId(), kUpdates, kSendsBySelf);
  } catch (const NativeError& error) {
    Log::Error(Format("Error calling CrashService_StartManager: {0}", error.what()));
  }
}

std::string UploadAddress() {
  std::string path(kCrashesPath);
  // 7 is the length of "[APPID]".
  path.replace(path.find("[APPID]"), 7, AppId());
  return Settings::Text("crashService_BaseURL") + path +
         "?sdk=" + Web::Escape(AskCrashService("getSdkName")) +
         "&sdk_version=" + Web::Escape(AskCrashService("getSdkVersion"));
}

/// One at a time. What the service did not take stays for the next start.
Task SendLogsToCrashService(std::vector<std::filesystem::path> logs) {
  // Worked out once for all logs, as it asks the plug-in twice.
  std::string address = UploadAddress();
  for (const std::filesystem::path& log : logs) {
    auto form = CrashLog::CreateCrashServiceForm(log);
    // A log that can't be read is passed over and its file stays.
    if (!form) continue;
    Ref<const WebResponse> response = Web::Send({.address = address, .form = std::move(*form)});
    // Waiting here keeps the uploads one after another, and the file is deleted only after its own
    // response has succeeded.
    co_await Web::Done(response);
    std::error_code error;
    if (response->Succeeded() && !std::filesystem::remove(log, error)) {
      Log::Error("Failed to delete exception log: " + error.message());
    }
  }
}

// A frame counts by its function's name or by its source file. When VNAssert::True calls
// ReportError, both frames match, and the stack of the report can begin with the code that made
// the check.
bool IsOfReporting(std::string_view stackLine) {
  for (std::string name : {"CrashReporter", "VNOutput", "VNAssert"}) {
    if (stackLine.starts_with(name + "::")) return true;
    if (stackLine.find("(" + name + ".cpp:") != stackLine.npos) return true;
  }
  return false;
}

/// The stack of a report, from the one who reports on.
std::string ReportersStack() {
  std::string stack = CallStack::Here();
  while (IsOfReporting(std::string_view(stack).substr(0, stack.find('\n')))) {
    stack.erase(0, stack.find('\n') + 1);
  }
  return stack;
}

std::terminate_handler lastWords = nullptr;

/// An error that nobody caught ends the program; on the frame's thread there is always somebody.
[[noreturn]] void OnHandleUnresolvedException() {
  // The program can also be terminated with no exception at hand; then there is nothing to write.
  if (std::exception_ptr error = std::current_exception()) {
    // This may run on any thread, so the log must not ask for player and pages.
    CrashLog::Write(Log::Describe(error), CallStack::Of(error), CrashLog::Thread::Other);
  }
  // The handler that was there before has its turn. A terminate handler must not return, hence the
  // abort after it.
  lastWords();
  std::abort();
}

}  // namespace

void CrashReporter::ReportError(std::string_view errorMessage, std::string_view errorType) {
  std::string message = Format("{0}: {1}", errorType, errorMessage);
  // This comes before the check below, so the line is logged even where no crash log is written.
  Log::Error(message);  // for whoever has started the program from a terminal
  if (!Instance || VNBuildConfiguration::Current == VNBuildConfiguration::Build::Development) return;
  CrashLog::Write(message, ReportersStack());
}

std::string CrashReporter::GetAppBuildCode() {
  return Cached(cachedAppBuildCode, "getVersionCode");
}
std::string CrashReporter::GetAppVersion() { return Cached(cachedAppVersion, "getVersionName"); }

void CrashReporter::OnCreate() {
  MonoSingleton::OnCreate();
  // A second reporter stops here; otherwise it would send the same logs again.
  if (Instance != this) return;
  Scenes::Keep(Object());
  // Without a network or a service address the logs stay in their folder for a later start.
  if (!NetworkUtils::NetworkAvailable() || Settings::Text("crashService_BaseURL").empty()) return;
  std::vector<std::filesystem::path> logs = CrashLog::Stored();
  if (logs.empty()) return;
  Log::Info(Format("Processing {0} crash logs", logs.size()));
  StartTask(SendLogsToCrashService(std::move(logs)));
}

void CrashReporter::OnEnable() {
  Listen(Log::Written, &CrashReporter::OnHandleLog);
  // OnEnable can run more than once. Storing this handler as lastWords would make it call itself
  // without end.
  if (std::get_terminate() != &OnHandleUnresolvedException) {
    lastWords = std::set_terminate(&OnHandleUnresolvedException);
  }
  StartCrashManager();
}

void CrashReporter::OnHandleLog(const LogLine& line) {
  // Unlike ReportError, this has no check of the build: exceptions become crash logs in
  // development, too.
  if (line.kind == LogLine::Exception) CrashLog::Write(line.text, line.stack);
}
