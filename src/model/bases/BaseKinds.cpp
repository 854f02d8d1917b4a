// What follows from the kind of a base alone.
#include "definitions/GameDefinitions.h"
#include "enums/BaseSubTypes.h"
#include "enums/Entities.h"
#include "model/bases/Base.h"

namespace {

// Folds the comparisons with "or", so the lists below read as plain sets of kinds.
template <class... Kinds>
bool IsOneOf(Entities type, Kinds... kinds) {
  return ((type == kinds) || ...);
}

bool IsSubType(int subType, BaseSubTypes kind) {
  return subType == GameDefinitions::BaseSubTypeValues[kind];
}

}  // namespace

using enum Entities;

// GetMaxTroops gives room to these same two kinds; a new kind here needs a limit there as well.
bool Base::CanHoldSquads(Entities type) { return IsOneOf(type, Ark, City); }
// Several rules here build on this set, so a kind added to it also gets name plates and a level,
// and may be built over by a monument.
bool Base::IsVirtualObjective(Entities type) {
  return IsOneOf(type, DarkShrine, RaidBoss, Ruin, Horde);
}
bool Base::IsTowerObjective(Entities type) { return IsOneOf(type, Tower, DebrisTower); }
bool Base::ShowObjectiveNamePlates(Entities type) {
  return IsVirtualObjective(type) || IsTowerObjective(type);
}
// A DebrisTower has a name plate but shows no level.
bool Base::ShowObjectiveLevel(Entities type) { return IsVirtualObjective(type) || type == Tower; }
bool Base::ShowLandOwnerNamePlates(Entities type) { return IsOneOf(type, Monument, City); }
bool Base::IsPlayerBuildableBase(Entities type) {
  return IsOneOf(type, Ark, DefenceBase, Catapult, ResourceBase, FrontierBase);
}
bool Base::IsValidForEntrenchment(Entities type) {
  return IsPlayerBuildableBase(type) || type == City;
}
bool Base::CanShowRangeIndicator(Entities type) { return IsOneOf(type, FrontierBase, City); }
bool Base::CanShowSubjugationEffect(Entities type) { return type == City; }
bool Base::IsValidToBuildMonumentOver(Entities type) {
  return type == None || IsVirtualObjective(type);
}
bool Base::IsValidArkDestination(Entities type) { return IsOneOf(type, None, City); }
// Defined by exclusion: a new kind shows resource effects unless one of these sets names it.
bool Base::ShouldShowResourceEffects(Entities type) {
  return !ShowObjectiveNamePlates(type) && !ShowLandOwnerNamePlates(type) &&
         !IsOneOf(type, FTUEAttackerCity, FTUEDefenderCity);
}
// Decides whether GetMaxHitpoints reads MaxHitpoints or FieldHPBoost. For a DebrisTower or
// Monument only the guardian subtype counts; DarkShrine is not among the others.
bool Base::UseBaseHitPoints(Entities type, int subType) {
  if (type == DebrisTower) return IsSubType(subType, BaseSubTypes::DebrisTowerGuardian);
  if (type == Monument) return IsSubType(subType, BaseSubTypes::MonumentGuardianFullHP);
  return IsOneOf(type, RaidBoss, Ark, Ruin, Horde);
}
