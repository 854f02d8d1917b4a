#pragma once

#include "engine/objects/Bindable.h"
#include "model/map/BookmarkState.h"
#include "ui/pages/GuiPageContent.h"

/// Lets the player name what he bookmarks, and keep it or share it in the chat.
class SetBookmarkNameDialog : public GuiPageContent {
 public:
  Bindable<std::string> Name;
  Bindable<bool> HasName;
  Bindable<bool> CanBookmark;  ///< he doesn't have it yet
  Bindable<bool> CanShareToChat;

  void SetName(const std::string& name);
  void ConfirmName();
  void ShareDirectToChat();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}
  /// The chat comes and goes.
  void OnUpdate() override;

 private:
  Ref<BookmarkDataType> target_;
};
