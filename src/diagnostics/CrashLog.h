#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/platform/WebRequest.h"

/// The files that errors are kept in until the crash-report service has them.
///
///   Package: com.example.game
///   Version Code: 12
///   ...
///
///   LogError: 5120: what happened, in one line
///     at Where::ItHappened (Where.cpp:12)
namespace CrashLog {

/// Player and pages are known on the frame's thread only.
enum class Thread { Frame, Other };

/// A file that can't be written is lost without a word: whoever reports an error has enough to do.
void Write(std::string_view message, std::string_view stack, Thread thread = Thread::Frame);

/// The files of earlier runs. Whatever else lies among them is deleted.
std::vector<std::filesystem::path> Stored();

/// What the service is sent of a log; nothing where the file can't be read. Of a long one it gets
/// the head and the end.
std::optional<std::vector<WebRequest::FormPart>> CreateCrashServiceForm(
    const std::filesystem::path& log);

}  // namespace CrashLog
