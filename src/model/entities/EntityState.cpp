/*
 * Holds the player's entities as the server last told them and sends the requests that change
 * them. A push goes through OnReceivedEntityState: Receive replaces records one by one, SortOut
 * rebuilds the indexes by type, skill and queue from Entities, and only then do the events fire. A
 * request about an entity marks it busy and adds an entry to dirty_. That entry leaves when a push
 * brings the same entity, when the answer is a failure, or, for a help request, with the answer
 * itself. EntitiesById is not rebuilt by SortOut, so whoever adds to or removes from Entities must
 * keep it in step.
 */
#include "model/entities/EntityState.h"

#include <algorithm>

#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "diagnostics/native/EventTrackerPlugin.h"
#include "engine/language/StableSort.h"
#include "engine/objects/Members.h"
#include "enums/Entities.h"
#include "enums/EntityCategories.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/ResearchCategories.h"
#include "enums/Resources.h"
#include "model/StateFacts.h"
#include "model/entities/CityFacts.h"
#include "model/player/PrerequisiteProgress.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "net/ServerTime.h"
#include "protocol/AllianceHelp.h"
#include "protocol/Heroes.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(EntityState)

Global<Event<const EntityState::List&>> EntityState::EntitiesUpdated;
Global<Event<const EntityState::List&>> EntityState::EntitiesDestroyed;
Global<Event<const EntityState::List&>> EntityState::EntitiesUnlocked;

namespace {

auto OfType(Entities type) {
  return [=](const Entity& entity) { return entity.Type == type; };
}
// The definition is used unchecked. This holds for stored entities because OnReceivedEntityState
// drops records whose type has none.
auto WithTag(EntityTags tag) {
  return [=](const Entity& entity) { return entity.Definition()->tag == tag; };
}
bool Any(const Entity&) { return true; }

// Higher levels count too: with entities at levels 3, 5 and 7, asking for level 5 gives 2.
template <class Predicate>
int CountAtLevel(const EntityState::List& entities, int level, Predicate fits) {
  return int(std::ranges::count_if(
      entities, [&](const auto& one) { return one->Level >= level && fits(*one); }));
}

template <class Predicate>
int HighestLevel(const EntityState::List& entities, Predicate fits) {
  int highest = 0;
  for (const Ref<Entity>& one : entities) {
    if (fits(*one)) highest = std::max(highest, one->Level);
  }
  return highest;
}

/// Nothing is left of it, not even something to begin anew with.
bool IsGone(const Entity& entity) {
  // A building under construction is also at level 0, but its running upgrade keeps it from
  // counting as gone.
  if (entity.Level != 0 || entity.HasUpgrades()) return false;
  const Ref<EntityDefinition> definition = entity.Definition();
  using enum ResearchCategories;
  // Research of these three categories is gone at level 0 even where its definition doesn't allow
  // deletion. Other research that can't be deleted stays, and Receive sets it back to its
  // beginning.
  const ResearchCategories category = definition->researchCategory;
  return definition->canDelete || category == FarmerConqueror || category == AlchemistConqueror ||
         category == WarmongerConqueror;
}

/// Research that can begin anew looks as if it never had.
bool HasNotBegun(const Entity& entity) {
  return entity.Level == 0 && !entity.HasUpgrades() &&
         entity.Category() == EntityCategories::ResearchTree;
}

// The entity and its upgrades are marked together because callers look at either:
// GetUpgradeInProgress asks the entity, RequestEntitySpeedup the upgrade.
void SetBusy(Entity& entity, bool busy) {
  const auto mark =
      busy ? &NetworkItem::NetworkUpdateRequested : &NetworkItem::NetworkUpdateReceived;
  (entity.*mark)();
  for (const Ref<EntityUpgrade>& upgrade : entity.Upgrades()) ((*upgrade).*mark)();
}

/// There is one mark for each request.
bool Unmark(EntityState::List& marked, const Ref<Entity>& entity) {
  // Just the first match goes, so an entity with two requests on their way stays in the list until
  // both are settled.
  const auto mark = std::ranges::find(marked, entity);
  if (mark == marked.end()) return false;
  marked.erase(mark);
  return true;
}

/// What is new gets its ID only once the server has heard of it.
std::string KeyOf(const Entity& entity) {
  using enum EntityCategories;
  // The tile comes before the ID, so a city building keeps the same key when the server gives it
  // an ID. Research goes by type even when it has an ID, and anything else goes by type until it
  // has one.
  const EntityCategories category = entity.Category();
  if (category == City && entity.Location != CityTiles{}) return Format("{0}", entity.Location);
  const bool isResearch = category == ResearchTree || category == AllianceResearch;
  return isResearch || !entity.HasRealID() ? Format("{0}", entity.Type) : entity.ID;
}

/// A login tells all entities anew, and with that forgets which ones are marked: what was ordered
/// while the line was away goes out after it.
PlayerOrder OrderAbout(const Entity& entity) {
  // The order is filed under the upgrade request whatever is really being asked, so upgrade,
  // cancellation, removal, oversight and help for one entity all share one order.
  return PlayerOrder::Of<Server::RequestEntityUpgrade>(KeyOf(entity));
}

void TrackCastle(const Ref<Entity>& castle, int status) {
  if (!IsHandled(status) || castle->Type != Entities::Castle) return;
  // The level reported is the one being reached. Without a running upgrade that is one above the
  // present: a castle at level 7 reports 8.
  const Ref<EntityUpgrade> upgrade = castle->CurrentUpgrade();
  const int level = upgrade ? upgrade->Level : castle->Level + 1;
  using Tracker = EventTrackerPlugin;
  Tracker::TrackEvent(Tracker::Event::CastleUpgrade, Tracker::Param::Level, std::to_string(level));
}

}  // namespace

