// What the player does in the chat, by touches.
#include "ChatPagesTest.h"
#include "chat/players/ChatRoomContactView.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Text.h"
#include "engine/widgets/Toggle.h"
#include "model/alliance/AllianceState.h"
#include "model/map/BookmarkState.h"
#include "model/player/MessengerPageParameters.h"
#include "net/Client.h"
#include "support/LateNews.h"
#include "ui/gestures/Gestures.h"
#include "ui/pages/OverlaySystem.h"
#include "world/game/Players.h"

namespace {

using Chat::PlayerRole;

// Adds two helpers that read a player's role from the client's own copy of a room. The tests wait
// on that state after a touch, so a role counts as changed only when the room itself shows it, not
// when the button was pressed.
class ChatJourneysTest : public ChatPagesTest {
 protected:
  // A player whom the room does not list counts as VIEWER. A wait for VIEWER would therefore pass
  // at once for somebody unknown, so wait for the other roles.
  PlayerRole RoleOf(const std::string& room, const std::string& player) {
    const PlayerRole* role = Room(room).PlayerRoles.Find(player);
    return role ? *role : PlayerRole::VIEWER;
  }
  // Looks only into "made1", the room that the test of the player's own room creates. For other
  // rooms call RoleOf with the room's id.
  bool Becomes(const std::string& player, PlayerRole role) {
    return Until([&] { return RoleOf("made1", player) == role; });
  }
};

// The text is typed only into the small field. If the page can send it, the draft has been carried
// over from one window to the other.
TEST_F(ChatJourneysTest, WhatIsBegunOverTheMapIsSentFromThePage) {
  OverlaySystem::ShowPage({Page::s_overlay_main_menu_bar});
  Press("chat");
  Write("small_chat/field", "Hello, moor!");
  Press("small_chat/larger");
  ASSERT_TRUE(Until([] { return bool(Usable("chat/send")); }));
  // The small window has to count as closed by the time the page can send, or both would be taken
  // for open.
  EXPECT_FALSE(ChatWindow::ExpandingChatOpen);
  Press("chat/send");
  EXPECT_TRUE(Until([] { return IsSaid("world", "Hello, moor!"); }));
  EXPECT_EQ(chat.Next<Chat::SendMessage>().roomId, "world");
}

TEST_F(ChatJourneysTest, ADragThatIsMeantForADialogLeavesTheRoomBehindIt) {
  OverlaySystem::ShowPage({Page::s_overlay_main_menu_bar});
  Press("chat");
  ASSERT_TRUE(Until([this] { return Named("small_talk").ActiveInHierarchy(); }));
  // Ten frames of 0.05 seconds give the window half a second to come to rest, because the swipe
  // starts from a place measured on it.
  Frames(10, 0.05);
  // Returns the id of the room that is open right after the swipe, as a string of its own. There
  // is no wait, so the room must change within the gesture itself.
  const auto swipe = [this] {
    Gestures::Swipes(SwipeGesture{.direction = SwipeDirection::Left, .start = On("small_talk")});
    return std::string(ChatState::ActiveChatRoom->Id);
  };
  State().ShowRoom("world");
  // This first swipe, with no dialog open, shows that the gesture does change the room. Without it
  // the last expectation would also pass if swipes did nothing at all.
  const std::string next = swipe();
  EXPECT_NE(next, "world");
  // Both swipes must start from the same room for their results to be compared.
  State().ShowRoom("world");
  DialogSystem::ShowPage({Page::s_dialog_vip_rules});
  ASSERT_TRUE(Shows(Page::s_dialog_vip_rules));
  EXPECT_EQ(swipe(), "world");
}

TEST_F(ChatJourneysTest, WhoOpensTheChatIsConnectedAgain) {
  OpenChat();
  ChatState::Connection()->ForceDisconnect(false);
  // The break must be visible before the player leaves the page, or the test could go on with the
  // old connection still standing.
  ASSERT_TRUE(Until([this] { return Named("talk/away").ActiveInHierarchy(); }));
  MenuSystem::MoveToPage({Page::s_menu_vip});
  ASSERT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == Page::s_menu_vip; }));
  MenuSystem::MoveToPage({Page::s_menu_chat_messenger});
  // Both are asked for, since a login alone does not show that the page has let the player write
  // again.
  EXPECT_TRUE(Until([] { return IsLoggedIn() && Usable("chat/send"); }));
}

