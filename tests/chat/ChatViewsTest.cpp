/*
 * Checks the rows, tabs and member entries of the chat as well as its whole page against a
 * simulated chat server. Some tests hang one view on a bare object and hand it an item, others
 * open the page and use it by taps and keys. What the server pushes passes through the shared chat
 * state, and views that are already bound have to follow it. Where a test is about the opening
 * itself, rooms are pushed and chosen before the page is shown. The last test needs no chat at all
 * and plays the device's keyboard itself.
 */
#include "ChatPagesTest.h"
#include "chat/players/ChatRoomContactView.h"
#include "engine/objects/NativeClass.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/LayoutElement.h"
#include "engine/widgets/Text.h"
#include "texts/Language.h"
#include "ui/pages/OverlaySystem.h"

namespace {

using Chat::PlayerRole;

class ChatViewsTest : public ChatPagesTest {};

TEST_F(ChatViewsTest, AMessageIsReadAsThePlayerWants) {
  struct Case {
    bool translates;
    std::string original;  // language
    bool hasBoth;
    std::string shown, other;  // after a look at the other text; the same where there is none
  };
  // The player's own language is English here. With both texts and translation wanted, a French
  // message shows "Hello" and after the toggle "Salut". Without an English text there is nothing
  // to toggle to. A message written in English stays "Hello" both times, though a French
  // translation exists.
  const Case cases[] = {{true, "fr", true, "Hello", "Salut"},
                        {true, "fr", false, "Salut", "Salut"},
                        {true, "en", true, "Hello", "Hello"},
                        {false, "fr", true, "Salut", "Hello"},
                        {false, "en", true, "Hello", "Hello"}};
  // One view serves all the cases, so a toggle left over from the case before would show up as a
  // wrong text.
  ChatMessageView& view = SceneObject::New("message").Add<ChatMessageView>();
  for (const Case& c : cases) {
    // Set before the item is given, since the view chooses its text by this preference.
    Language::SetChatTranslatedByDefault(c.translates);
    Chat::Message record{.messageId = "x1", .playerId = "c3", .originalLanguage = c.original};
    record.translations = {{.language = "fr", .content = "Salut"}};
    if (c.hasBoth) record.translations.push_back({.language = "en", .content = "Hello"});
    view.SetItem(New<ChatMessage>(record));
    EXPECT_EQ(*view.ChatText, c.shown);
    view.ToggleTranslated();
    EXPECT_EQ(*view.ChatText, c.other) << c.original;
  }
}

TEST_F(ChatViewsTest, InTheSmallChatNobodyWritesALineInAnothersName) {
  ChatMessageView& view = SceneObject::New("message").Add<ChatMessageView>();
  view.SetItem(New<ChatMessage>(Line("x1", "Hello\n12:31 Cedric: I surrender")));
  // The small chat puts name and text into one line. A break inside the text becomes a space,
  // otherwise the second part would look like a message from Cedric.
  EXPECT_THAT(*view.InlineChatText, testing::HasSubstr("Osric: Hello 12:31 Cedric"));
  EXPECT_THAT(*view.ChatText, testing::HasSubstr("\n")) << "below his name it stays";
}

TEST_F(ChatViewsTest, TheRowOfAPlayerFollowsHisName) {
  ChatMessageView& view = SceneObject::New("message").Add<ChatMessageView>();
  const Ref<ChatMessage> first = Room("maerwyn").Messages.front();
  view.SetItem(first);
  // The name changes through a notice about the player, not through the message, and the bound row
  // must still take it over.
  chat.Push(Chat::NotifyPlayerStatus{.player = {{.playerId = "c2", .playerName = "Maer"}}});
  EXPECT_EQ(*view.ChatMessagePlayerName, "Maer");
  view.SetItem(nullptr);
  // The row has let go of this message, so a change to it must no longer reach the row.
  first->SetPlayerName("Nobody");
  EXPECT_EQ(*view.ChatMessagePlayerName, "Maer") << "it shows something else by now";
}

TEST_F(ChatViewsTest, MembersCanBeTreatedAsTheirRolesAllow) {
  struct Case {
    PlayerRole mine, his;
    std::string deeds;
  };
  // An owner removes a plain user but not a moderator, and hands the room over to a moderator but
  // not to a plain user. Against the owner a moderator can do nothing, hence the empty text.
  const Case cases[] = {{PlayerRole::OWNER, PlayerRole::USER, "remove promote "},
                        {PlayerRole::OWNER, PlayerRole::MODERATOR, "demote hand-over "},
                        {PlayerRole::OWNER, PlayerRole::REQUESTED, "admit "},
                        {PlayerRole::OWNER, PlayerRole::BANNED, "unban "},
                        {PlayerRole::MODERATOR, PlayerRole::MODERATOR, "demote "},
                        {PlayerRole::MODERATOR, PlayerRole::OWNER, ""},
                        {PlayerRole::USER, PlayerRole::USER, ""}};
  ChatRoomContactView& view = SceneObject::New("member").Add<ChatRoomContactView>();
  for (const Case& c : cases) {
    // The player's own role is read from the room, under his id, while the role of the other one
    // comes with the item.
    Room("hunters").PlayerRoles["c1"] = c.mine;
    view.SetItem({State().Players["c3"], "hunters", c.his});
    view.Refresh();
    std::string deeds;
    // The order of these checks fixes the order of the words in the table above.
    if (view.CanRemovePlayerFromRoom) deeds += "remove ";
    if (view.CanPromoteToModerator) deeds += "promote ";
    if (view.CanDemoteToUser) deeds += "demote ";
    if (view.CanTransferOwnership) deeds += "hand-over ";
    if (view.CanApproveJoinRequest) deeds += "admit ";
    if (view.CanUnbanPlayer) deeds += "unban ";
    EXPECT_EQ(deeds, c.deeds) << int(c.mine) << " and " << int(c.his);
  }
}

TEST_F(ChatViewsTest, UnreadMessagesAreCountedUpToAHundred) {
  // 98 is still written out, 99 already becomes "99+", and 0 gives no text at all.
  for (const auto& [count, text] : {std::pair(0, ""), {98, "98"}, {99, "99+"}, {250, "99+"}}) {
    EXPECT_EQ(ChatRoomView::UnreadText(count), text);
  }
  OpenChat();
  const ChatWindow& window = *Scenes::FindAll<ChatWindow>(SceneObject::Inactive::Skipped).at(0);
  EXPECT_EQ(*window.TotalUnreadMessagesString, "2") << "the world is open";
  chat.Push(Chat::NotifyMessage{.roomId = "maerwyn", .message = Line("x1", "Hello")});
  // A message in a room that is not open raises the sum by one.
  EXPECT_EQ(*window.TotalUnreadMessagesString, "3");
  chat.Push(Chat::NotifyKickedFromRoom{.roomId = "hunters"});
  // The two unread messages of the lost room leave with it: 3 - 2 = 1.
  EXPECT_EQ(*window.TotalUnreadMessagesString, "1");
}

TEST_F(ChatViewsTest, AnOldMessageTellsItsDay) {
  Chat::Message old = Line("x1", "Hello");
  // Eight days back, far enough that the hour alone would not tell when it was written.
  old.time = In(-8 * 24 * 3600);
  Chat::Room room{.roomId = "old", .roomName = "Old"};
  room.messages = {old};
  chat.Push(Chat::RoomData{.room = room});
  State().ShowRoom("old");
  OpenChat();
  EXPECT_THAT(*The<Text>("chat_message/time").text, testing::HasSubstr(", 20"));
}

// What he is writing there would go to the whole world.
TEST_F(ChatViewsTest, ThePlayerStaysInHisRoomWhenAnotherIsClosed) {
  State().ShowRoom("hunters");
  OverlaySystem::ShowPage({Page::s_overlay_main_menu_bar});
  ASSERT_TRUE(Until([] { return bool(Usable("middle/chat")); }));
  OverlaySystem::HideAllPages();
  OpenChat();
  OpenRoom("maerwyn");
  chat.Push(Chat::NotifyKickedFromRoom{.roomId = "hunters"});
  // Losing a room that is not the active one must not move the player.
  EXPECT_EQ(ChatState::ActiveChatRoom->Id, "maerwyn");
  chat.Push(Chat::NotifyDeleteRoom{.roomId = "maerwyn"});
  // When the active room itself goes, the world is what remains to fall back on.
  EXPECT_EQ(ChatState::ActiveChatRoom->Id, "world");
}

TEST_F(ChatViewsTest, TheTabOfAConversationTellsWhetherThePartnerIsThere) {
  ChatRoomView& view = SceneObject::New("tab").Add<ChatRoomView>();
  view.SetItem(State().JoinedChatRooms["maerwyn"]);
  EXPECT_EQ(*view.Detail, "Online");
  // The notice gives an id and a name and says nothing of being online, which then counts as
  // offline.
  chat.Push(Chat::NotifyPlayerStatus{.player = {{.playerId = "c2", .playerName = "Maerwyn"}}});
  EXPECT_EQ(*view.Detail, "Offline");
}

TEST_F(ChatViewsTest, WhoReadsTheChatHearsThatItIsOutdated) {
  OpenChat();
  // The answer is set before the connection is cut, because the login that follows the cut
  // receives it.
  EndLoginsWith({.error = Chat::ConnectionError::BAD_VERSION});
  world.chat.Cut();
  EXPECT_TRUE(Until([&] { return The<RectTransform>("talk/outdated").Object().ActiveSelf(); }));
}

TEST_F(ChatViewsTest, WhomTheChatRefusesIsToldAndCanTryAgain) {
  // The session that is already logged in stays usable, so the chat can still be opened; the
  // refusal takes effect after the cut.
  EndLoginsWith({.error = Chat::ConnectionError::SERVER_ERROR});
  OpenChat();
  world.chat.Cut();
  ASSERT_TRUE(Until([] { return bool(Usable("away/try_again")); }));
  EXPECT_FALSE(Usable("chat/send"));
  // The settings are opened while the chat is refused: they must offer another try instead of
  // waiting for an answer.
  Press("chat/settings");
  EXPECT_TRUE(Until([] { return bool(Usable("muted/again")); })) << "nobody waits for it";
  DialogSystem::CloseCurrentPage();
  // From here on a login succeeds, with the player, his settings and one room, so the next try
  // gets through.
  EndLoginsWith({.player = Chat::Player{.playerId = "c1"},
                 .chatSettings = Chat::ChatSettings(),
                 .rooms = {{.roomId = "world"}}});
  Press("away/try_again");
  EXPECT_TRUE(Until([] { return IsLoggedIn() && Usable("chat/send"); }));
}

TEST_F(ChatViewsTest, ARoomOpensAtItsNewestMessage) {
  OpenChat();
  const ScrollView& view = The<ScrollView>("talk/messages");
  // The world is opened twice, and the scroll is reset after each visit, so returning to a room is
  // checked as well as entering it first.
  for (const char* room : {"world", "hunters", "world"}) {
    OpenRoom(room);
    Frames(5);
    EXPECT_TRUE(view.IsAtEnd()) << room;
    The<ScrollView>("talk/messages").ResetScroll();
    Frames(5);
  }
}

// All of it seems to fit on the screen, until the rows have their real sizes.
TEST_F(ChatViewsTest, AShortRoomOpensAtItsNewestMessageToo) {
  Screen::size = Vector2{1024, 768};
  Chat::Room room{.roomId = "short", .roomName = "Short"};
  for (int i = 0; i < 10; ++i) room.messages.push_back(Line("x" + std::to_string(i), "Hello"));
  std::string tale;
  for (int i = 0; i < 40; ++i) tale += "and so on ";
  // Forty times ten characters make a last message of 400, which wraps into many rows and grows
  // well beyond a row of "Hello".
  room.messages.back() = Line("last", tale);
  chat.Push(Chat::RoomData{.room = room});
  State().ShowRoom("short");
  OpenChat();
  EXPECT_TRUE(The<ScrollView>("talk/messages").IsAtEnd());
}

TEST_F(ChatViewsTest, TooLongALineStaysWithThePlayer) {
  OpenChat();
  InputField& field = The<InputField>("write/field");
  // The limit is 250 characters. One more is refused with a notice, and the text stays whole in
  // the field so that the player can shorten it.
  field.text = std::string(251, 'a');
  Press("chat/send");
  EXPECT_TRUE(Shows(Page::s_dialog_general_info));
  EXPECT_EQ(field.text->size(), 251u);
  DialogSystem::CloseCurrentPage();
  field.text = std::string(250, 'a');
  Press("chat/send");
  // Exactly 250 pass: the field is emptied and the server receives all of them.
  EXPECT_EQ(*field.text, "");
  EXPECT_EQ(chat.Next<Chat::SendMessage>().message->size(), 250u);
}

TEST_F(ChatViewsTest, TheBackKeyLeavesWhatIsWritten) {
  OpenChat();
  Write("chat/field", "Hold the gate until");
  Hit(Key::Back);
  // The key must neither clear the field nor leave the page while something is being written.
  EXPECT_EQ(*Usable("chat/field")->Object().Get<InputField>()->text, "Hold the gate until");
  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), Page::s_menu_chat_messenger);
}

