/*
 * Declares a dialog of explaining pages and the parameters that choose them. Showing and resetting
 * share OnShow, which fills both bindables.
 */
#pragma once

#include "definitions/TutorialDefinitions.h"
#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

// With its underlying type fixed, the enum can be held by value below without its enumerators.
enum class FTUEDialogData : std::int32_t;

/// For s_dialog_ftue.
struct FTUEDataDialogParameters {
  FTUEDialogData Dialog{};
  std::string Title;
  bool operator==(const FTUEDataDialogParameters&) const = default;
};

/// Explains something in a few pictures and sentences.
class FTUEDataDialog : public GuiPageContent {
 public:
  Bindable<std::vector<Ref<DialogDataDefinition>>> DialogData;
  Bindable<std::string> Title;

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }
};
