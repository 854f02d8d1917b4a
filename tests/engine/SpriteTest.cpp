/*
 * Looks up sprites and fonts by name and checks what their settings make of them. A picture is a
 * sprite by itself, and a JSON file can cut a part out of one. Handles decide how long a loaded
 * texture is kept, and a mistake in a file arrives as a ContentError that names the file and the
 * field.
 */
#include "engine/assets/Sprite.h"

#include "engine/assets/FontAsset.h"
#include "engine/content/Assets.h"
#include "engine/content/ContentValue.h"
#include "support/EngineTest.h"

namespace {

class SpriteTest : public EngineTest {
 protected:
  SpriteTest() {
    WriteContent("pictures/icons/note.txt", "");
    Picture(8, 4).SavePng(folder / "pictures/icons/sheet.png");
  }
  // Without an error the answer is empty, and the searches in it then find nothing and fail the
  // test.
  std::string ErrorOf(const std::string& settings) {
    WriteContent("pictures/bad.json", settings);
    try {
      Assets::Find<Sprite>("bad");
    } catch (const ContentError& error) {
      return error.what();
    }
    return "";
  }
};

TEST_F(SpriteTest, PicturesAreSpritesAndSettingsCutThemOut) {
  Handle<Sprite> whole = Assets::Find<Sprite>("icons/sheet");
  EXPECT_EQ(whole->part.size, (Vector2{8, 4}));
  EXPECT_EQ(whole->part.texture, (Rect{0, 0, 1, 1}));

  WriteContent("pictures/corner.json", R"({"picture": "icons/sheet", "area": [4, 2, 4, 2],
                                           "border": [1, 0, 2, 0], "density": 2})");
  Handle<Sprite> part = Assets::Find<Sprite>("corner");
  EXPECT_EQ(part->texture, whole->texture);
  // The area starts at 4, 2 in a picture of 8 x 4 and is half as large each way, hence 0.5
  // throughout. Density 2 halves the size of 4 x 2 to 2 x 1 and the border of 1 and 2 to 0.5 and
  // 1.
  EXPECT_EQ(part->part.texture, (Rect{0.5f, 0.5f, 0.5f, 0.5f}));
  EXPECT_EQ(part->part.size, (Vector2{2, 1}));
  EXPECT_EQ(part->part.border, (Border{0.5f, 0, 1, 0}));
  // An unknown name gives an empty handle and no error.
  EXPECT_FALSE(Assets::Find<Sprite>("nothing"));
}

TEST_F(SpriteTest, WhatNobodyHoldsCanBeFreed) {
  Handle<Texture> kept = Assets::Find<Sprite>("icons/sheet")->texture;
  Assets::ClearUnused();
  EXPECT_TRUE(kept);
  WriteContent("pictures/icons/sheet.png", "changed");
  // The file has changed, but a texture that is still held is used again without reading it. Once
  // the handle is let go, the same lookup reads the file and fails.
  EXPECT_EQ(Assets::Find<Sprite>("icons/sheet")->texture, kept);

  kept = nullptr;
  Assets::ClearUnused();
  EXPECT_THROW(Assets::Find<Sprite>("icons/sheet"), ContentError);
}

TEST_F(SpriteTest, MistakesNameTheFileAndTheField) {
  EXPECT_NE(ErrorOf(R"({"picture": "nothing"})").find("bad.json: there is no picture"), -1ul);
  EXPECT_NE(ErrorOf(R"({"picture": "icons/sheet", "density": 0})").find("bad.json.density"), -1ul);
  EXPECT_NE(ErrorOf(R"({"aera": [0, 0, 1, 1]})").find("bad.json.aera"), -1ul);
  WriteContent("pictures/broken.png", "no picture");
  EXPECT_THROW(Assets::Find<Sprite>("broken"), ContentError);
}

TEST_F(SpriteTest, ContentNamesFontsOfTheMachine) {
  WriteContent("fonts/serif.json", R"({"font": "NotoSerif-Regular"})");
  // This needs the font on the machine, since an unknown name quietly yields another one.
  EXPECT_EQ(Assets::Find<FontAsset>("serif")->font->name, "NotoSerif-Regular");
  WriteContent("fonts/lost.json", R"({"font": "NoSuchFont"})");
  EXPECT_NE(Assets::Find<FontAsset>("lost")->font->name, "") << "another takes its place";
}

}  // namespace
