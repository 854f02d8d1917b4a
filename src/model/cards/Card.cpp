/*
 * Answers questions about a card through its squad and base, reckons its stamina between the
 * server's messages, and shows orders for troops before the server has confirmed them. Production
 * exists three times: told_ is what the server last said, expected_ is what the last order should
 * lead to, and Stats with ProductionEndTime is what the player sees. A message from the server
 * makes all three equal; a failed order goes back to one of the first two.
 */
#include "model/cards/Card.h"

#include <cmath>

#include "definitions/GameDefinitions.h"
#include "engine/language/Numbers.h"
#include "enums/GlobalSettings.h"
#include "enums/Resources.h"
#include "enums/SquadStates.h"
#include "enums/Stats.h"
#include "model/bases/BaseState.h"
#include "model/cards/CardInventoryState.h"
#include "model/player/PlayerState.h"
#include "model/player/PrerequisiteProgress.h"
#include "model/squads/SquadState.h"
#include "net/GameServer4X.h"
#include "net/ServerTime.h"
#include "protocol/Cards.h"
#include "ui/pages/RefusalMessage.h"

namespace {

float Setting(GlobalSettings setting) { return GameDefinitions::GlobalSettingAsFloat(setting); }

Ref<Base> BaseOf(const Ref<Squad>& squad) {
  return squad && BaseState::Instance ? BaseState::Instance->GetBase(squad->BaseId) : nullptr;
}

}  // namespace

Card::~Card() = default;

int Card::TroopCount() const { return ToInt(Stats[::Stats::TroopCount]); }
int Card::TroopsInProduction() const { return ToInt(Stats[::Stats::TroopsInProduction]); }
int Card::FinalTroopCount() const { return ToInt(Stats[::Stats::FinalTroopCount]); }

void Card::RefreshStats(const Server::Card& record) {
  using enum ::Stats;
  Stats.Set(::Stats::TroopCount, float(record.statTroopCount));
  Stats.Set(::Stats::TroopsInProduction, float(record.statTroopsInProduction));
  Stats.Set(StatPoints, float(record.statStatPoints));
  Stats.Set(Stamina, float(record.statStamina));
  Stats.Set(Level, float(record.statLevel));
  Stats.Set(Experience, float(record.statExperience));
  // ProductionEndTime isn't set here but is copied along, so it must be up to date before this
  // call.
  told_ = expected_ = ShownProduction();
}

Ref<Squad> Card::Squad() const {
  return SquadState::Instance ? SquadState::Instance->GetSquadContainingCard(InventoryId) : nullptr;
}

// Without a squad this is -1.
int Card::SquadIndex() const {
  const Ref<::Squad> squad = Squad();
  return squad ? squad->SquadIndex : -1;
}

SquadStates Card::State() const {
  const Ref<::Squad> squad = Squad();
  return squad ? squad->State : SquadStates::Invalid;
}

std::string Card::BaseId() const {
  const Ref<::Squad> squad = Squad();
  return squad ? squad->BaseId : "";
}

std::string Card::BaseName() const {
  const Ref<Base> base = BaseOf(Squad());
  return base ? base->GetName(false) : "";
}

bool Card::IsPlayers() const {
  const Ref<::Squad> squad = Squad();
  return squad && PlayerState::IsMe(squad->PlayerId);
}

bool Card::BaseIsAway() const {
  const Ref<Base> base = BaseOf(Squad());
  return base && base->IsAwayFromCity();
}

bool Card::AwayFromBase() const {
  using enum SquadStates;
  const SquadStates state = State();
  return state == Deploying || state == Reinforcing || state == Returning;
}

float Card::StaminaCap() const {
  return Setting(SquadId.empty() ? GlobalSettings::StaminaCapInventory
                                 : GlobalSettings::StaminaCapSquad);
}

// Up to the threshold the time grows as a power of the level, above it in a straight line from a
// base. A recovery bonus of 20 leaves 80 percent of the time. A level below 1 counts as 1.
float Card::MillisecondsPerStaminaPoint() const {
  using enum GlobalSettings;
  const float level = std::max(1.0f, Stats[::Stats::Level]);
  const float seconds =
      level <= Setting(StaminaLowLevelThreshold)
          ? Setting(StaminaXCoefficient) * std::pow(level, Setting(StaminaYCoefficient))
          : level * Setting(StaminaZCoefficient) + Setting(StaminaHighLevelBase);
  // Never 0, by which times are divided.
  return std::max(1.0f, seconds * 1000 * (1 - Setting(StaminaRecoveryBonus) / 100));
}

// Adds whole points only and keeps the rest as time. If a point takes 60 seconds and 150 have
// passed, that makes 2.5 points: stamina rises by 2, and LastStaminaUpdate is set to 30 seconds
// ago, so that the half point isn't lost.
void Card::UpdateStaminaValue() {
  const DateTime now = ServerTime::CurrentTime();
  const double perPoint = MillisecondsPerStaminaPoint();
  const double points = (now - LastStaminaUpdate).TotalMilliseconds() / perPoint;
  if (points > 1) {
    const double whole = std::floor(points);
    const double stamina = std::floor(whole + Stats[::Stats::Stamina]);
    Stats.Set(::Stats::Stamina, std::max(0.0f, std::min(float(stamina), StaminaCap())));
    LastStaminaUpdate = now - TimeSpan::FromMilliseconds((points - whole) * perPoint);
  }
  // Counted from LastStaminaUpdate, not from now, because the part of a point gained since then
  // counts too. With 10 points missing at 60 seconds each, it is 10 minutes after that time.
  const double missing = StaminaCap() - Stats[::Stats::Stamina];
  StaminaMaxTime = LastStaminaUpdate + TimeSpan::FromMilliseconds(perPoint * missing);
}

