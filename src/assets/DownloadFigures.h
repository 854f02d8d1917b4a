#pragma once

#include <cstdint>

/// How far the download of the bundles has come, in this pass over the asset list. Bytes are only
/// those that have to come from the content host.
struct DownloadFigures {
  std::int64_t OverallDownloadSize = 0;        // of what the player needs first
  std::int64_t allPrioritiesDownloadSize = 0;  // of everything
  std::int64_t sizeOfBundlesDownloaded = 0;
  int bundlesDownloaded = 0;  // loaded from anywhere
  int BundlesProcessed = 0;   // these, and those that were loaded before

  std::int64_t CurrentDownloadSize = 0;
  float CurrentProgress = 0;  // of the current one, 0 to 1

  void ResetProgress();

  std::int64_t CurrentBytesDownloaded() const;
  std::int64_t OverallBytesDownloaded() const;
  /// 0 to 1, of what the player needs first.
  float OverallProgress() const;
  /// In percent, of all the rest.
  float LowPriorityDownloadProgress() const;
};
