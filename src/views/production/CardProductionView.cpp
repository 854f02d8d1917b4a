/*
 * Holds an order of troops for one monster within its limits and shows what it costs and how long
 * it takes. The slider, the text field and Reset all go through Order, which bounds the count and
 * calls Refresh. Refresh works out new limits, fits the count to them and derives the other fields
 * from the fitted count, then writes it back to both controls. It also runs every second, so an
 * order can shrink while the player looks on.
 */
#include "views/production/CardProductionView.h"

#include <algorithm>

#include "core/CoroutineUtils.h"
#include "engine/language/Numbers.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/Slider.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "model/production/TroopProduction.h"
#include "model/squads/Squad.h"
#include "net/PlayerOrder.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(CardProductionView, slider, numericalInput, MonstersToTrain, MinTrainableMonsters,
        MaxTrainableMonsters, ProductionQueueSize, BaseLimit, CardLimit, CurrentInBase,
        CurrentInCard, MaxProductionByResources, MaxProductionByConversion, ConvertedMana,
        HitMaxResources, CanProduce, IsInSquadWithCommander, ResourceCosts, ProductionTime, Reset,
        ProduceMonsters, CancelProduction)

void CardProductionView::OnEnable() {
  NetworkItemView::OnEnable();
  if (slider) Listen(slider->onValueChanged, &CardProductionView::OnSliderMoved);
  if (numericalInput) Listen(numericalInput->onEndEdit, &CardProductionView::InputChanged);
  // Another card starts with its own largest affordable order instead of keeping the count of the
  // last one.
  Listen(ItemBinding, &CardProductionView::Reset);
  Listen(PlayerOrder::Changed, &CardProductionView::Refresh);
  StartTask(Every(1, [this] { Refresh(); }));
}

void CardProductionView::Refresh() {
  NetworkItemView::Refresh();
  const Ref<Monster> monster = RefCast<Monster>(Item());
  if (!monster) return;
  const TroopProduction limits(*monster);
  ProductionQueueSize = limits.ProductionQueueSize;
  BaseLimit = limits.BaseLimit;
  CardLimit = limits.CardLimit;
  CurrentInBase = limits.CurrentInBase;
  CurrentInCard = limits.CurrentInCard;
  MaxProductionByResources = limits.MaxProductionByResources;
  MaxProductionByConversion = limits.MaxProductionByConversion;
  MinTrainableMonsters = limits.MinTrainable;
  MaxTrainableMonsters = limits.MaxTrainable;
  // Fitted first, because the mana, the costs and CanProduce below are all worked out from this
  // count.
  MonstersToTrain = limits.Fit(MonstersToTrain);
  ConvertedMana = limits.ConvertedMana(MonstersToTrain);
  // Whoever can't pay for a single one has none to order, and should read why.
  HitMaxResources = limits.HitMaxResources(std::max(*MonstersToTrain, 1));
  CanProduce = MonstersToTrain > 0 && !HitMaxResources && !TroopProduction::IsOrdered(*monster);
  const Ref<Squad> squad = monster->Squad();
  IsInSquadWithCommander = squad && squad->HasCommander();

  std::vector<ResourceAmount> costs;
  for (const auto& [type, cost] : limits.CostsOf(MonstersToTrain)) {
    // Time is listed among the costs, in seconds, and is shown apart from the resources.
    if (type == Resources::Duration) {
      ProductionTime = TimeSpan::FromSeconds(cost);
    } else {
      costs.push_back({type, cost});
    }
  }
  ResourceCosts = costs;
  ShowCount();
}

void CardProductionView::ShowCount() {
  if (slider && ProductionQueueSize > 0) {
    // The half puts the slider in the middle of a step: 5 of 20 gives 5.5 / 20 = 0.275, and
    // OnSliderMoved gets back 5.5, so a small rounding error can't turn 5 into 4. An empty queue
    // would mean dividing by zero.
    slider->value = (float(MonstersToTrain) + 0.5f) / float(ProductionQueueSize);
  }
  // Refresh runs every second and would otherwise overwrite what the player is typing.
  if (numericalInput && !numericalInput->IsEditing()) {
    numericalInput->text = std::to_string(MonstersToTrain);
  }
}

void CardProductionView::Reset() {
  // Needed first, so that the maximum below belongs to the present card.
  Refresh();
  Order(MaxProductionByResources);
}

void CardProductionView::Order(int count) {
  // With room for 20, an order of 35 becomes 20. The inner max keeps the upper bound from falling
  // below 0, which std::clamp doesn't allow.
  MonstersToTrain = std::clamp(count, 0, std::max(*ProductionQueueSize, 0));
  Refresh();
}

void CardProductionView::OnSliderMoved(float normalised) {
  const int count = ToInt(normalised * float(ProductionQueueSize));
  // ShowCount moves the slider too; an unchanged count ends the round here.
  if (count != MonstersToTrain) Order(count);
}

void CardProductionView::InputChanged(const std::string& text) {
  // Text that isn't a number keeps the former count.
  Order(Parse<int>(text).value_or(MonstersToTrain));
}

void CardProductionView::ProduceMonsters() {
  const Ref<Monster> monster = RefCast<Monster>(Item());
  if (!monster || monster->NetworkBusy || !CanProduce) return;
  TroopProduction::Produce(monster, MonstersToTrain);
  DialogSystem::CloseCurrentPage();
}

void CardProductionView::CancelProduction() {
  // The card is captured now, so the confirmation stops this one even if the view shows another by
  // then.
  ConfirmationDialog::ShowConfirm(
      {.headingText = Strings::MENU_CANCEL_PRODUCTION,
       .infoText = Strings::MENU_CANCEL_PRODUCTION_DESC,
       .okAction = {kNoOwner, [card = Item()] { card->CancelProduction(); }},
       .okText = Strings::BUTTON_STOP,
       .cancelText = Strings::BUTTON_GO_ON});
}
