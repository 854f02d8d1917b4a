#pragma once

#include <optional>

#include "model/squads/UnitTransfer.h"
#include "ui/pages/GuiPageContent.h"
#include "views/squads/SquadListView.h"

/// Lets squads of two bases change places: the player drags one onto the other, or touches both.
class UnitTransferPage : public GuiPageContent {
 public:
  Handle<SquadListView> fromSquads, toSquads;

  Bindable<std::string> FromName, ToName;
  Bindable<std::string> FromTroops, ToTroops;  // how many there are, of how many there may be
  Bindable<int> ToBaseIndex, OtherBasesCount;  // counted from 1
  Bindable<bool> HasOtherBase, HasChoice;
  Bindable<Ref<Squad>> Chosen;  // that was touched first

  void NextBase() { Step(1); }
  void PreviousBase() { Step(-1); }

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override { Refresh(); }
  void OnHide(const GuiPageParameters&) override { Chosen = nullptr; }

 private:
  void Refresh();
  void Show();
  void Step(int by);
  void Touch(const Ref<Squad>& squad);

  std::optional<UnitTransfer> transfer_;
};
