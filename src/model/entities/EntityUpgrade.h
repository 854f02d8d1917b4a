#pragma once

#include <string>

#include "definitions/Prerequisite.h"
#include "engine/language/DateTime.h"
#include "engine/values/Ref.h"
#include "net/NetworkItem.h"

class Entity;
class EntityUpgradeDefinition;
enum class EntityCategories : std::int32_t;
namespace Server {
struct EntityUpgrade;
}

/// One upgrade of an entity that is running or waits for its turn.
class EntityUpgrade : public NetworkItem {
 public:
  EntityUpgrade(const Server::EntityUpgrade& record, Entity& parent);

  std::string ID;
  std::int32_t Level = 0;  // to which it leads: 0 removes the entity, 1 builds it
  DateTime StartTime, EndTime;
  bool ExcludeFromQueue = false;  // takes no place in the queue of its category
  bool Helped = false;            // the alliance has helped already

  /// What is being upgraded. An upgrade keeps its entity, as it was told together with it.
  Ref<Entity> Parent() const;
  /// None where the level is not defined.
  Ref<EntityUpgradeDefinition> Definition() const;
  /// What the level asks for; nothing where it is not defined.
  std::vector<Prerequisite> Prerequisites() const;

  TimeSpan TimeLeft() const;
  /// So little time is left that it can be ended at once for nothing.
  bool CanInstantComplete() const;
  /// The player may ask his alliance for help with it.
  bool CanBeHelped() const;
  /// From which time left on an upgrade of the category can be ended at once for nothing.
  static TimeSpan GetEntityFreeSpeedupTime(EntityCategories category);

  Server::EntityUpgrade ToMessage() const;

 private:
  Entity& parent_;  // which owns this
};
