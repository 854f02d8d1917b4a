#include "ui/pages/actions/DisableObjectsWhenDialogActive.h"

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(DisableObjectsWhenDialogActive, pageToDisableObjects, pageToEnableObjects, objectsToDisable)

void DisableObjectsWhenDialogActive::OnEnable() {
  Listen(DialogSystem::OnPagesUpdated, &DisableObjectsWhenDialogActive::OnPagesUpdated);
}

void DisableObjectsWhenDialogActive::OnPagesUpdated() {
  const GuiPageIdentifier shown = DialogSystem::CurrentlyOpenPage();
  if (shown != pageToDisableObjects && shown != pageToEnableObjects) return;
  for (const Handle<SceneObject>& object : objectsToDisable) {
    if (object) object->SetActive(shown != pageToDisableObjects);
  }
}
