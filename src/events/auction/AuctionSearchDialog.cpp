/*
 * Takes a search text from the player, starting from the one in use, and passes it to the callback
 * in the page's parameters once the dialog is closed.
 */
#include "events/auction/AuctionSearchDialog.h"

#include "engine/objects/Members.h"
#include "engine/widgets/InputField.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"

MEMBERS(AuctionSearchDialog, inputField, OnConfirm, ClearInput)

void AuctionSearchDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* search = parameters.As<AuctionSearchDialogParameters>();
  inputField->text = search ? search->Text : "";
}

void AuctionSearchDialog::OnConfirm() {
  const auto* shown = ParentPage().Parameters().As<AuctionSearchDialogParameters>();
  const auto answer = shown ? shown->OnConfirmPressed : Callback<void(const std::string&)>();
  DialogSystem::CloseCurrentPage(ParentPage().Identifier());
  answer(inputField->text);
}

void AuctionSearchDialog::ClearInput() {
  inputField->text = "";
  // Clearing confirms at once: the dialog closes and the callback gets an empty text.
  OnConfirm();
}
