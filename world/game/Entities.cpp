// What the player builds and researches. Upgrades cost their price and take their time, one at a
// time in each category.
#include <algorithm>

#include "enums/CityTiles.h"
#include "enums/Entities.h"
#include "enums/EntityCategories.h"
#include "enums/EntityPlacementTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/Resources.h"
#include "enums/StoreItems.h"
#include "protocol/AllianceHelp.h"
#include "protocol/AllianceResearch.h"
#include "protocol/Definitions.h"
#include "protocol/Entities.h"
#include "protocol/Heroes.h"
#include "world/Pace.h"
#include "world/game/AllianceHelp.h"
#include "world/game/AllianceRecords.h"
#include "world/game/Bases.h"
#include "world/game/Cards.h"
#include "world/game/GameSettings.h"
#include "world/game/Holdings.h"
#include "world/game/Land.h"
#include "world/game/Players.h"
#include "world/game/SquadRoster.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;
using Server::Entity;
using Step = Server::EntityUpgradeDefinition;

// Definitions and settings give durations in seconds, while the clock and the timers count
// milliseconds.
constexpr std::int64_t kSecond = 1000;
constexpr std::int32_t kPointsOfGift = 10;

// Requests are checked first, then Begin takes the price and stores a single upgrade with its
// target level and end time in the entity. EndInTime waits for that end, and Finish turns the
// target into the level and passes the effects on to squads, arks, cards and the map. Building,
// demolishing and alliance research all take this path. Where a request can still fail in Begin,
// it works on a copy of the entity, so that a refusal leaves all_ as it was.
class City {
 public:
  explicit City(LocalWorld& world)
      : game_(world.game),
        stock_(world.Shared<Stock>()),
        players_(world.Shared<Players>()),
        land_(world.Shared<Land>()),
        bases_(world.Shared<Bases>()),
        squads_(world.Shared<SquadRoster>()),
        cards_(world.Shared<Cards>()),
        help_(world.Shared<AllianceHelp>()),
        alliances_(world.Shared<AllianceRecords>()),
        definitions_(world.Read<Server::UpdateGameDefinitions>("definitions")),
        settings_(world.Shared<GameSettings>()),
        all_(world.Shared<Holdings>().all) {
    // The file counts from the world's beginning.
    const auto fromNow = [](std::int64_t time) { return LocalWorld::Now() + Pace::Of(time); };
    for (Entity& entity : all_) {
      // Zero stands for an entity that has not finished anything yet, and Finish tests for it, so
      // it must not be shifted.
      if (entity.lastClearTime != 0) entity.lastClearTime += LocalWorld::Now();
      for (Server::EntityUpgrade& upgrade : entity.upgrades) {
        upgrade.startTime = fromNow(upgrade.startTime);
        upgrade.endTime = fromNow(upgrade.endTime);
        // The timer remembers the end time as its mark, so it can be set only after that time has
        // been converted.
        EndInTime(entity.id, upgrade);
      }
    }
  }

  void TellAll(Client& client) { client.Push(Server::UpdateEntityState{.entities = all_}); }

  void Upgrade(Client& client, const Server::RequestEntityUpgrade& request) {
    Entity* known = request.id.empty() ? FindType(request.type) : &At(request.id);
    // Without an id, a location asks for a further building even if one of that type exists. With
    // neither, the first entity of the type is upgraded, or a new one is made if there is none.
    const bool isNew = !known || (request.id.empty() && !request.location.empty());
    Entity entity = isNew ? NewEntity(request) : *known;
    const Step& step = StepTo(entity, entity.level + 1);
    // The level sent must be the current one, so a request based on an outdated state is refused.
    // StepTo has already thrown if there is no higher level.
    if (request.level != entity.level || !entity.upgrades.empty()) Fail("is not at that level");
    Begin(client, entity, step, request.instant);
  }

