#pragma once

#include <optional>

#include "assets/BundleTiers.h"
#include "assets/DownloadFigures.h"
#include "core/MonoSingleton.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"

enum class ConnectionErrors;
namespace Server {
struct AssetInfo;
struct AssetList;
struct BundleInfo;
struct FileInfo;
}  // namespace Server

/// Brings the bundles of the server's asset list onto the device and loads them, one at a time in
/// the order of their priorities. The game starts once those of the player's tier are there; the
/// others follow while it is played. What fails is tried again, after longer and longer pauses.
class BundleDownload : public MonoSingleton<BundleDownload> {
 public:
  enum class DownloadStates {
    WaitingForConnection,
    DownloadFailed,
    DownloadingBundles,
    DownloadComplete
  };
  static Global<DownloadStates> downloadState;

  /// The list is there, and the login can go on; the bundles of the player's tier are there; all
  /// are there.
  static Global<Event<>> _onBundlesReadyToDownload, _onPriorityDownloadComplete,
      _onDownloadComplete;

  /// Loads what the last run had, before the server is asked.
  void LoadCachedAssetBundles();
  void RequestAssetList();

  /// Without an answer for a new account.
  void DetermineBundleTierForPlayer(std::optional<bool> hasCompletedTutorial);
  void SetTargetBundleTier(int tier);
  void StartAssetBundleDownload();
  void StopAssetDownload() { downloadProcess_.Stop(); }

  bool HasDownloadedPriorityBundles() const { return currentPriority_ >= targetPriority_; }
  bool HasDownloadedAllBundles() const { return currentPriority_ == BundleTiers::kEverything; }
  const DownloadFigures& Figures() const { return figures_; }

  /// Reports an asset that the first tutorial must do without on a slow line: its bundle is not
  /// among those that the player gets first.
  void ValidateAssetPriority(const Server::AssetInfo& asset) const;

  /// Whether a page's scene can be loaded, as far as its bundle goes.
  static bool IsSceneBundleReady(std::int32_t sceneId);
  static Wait WaitForSceneReady(std::int32_t sceneId);

 protected:
  void OnCreate() override;
  void OnDisable() override { StopAllTasks(); }

 private:
  void OnAssetListReceived(const Server::AssetList& list);
  void BundleDownloadComplete();
  void PrepareDownload();
  void PrepareBundleList(std::int32_t belowPriority);
  Task TellOnceConnected();
  void RetryAssetList(double pause);
  Task RequestAfter(double pause);

  Task DownloadAssetBundles();
  Task DownloadAssetBundle(Server::BundleInfo bundle);
  Task KeepForNextStart(Server::BundleInfo bundle);
  Task ShowLoadingPage();
  void TellPriorityDownloadComplete();
  void Fail(ConnectionErrors error);
  void EndDownload();
  void UpdateLoadingPage() const;

  DownloadFigures figures_;
  std::int32_t targetPriority_ = BundleTiers::BundleTierPriority(4);
  std::int32_t currentPriority_ = BundleTiers::kFirstPriority;  // that the download has reached
  bool toldPriorityComplete_ = false;
  bool showedLoadingPage_ = false;
  bool tutorialIsOver_ = false;
  double pause_ = 1;      // seconds after the next failure
  double startTime_ = 0;  // on the real clock
  TaskHandle downloadProcess_;
  TaskHandle setupProcess_;  // what leads to the next download
};
