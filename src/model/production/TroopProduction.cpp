/*
 * Works out how many troops a monster card can train and at what price, and sends the order. The
 * constructor takes a snapshot of stock, base and card: the price of one troop gives the number
 * that resources allow, conversion into mana may raise it, and the tightest limit becomes
 * MaxTrainable. Fit, CostsOf and ConvertedMana answer from that snapshot, so a new object is
 * needed once stocks or troops change; Produce makes its own. It also predicts the production
 * before sending and takes that back if the answer calls for it.
 */
#include "model/production/TroopProduction.h"

#include <cmath>

#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "engine/language/Numbers.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "model/bases/BaseState.h"
#include "model/cards/CardInventoryState.h"
#include "model/entities/EntityState.h"
#include "model/player/Payment.h"
#include "model/player/PlayerState.h"
#include "model/player/ResourceRates.h"
#include "model/squads/SquadState.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "protocol/Cards.h"
#include "ui/pages/RefusalMessage.h"

namespace {

float Setting(GlobalSettings which) { return GameDefinitions::GlobalSettingAsFloat(which); }

bool ConvertsMana() {
  return GameDefinitions::GlobalSettingAsBool(GlobalSettings::AutoConvertManaInMonsterProduction);
}

Ref<TroopProductionCost> CostOf(const Monster& card) {
  const Ref<MonsterDefinition> definition = card.Definition();
  return definition ? GameDefinitions::TroopProductionCosts[definition->MonsterType] : nullptr;
}

double StockOf(Resources type) {
  return PlayerState::me ? PlayerState::me->GetResourceCurrentAmountAsDouble(type) : 0;
}

int TroopsInBaseOf(const Card& card) {
  const Ref<Squad> squad = card.Squad();
  return squad ? BaseState::Instance->CountMonstersInBase(squad->BaseId, true) : 0;
}

// No squad or no base means no room, which brings MaxTrainable to 0.
int RoomInBaseOf(const Card& card) {
  const Ref<Squad> squad = card.Squad();
  const Ref<Base> base = squad ? BaseState::Instance->GetBase(squad->BaseId) : nullptr;
  return base ? base->GetMaxTroops() : 0;
}

// Produce and IsOrdered must build the order from the same InventoryId, as this is how an open one
// is recognised.
PlayerOrder OrderFor(const Monster& card) {
  return PlayerOrder::Of<Server::ProduceMonsters>(card.InventoryId);
}

}  // namespace

TroopProduction::CostsOfOne TroopProduction::GetPerMonsterCosts(const Monster& card) {
  using enum GlobalSettings;
  const Ref<TroopProductionCost> base = CostOf(card);
  if (!base) return {};
  // CostOf gave a result, so the definition exists.
  const Ref<MonsterDefinition> definition = card.Definition();
  const Ref<RarityDefinition> rarity = GameDefinitions::Rarities[definition->CardRarity];
  const Ref<MonsterTypeDefinition> race = GameDefinitions::MonsterTypes[definition->MonsterType];
  const float rank = rarity ? float(rarity->rarityIndex) : 0;
  // The bonus is a percentage taken off: 200 with a bonus of 25 becomes 150.
  const auto withBonus = [&](float value, Stats bonus) {
    return value - value * (race ? race->Stats[bonus] : 0) * 0.01f;
  };

  // The + 1 keeps a rank or a card cost of 0 from making the time 0.
  float time = (rank * Setting(ProductionTimePerRarity) + 1) *
               (definition->Stats[Stats::Cost] * Setting(ProductionTimePerCardCost) + 1);
  time = withBonus(time, Stats::MonsterProductionTimeBonus);
  // Levels up to the threshold add nothing, so the base multiplier alone applies to them.
  const float levels =
      std::max(0.0f, card.Stats[Stats::Level] - Setting(ProductionTimeLowLevelThreshold));
  time *= Setting(ProductionTimeBaseMultiplier) + Setting(ProductionTimePerCardLevel) * levels;
  time *= Setting(WorldTimeScale);
  const float price =
      withBonus(rank * Setting(ProductionCostPerRarity) + 1, Stats::MonsterProductionCostBonus);

  CostsOfOne costs;
  for (const auto& [type, amount] : base->Costs) {
    // Duration is stored among the costs but scales with time; the other types share one price
    // factor.
    costs.Set(type, (type == Resources::Duration ? time : price) * float(amount));
  }
  return costs;
}

TroopProduction::TroopProduction(const Monster& card)
    : ProductionQueueSize(GameDefinitions::GlobalSettingAsInt(GlobalSettings::ProductionCap)),
      CurrentInCard(card.TroopCount()),
      CurrentInBase(TroopsInBaseOf(card)),
      BaseLimit(RoomInBaseOf(card)),
      costsOfOne_(GetPerMonsterCosts(card)) {
  const Ref<TroopProductionCost> cost = CostOf(card);
  if (!cost) return;
  CardLimit = cost->maxTroops;
  int byMana = 0;
  CountByResources(byMana);
  // Conversion yields mana, so it is counted only where mana sets the limit.
  if (ConvertsMana() && byMana == MaxProductionByResources) {
    MaxProductionByConversion = CountByConversion(byMana);
  }
  // Added as double, since the count is still the largest int when nothing has a price.
  affordable_ = ToInt(double(MaxProductionByResources) + MaxProductionByConversion);
  // With 80 of 100 in the base, a queue of 50, 35 affordable and 5 of 30 in the card, the limits
  // are 20, 50, 35 and 25, so 20 can be trained.
  MaxTrainable = std::max(0, std::min({BaseLimit - CurrentInBase, ProductionQueueSize, affordable_,
                                       CardLimit - CurrentInCard}));
  MinTrainable = std::min(1, MaxTrainable);
  // affordable_ needs the uncut counts, so they are fitted to MaxTrainable only now: 15 by
  // resources out of 20 leave 5 for conversion.
  MaxProductionByResources = std::min(MaxProductionByResources, MaxTrainable);
  MaxProductionByConversion = MaxTrainable - MaxProductionByResources;
}

