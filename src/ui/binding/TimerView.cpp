/*
 * Stores a span's two ends in cells that others can watch, starting at the server's current time
 * when only the end is given.
 */
#include "ui/binding/TimerView.h"

#include "engine/objects/Members.h"
#include "net/ServerTime.h"

MEMBERS(TimerView, StartTime, EndTime, TimerType)
ENUM_MEMBERS(TileTimer, Teleport, Capture, Build, Demolish, Release, Ark, Despawn, None)

void TimerView::SetDuration(DateTime end) { SetDuration(ServerTime::CurrentTime(), end); }

void TimerView::SetDuration(DateTime start, DateTime end) {
  StartTime = start;
  EndTime = end;
}
