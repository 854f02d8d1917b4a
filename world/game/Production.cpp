// The troops that the player's monsters get. Each has the price of its race, more for rare monsters
// and strong ones. Where mana is missing, an alchemist makes it of other resources.
#include <algorithm>
#include <cmath>
#include <map>

#include "enums/GlobalSettings.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "protocol/Definitions.h"
#include "world/Pace.h"
#include "world/game/Cards.h"
#include "world/game/GameSettings.h"
#include "world/game/Progress.h"
#include "world/game/SquadRoster.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;

// Runs troop orders for the player's cards from price to finished troops. Begin checks the order,
// works out cost and time, charges Stock, notes the charge in paid_ and marks the card; EndAt sets
// a timer, and End moves the troops over when it fires. SpeedUp sets an earlier end and Stop
// cancels, both without removing timers already set, so End compares the end time it was given
// with the card's. Apart from orders, progress news lets CallVolunteers fill squad cards that have
// stood empty long enough.
constexpr std::int64_t kSecond = 1000;

// The card itself carries the running order: more than zero in statTroopsInProduction means busy,
// and a card has one order at a time.
class Production {
 public:
  explicit Production(LocalWorld& world)
      : game_(world.game),
        cards_(world.Shared<Cards>()),
        stock_(world.Shared<Stock>()),
        progress_(world.Shared<Progress>()),
        definitions_(world.Read<Server::UpdateGameDefinitions>("definitions")),
        settings_(world.Shared<GameSettings>()),
        squads_(world.Shared<SquadRoster>()) {
    progress_.watchers.push_back([this] { CallVolunteers(); });
  }

  void Begin(Client& client, const Server::ProduceMonsters& request) {
    const Server::Card& card = cards_.At(request.id);
    const Server::TroopProductionCost& price = PriceOf(card);
    // Troops on hand and ordered must fit together: with a limit of 1000 and 900 there, 100 is the
    // most.
    if (request.count < 1 || card.statTroopsInProduction > 0 ||
        card.statTroopCount + request.count > price.maxTroops) {
      throw std::runtime_error("no room for them");
    }
    const float priceFactor = PriceFactor(card);
    Stock::Amounts costs;
    std::int64_t seconds = 0;
    for (const Server::ResourceAmount& cost : price.cost) {
      // Kept as a fraction per troop and cut after multiplying: 3 at factor 1.25 for 10 troops
      // costs 37, not 30.
      const float one = priceFactor * float(cost.amount);
      if (cost.type == Resources::Duration) {
        // Duration stands among the costs but is time, not something to pay, and has a factor of
        // its own.
        seconds = std::int64_t(TimeFactor(card) * float(cost.amount) * float(request.count));
      } else if (cost.type == Resources::Mana && request.convertedCount > 0) {
        PayInMana(one, request, costs);
      } else {
        costs.push_back({.type = cost.type, .amount = std::int64_t(one * float(request.count))});
      }
    }
    stock_.Pay(costs);
    stock_.Push(client);
    // Written after the payment went through, replacing the previous order's, so Stop returns what
    // this order cost.
    paid_[*request.id] = costs;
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
    // The contents are in seconds, the end in milliseconds: 300 brings it forward by 300,000.
    EndAt(card, card.productionEndTime - contents.front().amount * kSecond);
    cards_.Push(client);
  }

  /// The price comes back.
  void Stop(Client& client, const Server::CancelMonsterProduction& request) {
    Server::Card& card = cards_.Change(request.id);
    if (card.statTroopsInProduction < 1) throw std::runtime_error("nothing to stop");
    // Zero here makes the timer that is still waiting do nothing in End.
    card.statTroopsInProduction = 0;
    card.productionEndTime = LocalWorld::Now();
    // The full price, however far the order had got; speedup items are not in it.
    stock_.Give(paid_[*request.id]);
    stock_.Push(client);
    cards_.Push(client);
  }

 private:
  const Server::TroopProductionCost& PriceOf(const Server::Card& card) const {
    const MonsterTypes race = cards_.DefinitionOf(card).type;
    const auto& prices = definitions_.troopProductionCosts;
    const auto found = std::ranges::find(prices, race, &Server::TroopProductionCost::race);
    return found == prices.end() ? throw std::runtime_error("has no troops") : *found;
  }
  float PriceFactor(const Server::Card& card) const {
    // Rank 2 at 0.5 per rarity with a bonus of 10 percent gives 2 * 0.9 = 1.8.
    return (1 + RankOf(card) * Setting(GlobalSettings::ProductionCostPerRarity)) *
           (1 - BonusOf(card, Stats::MonsterProductionCostBonus) / 100);
  }
  float TimeFactor(const Server::Card& card) const {
    using enum GlobalSettings;
    // Levels up to the threshold add no time: with a threshold of 10, level 14 counts as 4 and
    // level 7 as 0.
    const int levels = card.statLevel - int(Setting(ProductionTimeLowLevelThreshold));
    return (1 + RankOf(card) * Setting(ProductionTimePerRarity)) *
           (1 + float(cards_.DefinitionOf(card).statCost) * Setting(ProductionTimePerCardCost)) *
           (1 - BonusOf(card, Stats::MonsterProductionTimeBonus) / 100) *
           (Setting(ProductionTimeBaseMultiplier) +
            Setting(ProductionTimePerCardLevel) * float(std::max(0, levels))) *
           Setting(WorldTimeScale);
  }
  float RankOf(const Server::Card& card) const {
    const auto rarity = std::ranges::find(definitions_.rarities, cards_.DefinitionOf(card).rarity,
                                          &Server::Rarity::rarity);
    // An unlisted rarity ranks as 0 and adds nothing to price or time.
    return rarity == definitions_.rarities.end() ? 0 : float(rarity->rarityIndex);
  }
  float BonusOf(const Server::Card& card, Stats bonus) const {
    const auto race = std::ranges::find(definitions_.monsterTypes, cards_.DefinitionOf(card).type,
                                        &Server::MonsterTypeDefinition::monsterType);
    if (race == definitions_.monsterTypes.end()) return 0;
    const auto stat = std::ranges::find(race->stat, bonus, &Server::Stat::type);
    return stat == race->stat.end() ? 0 : stat->value;
  }
  float Setting(GlobalSettings type) const { return float(settings_[type]); }

