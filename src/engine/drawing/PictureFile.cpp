#include <SDL_image.h>

#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "engine/drawing/PackedPicture.h"
#include "engine/drawing/Picture.h"
#include "engine/drawing/Surface.h"

void FreeSurface::operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }

namespace {

using File = std::unique_ptr<SDL_RWops, int (*)(SDL_RWops*)>;

File Open(std::string_view bytes) {
  return {SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), SDL_RWclose};
}

bool IsDrawing(std::string_view bytes) { return bytes.substr(0, 1000).find("<svg") != bytes.npos; }

/// The numbers that a drawing says under that name; nothing where it doesn't.
std::istringstream Attribute(std::string_view drawing, std::string_view name) {
  const std::string start = std::string(name) + "=\"";
  size_t at = drawing.find(start);
  return std::istringstream(
      at == drawing.npos ? "" : std::string(drawing.substr(at + start.size(), 100)));
}

/// Drawings are made several times larger than they say, and stay crisp on dense screens.
int DensityOf(std::string_view drawing) {
  int density = 0;
  Attribute(drawing, "data-density") >> density;
  return density > 0 ? density : 4;
}

Surface DecodeDrawing(std::string_view bytes) {
  Surface small(IMG_LoadSVG_RW(Open(bytes).get()));
  return Surface(small ? IMG_LoadSizedSVG_RW(Open(bytes).get(), small->w * DensityOf(bytes), 0)
                       : nullptr);
}

/// Only the formats that content comes in: the library would guess at a dozen more.
Surface DecodeSurface(std::string_view bytes) {
  if (IsDrawing(bytes)) return DecodeDrawing(bytes);
  File file = Open(bytes);
  if (file && IMG_isPNG(file.get())) return Surface(IMG_LoadPNG_RW(file.get()));
  if (file && IMG_isJPG(file.get())) return Surface(IMG_LoadJPG_RW(file.get()));
  SDL_SetError("neither PNG nor JPEG nor SVG");
  return nullptr;
}

Border ReadBorder(std::string_view drawing) {
  Border border;
  Attribute(drawing, "data-border") >> border.left >> border.bottom >> border.right >> border.top;
  return border;
}

/// Transparent pixels take the colour of the nearest others in their row or column, or smoothing
/// would show a dark rim, and a wider one the smaller the picture is shown. So do nearly
/// transparent ones: too little is left of their own colour.
void SpreadColours(Picture& picture) {
  constexpr uint8_t kEnough = 16;
  int width = picture.Width(), height = picture.Height(), count = width * height;
  Colour8* pixels = picture.Edit({0, height});
  std::vector<uint8_t> known(static_cast<size_t>(count));
  for (int i = 0; i < count; ++i) known[i] = pixels[i].a >= kEnough;
  if (std::find(known.begin(), known.end(), 0) == known.end()) return;
  auto take = [&](int to, int from) {
    if (known[to] || !known[from]) return;
    pixels[to] = {pixels[from].r, pixels[from].g, pixels[from].b, pixels[to].a};
    known[to] = true;
  };
  for (int row = 0; row < count; row += width) {
    for (int i = row + 1; i < row + width; ++i) take(i, i - 1);
    for (int i = row + width - 1; i > row; --i) take(i - 1, i);
  }
  for (int i = width; i < count; ++i) take(i, i - width);
  for (int i = count - 1; i >= width; --i) take(i - width, i);
}

}  // namespace

Picture Picture::Load(const std::string& file) {
  std::ifstream stream(file, std::ios::binary);
  if (!stream || !std::filesystem::is_regular_file(file)) {
    throw std::runtime_error(file + ": cannot be opened");
  }
  return Decode(std::string(std::istreambuf_iterator<char>(stream), {}), file);
}

static Picture Unpack(std::string_view bytes, const std::string& name) {
  try {
    Picture picture = PackedPicture::Unpack(bytes);
    picture.name = name;
    return picture;
  } catch (const std::runtime_error& error) {
    throw std::runtime_error(name + ": " + error.what());
  }
}

Picture Picture::Decode(std::string_view bytes, const std::string& name) {
  if (PackedPicture::IsPacked(bytes)) return Unpack(bytes, name);
  Surface read = DecodeSurface(bytes);
  Surface surface(read ? SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr);
  if (!surface) throw std::runtime_error(name + ": cannot be read (" + SDL_GetError() + ")");
  Picture picture(surface->w, surface->h);
  picture.name = name;
  for (int row = 0; row < surface->h; ++row) {
    auto* from = static_cast<const uint8_t*>(surface->pixels) + row * surface->pitch;
    std::memcpy(picture.Edit({row, 1}), from, surface->w * sizeof(Colour8));
  }
  SpreadColours(picture);
  if (IsDrawing(bytes)) {
    picture.density = static_cast<float>(DensityOf(bytes));
    picture.border = ReadBorder(bytes);
  }
  return picture;
}

void Picture::SavePng(const std::string& file) const {
  Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(Pixels(), width_, height_, 32, width_ * 4,
                                                     SDL_PIXELFORMAT_RGBA32));
  if (!surface || IMG_SavePNG(surface.get(), file.c_str()) != 0) {
    throw std::runtime_error(file + ": cannot be written (" + SDL_GetError() + ")");
  }
}
