/*
 * Names a bookmark and then stores it or shares it in the chat. OnShow takes the target and a
 * suggested name, and both actions depend on the flags that OnShow, SetName and OnUpdate keep up.
 */
#include "views/bookmarks/SetBookmarkNameDialog.h"

#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "model/map/ChatFacts.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(SetBookmarkNameDialog, Name, HasName, CanBookmark, CanShareToChat, SetName, ConfirmName,
        ShareDirectToChat)

void SetBookmarkNameDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* opened = parameters.As<SetBookmarkNameDialogParameters>();
  target_ = opened ? opened->bookmarkData : nullptr;
  SetName(opened ? opened->bookmarkName : "");
  // Looked up once per opening; without a target it is false, which also keeps ConfirmName from
  // dereferencing null.
  CanBookmark = target_ && !BookmarkState::Instance->HasBookmark(*target_);
}

void SetBookmarkNameDialog::SetName(const std::string& name) {
  Name = name;
  HasName = !name.empty();
}

void SetBookmarkNameDialog::OnUpdate() { CanShareToChat = target_ && ChatFacts::CanShare(""); }

void SetBookmarkNameDialog::ConfirmName() {
  if (!CanBookmark || !HasName) return;
  BookmarkState::Instance->AddBookmark(*target_, Name);
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_set_bookmark_name);
}

void SetBookmarkNameDialog::ShareDirectToChat() {
  if (!CanShareToChat || !HasName) return;
  // A share that fails leaves the dialog open with the name kept.
  if (!BookmarkState::Instance->ShareBookmark(Name, target_->jsonData, target_->type)) return;
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_set_bookmark_name);
}
