/*
 * Checks which bundles are loaded at the very start, before any server is asked. The fixture packs
 * two bundles into an application folder, and Start stands for a new run on the same device.
 * FirstBundles::Load then has to choose between the application's own list and the one saved by
 * the last run.
 */
#include "assets/FirstBundles.h"

#include "assets/BundleInfos.h"
#include "assets/CachedBundleLists.h"
#include "diagnostics/native/StandIns.h"
#include "engine/bundles/BundleCache.h"
#include "engine/content/Assets.h"
#include "engine/objects/Template.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "support/EngineTest.h"
#include "tools/bundles/BundlePacker.h"

namespace {

class FirstBundlesTest : public EngineTest {
 protected:
  FirstBundlesTest() {
    Files::Write(folder / "content/templates/boot.json", R"({"name": "boot"})");
    Files::Write(folder / "content/templates/later.json", R"({"name": "later"})");
    Files::Write(folder / "content/bundles.json",
                 R"({"first": {"priority": 1, "files": ["templates/boot"]},
                     "second": {"priority": 2, "files": ["templates/later"]}})");
    // Both priorities are low enough for the bundles to ship with the application, so a bundle
    // that is not loaded was left out by choice.
    BundlePacker(std::vector{folder / "content"}).WriteApplication(folder / "application");
    Start();
  }
  // Preferences have to be written before Restart, or the next run would not see what the test has
  // set. The folders are set again afterwards, always to the same places.
  void Start() {
    Frames(1);  // writes the preferences
    Restart();
    Folders::content = folder / "application";
    Folders::persistentData = Folders::temporaryCache = folder;
    StandIns::Provide();
  }
};

TEST_F(FirstBundlesTest, OnlyTheMostNeededAreLoaded) {
  FirstBundles::Load();
  EXPECT_TRUE(Assets::Find<Template>("boot"));
  EXPECT_FALSE(Assets::Find<Template>("later"));
}

TEST_F(FirstBundlesTest, TheLastRunsListCountsForItsOwnBuildOnly) {
  FirstBundles::Load();
  Server::AssetList fromServer = CurrentAssetList::Get();
  // Marks the list, so that later checks can tell it from the application's own.
  fromServer.downloadPath = "http://host";
  CurrentAssetList::StoreAssetList(fromServer);
  CachedBundleLists::SaveCachedAssetInfo(fromServer);
  // Any file will do: it only shows whether the cache is kept or emptied.
  Files::Write(BundleCache::Folder() / "downloaded.bundle", "bytes");

  Start();
  FirstBundles::Load();
  EXPECT_EQ(CurrentAssetList::DownloadPath(), "http://host");
  EXPECT_GT(BundleCache::BytesInUse(), 0);

  // As if another build had saved the lists. From then on the application's own list counts and
  // the cache is emptied.
  Preferences::Set("CachedBundleVersion", "another");
  for (const char* start : {"the first of the new build", "the next"}) {
    SCOPED_TRACE(start);
    Start();
    FirstBundles::Load();
    EXPECT_EQ(CurrentAssetList::DownloadPath(), "");
    EXPECT_EQ(BundleCache::BytesInUse(), 0);
    EXPECT_TRUE(Assets::Find<Template>("boot"));
    // Saves the lists as a finished run would, so the second round starts with lists of the new
    // build.
    CachedBundleLists::SaveCachedAssetInfo(CurrentAssetList::Get());
  }
}

TEST_F(FirstBundlesTest, ADamagedListCountsAsNone) {
  for (const char* damaged : {"", "\x0A\x7F", "<html>"}) {
    FirstBundles::Load();
    CachedBundleLists::SaveCachedAssetInfo(CurrentAssetList::Get());
    // Overwrites the saved list while the preferences still speak of it, so the damage shows only
    // on reading.
    ASSERT_TRUE(Files::Write(CurrentAssetList::LocalFolder() / "AssetList", damaged));
    Start();
    FirstBundles::Load();
    EXPECT_TRUE(Assets::Find<Template>("boot")) << damaged;
    // Gives the next kind of damage a fresh run to begin with.
    Start();
  }
}

TEST_F(FirstBundlesTest, TheApplicationsOwnCopyServesUntilANewVersionIsThere) {
  FirstBundles::Load();
  Server::AssetList fromServer = CurrentAssetList::Get();
  // A version that the device does not have. The next run keeps the server's list with this hash,
  // yet loads "boot" from the older copy in the application.
  fromServer.bundles[0].bundleHash = std::string(32, 'a');
  CurrentAssetList::StoreAssetList(fromServer);
  CachedBundleLists::SaveCachedAssetInfo(fromServer);

  Start();
  FirstBundles::Load();
  EXPECT_EQ(CurrentAssetList::Get().bundles[0].bundleHash, std::string(32, 'a'));
  EXPECT_TRUE(Assets::Find<Template>("boot"));
}

}  // namespace