void EntityState::OnCreate() {
  ServerStateBase::OnCreate();
  using enum PrerequisiteTypes;
  // Both kinds of prerequisite are answered by the same count of entities at or above a level.
  PrerequisiteProgress::Counts.Set(EntityLevel, {this, &EntityState::CountRequired});
  PrerequisiteProgress::Counts.Set(EntityRemoval, {this, &EntityState::CountRequired});
  StateFacts::IsUpgrading = {this, &EntityState::IsUpgrading};
}

void EntityState::OnEnable() {
  Listen(GameServer4X::_onUpdateEntityState, &EntityState::OnReceivedEntityState);
  Listen(GameDefinitions::_onDefinitionsUpdated, [this] {  // what they cost, for example
    List all;
    for (const auto& [id, entity] : EntitiesById) all.push_back(entity);
    // The entities themselves are unchanged here; listeners are told so that they read the new
    // definitions.
    if (!all.empty()) EntitiesUpdated(all);
  });
}

// The indexes hold references of their own, so they must be emptied together with Entities or
// lookups would go on finding former entities. No event is fired.
void EntityState::ResetState() {
  Entities.clear();
  EntitiesById.Clear();
  EntitiesByType.Clear();
  bySkillType_.Clear();
  UpgradeQueues.Clear();
  dirty_.clear();
}

// What the server tells.

void EntityState::OnReceivedEntityState(const Server::UpdateEntityState& update) {
  // This must come before the records are read: the same push may bring alliance research anew,
  // and that has to survive.
  if (update.clearAllianceResearch) ForgetAllianceResearch();
  Changes changes;
  for (const Server::Entity& record : update.entities) {
    const Ref<Entity> entity = New<Entity>(record);
    // A record of a type without a definition is skipped, since SortOut and the predicates above
    // use the definition without asking.
    if (entity->Definition()) Receive(entity, changes);
  }
  // Receive has already taken the former objects out, so appending keeps Entities in the order of
  // the last push.
  Entities.insert(Entities.end(), changes.stored.begin(), changes.stored.end());
  // Listeners may look things up at once, so the indexes have to be right before the first event.
  SortOut();
  EntitiesDestroyed(changes.destroyed);
  EntitiesUpdated(changes.stored);
  EntitiesUnlocked(changes.unlocked);
}

void EntityState::ForgetAllianceResearch() {
  // The entities are gathered before they are erased, because their IDs are still needed for
  // EntitiesById and the objects for the event.
  List former;
  for (const Ref<Entity>& one : Entities) {
    if (one->IsAllianceResearch()) former.push_back(one);
  }
  std::erase_if(Entities, [](const Ref<Entity>& one) { return one->IsAllianceResearch(); });
  for (const Ref<Entity>& one : former) EntitiesById.Remove(one->ID);
  SortOut();
  EntitiesDestroyed(former);
}

