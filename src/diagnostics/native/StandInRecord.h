#pragma once

#include "engine/objects/NativeClass.h"

/// The file in which stand-ins write down what they are told.
class StandInRecord {
 public:
  /// Begins anew.
  static void Clear();
  /// Leaves out the arguments that are secret.
  static void Add(const std::string& className, const std::string& method,
                  const std::vector<NativeValue>& arguments);
};
