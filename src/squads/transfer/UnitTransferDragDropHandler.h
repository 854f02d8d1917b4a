#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "model/squads/Squad.h"

/// Lets a squad of the transfer page be dragged onto another, and shows what would come of it.
class UnitTransferDragDropHandler : public Component {
 public:
  Bindable<bool> OverValidSwap, OverInvalidSwap;  // another one is over this
  Bindable<bool> IsChosen;                        // the player has touched it

 protected:
  void OnEnable() override;

 private:
  Ref<Squad> SquadOn(const SceneObject& object) const;
  void OnCloned(SceneObject& copy);
  void OnCovered(SceneObject& dragged, Vector2);
  void OnLeft();
  void OnDropped(SceneObject& dragged, Vector2);
  void OnChosen(const Ref<Squad>& chosen);
};
