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

/// With no width, as large as it says.
Surface DecodeDrawing(std::string_view bytes, int width) {
  if (width == 0) {
    Surface small(IMG_LoadSVG_RW(Open(bytes).get()));
    if (!small) return nullptr;
    width = small->w * DensityOf(bytes);
  }
  return Surface(IMG_LoadSizedSVG_RW(Open(bytes).get(), width, 0));
}

/// Only the formats that content comes in: the library would guess at a dozen more.
Surface DecodePainting(std::string_view bytes) {
  File file = Open(bytes);
  if (file && IMG_isPNG(file.get())) return Surface(IMG_LoadPNG_RW(file.get()));
  if (file && IMG_isJPG(file.get())) return Surface(IMG_LoadJPG_RW(file.get()));
  SDL_SetError("neither PNG nor JPEG nor SVG");
  return nullptr;
}

Surface Decode(std::string_view bytes, const std::string& name, int drawingWidth = 0) {
  Surface read = IsDrawing(bytes) ? DecodeDrawing(bytes, drawingWidth) : DecodePainting(bytes);
  Surface surface(read ? SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr);
  if (!surface) throw std::runtime_error(name + ": cannot be read (" + SDL_GetError() + ")");
  return surface;
}

struct Extent {
  int width = 0, height = 0;

  bool Plausible() const {
    constexpr int kLargest = 16384;
    return std::clamp(width, 1, kLargest) == width && std::clamp(height, 1, kLargest) == height;
  }
};

/// What the file's head says; nothing where it has to be decoded to know.
Extent SizeInHead(std::string_view bytes) {
  Extent size;
  if (IsDrawing(bytes)) {
    std::string_view head = bytes.substr(bytes.find("<svg"));
    head = head.substr(0, head.find('>'));
    auto whole = [&](std::string_view name) {
      int length = 0;
      std::istringstream text = Attribute(head, name);
      return text >> length && text.peek() == '"' ? length * DensityOf(bytes) : 0;
    };
    size = {whole(" width"), whole(" height")};
  } else if (bytes.size() > 24 && bytes.substr(1, 3) == "PNG" && bytes.substr(12, 4) == "IHDR") {
    auto number = [&](size_t at) {
      unsigned value = 0;
      for (char byte : bytes.substr(at, 4)) value = value << 8 | uint8_t(byte);
      return int(value);
    };
    size = {number(16), number(20)};
  }
  return size.Plausible() ? size : Extent();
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

/// The pixels of the whole picture, or of one of its halves.
void ReadPixels(std::string_view bytes, const std::string& name, Extent size, int halves,
                Colour8* to) {
  // Drawings are made small at once, as long as that leaves whole pixels.
  int drawn = 0;
  while (IsDrawing(bytes) && drawn < halves && (size.width | size.height) % (2 << drawn) == 0) {
    ++drawn;
  }
  Picture picture(size.width >> drawn, size.height >> drawn);
  const Surface surface = Decode(bytes, name, picture.Width());
  for (int row = 0; row < std::min(surface->h, picture.Height()); ++row) {
    auto* from = static_cast<const uint8_t*>(surface->pixels) + row * surface->pitch;
    std::memcpy(picture.Edit({row, 1}), from,
                std::min(surface->w, picture.Width()) * sizeof(Colour8));
  }
  SpreadColours(picture);
  const Picture* half = &picture;
  for (int i = drawn; i < halves; ++i) half = &half->Half();
  std::copy_n(half->Row(0), half->Width() * half->Height(), to);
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
    return PackedPicture::Unpack(bytes, name);
  } catch (const std::runtime_error& error) {
    throw std::runtime_error(name + ": " + error.what());
  }
}

Picture Picture::Decode(std::string_view bytes, const std::string& name) {
  if (PackedPicture::IsPacked(bytes)) return Unpack(bytes, name);
  // The library loads its parts when they are first used, which only one thread may do.
  static const int parts = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG);
  static_cast<void>(parts);
  Extent size = SizeInHead(bytes);
  if (size.width == 0) {
    const Surface surface = ::Decode(bytes, name);
    size = {surface->w, surface->h};
  }
  auto pixels = [size, name, file = std::make_shared<const std::string>(bytes)](int halves) {
    return [=](Colour8* to) { ReadPixels(*file, name, size, halves, to); };
  };
  Picture picture(size.width, size.height, pixels(0));
  picture.name = name;
  if (IsDrawing(bytes)) {
    picture.density = static_cast<float>(DensityOf(bytes));
    picture.border = ReadBorder(bytes);
  }
  constexpr int kSmallest = 8;  // from there on they are made of one another
  Picture* level = &picture;
  for (int i = 1; std::min(level->Width(), level->Height()) > kSmallest; ++i) {
    level =
        &level->SetHalf(Picture((level->Width() + 1) / 2, (level->Height() + 1) / 2, pixels(i)));
  }
  return picture;
}

void Picture::SavePng(const std::string& file) const {
  Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(
      const_cast<Colour8*>(Pixels()), width_, height_, 32, width_ * 4, SDL_PIXELFORMAT_RGBA32));
  if (!surface || IMG_SavePNG(surface.get(), file.c_str()) != 0) {
    throw std::runtime_error(file + ": cannot be written (" + SDL_GetError() + ")");
  }
}
