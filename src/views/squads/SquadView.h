#pragma once

#include "definitions/ResourceAmount.h"
#include "engine/assets/Sprite.h"
#include "engine/objects/SceneEvent.h"
#include "model/cards/Card.h"
#include "model/map/Tile.h"
#include "model/squads/Squad.h"
#include "ui/lists/ManagedItemView.h"

/// Lets squad views draw in turn.
class SquadViewManager : public ViewManager<SquadViewManager> {};

/// Shows a squad: who is in it, what it does or what is wrong with it, and how far it is on its
/// way. Without one it shows an empty place.
class SquadView : public ManagedItemView<Ref<Squad>> {
 public:
  /// The player has chosen it.
  SceneEvent<> _onSelect;

  // Who is in it.
  DictionaryWithNew<SquadGridTypes, Bindable<Ref<Card>>> Cards;
  DictionaryWithNew<SquadGridTypes, Bindable<bool>> SlotFilled;  ///< there is a card to show
  DictionaryWithNew<SquadGridTypes, Bindable<bool>> ValidSlots;  ///< that the commander opens
  Bindable<bool> IsEmpty, HasCommander;
  BindableAsset<Sprite> CommanderImage;
  Bindable<int> TotalCost, MaxCost;
  Bindable<int> CurrentTroops, TroopsInProduction, TotalTroops;
  Bindable<DateTime> ProductionEndTime;  ///< of the last troops
  Bindable<int> SiegeCapability;
  Bindable<int> LowestStamina;  ///< of its monsters; 0 without any
  Bindable<bool> LowStamina;

  // What it is and does.
  Bindable<SquadStates> State;  ///< of one that can't go, why; also a text, Labels.State
  Bindable<bool> IsActive, CanModify, CanDeploy;
  Bindable<bool> CanCancel, CanReturnAtOnce;  ///< the player may have it home
  Bindable<bool> ValidForSelection;           ///< it may be sent out now, to the custom destination
  Bindable<bool> Selected;
  Bindable<bool> Locked;     ///< there is no squad
  Bindable<int> SquadIndex;  ///< counted from 1
  Bindable<bool> IsOwnSquad, IsEnemySquad, RealSquad, IsArenaSquad, IsStationed, IsFocus;

  // Its way: of what it is doing, or to a place where it could go.
  Bindable<Server::Task> Task;
  Bindable<Vector2> Location, Destination;
  Bindable<Vector3> PositionOnGrid;  ///< where it is by now
  Bindable<bool> TimesToDestinationValid;
  Bindable<TimeSpan> TotalTimeToDestination, TimeLeftToDestination;
  Bindable<bool> ReachedDestination, BattleInProgress;
  Bindable<bool> LowPredictedStamina;                ///< some monster would arrive with none
  Bindable<ResourceAmount> CompiledQuickReturnCost;  ///< to have it home at once

  void RefreshImmediate() override;
  /// By the places of the squads.
  int CompareTo(const SquadView* other) const;

  /// Shows how it would be to go there. None: it stays where it is.
  void SetCustomDestination(const Ref<Tile>& tile);

  /// Has a squad home at once, once the player has agreed to the price.
  static void ReturnAtOnce(const Squad& squad);

  // For the cards in it, which show how tired they will be when they arrive.
  bool MovementUsesStamina() const;
  Vector2 RemainingMovement() const;

  // What buttons do.
  void OnSelect() { _onSelect(); }
  void OnCancel();
  void OnQuickReturn();
  void ViewSquadOverview();
  void GotoLocation();
  void GotoStart();
  void GotoDestination();

 protected:
  ViewQueue* Manager() const override { return SquadViewManager::Instance.get(); }
  void OnEnable() override;
  void OnUpdate() override;

 private:
  void OnSquadsUpdated(const Server::UpdateSquadStates& update);
  void OnCardsUpdated(const Server::UpdateInventoryState& update);
  void ShowCards(const Squad& squad);
  void ShowCard(SquadGridTypes slot, const Ref<Card>& card, bool isOpen);
  void ShowState(const Squad& squad);
  std::string StateText(const Squad& squad) const;
  SquadStates FindState(const Squad& squad);
  bool HasValidLayout();
  void ShowWay(Squad& squad);
  bool IsValidForSelection(const Squad& squad) const;
  bool IsTravelling() const;
  void RefreshWay();

  Ref<Tile> customDestination_;
};
