#include "engine/drawing/Picture.h"

#include <SDL_image.h>

#include <cstring>
#include <stdexcept>

#include "engine/drawing/Surface.h"

namespace {

uint64_t nextId = 1;

using File = std::unique_ptr<SDL_RWops, int (*)(SDL_RWops*)>;

/// Only the two formats that content comes in: the library would guess at a dozen more.
SDL_Surface* DecodeSurface(SDL_RWops* file) {
  if (!file) return nullptr;
  if (IMG_isPNG(file)) return IMG_LoadPNG_RW(file);
  if (IMG_isJPG(file)) return IMG_LoadJPG_RW(file);
  SDL_SetError("neither PNG nor JPEG");
  return nullptr;
}

Picture Read(File file, const std::string& name) {
  Surface read(DecodeSurface(file.get()));
  Surface surface(read ? SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr);
  if (!surface) throw std::runtime_error(name + ": cannot be read (" + SDL_GetError() + ")");
  Picture picture(surface->w, surface->h);
  picture.name = name;
  for (int row = 0; row < surface->h; ++row) {
    auto* from = static_cast<const uint8_t*>(surface->pixels) + row * surface->pitch;
    std::memcpy(picture.Edit({row, 1}), from, surface->w * sizeof(Colour8));
  }
  return picture;
}

}  // namespace

void FreeSurface::operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }

Picture::Picture(int width, int height, Colour8 fill)
    : width_(width), height_(height), id_(nextId++) {
  if (width < 1 || height < 1) throw std::invalid_argument("a picture without pixels");
  pixels_.assign(static_cast<size_t>(width) * height, fill);
  rowChanges_.assign(height, changes_);
}

Picture Picture::Load(const std::string& file) {
  return Read(File(SDL_RWFromFile(file.c_str(), "rb"), SDL_RWclose), file);
}

Picture Picture::Decode(std::string_view bytes, const std::string& name) {
  int size = static_cast<int>(bytes.size());
  return Read(File(SDL_RWFromConstMem(bytes.data(), size), SDL_RWclose), name);
}

void Picture::SavePng(const std::string& file) const {
  Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<Colour8*>(pixels_.data()), width_,
                                                     height_, 32, width_ * 4,
                                                     SDL_PIXELFORMAT_RGBA32));
  if (!surface || IMG_SavePNG(surface.get(), file.c_str()) != 0) {
    throw std::runtime_error(file + ": cannot be written (" + SDL_GetError() + ")");
  }
}

size_t Picture::Index(int x, int y) const {
  if (x < 0 || y < 0 || x >= width_ || y >= height_) {
    throw std::out_of_range("no pixel at " + std::to_string(x) + ", " + std::to_string(y) +
                            " in picture " + name);
  }
  return static_cast<size_t>(height_ - 1 - y) * width_ + x;
}

void Picture::Set(int x, int y, Colour8 colour) {
  pixels_[Index(x, y)] = colour;
  rowChanges_[height_ - 1 - y] = ++changes_;
}

Colour8* Picture::Edit(Rows rows) {
  if (rows.first < 0 || rows.count < 1 || rows.first + rows.count > height_) {
    throw std::out_of_range("no such rows in picture " + name);
  }
  ++changes_;
  std::fill_n(rowChanges_.begin() + rows.first, rows.count, changes_);
  return &pixels_[static_cast<size_t>(rows.first) * width_];
}

Picture::Rows Picture::RowsChangedSince(uint64_t changes) const {
  auto changed = [&](uint64_t row) { return row > changes; };
  auto first = std::find_if(rowChanges_.begin(), rowChanges_.end(), changed);
  auto last = std::find_if(rowChanges_.rbegin(), rowChanges_.rend(), changed).base();
  if (first == rowChanges_.end()) return {};
  return {static_cast<int>(first - rowChanges_.begin()), static_cast<int>(last - first)};
}
