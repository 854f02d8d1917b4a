#pragma once

#include "ui/gestures/InputDropHandler.h"

enum class SquadGridTypes : std::int32_t;

/// A place in a squad, where cards can be dropped.
class SquadDropHandler : public InputDropHandler {
 public:
  SquadGridTypes GridType{};  ///< the commander's, where the scene says nothing

 protected:
  void OnCreate() override;
};
