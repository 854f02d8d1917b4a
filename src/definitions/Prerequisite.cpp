/*
 * Builds a requirement for an amount of a resource, setting the type that marks it as such and
 * leaving other server fields at their defaults.
 */
#include "definitions/Prerequisite.h"

#include "enums/PrerequisiteTypes.h"

Prerequisite::Prerequisite(Resources resource, std::int32_t count, std::int32_t singularCost,
                           bool canCoverShortfall)
    : Server::Prerequisite{.prerequisiteType = PrerequisiteTypes::ResourceAmount,
                           .resource = resource,
                           .count = count},
      SingularCost(singularCost),
      CanCoverShortfall(canCoverShortfall) {}