  /// For clearing and demolishing.
  void Remove(Client& client, const Server::RequestEntityRemoval& request) {
    Entity entity = At(request.id);
    const Server::EntityDefinition& kind = DefinitionOf(entity.type);
    if (!kind.canDelete || !entity.upgrades.empty()) Fail("has to stay");
    if (kind.placement == EntityPlacementTypes::Attackable) Fail("has to be beaten");
    // Demolishing is an upgrade to level 0: it has its own step with cost and duration, and once
    // Finish has set that level, Put erases the entity.
    Begin(client, entity, StepTo(entity, 0), request.instant);
  }

  /// The price comes back.
  void Cancel(Client& client, const Server::RequestEntityCancelUpgrade& request) {
    Entity entity = At(request.entityId);
    if (entity.upgrades.empty()) Fail("nothing to stop");
    stock_.Give(StepTo(entity, entity.upgrades.front().level).cost);
    stock_.Push(client);
    // The timer is left running. It finds no upgrade with its end time and does nothing.
    entity.upgrades.clear();
    Tell(Put(entity));
    help_.End(entity.id);
  }

  // Works on the stored entity itself, so a new end time takes effect without Put.
  void SpeedUp(Client& client, const Server::RequestEntitySpeedup& request) {
    Entity& entity = At(request.id);
    if (entity.upgrades.empty()) Fail("nothing to speed up");
    Server::EntityUpgrade& upgrade = entity.upgrades.front();
    const std::int64_t left = upgrade.endTime - LocalWorld::Now();
    if (request.speedupType == Resources::InstantComplete) {
      // Whole seconds are compared: with 300 free seconds, 300,999 ms left still count as 300 and
      // pass, while 301,000 do not.
      if (left / kSecond > FreeSeconds(entity)) Fail("is not free yet");
      // This moves the end to the moment when left was measured, so the check below goes on to
      // Finish.
      upgrade.endTime -= left;
    } else {
      upgrade.endTime -= kSecond * UseSpeedups(client, request.speedupType, request.amount);
    }
    if (upgrade.endTime <= LocalWorld::Now()) return Finish(entity.id);
    // The earlier end needs a timer of its own. The older timer no longer matches and will do
    // nothing.
    EndInTime(entity.id, upgrade);
    Tell(entity);
  }

  /// Whoever else is in the alliance is always at hand, and saves a tenth of the time.
  void Help(Client&, const Server::RequestAllianceHelpRequest& request) {
    Entity& entity = At(request.entity->id);
    if (entity.upgrades.empty() || entity.upgrades.front().helped) Fail("needs no help");
    Server::EntityUpgrade& upgrade = entity.upgrades.front();
    // Set even if there is no helper, so each upgrade can ask just once.
    upgrade.helped = true;
    // The tenth is taken from what remains, not from the whole duration: of 600,000 ms left,
    // 60,000 go and 540,000 stay.
    if (!help_.Helper().empty()) upgrade.endTime -= (upgrade.endTime - LocalWorld::Now()) / 10;
    EndInTime(entity.id, upgrade);
    Tell(entity);
    help_.Ask(entity);
  }

  void Oversee(Client&, const Server::RequestEntityOversight& request) {
    Entity& entity = At(request.id);
    const std::int64_t now = LocalWorld::Now();
    if (!DefinitionOf(entity.type).canOversight ||
        entity.level < Setting(GlobalSettings::ProductionFacilityOversightUnlockLevel)) {
      Fail("can't be overseen");
    }
    if (entity.oversight && entity.oversight->cooldownEndTime > now) Fail("not again so soon");
    // The cooldown starts when the oversight ends, not when it begins. With a duration of 3600 and
    // a cooldown of 7200 seconds, the next one is possible 10,800 seconds from now.
    const std::int64_t end =
        now + kSecond * Setting(GlobalSettings::ProductionFacilityOversightDuration);
    entity.oversight = Server::EntityOversight{
        .endTime = end,
        .cooldownEndTime =
            end + kSecond * Setting(GlobalSettings::ProductionFacilityOversightCooldown)};
    Tell(entity);
  }