void EntityState::Receive(const Ref<Entity>& entity, Changes& changes) {
  // Every pending request about this entity is settled by the push, not just one of them.
  std::erase_if(dirty_, [&](const Ref<Entity>& pending) {
    // A building that was made at once comes at a higher level than it was asked for.
    if (!pending->IsSameEntity(*entity, true)) return false;
    // The pending object still shows how things stood when the request was made. An entity that
    // unlocks without a request of the player's is therefore not reported as unlocked.
    if (pending->IsLocked() && !entity->IsLocked()) changes.unlocked.push_back(entity);
    return true;
  });
  const auto isSame = [&](const Ref<Entity>& one) { return one->IsSameEntity(*entity); };
  std::erase_if(Entities, isSame);
  // One push may tell of the same entity twice. The earlier record is not in Entities yet, so it
  // has to be taken out here for the later one to win.
  std::erase_if(changes.stored, isSame);
  if (IsGone(*entity)) {
    EntitiesById.Remove(entity->ID);
    changes.destroyed.push_back(entity);
    return;
  }
  // Research set back to level 0 is replaced by a fresh object made from its type alone, so
  // nothing else of the record lingers.
  changes.stored.push_back(HasNotBegun(*entity) ? New<Entity>(entity->Type, 0) : entity);
  // The key is the ID from the record, but the object is the stored one, so that both collections
  // share it even when it was replaced.
  EntitiesById.Set(entity->ID, changes.stored.back());
}

// Everything is built anew from Entities instead of being patched, so it must be called after each
// change to that list.
void EntityState::SortOut() {
  DictionaryWithNew<SkillTypes, List> skills;
  DictionaryWithNew<EntityCategories, Upgrades> queues;
  EntitiesByType.Clear();
  for (const Ref<Entity>& entity : Entities) {
    // A later entity of the same type overwrites the earlier one, which is why the last one that
    // came is found.
    EntitiesByType.Set(entity->Type, entity);
    const SkillTypes skill = entity->Definition()->skillType;
    if (skill != SkillTypes{}) skills[skill].push_back(entity);
    for (const Ref<EntityUpgrade>& upgrade : entity->Upgrades()) {
      if (!upgrade->ExcludeFromQueue) queues[entity->Category()].push_back(upgrade);
    }
  }
  bySkillType_.Clear();
  for (const auto& [skill, all] : skills) bySkillType_.Set(skill, all);
  UpgradeQueues.Clear();
  for (auto& [category, queue] : queues) {
    // Starts of 300, 100 and 200 become 100, 200, 300, and CurrentUpgrade then returns the one
    // from 100. Equal starts keep the order in which they were gathered.
    StableSort(queue, [](const auto& a, const auto& b) { return a->StartTime < b->StartTime; });
    UpgradeQueues.Set(category, queue);
  }
}

// What the player has.

Ref<EntityUpgrade> EntityState::CurrentUpgrade(EntityCategories category) const {
  const Upgrades& queue = UpgradeQueues[category];
  return queue.empty() ? nullptr : queue.front();
}

// If the first upgrade's entity is waiting for an answer, the second is returned; if all are
// waiting, none is.
Ref<EntityUpgrade> EntityState::GetUpgradeInProgress(EntityCategories category) const {
  for (const Ref<EntityUpgrade>& upgrade : UpgradeQueues[category]) {
    if (!upgrade->Parent()->NetworkBusy) return upgrade;
  }
  return {};
}

// This counts entities, not upgrades: one with two upgrades counts once. Upgrades kept out of the
// queue count as well, so the result can differ from the length of the queue.
int EntityState::EntitiesUpgrading(EntityCategories category) const {
  return int(std::ranges::count_if(Entities, [&](const Ref<Entity>& one) {
    return one->Category() == category && one->HasUpgrades();
  }));
}

int EntityState::EntitiesAtLevel(int level) const { return CountAtLevel(Entities, level, Any); }
// The enum needs its leading colons because inside the class the plain name means the list.
int EntityState::EntitiesAtLevel(::Entities type, int level) const {
  return CountAtLevel(Entities, level, OfType(type));
}
int EntityState::EntitiesAtLevel(EntityTags tag, int level) const {
  return CountAtLevel(Entities, level, WithTag(tag));
}
int EntityState::HighestEntityLevel() const { return HighestLevel(Entities, Any); }
int EntityState::HighestEntityLevel(::Entities type) const {
  return HighestLevel(Entities, OfType(type));
}
int EntityState::HighestEntityLevel(EntityTags tag) const {
  return HighestLevel(Entities, WithTag(tag));
}

// The narrowest condition wins: a type if one is given, else a tag, else any entity. With no type,
// a tag and level 5, it counts the entities with that tag at level 5 or above.
int EntityState::CountRequired(const Prerequisite& needed) {
  if (needed.entityType != ::Entities{}) return EntitiesAtLevel(needed.entityType, needed.level);
  if (needed.entityTag != EntityTags{}) return EntitiesAtLevel(needed.entityTag, needed.level);
  return EntitiesAtLevel(needed.level);
}

