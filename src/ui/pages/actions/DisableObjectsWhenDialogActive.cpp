/*
 * Switches a list of objects off when one given dialog becomes the current one, and on again when
 * another given one does. It decides by the current page alone, each time DialogSystem reports a
 * change.
 */
#include <cstdint>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "ui/pages/DialogSystem.h"

namespace {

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

}  // namespace

MEMBERS(DisableObjectsWhenDialogActive, pageToDisableObjects, pageToEnableObjects, objectsToDisable)

void DisableObjectsWhenDialogActive::OnEnable() {
  // Nothing is applied yet: the objects keep their state until the next change of the dialogs.
  Listen(DialogSystem::OnPagesUpdated, &DisableObjectsWhenDialogActive::OnPagesUpdated);
}

void DisableObjectsWhenDialogActive::OnPagesUpdated() {
  const GuiPageIdentifier shown = DialogSystem::CurrentlyOpenPage();
  // Any other dialog leaves the objects as they are: one that comes up over pageToDisableObjects
  // doesn't bring them back.
  if (shown != pageToDisableObjects && shown != pageToEnableObjects) return;
  for (const Handle<SceneObject>& object : objectsToDisable) {
    if (object) object->SetActive(shown != pageToDisableObjects);
  }
}
