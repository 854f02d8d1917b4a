#pragma once

#include "core/DictionaryWithNew.h"
#include "definitions/ResourceAmount.h"
#include "model/cards/Monster.h"
#include "net/NetworkItemView.h"
#include "ui/lists/ItemView.h"

class InputField;
class Slider;

/// Lets the player order troops for a monster: as many as he can pay for and has room for.
class CardProductionView : public NetworkItemView<ItemView<Ref<Card>>> {
 public:
  Handle<Slider> slider;  ///< from 0 to 1
  Handle<InputField> numericalInput;

  Bindable<int> MonstersToTrain;  // the order
  Bindable<int> MinTrainableMonsters, MaxTrainableMonsters;
  Bindable<int> ProductionQueueSize, BaseLimit, CardLimit, CurrentInBase, CurrentInCard;
  Bindable<int> MaxProductionByResources, MaxProductionByConversion, ConvertedMana;
  Bindable<bool> HitMaxResources;  // it costs more than there is
  Bindable<bool> CanProduce;
  Bindable<bool> IsInSquadWithCommander;
  Bindable<std::vector<ResourceAmount>> ResourceCosts;
  Bindable<TimeSpan> ProductionTime;

  void Refresh() override;
  /// As many as the player can pay for.
  void Reset();
  void ProduceMonsters();
  void CancelProduction();

 protected:
  void OnEnable() override;

 private:
  void Order(int count);
  void ShowCount();
  void OnSliderMoved(float normalised);
  void InputChanged(const std::string& text);
};
