/*
 * Holds the name while the player edits it and hands it to BookmarkState on confirmation. SetName
 * sets the text and CanRename together, so the check in ConfirmRename fits the text that it sends.
 */
#include "engine/language/Trim.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "model/map/BookmarkState.h"
#include "model/map/RenameBookmarkDialogParameters.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// Gives one of the player's bookmarks another name.
class RenameBookmarkDialog : public GuiPageContent {
 public:
  Bindable<std::string> NewBookmarkName;
  Bindable<bool> CanRename;  ///< there is more than blanks

  void SetName(const std::string& name) {
    NewBookmarkName = name;
    CanRename = !Trim(name).empty();
  }
  void ConfirmRename() {
    if (!CanRename) return;
    // Blanks at both ends are cut only here, so that they don't vanish while the player is still
    // typing between two words.
    BookmarkState::Instance->SetBookmarkName(bookmarkId_, std::string(Trim(*NewBookmarkName)));
    DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_rename_bookmark);
  }

 protected:
  void OnShow(const GuiPageParameters& parameters) override {
    const auto* opened = parameters.As<RenameBookmarkDialogParameters>();
    bookmarkId_ = opened ? opened->bookmarkId : "";
    SetName(opened ? opened->bookmarkName : "");
  }
  // Does nothing, so what was typed stays when the player comes back to the dialog.
  void OnReturn(const GuiPageParameters&) override {}

 private:
  std::string bookmarkId_;
};
MEMBERS(RenameBookmarkDialog, NewBookmarkName, CanRename, SetName, ConfirmRename)

}  // namespace
