/*
 * Derives progress from byte counts, adding the finished bundles to the reached part of the
 * current one.
 */
#include "assets/DownloadFigures.h"

#include <algorithm>

#include "engine/language/Numbers.h"

namespace {
/// Nothing to do counts as done.
float Part(std::int64_t done, std::int64_t all) { return all > 0 ? float(done) / float(all) : 1; }
}  // namespace

// The two totals outlast a reset; the other figures return to their defaults.
void DownloadFigures::ResetProgress() {
  *this = {.OverallDownloadSize = OverallDownloadSize,
           .allPrioritiesDownloadSize = allPrioritiesDownloadSize};
}

std::int64_t DownloadFigures::CurrentBytesDownloaded() const {
  return ToInt<std::int64_t>(double(CurrentDownloadSize) * CurrentProgress);
}
std::int64_t DownloadFigures::OverallBytesDownloaded() const {
  return sizeOfBundlesDownloaded + CurrentBytesDownloaded();
}
float DownloadFigures::OverallProgress() const {
  return Part(OverallBytesDownloaded(), OverallDownloadSize);
}
float DownloadFigures::LowPriorityDownloadProgress() const {
  // Bytes count here only beyond the first total: with totals of 100 and 300, 150 bytes done give
  // 50 of 200, or 25 percent.
  std::int64_t done = std::max<std::int64_t>(0, OverallBytesDownloaded() - OverallDownloadSize);
  return 100 * Part(done, allPrioritiesDownloadSize - OverallDownloadSize);
}
