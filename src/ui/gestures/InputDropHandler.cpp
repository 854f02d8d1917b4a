/*
 * Tells of a drop in a fixed order: Dropped first, with its details, then onDrop.
 */
#include "ui/gestures/InputDropHandler.h"

#include "engine/objects/Members.h"

MEMBERS(InputDropHandler, hidesDragObject, scalesDragObject, onDrop, onDropValid)

void InputDropHandler::Drop(SceneObject& dropped, Vector2 start) {
  Dropped(dropped, start);
  onDrop();
}
