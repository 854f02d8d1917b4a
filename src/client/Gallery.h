#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/drawing/Picture.h"

/// Writes a picture of every page and every example scene to a folder, at 16:9 and at 4:3, and
/// sheet.png with all of them. What is open already lies behind dialogs and overlays.
class Gallery {
 public:
  explicit Gallery(std::filesystem::path folder) : folder_(std::move(folder)) {}

  /// Those whose names begin so; none means all. Returns how many could not be shown.
  int Take(const std::vector<std::string>& beginnings);

 private:
  struct Entry {
    std::string name;
    std::vector<Picture> small;  // one for each shape of the screen
  };

  void Photograph(const std::string& name);
  void WriteSheet() const;

  std::filesystem::path folder_;
  std::vector<Entry> entries_;
};