  /// Each gift for the alliance's research is worth the same.
  void DonateToResearch(Client& client, const Server::RequestDonateToResearchNode& request) {
    Entity* node = FindType(request.entityType);
    if (!node || node->level != request.level || !node->upgrades.empty()) Fail("takes nothing");
    // Only a node that has reached its goal refuses gifts, so the last one may overshoot: 95
    // points of 100 become 105. BeginResearch sets them to 0, and the surplus is not carried over.
    if (node->researchPoints >= StepTo(*node, node->level + 1).researchPoints) Fail("has enough");
    Stock::Amounts costs = request.donation;
    costs.push_back({.type = Resources::ResearchContributions, .amount = 1});
    stock_.Pay(costs);
    node->researchPoints += kPointsOfGift;
    // A separate tally for the alliance, which the start of the research does not reset.
    alliances_.researchGifts[players_.Me().allianceId] += kPointsOfGift;
    stock_.Push(client);
    Tell(*node);
  }
  void BeginResearch(Client& client, const Server::RequestInitiateAllianceResearch& request) {
    Entity node = At(request.entityId);
    const Step& step = StepTo(node, node.level + 1);
    if (node.researchPoints < step.researchPoints || !node.upgrades.empty()) Fail("can't begin");
    // Cleared in the copy only. If Begin throws over a prerequisite or a busy queue, the stored
    // node keeps its points.
    node.researchPoints = 0;
    Begin(client, node, step, false);
  }

  /// What the levels have cost comes back.
  void ResetHeroResearch(Client& client, const Server::RequestResetHeroResearch&) {
    stock_.Pay({stock_.PriceOf(StoreItems::ResetHeroResearch)});
    Server::UpdateEntityState update;
    for (Entity& entity : all_) {
      if (!IsHeroResearch(entity.type)) continue;
      // An upgrade under way has been paid for too. At level 2 with level 3 in progress, the costs
      // of levels 1, 2 and 3 are given back.
      const int paid = entity.upgrades.empty() ? entity.level : entity.upgrades.front().level;
      for (int level = 1; level <= paid; ++level) stock_.Give(StepTo(entity, level).cost);
      // Put is bypassed here, so the entities stay in all_ at level 0 and the client gets them as
      // such.
      entity.level = 0;
      entity.upgrades.clear();
      update.entities.push_back(entity);
    }
    stock_.Push(client);
    client.Push(update);
  }

 private:
  [[noreturn]] static void Fail(const char* reason) { throw std::runtime_error(reason); }

  // The pointer holds only until all_ grows or shrinks, which happens in Put. Timers therefore
  // keep the id instead.
  Entity* Find(const std::string& id) {
    const auto found = std::ranges::find(all_, id, &Entity::id);
    return found == all_.end() ? nullptr : &*found;
  }
  Entity& At(const std::optional<std::string>& id) {
    Entity* found = Find(id.value_or(""));
    return found ? *found : throw std::runtime_error("no such entity");
  }
  // Where several of a type exist, this gives the first in the order of all_.
  Entity* FindType(::Entities type) {
    const auto found = std::ranges::find(all_, type, &Entity::type);
    return found == all_.end() ? nullptr : &*found;
  }

  const Server::EntityDefinition& DefinitionOf(::Entities type) const {
    const auto found =
        std::ranges::find(definitions_.entities, type, &Server::EntityDefinition::type);
    return found == definitions_.entities.end() ? throw std::runtime_error("no such type") : *found;
  }
  // The level is the one to be reached, not the present one. Throws if the type has no such step,
  // which is also how the highest level is enforced.
  const Step& StepTo(const Entity& entity, std::int32_t level) const {
    const std::vector<Step>& steps = DefinitionOf(entity.type).upgrades;
    const auto found = std::ranges::find(steps, level, &Step::level);
    return found == steps.end() ? throw std::runtime_error("no such level") : *found;
  }
  bool IsHeroResearch(::Entities type) const {
    const auto category = DefinitionOf(type).researchCategory;
    return std::ranges::any_of(definitions_.researchCategories, [&](const auto& one) {
      return one.type == category && one.heroResearch;
    });
  }
  std::int64_t Setting(GlobalSettings setting) const { return std::int64_t(settings_[setting]); }
  std::int64_t FreeSeconds(const Entity& entity) const {
    return Setting(DefinitionOf(entity.type).category == EntityCategories::ResearchTree
                       ? GlobalSettings::ResearchFreeCompletionTime
                       : GlobalSettings::EntityFreeCompletionTime);
  }

