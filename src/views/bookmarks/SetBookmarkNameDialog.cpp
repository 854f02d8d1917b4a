#include "views/bookmarks/SetBookmarkNameDialog.h"

#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "model/map/ChatFacts.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(SetBookmarkNameDialog, Name, CanBookmark, CanShareToChat, SetName, ConfirmName,
        ShareDirectToChat)

void SetBookmarkNameDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* opened = parameters.As<SetBookmarkNameDialogParameters>();
  target_ = opened ? opened->bookmarkData : nullptr;
  Name = opened ? opened->bookmarkName : "";
  CanBookmark = target_ && !BookmarkState::Instance->HasBookmark(*target_);
}

void SetBookmarkNameDialog::OnUpdate() { CanShareToChat = target_ && ChatFacts::CanShare(""); }

void SetBookmarkNameDialog::ConfirmName() {
  if (!CanBookmark || Name->empty()) return;
  BookmarkState::Instance->AddBookmark(*target_, Name);
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_set_bookmark_name);
}

void SetBookmarkNameDialog::ShareDirectToChat() {
  if (!CanShareToChat || Name->empty()) return;
  if (!BookmarkState::Instance->ShareBookmark(Name, target_->jsonData, target_->type)) return;
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_set_bookmark_name);
}
