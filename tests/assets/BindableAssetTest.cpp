/*
 * Tests a bindable cell that holds the id of an asset and loads the asset only when it is read.
 * The tests set ids, read the cell and count how often it reports a change. They cover fallbacks,
 * assets that vanish with their bundle, pictures that arrive with a later download, and ids that
 * nothing matches. Reading is therefore not neutral here: it may load, notify listeners and reset
 * the id.
 */
#include "assets/BindableAsset.h"

#include <gmock/gmock.h>

#include "assets/BundleDownload.h"
#include "assets/BundleInfos.h"
#include "assets/LoadedBundles.h"
#include "engine/assets/Sprite.h"
#include "engine/bundles/BundleCache.h"
#include "engine/content/Assets.h"
#include "engine/content/Bundle.h"
#include "engine/platform/Files.h"
#include "engine/platform/Folders.h"
#include "support/EngineTest.h"

namespace {

constexpr std::int32_t kSword = CRCUtils::GenerateInt("sword");
constexpr std::int32_t kShield = CRCUtils::GenerateInt("shield");
// No file is written under this name, so loading it fails.
constexpr std::int32_t kLost = CRCUtils::GenerateInt("lost");

class BindableAssetTest : public EngineTest {
 protected:
  BindableAssetTest() {
    for (const char* name : {"sword", "shield"}) {
      std::string file = std::string("pictures/") + name + ".png";
      WriteContent(file, "");
      Picture(1, 1).SavePng(folder / file);
    }
    cell.Changed += {kNoOwner, [this] { ++told; }};
  }
  // Dereferencing the cell is what sets off the loading, so a test that wants to see the state
  // before it must use IsNull.
  std::string Shown() { return *cell ? (*cell)->name : "nothing"; }

