#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/language/Format.h"
#include "engine/objects/NativeClass.h"

namespace VNPlugin {

/// What a telemetry event tells: named values in the order of their sending. A value is a text, or
/// holds named values of its own.
class TelemetryParams {
 public:
  struct Entry;

  /// Texts, numbers, flags ("True") and members of enumerations (by name).
  void Add(std::string key, const FormatArgument& value) {
    AddText(std::move(key), value.Write({}));
  }
  /// An absent value is sent as "<null>".
  template <class T>
  void Add(std::string key, const std::optional<T>& value) {
    AddText(std::move(key), value ? std::optional(FormatArgument(*value).Write({})) : std::nullopt);
  }
  void Add(std::string key, TelemetryParams values);

  bool HasValue() const { return !entries_.empty(); }
  const std::vector<Entry>& Entries() const { return entries_; }

  /// Tells an event of a plug-in, which knows no values within values: "buttons.size" is 1,
  /// "buttons.0.name" is "Attack".
  void AddTo(const NativeObject& event, const std::string& path = {}) const;

 private:
  void AddText(std::string key, std::optional<std::string> text);

  std::vector<Entry> entries_;
};

struct TelemetryParams::Entry {
  std::string key;
  std::optional<std::string> text;
  TelemetryParams values;  // in place of the text, where there are any
};

}  // namespace VNPlugin
