// The player's squads: how they are made up, and where they march.
#include <algorithm>
#include <cmath>

#include "enums/CommanderStates.h"
#include "enums/GlobalSettings.h"
#include "enums/SquadGridTypes.h"
#include "enums/SquadStates.h"
#include "enums/StoreItems.h"
#include "enums/Tasks.h"
#include "world/Pace.h"
#include "world/game/Bases.h"
#include "world/game/Cards.h"
#include "world/game/Conquest.h"
#include "world/game/GameSettings.h"
#include "world/game/Leadership.h"
#include "world/game/QuickReturn.h"
#include "world/game/SquadRoster.h"
#include "world/game/Tutorials.h"

namespace {

using Client = PacketServer::Client;
using Server::Squad;

constexpr double kTilesAnHour = 120;
constexpr double kMillisecondsAnHour = 3'600'000;

// A squad counts as away while it has a task. SendOut takes an idle one to Deploying or
// Reinforcing, TurnRound to Returning, and GoHome clears the task and makes it Idle. Each march
// sets a timer that calls Arrive.
class Squads {
 public:
  explicit Squads(LocalWorld& world)
      : game_(world.game),
        cards_(world.Shared<Cards>()),
        leadership_(world.Shared<Leadership>()),
        bases_(world.Shared<Bases>()),
        conquest_(world.Shared<Conquest>()),
        quickReturn_(world.Shared<QuickReturn>()),
        roster_(world.Shared<SquadRoster>()),
        settings_(world.Shared<GameSettings>()),
        tutorials_(world.Shared<Tutorials>()),
        all_(roster_.all) {
    // Whatever state was read, each squad starts idle at its base: MoveTo ends in GoHome, which
    // drops the task. Moving to its own base takes its id off the list and adds it again, so it is
    // not there twice.
    for (Squad& squad : all_) {
      squad.playerId = bases_.At(squad.baseId).playerId;
      MoveTo(squad, squad.baseId);
      TellCards(squad);
    }
  }

  void TellAll(Client& client) {
    client.Push(Server::UpdateSquadStates{.squads = all_, .reset = true});
  }

  void Configure(Client& client, const Server::ConfigureSquads& request) {
    auto isNamed = [&](const std::string& squadId) {
      return std::ranges::count(request.squads, squadId, &Server::SquadConfiguration::squadId) > 0;
    };
    // Three passes. This one only checks, so a wish that fails here leaves the squads and cards as
    // they were; the next frees the old cards, and the last sets the new ones.
    for (const Server::SquadConfiguration& wish : request.squads) {
      if (IsNameOnly(wish)) continue;
      MustBeHome(At(wish.squadId));
      bases_.At(wish.baseId);
      for (const Server::SquadSlot& slot : wish.cards) {
        const Server::Card& card = cards_.At(slot.inventoryId);
        const bool isFree = card.squadId.empty() || At(wish.squadId).isSpecialArenaSquad;
        // A card in another squad may be taken only if the same request names that squad too, as
        // when two squads exchange cards.
        if (!isFree && !isNamed(card.squadId)) Fail("is in another squad");
        if (card.isCommander != (slot.squadGridType == SquadGridTypes::Commander)) {
          Fail("has no place there");
        }
      }
    }
    // A pass of its own, because cards may change squads. If A takes a card from B and both were
    // handled in one pass, A would write its id on the card and B would then clear it while giving
    // up its old cards.
    for (const Server::SquadConfiguration& wish : request.squads) {
      if (At(wish.squadId).isSpecialArenaSquad || IsNameOnly(wish)) continue;
      for (const Server::SquadSlot& slot : At(wish.squadId).cards) {
        cards_.Change(slot.inventoryId).squadId.clear();
      }
    }
    std::vector<std::string> changed;
    for (const Server::SquadConfiguration& wish : request.squads) {
      Squad& squad = At(wish.squadId);
      changed.push_back(squad.squadId);
      squad.name = wish.name.value_or("");
      if (IsNameOnly(wish)) continue;
      squad.cards = wish.cards;
      MoveTo(squad, wish.baseId);
      TellCards(squad);
    }
    Tell(client, changed);
  }

