// What buildings of the city do for the player: residences gather crystals, wells make mana, and
// ballistas shoot at attackers.
#include <algorithm>
#include <cmath>

#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/Resources.h"
#include "protocol/Bases.h"
#include "world/game/GameSettings.h"
#include "world/game/Holdings.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;
using enum GlobalSettings;

// Answers three requests about the city: to collect a residence's crystals, to turn wood, stone
// and iron into mana, and to let a ballista shoot. What a residence has gathered isn't stored but
// worked out from lastClearTime on collection. A ballista's phases are timers on the entity
// itself, and delayed tasks tell the client as each one ends. Requests that can't be met are
// refused with an exception.
constexpr std::int64_t kSecond = 1000;

class CityWork {
 public:
  explicit CityWork(LocalWorld& world)
      : game_(world.game),
        holdings_(world.Shared<Holdings>()),
        stock_(world.Shared<Stock>()),
        settings_(world.Shared<GameSettings>()) {}

  void CollectCrystals(Client& client, const Server::CollectCrystals& request) {
    Server::Entity& residence = At(request.residenceId);
    const std::int64_t now = LocalWorld::Now();
    const std::int64_t gathered = Gathered(residence, now - residence.lastClearTime);
    if (residence.type != Entities::Residence) Fail("gathers no crystals");
    if (gathered < settings_[CrystalsMinimumToCollect]) Fail("has too few yet");
    stock_.Give({{.type = Resources::CrystalTickets, .amount = gathered}});
    stock_.Push(client);
    // This is the same moment that the yield was reckoned with, so no time is lost or counted
    // twice. It is set after Give, so that a failure there leaves the crystals to be collected.
    residence.lastClearTime = now;
    client.Push(Server::UpdateEntityState{.entities = {residence}});
  }

  void ConvertToMana(Client& client, const Server::ConvertToMana& request) {
    std::int64_t given = 0;
    for (const Server::ResourceAmount& one : request.resources) {
      using enum Resources;
      if (one.type != Wood && one.type != Stone && one.type != Iron) Fail("can't become mana");
      given += one.amount;
    }
    stock_.Pay(request.resources);
    // All three resources count alike and the fraction is dropped: 10 wood and 5 stone at a rate
    // of 0.25 make 3.75, so 3 mana.
    const auto mana = std::int64_t(double(given) * settings_.ManaRate());
    stock_.Give({{.type = Resources::Mana, .amount = mana}});
    stock_.Push(client);
  }

  void Intercept(Client& client, const Server::RequestActivateBallistaInterception& request) {
    Server::Entity& ballista = At(request.entityId);
    if (ballista.type != Entities::Ballista || ballista.level < 1) Fail("can't shoot");
    // The timers stay set through shooting and cooldown, so this refuses until the last task below
    // has cleared them.
    if (ballista.interceptionTimers) Fail("has to recover first");
    const std::int64_t start = LocalWorld::Now();
    const std::int64_t end =
        start + kSecond * std::int64_t(settings_[BallistaInterceptionDurationSeconds]);
    // The cooldown begins as the shooting ends: with 60 and 300 seconds, end lies 60,000 and ready
    // 360,000 milliseconds after start.
    const std::int64_t ready =
        end + kSecond * std::int64_t(settings_[BallistaInterceptionCooldownDurationSeconds]);
    ballista.interceptionTimers = Server::InterceptionTimers{
        .startTime = start, .endTime = end, .cooldownStartTime = end, .cooldownEndTime = ready};
    // The delayed tasks keep the id and look the ballista up again, since a reference might not
    // outlast changes to the holdings.
    const std::string id = ballista.id;
    client.Push(Server::UpdateEntityState{.entities = {ballista}});
    const auto tell = [this, id] {
      game_.Tell(Server::UpdateEntityState{.entities = {holdings_.At(id)}});
    };
    // Each phase ends with news.
    game_.After(std::chrono::milliseconds(end - start), tell);
    game_.After(std::chrono::milliseconds(ready - start), [this, id, tell] {
      // The timers are cleared before tell, which sends the entity as it finds it.
      holdings_.At(id).interceptionTimers = {};
      tell();
    });
  }

 private:
  [[noreturn]] static void Fail(const char* reason) { throw std::runtime_error(reason); }

  Server::Entity& At(const std::optional<std::string>& id) { return holdings_.At(id.value_or("")); }

  /// More with each level, and never more than fits in.
  std::int64_t Gathered(const Server::Entity& residence, std::int64_t milliseconds) const {
    // Parts of a tick count: 90 seconds with ticks of 60 are 1.5 steps, and at 4 crystals each
    // they make 6. Should the time be negative, the clamp below makes it 0.
    const double steps = double(milliseconds) / kSecond / settings_[CrystalsResourceTickSeconds];
    const double each = settings_[CrystalsLevelBaseValue] +
                        std::pow(residence.level, settings_[CrystalsLevelExponent]);
    const double most = settings_[CrystalsMaximumBaseValue] +
                        std::pow(residence.level, settings_[CrystalsMaximumLevelExponent]);
    return std::llrint(std::clamp(steps * each, 0.0, most));
  }

  PacketServer& game_;
  Holdings& holdings_;
  Stock& stock_;
  const GameSettings& settings_;
};

const LocalWorld::Answers answers([](LocalWorld& world) {
  const auto work = std::make_shared<CityWork>(world);
  auto answer = [&](auto operation) { return std::bind_front(operation, work); };
  world.game.On<Server::CollectCrystals>(answer(&CityWork::CollectCrystals));
  world.game.On<Server::ConvertToMana>(answer(&CityWork::ConvertToMana));
  world.game.On<Server::RequestActivateBallistaInterception>(answer(&CityWork::Intercept));
});

}  // namespace