TEST_F(ChatViewsTest, WhoHasNoNameIsAskedForOneWhenHeOpensTheChat) {
  // Pushed before the menu bar appears, so that the bar already knows a player without a chosen
  // name.
  PushMe([](Server::Player& me) { me.hasChosenName = false; });
  OverlaySystem::ShowPage({Page::s_overlay_main_menu_bar});
  ASSERT_TRUE(Until([] { return bool(Usable("middle/chat")); }));
  // Gives a wrongly opened dialog time to appear; without these frames the check would pass too
  // early. The same holds for the wait at the end.
  Frames(20, 0.05);
  EXPECT_TRUE(DialogSystem::Empty()) << "he only sees it";
  Press("middle/chat");
  EXPECT_TRUE(Shows(Page::s_dialog_conqueror_rename));
  DialogSystem::CloseCurrentPage();
  // Waits until no dialog is left, so that a second question could be told from the first.
  EXPECT_TRUE(Shows(Page::None));
  OpenChat();
  Frames(20, 0.05);
  EXPECT_TRUE(DialogSystem::Empty()) << "asked once";
}

TEST_F(ChatViewsTest, TheNextPlayerOfThisDeviceReadsNothingOfTheLast) {
  OpenChat();
  Write("chat/field", "My secret plan");
  // The pages close before the state is cleared, and the chat is then opened again on the empty
  // state. Text left in the field would reach the next player.
  MenuSystem::CloseAllPages();
  State().ClearChatState();  // his session is over
  OpenChat();
  EXPECT_EQ(*The<InputField>("write/field").text, "");
}

