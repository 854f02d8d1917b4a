/*
 * Turns the server's record of an alliance monument into a value object and looks up the
 * definitions for its level. The constructor stops early at a record without an id, and again at
 * one without a teleport, so the fields set after that point keep what they had. The tier methods
 * depend on Level alone.
 */
#include "model/bases/Monument.h"

#include "core/TimeUtils.h"
#include "definitions/AllianceDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "enums/MonumentStates.h"
#include "protocol/Monument.h"

Monument::Monument(const Server::AllianceMonumentUpdate& update) : State(MonumentStates::None) {
  if (!update.monumentId) return;
  Exists = true;
  CreatedByPlayerId = update.createdByPlayerId.value_or("");
  GuardianSouls = update.guardianSouls;
  Level = update.level;
  if (update.location) Location = IntVector2{update.location->x, update.location->y};
  Id = *update.monumentId;
  State = update.monumentState;
  for (const Server::ResourceAmount& total : update.resourceTotals) {
    ResourceTotals.Set(total.type, total.amount);
  }
  MonumentTokens = update.tokens;
  // Set before the early return, so a monument without a teleport record counts as long past both
  // times.
  TeleportPreparationEndTime = TeleportCooldownEndTime = TimeUtils::Epoch;
  if (!update.teleporting) return;
  const Server::MonumentTeleport& teleport = *update.teleporting;
  IsTeleporting = teleport.teleporting;
  if (const auto& to = teleport.teleportingToLocation; IsTeleporting && to) {
    TeleportingToLoc = {to->x, to->y};
  }
  // The cooldown goes on after the teleport.
  TeleportPreparationEndTime = TimeUtils::FromUnixTime(teleport.preparationEndTime);
  TeleportCooldownEndTime = TimeUtils::FromUnixTime(teleport.cooldownEndTime);
}

Ref<MonumentTierDefinition> Monument::Tier() const {
  return GameDefinitions::MonumentTierDefinitions[Level];
}

Ref<MonumentTierDefinition> Monument::NextTier() const {
  return IsAtMaxLevel() ? Tier() : GameDefinitions::MonumentTierDefinitions[Level + 1];
}

// The highest level is the one with no definition after it: with tiers 1 to 5, level 5 finds
// nothing at 6.
bool Monument::IsAtMaxLevel() const { return !GameDefinitions::MonumentTierDefinitions[Level + 1]; }
