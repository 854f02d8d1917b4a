/*
 * Keeps pixels, top row first, with a count of changes that tells others what is new. Set and Edit
 * get them from OwnPixels, which first takes over late ones, and stamp the touched rows with the
 * raised count; RowsChangedSince looks for those stamps. Half remembers the count it was made at,
 * and so notices when it is out of date.
 */
#include "engine/drawing/Picture.h"

#include <stdexcept>
#include <utility>

namespace {

uint64_t nextId = 1;

/// The mean of four pixels, in which the transparent ones have no say about the colour.
Colour8 Mean(Colour8 a, Colour8 b, Colour8 c, Colour8 d) {
  // One opaque red pixel among three transparent ones gives 255 * 255 / 255 = 255 for red and (255
  // + 2) / 4 = 64 for alpha: fainter, but no darker.
  unsigned alpha = a.a + b.a + c.a + d.a;
  if (alpha == 0) return {a.r, a.g, a.b, 0};
  auto channel = [&](uint8_t Colour8::*of) {
    return static_cast<uint8_t>((a.*of * a.a + b.*of * b.a + c.*of * c.a + d.*of * d.a) / alpha);
  };
  return {channel(&Colour8::r), channel(&Colour8::g), channel(&Colour8::b),
          static_cast<uint8_t>((alpha + 2) / 4)};
}

}  // namespace

Picture::Picture(int width, int height, LatePixels::Make make)
    : width_(width), height_(height), id_(nextId++) {
  if (width < 1 || height < 1) throw std::invalid_argument("a picture without pixels");
  if (!make) return;
  late_ = std::make_shared<LatePixels>(static_cast<size_t>(width) * height, std::move(make));
}

Picture::Picture(int width, int height, Colour8 fill) : Picture(width, height, nullptr) {
  pixels_.assign(static_cast<size_t>(width) * height, fill);
}

Colour8* Picture::OwnPixels() {
  if (late_) {
    pixels_ = late_->Take();
    late_ = nullptr;
  }
  // Stamped with the count before the coming change, so that untouched rows don't pass for changed
  // ones.
  if (rowChanges_.empty()) rowChanges_.assign(height_, changes_);
  return pixels_.data();
}

size_t Picture::Index(int x, int y) const {
  if (x < 0 || y < 0 || x >= width_ || y >= height_) {
    throw std::out_of_range("no pixel at " + std::to_string(x) + ", " + std::to_string(y) +
                            " in picture " + name);
  }
  // In a picture 10 wide and 4 high, (2, 0) is at 3 * 10 + 2 = 32.
  return static_cast<size_t>(height_ - 1 - y) * width_ + x;
}

void Picture::Set(int x, int y, Colour8 colour) {
  const size_t index = Index(x, y);
  OwnPixels()[index] = colour;
  rowChanges_[height_ - 1 - y] = ++changes_;
}

// The rows are stamped now, not when they are written: whoever writes through the pointer later
// must call this again.
Colour8* Picture::Edit(Rows rows) {
  if (rows.first < 0 || rows.count < 1 || rows.first + rows.count > height_) {
    throw std::out_of_range("no such rows in picture " + name);
  }
  Colour8* pixels = OwnPixels();
  std::fill_n(rowChanges_.begin() + rows.first, rows.count, ++changes_);
  return pixels + static_cast<size_t>(rows.first) * width_;
}

Picture::Rows Picture::RowsChangedSince(uint64_t changes) const {
  if (rowChanges_.empty()) return {0, changes < changes_ ? height_ : 0};
  auto changed = [&](uint64_t row) { return row > changes; };
  auto first = std::find_if(rowChanges_.begin(), rowChanges_.end(), changed);
  // One behind the last changed row. Changes in rows 2 and 5 give {2, 4}, unchanged rows between
  // them included.
  auto last = std::find_if(rowChanges_.rbegin(), rowChanges_.rend(), changed).base();
  if (first == rowChanges_.end()) return {};
  return {static_cast<int>(first - rowChanges_.begin()), static_cast<int>(last - first)};
}

Vector2 Picture::Size() const {
  return Vector2{static_cast<float>(width_), static_cast<float>(height_)} / density;
}

Picture& Picture::SetHalf(Picture half) {
  half_ = std::make_unique<Picture>(std::move(half));
  halved_ = changes_;
  return *half_;
}

const Picture& Picture::Half() const {
  if (half_ && halved_ == changes_) return *half_;
  halved_ = changes_;
  // An outdated half is refilled in place and keeps its Id. Sizes round up: 5 columns become 3,
  // the last of which reads column 4 twice.
  if (!half_) half_ = std::make_unique<Picture>((width_ + 1) / 2, (height_ + 1) / 2);
  for (int row = 0; row < half_->height_; ++row) {
    const Colour8 *upper = Row(row * 2), *lower = Row(std::min(row * 2 + 1, height_ - 1));
    Colour8* to = half_->Edit({row, 1});
    for (int x = 0; x < half_->width_; ++x) {
      int left = x * 2, right = std::min(left + 1, width_ - 1);
      to[x] = Mean(upper[left], upper[right], lower[left], lower[right]);
    }
  }
  return *half_;
}