  // Checks the place and the number allowed, but stores nothing: the entity enters all_ when Begin
  // calls Put. An empty location overlaps with nothing and passes the first check.
  Entity NewEntity(const Server::RequestEntityUpgrade& request) const {
    const auto isTaken = [&](const Entity& other) {
      return std::ranges::any_of(request.location, [&](CityTiles tile) {
        return std::ranges::count(other.location, tile) > 0;
      });
    };
    if (std::ranges::any_of(all_, isTaken)) Fail("something stands there");
    const std::int32_t most = DefinitionOf(request.type).maxInstances;
    // A limit of 0 means none. Buildings still under construction are in all_ and count as well.
    if (most > 0 && std::ranges::count(all_, request.type, &Entity::type) >= most) {
      Fail("there are enough");
    }
    return {.id = "n" + std::to_string(LocalWorld::Now()),
            .type = request.type,
            .level = 0,
            .location = request.location};
  }

  bool IsMet(const Server::Prerequisite& needed) const {
    // Other kinds of prerequisites are not checked here and pass as met.
    if (needed.prerequisiteType != PrerequisiteTypes::EntityLevel) return true;
    const auto fits = [&](const Entity& one) {
      return one.type == needed.entityType && one.level >= needed.level;
    };
    // A count of 0 still asks for one entity that fits.
    return std::ranges::count_if(all_, fits) >= std::max(needed.count, 1);
  }
  // Each category has its own queue, so a running research does not hold up a building.
  bool QueueIsFull(EntityCategories category) const {
    return std::ranges::any_of(all_, [&](const Entity& one) {
      return !one.upgrades.empty() && DefinitionOf(one.type).category == category;
    });
  }

  /// At once for gold, or for its costs and in its time.
  void Begin(Client& client, Entity& entity, const Step& step, bool instant) {
    // All refusals come before the payment, and the payment before Put, so nothing is stored that
    // has not been paid for.
    for (const Server::Prerequisite& needed : step.prerequisites) {
      if (!IsMet(needed)) Fail("needs something else first");
    }
    if (instant) {
      stock_.Pay({{.type = Resources::Gold, .amount = PriceOf(step)}});
    } else {
      // Steps without duration never occupy the queue and may start while it is busy. Instant ones
      // skip this check altogether.
      const bool waits = step.duration > 0 && QueueIsFull(DefinitionOf(entity.type).category);
      if (waits) Fail("one at a time");
      stock_.Pay(step.cost);
    }
    stock_.Push(client);
    const std::int64_t now = LocalWorld::Now();
    entity.upgrades = {{.id = entity.id + "/" + std::to_string(step.level),
                        .startTime = now,
                        .endTime = instant ? now : now + DurationOf(step, entity.type),
                        .level = step.level}};
    // Put stores the caller's copy in all_. The upgrade is copied out, so it does not depend on
    // where the entity lies afterwards.
    const Server::EntityUpgrade upgrade = Put(entity).upgrades.front();
    // Instant steps and those without duration end here without a timer. Finish tells the client
    // itself, hence the return.
    if (upgrade.endTime <= now) return Finish(entity.id);
    EndInTime(entity.id, upgrade);
    Tell(entity);
  }

