// The troops that the player's monsters get. An order costs the race's price for each, and takes
// its time.
#include <algorithm>

#include "enums/Resources.h"
#include "protocol/Definitions.h"
#include "world/game/Cards.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;

constexpr std::int64_t kSecond = 1000;

class Production {
 public:
  explicit Production(LocalWorld& world)
      : game_(world.game),
        cards_(world.Shared<Cards>()),
        stock_(world.Shared<Stock>()),
        prices_(world.Read<Server::UpdateGameDefinitions>("definitions").troopProductionCosts) {}

  void Begin(Client& client, const Server::ProduceMonsters& request) {
    const Server::Card& card = cards_.At(request.id);
    const Server::TroopProductionCost& price = PriceOf(card);
    if (request.count < 1 || card.statTroopsInProduction > 0 ||
        card.statTroopCount + request.count > price.maxTroops) {
      throw std::runtime_error("no room for them");
    }
    Stock::Amounts costs = price.cost;
    std::int64_t seconds = 0;
    for (Server::ResourceAmount& cost : costs) {
      cost.amount *= request.count;
      if (cost.type == Resources::Duration) seconds = std::exchange(cost.amount, 0);
    }
    stock_.Pay(costs);
    stock_.Push(client);
    Server::Card& producing = cards_.Change(request.id);
    producing.statTroopsInProduction = request.count;
    producing.productionStartTime = LocalWorld::Now();
    EndAt(producing, LocalWorld::Now() + seconds * kSecond);
    cards_.Push(client);
  }

  void SpeedUp(Client& client, const Server::SpeedupMonsterProduction& request) {
    Server::Card& card = cards_.Change(request.id);
    const Resources item = request.speedup->type;
    const Stock::Amounts contents = stock_.ContentsOf(item, request.amount);
    if (card.statTroopsInProduction < 1 || request.amount < 1 || contents.empty() ||
        contents.front().type != Resources::Duration) {
      throw std::runtime_error("saves no time");
    }
    stock_.Pay({{.type = item, .amount = request.amount}});
    stock_.Push(client);
    EndAt(card, card.productionEndTime - contents.front().amount * kSecond);
    cards_.Push(client);
  }

 private:
  const Server::TroopProductionCost& PriceOf(const Server::Card& card) const {
    const MonsterTypes race = cards_.DefinitionOf(card).type;
    const auto found = std::ranges::find(prices_, race, &Server::TroopProductionCost::race);
    return found == prices_.end() ? throw std::runtime_error("has no troops") : *found;
  }

  void EndAt(Server::Card& card, std::int64_t end) {
    card.productionEndTime = end;
    const std::int64_t wait = std::max<std::int64_t>(0, end - LocalWorld::Now());
    game_.After(std::chrono::milliseconds(wait), [this, id = card.id, end] { End(id, end); });
  }
  /// Unless it was stopped or sped up meanwhile.
  void End(const std::optional<std::string>& id, std::int64_t end) {
    const Server::Card& known = cards_.At(id);
    if (known.productionEndTime != end || known.statTroopsInProduction < 1) return;
    Server::Card& card = cards_.Change(id);
    card.statTroopCount += std::exchange(card.statTroopsInProduction, 0);
    game_.Tell(Server::UpdateInventoryState{.cardsAdded = {card}});
  }

  PacketServer& game_;
  Cards& cards_;
  Stock& stock_;
  std::vector<Server::TroopProductionCost> prices_;
};

const LocalWorld::Answers production([](LocalWorld& world) {
  const auto production = std::make_shared<Production>(world);
  auto answer = [&](auto operation) { return std::bind_front(operation, production); };
  world.game.On<Server::ProduceMonsters>(answer(&Production::Begin));
  world.game.On<Server::SpeedupMonsterProduction>(answer(&Production::SpeedUp));
});

}  // namespace
