/*
 * Turns one upgrade record of the server into an object with real times and answers what may be
 * done with it now. The entity that owns the upgrade supplies the definition and the category,
 * while the server's clock decides how much time is left. CanBeHelped builds on
 * CanInstantComplete, which builds on TimeLeft.
 */
#include "model/entities/EntityUpgrade.h"

#include "core/TimeUtils.h"
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "enums/EntityCategories.h"
#include "enums/GlobalSettings.h"
#include "model/StateFacts.h"
#include "model/entities/Entity.h"
#include "model/player/PlayerState.h"
#include "net/ServerTime.h"

EntityUpgrade::EntityUpgrade(const Server::EntityUpgrade& record, Entity& parent)
    : ID(record.id),
      Level(record.level),
      StartTime(TimeUtils::FromUnixTime(record.startTime)),
      EndTime(TimeUtils::FromUnixTime(record.endTime)),
      ExcludeFromQueue(record.excludeFromQueue),
      Helped(record.helped),
      parent_(parent) {}

// This works only once a Ref owns the entity, so it must not be called while the entity is still
// being constructed.
Ref<Entity> EntityUpgrade::Parent() const { return parent_.shared_from_this(); }

Ref<EntityUpgradeDefinition> EntityUpgrade::Definition() const {
  const Ref<EntityDefinition> type = parent_.Definition();
  return type ? type->Upgrades[Level] : nullptr;
}

std::vector<Prerequisite> EntityUpgrade::Prerequisites() const {
  const Ref<EntityUpgradeDefinition> level = Definition();
  return level ? level->Prerequisites : std::vector<Prerequisite>();
}

// Negative once the end has passed, which CanInstantComplete relies on.
TimeSpan EntityUpgrade::TimeLeft() const { return EndTime - ServerTime::CurrentTime(); }

TimeSpan EntityUpgrade::GetEntityFreeSpeedupTime(EntityCategories category) {
  using enum GlobalSettings;
  using enum EntityCategories;
  // The setting for entities applies to every category not named below.
  GlobalSettings setting = EntityFreeCompletionTime;
  if (category == MonsterSkill || category == MonsterSkillSlot) setting = SkillFreeCompletionTime;
  if (category == ResearchTree) setting = ResearchFreeCompletionTime;
  return TimeSpan::FromSeconds(GameDefinitions::GlobalSettingAsInt(setting));
}

/// In whole seconds, as players see them.
bool EntityUpgrade::CanInstantComplete() const {
  // The division drops fractions. With 300 seconds free, 300.9 seconds left still passes and 301
  // does not; half a second past the end counts as 0 and passes, a full second past does not.
  const std::int64_t seconds = TimeLeft().ticks / TimeSpan::kSecond;
  const TimeSpan free = GetEntityFreeSpeedupTime(parent_.Category());
  return seconds >= 0 && seconds <= free.ticks / TimeSpan::kSecond;
}

bool EntityUpgrade::CanBeHelped() const {
  if (Helped || !PlayerState::me || !PlayerState::me->Alliance()) return false;
  // What can be ended for nothing needs no help.
  return !StateFacts::AllianceHelpRequested(parent_.ID) && !CanInstantComplete();
}

Server::EntityUpgrade EntityUpgrade::ToMessage() const {
  return {.startTime = TimeUtils::ToUnixTime(StartTime),
          .endTime = TimeUtils::ToUnixTime(EndTime),
          .level = Level,
          .excludeFromQueue = ExcludeFromQueue};
}
