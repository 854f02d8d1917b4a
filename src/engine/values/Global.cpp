/*
 * Keeps the resets in a list made at the first registration and runs them in order of
 * registration.
 */
#include "engine/values/Global.h"

#include <vector>

namespace {
std::vector<std::function<void()>>& Resets() {
  static auto& resets = *new std::vector<std::function<void()>>;
  return resets;
}
}  // namespace

void globals::Register(std::function<void()> reset) { Resets().push_back(std::move(reset)); }

void globals::ResetAll() {
  for (const auto& reset : Resets()) reset();
}
