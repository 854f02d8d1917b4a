#pragma once

#include <string>
#include <vector>

#include "engine/values/Callback.h"
#include "engine/values/Ref.h"

class Card;

/// What a purchase has brought. Its result names the cards, and they may come after it.
struct DrawnCards {
  using Cards = std::vector<Ref<Card>>;

  /// Calls it once the player has all of them, which may be at once.
  static void OnceThere(const std::vector<std::string>& ids, Callback<void(const Cards&)> show);
};
