#pragma once

#include "engine/objects/Bindable.h"
#include "enums/StoreBundleItemTypes.h"
#include "model/store/StoreBundleDefinition.h"
#include "ui/pages/GuiPageContent.h"

class ScrollView;
class SubPages;

/// The store as buttons lead there that sell one kind of thing: packs of cards, gold or resources,
/// the cheapest first. CardStorePageParameters say which.
class CardStorePage : public GuiPageContent {
 public:
  Handle<SubPages> tabs;  ///< cards, gold and resources
  Handle<ScrollView> scrollView;

  Bindable<StoreBundleItemTypes> StoreFilter;
  Bindable<std::vector<Ref<StoreBundleDefinition>>> Bundles;

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }

 private:
  void ShowTab();
  void ShowBundles();
};