bool EntityState::IsUpgrading(const std::string& entityId) {
  const Ref<Entity>& entity = EntitiesById[entityId];
  return entity && entity->HasUpgrades();
}

bool EntityState::IsResearchMaxedOut(ResearchCategories category) const {
  bool hasNodes = false;
  // The loop goes over the definitions and not over what the player has, so a node that was never
  // begun counts as unfinished.
  for (const auto& [type, definition] : GameDefinitions::Entities) {
    if (definition->category != EntityCategories::ResearchTree ||
        definition->researchCategory != category) {
      continue;
    }
    const Ref<Entity>& node = EntitiesByType[type];
    if (!node || node->Level < node->MaxLevel()) return false;
    hasNodes = true;
  }
  // A category without any nodes is not maxed out.
  return hasNodes;
}

bool EntityState::IsDirty(const Entity& entity) const {
  const auto isIt = [&](const Ref<Entity>& pending) { return pending->IsSameEntity(entity); };
  // ResetState empties dirty_, but an order can still be open after it, so both have to be asked.
  return std::ranges::any_of(dirty_, isIt) || OrderAbout(entity).IsOpen();
}

Ref<Entity> EntityState::Newest(const Ref<Entity>& entity) const {
  // An entity the client has made up is not looked up, since it has no ID from the server yet.
  const Ref<Entity> known = entity->HasRealID() ? EntitiesById[entity->ID] : nullptr;
  return known ? known : entity;
}

void EntityState::JumpToOversightBuilding() {
  if (!Instance) return;
  // A copy, so that the erasing below leaves the state's own list alone.
  List able = Instance->Entities;
  std::erase_if(able, [](const Ref<Entity>& one) { return !one->Definition()->canOversight; });
  if (able.empty()) return;
  const auto isFree = [](const Ref<Entity>& one) {
    // An oversight whose end has passed may still be attached to the entity, so the time decides,
    // not its mere presence.
    return !one->Oversight || one->Oversight->EndTime < ServerTime::CurrentTime();
  };
  // When every able building is taken, the player is led to the first of them all the same.
  const auto free = std::ranges::find_if(able, isFree);
  (free == able.end() ? able.front() : *free)->JumpTo();
}

void EntityState::FocusOnCityLocation(CityTiles location) { StartTask(SelectCityTile(location)); }

Task EntityState::SelectCityTile(CityTiles location) {
  // The tile is tried again until the selection succeeds. The coroutine holds its own copy of the
  // location, so the lambda's reference stays valid while it waits.
  co_await Until([&] { return CityFacts::SelectTile(location, Entities::None); });
}

// Requests.

void EntityState::RequestEntityUpgrade(const Ref<Entity>& entity, bool instant,
                                       const EntityCallbackHandler& answered) {
  // Everything is captured by value, since the answer comes after this method has returned.
  const auto tell = [=](const Ref<Entity>& upgraded, int status) {
    TrackCastle(upgraded, status);
    answered(upgraded, status);
  };
  // The level sent is the present one, not the one wanted: going from 4 to 5 sends 4.
  GameServer4X::Send(Server::RequestEntityUpgrade{.id = entity->IsFake ? "" : entity->ID,
                                                  .type = entity->Type,
                                                  .level = entity->Level,
                                                  .location = entity->Tiles(),
                                                  .instant = instant},
                     FailureHandler(entity, {kNoOwner, tell}));
  AddEntityUpdate(entity);
}

void EntityState::RequestEntitySpeedup(const Ref<EntityUpgrade>& upgrade, Resources speedup,
                                       int amount, const AckHandler& acknowledged) {
  const Ref<Entity> entity = upgrade->Parent();
  // Every push brings new objects, so an upgrade kept from before it belongs to an entity that is
  // no longer in the list. Such a request is acknowledged with status 1 and never sent.
  if (std::ranges::count(Entities, entity) == 0) return acknowledged(-1, 1);
  // Whoever presses twice has it at once all the same.
  if (speedup == Resources::InstantComplete && upgrade->NetworkBusy) return acknowledged(-1, 0);
  // Once it is handled, the entity stays busy until it comes with less time left.
  const auto answered = [=, this](int message, int status) {
    if (!IsHandled(status)) RemoveEntityUpdate(entity, status);
    acknowledged(message, status);
  };
  // Unlike the other requests about an entity, this one opens no order, so IsDirty knows of it
  // through dirty_ alone.
  GameServer4X::Send(
      Server::RequestEntitySpeedup{.id = entity->ID, .speedupType = speedup, .amount = amount},
      {this, answered});
  AddEntityUpdate(entity);
}

