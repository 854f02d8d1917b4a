/*
 * Fills the row of a chat message from its record and picks the template for each row. Refresh
 * sets who spoke, when, and any bookmark, then lets ShowText choose between original and
 * translation and ShowSaved set the flags for saving. It runs again when the message changes, and
 * for all rows when the language does. ToggleTranslated calls ShowText alone, so it switches the
 * text and leaves the rest as it is.
 */
#include "chat/messages/ChatMessageView.h"

#include "chat/messages/ChatRoomMessageOptionsDialog.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Strings.h"
#include "model/chat/ChatState.h"
#include "model/player/PlayerState.h"
#include "texts/Language.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(ChatMessageView, ChatText, ChatMessagePlayerName, ChatMessageTimeStamp, ChatMessageTime,
        InlineChatText, PlayerId, HasText, HasTranslation, ShowingOriginalTranslation,
        ContainsBookmark, Bookmark, CanSave, IsSavedMessage, ToggleTranslated, ShowOptions)
MEMBERS(ChatMessageDynamicListView, ownPrefab, systemPrefab)

namespace {

/// Where all stands in one line, nobody writes another one in somebody else's name.
std::string WithoutBreaks(std::string text) {
  std::ranges::replace(text, '\n', ' ');
  return text;
}

}  // namespace

void ChatMessageView::OnEnable() {
  ItemView::OnEnable();
  Listen(ChatState::_onSavedMessageIdsUpdated, &ChatMessageView::ShowSaved);
}

void ChatMessageView::OnItemChanged() {
  // The old ear goes first, so that a row which now shows another message, or none, no longer
  // follows the earlier one.
  ear_.reset();
  if (!Item()) return;
  ear_.emplace();
  Item()->_onChanged += {&*ear_, [this] { Refresh(); }};
}

void ChatMessageView::Refresh() {
  ItemView::Refresh();
  if (!Item()) return;
  const Chat::Message& message = Item()->Message();
  ContainsBookmark = message.bookmark.has_value();
  Bookmark =
      message.bookmark ? BookmarkData::Of(*message.bookmark, message.playerId) : BookmarkData();
  ChatMessageTime = Item()->Time();
  ChatMessageTimeStamp = Format(StringTable::GetString(Strings::DATE_FULL_TIME), Item()->Time());
  // A record without a player id was said by nobody, and so gets neither a name nor an id to look
  // up.
  const bool isSaid = !message.playerId.empty();
  PlayerId = isSaid ? message.tharnumPlayerId : "";
  ChatMessagePlayerName =
      isSaid ? ChatState::Instance->GetPlayerName(message.playerId, message.playerName) : "";
  const bool isForeign = message.originalLanguage != ChatMessage::LanguageCode();
  const std::string translation = Item()->GetTranslatedMessage();
  const bool translates = Language::IsChatTranslatedByDefault();
  HasTranslation = !message.isSystemMessage && !translation.empty() && isForeign;
  // Each refresh goes back to the default from the settings, so it undoes what the reader chose
  // with ToggleTranslated. Without a translation the original is shown, whatever the default is.
  ShowText(!HasTranslation || !translates);
  ShowSaved();
}

void ChatMessageView::ShowText(bool original) {
  ShowingOriginalTranslation = original;
  if (Item()->Message().isSystemMessage) {
    ChatText = Item()->GetSystemMessage();
  } else {
    ChatText = original ? Item()->GetOriginalMessage() : Item()->GetTranslatedMessage();
  }
  HasText = !ChatText->empty();
  // InOneLine reads ChatText and ChatMessagePlayerName, so both must be set by now. Refresh sets
  // the name before it calls ShowText.
  InlineChatText = WithoutBreaks(InOneLine());
}

std::string ChatMessageView::InOneLine() const {
  const Chat::Message& message = Item()->Message();
  // What nobody said stands alone, without time or name.
  if (message.playerId.empty()) return ChatText;
  const DateTime time = Item()->Time().ToLocalTime();
  const Strings pattern =
      message.bookmark ? Strings::CHAT_SMALL_BOOKMARK_FORMAT : Strings::CHAT_MESSAGE_FORMAT;
  // A bookmark is shown by its name in place of the message's text.
  const std::string content = message.bookmark ? message.bookmark->name.value_or("") : *ChatText;
  return Format(StringTable::GetString(pattern), time, *ChatMessagePlayerName, content);
}

void ChatMessageView::ShowSaved() {
  if (!Item()) return;
  const std::vector<std::string>& saved = ChatState::Instance->SavedMessageIds;
  const bool isSaved = std::ranges::count(saved, Item()->Id()) > 0;
  // A message with a bookmark gets neither flag, even if its id is among the saved ones.
  CanSave = !ContainsBookmark && !isSaved;
  IsSavedMessage = !ContainsBookmark && isSaved;
}

void ChatMessageView::ToggleTranslated() {
  if (HasTranslation) ShowText(!ShowingOriginalTranslation);
}

void ChatMessageView::ShowOptions() {
  if (!Item()) return;
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_chat_message_details,
                          ChatRoomMessageOptionsDialogParameters{Item()}});
}

void ChatMessageDynamicListView::OnEnable() {
  DynamicListView::OnEnable();
  // The rows hold finished texts made from the string table and the translation setting, so they
  // have to be built again.
  Listen(Language::OnLanguageChanged, [this] { RefreshAllViews(); });
}

Handle<ItemViewBase> ChatMessageDynamicListView::GetPrefabForItem(const Ref<ChatMessage>& message) {
  const Chat::Message& record = message->Message();
  // Both special templates are optional. A system message without systemPrefab goes on to the test
  // below, and an own message without ownPrefab gets ViewPrefab.
  if (record.isSystemMessage && systemPrefab) return systemPrefab;
  const bool isOwn = PlayerState::IsMe(record.tharnumPlayerId);
  return isOwn && ownPrefab ? ownPrefab : ViewPrefab;
}
