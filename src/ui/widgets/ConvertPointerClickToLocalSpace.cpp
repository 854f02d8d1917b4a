/*
 * Passes on a click that GestureMonitor accepts as a tap, cast as a screen ray onto the widget; a
 * miss raises no event.
 */
#include "ui/widgets/ConvertPointerClickToLocalSpace.h"

#include "engine/objects/Members.h"
#include "engine/widgets/ScreenRay.h"
#include "ui/gestures/GestureMonitor.h"

MEMBERS(ConvertPointerClickToLocalSpace)

void ConvertPointerClickToLocalSpace::OnPointerClick(PointerEventData& data) {
  if (!GestureMonitor::TapValid()) return;
  auto point = ScreenRay(data.position, *this).On(RectTransform::Of(*this));
  if (point) _onGetLocalSpaceClick(*point);
}
