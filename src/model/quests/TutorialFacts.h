#pragma once

#include "engine/values/Callback.h"
#include "engine/values/Global.h"
#include "engine/values/Ref.h"

class Quest;
enum class FTUETypes : std::int32_t;

/// What quests and rewards want of the tutorials that belong to them. The tutorial's room fills it
/// in.
struct TutorialFacts {
  /// Tells whether it has started: TutorialStart knows whether it may.
  static Global<Callback<bool(FTUETypes)>> Start;
  /// What it explains is done: it ends where it runs, and does not start any more.
  static Global<Callback<void(FTUETypes)>> End;
  /// The quest's tutorial starts when the interface element that it explains appears.
  static Global<Callback<void(const Ref<Quest>&)>> AwaitElement;
};
