/*
 * Copies the rank that each defined alliance permission requires into bindable cells, once on
 * enabling and again whenever the definitions are updated.
 */
#include "views/alliance/AlliancePermissionLookup.h"

#include "definitions/AllianceDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/AlliancePermissions.h"

MEMBERS(AlliancePermissionLookup, RankRequired)

const AlliancePermissions AlliancePermissionLookup::LowestAssignableRankKey =
    AlliancePermissions::AssignRanksFourAndBelow;

void AlliancePermissionLookup::OnEnable() {
  Listen(GameDefinitions::_onDefinitionsUpdated, &AlliancePermissionLookup::Refresh);
  Refresh();
}

void AlliancePermissionLookup::Refresh() {
  // Cells are only written, not removed: a permission that leaves the definitions keeps its last
  // rank.
  for (const auto& [permission, definition] : GameDefinitions::AlliancePermissions) {
    RankRequired[permission] = definition->allianceRankRequired;
  }
}
