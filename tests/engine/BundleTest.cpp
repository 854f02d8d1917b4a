/*
 * Tests that content packed into one bundle file serves the same assets as the loose folder, that
 * unloading drops or keeps them as asked, and that damage never passes as good data. The fixture
 * writes content files, and Pack then gathers them into all.bundle and deletes the folder, so
 * later finds have to be answered by a loaded bundle.
 */
#include "engine/content/Bundle.h"

#include "engine/assets/FontAsset.h"
#include "engine/assets/Sprite.h"
#include "engine/content/Assets.h"
#include "engine/content/ContentValue.h"
#include "engine/objects/Template.h"
#include "engine/platform/Files.h"
#include "support/EngineTest.h"

namespace {

class BundleTest : public EngineTest {
 protected:
  /// Moves the content folder's files into a bundle.
  std::filesystem::path Pack() {
    std::map<std::string, std::string> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder / "content")) {
      if (!entry.is_regular_file()) continue;
      // Files are keyed by their path within the content folder, the same names by which they are
      // found when they lie loose.
      files[entry.path().lexically_relative(folder / "content")] = *Files::Read(entry.path());
    }
    std::filesystem::remove_all(folder / "content");
    Folders::content = folder / "content";
    Files::Write(folder / "all.bundle", Bundle::Pack(files).bytes);
    return folder / "all.bundle";
  }
  void Write(const std::string& file, const std::string& text) {
    WriteContent("content/" + file, text);
    // Content lies one level below the fixture's folder, so the bundle written there is not among
    // the files that Pack gathers.
    Folders::content = folder / "content";
  }
};

TEST_F(BundleTest, GivesTheSameAsTheFolder) {
  // Makes the folders exist; SavePng then writes the real picture over the empty file.
  Write("pictures/icons/sheet.png", "");
  Picture(8, 4, {1, 2, 3, 255}).SavePng(folder / "content/pictures/icons/sheet.png");
  Write("pictures/part.json", R"({"picture": "icons/sheet", "area": [0, 0, 2, 2]})");
  Write("templates/row.json", R"({"name": "row", "tag": "of the template"})");
  Write("scenes/first.json", R"({"objects": [{"template": "row", "name": "one"}]})");
  for (const char* cut : {"Regular", "Bold"}) {
    // These fonts have to be installed on the machine, or value() throws. They cover different
    // signs, which lets the checks below tell the cuts apart.
    std::filesystem::path font = "/usr/share/fonts/truetype/noto/NotoMusic-Regular.ttf";
    if (cut[0] == 'B') font = "/usr/share/fonts/truetype/noto/NotoKufiArabic-Bold.ttf";
    Write("fonts/Own-" + std::string(cut) + ".ttf", Files::Read(font).value());
  }
  std::filesystem::path bundle;
  // The same checks run twice, first on loose files and then on the bundle, with a restart in
  // between.
  for (bool packed : {false, true}) {
    SCOPED_TRACE(packed);
    if (packed) {
      Restart();
      bundle = Pack();
      Bundle::Load(bundle);
    }
    EXPECT_EQ(Assets::Find<Sprite>("part")->part.size, (Vector2{2, 2}));
    EXPECT_EQ(Assets::Find<Sprite>("icons/sheet")->Pixels().At(0, 0), (Colour8{1, 2, 3, 255}));
    EXPECT_EQ(Assets::Find<Template>("row")->Root().tag, "of the template");
    // There is a part, but it is a picture; asking for it as a template finds nothing.
    EXPECT_FALSE(Assets::Find<Template>("part"));
    EXPECT_EQ(Load("first"), "");
    EXPECT_EQ(Scenes::Find("first")->Roots().at(0)->tag, "of the template");
    auto font = Assets::Find<FontAsset>("Own-Regular")->font;
    EXPECT_EQ(font->name, "Own-Regular");
    EXPECT_FALSE(font->CutFor(U'\U0001D11E', false, false).embolden);
    // The bold cut has the Arabic letter, so asking for bold has to lead to another file than
    // asking for regular.
    EXPECT_NE(font->CutFor(U'ب', true, false).file, font->CutFor(U'ب', false, false).file);
  }
}

TEST_F(BundleTest, ItsAssetsGoWithItOrStayForThoseWhoHoldThem) {
  Write("templates/row.json", R"({"name": "old"})");
  std::filesystem::path bundle = Pack();
  for (auto what : {Bundle::Assets::Go, Bundle::Assets::Stay}) {
    Handle<Bundle> loaded = Bundle::Load(bundle);
    Handle<Template> row = Assets::Find<Template>("row");
    loaded->Unload(what);
    EXPECT_FALSE(loaded);
    // With Go the handle empties along with the bundle; with Stay it keeps its template. In both
    // cases the name can't be found any more.
    EXPECT_EQ(bool(row), what == Bundle::Assets::Stay);
    EXPECT_FALSE(Assets::Find<Template>("row"));
  }
}

TEST_F(BundleTest, DamageIsToldWhereverItLies) {
  Write("data/a.txt", "some bytes");
  Write("data/b.txt", "");
  const std::string whole = Files::Read(Pack()).value();
  const std::filesystem::path file = folder / "damaged.bundle";
  const Hash128 version = Bundle::VersionOf(folder / "all.bundle");
  EXPECT_TRUE(Bundle::IsIntact(whole, version));

  // Writes the bytes, then loads and reads them. The result is what a.txt held, or "told" if a
  // ContentError came, which must name the file.
  auto read = [&](const std::string& bytes) {
    std::ofstream(file) << bytes;
    EXPECT_FALSE(Bundle::IsIntact(bytes, version));
    try {
      Handle<Bundle> bundle = Bundle::Load(file);
      // A change may hit the stored name, so that the file is missing from the bundle. That counts
      // as harmless, as no wrong text is given out.
      std::string text = bundle->Holds("data/a.txt") ? bundle->Read("data/a.txt") : "some bytes";
      bundle->Unload(Bundle::Assets::Go);
      return text;
    } catch (const ContentError& error) {
      EXPECT_NE(std::string(error.what()).find("damaged.bundle"), std::string::npos);
      // The error may come from reading, after the bundle was loaded, so what is left is unloaded
      // before the next round.
      for (const auto& left : Bundle::Loaded()) left->Unload(Bundle::Assets::Go);
      return std::string("told");
    }
  };
  // Tries every shorter length, and two flipped bits in each byte. A cut must be reported; a
  // change may go unnoticed only if the text still reads right.
  for (std::size_t at = 0; at < whole.size(); ++at) {
    EXPECT_EQ(read(whole.substr(0, at)), "told") << "cut at " << at;
    for (char change : {1, 64}) {
      std::string bytes = whole;
      bytes[at] = char(bytes[at] ^ change);
      std::string text = read(bytes);
      EXPECT_TRUE(text == "told" || text == "some bytes") << "changed at " << at << ": " << text;
    }
  }
  EXPECT_FALSE(std::filesystem::exists(file)) << "the last byte was read, and the bundle is no use";
  EXPECT_THROW(Bundle::Load(folder / "missing.bundle"), ContentError);
}

}  // namespace
