#pragma once

#include <string>

#include "engine/objects/Component.h"

/// A published field of some component, read by name:
/// { "target": "bar:HealthBar", "name": "health" }
struct PropertyReference {
  Handle<Component> target;
  std::string name;

  /// The field's value as text; empty where there is no such field.
  std::string GetText() const;
};
