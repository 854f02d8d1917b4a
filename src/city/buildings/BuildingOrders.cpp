/*
 * Turns a build, upgrade or removal into a server request, with the costs taken from the local
 * stock beforehand. The three public methods differ in the definition they pay for and the request
 * they send; Confirm holds what they share. It closes the pages, passes the gold check, looks up
 * the newest state of the building, pays and only then calls the order. The handler made by Pay
 * travels with the request and undoes the payment on refusal.
 */
#include "city/buildings/BuildingOrders.h"

#include "city/ground/CityMapView.h"
#include "definitions/EntityDefinitions.h"
#include "enums/EntityPlacementTypes.h"
#include "enums/LabelTypes.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "model/entities/EntityState.h"
#include "model/player/Payment.h"
#include "model/player/PlayerState.h"
#include "model/store/SpendGate.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "views/entities/EntityView.h"

namespace {

using Step = Ref<EntityUpgradeDefinition>;
using Answered = EntityState::EntityCallbackHandler;

// An instant order costs gold alone, in place of the step's resources: a step of 100 wood with a
// skip cost of 7 gives 7 gold. Without a step the result is empty.
DictionaryWithDefault<Resources, std::int32_t> CostsOf(const Step& step, bool instant) {
  if (step && !instant) return step->GetResourceCosts();
  DictionaryWithDefault<Resources, std::int32_t> gold;
  if (step) gold.Set(Resources::Gold, EntityState::MainSkipCost(step));
  return gold;
}

/// Goes on with what gives the costs back if the server refuses.
Answered Pay(const Step& step, bool instant) {
  const auto costs = CostsOf(step, instant);
  const Payment payment(costs);
  PlayerState::me->ProcessTransaction(costs);
  // The payment is captured by value, since the answer comes after this function has returned.
  return {kNoOwner, [=](const Ref<Entity>&, int status) {
            if (IsRefused(status)) payment.TakeBack();
          }};
}

/// Until the server has answered. CityMapView shows by itself what is only planned.
void ShowInSlot(const Ref<Entity>& building, CityTile::State asked) {
  const Handle<CityTile> slot = CityMapView::TileAt(building->Location);
  // The slot may not be found, for instance without a city view; the order itself doesn't depend
  // on it.
  if (slot) slot->SetBuilding(building, asked);
}

/// The dialogs that led here have done their work. `order` gets the building as it is when the
/// player has agreed, unless it has another level by then.
void Confirm(const Ref<Entity>& building, const Step& step, bool instant, const std::string& name,
             const Callback<void(const Ref<Entity>&, const Answered&)>& order) {
  DialogSystem::CloseAllPages();
  const auto agreed = [=] {
    const Ref<Entity> now = EntityState::Instance->Newest(building);
    // The step was chosen for the level seen at the press. If that was 4 and the building is at 5
    // by now, nothing is paid or sent. Pay runs as an argument, so the stock is charged before the
    // order begins.
    if (now->Level == building->Level) order(now, Pay(step, instant));
  };
  // Resource costs don't go through this gold check, so an order that isn't instant asks for 0
  // here.
  const int price = instant ? EntityState::MainSkipCost(step) : 0;
  SpendGate::CanAffordOrPromptForGold({ResourceAmount::Gold(price)}, name, {kNoOwner, agreed});
}

}  // namespace

void BuildingOrders::Build(const Ref<Entity>& planned, bool instant) {
  const std::string name =
      Format(StringTable::GetString(Strings::BUILDING_PURCHASE_CONFIRM),
             definitions::GetString(planned->Definition()->Labels, LabelTypes::Name));
  Confirm(planned, planned->NextLevelDefinition(), instant, name,
          {kNoOwner, [=](const Ref<Entity>&, const Answered& answered) {
             // One of its own: the planned one may still be looked at.
             const Ref<Entity> building = New<Entity>(planned->Type, planned->Location, 0);
             // A new building is requested as an upgrade from level 0.
             EntityState::Instance->RequestEntityUpgrade(building, instant, answered);
           }});
}

void BuildingOrders::Upgrade(const Ref<Entity>& building, bool instant) {
  Confirm(building, building->NextLevelDefinition(), instant, EntityView::GetUpgradeName(*building),
          {kNoOwner, [=](const Ref<Entity>& now, const Answered& answered) {
             EntityState::Instance->RequestEntityUpgrade(now, instant, answered);
             ShowInSlot(now, CityTile::State::Upgrading);
           }});
}

void BuildingOrders::Remove(const Ref<Entity>& building, bool instant) {
  const bool isObstacle = building->Definition()->placement == EntityPlacementTypes::Obstruction;
  Confirm(building, building->DemolishDefinition(), instant,
          StringTable::GetString(isObstacle ? Strings::BUTTON_CLEAR : Strings::BUILDING_DEMOLISH),
          {kNoOwner, [=](const Ref<Entity>& now, const Answered& answered) {
             EntityState::Instance->RequestEntityRemoval(now, instant, answered);
             ShowInSlot(now, CityTile::State::Removing);
           }});
}
