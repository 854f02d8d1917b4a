/*
 * Writes a picture and its smaller copies into one string of bytes and reads them back. Pack puts
 * down the mark, the head and then each level as a length with a zstd frame; Unpack takes them off
 * the front of a view in the same order, so both must change together. Sizes are checked at once,
 * but pixels are decompressed only when a picture runs its maker, and damage inside them shows
 * only then.
 */
#include "engine/drawing/PackedPicture.h"

#include <zstd.h>

#include <cstring>
#include <memory>
#include <stdexcept>
#include <type_traits>

namespace {

constexpr std::string_view kMark = "pixels 1";

/// Behind the mark; then come the picture and its halves, each with its size in bytes before it.
struct Head {
  std::int32_t width, height, halves;
  Picture::Filter filter;
  float density;
  Border border;
};
// The head is stored as its bytes in memory, so its layout is part of the format.
static_assert(std::is_trivially_copyable_v<Head> && sizeof(Head) == 36);

template <class T>
void Put(std::string& to, const T& value) {
  to.append(reinterpret_cast<const char*>(&value), sizeof value);
}

std::string_view Take(std::string_view& from, std::size_t size) {
  if (from.size() < size) throw std::runtime_error("the packed picture ends too early");
  std::string_view taken = from.substr(0, size);
  from.remove_prefix(size);
  return taken;
}

template <class T>
T Take(std::string_view& from) {
  T value;
  // Copied because the bytes may lie at an address that does not suit T.
  std::memcpy(&value, Take(from, sizeof value).data(), sizeof value);
  return value;
}

std::size_t BytesOf(const Picture& picture) {
  return std::size_t(picture.Width()) * std::size_t(picture.Height()) * sizeof(Colour8);
}

void PackPixels(std::string& to, const Picture& picture) {
  constexpr int kEffort = 15;  // of 22; reading takes the same time after all of them
  // Its tables are large: making them anew takes longer than packing a small picture.
  thread_local const std::unique_ptr<ZSTD_CCtx, decltype(&ZSTD_freeCCtx)> packer(ZSTD_createCCtx(),
                                                                                 &ZSTD_freeCCtx);
  std::string packed(ZSTD_compressBound(BytesOf(picture)), 0);
  std::size_t size = ZSTD_compressCCtx(packer.get(), packed.data(), packed.size(), picture.Row(0),
                                       BytesOf(picture), kEffort);
  if (ZSTD_isError(size)) throw std::runtime_error(ZSTD_getErrorName(size));
  Put(to, std::uint32_t(size));
  to.append(packed, 0, size);
}

Picture ReadPixels(std::string_view& from, int width, int height, const std::string& name) {
  // The inner call runs first and moves the view past the length.
  std::string packed(Take(from, Take<std::uint32_t>(from)));
  std::size_t size = std::size_t(width) * std::size_t(height) * sizeof(Colour8);
  // An unknown or unreadable size comes back from zstd as a huge number, which fails here too.
  if (ZSTD_getFrameContentSize(packed.data(), packed.size()) != size ||
      ZSTD_findFrameCompressedSize(packed.data(), packed.size()) != packed.size()) {
    throw std::runtime_error("the packed picture is damaged");
  }
  // The maker owns its copy of the packed bytes, since it may run after the caller's are gone.
  return Picture(width, height, [packed = std::move(packed), size, name](Colour8* pixels) {
    if (ZSTD_decompress(pixels, size, packed.data(), packed.size()) == size) return;
    throw std::runtime_error(name + ": the packed picture is damaged");
  });
}

}  // namespace

std::string PackedPicture::Pack(const Picture& picture, int halves) {
  std::string bytes(kMark);
  Put(bytes, Head{picture.Width(), picture.Height(), halves, picture.filter, picture.density,
                  picture.border});
  const Picture* level = &picture;
  PackPixels(bytes, *level);
  for (int i = 0; i < halves; ++i) PackPixels(bytes, *(level = &level->Half()));
  return bytes;
}

bool PackedPicture::IsPacked(std::string_view bytes) { return bytes.starts_with(kMark); }

Picture PackedPicture::Unpack(std::string_view bytes, const std::string& name) {
  constexpr int kLargest = 16384, kMostHalves = 16;
  // Only steps over the mark; IsPacked is what compares it.
  Take(bytes, kMark.size());
  Head head = Take<Head>(bytes);
  // Checked before the sizes are multiplied; a density that is not a number is turned away as
  // well.
  if (head.width < 1 || head.height < 1 || head.width > kLargest || head.height > kLargest ||
      head.halves < 0 || head.halves > kMostHalves || !(head.density > 0) ||
      (head.filter != Picture::Filter::Smooth && head.filter != Picture::Filter::Nearest)) {
    throw std::runtime_error("the packed picture is damaged");
  }
  Picture picture = ReadPixels(bytes, head.width, head.height, name);
  picture.name = name;
  picture.filter = head.filter;
  picture.density = head.density;
  picture.border = head.border;
  Picture* level = &picture;
  for (int i = 0; i < head.halves; ++i) {
    // Halves round up, so 5 is followed by 3, 2 and 1. ReadPixels refuses a level whose stored
    // size differs.
    level = &level->SetHalf(
        ReadPixels(bytes, (level->Width() + 1) / 2, (level->Height() + 1) / 2, name));
  }
  return picture;
}
