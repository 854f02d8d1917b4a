/*
 * Fetches the asset list from the server, then its bundles in order of priority, and tells
 * listeners when the player's tier and when everything is there. RequestAssetList leads to
 * OnAssetListReceived, which prepares the figures and has _onBundlesReadyToDownload fired;
 * StartAssetBundleDownload starts the one download task. A failure ends that task and asks for the
 * list again after a pause. currentPriority_ and targetPriority_ mark how far the download is and
 * how far the player needs it, and toldPriorityComplete_ keeps later work off the loading page.
 */
#include "assets/BundleDownload.h"

#include "assets/BundleInfos.h"
#include "assets/BundleRegistry.h"
#include "assets/CachedBundleLists.h"
#include "assets/LoadedBundles.h"
#include "assets/StreamedFiles.h"
#include "core/LoadingScreen.h"
#include "core/NetworkUtils.h"
#include "core/ResourceUtils.h"
#include "core/device/SupportedDevices.h"
#include "diagnostics/VNOutput.h"
#include "diagnostics/telemetry/MetricsCollector.h"
#include "engine/bundles/BundleCache.h"
#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"
#include "engine/values/EnumInfo.h"
#include "enums/Strings.h"
#include "net/Client.h"
#include "net/GameServer4X.h"

ENUM_MEMBERS(BundleDownload::DownloadStates, WaitingForConnection, DownloadFailed,
             DownloadingBundles, DownloadComplete)
MEMBERS(BundleDownload)

using States = BundleDownload::DownloadStates;

// Complete until a list is asked for, so that IsSceneBundleReady holds no scene back before that.
Global<States> BundleDownload::downloadState(States::DownloadComplete);
Global<Event<>> BundleDownload::_onBundlesReadyToDownload;
Global<Event<>> BundleDownload::_onPriorityDownloadComplete;
Global<Event<>> BundleDownload::_onDownloadComplete;

namespace {
/// The assets of some bundles are in use all the time. Once loaded, they keep their old version.
bool StaysAsItIs(const Server::BundleInfo& bundle) {
  return bundle.doNotUnloadAssets && LoadedBundles::FindOrReload(IdOf(bundle));
}
}  // namespace

// The bound itself is left out: of priorities 10, 50 and 100, a bound of 100 counts two.
int BundleTiers::BundleCount(std::int32_t belowPriority) {
  const auto& bundles = CurrentAssetList::Get().bundles;
  return int(std::count_if(bundles.begin(), bundles.end(), [=](const Server::BundleInfo& bundle) {
    return bundle.bundlePriority < belowPriority;
  }));
}

void BundleDownload::OnCreate() {
  MonoSingleton::OnCreate();
  // The list comes through this event and not through the answer to the request, so this must be
  // in place before the first request.
  GameServer4X::_onAssetList += {this, &BundleDownload::OnAssetListReceived};
}

// Loads what a former run left in the cache, without asking the server. A bundle that fails marks
// the state, but the others are still loaded.
void BundleDownload::LoadCachedAssetBundles() {
  constexpr int kFirstPriority = 50;  // those before it are loaded by the download in any case
  if (!CachedBundleLists::IsCacheValidForBuild()) return;
  downloadState = States::DownloadComplete;
  for (const Server::BundleInfo& info : CachedBundleLists::Bundles()) {
    if (info.bundlePriority < kFirstPriority || !LoadedBundles::IsBundleCached(info) ||
        LoadedBundles::IsBundleLoaded(info)) {
      continue;
    }
    Handle<Bundle> bundle = BundleCache::Load(AddressOf(info), VersionOf(info));
    if (!bundle) downloadState = States::DownloadFailed;
    LoadedBundles::StoreAssetBundle(bundle, info);
  }
  for (const Server::FileInfo& file : CachedBundleLists::Files()) StreamedFiles::Register(file);
}

void BundleDownload::RequestAssetList() {
  // The priority bundles are there already, so whoever waits for them need not wait for the new
  // list.
  if (downloadState == States::DownloadingBundles && HasDownloadedPriorityBundles()) {
    _onPriorityDownloadComplete();
  }
  setupProcess_.Stop();
  downloadState = States::DownloadingBundles;
  const Server::AssetList& held = CurrentAssetList::Get();
  // The hash goes along only if a list with a download path is held. An answer without a path
  // means that this list still holds.
  GameServer4X::Send(Server::AssetListRequest{.platform = ResourceUtils::GetPlatformIdentifier(),
                                              .subPlatform = SupportedDevices::TextureFamily(),
                                              .hash = held.downloadPath.empty() ? "" : held.hash},
                     {this,
                      [this](int, int status) {
                        if (IsHandled(status)) return;
                        // DownloadAssetBundles reads this state after each bundle, and a failed
                        // list request must not end a download that is under way.
                        if (!downloadProcess_) downloadState = States::DownloadFailed;
                        VNOutput::LogError("AssetList request failed. Retrying...");
                        RetryAssetList(5);
                      }},
                     GameServer4X::Login::NotNeeded);
}

