#pragma once

#include "diagnostics/telemetry/TelemetryParams.h"

namespace VNPlugin {

/// Brings telemetry events to the native analytics plug-in.
class Analytics {
 public:
  /// From any thread. The event waits until the next frame.
  static void SendTelemetryEvent(std::string eventType, TelemetryParams parameters = {});

  /// Hands over all that waits, once a frame. After an error in the plug-in the rest waits on.
  static void PushTelemetryEvents();
};

}  // namespace VNPlugin
