#pragma once

#include "engine/assets/Sprite.h"
#include "model/bases/SquadMovement.h"
#include "net/NetworkItemView.h"
#include "ui/lists/DynamicListView.h"

/// An attack on the player: who comes, where from and when, as far as he may know.
class IncomingAttackView : public NetworkItemView<ItemView<Ref<IncomingAttack>>> {
 public:
  Bindable<std::string> AttackerID;
  Bindable<Vector2> StartLocation, EndLocation;
  Bindable<DateTime> StartTime, EndTime;
  Bindable<bool> Revealed;
  Bindable<bool> WillBeRevealed;  ///< later, at that time
  Bindable<DateTime> RevealedTime;
  BindableAsset<Sprite> DefendingTileIcon, AttackingTileIcon;

  void Refresh() override;

  // What buttons do.
  void ShowUnitDetails();
  void GoToDefendingTile();
  void GoToAttackingTile();
};

class IncomingAttackListView : public DynamicListView<IncomingAttackView> {};
