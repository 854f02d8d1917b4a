#pragma once

#include "model/bases/Base.h"

/// For s_dialog_ark_info: one of the player's arks.
struct ArkInfoDialogParameters {
  Ref<Base> Ark;
  bool operator==(const ArkInfoDialogParameters&) const = default;
};
