#pragma once

#include "engine/values/Ref.h"

class Player;

/// For s_dialog_shame_hero: whose hero gets another name.
struct ShameHeroDialogParameters {
  Ref<::Player> Player;
  bool operator==(const ShameHeroDialogParameters&) const = default;
};
