#pragma once

#include "engine/values/Event.h"
#include "engine/values/Global.h"
#include "engine/values/Handle.h"

class ServerConnection;
enum class FTUEPhaseTypes : std::int32_t;
enum class FTUETypes : std::int32_t;

/// What the session asks of the features above it, which fill it in. Until they do, there is no
/// chat, no tutorial and no map.
struct SessionFacts {
  template <class Fact>
  using Asked = Global<Callback<Fact>>;

  static Asked<Handle<ServerConnection>()> ChatConnection;
  /// The player leaves, and the next may be another: nothing that was said stays.
  static Asked<void()> ClearChatState;

  /// Lets an enforced tutorial lead the player from this phase on. It opens its own pages; false,
  /// and the player gets the usual one, where it can't.
  static Asked<bool(FTUETypes, FTUEPhaseTypes)> StartTutorial;
  static Asked<bool()> TutorialRuns;
  /// The player is about to leave: whatever plays by itself or covers the interface ends.
  static Asked<void()> LeaveTutorial;

  /// The server has lost track of what the map shows.
  static Asked<void()> ReRequestVisibleArea;
};