void EntityState::RequestEntityCancelUpgrade(const Ref<Entity>& entity) {
  GameServer4X::Send(Server::RequestEntityCancelUpgrade{.entityId = entity->ID},
                     FailureHandler(entity));
  AddEntityUpdate(entity);
}

void EntityState::RequestEntityRemoval(const Ref<Entity>& entity, bool instant,
                                       const EntityCallbackHandler& answered) {
  GameServer4X::Send(Server::RequestEntityRemoval{.id = entity->ID, .instant = instant},
                     FailureHandler(entity, answered));
  AddEntityUpdate(entity);
}

void EntityState::RequestEntityOversight(const Ref<Entity>& entity,
                                         const EntityCallbackHandler& answered) {
  GameServer4X::Send(Server::RequestEntityOversight{.id = entity->ID},
                     FailureHandler(entity, answered));
  AddEntityUpdate(entity);
}

void EntityState::RequestEntityHelp(const Ref<Entity>& entity) {
  // No push of the entity follows.
  const auto answered = [this](const Ref<Entity>& helped, int status) {
    // FailureHandler has already released the entity when this runs. If a push has removed the
    // mark meanwhile, Unmark returns false and listeners aren't told a second time.
    if (IsHandled(status) && Unmark(dirty_, helped)) EntitiesUpdated(List{Newest(helped)});
  };
  GameServer4X::Send(Server::RequestAllianceHelpRequest{.entity = entity->ToMessage()},
                     FailureHandler(entity, {this, answered}));
  AddEntityUpdate(entity);
}

void EntityState::ResetHeroResearch(const AckHandler& acknowledged) {
  GameServer4X::Send(Server::RequestResetHeroResearch{}, acknowledged);
}

// The marks are set before the event, so that listeners already find the entity busy and dirty.
void EntityState::AddEntityUpdate(const Ref<Entity>& entity) {
  SetBusy(*entity, true);
  dirty_.push_back(entity);
  EntitiesUpdated(List{entity});
}

/// A push follows what was handled; nothing follows a failure, so the player hears of it here.
void EntityState::RemoveEntityUpdate(const Ref<Entity>& entity, int status) {
  // The busy mark goes whatever the status, but after success the entry in dirty_ stays until the
  // push arrives.
  SetBusy(*entity, false);
  if (IsHandled(status)) return;
  const bool wasPending = Unmark(dirty_, entity);
  const Ref<Entity> known = entity->HasRealID() ? EntitiesById[entity->ID] : nullptr;
  // A made-up entity is in no index, so its pending mark is what lets listeners hear that its
  // request has failed.
  if (known || wasPending) EntitiesUpdated(List{Newest(entity)});
  // What has ended by itself meanwhile can't be stopped or shortened any more, as he sees.
  const bool isUnderWay = known && known->HasUpgrades();
  // For example, a cancellation is sent in the last second and a push without the upgrade comes
  // before the refusal. The player then gets no message.
  const bool hasEnded = entity->HasRealID() && entity->HasUpgrades() && !isUnderWay;
  if (!hasEnded) RefusalMessage::ShowIfRefused(WithResult(status, HasChangedSince(*entity)));
}

bool EntityState::HasChangedSince(const Entity& before) const {
  const auto isSame = [&](const Ref<Entity>& one) { return one->IsSameEntity(before, true); };
  const auto now = std::ranges::find_if(Entities, isSame);
  // An entity with an ID that can't be found has been removed since, which is a change. One
  // without an ID was never stored, so nothing has changed.
  if (now == Entities.end()) return before.HasRealID();
  if (!before.HasRealID() && !(*now)->HasRealID()) return false;  // research that hasn't begun
  const auto endOf = [](const Entity& one) {
    return one.Oversight ? one.Oversight->EndTime : DateTime();
  };
  // No oversight counts as the default time, so one that has begun or been dropped since shows as
  // a difference.
  return (*now)->ToMessage() != before.ToMessage() || endOf(**now) != endOf(before);
}

AckHandler EntityState::FailureHandler(const Ref<Entity>& entity,
                                       const EntityCallbackHandler& answered) {
  // The entity is released first, so the caller's handler already finds it free. Both are captured
  // by value, which keeps the entity alive until the answer comes.
  return OrderAbout(*entity).UntilAnswered({this, [=, this](int, int status) {
                                              RemoveEntityUpdate(entity, status);
                                              answered(entity, status);
                                            }});
}
