#include "assets/BundleDownloadProgress.h"

#include "assets/BundleDownload.h"
#include "engine/objects/Members.h"

MEMBERS(BundleDownloadProgress, bundleTier, MainBundlesLoaded, AllBundlesLoaded,
        TotalPriorityBundles, LoadedPriorityBundles)

Task BundleDownloadProgress::Watch() {
  co_await BundleDownload::WaitOnInstance();
  TotalPriorityBundles = BundleTiers::GetNumberOfBundlesForTier(bundleTier);
  for (UpdateStatus(); !*AllBundlesLoaded; UpdateStatus()) co_await NextFrame();
  BundleDownload::Instance->SetTargetBundleTier(bundleTier);
}

void BundleDownloadProgress::UpdateStatus() {
  LoadedPriorityBundles = BundleDownload::Instance->Figures().BundlesProcessed;
  MainBundlesLoaded = *LoadedPriorityBundles > *TotalPriorityBundles;
  AllBundlesLoaded = BundleDownload::Instance->HasDownloadedAllBundles();
}