  BindableAsset<Sprite> cell;
  int told = 0;
};

TEST_F(BindableAssetTest, LoadsWhatItWasAskedForWhenItIsRead) {
  EXPECT_EQ(Shown(), "nothing");
  // Setting the id reports one change but loads nothing; the first read loads the picture and
  // reports the second.
  cell.SetCRC(kSword);
  EXPECT_TRUE(cell.IsNull());
  EXPECT_EQ(told, 1);
  EXPECT_EQ(Shown(), "sword");
  EXPECT_EQ(told, 2);
  // Both calls and the read after them add only one to the count.
  cell.SetCRC(kShield);
  cell.SetCRC(kSword);  // never mind
  EXPECT_EQ(Shown(), "sword");
  EXPECT_EQ(told, 3);
}

TEST_F(BindableAssetTest, FallsBackAndTriesAgain) {
  std::vector<std::string> loaded;
  auto note = [&](std::int32_t id, const Handle<Sprite>& sprite) {
    loaded.push_back((id == kLost ? "lost: " : "") + sprite->name);
  };
  // The cell shows the fallback but goes on naming the id it was asked for. The callback gets that
  // id, too, together with the fallback's picture.
  cell.SetCRC(kLost, kShield, {kNoOwner, note});
  EXPECT_EQ(Shown(), "shield");
  EXPECT_EQ(cell.GetCRC(), kLost);
  EXPECT_THAT(loaded, testing::ElementsAre("lost: shield"));

  told = 0;
  // Asking again for the same id changes nothing while the fallback is shown.
  cell.SetCRC(kLost);
  EXPECT_EQ(told, 0);
  cell.SetCRC(0);
  EXPECT_EQ(Shown(), "nothing");
  // This time there is no fallback, so the failed read leaves the cell without an id.
  cell.SetCRC(kLost);
  EXPECT_EQ(Shown(), "nothing");
  EXPECT_EQ(cell.GetCRC(), 0);
}

TEST_F(BindableAssetTest, WhatWentWithItsBundleIsLoadedAnew) {
  cell.SetCRC(kSword);
  EXPECT_EQ(Shown(), "sword");
  // Clearing the assets empties the cell from outside. It still knows its id, so the next read
  // loads the picture again.
  Assets::Clear();
  EXPECT_TRUE(cell.IsNull());
  EXPECT_EQ(Shown(), "sword");

  cell.SetCRC(kLost, kShield);
  EXPECT_EQ(Shown(), "shield");
  Assets::Clear();
  EXPECT_EQ(Shown(), "shield") << "the fallback is still wanted";

  // Once bound to another value, the cell shows that value, even an empty one, and not its own
  // fallback.
  Bindable<Handle<Sprite>> empty;
  cell.BindTo(&empty);
  EXPECT_EQ(Shown(), "nothing");
}

// The download has not come to its bundle.
TEST_F(BindableAssetTest, AStandInMakesWayForAPictureThatComesLater) {
  Folders::persistentData = folder;
  const Bundle::Packed packed = Bundle::Pack(
      {{"pictures/wood.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="2" height="1"/>)"}});
  Files::Write(BundleCache::ShippedFolder() / "icons.bundle", packed.bytes);
  const Server::BundleInfo info{.bundleName = "icons", .bundleHash = packed.version.ToText()};
  Server::AssetList list;
  // The list says which bundle holds the picture, and the lookup is built from it afterwards. The
  // id "wood" is thus known although its bundle isn't loaded yet.
  list.assets.push_back({.bundleId = IdOf(info), .assetName = "wood"});
  CurrentAssetList::StoreAssetList(list);
  BundleRegistry::GenerateAssetLookup();
  constexpr std::int32_t kWood = CRCUtils::GenerateInt("wood");

  BindableAsset<Sprite> withoutStandIn;
  withoutStandIn.SetCRC(kWood);
  // This read comes too early and finds nothing, but the cell must not give up the id for it.
  EXPECT_FALSE(*withoutStandIn);
  cell.SetCRC(kWood, kShield);
  EXPECT_EQ(Shown(), "shield");
  told = 0;
  // The bundle has to be stored before the completion is announced, because listeners look for
  // their pictures right then.
  LoadedBundles::StoreAssetBundle(BundleCache::Load(AddressOf(info), VersionOf(info)), info);
  BundleDownload::_onDownloadComplete();
  EXPECT_GT(told, 0) << "who shows it looks again";
  EXPECT_EQ(Shown(), "wood");
  EXPECT_TRUE(*withoutStandIn);
  EXPECT_TRUE(logged.empty());
}

// Views ask with every refresh.
TEST_F(BindableAssetTest, WhatNobodyHasIsReportedOnce) {
  // The failed read drops the id, so each round really asks again, and still only one line is
  // logged.
  for (int refresh = 0; refresh < 3; ++refresh) {
    cell.SetCRC(kLost);
    EXPECT_EQ(Shown(), "nothing");
  }
  EXPECT_EQ(logged.size(), 1u);
}

TEST_F(BindableAssetTest, LoadsAlsoAfterItHeldNothing) {
  cell = nullptr;
  cell.SetCRC(kSword);
  EXPECT_EQ(Shown(), "sword");
}

TEST_F(BindableAssetTest, ItsCallbackMayAskForAnother) {
  // The callback runs while the sword is being read and asks for the shield. The outer read must
  // then return the shield and not the picture it had started with.
  cell.SetCRC(kSword, 0, {kNoOwner, [this] {
                            cell.SetCRC(kShield);
                            EXPECT_EQ(Shown(), "shield");
                          }});
  EXPECT_EQ(Shown(), "shield");
  EXPECT_EQ(cell.GetCRC(), kShield);
}

TEST_F(BindableAssetTest, AnAssetThatIsSetDirectlyTellsItsId) {
  cell = BundleRegistry::LoadAsset<Sprite>(kSword);
  EXPECT_EQ(cell.GetCRC(), kSword);
  // The id matches the picture that was assigned, so no second change is reported.
  cell.SetCRC(kSword);
  EXPECT_EQ(told, 1);
  cell = nullptr;
  EXPECT_EQ(cell.GetCRC(), 0);
}

}  // namespace