  /// In milliseconds.
  std::int64_t DurationOf(const Step& step, ::Entities type) const {
    const auto shorter = [&](GlobalSettings percent) {
      // TimeLeft is used as a factor: a step of 100 seconds with 0.8 takes 80,000 ms. The cast
      // drops fractions of a millisecond.
      return std::int64_t(double(step.duration * kSecond) * settings_.TimeLeft(percent));
    };
    switch (DefinitionOf(type).category) {
      case EntityCategories::City:
        return shorter(GlobalSettings::EntityBuildSpeedBonus);
      case EntityCategories::ResearchTree:
        return shorter(GlobalSettings::ResearchSpeedBonus);
      case EntityCategories::MonsterSkill:
      case EntityCategories::MonsterSkillSlot:
        return shorter(GlobalSettings::SkillResearchSpeedBonus);
      default:
        return step.duration * kSecond;
    }
  }

  /// As the client shows it.
  std::int64_t PriceOf(const Step& step) const {
    // The gold has to cover both the waiting and the resources, since Begin takes neither for an
    // instant step. The full duration is priced, without the bonuses of DurationOf.
    std::int64_t price = stock_.PriceOf(Resources::Duration, step.duration);
    for (const Server::ResourceAmount& cost : step.cost) {
      price += stock_.PriceOf(cost.type, cost.amount);
    }
    return price;
  }

  // Returns the seconds saved. The item is taken only after it has proved to contain time, and
  // contents must be known not to be empty before front() is read.
  std::int64_t UseSpeedups(Client& client, Resources item, std::int32_t amount) {
    const Stock::Amounts contents = stock_.ContentsOf(item, amount);
    if (amount < 1 || contents.empty() || contents.front().type != Resources::Duration) {
      Fail("saves no time");
    }
    stock_.Pay({{.type = item, .amount = amount}});
    stock_.Push(client);
    return contents.front().amount;
  }

  void EndInTime(const std::string& id, const Server::EntityUpgrade& upgrade) {
    const std::int64_t end = upgrade.endTime;
    // Timers are not cancelled when an upgrade changes; the end time tells whether one still
    // applies. If an end at 100,000 is moved to 40,000, the second timer finishes the upgrade, and
    // the first finds nothing with its end when it fires.
    game_.After(std::chrono::milliseconds(end - LocalWorld::Now()), [this, id, end] {
      const Entity* entity = Find(id);
      // It may have been stopped or sped up meanwhile.
      if (entity && !entity->upgrades.empty() && entity->upgrades.front().endTime == end) {
        Finish(id);
      }
    });
  }

  void Finish(const std::string& id) {
    Entity entity = At(id);
    // Requires a running upgrade. Its level is taken over as it stands, so 0 from a demolition
    // makes Put erase the entity.
    entity.level = entity.upgrades.front().level;
    entity.upgrades.clear();
    help_.End(id);
    // Set at the first completion only; later upgrades keep that time.
    if (entity.lastClearTime == 0) entity.lastClearTime = LocalWorld::Now();
    // An erased entity is told as well, with level 0 and no upgrades. What follows uses the local
    // copy, which outlives the erasure.
    Tell(Put(entity));
    if (entity.type == ::Entities::Dock) UpgradeArk(entity);
    if (DefinitionOf(entity.type).category == EntityCategories::MonsterSkill) {
      cards_.OpenPlaces(id);
      game_.Tell(cards_.SkillChanges());
    }
    // The place decides here, not the type: whatever stands on this tile sets the number of
    // squads.
    if (std::ranges::count(entity.location, CityTiles::TowerOfTraining) > 0) {
      OpenSquadPlaces(entity.level);
    }
    if (entity.type == ::Entities::Castle) UpgradeCity(entity.level);
  }

  /// Each level of the barracks opens one of the city's places.
  void OpenSquadPlaces(std::int32_t level) {
    Server::Base& city = bases_.all.front();
    Server::UpdateSquadStates opened;
    // Level 3 with a maximum of 5 and one squad present adds two. The loop relies on Add entering
    // the new squad in city.squadIds. A lower level takes no squads away.
    while (int(city.squadIds.size()) < std::min(level, city.maximumAllowableSquads)) {
      opened.squads.push_back(squads_.Add(city));
    }
    if (opened.squads.empty()) return;
    // The squads go out before the base that refers to them by id.
    game_.Tell(opened);
    game_.Tell(Server::UpdateBaseStates{.bases = {city}});
  }

