#pragma once

#include <string>

class LocalWorld;

/// On which the player has logged in last.
struct LoginDevice {
  explicit LoginDevice(const LocalWorld&) {}
  std::string id;
};
