/*
 * Defines the storage of the callbacks; AllianceHelpState, for one, fills in AllianceHelpRequested
 * when it is created.
 */
#include "model/StateFacts.h"

Global<Callback<bool(const std::string&)>> StateFacts::IsUpgrading;
Global<Callback<StateFacts::Troops(const std::string&)>> StateFacts::TroopsOfSquad;
Global<Callback<std::optional<StateFacts::SkillOwner>(const std::string&)>>
    StateFacts::OwnerOfSkill;
Global<Callback<bool(const std::string&)>> StateFacts::AllianceHelpRequested;
