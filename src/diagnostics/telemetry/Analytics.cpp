/*
 * Collects telemetry events from any thread in a locked queue and hands them to the native
 * analytics class when PushTelemetryEvents is called. Each event is taken out singly, rebuilt as a
 * native object with its parameters, and sent. Native calls thus happen only on the pushing
 * thread, and without the lock held.
 */
#include "diagnostics/telemetry/Analytics.h"

#include <deque>
#include <mutex>

#include "diagnostics/VNOutput.h"

namespace VNPlugin {
namespace {

constexpr std::size_t kMostWaiting = 10'000;  // where nobody takes them, the oldest are forgotten

struct Event {
  std::string type;
  TelemetryParams parameters;
};

class Queue {
 public:
  void Put(Event event) {
    std::lock_guard lock(mutex_);
    events_.push_back(std::move(event));
    // With 10,000 waiting, the next event pushes out the first.
    if (events_.size() > kMostWaiting) events_.pop_front();
  }
  std::optional<Event> Take() {
    std::lock_guard lock(mutex_);
    if (events_.empty()) return {};
    Event event = std::move(events_.front());
    events_.pop_front();
    return event;
  }

 private:
  std::mutex mutex_;
  std::deque<Event> events_;
};
Global<Queue> queue;
Global<bool> failing;

void Send(const Event& event) {
  static const NativeClass analytics("com.keldra.ashenreach3.analytics.VNAnalyticsInterface");
  static const NativeClass eventClass("com.keldra.ashenreach3.analytics.AnalyticsEvent");
  NativeObject native = eventClass.New(event.type);
  event.parameters.AddTo(native);
  analytics.Call("SendEvent", native);
}

}  // namespace

void Analytics::SendTelemetryEvent(std::string eventType, TelemetryParams parameters) {
  queue.Put({std::move(eventType), std::move(parameters)});
}

void Analytics::PushTelemetryEvents() {
  try {
    // An event has left the queue before it is sent. If Send throws, that event isn't tried again,
    // and those behind it wait for the next call.
    while (std::optional<Event> event = queue.Take()) {
      Send(*event);
      // A success arms the message again, so a later failure is logged anew.
      failing = false;
    }
  } catch (const NativeError& error) {
    // Said once: a plug-in that is missing fails in every frame.
    if (!std::exchange<bool, bool>(failing, true)) {
      VNOutput::LogError(std::string("Analytics - Unable to create Android Analytics: ") +
                         error.what());
    }
  }
}

}  // namespace VNPlugin
