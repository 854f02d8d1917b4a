#include "engine/platform/Application.h"

#include <SDL2/SDL_misc.h>

#include "engine/platform/Log.h"

namespace {
void OpenOnDesktop(const std::string& address) {
  if (SDL_OpenURL(address.c_str()) != 0) Log::Warning("Nothing here opens " + address);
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

void Application::OpenAddress(const std::string& address) { addressOpener(address); }
