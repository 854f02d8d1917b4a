#pragma once

#include "enums/StoreBundleItemTypes.h"
#include "ui/pages/actions/ButtonHandler.h"

/// The tab of s_dialog_general_store. The page keeps it up to date, so that the way back leads to
/// the tab that the player left.
struct CardStorePageParameters {
  StoreBundleItemTypes DefaultFilter{};
  bool operator==(const CardStorePageParameters&) const = default;
};

/// Leads to the store, which is a menu page although it is named like a dialog.
class OpenStore : public ButtonHandler {
 public:
  StoreBundleItemTypes StoreFilter = StoreBundleItemTypes::Resource;
  bool ReplaceCurrent = false;

  void OnClick() override;
};