float Card::PredictStaminaRecovery(TimeSpan duration) const {
  return float(duration.TotalMilliseconds()) / MillisecondsPerStaminaPoint();
}

float Card::CalculateStaminaCost(float distance) {
  return Setting(GlobalSettings::StaminaCostPerUnitOfDistance) * distance +
         Setting(GlobalSettings::StaminaBaseCost);
}

int Card::PredictStaminaOnArrival(Vector2 deployment, TimeSpan travelTime) {
  UpdateStaminaValue();
  const float stamina = Stats[::Stats::Stamina];
  // A zero vector stands for no march: nothing is gained or paid.
  if (deployment == Vector2()) return FloorToInt(stamina);
  // The cap applies before the cost is taken off. With stamina 95, a cap of 100, 10 points gained
  // on the way and a cost of 30, 70 are left, not 75. The result is negative where the stamina
  // doesn't suffice.
  const float rested = std::min(stamina + PredictStaminaRecovery(travelTime), StaminaCap());
  return FloorToInt(rested - CalculateStaminaCost(deployment.Length()));
}

bool Card::AvailableForUseInSquads() const {
  const std::optional<Prerequisite> building = GetResearchBuildingPrerequisite();
  // A card that needs no building is available at once.
  return !building || PrerequisiteProgress::CurrentCount(*building) > 0;
}

void Card::PredictProduction(const Server::ProduceMonsters& request,
                             const DictionaryWithDefault<Resources, std::int32_t>& resourceCosts) {
  if (PlayerState::me) PlayerState::me->ProcessTransaction(resourceCosts);
  // The costs carry the duration in seconds as if it were a resource. told_ stays as it is, so
  // that TakeBackProduction can return to it.
  Foretell(request.count,
           ServerTime::CurrentTime() + TimeSpan::FromSeconds(resourceCosts[Resources::Duration]));
  expected_ = ShownProduction();
  NetworkUpdateReceived();
}

void Card::TakeBackProduction() {
  expected_ = told_;
  Show(told_);
}

// Shows the end of production at once but leaves expected_ alone, since a refusal has to bring
// back what was shown before.
void Card::CancelProduction() {
  Foretell(0, ServerTime::CurrentTime());
  NetworkUpdateRequested();
  // The card may be gone when the answer comes, so it is held by a handle and looked up again by
  // its id.
  const auto answered = [card = Handle(this), id = InventoryId](int, int status) {
    if (card) {
      if (IsRefused(status)) card->Show(card->expected_);
      if (IsLost(status)) card->TakeBackProduction();
      card->NetworkUpdateReceived();
    }
    const Ref<Card> now = CardInventoryState::Instance->GetCard(id);
    // The result is read from the card that the inventory has now: none, or one without troops in
    // production, counts as cancelled. This must follow the restoring above, for it may be the
    // same card, which would still show 0.
    RefusalMessage::ShowIfRefused(WithResult(status, !now || now->TroopsInProduction() == 0));
  };
  GameServer4X::Send(Server::CancelMonsterProduction{.id = InventoryId}, {kNoOwner, answered});
}

void Card::SetFavourite(bool favourite) {
  // One change at a time: a refusal restores the opposite of favourite, which is right only if no
  // other change came between.
  if (NetworkBusy || favourite == IsFavourite) return;
  IsFavourite = favourite;
  NetworkUpdateRequested();
  GameServer4X::Send(
      Server::FavouriteCard{.inventoryId = InventoryId, .addToFavourites = favourite},
      {kNoOwner, [card = Handle(this), id = InventoryId, favourite](int, int status) {
         if (card && IsRefused(status)) card->IsFavourite = !favourite;
         if (card) card->NetworkUpdateReceived();
         const Ref<Card> now = CardInventoryState::Instance->GetCard(id);
         RefusalMessage::ShowIfRefused(WithResult(status, !now || now->IsFavourite == favourite));
       }});
}

Card::Production Card::ShownProduction() const {
  return {Stats[::Stats::TroopsInProduction], Stats[::Stats::FinalTroopCount], ProductionEndTime};
}

// Changes only what the player sees; told_ and expected_ are left to the callers.
void Card::Show(const Production& production) {
  Stats.Set(::Stats::TroopsInProduction, production.troops);
  Stats.Set(::Stats::FinalTroopCount, production.finalCount);
  ProductionEndTime = production.end;
}

// The final count includes the troops that are there already: 50 ordered with 200 present give
// 250, and 0 gives 200.
void Card::Foretell(int troops, DateTime end) {
  Show({float(troops), float(troops + TroopCount()), end});
}
