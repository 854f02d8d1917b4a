#pragma once

#include "core/DictionaryWithNew.h"
#include "definitions/ResourceAmount.h"
#include "engine/objects/Bindable.h"
#include "model/store/ItemStorePageParameters.h"
#include "model/store/StoreBundleDefinition.h"
#include "ui/pages/GuiPageContent.h"

class ScrollView;
class SubPages;

/// Sells resources and items, by tabs. Whoever lacks resources for an upgrade sees what is missing,
/// until he has it all: then the page closes. ItemStorePageParameters tell of him.
class ItemStorePage : public GuiPageContent {
 public:
  Handle<SubPages> tabs;  ///< in the order of ItemStoreTabs
  Handle<ScrollView> scrollView;

  Bindable<std::vector<Ref<StoreBundleDefinition>>> Bundles;  // of the tab

  Bindable<bool> HasPending;                         // there is an upgrade that he prepares
  Bindable<std::vector<ResourceAmount>> Shortfalls;  // that the tab can help with
  DictionaryWithNew<ItemStoreTabs, Bindable<bool>> HasShortfall;
  Bindable<float> Progress;  // the share of the resources that is there

  void SetTab(ItemStoreTabs tab);

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters& parameters) override;
  void OnHide(const GuiPageParameters& parameters) override;

 private:
  ItemStoreTabs CurrentTab() const;
  void ShowTab();
  void ShowBundles();
  void RefreshShortfalls();

  Ref<Entity> pending_;
  ItemStoreTabs shownTab_ = ItemStoreTabs::None;
};
