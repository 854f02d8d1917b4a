#pragma once

#include <cstdint>
#include <vector>

#include "engine/objects/Component.h"

class SceneObject;
enum class GuiPageIdentifier : std::int32_t;

/// Hides some objects while a dialog is open.
class DisableObjectsWhenDialogActive : public Component {
 public:
  GuiPageIdentifier pageToDisableObjects{};
  GuiPageIdentifier pageToEnableObjects{};  ///< None: when the last dialog closes
  std::vector<Handle<SceneObject>> objectsToDisable;

 protected:
  void OnEnable() override;

 private:
  void OnPagesUpdated();
};