// It is not meant for the whole world.
TEST_F(ChatJourneysTest, ALineToAFriendReachesHimAfterABreak) {
  OpenChat();
  OpenRoom("maerwyn");
  // Written before the break and sent after it, so the draft and the room it belongs to must both
  // outlast the loss of the connection.
  Write("chat/field", "The gate holds.");
  LoseChat();
  Press("chat/send");
  EXPECT_EQ(chat.Next<Chat::SendMessage>().roomId, "maerwyn");
  EXPECT_TRUE(Until([] { return IsSaid("maerwyn", "The gate holds."); }));
}

TEST_F(ChatJourneysTest, WhatIsWrittenForARoomThatClosesIsSaidNowhere) {
  OpenChat();
  OpenRoom("hunters");
  // The sentence is left half done, with a space at its end, so that keys typed after the room has
  // closed would complete it if the field still took them.
  Write("chat/field", "Maerwyn must ");
  chat.Push(Chat::NotifyKickedFromRoom{.roomId = "hunters"});
  // Checked without a wait: the push is handled at once, and the player falls back to the world's
  // room.
  EXPECT_EQ(ChatState::ActiveChatRoom->Id, "world");
  Type("not hear of this");
  Hit(Key::Enter);
  EXPECT_EQ(*The<InputField>("write/field").text, "");
  // Take finds no request here. Enter on the emptied field must not send anything, least of all to
  // the world's room, which is now the open one.
  EXPECT_FALSE(world.chat.Take<Chat::SendMessage>());

  // It may close while the line is broken.
  OpenRoom("maerwyn");
  Write("chat/field", "The gate holds.");
  // The next login brings the player and his settings but lists no rooms. So "maerwyn" is gone
  // once the client is back, and the draft meant for it must go too.
  EndLoginsWith({.player = Chat::Player{.playerId = "c1"}, .chatSettings = Chat::ChatSettings()});
  LoseChat();
  EXPECT_EQ(*The<InputField>("write/field").text, "");
}

// Before what he writes, where he said them, though he looks elsewhere when the line breaks.
TEST_F(ChatJourneysTest, LinesThatWereLostComeBackToTheirRoom) {
  // Sets the whole field instead of typing into it, so whatever draft stood there is replaced and
  // does not become part of the line. The five frames let the sending get under way.
  const auto say = [this](const std::string& text) {
    The<InputField>("write/field").text = text;
    Press("chat/send");
    Frames(5);
  };
  // There is one field for all rooms, so this reads the draft of whichever room is open.
  const auto draft = [this] { return *The<InputField>("write/field").text; };
  OpenChat();
  OpenRoom("maerwyn");
  say("The gate holds.");
  ASSERT_TRUE(Until([] { return IsSaid("maerwyn", "The gate holds."); }));
  // From here on messages are held back. The next two lines leave the field but get no answer,
  // which makes them lost when the connection breaks.
  world.chat.Hold<Chat::SendMessage>();
  say("Bring iron.");
  say("And salt.");
  // The field is emptied on sending, not on the answer, so the client has to remember the lines
  // elsewhere until they are confirmed.
  EXPECT_EQ(draft(), "");
  OpenRoom("hunters");
  The<InputField>("write/field").text = "Or";
  LoseChat();
  // The lost lines belong to "maerwyn", so the field must not change while "hunters" is open.
  EXPECT_EQ(draft(), "Or");
  OpenRoom("maerwyn");
  Frames(2);
  // Lost lines come first, in the order of sending and joined by spaces, and then what he is
  // writing now. "Or" was begun among the hunters and goes with him from room to room, while the
  // lost lines stay with theirs.
  EXPECT_EQ(draft(), "Bring iron. And salt. Or");
  OpenRoom("hunters");
  EXPECT_EQ(draft(), "Or") << "the hunters were not told of iron";
  // Coming back a second time must give the same text, neither without the lost lines nor with
  // them doubled.
  OpenRoom("maerwyn");
  Frames(2);
  EXPECT_EQ(draft(), "Bring iron. And salt. Or");
  // Lets go what was held so that the second half can begin a new hold of its own.
  world.chat.Release();

  // Of the first two only the answer was lost.
  world.chat.Hold<Chat::SendMessage>();
  say("Or wood.");
  say("Soon.");
  say("Soon.");
  // The next login brings a history in which the player, "c1", has said "Or wood." once and
  // "Soon." once. These two arrived although their answers did not.
  EndLoginsWith(
      {.player = Chat::Player{.playerId = "c1"},
       .chatSettings = Chat::ChatSettings(),
       .rooms = {{.roomId = "maerwyn",
                  .messages = {Line("x1", "Or wood.", "c1"), Line("x2", "Soon.", "c1")}}}});
  LoseChat();
  Frames(2);
  // Three lines were waiting: "Or wood.", "Soon." and "Soon.". Each message in the history settles
  // one line with the same text, so one "Soon." is left over. Striking out every line with a known
  // text would lose it.
  EXPECT_EQ(draft(), "Soon.") << "he has said it twice";
}