  void Swap(Client& client, const Server::RequestSwapSquads& request) {
    Squad &first = At(request.firstSquadId), &second = At(request.secondSquadId);
    MustBeHome(first);
    MustBeHome(second);
    // A copy, since the first MoveTo overwrites first.baseId.
    const std::string firstBase = first.baseId;
    MoveTo(first, second.baseId);
    MoveTo(second, firstBase);
    Tell(client, {first.squadId, second.squadId});
  }

  void TellSpeed(Client& client, const Server::CalculateSquadMoveSpeed& request) {
    const Squad& squad = At(request.squadId);
    client.Push(Server::CalculateSquadMoveSpeedResponse{.squadId = squad.squadId,
                                                        .speed = TilesAnHour(squad)});
  }
  void Attack(Client&, const Server::AttackMoveSquad& request) {
    SendOut(At(request.squadId), *request.destination, Tasks::Attack, SquadStates::Deploying);
  }
  void Reinforce(Client&, const Server::ReinforceMoveSquad& request) {
    SendOut(At(request.squadId), *request.destination, Tasks::Reinforce, SquadStates::Reinforcing);
  }
  void CallBack(Client&, const Server::SquadCancelAction& request) {
    Squad& squad = At(request.squadId);
    // A squad that stays somewhere as reinforcement still has its task and can be called back as
    // well.
    if (!squad.task || squad.task->type == Tasks::Return) Fail("is not on its way out");
    TurnRound(squad);
  }
  void ReturnAtOnce(Client& client, const Server::SquadQuickReturn& request) {
    Squad& squad = At(request.squadId);
    if (squad.state != SquadStates::Returning) Fail("is not on its way home");
    // Paid before GoHome, which clears the task the payment is for. The timer of that march still
    // fires, but Arrive then finds no task and does nothing.
    quickReturn_.Pay(client, StoreItems::QuickReturn, *squad.task);
    GoHome(squad);
    Tell(client, {squad.squadId});
  }

 private:
  float TilesAnHour(const Squad& squad) const {
    // With a bonus of 20 and a march gain of 0.3 the factor is 1.5, which gives 180 tiles an hour
    // at a Pace::factor of 1 and 90 at 2.
    const double faster = 1 + settings_[GlobalSettings::SquadMarchSpeedBonus] / 100 +
                          leadership_.MarchGain(cards_.InBattle(squad));
    return float(kTilesAnHour * faster / Pace::factor);
  }
  [[noreturn]] static void Fail(const char* reason) { throw std::runtime_error(reason); }
  static void MustBeHome(const Squad& squad) {
    if (squad.task) Fail("is not at home");
  }

  /// That changes under way, too.
  bool IsNameOnly(const Server::SquadConfiguration& wish) {
    const Squad& squad = At(wish.squadId);
    // The cards may come in another order and still count as unchanged.
    return wish.baseId == squad.baseId && std::ranges::is_permutation(wish.cards, squad.cards);
  }

  Squad& At(const std::optional<std::string>& id) { return roster_.At(id); }

  /// The cards know where they are, but for those that fight in the arena.
  void TellCards(const Squad& squad) {
    if (squad.isSpecialArenaSquad) return;
    for (const Server::SquadSlot& slot : squad.cards) {
      cards_.Change(slot.inventoryId).squadId = squad.squadId;
    }
  }
  void Tell(Client& client, const std::vector<std::string>& ids) {
    cards_.Push(client);
    client.Push(Server::UpdateBaseStates{.bases = bases_.all});
    Server::UpdateSquadStates update;
    for (const std::string& id : ids) update.squads.push_back(At(id));
    client.Push(update);
  }

