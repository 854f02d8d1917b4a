/*
 * Switches the singleton's own object on and off, at first off; without an instance nothing
 * happens.
 */
#include "ui/pages/GUILockout.h"

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"

MEMBERS(GUILockout)

void GUILockout::OnCreate() {
  MonoSingleton::OnCreate();
  if (Instance == this) SetActive(false);
}

void GUILockout::SetActive(bool locked) {
  if (Instance) Instance->Object().SetActive(locked);
}
