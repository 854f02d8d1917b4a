#pragma once

#include "definitions/Definition.h"
#include "protocol/Definitions.h"

/// A setting by which the server tunes the game: a text that may be read as a number or as true or
/// false.
struct SettingDefinition : Definition<Server::Settings> {
  explicit(false) SettingDefinition(Server::Settings record) : Definition(std::move(record)) {
    SetValue(value);
  }

  /// A text that is no number leaves the earlier number as it was.
  void SetValue(const std::optional<std::string>& text);

  std::int32_t asInt = 0;  // rounded down
  float asFloat = 0;
  bool asBool = false;
};
