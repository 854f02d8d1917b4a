/*
 * Packs a small picture into bytes, decodes it and compares pixels, settings and halved versions.
 * Damaged bytes must raise an exception instead of giving a picture. Pixels can also come from a
 * function that runs on first access.
 */
#include "engine/drawing/PackedPicture.h"

#include <gtest/gtest.h>

#include <stdexcept>

namespace {

Picture Striped() {
  Picture picture(7, 5);
  // The largest value is 34 * 7 = 238, so nothing wraps and all pixels differ.
  for (int i = 0; i < 35; ++i) picture.Set(i % 7, i / 7, {uint8_t(i * 7), 20, uint8_t(i), 255});
  picture.density = 4;
  picture.border = {1, 2, 3, 4};
  picture.filter = Picture::Filter::Nearest;
  return picture;
}

// The sizes must match first, since the pixels are compared as one run from row 0, which would
// otherwise read past the smaller picture.
void ExpectSame(const Picture& a, const Picture& b) {
  ASSERT_EQ(a.Width(), b.Width());
  ASSERT_EQ(a.Height(), b.Height());
  EXPECT_TRUE(std::equal(a.Row(0), a.Row(0) + a.Width() * a.Height(), b.Row(0)));
}

TEST(PackedPictureTest, KeepsThePictureAndItsHalves) {
  Picture picture = Striped();
  Picture read = Picture::Decode(PackedPicture::Pack(picture, 2), "stripes");
  EXPECT_EQ(read.name, "stripes");
  EXPECT_EQ(read.density, 4);
  EXPECT_EQ(read.border, picture.border);
  EXPECT_EQ(read.filter, picture.filter);
  ExpectSame(read, picture);
  // Halves three times, one more than the 2 given to Pack.
  ExpectSame(read.Half().Half().Half(), picture.Half().Half().Half());

  // After a change, the half must follow the new pixels and not what was unpacked.
  read.Set(0, 0, {255, 255, 255});
  picture.Set(0, 0, {255, 255, 255});
  ExpectSame(read.Half(), picture.Half());
}

TEST(PackedPictureTest, DamagedOnesAreMistakes) {
  std::string bytes = PackedPicture::Pack(Striped(), 1);
  for (std::size_t size = 8; size < bytes.size(); ++size) {
    EXPECT_THROW(Picture::Decode(bytes.substr(0, size), "cut"), std::runtime_error) << size;
  }
  // Damages one byte at a time and leaves the others intact.
  for (std::size_t at = 8; at < 24; ++at) {  // sizes, halves and filter
    std::string changed = bytes;
    changed[at] = char(0x70);
    EXPECT_THROW(Picture::Decode(changed, "changed"), std::runtime_error) << at;
  }
}

TEST(PackedPictureTest, PixelsAreMadeOnceWhenSomebodyAsks) {
  int made = 0;
  Picture late(1, 1, [&](Colour8* pixels) { ++made, *pixels = {1, 2, 3}; });
  Picture broken(1, 1, [](Colour8*) { throw std::runtime_error("damaged"); });
  EXPECT_EQ(made, 0);
  EXPECT_EQ(late.At(0, 0), (Colour8{1, 2, 3}));
  late.Set(0, 0, {4, 5, 6});
  EXPECT_EQ(late.At(0, 0), (Colour8{4, 5, 6}));
  EXPECT_EQ(made, 1);
  EXPECT_THROW(broken.At(0, 0), std::runtime_error);
  // The failure is reported once; later reads give a transparent pixel.
  EXPECT_EQ(broken.At(0, 0).a, 0);
}

}  // namespace
