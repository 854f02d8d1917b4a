#pragma once

#include "engine/language/DateTime.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"

/// What a timer counts down to.
enum class TileTimer { Teleport, Capture, Build, Demolish, Release, Ark, Despawn, None };

/// A span of time that code sets, for the time nodes beside it to show.
class TimerView : public Component {
 public:
  Bindable<DateTime> StartTime, EndTime;
  Bindable<TileTimer> TimerType;

  /// From now on, by the server's clock.
  void SetDuration(DateTime end);
  void SetDuration(DateTime start, DateTime end);
};
