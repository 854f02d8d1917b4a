#pragma once

#include <string>

#include "engine/values/Global.h"
#include "engine/values/Task.h"

/// Where the authentication service is. The settings name a list of them, of which the default one
/// counts.
class ServerURL {
 public:
  /// Empty until the list was loaded.
  static Global<std::string> ServerRoot;

  static Task LoadServerList();
};