// He opens another window of the chat, before the client has connected again by itself.
TEST_F(ChatJourneysTest, ALineArrivesThoughTheChatIsOpenedDuringABreak) {
  OpenChat();
  OpenRoom("maerwyn");
  Write("chat/field", "The gate holds.");
  world.chat.Cut();
  // The tap has to fall into the time when the connection is gone but the client has not yet
  // logged in again.
  ASSERT_TRUE(Until([] { return !ChatState::Connection()->GetClient().IsConnected(); }));
  Tap(Usable("chat/send")->Object());
  // Inactive objects are skipped, so this is the window that the player has before him and not one
  // that is hidden.
  SceneObject& window =
      Scenes::FindAll<ChatWindow>(SceneObject::Inactive::Skipped).front()->Object();
  // Switching the window off and on stands for opening another one. It must not drop the line that
  // is still waiting to be sent.
  window.SetActive(false);
  window.SetActive(true);
  // First the old login must be seen to end. Otherwise the next wait could be met by the state
  // from before the break.
  ASSERT_TRUE(Until([] { return !IsLoggedIn(); }));
  ASSERT_TRUE(Until([] { return IsLoggedIn(); }));
  EXPECT_TRUE(Until([] { return IsSaid("maerwyn", "The gate holds."); }));
}

TEST_F(ChatJourneysTest, AConversationIsLeftAndTakenUpAgain) {
  OpenChat();
  OpenRoom("maerwyn");
  Press("chat/members");
  Press("room_menu/leave");
  Press("buttons/ok");
  // The room must be gone from the joined ones first, or the talk below would merely show it again
  // instead of taking it up anew.
  ASSERT_TRUE(Until([] { return !State().JoinedChatRooms.ContainsKey("maerwyn"); }));
  // Opens the chat by the friend's name and waits for two things: that his room is the open one,
  // and that the "opening" cover has gone, since the room could be chosen while the cover still
  // lies over it.
  const auto talks = [this] {
    OpenChat(MessengerPageParameters{"Maerwyn"});
    return Until([this] {
      return ChatState::ActiveChatRoom->Id == "maerwyn" && !Named("opening").ActiveInHierarchy();
    });
  };
  EXPECT_TRUE(talks());
  // This time the friend leaves and the player stays, so the conversation is taken up from the
  // other side.
  chat.Push(Chat::NotifyLeftRoom{.roomId = "maerwyn", .playerId = "c2"});
  // Moves away first, because with "maerwyn" still open part of the condition in talks would be
  // met before anything happened.
  State().ShowRoom("world");
  EXPECT_TRUE(talks()) << "now the other one had left it";
}

// Nothing lies over the chat then, whatever led there.
TEST_F(ChatJourneysTest, WhoWritesToALeaderSeesTheChat) {
  // The chat only knows his own name.
  Server::Player shamed = world.Shared<Players>().At("5");
  // The alliance page will show this name, which the chat does not know. A talk looked up by the
  // name on the page would not be found.
  shamed.overrideName = "Sir Turnip";
  server.Push(Server::UpdatePlayerData{.players = {shamed}});
  OpenChat();
  // The second round repeats the first when the talk already exists, and the third goes through
  // the leader's profile.
  for (const bool isFromProfile : {false, false, true}) {
    State().ShowRoom("world");
    AllianceState::Instance->ShowAllianceProfilePage("a2");
    ASSERT_TRUE(Shows(Page::s_dialog_alliance_summary));
    // Waits for the overriding name to stand on the page, so that the press happens in the very
    // case where the two names differ.
    ASSERT_TRUE(Until([this] { return *The<Text>("lord/title").text == "Sir Turnip"; }));
    if (isFromProfile) {
      Press("alliance_summary/lord");
      ASSERT_TRUE(Shows(Page::s_dialog_player_profile));
    }
    Press(isFromProfile ? "words_for_him/message" : "alliance_summary/write");
    EXPECT_TRUE(Until([] { return ChatState::ActiveChatRoom->Id == "with-c5"; }));
    EXPECT_TRUE(Shows(Page::None));
    // The chat page was open all along beneath the dialogs. Moving to it again must not leave a
    // step back to itself.
    EXPECT_FALSE(MenuSystem::CanMoveBack()) << "he was in the chat before";
  }
}

