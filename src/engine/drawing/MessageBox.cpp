/*
 * Shows an SDL error box, unless the environment names a video driver without a screen or no
 * display of X11 or Wayland.
 */
#include "engine/drawing/MessageBox.h"

#include <SDL.h>

#include <string_view>

void ShowMessageBox(const std::string& title, const std::string& text) {
  const char* driver = SDL_getenv("SDL_VIDEODRIVER");
  if (driver && (std::string_view(driver) == "dummy" || std::string_view(driver) == "offscreen")) {
    return;
  }
  if (!SDL_getenv("DISPLAY") && !SDL_getenv("WAYLAND_DISPLAY")) return;
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}