void TroopProduction::CountByResources(int& byMana) {
  MaxProductionByResources = std::numeric_limits<int>::max();
  for (const auto& [type, one] : costsOfOne_) {
    // Time isn't paid from a stock, and a price of 0 can't be divided by.
    if (type == Resources::Duration || one <= 0) continue;
    const int count = ToInt(StockOf(type) / double(one));
    MaxProductionByResources = std::min(MaxProductionByResources, count);
    if (type == Resources::Mana) byMana = count;
  }
}

/// Mana is what there is too little of: how far would the rest of the other resources go?
int TroopProduction::CountByConversion(int byMana) const {
  const float mana = costsOfOne_[Resources::Mana];
  if (mana <= 0 || !EntityState::Instance->EntitiesByType[Entities::Resource4Works]) return 0;
  std::optional<int> spare;
  float one = 0;
  for (Resources type : {Resources::Wood, Resources::Stone, Resources::Iron}) {
    const float cost = costsOfOne_[type];
    if (cost <= 0) continue;
    // What byMana troops use is set aside first: 1000 wood at 10 each with byMana 40 leave enough
    // for 60 more. The lowest such number among the priced resources is kept.
    const int extra = ToInt((StockOf(type) - double(float(byMana) * cost)) / double(cost));
    if (spare && extra >= *spare) continue;
    spare = extra;
    one = cost;
  }
  const int each = ToInt(std::ceil(float(spare.value_or(0)) * one));
  if (each < 1) return 0;
  return FloorToInt(float(ResourceRates::ConvertResourcesToMana(3 * std::int64_t(each))) / mana);
}

int TroopProduction::Fit(int count) const {
  // Asking for 40 with 5 of 30 in the card gives 30 there; with 80 of 100 in the base that would
  // make 105, so 20 are left. Stocks aren't looked at here.
  const int inCard = std::min(CurrentInCard + count, CardLimit);
  const int inBase = std::min(inCard + CurrentInBase - CurrentInCard, BaseLimit);
  return std::max(MinTrainable, std::min(inBase - CurrentInBase, ProductionQueueSize));
}

bool TroopProduction::HitMaxResources(int count) const {
  // The two are equal when no other limit is tighter than the resources; otherwise something else
  // holds the number down.
  return affordable_ == MaxTrainable && count > affordable_;
}

TroopProduction::Costs TroopProduction::CostsOf(int count) const {
  Costs costs;
  for (const auto& [type, one] : costsOfOne_) {
    int cost = FloorToInt(one * float(count));
    // Mana is charged just for the troops that the stock covers, and ConvertedMana tells the rest:
    // 20 troops at 6 mana with 15 covered make 90 here and 30 there.
    if (type == Resources::Mana && ConvertsMana()) {
      cost = ToInt(std::ceil(float(std::min(count, MaxProductionByResources)) * one));
    }
    costs.Set(type, count < 1 ? 0 : cost);
  }
  return costs;
}

int TroopProduction::ConvertedMana(int count) const {
  if (!ConvertsMana()) return 0;
  const float missing = float(count - MaxProductionByResources) * costsOfOne_[Resources::Mana];
  return std::max(0, ToInt(std::ceil(missing)));
}

void TroopProduction::Produce(const Ref<Monster>& card, int count) {
  if (count < 1 || IsOrdered(*card)) return;
  const TroopProduction limits(*card);
  const Costs costs = limits.CostsOf(count);
  const Server::ProduceMonsters request{
      .id = card->InventoryId,
      .count = count,
      .convertedCount = std::max(count - limits.MaxProductionByResources, 0)};
  const Payment payment(costs);
  // Read before PredictProduction, so that the answer is compared with the number from before this
  // order.
  const int before = card->TroopsInProduction();
  card->PredictProduction(request, costs);
  // The handler can run after Produce has returned, so it captures by value.
  const auto answered = [card, payment, before](int, int status) {
    if (IsRefused(status)) payment.TakeBack();
    // After a lost line the server has told what is under way.
    if (!IsHandled(status)) card->TakeBackProduction();
    // Looked up again by id, since the inventory may hold another object or none by the time of
    // the answer.
    const Ref<Card> now = CardInventoryState::Instance->GetCard(card->InventoryId);
    const bool isUnderWay = now && now->TroopsInProduction() != before;
    RefusalMessage::ShowIfRefused(WithResult(status, isUnderWay));
  };
  GameServer4X::Send(request, OrderFor(*card).UntilAnswered(*card, {kNoOwner, answered}));
}

bool TroopProduction::IsOrdered(const Monster& card) { return OrderFor(card).IsOpen(); }

void TroopProduction::Speedup(const Card& card, Resources item, int amount,
                              const AckHandler& acknowledged) {
  GameServer4X::Send(
      Server::SpeedupMonsterProduction{
          .id = card.InventoryId, .speedup = Server::Speedup{.type = item}, .amount = amount},
      acknowledged);
}