void BundleDownload::RetryAssetList(double pause) {
  setupProcess_.Stop();
  setupProcess_ = StartTask(RequestAfter(pause));
}

/// Where the connection is gone by then, the next login asks again.
Task BundleDownload::RequestAfter(double pause) {
  co_await Seconds(pause);
  if (GameServer4X::Connection()->GetClient().IsConnected()) RequestAssetList();
}

void BundleDownload::OnAssetListReceived(const Server::AssetList& list) {
  LoadingScreen::Current->ClearError();
  const bool isHeld = list.downloadPath.empty();
  // A list without a hash can't be compared and counts as new, which begins the download again at
  // the first priority.
  const bool isNew = !isHeld && (list.hash.empty() || list.hash != CurrentAssetList::Get().hash);
  if (isNew) currentPriority_ = BundleTiers::kFirstPriority;
  if (!isHeld) {
    CurrentAssetList::StoreAssetList(list);
    CurrentAssetList::_onDownloadPathUpdated();
  }
  if (HasDownloadedAllBundles()) return BundleDownloadComplete();
  // DownloadAssetBundles walks the list once and relies on rising priorities.
  CurrentAssetList::SortBundles();
  // A slow line may not last for all of them: what goes on is not begun anew.
  if (isNew || !downloadProcess_) PrepareDownload();
  // Kept in setupProcess_, so that a later request or retry stops the wait.
  setupProcess_ = StartTask(TellOnceConnected());
}

void BundleDownload::BundleDownloadComplete() {
  _onBundlesReadyToDownload();
  downloadState = States::DownloadComplete;
  _onPriorityDownloadComplete();
  _onDownloadComplete();
}

void BundleDownload::PrepareDownload() {
  // Must come before PrepareBundleList, which carries over the current bundle's figures while a
  // download runs.
  StopAssetDownload();  // of the former list
  BundleRegistry::GenerateAssetLookup();
  PrepareBundleList(targetPriority_);
  LoadingScreen::Current->ResetProgress(Strings::LOADING_CONNECTING);
  startTime_ = Clock::RealTime();
  showedLoadingPage_ = false;
  downloadState = States::WaitingForConnection;
}

void BundleDownload::PrepareBundleList(std::int32_t belowPriority) {
  // What is on its way counts on, also when it began for a lower tier.
  figures_ = downloadProcess_ ? DownloadFigures{.CurrentDownloadSize = figures_.CurrentDownloadSize,
                                                .CurrentProgress = figures_.CurrentProgress}
                              : DownloadFigures{};
  toldPriorityComplete_ = false;
  // Two missing bundles of 30 and 70 bytes, only the first of them below belowPriority, give an
  // OverallDownloadSize of 30 and an allPrioritiesDownloadSize of 100. Bundles before the first
  // priority are left out, as KeepForNextStart fetches them last.
  for (const Server::BundleInfo& bundle : CurrentAssetList::Get().bundles) {
    if (bundle.bundlePriority < BundleTiers::kFirstPriority) continue;
    if (LoadedBundles::IsBundleCached(bundle) || StaysAsItIs(bundle)) continue;
    figures_.allPrioritiesDownloadSize += bundle.sizeInBytes;
    if (bundle.bundlePriority < belowPriority) figures_.OverallDownloadSize += bundle.sizeInBytes;
  }
}

Task BundleDownload::TellOnceConnected() {
  if (!NetworkUtils::NetworkAvailable()) co_await NetworkUtils::PollForConnection();
  _onBundlesReadyToDownload();
}

void BundleDownload::DetermineBundleTierForPlayer(std::optional<bool> hasCompletedTutorial) {
  if (!hasCompletedTutorial) showedLoadingPage_ = true;  // the first pages stay
  tutorialIsOver_ = hasCompletedTutorial.value_or(false);
  // Nothing known gives tier 1, an unfinished tutorial 3, a finished one 4.
  SetTargetBundleTier(!hasCompletedTutorial ? 1 : *hasCompletedTutorial ? 4 : 3);
}

void BundleDownload::SetTargetBundleTier(int tier) {
  const std::int32_t before = std::exchange(targetPriority_, BundleTiers::BundleTierPriority(tier));
  if (HasDownloadedPriorityBundles()) return;
  // Counting anew zeroes the counts of a running download, so while one runs it is done only for a
  // changed target.
  if (!downloadProcess_ || before != targetPriority_) PrepareBundleList(targetPriority_);
  LoadingScreen::Current->MoveToPage({this, [this] {
                                        if (downloadProcess_) return UpdateLoadingPage();
                                        LoadingScreen::Current->ResetProgress(
                                            Strings::LOADING_CONNECTING);
                                        LoadingScreen::Current->ShowDetail(false);
                                      }});
}

