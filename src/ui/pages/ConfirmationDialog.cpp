/*
 * Turns a record of texts and callbacks into a question dialog and runs the callback of the button
 * pressed. The record travels as the page's parameters; OnShow copies what it needs into bound
 * members, and Answer closes the page before it acts.
 */
#include "ui/pages/ConfirmationDialog.h"

#include "engine/content/Assets.h"
#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"

MEMBERS(ConfirmationDialog, Head, Info, OkText, CancelText, OkSlab, OkSlabPressed, OnOK, OnCancel)

void ConfirmationDialog::ShowConfirm(ConfirmationDialogParameters question) {
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_confirmation, std::move(question)});
}

void ConfirmationDialog::ShowConfirmIfNeeded(bool doConfirm,
                                             ConfirmationDialogParameters question) {
  doConfirm ? ShowConfirm(std::move(question)) : question.okAction();
}

void ConfirmationDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* question = parameters.As<ConfirmationDialogParameters>();
  // Parameters of another type, or none, give the defaults.
  const ConfirmationDialogParameters shown = question ? *question : ConfirmationDialogParameters();
  Head = shown.headingText.ToString();
  Info = shown.infoText.ToString();
  OkText = shown.okText.ToString();
  CancelText = shown.cancelText.ToString();
  const std::string slab = shown.isForGood ? "kit/slab-danger" : "kit/slab-primary";
  OkSlab = Assets::Find<Sprite>(slab);
  OkSlabPressed = Assets::Find<Sprite>(slab + "-pressed");
  okAction_ = shown.okAction;
  cancelAction_ = shown.cancelAction;
}

void ConfirmationDialog::Answer(const Action& chosen) {
  // A copy, because `chosen` refers to okAction_ or cancelAction_, and the next line empties both.
  const Action action = chosen;
  okAction_ = cancelAction_ = {};  // nobody answers twice
  // Closing comes first, so a dialog that the action opens isn't the one that gets closed.
  DialogSystem::CloseCurrentPage(ParentPage().Identifier());
  action();
}
