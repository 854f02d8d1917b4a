#include "diagnostics/VNOutput.h"

#include "engine/frame/Clock.h"
#include "engine/platform/Log.h"

namespace {
std::string Process(std::string_view message) {
  return std::to_string(Clock::FrameCount()) + ": " + std::string(message);
}
}  // namespace

void VNOutput::Log(std::string_view message) { ::Log::Info(Process(message)); }
void VNOutput::LogWarning(std::string_view message) { ::Log::Warning(Process(message)); }
void VNOutput::LogError(std::string_view message, std::string_view crashLogType) {
  ::Log::Error(std::string(crashLogType) + ": " + Process(message));
}