void BundleDownload::StartAssetBundleDownload() {
  if (HasDownloadedAllBundles() || downloadProcess_) return;
  // Also after a failure it begins at the first priority; DownloadAssetBundle passes over what is
  // already loaded.
  currentPriority_ = BundleTiers::kFirstPriority;
  downloadProcess_ = StartTask(DownloadAssetBundles());
}

Task BundleDownload::DownloadAssetBundles() {
  downloadState = States::DownloadingBundles;
  // A copy, because a new list may replace the held one while this task waits.
  const std::vector<Server::BundleInfo> bundles = CurrentAssetList::Get().bundles;
  for (const Server::BundleInfo& bundle : bundles) {
    if (bundle.bundlePriority < currentPriority_) continue;
    currentPriority_ = bundle.bundlePriority;
    // Asked before the fetch, so that the news does not wait for a bundle of a later tier.
    if (!toldPriorityComplete_ && HasDownloadedPriorityBundles()) TellPriorityDownloadComplete();
    co_await DownloadAssetBundle(bundle);
    if (downloadState == States::DownloadFailed) co_return EndDownload();
  }
  currentPriority_ = BundleTiers::kEverything;
  // Where no bundle lies beyond the target tier, the loop had no occasion to tell it.
  if (!toldPriorityComplete_) TellPriorityDownloadComplete();
  for (const Server::BundleInfo& bundle : bundles) {
    if (bundle.bundlePriority < BundleTiers::kFirstPriority) co_await KeepForNextStart(bundle);
  }
  for (const Server::FileInfo& file : CurrentAssetList::Get().files) {
    // A file that fails does not stop the others; EndDownload then sees the state and arranges
    // another try.
    if (!StreamedFiles::Copy(file)) downloadState = States::DownloadFailed;
  }
  EndDownload();
}

void BundleDownload::TellPriorityDownloadComplete() {
  // Set before the event: from here on UpdateLoadingPage and Fail leave the loading screen alone.
  toldPriorityComplete_ = true;
  if (figures_.bundlesDownloaded > 0) {
    MetricsCollector::PriorityDownloadComplete(
        figures_.bundlesDownloaded, figures_.BundlesProcessed,
        TimeSpan::FromSeconds(Clock::RealTime() - startTime_));
  }
  _onPriorityDownloadComplete();
  LoadingScreen::Current->ShowDetail(false);
  // Saved here as well as at the end, so that the next start has the list even if the rest is not
  // finished.
  CachedBundleLists::SaveCachedAssetInfo(CurrentAssetList::Get());
}

Task BundleDownload::DownloadAssetBundle(Server::BundleInfo bundle) {
  const bool comesFromHost = !LoadedBundles::IsBundleCached(bundle);
  // Nothing to fetch: this version is loaded, or an old one stays in use. A bundle that is cached
  // but not loaded goes on to Fetch, without the loading page and the check for space.
  if (LoadedBundles::IsBundleLoaded(bundle) || (comesFromHost && StaysAsItIs(bundle))) {
    ++figures_.BundlesProcessed;
    co_return;
  }
  if (comesFromHost) {
    if (!showedLoadingPage_ && !toldPriorityComplete_) co_await ShowLoadingPage();
    if (BundleCache::FreeBytes() < bundle.sizeInBytes) {
      co_return Fail(ConnectionErrors::DeviceStorageEmpty);
    }
    figures_.CurrentDownloadSize = bundle.sizeInBytes;
  }
  if (figures_.bundlesDownloaded == 0) {
    MetricsCollector::DownloadStarted(CurrentAssetList::DownloadPath(),
                                      BundleCache::BytesInUse() == 0);
  }
  auto fetch = New<BundleFetch>();
  fetch->progressed = {this, [this](float progress) {
                         figures_.CurrentProgress = progress;
                         UpdateLoadingPage();
                       }};
  co_await BundleCache::Fetch(AddressOf(bundle), VersionOf(bundle), fetch);
  // Cleared before the outcome is looked at, so that a failed bundle does not stay behind as under
  // way.
  figures_.CurrentDownloadSize = 0;
  if (!fetch->bundle) {
    VNOutput::LogWarning(fetch->error);
    co_return Fail(ConnectionErrors::AssetBundleDownloadFailed);
  }
  LoadedBundles::StoreAssetBundle(fetch->bundle, bundle);
  // Counts bundles from the cache too; only the bytes below are limited to what came from the
  // host.
  ++figures_.bundlesDownloaded;
  ++figures_.BundlesProcessed;
  if (comesFromHost) figures_.sizeOfBundlesDownloaded += bundle.sizeInBytes;
  MetricsCollector::BundleDownload(NameOf(bundle));
  UpdateLoadingPage();
  co_await NextFrame();
}

