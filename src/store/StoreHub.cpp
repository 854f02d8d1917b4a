#include "store/StoreHub.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/GlobalSettings.h"
#include "enums/StoreBundleItemTypes.h"
#include "model/store/StoreBundleState.h"
#include "model/store/StoreHubParameters.h"
#include "net/ServerTime.h"
#include "store/ItemStorePage.h"
#include "ui/widgets/SubPages.h"

MEMBERS(StoreHub, storePages, itemStorePage, FeaturedBundles, OtherBundles, SplitFeaturedBundles)

void StoreHub::OnShow(const GuiPageParameters& parameters) {
  Lead(parameters);
  StoreBundleState::_onUpdateStoreBundles += {this, &StoreHub::Refresh};
  Refresh();
}

void StoreHub::OnHide(const GuiPageParameters&) {
  StoreBundleState::_onUpdateStoreBundles -= {this, &StoreHub::Refresh};
  expiryRefresh_.Stop();
}

/// Who comes back finds the part that he left.
void StoreHub::Lead(const GuiPageParameters& parameters) {
  const auto* wanted = parameters.As<StoreHubParameters>();
  if (!wanted || parameters.IsSameAs(followed_)) return;
  followed_ = parameters;
  if (wanted->storeHubPage != StoreHubPages::None) storePages->Show(wanted->storeHubPage);
  if (wanted->itemStoreTab != ItemStoreTabs::None) itemStorePage->SetTab(wanted->itemStoreTab);
}

void StoreHub::Refresh() {
  SplitFeaturedBundles = GameDefinitions::GlobalSettingAsBool(GlobalSettings::SplitFeaturedBundles);
  std::vector<Ref<StoreBundleDefinition>> featured, others;
  DateTime firstEnd = DateTime::Max;
  for (const auto& bundle : StoreBundleState::Instance->PurchasableStoreBundles()) {
    if (!bundle->isFeatured) continue;
    const bool isPack = bundle->IsOfType(StoreBundleItemTypes::DrawPack);
    (SplitFeaturedBundles && !isPack ? others : featured).push_back(bundle);
    if (bundle->HasEndTime()) firstEnd = std::min(firstEnd, bundle->EndTime());
  }
  FeaturedBundles = std::move(featured);
  OtherBundles = std::move(others);
  expiryRefresh_.Stop();
  if (firstEnd != DateTime::Max) expiryRefresh_ = StartTask(RefreshAt(firstEnd));
}

Task StoreHub::RefreshAt(DateTime end) {
  while (ServerTime::CurrentTime() < end) {
    co_await Seconds((end - ServerTime::CurrentTime()).TotalSeconds());
  }
  expiryRefresh_ = {};
  Refresh();
}
