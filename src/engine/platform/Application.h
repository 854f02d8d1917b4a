#pragma once

#include <string>

#include "engine/values/Event.h"
#include "engine/values/Global.h"

/// The running program.
class Application {
 public:
  /// Ends the frame loop after this frame.
  static void Quit() { quitting = true; }
  static Global<bool> quitting;

  /// Opens a web page, a mail or a page of the phone's shop in the program that the player uses for
  /// it. Other addresses are refused: servers may name any.
  static void OpenAddress(const std::string& address);
  /// Who opens addresses; a stand-in may take its place.
  static Global<Callback<void(const std::string&)>> addressOpener;

  /// The window has lost the player; Scenes::SetPaused changes it.
  static Global<bool> paused;

  static Global<int> targetFrameRate;  // frames a second; the program's loop keeps to it
  static Global<std::string> version;
  static Global<std::string> identifier;
  /// The platform that the servers and the assets count this program to.
  static Global<std::string> platform;
};
