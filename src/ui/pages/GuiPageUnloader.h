#pragma once

#include <cstdint>
#include <vector>

#include "engine/objects/Component.h"

enum class GuiPageIdentifier : std::int32_t;

/// Unloads pages each time it is enabled.
class GuiPageUnloader : public Component {
 public:
  std::vector<GuiPageIdentifier> pagesToUnload;
  bool unloadAllPages = false;  ///< all but those

 protected:
  void OnEnable() override;
};
