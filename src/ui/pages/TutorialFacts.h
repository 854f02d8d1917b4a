#pragma once

#include <string>

#include "engine/values/Callback.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"
#include "engine/values/Ref.h"

class Quest;
enum class FTUEPhaseTypes : std::int32_t;
enum class FTUETypes : std::int32_t;

/// What others ask of the tutorial, whose room fills it in. Until it does, there is none.
struct TutorialFacts {
  template <class Fact>
  using Asked = Global<Callback<Fact>>;

  /// The tutorial leads the player: the back key does nothing.
  static Asked<bool()> BlocksInterface;
  /// The guide speaks, and waits for the player to go on: what plays behind him waits, too.
  static Asked<bool()> AwaitsPlayer;
  /// One runs that the player can't leave.
  static Asked<bool()> InEnforcedFTUE;

  /// Starts the one that belongs to a quest or reward, and tells whether it has: TutorialStart
  /// knows whether it may.
  static Asked<bool(FTUETypes)> Start;
  /// What it explains is done: it ends where it runs, and does not start any more.
  static Asked<void(FTUETypes)> End;
  /// The quest's tutorial starts when the interface element that it explains appears.
  static Asked<void(const Ref<Quest>&)> AwaitElement;

  /// Lets an enforced tutorial lead the player from this phase on. False, and the player gets the
  /// usual page, where it can't, or begins with something else than a page of its own.
  static Asked<bool(FTUETypes, FTUEPhaseTypes)> Resume;
  /// The player is about to leave: whatever plays by itself or covers the interface ends.
  static Asked<void()> Leave;

  /// What a tutorial can wait for has happened: "SquadsLoaded", for example.
  static Global<Event<const std::string&>> Happened;
  /// Something that may start a tutorial: their definitions have such names.
  static Global<Event<const std::string&>> FTUETriggerEvent;
};
