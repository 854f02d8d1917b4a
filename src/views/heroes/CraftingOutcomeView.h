#pragma once

#include "core/DictionaryWithNew.h"
#include "definitions/ResourceAmount.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/values/Ref.h"

class Equipment;
struct CraftingChoice;

/// What a craft would come to with all that was put into the forge so far, for binders: how likely
/// its three levels are, and what it costs to have it at once.
class CraftingOutcomeView : public Component {
 public:
  enum class Quality { Worst, Middle, Best };
  using Chances = DictionaryWithNew<Quality, Bindable<float>>;

  Chances ChanceOfValidOutputLevels;           // as fractions
  Chances ConfirmedChanceOfValidOutputLevels;  // when nothing was being picked
  Chances OutcomeChanceDeltas;                 // between the two, where it is worth telling
  DictionaryWithNew<Quality, Bindable<Ref<Equipment>>> ValidOutputs;  // the pieces themselves
  Bindable<ResourceAmount> SelectedSkipCost;

  /// While the player picks something, the choice has it already.
  void Show(const CraftingChoice& choice, bool picking);

 private:
  void ShowOutputs(const CraftingChoice& choice);
};
