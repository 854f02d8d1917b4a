#pragma once

#include "engine/objects/Bindable.h"
#include "model/store/StoreBundleDefinition.h"
#include "ui/pages/GuiPageContent.h"

class ItemStorePage;
class SubPages;

/// The store: the offers of the day, and a part for each kind of thing that is sold.
/// StoreHubParameters lead to one of them.
class StoreHub : public GuiPageContent {
 public:
  Handle<SubPages> storePages;  ///< in the order of StoreHubPages
  Handle<ItemStorePage> itemStorePage;

  // The offers of the day.
  Bindable<std::vector<Ref<StoreBundleDefinition>>> FeaturedBundles;
  Bindable<std::vector<Ref<StoreBundleDefinition>>> OtherBundles;  ///< all but packs, when split
  Bindable<bool> SplitFeaturedBundles;
  Bindable<bool> Empty;  ///< there are none

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { Lead(parameters); }

 private:
  void Lead(const GuiPageParameters& parameters);
  void Refresh();
};
