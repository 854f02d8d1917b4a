/*
 * Checks how assets and components are found by the ids of their names as bundles come and go. The
 * fixture writes its bundles where the application's own ones lie, so no download takes part.
 * LoadAll then does the three steps in their order: store the list, build the lookup from it, load
 * the bundles. Tests that need a state in between do these steps themselves, and the size of
 * logged tells which misses were reported.
 */
#include "assets/BundleRegistry.h"

#include "assets/BundleInfos.h"
#include "assets/LoadedBundles.h"
#include "assets/ResourceValidator.h"
#include "engine/assets/Sprite.h"
#include "engine/audio/AudioClip.h"
#include "engine/bundles/BundleCache.h"
#include "engine/content/Assets.h"
#include "engine/objects/Template.h"
#include "engine/platform/Files.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Text.h"
#include "enums/Resources.h"
#include "support/EngineTest.h"

namespace {

constexpr const char* kPicture =
    R"(<svg xmlns="http://www.w3.org/2000/svg" width="2" height="1"/>)";

int Id(std::string_view name) { return CRCUtils::GenerateInt(name); }

/// A list with two bundles that came with the application, and a picture of its own.
class BundleRegistryTest : public EngineTest {
 protected:
  BundleRegistryTest() {
    Folders::persistentData = folder;
    // Lies in the content folder outside any bundle, so it can be found without a list.
    WriteContent("pictures/own.svg", kPicture);
    AddBundle({.bundleName = "icons"}, {{"pictures/resource_Wood.svg", kPicture}});
    AddBundle({.bundleName = "rows", .isDynamic = true},
              {{"templates/row.json", R"({"name": "row", "components": {"Text": {}}})"}});
  }

  // The hash has to come from the packed bytes, because the cache is later asked for exactly this
  // version. The info is moved last, as its id is still needed for the assets.
  void AddBundle(Server::BundleInfo info, const std::map<std::string, std::string>& files) {
    Bundle::Packed packed = Bundle::Pack(files);
    Files::Write(BundleCache::ShippedFolder() / (NameOf(info) + ".bundle"), packed.bytes);
    info.bundleHash = packed.version.ToText();
    for (const auto& [path, bytes] : files) {
      list.assets.push_back({.bundleId = IdOf(info), .assetName = Assets::NameOf(path)});
    }
    list.bundles.push_back(std::move(info));
  }
  void LoadAll() {
    CurrentAssetList::StoreAssetList(list);
    BundleRegistry::GenerateAssetLookup();
    for (const auto& info : list.bundles) {
      LoadedBundles::StoreAssetBundle(BundleCache::Load(AddressOf(info), VersionOf(info)), info);
    }
  }