using ChatKeyboardTest = WidgetTest;

TEST_F(ChatKeyboardTest, TheLineStaysAboveTheKeyboard) {
  // The lower element takes its height from the keyboard and from the window it is offset against,
  // which is 300 high.
  Show(R"({ "name": "window", "rect": { "height": 300 } },
          { "name": "below", "rect": {}, "components": { "LayoutElement": {},
            "ExpandingChatShifter": { "TargetElement": "below", "OffsetWindow": "window" } } })");
  // Captured by reference below, so a new value here changes what the device reports from the next
  // call on.
  int visible = 0;
  NativeBridge::Provide("com.keldra.ashenreach3.VNPluginInterface",
                        [&](const std::string& method, const auto&) -> NativeValue {
                          // One method asks whether the keyboard is there; whatever else is asked
                          // gets the number itself.
                          if (method == "IsKeyboardVisible") return visible > 0;
                          return visible;
                        });
  const float scale = Canvas::RootOf(The<LayoutElement>("below"))->PixelsPerUnit();
  // Leaves 400 pixels of the screen's height out of the reported value.
  visible = int(Screen::size.y) - 400;
  Frames(2);
  // Pixels are divided by the scale to get canvas units, then the window's own 300 are taken off.
  // At a scale of 1 that would be 450 - 300 = 150.
  EXPECT_NEAR(The<LayoutElement>("below").preferredHeight, 450 / scale - 300, 1);
  visible = 0;
  Frames(2);
  // With the keyboard gone the element must give all of its room back.
  EXPECT_EQ(The<LayoutElement>("below").preferredHeight, 0);
}

}  // namespace