  /// The arena's squad is made of others' cards, which count where those are.
  void MoveTo(Squad& squad, const std::string& baseId) {
    std::erase(bases_.At(squad.baseId).squadIds, squad.squadId);
    if (!squad.isSpecialArenaSquad) bases_.At(baseId).squadIds.push_back(squad.squadId);
    squad.baseId = baseId;
    GoHome(squad);
  }
  static bool HasMonsters(const Squad& squad) {
    return std::ranges::any_of(squad.cards, [](const Server::SquadSlot& slot) {
      return slot.squadGridType != SquadGridTypes::Commander;
    });
  }
  /// Clients see for themselves what an idle squad lacks.
  void GoHome(Squad& squad) {
    squad.state = SquadStates::Idle;
    squad.task.reset();
    // Reads baseId, so MoveTo must set the new base before it calls this.
    const Server::Coord home = *bases_.At(squad.baseId).location;
    squad.location = Server::FloatCoord{float(home.x), float(home.y)};
  }

  void SendOut(Squad& squad, const Server::Coord& destination, Tasks task, SquadStates state) {
    if (squad.state != SquadStates::Idle || !HasMonsters(squad)) Fail("is not ready");
    March(squad, destination, task, state);
  }
  void TurnRound(Squad& squad, BattleOutcomeTypes outcome = {}) {
    const Server::Task& task = *squad.task;
    // At least one millisecond, so there is no division by zero. With start 1000, end 5000 and now
    // 2000 part is 0.25: on the way from x 10 to 30 the squad turns at 15. After the end part
    // stays 1, the destination itself.
    const double whole = std::max<double>(1, double(task.endTime - task.startTime));
    const float part = float(std::min(1.0, double(LocalWorld::Now() - task.startTime) / whole));
    const Server::FloatCoord from = *task.startLocation;
    squad.location = Server::FloatCoord{from.x + (float(task.endLocation->x) - from.x) * part,
                                        from.y + (float(task.endLocation->y) - from.y) * part};
    March(squad, *bases_.At(squad.baseId).location, Tasks::Return, SquadStates::Returning, outcome);
  }
  /// In milliseconds.
  std::int64_t Duration(const Squad& squad, const Server::Coord& to) const {
    // This time replaces the one worked out from the distance and can go below ShortestMarch: 2.5
    // seconds give 2500 milliseconds.
    if (const float seconds = tutorials_.SecondsOfMarches(); seconds > 0) {
      return std::int64_t(seconds * 1000);
    }
    const Server::FloatCoord& from = *squad.location;
    const double way = std::hypot(from.x - float(to.x), from.y - float(to.y));
    const double hours = way / TilesAnHour(squad);
    // 60 tiles at 120 an hour are half an hour, 1,800,000 milliseconds; a very short way takes
    // ShortestMarch instead.
    return std::max(Pace::ShortestMarch(), std::int64_t(hours * kMillisecondsAnHour));
  }
  void March(Squad& squad, const Server::Coord& to, Tasks type, SquadStates state,
             BattleOutcomeTypes outcome = {}) {
    // The march starts where squad.location says, so TurnRound sets that before it calls.
    const Server::FloatCoord from = *squad.location;
    const std::int64_t now = LocalWorld::Now();
    const std::string id = "t" + std::to_string(++tasks_);
    squad.state = state;
    squad.task = Server::Task{.type = type,
                              .startLocation = from,
                              .endLocation = to,
                              .startTime = now,
                              .endTime = now + Duration(squad, to),
                              .taskId = id,
                              .battleOutcomeType = outcome};
    game_.Tell(Server::UpdateSquadStates{.squads = {squad}});
    // The timer keeps the ids, not a reference: the roster can grow through SquadRoster::Add
    // meanwhile, which may move the squads in memory. The task id tells Arrive whether the march
    // is still the one it was set for.
    game_.After(std::chrono::milliseconds(squad.task->endTime - now),
                [this, squadId = squad.squadId, id] { Arrive(At(squadId), id); });
  }
  /// Each card comes to rest by itself, the slower the higher its level is.
  double SecondsToRest(const Server::Card& card) const {
    using enum GlobalSettings;
    // The result is the seconds for one point of stamina, as Tire divides the time passed by it.
    // Up to the threshold it follows a power of the level, above it a straight line.
    const double level = card.statLevel;
    const double seconds =
        level <= settings_[StaminaLowLevelThreshold]
            ? settings_[StaminaXCoefficient] * std::pow(level, settings_[StaminaYCoefficient])
            : level * settings_[StaminaZCoefficient] + settings_[StaminaHighLevelBase];
    return seconds * settings_.TimeLeft(StaminaRecoveryBonus);
  }
  /// The way out has cost stamina.
  void Tire(const Squad& squad) {
    using enum GlobalSettings;
    const Server::FloatCoord& from = *squad.task->startLocation;
    const Server::Coord& to = *squad.task->endLocation;
    const double way = std::hypot(from.x - float(to.x), from.y - float(to.y));
    const double cost = settings_[StaminaBaseCost] + settings_[StaminaCostPerUnitOfDistance] * way;
    const std::int64_t now = LocalWorld::Now();
    for (const Server::SquadSlot& slot : squad.cards) {
      Server::Card& card = cards_.Change(slot.inventoryId);
      // Stamina is stored as of lastStaminaUpdate, and the rest since then is added only now. With
      // 80 stored, 600 seconds at 60 a point, a cap of 100 and a cost of 15: 80 + 10 - 15 = 75.
      // The cap comes before the cost, and the result does not fall below 0.
      const double rest = double(now - card.lastStaminaUpdate) / 1000 / SecondsToRest(card);
      const double before = std::min(settings_[StaminaCapSquad], card.statStamina + rest);
      card.statStamina = std::int32_t(std::max(0.0, before - cost));
      card.lastStaminaUpdate = now;
    }
    game_.Tell(cards_.Changes());
  }
  void Arrive(Squad& squad, const std::string& taskId) {
    // Timers are not cancelled. If t1 is called back, March makes t2, and when the timer of t1
    // fires the ids differ.
    if (!squad.task || squad.task->taskId != taskId) return;  // has other plans by now
    // Must come before the attack is settled: TurnRound replaces the task, and with it the route
    // out that the cost is worked out from.
    if (squad.task->type != Tasks::Return) Tire(squad);
    if (squad.task->type == Tasks::Attack) {
      // With an outcome the squad goes back at once, and March tells the clients. Without one it
      // stays: the task becomes Reinforce and the next block places the squad there.
      if (const auto outcome = conquest_.Attack(squad)) return TurnRound(squad, *outcome);
      squad.task->type = Tasks::Reinforce;
      squad.state = SquadStates::Reinforcing;
    }
    if (squad.task->type == Tasks::Reinforce) {  // it stays there until it is called back
      const Server::Coord& place = *squad.task->endLocation;
      squad.location = Server::FloatCoord{float(place.x), float(place.y)};
    } else {
      GoHome(squad);
    }
    game_.Tell(Server::UpdateSquadStates{.squads = {squad}});
  }

