#pragma once

#include "core/DictionaryWithDefault.h"
#include "definitions/Prerequisite.h"
#include "engine/values/Callback.h"
#include "engine/values/Global.h"

enum class PrerequisiteTypes : std::int32_t;

/// How far the local player has come with a requirement, as the client knows it; the server decides
/// for itself. Nothing is kept: every call asks anew.
struct PrerequisiteProgress {
  static int CurrentCount(const Prerequisite& prerequisite);
  static int TargetCount(const Prerequisite& prerequisite);
  static bool IsMet(const Prerequisite& prerequisite);
  /// At most 1.
  static float Progress(const Prerequisite& prerequisite);

  /// For lists: what is missing comes first, and resources after all else.
  static int Compare(const Prerequisite& a, const Prerequisite& b);

  /// Each state tells here, in its OnCreate, how to count the kinds that it knows about:
  ///   PrerequisiteProgress::Counts.Set(PrerequisiteTypes::QuestCompletion,
  ///                                    {this, &QuestState::CountCompleted});
  /// A kind that nobody counts is taken to be reached once.
  static Global<DictionaryWithDefault<PrerequisiteTypes, Callback<int(const Prerequisite&)>>>
      Counts;
};
