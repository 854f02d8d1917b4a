#pragma once

#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

enum class MonsterTypes : std::int32_t;

/// What an attack on an ascension tower asks for, and what of it is there.
struct AscensionWarningDialogParameters {
  MonsterTypes raceRestriction{};  // every squad needs a monster of this race; 0: of none
  bool meetsRaceRestriction = true;
  int attackMinAllianceLevel = 0;
  bool meetsAllianceLevel = false;
  bool adjacentToLinkableLand = false;
  bool isDormant = false;
  Callback<void()> confirmAction;  // the player attacks all the same

  bool AreMet() const {
    return meetsRaceRestriction && meetsAllianceLevel && adjacentToLinkableLand && !isDormant;
  }
  bool operator==(const AscensionWarningDialogParameters&) const = default;
};

/// Tells what is missing before the player attacks an ascension tower in vain.
class AscensionWarningDialog : public GuiPageContent {
 public:
  Bindable<std::string> RaceRestriction;  // its name; empty for none
  Bindable<bool> HasRaceRestriction, MeetsRaceRestriction;
  Bindable<int> AttackMinAllianceLevel;
  Bindable<bool> MeetsAllianceLevel, AdjacentToLinkableLand, IsDormant;

  void OnConfirm();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;

 private:
  Callback<void()> confirmAction_;
};
