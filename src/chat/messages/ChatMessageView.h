#pragma once

#include <optional>

#include "chat/Ear.h"
#include "model/chat/ChatMessage.h"
#include "model/map/BookmarkData.h"
#include "ui/lists/DynamicListView.h"

/// Something that was said in the chat, in the reader's language or as it was written. Who said it
/// is shown by a DeferredPlayerView that gets his id.
class ChatMessageView : public ItemView<Ref<ChatMessage>> {
 public:
  Bindable<std::string> ChatText, ChatMessagePlayerName, ChatMessageTimeStamp;
  Bindable<DateTime> ChatMessageTime;
  Bindable<std::string> InlineChatText;  ///< all of it in one line
  Bindable<std::string> PlayerId;        ///< in the game; empty where nobody said it
  Bindable<bool> HasText;
  Bindable<bool> HasTranslation, ShowingOriginalTranslation;
  Bindable<bool> ContainsBookmark;
  Bindable<BookmarkData> Bookmark;
  Bindable<bool> CanSave, IsSavedMessage;

  void Refresh() override;

  // What buttons do.
  void ToggleTranslated();
  void ShowOptions();

 protected:
  void OnEnable() override;
  void OnItemChanged() override;

 private:
  void ShowText(bool original);
  void ShowSaved();
  std::string InOneLine() const;

  std::optional<Ear> ear_;  // hears of the message for as long as it is shown
};

/// What was said, in its order, each by the template for who said it.
class ChatMessageDynamicListView : public DynamicListView<ChatMessageView> {
 public:
  /// For the player's own, and for those of the server. ViewPrefab is for all others.
  Handle<ItemViewBase> ownPrefab, systemPrefab;

 protected:
  void OnEnable() override;
  Handle<ItemViewBase> GetPrefabForItem(const Ref<ChatMessage>& message) override;
};