  Server::AssetList list;
};

TEST_F(BundleRegistryTest, AssetsAreFoundByTheirIdsOnceTheirBundleIsLoaded) {
  // The file is called own, so the ids take no account of upper and lower case.
  EXPECT_TRUE(BundleRegistry::LoadAsset<Sprite>(Id("OWN")));
  // The id 0 means no asset and is passed over without a log line, unlike an unknown id.
  EXPECT_FALSE(BundleRegistry::LoadAsset<Sprite>(0));
  EXPECT_EQ(logged.size(), 0u);
  EXPECT_FALSE(BundleRegistry::GetResourceImage(Resources::Wood)) << "nobody has told of it yet";
  // Must hold before the entry is read.
  ASSERT_EQ(logged.size(), 1u);
  EXPECT_NE(logged[0].find("assetInfo " + std::to_string(Id("resource_Wood")) + " not found: NULL"),
            -1ul);

  LoadAll();
  EXPECT_TRUE(BundleRegistry::GetResourceImage(Resources::Wood));
  EXPECT_EQ(BundleRegistry::AssetName(Id("RESOURCE_WOOD")), "resource_Wood");
  // The asset exists but is no sound: the result is empty and, as the count at the end shows,
  // nothing is logged.
  EXPECT_FALSE(BundleRegistry::LoadAsset<AudioClip>(Id("resource_Wood")));
  EXPECT_FALSE(BundleRegistry::LoadAsset<Sprite>(Id("x"), BundleRegistry::Errors::Suppressed));
  EXPECT_FALSE(BundleRegistry::AssetExists(Id("x")));
  EXPECT_FALSE(BundleRegistry::AssetExists(Id("icons"))) << "a bundle is no asset";
  EXPECT_EQ(BundleRegistry::LoadAsset<SceneObject>(Id("row"))->name, "row");
  // Still the one line from before the list came, so none of the calls since then has logged.
  EXPECT_EQ(logged.size(), 1u);
}

TEST_F(BundleRegistryTest, ComponentsAreRememberedUntilTheNextList) {
  LoadAll();
  EXPECT_TRUE(BundleRegistry::LoadComponentAndCache<Text>(Id("row")));
  EXPECT_FALSE(BundleRegistry::LoadComponentAndCache<Button>(Id("row")));
  // Asked twice on purpose: the second miss must be answered from memory and add no line.
  for (int i = 0; i < 2; ++i) EXPECT_FALSE(BundleRegistry::LoadComponentAndCache<Text>(Id("new")));
  EXPECT_EQ(logged.size(), 1u) << "a miss is remembered as well";

  AddBundle({.bundleName = "more"},
            {{"templates/new.json", R"({"name": "new", "components": {"Text": {}}})"}});
  // Storing the new list forgets the remembered misses; otherwise "new" would stay missing though
  // its bundle is now there.
  LoadAll();
  EXPECT_TRUE(BundleRegistry::LoadComponentAndCache<Text>(Id("new")));
}

TEST_F(BundleRegistryTest, AComponentIsThereAsSoonAsItsBundleIs) {
  CurrentAssetList::StoreAssetList(list);
  BundleRegistry::GenerateAssetLookup();
  // The list names the asset but its bundle is not loaded. Unlike a miss for an unknown id, this
  // one must not stick once the bundle is stored.
  EXPECT_FALSE(BundleRegistry::LoadComponentAndCache<Text>(Id("row")));
  LoadedBundles::StoreAssetBundle(
      BundleCache::Load(AddressOf(list.bundles[1]), VersionOf(list.bundles[1])), list.bundles[1]);
  EXPECT_TRUE(BundleRegistry::LoadComponentAndCache<Text>(Id("row")));
}

TEST_F(BundleRegistryTest, ADynamicBundleComesBackWhenItIsNeeded) {
  LoadAll();
  Handle<Text> text = BundleRegistry::LoadComponentAndCache<Text>(Id("row"));
  EXPECT_TRUE(LoadedBundles::UnloadDynamicBundle("rows"));
  // Unloading destroys the template, and handles to it turn empty instead of dangling.
  EXPECT_FALSE(text);
  // Nothing is loaded by hand here: the lookup itself fetches the dynamic bundle again.
  EXPECT_TRUE(BundleRegistry::LoadComponentAndCache<Text>(Id("row")));
  // A bundle that is not dynamic refuses to be unloaded this way, and its picture stays. The flush
  // below does remove it, and no lookup brings it back.
  EXPECT_FALSE(LoadedBundles::UnloadDynamicBundle("icons"));
  EXPECT_TRUE(BundleRegistry::GetResourceImage(Resources::Wood));
  LoadedBundles::FlushBundles(false);
  EXPECT_FALSE(BundleRegistry::GetResourceImage(Resources::Wood));
}

TEST_F(BundleRegistryTest, ValidatorsKnowTheNamesOfTheirTemplates) {
  SceneObject& icon = SceneObject::New("wood");
  auto& validator = icon.Add<ResourceValidator>();
  // The correct name is "resource_" followed by the name of the value, so Wood asks for
  // resource_Wood.
  validator.resourceType = Resources::Wood;
  std::string error;
  EXPECT_FALSE(validator.ValidateName(error));
  EXPECT_EQ(error, "Current Name: wood\nCorrect Name: resource_Wood");
  icon.name = "resource_Wood";
  // The text is emptied before the call, so the next check shows that a match writes nothing.
  EXPECT_TRUE(validator.ValidateName(error = ""));
  EXPECT_EQ(error, "");
}

}  // namespace