  /// Equal parts of the other resources become the mana for the converted ones.
  void PayInMana(float one, const Server::ProduceMonsters& request, Stock::Amounts& costs) const {
    if (request.convertedCount > request.count) throw std::runtime_error("converts too much");
    const auto rate = float(settings_.ManaRate());
    if (rate <= 0) throw std::runtime_error("converts nothing");
    const float missing = std::ceil(one * float(request.convertedCount));
    // Rounded up, so the parts cover the mana. At 2 mana per troop, 100 troops, 30 converted and a
    // rate of 0.5, 60 is missing: 40 each of wood, stone and iron, and 140 mana for the other 70.
    const auto each = std::int64_t(std::ceil(missing / rate / 3));
    for (Resources type : {Resources::Wood, Resources::Stone, Resources::Iron}) {
      costs.push_back({.type = type, .amount = each});
    }
    const int paid = request.count - request.convertedCount;
    costs.push_back(
        {.type = Resources::Mana, .amount = std::int64_t(std::ceil(one * float(paid)))});
  }

  /// A defeat is not the end: who has lost all his troops gets some after a while.
  void CallVolunteers() {
    constexpr std::int64_t kWait = 600 * kSecond;
    constexpr int kVolunteers = 100;
    bool haveCome = false;
    for (const Server::Squad& squad : squads_.all) {
      for (const Server::SquadSlot& slot : squad.cards) {
        const Server::Card& card = cards_.At(slot.inventoryId);
        const std::string& id = card.id.value();
        const bool isLost =
            !card.isCommander && card.statTroopCount + card.statTroopsInProduction < 1;
        if (!isLost) {
          // Having troops, or some on the way, forgets the loss, so the next one waits from the
          // beginning.
          lostAt_.erase(id);
        } else if (LocalWorld::Now() - lostAt_.try_emplace(id, LocalWorld::Now()).first->second >=
                   Pace::Of(kWait)) {
          // Reached once the loss, first noted by try_emplace and kept on later calls, is old
          // enough. The entry goes at a later call, when the card has troops.
          cards_.Change(id).statTroopCount = kVolunteers;
          haveCome = true;
        }
      }
    }
    if (haveCome) game_.Tell(cards_.Changes());
  }

  void EndAt(Server::Card& card, std::int64_t end) {
    card.productionEndTime = end;
    // An end already past, as after a big speedup, gives no wait instead of a negative one.
    const std::int64_t wait = std::max<std::int64_t>(0, end - LocalWorld::Now());
    // Takes the id and the end by value, so End looks the card up afresh when the timer fires.
    game_.After(std::chrono::milliseconds(wait), [this, id = card.id, end] { End(id, end); });
  }
  /// Unless it was stopped or sped up meanwhile.
  void End(const std::optional<std::string>& id, std::int64_t end) {
    const Server::Card& known = cards_.At(id);
    // After a speedup from 100 to 40, the timer for 40 ends the order and the one for 100 finds
    // nothing to do.
    if (known.productionEndTime != end || known.statTroopsInProduction < 1) return;
    Server::Card& card = cards_.Change(id);
    // Counted before the next line sets the number to zero.
    progress_.Count(Stats::TroopsProduced, card.statTroopsInProduction);
    card.statTroopCount += std::exchange(card.statTroopsInProduction, 0);
    game_.Tell(Server::UpdateInventoryState{.cardsAdded = {card}});
  }

  PacketServer& game_;
  Cards& cards_;
  Stock& stock_;
  Progress& progress_;
  Server::UpdateGameDefinitions definitions_;
  const GameSettings& settings_;
  const SquadRoster& squads_;
  std::map<std::string, Stock::Amounts> paid_;  // for the last order, by its card
  std::map<std::string, std::int64_t> lostAt_;  // when a monster's last troops were, by its card
};

const LocalWorld::Answers production([](LocalWorld& world) {
  const auto production = std::make_shared<Production>(world);
  // Each handler holds a share of the object, which keeps it alive for the timers and the watcher
  // that use a bare this.
  auto answer = [&](auto operation) { return std::bind_front(operation, production); };
  world.game.On<Server::ProduceMonsters>(answer(&Production::Begin));
  world.game.On<Server::SpeedupMonsterProduction>(answer(&Production::SpeedUp));
  world.game.On<Server::CancelMonsterProduction>(answer(&Production::Stop));
});

}  // namespace