TEST_F(ChatJourneysTest, ARoomIsEnteredByItsId) {
  OpenChat();
  Press("chat/new");
  Press("ways/room_tab");
  Write("find_room/field", "nowhere");
  Press("find_room/by_id");
  EXPECT_TRUE(Until([this] { return Named("find_room/problem").ActiveInHierarchy(); }));
  const LateNews late;
  // Assigning replaces the id that failed, so nothing of "nowhere" remains in front of the new
  // one.
  The<InputField>("find_room/field").text = "traders";
  Press("find_room/by_id");
  EXPECT_TRUE(Until([] { return ChatState::ActiveChatRoom->Id == "traders"; }));
  EXPECT_TRUE(Shows(Page::None));
}

TEST_F(ChatJourneysTest, APlayerIsFoundAndTalkedTo) {
  OpenChat();
  Press("chat/new");
  // The beginning of a name is enough for the search, whereas opening a talk by name further down
  // needs the whole of it.
  Write("find_player/field", "Thess");
  Press("find_player/search");
  Press("players/chat_contact");
  ASSERT_TRUE(Until([] { return ChatState::ActiveChatRoom->Id == "with-c6"; }));
  EXPECT_TRUE(Shows(Page::None));
  Write("chat/field", "Good morning!");
  Hit(Key::Enter);
  // The field is not touched again after Enter, so it must have kept the keys for the second line.
  Type("Are you there?");
  Hit(Key::Enter);
  EXPECT_TRUE(Until([] { return IsSaid("with-c6", "Are you there?"); }));
  // Two of the three messages are the player's own, so the third must be an answer.
  EXPECT_TRUE(Until([] { return Room("with-c6").Messages.size() >= 3; })) << "she answers";

  // From what she says to her profile, and back to the talk.
  Press("messages/chat_message");
  Press("message/profile");
  ASSERT_TRUE(Shows(Page::s_dialog_player_profile));
  // With the world's room open, the button in the profile has to change the room to fulfil the
  // next expectation.
  State().ShowRoom("world");
  Press("words_for_him/message");
  EXPECT_TRUE(Until([] { return ChatState::ActiveChatRoom->Id == "with-c6"; }));
  EXPECT_TRUE(Shows(Page::None));

  // Others lead to a talk by the player's name.
  OpenRoom("world");
  OpenChat(MessengerPageParameters{"Thessaly"});
  EXPECT_TRUE(Until([] { return ChatState::ActiveChatRoom->Id == "with-c6"; }));
  // Names are compared with their capitals. "Thessaly" opens the talk, while "thessaly" finds
  // nobody and ends in a message to the player.
  OpenChat(MessengerPageParameters{"thessaly"});
  EXPECT_TRUE(Shows(Page::s_dialog_general_info)) << "that is somebody else's name";
}

TEST_F(ChatJourneysTest, ARefusedConversationIsTold) {
  // Must be set before the contact is pressed, since that press is what begins the conversation.
  world.chat.Refuse<Chat::SendPrivateMessage>();
  OpenChat();
  Press("chat/new");
  Write("find_player/field", "Thess");
  Press("find_player/search");
  Press("players/chat_contact");
  EXPECT_TRUE(Shows(Page::s_dialog_general_info));
}