  /// It is as good as its castle, also on the map.
  void UpgradeCity(std::int32_t castleLevel) {
    Server::Base& city = bases_.all.front();
    // The level is kept in three places, the base, the player's hero info and the map tile, which
    // have to change together. The client is told of each.
    city.upgradeLevel = players_.Me().heroInfo->castleLevel = castleLevel;
    land_.At(*city.location).bases.front().baseLevel = castleLevel;
    game_.Tell(Server::UpdatePlayerData{.players = {players_.Me()}});
    game_.Tell(Server::UpdateBaseStates{.bases = {city}});
    land_.Tell({*city.location});
  }

  /// An ark is as good as its dock.
  void UpgradeArk(const Entity& dock) {
    for (Server::Base& ark : bases_.all) {
      // Bases are tied to their dock by the entity's id, so a base of another entity keeps its
      // level.
      if (ark.entityId != dock.id) continue;
      ark.upgradeLevel = dock.level;
      game_.Tell(Server::UpdateBaseStates{.bases = {ark}});
    }
  }

  /// What has no level and gets none is gone.
  const Entity& Put(const Entity& entity) {
    Entity* known = Find(entity.id);
    if (entity.level == 0 && entity.upgrades.empty()) {
      std::erase_if(all_, [&](const Entity& one) { return one.id == entity.id; });
      // After the erasure, known serves only to tell that the entity had been stored; it must not
      // be dereferenced.
      if (known) GiveLootOf(entity);
      return entity;
    }
    return known ? *known = entity : all_.emplace_back(entity);
  }
  /// What lay under it.
  void GiveLootOf(const Entity& gone) {
    const auto& loot = DefinitionOf(gone.type).loot;
    // Each loot entry must have a resource amount, as it is dereferenced unchecked.
    for (const Server::EntityLoot& one : loot) stock_.Give({*one.loot->resourceAmount});
    if (!loot.empty()) game_.Tell(stock_.Changes());
  }
  void Tell(const Entity& entity) { game_.Tell(Server::UpdateEntityState{.entities = {entity}}); }

  PacketServer& game_;
  Stock& stock_;
  Players& players_;
  Land& land_;
  Bases& bases_;
  SquadRoster& squads_;
  Cards& cards_;
  AllianceHelp& help_;
  AllianceRecords& alliances_;
  // Never changed after loading, so the steps and definitions returned by reference stay valid
  // throughout a request.
  const Server::UpdateGameDefinitions definitions_;
  const GameSettings& settings_;
  // Refers to the list in Holdings and is no copy, so changes made here are seen by whoever else
  // uses it.
  std::vector<Entity>& all_;
};

const LocalWorld::Answers city([](LocalWorld& world) {
  // Each handler holds a share of the city, which keeps it alive for the timers that capture a
  // bare this.
  const auto city = std::make_shared<City>(world);
  world.initialState.push_back(std::bind_front(&City::TellAll, city));
  auto answer = [&](auto operation) { return std::bind_front(operation, city); };
  world.game.On<Server::RequestEntityUpgrade>(answer(&City::Upgrade));
  world.game.On<Server::RequestEntityRemoval>(answer(&City::Remove));
  world.game.On<Server::RequestEntityCancelUpgrade>(answer(&City::Cancel));
  world.game.On<Server::RequestEntitySpeedup>(answer(&City::SpeedUp));
  world.game.On<Server::RequestAllianceHelpRequest>(answer(&City::Help));
  world.game.On<Server::RequestDonateToResearchNode>(answer(&City::DonateToResearch));
  world.game.On<Server::RequestInitiateAllianceResearch>(answer(&City::BeginResearch));
  world.game.On<Server::RequestEntityOversight>(answer(&City::Oversee));
  world.game.On<Server::RequestResetHeroResearch>(answer(&City::ResetHeroResearch));
});

}  // namespace
