#include "engine/platform/Application.h"

#include <SDL2/SDL_misc.h>

#include <algorithm>

#include "engine/language/TextCase.h"
#include "engine/platform/Log.h"

namespace {
void OpenOnDesktop(const std::string& address) {
  if (SDL_OpenURL(address.c_str()) != 0) Log::Warning("Nothing here opens " + address);
}

/// The web, mail and the phones' shops. Whatever else an address names, a file or a share for
/// example, the system might run.
bool MayOpen(const std::string& address) {
  static constexpr std::string_view kSchemes[] = {"https", "http", "mailto", "market", "itms-apps"};
  return std::ranges::count(kSchemes, AsciiLower(address.substr(0, address.find(':')))) > 0;
}
}  // namespace

Global<bool> Application::quitting;
Global<Callback<void(const std::string&)>> Application::addressOpener(
    Callback<void(const std::string&)>{&OpenOnDesktop});
Global<bool> Application::paused;
Global<int> Application::targetFrameRate(30);
Global<std::string> Application::version("1.0");
Global<std::string> Application::identifier("veshmoor");
Global<std::string> Application::platform("Android");

void Application::OpenAddress(const std::string& address) {
  if (!MayOpen(address)) return Log::Warning("This is not opened: " + address);
  addressOpener(address);
}