TEST_F(ChatJourneysTest, WhoIsIgnoredIsToldAtEachOpening) {
  OpenChat();
  Press("chat/settings");
  ASSERT_TRUE(Until([this] { return Named("muted/nothing").ActiveInHierarchy(); }));
  DialogSystem::CloseCurrentPage();
  ASSERT_TRUE(Shows(Page::None));
  // Muted while the settings are closed, so the list must be filled anew at the next opening. The
  // first opening had shown it empty.
  State().MutePlayer("c5", "Corvane", false);
  ASSERT_TRUE(Until([] { return State().IsPlayerMuted("c5"); }));
  Press("chat/settings");
  Press("chat_ignored/hear");
  EXPECT_TRUE(Until([] { return !State().IsPlayerMuted("c5"); }));
  // The list has to become empty while it is open, without the dialog being opened again.
  EXPECT_TRUE(Until([this] { return Named("muted/nothing").ActiveInHierarchy(); }));
}

TEST_F(ChatJourneysTest, ARoomIsMadeRunHandedOverAndLeft) {
  OpenChat();
  Press("chat/new");
  Press("ways/own_tab");
  Write("names/room_name", "Lamplighters");
  // With this access a newcomer has to ask, which is why "c7" first turns up as REQUESTED and not
  // as USER.
  Press("access/for_asking");
  Press("own_room/create");
  ASSERT_TRUE(Until([] { return ChatState::ActiveChatRoom->Id == "made1"; }));
  EXPECT_TRUE(Shows(Page::None));
  ASSERT_TRUE(Becomes("c7", PlayerRole::REQUESTED));
  EXPECT_TRUE(Named("members/badge").ActiveInHierarchy()) << "somebody wants to enter";

  // The steps build on each other: REQUESTED becomes USER, then MODERATOR, then OWNER. Each role
  // is awaited before the next press, because the buttons offered depend on it.
  Press("chat/members");
  Press("requests/chat_member");
  Press("member/accept");
  EXPECT_TRUE(Becomes("c7", PlayerRole::USER));
  Press("member/make_moderator");
  EXPECT_TRUE(Becomes("c7", PlayerRole::MODERATOR));
  Press("member/hand_over");
  EXPECT_TRUE(Becomes("c7", PlayerRole::OWNER));
  Press("member/close");
  // The player can leave only after the handing over here, so the room goes on with "c7" as its
  // owner and he himself falls back to the world's room.
  Press("room_menu/leave");
  Press("buttons/ok");
  EXPECT_TRUE(Until([] { return !State().JoinedChatRooms.ContainsKey("made1"); }));
  EXPECT_TRUE(Until([] { return ChatState::ActiveChatRoom->Id == "world"; }));
}

// It happens at once, and he who taps there may still mean the button that he saw last.
TEST_F(ChatJourneysTest, NoOtherButtonStandsWhereTheRoomIsHandedOver) {
  OpenChat();
  // Opens the options directly for "c6" as a plain USER of "hunters", the first of the three roles
  // whose buttons are measured.
  DialogSystem::ShowPage({Page::s_dialog_chat_room_contact_options,
                          ChatRoomContactOptionsDialogParameters{
                              {State().Players["c6"], "hunters", PlayerRole::USER}}});
  // The two points are opposite corners given as fractions of the button, so together they span
  // all of it on the screen.
  const auto area = [](const SceneObject& button) {
    return Rect::Between(On(button, {0, 0}), On(button, {1, 1}));
  };
  std::vector<Rect> others;
  // Adds the places of the buttons now visible to those seen before, after half a second for the
  // layout to settle. The button for handing over is left out, as it would always meet itself.
  const auto look = [&] {
    Frames(10, 0.05);
    for (const auto& button :
         Named("deeds").GetAllInChildren<Button>(SceneObject::Inactive::Skipped)) {
      if (button->Object().name != "hand_over") others.push_back(area(button->Object()));
    }
  };
  ASSERT_TRUE(Until([] { return bool(Usable("member/ban")); }));
  look();
  Press("member/make_moderator");
  ASSERT_TRUE(Until([] { return bool(Usable("member/hand_over")); }));
  look();
  // Measured before the press, while the button is still shown in its place.
  const Rect place = area(Named("hand_over"));
  Press("member/hand_over");
  ASSERT_TRUE(Until([this] { return RoleOf("hunters", "c6") == PlayerRole::OWNER; }));
  look();
  // Five buttons for a user, three for a moderator and two for an owner. The sum makes sure that
  // no look came too early and found nothing, which would let the loop below pass without
  // comparing anything.
  EXPECT_EQ(others.size(), 5u + 3u + 2u);
  for (const Rect& other : others) EXPECT_FALSE(place.Meets(other)) << other.x << ", " << other.y;
}

