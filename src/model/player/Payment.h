#pragma once

#include <vector>

#include "core/DictionaryWithDefault.h"
#include "engine/values/Ref.h"

class ResourceInventoryInfo;
enum class Resources : std::int32_t;

/// What a request is about to take off the player's stock before the server agrees: made before
/// Player::ProcessTransaction, and taken back when the server refuses.
class Payment {
 public:
  explicit Payment(const DictionaryWithDefault<Resources, std::int32_t>& costs);

  /// But for what the server has told since, which is the true amount.
  void TakeBack() const;

 private:
  struct Part {
    Ref<ResourceInventoryInfo> stock;
    double amount;
    int timesCounted;
  };
  std::vector<Part> parts_;
};
