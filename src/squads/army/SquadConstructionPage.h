#pragma once

#include "engine/objects/Bindable.h"
#include "squads/army/SquadPlace.h"
#include "ui/pages/GuiPageContent.h"

class InputDropHandler;
class InventoryPage;
class ScrollRectSnap;
class SquadConfiguratorList;
class SynthesisPanel;
class Toggle;

/// The army page: the squads of one of the player's bases, and beside them his cards, which he
/// drags into the squads and out of them. The arena's squad is shown by itself. While he prepares a
/// synthesis, its panel takes the place of the squads.
class SquadConstructionPage : public GuiPageContent {
 public:
  // What the scene sets.
  Handle<SquadConfiguratorList> squads;
  Handle<SquadConfiguratorList> squadButtons;  ///< a small one for each
  Handle<ScrollRectSnap> squadList;            ///< the scroll view of the squads
  Handle<InventoryPage> monsterInventoryPage, commanderInventoryPage;
  Handle<SynthesisPanel> synthesisPage;
  Handle<Toggle> monsterTab, commanderTab, favouriteTab, selectionTab;

  // What it shows.
  Bindable<bool> ShowsCommanders;
  Bindable<std::string> BaseName;
  Bindable<bool> HasSeveralBases;
  Bindable<bool> IsArenaSquad;
  Bindable<bool> CanFight;               ///< all of them could, and the arena's contest is open
  Bindable<bool> IsArenaEnteringBattle;  ///< the player has sent his squad into the arena
  Bindable<bool> SynthesisIsActive;
  Bindable<bool> ShowsSquads;  ///< there is room for them beside the cards

  // For buttons.
  void GoBack();  ///< from the synthesis to the squads
  void ShowNextBase() { ShowBase(1); }
  void ShowPreviousBase() { ShowBase(-1); }
  void SubmitCampaignContestSquad();
  void ShowArenaSquadSelect();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }
  void OnHide(const GuiPageParameters&) override { entering_.Stop(); }

 private:
  void Refresh();
  void CheckSquads();
  void ListBases();
  int BaseIndex() const;  // -1 where it is not shown
  /// The player was led to that one, of the arena or of no base that is listed.
  Ref<Squad> SquadByItself() const;
  std::vector<Ref<SquadPlace>> Places() const;
  void ShowBase(int by);
  void ShowChosenSquad();
  void OnSquadChosen(int index);
  void LeadToCommanders();
  void Focus(int index);
  void TakeOut(const InputDropHandler& inventory, const SceneObject& dropped, Vector2 start);
  void OnDetailsClosed(const Ref<Card>& card, bool inSquadView);
  void OnSynthesis(bool isActive);
  void ShareRoom();
  Task EnterArena();

  std::vector<Ref<Base>> bases_;
  std::string baseId_;   // the one that is shown
  std::string squadId_;  // the one that the player edits
  bool isByItself_ = false;
  TaskHandle entering_;  // the arena; who leaves the page stays out of it
};