TEST_F(ChatJourneysTest, ARoomIsBookmarkedOnceByAName) {
  OpenChat();
  OpenRoom("hunters");
  Press("chat/members");
  const std::size_t before = BookmarkState::Instance->Bookmarks.size();
  Press("room_menu/keep");
  Press("bookmark/keep");
  ASSERT_TRUE(Until([&] { return BookmarkState::Instance->Bookmarks.size() == before + 1; }));
  // The same room again: the dialog still opens, but says that the room is kept and offers no
  // second bookmark.
  Press("room_menu/keep");
  ASSERT_TRUE(Shows(Page::s_dialog_set_bookmark_name));
  EXPECT_TRUE(Named("bookmark/kept").ActiveInHierarchy());
  EXPECT_FALSE(Usable("bookmark/keep"));
}

TEST_F(ChatJourneysTest, ANewRoomIsForAllUntilThePlayerSaysOtherwise) {
  OpenChat();
  // The second round shows that the choice made in the first is forgotten once the dialog has been
  // closed.
  for (int i = 0; i < 2; ++i) {
    Press("chat/new");
    Press("ways/own_tab");
    EXPECT_TRUE(The<Toggle>("scope/for_worlds").on);
    Press("scope/for_alliance");
    EXPECT_TRUE(The<Toggle>("scope/for_alliance").on);
    Write("invitation/invite_name", "Thess");
    Press("invitation/add");
    ASSERT_TRUE(Until([] { return bool(Usable("chat_invited/remove")); }));
    // Going to another tab and back is not closing. Both the scope and the invited player must
    // still be there.
    Press("ways/player_tab");
    Press("ways/own_tab");
    EXPECT_TRUE(The<Toggle>("scope/for_alliance").on) << "he has only looked for a name";
    EXPECT_TRUE(Until([] { return bool(Usable("chat_invited/remove")); }));
    DialogSystem::CloseCurrentPage();
    ASSERT_TRUE(Shows(Page::None));
  }
}

TEST_F(ChatJourneysTest, TheHistoryIsPulledToItsEndWhileOthersTalk) {
  OpenChat();
  OpenRoom("world");
  ScrollView& view = The<ScrollView>("talk/messages");
  int said = 0;
  // The limit of 20 pulls ends the loop if the end of the history is never reached, and the
  // expectation after it then fails.
  for (int pulls = 0; pulls < 20 && !Room("world").EndOfChatHistory; ++pulls) {
    const std::size_t before = Room("world").Messages.size();
    view.ResetScroll();
    Frames(2);
    const Vector2 at = On("talk/messages");
    finger.Down(at);
    Frames(1);
    // Eight steps of 20 with a frame after each, 160 in all, so the view sees a drag and not one
    // jump.
    for (int step = 1; step <= 8; ++step) {
      finger.Move(at + Vector2{0, -20.0f * float(step)});
      Frames(1);
    }
    finger.Up();
    // A new message arrives just as older ones are being fetched, so the two kinds of additions
    // can get in each other's way.
    chat.Push(Chat::NotifyMessage{.roomId = "world",
                                  .message = Line("x" + std::to_string(++said), "And so on")});
    // The pushed message accounts for one, so more than one new message means that older ones have
    // come too.
    ASSERT_TRUE(Until([&] { return Room("world").Messages.size() > before + 1; }));
  }
  EXPECT_TRUE(Room("world").EndOfChatHistory);
  // The views point into the messages' own ids, so the room must not change before the set has
  // been compared.
  std::set<std::string_view> ids;
  for (const auto& message : Room("world").Messages) ids.insert(message->Id());
  EXPECT_EQ(ids.size(), Room("world").Messages.size()) << "none stands there twice";
  // 32 messages come from the history and one from each pull. After three pulls, for example,
  // there must be 35.
  EXPECT_EQ(ids.size(), std::size_t(32 + said));
  // Neither older messages nor those of others may carry the view to the newest line. Only what he
  // says himself does that, as the next lines show.
  EXPECT_FALSE(view.IsAtEnd()) << "the player reads what is old";
  Write("chat/field", "So it was!");
  Press("chat/send");
  ASSERT_TRUE(Until([] { return IsSaid("world", "So it was!"); }));
  Frames(2);
  EXPECT_TRUE(view.IsAtEnd()) << "he sees what he has said";
}

}  // namespace
