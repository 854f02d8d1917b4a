#pragma once

#include "core/DictionaryWithDefault.h"
#include "model/ServerStateBase.h"
#include "model/entities/Entity.h"
#include "net/AckHandler.h"

enum class EntityTags : std::int32_t;
enum class ResearchCategories : std::int32_t;
enum class Resources : std::int32_t;
enum class SkillTypes : std::int32_t;
namespace Server {
struct UpdateEntityState;
}

/// For s_dialog_research_detail: one node of the research, as the player has it.
struct ResearchDetailParameters {
  Ref<Entity> entity;
  Entities entityType{};
  bool operator==(const ResearchDetailParameters&) const = default;
};

/// All that the local player has of what is built, researched and trained, and what is being
/// upgraded. Filled by the server alone; every push brings new objects, so look an entity up again
/// after it, or listen:
///
///   Listen(EntityState::EntitiesUpdated, &BuildingView::OnEntitiesUpdated);
class EntityState : public ServerStateBase<EntityState> {
 public:
  using List = std::vector<Ref<Entity>>;
  using Upgrades = std::vector<Ref<EntityUpgrade>>;
  /// Hears what became of a request: the entity and the status of the server's acknowledgement.
  using EntityCallbackHandler = Callback<void(const Ref<Entity>&, int status)>;

  /// Those that came with a push, or one whose request has begun or failed.
  static Global<Event<const List&>> EntitiesUpdated;
  static Global<Event<const List&>> EntitiesDestroyed;
  /// Those that the player's own request has unlocked.
  static Global<Event<const List&>> EntitiesUnlocked;

  List Entities;  // in the order of their last push
  // None for a missing key. Of several entities of a type, the last one that came.
  DictionaryWithDefault<std::string, Ref<Entity>> EntitiesById;
  DictionaryWithDefault<::Entities, Ref<Entity>> EntitiesByType;
  /// What takes a place in the queue of each category, by its start.
  DictionaryWithDefault<EntityCategories, Upgrades> UpgradeQueues;

  /// The first in the queue of the category; none where nothing is upgraded.
  Ref<EntityUpgrade> CurrentUpgrade(EntityCategories category) const;
  /// The first about whose entity no request is on its way.
  Ref<EntityUpgrade> GetUpgradeInProgress(EntityCategories category) const;
  /// How many are being upgraded, in the queue or beside it.
  int EntitiesUpgrading(EntityCategories category) const;
  /// How many have reached the level.
  int EntitiesAtLevel(int level) const;
  int EntitiesAtLevel(::Entities type, int level) const;
  int EntitiesAtLevel(EntityTags tag, int level) const;
  /// 0 where there are none.
  int HighestEntityLevel() const;
  int HighestEntityLevel(::Entities type) const;
  int HighestEntityLevel(EntityTags tag) const;
  const List& GetEntitiesBySkillType(SkillTypes type) const { return bySkillType_[type]; }
  /// Every node of the category is at its highest level.
  bool IsResearchMaxedOut(ResearchCategories category) const;
  /// The server has not told yet what became of a request about the entity.
  bool IsDirty(const Entity& entity) const;
  /// As the server told it last. What it does not know stays as it is.
  Ref<Entity> Newest(const Ref<Entity>& entity) const;

  // Requests. They mark the entity as busy until the server has answered; what comes of them
  // follows as a push.
  /// Builds an entity that the client has made up at level 0, or brings one to its next level.
  void RequestEntityUpgrade(const Ref<Entity>& entity, bool instant,
                            const EntityCallbackHandler& answered = {});
  /// Does nothing for an upgrade that is over, or is no longer as it was told.
  void RequestEntitySpeedup(const Ref<EntityUpgrade>& upgrade, Resources speedup, int amount,
                            const AckHandler& acknowledged = {});
  void RequestEntityCancelUpgrade(const Ref<Entity>& entity);
  void RequestEntityRemoval(const Ref<Entity>& entity, bool instant,
                            const EntityCallbackHandler& answered = {});
  void RequestEntityOversight(const Ref<Entity>& entity,
                              const EntityCallbackHandler& answered = {});
  /// Asks the alliance for help with the entity's upgrade.
  void RequestEntityHelp(const Ref<Entity>& entity);
  void ResetHeroResearch(const AckHandler& acknowledged = {});

  // Rules for what a level asks for; the server decides for itself.
  /// Whether all is there that the level needs, costs included. Costs may be left to be bought.
  static bool PrerequisitesMet(const Ref<EntityUpgradeDefinition>& level,
                               bool allowShortfallCovering, bool onlyCheckNonResources);
  static bool PrerequisitesMet(const std::vector<Prerequisite>& prerequisites,
                               bool allowShortfallCovering, bool onlyCheckNonResources);
  /// The level's costs, or the price of having it at once.
  static bool CanAfford(const Ref<EntityUpgradeDefinition>& level, bool instant);
  /// The price in gold that is charged for having the level at once.
  static int SkipCost(const Ref<EntityUpgradeDefinition>& level);
  /// The same without what gold can't buy, as players see it.
  static int MainSkipCost(const Ref<EntityUpgradeDefinition>& level);

  /// Leads the player to a building that could be placed under oversight.
  static void JumpToOversightBuilding();
  /// Selects the tile as soon as the city is shown.
  void FocusOnCityLocation(CityTiles location);

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void ResetState() override;

 private:
  struct Changes {
    List stored, destroyed, unlocked;
  };

  void OnReceivedEntityState(const Server::UpdateEntityState& update);

  /// Puts what the server has told into the place of what it told before.
  void Receive(const Ref<Entity>& entity, Changes& changes);
  void ForgetAllianceResearch();
  /// By type and skill, and into the queues.
  void SortOut();

  // For those who ask by PrerequisiteProgress and StateFacts.
  int CountRequired(const Prerequisite& needed);
  bool IsUpgrading(const std::string& entityId);

  void AddEntityUpdate(const Ref<Entity>& entity);
  void RemoveEntityUpdate(const Ref<Entity>& entity, int status);
  /// The server has told something else of it since.
  bool HasChangedSince(const Entity& before) const;
  /// What every acknowledgement of a request about an entity does.
  AckHandler FailureHandler(const Ref<Entity>& entity, const EntityCallbackHandler& answered = {});
  Task SelectCityTile(CityTiles location);

  DictionaryWithDefault<SkillTypes, List> bySkillType_;
  List dirty_;  // one entry for each request that the server has not answered with a push
};
