/*
 * Puts the frame number before each message and passes it on to the console, the optional debug
 * file or the crash reports. The build decides the way: Log and LogWarning stop at once outside
 * development, while LogError reaches CrashReporter in all builds.
 */
#include "diagnostics/VNOutput.h"

#include "diagnostics/CrashReporter.h"
#include "diagnostics/VNBuildConfiguration.h"
#include "engine/language/Format.h"
#include "engine/platform/Application.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "engine/platform/Folders.h"
#include "engine/platform/Log.h"

namespace {

struct DebugLogFile {
  std::string name = "debug_output.txt";
  bool on = false;

  std::filesystem::path Path() const { return Folders::persistentData / name; }
};
Global<DebugLogFile> file;

std::string Header() {
  return Format(" ------ {0} @ {1} ------ \n\tDevelopment Build\n\t{2} version: {3}\n\n",
                Device::facts.name, DateTime::Now(), Application::identifier, Application::version);
}

bool ForDevelopers() {
  return VNBuildConfiguration::Current == VNBuildConfiguration::Build::Development;
}

std::string Process(std::string_view message) {
  return Format("{0}: {1}", Clock::FrameCount(), message);
}

// The file is opened by name for each line, so a change of the name takes effect with the next
// one.
void WriteToLog(std::string_view prefix, std::string_view line) {
  if (file.on) Files::Append(file.Path(), Format("{0}{1}\n", prefix, line));
}

}  // namespace

// Within this class Log means this method, so the logger is written ::Log.
void VNOutput::Log(std::string_view message) {
  if (!ForDevelopers()) return;
  std::string line = Process(message);
  WriteToLog("", line);
  ::Log::Info(line);
}

void VNOutput::LogWarning(std::string_view message) {
  if (!ForDevelopers()) return;
  std::string line = Process(message);
  WriteToLog("* ", line);
  ::Log::Warning(line);
}

void VNOutput::LogError(std::string_view message, std::string_view crashLogType) {
  std::string line = Process(message);
  if (ForDevelopers()) WriteToLog("*** ", line);
  // In frame 5120 "lost" becomes "5120: lost", and ReportError puts the type before it: "LogError:
  // 5120: lost".
  CrashReporter::ReportError(line, crashLogType);
}

std::string VNOutput::FormatMemorySize(std::int64_t size) {
  // Each limit still belongs to the smaller unit: 1024 gives "1024B", 1536 gives "1.50KB".
  constexpr std::int64_t kKilo = 1 << 10, kMega = 1 << 20, kGiga = 1 << 30;
  if (size <= kKilo) return Format("{0}B", size);
  if (size <= kMega) return Format("{0:F2}KB", float(size) / kKilo);
  if (size <= kGiga) return Format("{0:F2}MB", float(size) / kMega);
  return Format("{0:F2}GB", float(size) / kGiga);
}

bool VNOutput::LogToFileEnabled() { return file.on; }

void VNOutput::SetLoggingEnabled(bool enable, const std::string& filename) {
  if (!ForDevelopers()) return;
  // A new name replaces the whole state, with on false, so the checks below treat the file as not
  // yet begun.
  if (!filename.empty() && filename != file.name) file = DebugLogFile{filename};
  // Writing the header again would start the running file anew.
  if (enable && file.on) return;
  // When disabling, nothing is written; when the header can't be written, logging stays off.
  file.on = enable && Files::Write(file.Path(), Header());
  if (enable && !file.on) {
    ::Log::Error("Could not create debug output log: " + file.Path().string());
  }
}
