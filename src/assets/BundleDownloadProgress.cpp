/*
 * Copies the download's figures into bindable cells once a frame until all bundles are there, and
 * then gives the download this component's tier as its target.
 */
#include "assets/BundleDownloadProgress.h"

#include "assets/BundleDownload.h"
#include "engine/objects/Members.h"

MEMBERS(BundleDownloadProgress, bundleTier, MainBundlesLoaded, AllBundlesLoaded,
        TotalPriorityBundles, LoadedPriorityBundles)

Task BundleDownloadProgress::Watch() {
  co_await BundleDownload::WaitOnInstance();
  // The cells are filled before the first wait, so a download that is already complete ends the
  // loop without losing a frame.
  for (UpdateStatus(); !*AllBundlesLoaded; UpdateStatus()) co_await NextFrame();
  BundleDownload::Instance->SetTargetBundleTier(bundleTier);
}

void BundleDownloadProgress::UpdateStatus() {
  // The download passes over those that are loaded before it.
  TotalPriorityBundles = BundleTiers::GetNumberOfBundlesForTier(bundleTier) -
                         BundleTiers::BundleCount(BundleTiers::kFirstPriority);
  LoadedPriorityBundles = BundleDownload::Instance->Figures().BundlesProcessed;
  AllBundlesLoaded = BundleDownload::Instance->HasDownloadedAllBundles();
  MainBundlesLoaded = *AllBundlesLoaded || *LoadedPriorityBundles > *TotalPriorityBundles;
}
