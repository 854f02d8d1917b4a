/*
 * Declares the page on which the player picks a member for a role: OnShow fills the list for the
 * role in its parameters, and ConfirmSelection passes on the choice.
 */
#pragma once

#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

class AllianceMembersListView;
enum class AllianceMemberLevels : std::int32_t;

/// The player chooses who shall have a role.
class AllianceRankPlayerSelectionDialog : public GuiPageContent {
 public:
  Handle<AllianceMembersListView> members;
  Bindable<std::string> Role;

  void ConfirmSelection();

 protected:
  /// With AllianceRankPlayerSelectionDialogParameters.
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}

 private:
  AllianceMemberLevels selectedLevel_{};
};
