#pragma once

#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

struct UnitRenameDialogParameters {
  std::string CurrentName;
  Callback<void(const std::string&)> SetNameCallback;
  bool operator==(const UnitRenameDialogParameters&) const = default;
};

/// Lets the player name a squad. Whoever opened it hears of a name that is new.
class UnitRenameDialog : public GuiPageContent {
 public:
  Bindable<std::string> CurrentName;

  void SetCurrentName(const std::string& name) { CurrentName = name; }
  void ConfirmSetName();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}

 private:
  UnitRenameDialogParameters opened_;
};
