#pragma once

#include "engine/objects/Component.h"

enum class GuiPageIdentifier : std::int32_t;
enum class StoreBundleItemTypes : std::int32_t;

/// Beside a StoreBundleView or on one of its buttons: which page shows what a purchase brings. It
/// opens when the player has agreed to pay, with StoreBundlePurchaseCallbackParameters.
class StoreBundlePurchaseCallbackParameterComponent : public Component {
 public:
  GuiPageIdentifier DialogToShow{}, OverlayToShow{};
  StoreBundleItemTypes bundleType{};  ///< with DrawPack, the pages follow the player's settings

 protected:
  void OnEnable() override;
};
