#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/MemberReference.h"
#include "engine/values/Global.h"
#include "model/cards/CardDetailDialogParameters.h"
#include "ui/pages/GuiPageContent.h"

class CardView;
namespace Server {
struct SnapshotCardResult;
}

/// Shows one card at full size, and lets the player step to its neighbours.
/// CardDetailDialogParameters opens it. All else on the page is bound to the item of its card view.
class CardDetailDialog : public GuiPageContent {
 public:
  /// It is closed: the card that was shown last, and whether it was opened from a squad.
  static Global<Event<const Ref<Card>&, bool>> _onCloseCardDetailDialog;

  Handle<CardView> m_cardView;

  Bindable<int> CardIndex, NumCards;  // of those between which the player can step
  Bindable<bool> HasNeighbours;
  Bindable<bool> IsEditable;
  // Of monsters.
  Bindable<std::string> RaceAndCost;
  Bindable<bool> IsTired;
  Bindable<std::string> Rest;       ///< how long it still needs
  Bindable<std::string> Obstacles;  ///< why it can't be sacrificed or fused
  // Of commanders.
  Bindable<int> CommanderPointsCurrent, CommanderPointsMax;
  Bindable<bool> IsLocked;            // something is missing to hire him
  Bindable<bool> CanHire;             // he is free, and there are points for him
  Bindable<bool> CanRelease;          // he serves, but in no squad
  Bindable<bool> IsReleasing;         // he is on his way out
  MemberReference QuickReleasePrice;  ///< of having that behind him at once

  void NextCard() { Step(1); }
  void PrevCard() { Step(-1); }
  void ImproveSkills();
  /// These two ask the player first.
  void Release();
  void QuickRelease();
  /// Makes a copy of the card that can be shown to others.
  void BookmarkCard();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters& parameters) override { OnShow(parameters); }
  void OnHide(const GuiPageParameters& parameters) override;
  void OnUpdate() override;

 private:
  void FindNeighbours();
  void Step(int by);
  void Show(int index);
  void RefreshMonster();
  void ShowRest();
  void RefreshCommander();
  void SnapshotCardCompleted(const Server::SnapshotCardResult& result);

  GuiPageParameters parameters_;
  std::vector<Ref<Card>> cards_;
  Ref<Card> toShare_;
};
