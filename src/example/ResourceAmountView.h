#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"

enum class Resources : std::int32_t;

/// How much the player has of something, as it grows.
class ResourceAmountView : public Component {
 public:
  Resources resource{};
  Bindable<int> Amount;

 protected:
  void OnUpdate() override;
};
