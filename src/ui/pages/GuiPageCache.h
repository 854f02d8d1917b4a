#pragma once

#include <cstdint>
#include <vector>

#include "engine/objects/Component.h"

enum class GuiPageIdentifier : std::int32_t;

/// Loads pages before the player asks for them.
class GuiPageCache : public Component {
 public:
  std::vector<GuiPageIdentifier> pagesToCache;

 protected:
  void OnCreate() override;
};
