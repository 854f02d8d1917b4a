/*
 * Gives the three static callbacks their one definition, shared by askers and providers.
 */
#include "model/entities/EntityFacts.h"

Global<Callback<std::optional<EntityFacts::SkillOwner>(const std::string&)>>
    EntityFacts::OwnerOfSkill;
Global<Callback<bool(const std::string&)>> EntityFacts::AllianceHelpRequested;
Global<Callback<bool(CityTiles)>> EntityFacts::SelectCityTile;
