/*
 * Compares what the player has with what a requirement asks for. The current count comes from a
 * callback that other states register in Counts by kind, and IsMet sets it against TargetCount.
 * Compare builds on Progress to order lists.
 */
#include "model/player/PrerequisiteProgress.h"

#include <algorithm>

#include "definitions/ResourceDefinitions.h"
#include "engine/language/Numbers.h"
#include "enums/PrerequisiteTypes.h"

Global<DictionaryWithDefault<PrerequisiteTypes, Callback<int(const Prerequisite&)>>>
    PrerequisiteProgress::Counts;

int PrerequisiteProgress::CurrentCount(const Prerequisite& prerequisite) {
  const auto* count = Counts.Find(prerequisite.prerequisiteType);
  return count ? (*count)(prerequisite) : 1;
}

int PrerequisiteProgress::TargetCount(const Prerequisite& prerequisite) {
  if (prerequisite.prerequisiteType == PrerequisiteTypes::MonumentLevel) return prerequisite.level;
  if (prerequisite.prerequisiteType == PrerequisiteTypes::ResourceAmount) return prerequisite.count;
  // A count of 0 still asks for one here, which a kind without a callback meets with its 1. A
  // resource amount of 0, above, is met even with no stock.
  return std::max(prerequisite.count, 1);
}

bool PrerequisiteProgress::IsMet(const Prerequisite& prerequisite) {
  return CurrentCount(prerequisite) >= TargetCount(prerequisite);
}

float PrerequisiteProgress::Progress(const Prerequisite& prerequisite) {
  // Avoids dividing by zero; nothing asked for counts as complete.
  if (prerequisite.count == 0) return 1;
  return std::min(float(CurrentCount(prerequisite)) / float(prerequisite.count), 1.0f);
}

int PrerequisiteProgress::Compare(const Prerequisite& a, const Prerequisite& b) {
  const bool aIsComplete = ToInt(Progress(a)) == 1, bIsComplete = ToInt(Progress(b)) == 1;
  // A negative result puts a first, so an incomplete requirement precedes a complete one whatever
  // their kinds.
  if (aIsComplete != bIsComplete) return aIsComplete ? 1 : -1;
  const bool aIsResource = a.prerequisiteType == PrerequisiteTypes::ResourceAmount;
  const bool bIsResource = b.prerequisiteType == PrerequisiteTypes::ResourceAmount;
  if (aIsResource && bIsResource) return ResourceDefinition::Compare(a.resource, b.resource);
  return int(aIsResource) - int(bIsResource);
}
