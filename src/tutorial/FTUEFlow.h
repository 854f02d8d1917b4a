#pragma once

#include <cstdint>

enum class FTUEPhaseTypes : std::int32_t;
enum class FTUETypes : std::int32_t;

/// How far the player is in a tutorial.
class FTUEFlow {
 public:
  /// The one that was run last; its definition has the phases and their commands.
  FTUETypes Type{};

  /// The tutorial begins with its first phase. None for one without phases, which changes nothing.
  FTUEPhaseTypes Begin(FTUETypes type);
  /// The player is in that phase now. One of another tutorial changes to that.
  void UpdateCurrentPhase(FTUEPhaseTypes phase);
  /// None after the last.
  FTUEPhaseTypes GetNextPhase() const;

 private:
  FTUEPhaseTypes phase_{};
};
