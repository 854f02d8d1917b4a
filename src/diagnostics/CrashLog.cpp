/*
 * Writes errors to files on the device and later turns those files into upload forms. Write puts
 * headers, a blank line, the message and the stack into a file; in a later run Stored lists the
 * files and CreateCrashServiceForm reads the headers back. The two ends share the text's layout,
 * so the blank line and the "name: value" form must change in both together.
 */
#include "diagnostics/CrashLog.h"

#include "diagnostics/CrashReporter.h"
#include "diagnostics/GameFacts.h"
#include "engine/language/Format.h"
#include "engine/platform/Application.h"
#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "engine/platform/Folders.h"
#include "engine/platform/Log.h"
#include "enums/GuiPageIdentifier.h"

namespace {

constexpr std::size_t kMaxFormBytes = 199'800;
constexpr int kMostInOneRun = 500;  // an error in every frame must not fill the device
Global<int> written;

std::filesystem::path Folder() { return Folders::persistentData / "crashlogs"; }

/// "Android OS 9 / API-28 (...)" is "9 ".
std::string SystemVersion() {
  // Without a slash find gives npos, and the smaller of the two sizes keeps the whole text.
  std::string system = Device::facts.operatingSystem;
  system.resize(std::min(system.find('/'), system.size()));
  constexpr std::string_view kName = "Android OS ";
  if (std::size_t at = system.find(kName); at != system.npos) system.erase(at, kName.size());
  return system;
}

/// Where the player is. A game that is falling apart may not know it any more.
std::string GetGameHeaders() {
  // An exception from one of these callbacks costs the log its game lines, but the log is still
  // written.
  try {
    auto player = GameFacts::LocalPlayerId();
    return (player ? Format("userID: {0}\n", *player) : "") + Format("Menu: {0}\nDialog: {1}\n",
                                                                     GameFacts::OpenMenuPage(),
                                                                     GameFacts::OpenDialogPage());
  } catch (const std::exception&) {
    return {};
  }
}

std::string GetLogHeaders(CrashLog::Thread thread) {
  const DateTime now = DateTime::UtcNow();
  const std::string month = ToText(now, "MMMM").substr(0, 3);  // MMM goes by the player's language
  std::string headers = Format(
      "Package: {0}\nVersion Code: {1}\nVersion Name: {2}\nAndroid: {3}\nModel: {4}\n"
      "Date: {5:ddd} {6} {5:dd HH:mm:ss 'GMT'zzzz yyyy}\n",
      Application::identifier, CrashReporter::GetAppBuildCode(), CrashReporter::GetAppVersion(),
      SystemVersion(), Device::facts.model, now, month);
  // Other threads leave the game lines out, so their logs carry no userID either.
  return thread == CrashLog::Thread::Frame ? headers + GetGameHeaders() : headers;
}

// A line break in the message would spread it over several lines and blur where the stack begins.
std::string OnOneLine(std::string_view text) {
  std::string line(text);
  std::replace(line.begin(), line.end(), '\n', ' ');
  return line;
}

/// "user" for "userID: user".
std::optional<std::string> ExtractHeaderValue(std::string_view name, std::string_view headers) {
  // The leading line break keeps the name from matching inside another line. It also means that
  // the first header can't be found this way.
  std::string start = "\n" + std::string(name) + ": ";
  std::size_t from = headers.find(start);
  if (from == headers.npos) return {};
  from += start.size();
  // When the value ends the text, find gives npos and substr takes all that is left.
  return std::string(headers.substr(from, headers.find('\n', from) - from));
}

}  // namespace

void CrashLog::Write(std::string_view message, std::string_view stack, Thread thread) {
  // The count is for the whole run and never goes back: the 501st error and those after it are
  // dropped.
  if (++written > kMostInOneRun) return;
  // The headers end with a line break, so this second one makes the blank line that
  // CreateCrashServiceForm looks for.
  std::string log = GetLogHeaders(thread) + "\n" + OnOneLine(message) + "\n";
  while (!stack.empty()) {
    std::string_view line = stack.substr(0, stack.find('\n'));
    if (!line.empty()) log += Format("  at {0}\n", line);
    // The last line may have no line break after it; the smaller size keeps remove_prefix within
    // the text.
    stack.remove_prefix(std::min(line.size() + 1, stack.size()));
  }
  // The name goes down to the millisecond. Errors that still share one are appended to the same
  // file.
  Files::Append(Folder() / Format("LogFile_{0:yyyy-MM-dd-HH_mm_ss_fff}.log", DateTime::Now()),
                log + "\n");
}

std::vector<std::filesystem::path> CrashLog::Stored() {
  std::vector<std::filesystem::path> logs;
  // With the error code, a folder that can't be opened gives an empty list and no exception.
  std::error_code error;
  for (const auto& entry : std::filesystem::directory_iterator(Folder(), error)) {
    if (!entry.is_regular_file(error)) continue;
    // A full disk leaves empty ones.
    if (entry.path().extension() == ".log" && entry.file_size(error) > 0) {
      logs.push_back(entry.path());
    } else {
      std::filesystem::remove(entry.path(), error);
    }
  }
  return logs;
}

std::optional<std::vector<WebRequest::FormPart>> CrashLog::CreateCrashServiceForm(
    const std::filesystem::path& log) {
  std::optional<std::string> text = Files::Read(log);
  if (!text) return {};
  // The + 1 keeps the last header's line break. Without a blank line npos + 1 wraps to 0, and the
  // headers are empty.
  std::string headers = text->substr(0, text->find("\n\n") + 1);
  std::optional<std::string> user = ExtractHeaderValue("userID", headers);
  if (text->size() > kMaxFormBytes) {
    // The limit counts the tail alone; the headers and the mark come on top of it.
    text = headers + "\n[...]" + text->substr(text->size() - kMaxFormBytes);
  }
  std::vector<WebRequest::FormPart> form{{.name = "log",
                                          .content = std::move(*text),
                                          .fileName = log.string(),
                                          .contentType = "text/plain"}};
  if (user) form.push_back({.name = "userID", .content = *user});
  return form;
}
