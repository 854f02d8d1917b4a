/*
 * Flattens nested named values into the dotted parameter names of an event: a nested level sends
 * its size first, then its entries under the longer path.
 */
#include "diagnostics/telemetry/TelemetryParams.h"

using VNPlugin::TelemetryParams;

void TelemetryParams::Add(std::string key, TelemetryParams values) {
  entries_.push_back({std::move(key), {}, std::move(values)});
}

void TelemetryParams::AddText(std::string key, std::optional<std::string> text) {
  entries_.push_back({std::move(key), std::move(text), {}});
}

void TelemetryParams::AddTo(const NativeObject& event, const std::string& path) const {
  for (const auto& [key, text, values] : entries_) {
    // Nothing nested means text, so an empty set added as a value arrives as "<null>".
    if (!values.HasValue()) {
      event->Call("AddParameter", path + key, text.value_or("<null>"));
      continue;
    }
    std::string inner = path + key + ".";
    event->Call("AddParameter", inner + "size", std::to_string(values.entries_.size()));
    values.AddTo(event, inner);
  }
}
