#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/drawing/Colour8.h"
#include "engine/math/Vector2.h"

/// Distances from the four edges.
struct Border {
  float left = 0, bottom = 0, right = 0, top = 0;
  bool operator==(const Border&) const = default;
};

/// Pixels in memory, with (0, 0) at the lower left. A picture needs no screen; painters notice by
/// themselves what changed since they last showed it.
class Picture {
 public:
  enum class Filter { Smooth, Nearest };

  Picture(int width, int height, Colour8 fill = {0, 0, 0, 0});
  /// Its pixels are made when somebody first asks for one: of a large picture that only ever shows
  /// small, its halves are enough. Where that throws, they stay transparent.
  Picture(int width, int height, std::function<void(Colour8* pixels)> make);
  /// A PNG or JPEG file, an SVG drawing or a PackedPicture. Throws when it cannot be read, with the
  /// file's name.
  static Picture Load(const std::string& file);
  /// The same from the file's bytes; the name serves the error.
  static Picture Decode(std::string_view bytes, const std::string& name);
  void SavePng(const std::string& file) const;

  Picture(Picture&&) = default;
  Picture& operator=(Picture&&) = default;

  std::string name;
  Filter filter = Filter::Smooth;
  bool reduces = true;  ///< where it is shown small, painters show the mean of its pixels
  /// Pixels for each unit of the size that it is meant for. Drawings have four, or as many as they
  /// say: data-density="1" is for large ones.
  float density = 1;
  /// What keeps its size when the rest is stretched, in units. A drawing says it as
  /// data-border="left bottom right top".
  Border border;

  int Width() const { return width_; }
  int Height() const { return height_; }
  /// Both throw outside the picture.
  Colour8 At(int x, int y) const { return Pixels()[Index(x, y)]; }
  void Set(int x, int y, Colour8 colour);

  Vector2 Size() const;  ///< in units

  /// The same with half as many pixels each way, for showing it small.
  const Picture& Half() const;
  /// One that was made before. It counts until this picture changes.
  Picture& SetHalf(Picture half);
  /// Tells this picture from any other, also from one that had its address before.
  uint64_t Id() const { return id_; }

  /// Whole rows are counted from the top, as files and drivers want them.
  struct Rows {
    int first = 0, count = 0;
  };
  const Colour8* Row(int row) const { return Pixels() + static_cast<size_t>(row) * width_; }
  /// Writable pixels of these rows, which count as changed.
  Colour8* Edit(Rows rows);
  /// Grows with every change.
  uint64_t Changes() const { return changes_; }
  /// What holds everything changed since Changes() was this.
  Rows RowsChangedSince(uint64_t changes) const;

 private:
  size_t Index(int x, int y) const;
  Colour8* Pixels() const {
    if (make_) MakePixels();
    return pixels_.data();
  }
  void MakePixels() const;

  int width_, height_;
  mutable std::vector<Colour8> pixels_;
  mutable std::function<void(Colour8* pixels)> make_;  ///< none: they are there
  std::vector<uint64_t> rowChanges_;
  uint64_t changes_ = 1;
  uint64_t id_;
  mutable std::unique_ptr<Picture> half_;
  mutable uint64_t halved_ = 0;  ///< changes_ of that time
};