/// The first scenes live on the bundles that were loaded before them: new versions wait for the
/// next start, and until they are there the old ones do.
Task BundleDownload::KeepForNextStart(Server::BundleInfo bundle) {
  if (LoadedBundles::IsBundleCached(bundle) || BundleCache::FreeBytes() < bundle.sizeInBytes) {
    co_return;
  }
  auto fetch = New<BundleFetch>();
  co_await BundleCache::Fetch(AddressOf(bundle), VersionOf(bundle), fetch);
  if (fetch->bundle) {
    // The fetch was for the cache alone, so the bundle is not stored among the loaded ones.
    fetch->bundle->Unload(Bundle::Assets::Go);
  } else {
    VNOutput::LogWarning(fetch->error);
  }
}

/// Before the first download: what is on screen would change below the player's fingers.
Task BundleDownload::ShowLoadingPage() {
  showedLoadingPage_ = true;
  if (!LoadingScreen::Current->IsLoaded()) co_return;
  // Shared by the callback and this task, so that it lasts as long as either needs it.
  auto loaded = New<bool>(false);
  Callback<void()> whenLoaded(this, [loaded] { *loaded = true; });
  LoadingScreen::Current->MoveToPage(whenLoaded);
  co_await Until([&loaded] { return *loaded; });
  LoadingScreen::Current->UnloadOtherPages();
}

// Only notes the failure. DownloadAssetBundles sees it once the bundle's task returns, and
// EndDownload arranges the retry.
void BundleDownload::Fail(ConnectionErrors error) {
  downloadState = States::DownloadFailed;
  // Nobody is taken out of the game for what will be needed later.
  if (!toldPriorityComplete_) LoadingScreen::Current->SetError(error);
}

void BundleDownload::EndDownload() {
  if (figures_.bundlesDownloaded > 0) {
    MetricsCollector::FullDownloadComplete(States(downloadState), figures_.bundlesDownloaded,
                                           figures_.BundlesProcessed,
                                           TimeSpan::FromSeconds(Clock::RealTime() - startTime_));
  }
  // The pause grows by a second with each failure in a row; a success sets it back to 1.
  if (downloadState == States::DownloadFailed) return RetryAssetList(pause_++);
  downloadState = States::DownloadComplete;
  pause_ = 1;
  CachedBundleLists::SaveCachedAssetInfo(CurrentAssetList::Get());
  _onDownloadComplete();
}

void BundleDownload::UpdateLoadingPage() const {
  if (toldPriorityComplete_) return;
  LoadingScreen& page = *LoadingScreen::Current;
  page.SetProgress(figures_.OverallProgress(),
                   page.ShowsProgress() ? Strings::LOADING_ASSETS : Strings::MENU_LOADING);
  page.SetDownloadBytes(figures_.OverallBytesDownloaded(), figures_.OverallDownloadSize);
  page.ShowDetail(figures_.OverallBytesDownloaded() > 0);
}

// Only logs, and only until the tutorial is over; it does not hold the load back.
void BundleDownload::ValidateAssetPriority(const Server::AssetInfo& asset) const {
  if (tutorialIsOver_) return;
  for (const Server::BundleInfo& bundle : CurrentAssetList::Get().bundles) {
    if (IdOf(bundle) != asset.bundleId || bundle.bundlePriority <= targetPriority_) continue;
    VNOutput::LogError(
        Format("Attempting to load asset: {0} from bundle {1} (priority {2}) during FTUE. Ensure "
               "this asset is available in a bundle with priority 100 or less",
               asset.assetName, bundle.bundleName, bundle.bundlePriority));
  }
}

bool BundleDownload::IsSceneBundleReady(std::int32_t sceneId) {
  if (downloadState == States::DownloadComplete) return true;
  const Server::AssetInfo* scene = BundleRegistry::FindAssetInfo(sceneId);
  // A scene with bundleId 0 waits for no bundle; an unknown scene is not ready.
  return scene && (scene->bundleId == 0 || LoadedBundles::FindOrReload(scene->bundleId));
}

// An unknown scene ends the wait too, or it could last until the whole download is complete.
Wait BundleDownload::WaitForSceneReady(std::int32_t sceneId) {
  return Until(
      [=] { return !BundleRegistry::FindAssetInfo(sceneId) || IsSceneBundleReady(sceneId); });
}
