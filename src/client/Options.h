#pragma once

#include <filesystem>
#include <stdexcept>
#include <string>
#include <vector>

/// What the command line asks for.
struct Options {
  static const char* const kHelp;

  bool help = false;
  std::filesystem::path content = "content";
  std::filesystem::path data;       // empty: the player's own folder
  std::vector<std::string> scenes;  // to open first; empty: the client's own choice
  std::string page;                 // to open in the game
  std::filesystem::path screenshot;
  std::filesystem::path gallery;   // a folder for pictures of all pages
  std::vector<std::string> shown;  // in the gallery: the beginnings of names; empty: all
  double after = 1;                // seconds of game time before the screenshot
  int width = 1280, height = 720;
  bool unseen = false;

  /// Throws std::invalid_argument with a sentence for the player.
  static Options Parse(const std::vector<std::string>& arguments);
};
