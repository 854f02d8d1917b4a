#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/drawing/Colour8.h"
#include "engine/drawing/LatePixels.h"
#include "engine/math/Vector2.h"

/// Distances from the four edges.
struct Border {
  float left = 0, bottom = 0, right = 0, top = 0;
  bool operator==(const Border&) const = default;
};

/// Pixels, with (0, 0) at the lower left. A picture needs no screen; painters notice by themselves
/// what changed since they last showed it. One of a file knows its size and border; it has pixels
/// only while somebody paints or reads them, and each of its halves has its own.
class Picture {
 public:
  enum class Filter { Smooth, Nearest };

  Picture(int width, int height, Colour8 fill = {0, 0, 0, 0});
  /// Its pixels are made when somebody first asks for one, and again when they were let go.
  Picture(int width, int height, LatePixels::Make make);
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
  /// For painters, who have them made and let them go. None: the pixels are always there.
  const std::shared_ptr<LatePixels>& Late() const { return late_; }

 private:
  size_t Index(int x, int y) const;
  const Colour8* Pixels() const { return late_ ? late_->Get() : pixels_.data(); }
  /// They are this picture's own from the first change on.
  Colour8* OwnPixels();

  int width_, height_;
  std::vector<Colour8> pixels_;
  std::shared_ptr<LatePixels> late_;  ///< in their place
  std::vector<uint64_t> rowChanges_;  ///< none: nothing has changed yet
  uint64_t changes_ = 1;
  uint64_t id_;
  mutable std::unique_ptr<Picture> half_;
  mutable uint64_t halved_ = 0;  ///< changes_ of that time
};
