/*
 * Wraps the server's alliance records as definitions. Four of them only inherit the constructor
 * that takes a record; the two tiers also turn their cost list into a table by resource, so that
 * callers need not search it.
 */
#pragma once

#include "definitions/Definition.h"
#include "definitions/ResourceAmount.h"
#include "protocol/AllianceDefinitions.h"

struct AllianceMemberLevelDefinition : Definition<Server::AllianceMemberLevelDefinition> {
  using Definition::Definition;
};
struct AlliancePermissionDefinition : Definition<Server::AlliancePermissionDefinition> {
  using Definition::Definition;
};
struct AllianceRecruitStatusDefinition : Definition<Server::AllianceRecruitStatusDefinition> {
  using Definition::Definition;
};
struct AllianceJoinPrerequisiteDefinition : Definition<Server::AllianceJoinPrerequisiteDefinition> {
  using Definition::Definition;
};

/// What a donation to research of one tier costs of each resource.
struct AllianceResearchPointTierDefinition
    : Definition<Server::AllianceResearchPointTierDefinition> {
  explicit(false)
      AllianceResearchPointTierDefinition(Server::AllianceResearchPointTierDefinition record)
      : Definition(std::move(record)) {
    // Reads the inherited cost, not the parameter, which has been moved into the base by now.
    // Where a resource is listed twice, the later entry counts.
    for (const Server::ResourceAmount& one : cost) Costs.Set(one.type, ResourceAmount(one));
  }
  DictionaryWithDefault<Resources, ResourceAmount> Costs;
};

/// What a level of the monument takes.
struct MonumentTierDefinition : Definition<Server::MonumentTierDefinition> {
  explicit(false) MonumentTierDefinition(Server::MonumentTierDefinition record)
      : Definition(std::move(record)),
        Resources(definitions::ByKind(cost, &Server::ResourceAmount::type,
                                      &Server::ResourceAmount::amount)) {}
  // The member has the same name as the enum, so the type needs the leading colons here.
  DictionaryWithDefault<::Resources, std::int64_t> Resources;
};