  PacketServer& game_;
  Cards& cards_;
  const Leadership& leadership_;
  Bases& bases_;
  Conquest& conquest_;
  QuickReturn& quickReturn_;
  SquadRoster& roster_;
  const GameSettings& settings_;
  const Tutorials& tutorials_;
  std::vector<Squad>& all_;
  int tasks_ = 0;
};

const LocalWorld::Answers answers([](LocalWorld& world) {
  const auto squads = std::make_shared<Squads>(world);
  // The session's SendState runs this for each client that gets the player's state, so the squads
  // arrive without being asked for.
  world.initialState.push_back(std::bind_front(&Squads::TellAll, squads));
  auto answer = [&](auto operation) { return std::bind_front(operation, squads); };
  world.game.On<Server::RequestSquads>(
      [squads](Client& client, const auto&) { squads->TellAll(client); });
  world.game.On<Server::ConfigureSquads>(answer(&Squads::Configure));
  world.game.On<Server::RequestSwapSquads>(answer(&Squads::Swap));
  world.game.On<Server::CalculateSquadMoveSpeed>(answer(&Squads::TellSpeed));
  world.game.On<Server::AttackMoveSquad>(answer(&Squads::Attack));
  world.game.On<Server::ReinforceMoveSquad>(answer(&Squads::Reinforce));
  world.game.On<Server::SquadCancelAction>(answer(&Squads::CallBack));
  world.game.On<Server::SquadQuickReturn>(answer(&Squads::ReturnAtOnce));
});

}  // namespace
