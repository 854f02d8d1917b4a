/*
 * Checks the packed content from both ends. One test loads what the build has packed and compares
 * it with the source folder file by file, pictures by their pixels and the rest by their bytes.
 * The other packs a small folder of its own to see how priorities divide files between the
 * application and the host, and which manifests are refused.
 */
#include "tools/bundles/BundlePacker.h"

#include <cstring>

#include "assets/BundleInfos.h"
#include "assets/BundleRegistry.h"
#include "assets/LoadedBundles.h"
#include "engine/assets/Sprite.h"
#include "engine/bundles/BundleCache.h"
#include "engine/content/Assets.h"
#include "engine/content/ContentValue.h"
#include "engine/language/Numbers.h"
#include "engine/platform/Files.h"
#include "support/ContentFolder.h"
#include "support/EngineTest.h"

namespace {

class BundlePackerTest : public EngineTest {
 protected:
  /// As a sprite, also where that was cut out of a sheet, and as a texture.
  static void ExpectPicture(const Picture& source, const std::string& name) {
    // The same name yields both forms. A failed check leaves this helper only, so the walk through
    // the content goes on with the next file.
    Handle<Sprite> sprite = Assets::Find<Sprite>(name);
    Handle<Texture> texture = Assets::Find<Texture>(name);
    ASSERT_TRUE(sprite && texture) << name;
    EXPECT_EQ(sprite->part.size, source.Size()) << name;
    EXPECT_EQ(sprite->part.border, source.border) << name;
    const Picture &sheet = sprite->Pixels(), &whole = texture->picture;
    const int left = RoundToInt(sprite->part.texture.x * float(sheet.Width()));
    // Texture coordinates count from the bottom, rows from the top. On a sheet 100 rows high, a
    // part with y 0.7 and height 0.2 starts at row 10. Rounding removes what the float division
    // has left over.
    const int top = RoundToInt((1 - sprite->part.texture.y - sprite->part.texture.height) *
                               float(sheet.Height()));
    // The sizes are compared first, since the row comparison would otherwise read past the end of
    // a smaller picture.
    bool isSame = whole.Width() == source.Width() && whole.Height() == source.Height();
    for (int row = 0; isSame && row < source.Height(); ++row) {
      const std::size_t bytes = std::size_t(source.Width()) * sizeof(Colour8);
      isSame = std::memcmp(source.Row(row), whole.Row(row), bytes) == 0 &&
               std::memcmp(source.Row(row), sheet.Row(top + row) + left, bytes) == 0;
    }
    EXPECT_TRUE(isSame) << name;
    // The sheet is left out, as other sprites can lie on it too.
    for (const Picture* read : {&source, &whole}) {
      if (read->Late()) read->Late()->LetGo();
    }
  }
};

TEST_F(BundlePackerTest, EveryAssetOfTheContentIsThereInWhatPlayersInstall) {
  Folders::content = PACKED_CONTENT;  // as the build has written it
  Folders::persistentData = folder / "data";
  CurrentAssetList::LoadAssetListFromStreamingAssets();
  BundleRegistry::GenerateAssetLookup();
  // Each bundle in the list is loaded whatever its priority, so that a missing asset can only be
  // the packer's doing.
  for (const Server::BundleInfo& info : CurrentAssetList::Get().bundles) {
    LoadedBundles::StoreAssetBundle(BundleCache::Load(AddressOf(info), VersionOf(info)), info);
  }
  for (const auto& entry : std::filesystem::recursive_directory_iterator(ContentFolder())) {
    std::string path = entry.path().lexically_relative(ContentFolder());
    if (!entry.is_regular_file() || path == "bundles.json") continue;
    if (path.starts_with("world/")) {
      EXPECT_FALSE(ContentBytes::Find(path)) << path << " is for the local world alone";
      continue;
    }
    std::string asset = Assets::NameOf(path);
    // A picture may have ended up inside a sheet, so its file's bytes are no measure; its pixels
    // are. The .json files beside the pictures are compared as bytes.
    if (path.starts_with("pictures/") && entry.path().extension() != ".json") {
      ExpectPicture(Picture::Load(entry.path()), asset);
    } else {
      EXPECT_EQ(ContentBytes::Read(path).bytes, Files::Read(entry)) << path;
    }
    // The expected name depends on whether the path has a folder: templates/row.json has one and
    // must be known as row.
    EXPECT_EQ(BundleRegistry::AssetName(CRCUtils::GenerateInt(asset)),
              path.find('/') == path.npos ? "" : asset);
  }
}

TEST_F(BundlePackerTest, PrioritiesDecideWhatComesWithTheApplication) {
  for (const char* file : {"a/1", "a/2", "b/3", "b/4"}) WriteContent(file, file);
  // 99 is the last priority that ships with the application and 100 the first that does not. "a/"
  // takes in the whole folder, but a/1 already belongs to "early" and is not packed twice.
  WriteContent("bundles.json", R"({"early": {"priority": 99, "files": ["a/1"]},
                                   "late": {"priority": 100, "isDynamic": true, "files": ["a/", "b/3"]}})");
  BundlePacker packer(std::vector{folder});
  packer.WriteApplication(folder / "out");
  packer.WriteHost(folder / "host");
  EXPECT_TRUE(std::filesystem::exists(folder / "out/AssetBundles/early.bundle"));
  EXPECT_FALSE(std::filesystem::exists(folder / "out/AssetBundles/late.bundle"));
  EXPECT_TRUE(std::filesystem::exists(folder / "host/late.bundle"));
  // b/4 is in no bundle and is written as a plain file; b/3 is in one and must not appear a second
  // time.
  EXPECT_EQ(Files::Read(folder / "out/b/4"), "b/4");
  EXPECT_FALSE(std::filesystem::exists(folder / "out/b/3"));
  for (const char* file : {"out/b/4", "host/late.bundle"}) {
    // Files must be readable for other users as well, not only for the one who packed them.
    const auto allowed = std::filesystem::status(folder / file).permissions();
    EXPECT_NE(allowed & std::filesystem::perms::others_read, std::filesystem::perms::none) << file;
  }
  // a/1, a/2 and b/3 make three; the last belongs to "late", the second bundle.
  ASSERT_EQ(packer.list.assets.size(), 3u);
  EXPECT_EQ(packer.list.assets[2].bundleId, IdOf(packer.list.bundles[1]));
  EXPECT_TRUE(packer.list.bundles[1].isDynamic);

  // In turn: a file that is not there, a wrong key, two bundles with files of one name, and a
  // bundled file that shares its name with a loose one.
  for (const char* manifest :
       {R"({"x": {"files": ["nothing"]}})", R"({"x": {"file": []}})",
        R"({"x": {"files": ["a/1"]}, "y": {"files": ["c/1"]}})", R"({"x": {"files": ["a/1"]}})"}) {
    WriteContent("c/1", "of the same name as a/1");
    WriteContent("bundles.json", manifest);
    EXPECT_THROW(BundlePacker(std::vector{folder}), ContentError) << manifest;
  }
}

}  // namespace
