#pragma once

#include <string>

#include "engine/language/DateTime.h"

/// Tells on the console how long after its making a checkpoint was reached.
class PerfTimer {
 public:
  explicit PerfTimer(std::string name) : timerName_(std::move(name)) {}

  void Checkpoint(std::string_view name) const;

 private:
  std::string timerName_;
  DateTime startTime_ = DateTime::UtcNow();
};
