/*
 * Runs the client's chat state against a local test server and checks what becomes of rooms,
 * messages, names and pins after pushes, refusals and broken lines. The fixture has already logged
 * in when a test body starts. A test pushes server messages through chat or calls the state as a
 * page would, then reads the joined rooms back; what needs an answer from the server is waited for
 * with Until. An answer set with EndLoginsWith holds for all later logins, so it has to be set
 * before the line is cut.
 */
#include "ChatTest.h"
#include "engine/language/StableSort.h"
#include "enums/GuiPageIdentifier.h"
#include "model/map/ChatFacts.h"
#include "model/notifications/ToastSystem.h"
#include "protocol/Heroes.h"
#include "ui/pages/DialogSystem.h"
#include "world/game/Players.h"

namespace {

using Chat::ConnectionError;
using Chat::PlayerRole;
using testing::ElementsAre;

class ChatStateTest : public ChatTest {
 protected:
  /// How often the client has tried since the last call.
  int TakeLogins() {
    // Take removes one waiting request at a time, so counting also empties the queue. A call whose
    // result is dropped serves to forget the logins made so far.
    int logins = 0;
    while (world.chat.Take<Chat::InitRequest>()) ++logins;
    return logins;
  }
};

TEST_F(ChatStateTest, TheLoginBringsTheRoomsInTheirOrder) {
  // The rooms are copied out first, so the order checked below comes from ChatRoom::Compare. Rooms
  // that it calls equal would keep the order of the container.
  std::vector<Ref<ChatRoom>> rooms;
  for (const auto& [id, room] : State().JoinedChatRooms) rooms.push_back(room);
  StableSort(rooms, [](const auto& a, const auto& b) { return ChatRoom::Compare(*a, *b); });
  std::vector<std::string> names;
  for (const auto& room : rooms) names.push_back(*room->Name);
  EXPECT_THAT(names, ElementsAre("Veshmoor", "Lantern Watch", "Night hunters", "Maerwyn"));
  EXPECT_EQ(Room("hunters").LocalPlayerRole(), PlayerRole::OWNER);
  EXPECT_EQ(Room("hunters").RequestedPlayers.at(0).Contact->Name(), "Bram");
  EXPECT_EQ(Room("hunters").PlayersInRoom.size(), 3u);
  EXPECT_EQ(Room("hunters").WelcomeMessageString, "We go out when the moon is up.");
}

TEST_F(ChatStateTest, ALoginThatIsRefusedEndsOrComesBackLaterEachTime) {
  // isOver tells whether the client gives up and raises _onDisconnected, or stays and tries again
  // after a pause.
  struct Case {
    Chat::InitResponse answer;
    bool isOver;
  };
  const Case cases[] = {{{.error = ConnectionError::ACCOUNT_NOT_FOUND}, false},
                        {{.error = ConnectionError::SERVER_ERROR}, true},
                        {{.player = Chat::Player{.playerId = "c1"}}, true},  // without the limits
                        {{.error = ConnectionError::INVALID_AUTH}, true}};
  // The renewal answers at once with no token, so the refused login of the last case cannot be
  // healed by a new one.
  ServerConnection::RenewAccessToken = {
      kNoOwner, [](const ServerConnection::Reauthorised& done) { done(std::nullopt); }};
  int ends = 0;
  ChatState::_onDisconnected += {kNoOwner, [&] { ++ends; }};
  for (const Case& c : cases) {
    EndLoginsWith(c.answer);
    TakeLogins();
    ends = 0;
    // The first case finds the live line of the fixture and cuts it. That case ends with
    // ForceDisconnect, so the second finds a connection that is over, where there is nothing left
    // to cut, and has to connect anew.
    if (ChatState::Connection()->IsOver())
      State().Connect();
    else
      world.chat.Cut();
    if (c.isOver) {
      EXPECT_TRUE(Until([&] { return ends == 1; }));
      // Two leaves room for the first login and one repeat. A third would mean that the client
      // goes on asking after a final answer.
      EXPECT_LE(TakeLogins(), 2) << "one new token";
      continue;
    }
    // The pause is seen in the log only. Nothing here empties logged between cases, so a second
    // case with isOver false could be satisfied by the line of the first.
    EXPECT_TRUE(Until([this] {
      return std::ranges::any_of(logged, [](const std::string& line) {
        return line.find("the Chat server again in 3 s") != line.npos;
      });
    }));
    // Stops the client while it waits for its next try. Without this the retry could fall into the
    // following case and add to its logins.
    State().Connection()->ForceDisconnect(false);
    EXPECT_TRUE(Until([] { return ChatState::Connection()->IsOver(); }));
  }
}

TEST_F(ChatStateTest, ANewerSchemaEndsTheChatForThisRun) {
  EndLoginsWith({.error = ConnectionError::BAD_VERSION});
  TakeLogins();
  world.chat.Cut();
  EXPECT_TRUE(Until([] { return State().VersionIsOutdated; }));
  // These 200 steps of 0.1 s make 20 s, far more than the 3 s after which an ordinary refusal is
  // tried again, so a retry would show up in the count. The one login left is that which followed
  // the cut, as the earlier ones were taken before.
  Frames(200, 0.1);
  EXPECT_EQ(TakeLogins(), 1);
}

// What the player is writing there is not meant for the whole world.
TEST_F(ChatStateTest, ABreakOfTheLineLeadsBackToTheOpenRoom) {
  State().ShowRoom("maerwyn");
  LoseChat();
  ASSERT_TRUE(ChatState::ActiveChatRoom);
  EXPECT_EQ(ChatState::ActiveChatRoom->Id, "maerwyn");
  // Compares the objects, not the ids: the login builds the rooms anew, and an ActiveChatRoom that
  // still held the old one would miss all later messages.
  EXPECT_EQ(ChatState::ActiveChatRoom, State().JoinedChatRooms["maerwyn"]) << "the new one";
  // Clearing the state must also forget which room was open, or the next login would lead the new
  // player into the room of the last one.
  State().ClearChatState();  // another player signs in
  LoseChat();
  EXPECT_FALSE(ChatState::ActiveChatRoom);
}

TEST_F(ChatStateTest, MessagesCountAsUnreadUntilTheRoomIsOpen) {
  // The room may hold unread messages from the login, so the test counts from there. Of the two
  // pushes x1 has a text and x2 has no translations, which makes before + 1.
  const int before = Room("hunters").UnreadMessageCount;
  chat.Push(Chat::NotifyMessage{.roomId = "hunters", .message = Line("x1", "Hello")});
  chat.Push(Chat::NotifyMessage{.roomId = "hunters", .message = Chat::Message{.messageId = "x2"}});
  EXPECT_EQ(Room("hunters").UnreadMessageCount, before + 1) << "one has nothing to say";
  State().ShowRoom("hunters");
  chat.Push(Chat::NotifyMessage{.roomId = "hunters", .message = Line("x3", "Hello?")});
  EXPECT_EQ(Room("hunters").UnreadMessageCount, 0);
  EXPECT_EQ(Room("hunters").Messages.back()->Id(), "x3");
}

TEST_F(ChatStateTest, WhatWasNotReadBeforeABreakStaysUnreadAndWhatCameMeanwhileIsToo) {
  // x1 and x2 are read when the room is opened. x3 comes while the other room is open and stays
  // unread; x4 and x5 are known only from the next login. Of these three x5 is from c1, the player
  // himself, so two remain.
  const Chat::Room room{.roomId = "hunters", .messages = {Line("x1", "One"), Line("x2", "Two")}};
  chat.Push(Chat::RoomData{.room = room});
  State().ShowRoom("hunters");  // and reads them
  State().ShowRoom("maerwyn");
  chat.Push(Chat::NotifyMessage{.roomId = "hunters", .message = Line("x3", "Three")});
  Chat::Room after = room;
  for (const auto& [id, from] : {std::pair("x3", "c3"), {"x4", "c3"}, {"x5", "c1"}}) {
    after.messages.push_back(Line(id, id, from));
  }
  // The answer needs both the player and the settings, since a login without the settings counts
  // as refused. It lists both rooms, as the client takes its rooms from there.
  EndLoginsWith({.player = Chat::Player{.playerId = "c1"},
                 .chatSettings = Chat::ChatSettings(),
                 .rooms = {after, {.roomId = "maerwyn", .messages = {Line("y1", "Here")}}}});
  // The second break brings the same rooms once more. The count must stay at 2, neither added up
  // to 4 nor cleared because the messages are known by now.
  for (int breaks = 0; breaks < 2; ++breaks) {
    LoseChat();
    EXPECT_EQ(Room("hunters").UnreadMessageCount, 2) << "the last one is his own";
    EXPECT_EQ(Room("maerwyn").UnreadMessageCount, 0) << "he looks there";
  }
}

TEST_F(ChatStateTest, NoMessageStandsInARoomTwice) {
  // The room comes after what was said there, and has a part of it.
  for (const char* id : {"x1", "x2"}) {
    // No room of this id has been joined yet. The messages have to be kept until its record
    // arrives.
    chat.Push(Chat::NotifyMessage{.roomId = "new", .message = Line(id, id)});
  }
  const Chat::Room room{.roomId = "new", .roomName = "New", .messages = {Line("x1", "x1")}};
  chat.Push(Chat::RoomData{.room = room});
  // Looks the room up at each call, so that it reads the object that is joined now and not one
  // that a push has replaced.
  const auto ids = [&] {
    std::vector<std::string> all;
    for (const auto& message : Room("new").Messages) all.emplace_back(message->Id());
    return all;
  };
  EXPECT_THAT(ids(), ElementsAre("x1", "x2"));
  EXPECT_EQ(Room("new").UnreadMessageCount, 1);
  // An older page that overlaps with what is there: x0 is new and goes to the front, x1 is known
  // and must not be added again.
  const Chat::Messages page{
      .roomId = "new", .messages = {Line("x0", "x0"), Line("x1", "x1")}, .isEndOfHistory = true};
  chat.Push(page);
  EXPECT_THAT(ids(), ElementsAre("x0", "x1", "x2"));
  EXPECT_TRUE(Room("new").EndOfChatHistory);
  // A new record starts the room afresh with its own messages, so x0 and x2 are gone. The mark for
  // the end of the history has to go with them, or x0 could not be fetched again.
  chat.Push(Chat::RoomData{.room = room});
  EXPECT_FALSE(Room("new").EndOfChatHistory) << "the older ones can be fetched again";
  EXPECT_THAT(ids(), ElementsAre("x1"));
}

TEST_F(ChatStateTest, AConversationHasANameWhenTheOtherOneHasLeft) {
  // Only c1, the player himself, is still listed, and the room has no name of its own. The other
  // one is found through the message of c2, and his name through the known players: Line writes
  // Osric into each message, yet the room is called Maerwyn.
  Chat::Room room{.roomId = "left",
                  .roomName = "",
                  .roomType = Chat::RoomType::PRIVATE_MESSAGE,
                  .messages = {Line("x1", "Hello", "c1"), Line("x2", "Hello", "c2")},
                  .players = {{.playerId = "c1", .playerRole = PlayerRole::USER}}};
  chat.Push(Chat::RoomData{.room = room});
  EXPECT_EQ(*Room("left").Name, "Maerwyn");
  // Without messages nothing points to c2 any more, so a general word stands in. The page of
  // history pushed afterwards brings his id back, and with it the name.
  room.messages.clear();
  chat.Push(Chat::RoomData{.room = room});
  EXPECT_EQ(*Room("left").Name, "Conversation");
  chat.Push(Chat::Messages{.roomId = "left", .messages = {Line("x2", "Hello", "c2")}});
  EXPECT_EQ(*Room("left").Name, "Maerwyn");
}

TEST_F(ChatStateTest, RolesFollowTheServer) {
  // The reference is kept over all pushes below and relies on their changing the room in place. A
  // new login must not come in between, as that brings new objects.
  ChatRoom& room = Room("hunters");
  const auto change = [&](const char* player, PlayerRole role) {
    chat.Push(Chat::NotifyPlayerRole{.playerId = player, .roomId = "hunters", .newRole = role});
  };
  // One request is there from the login. c8 makes two, his rejection leaves one, and when c7 joins
  // his own request is settled: none is left, and the three players have become four.
  chat.Push(Chat::NotifyJoinRoomRequest{.roomId = "hunters", .playerId = {"c8"}});
  EXPECT_EQ(room.RequestedPlayers.size(), 2u);
  chat.Push(Chat::NotifyJoinRoomRequest{.roomId = "hunters", .playerId = {"c8"}, .rejected = true});
  EXPECT_EQ(room.RequestedPlayers.size(), 1u);
  chat.Push(Chat::NotifyJoinedRoom{.roomId = "hunters", .player = Chat::Player{.playerId = "c7"}});
  EXPECT_EQ(room.RequestedPlayers.size(), 0u);
  EXPECT_EQ(room.PlayersInRoom.size(), 4u);
  change("c1", PlayerRole::USER);
  EXPECT_TRUE(room.BannedPlayers.empty()) << "not his business any more";
  change("c1", PlayerRole::MODERATOR);
  EXPECT_EQ(room.BannedPlayers.size(), 1u);

  std::string closed;
  // The ids are added up, so a room that is closed twice would give a doubled text and fail.
  ChatState::_onCloseRoom += {kNoOwner, [&](const std::string& id) { closed += id; }};
  State().TogglePinRoom("hunters");
  EXPECT_EQ(ChatState::PinnedRoom, &room);
  chat.Push(Chat::NotifyLeftRoom{.roomId = "hunters", .playerId = "c1"});
  EXPECT_EQ(closed, "hunters");
  EXPECT_FALSE(ChatState::PinnedRoom);
}

TEST_F(ChatStateTest, OneRoomOfPlayersIsPinnedAndStaysSo) {
  const Chat::Room second{.roomId = "second", .roomName = "Second"};
  chat.Push(Chat::RoomData{.room = second});
  // Pins a conversation and then two rooms of players. The second of these rooms takes the pin
  // from the first, while the conversation keeps its own.
  State().TogglePinRoom("maerwyn");
  State().TogglePinRoom("hunters");
  State().TogglePinRoom("second");
  EXPECT_FALSE(*Room("hunters").Pinned);
  EXPECT_TRUE(*Room("maerwyn").Pinned) << "a conversation takes nobody's place";
  chat.Push(Chat::RoomData{.room = second});
  EXPECT_TRUE(*Room("second").Pinned) << "a new record of the room undoes nothing";
}

TEST_F(ChatStateTest, ConversationsOpenWithTheRightPlayer) {
  std::string heard;
  // Each answer is added to heard and taken out by the exchange, so a missing or doubled answer
  // shows. Where no Until stands before the check, the answer has to come within the call itself:
  // for the player himself, and for a conversation that exists already.
  const auto open = [&](const std::string& player) {
    State().ShowPrivateMessage(player,
                               {kNoOwner, [&](bool isOpen) { heard += isOpen ? "open " : "no "; }});
  };
  open("c1");  // he is in all of his own
  EXPECT_EQ(std::exchange(heard, ""), "no ");
  open("c2");
  EXPECT_EQ(std::exchange(heard, ""), "open ");
  EXPECT_EQ(*ChatState::ActiveChatRoom->Name, "Maerwyn");
  open("c8");
  EXPECT_TRUE(Until([&] { return !heard.empty(); }));
  EXPECT_EQ(std::exchange(heard, ""), "open ");
  EXPECT_EQ(*ChatState::ActiveChatRoom->Name, "Ingrith");
  open("nobody");
  EXPECT_TRUE(Until([&] { return !heard.empty(); }));
  EXPECT_EQ(heard, "no ");
}

TEST_F(ChatStateTest, AConversationOpensInSpiteOfABreak) {
  std::string heard;
  State().ShowRoom("maerwyn");
  // The request is held so that the line breaks before it is answered. Another room is open
  // meanwhile, and the new login would lead back there; the conversation asked for has to win.
  world.chat.Hold<Chat::SendPrivateMessage>();
  State().ShowPrivateMessage("c8",
                             {kNoOwner, [&](bool isOpen) { heard += isOpen ? "open " : "no "; }});
  // Gives the request time to reach the server before the cut.
  Frames(5);
  LoseChat();
  world.chat.Release();
  EXPECT_TRUE(Until([&] { return !heard.empty(); }));
  EXPECT_EQ(heard, "open ");
  EXPECT_EQ(*ChatState::ActiveChatRoom->Name, "Ingrith");
}

TEST_F(ChatStateTest, ANewNameOfThePlayerReachesTheChat) {
  world.Shared<Players>().Me().hasChosenName = false;  // the first one is free
  // This goes to the game server, while the name is awaited in the chat's own record of the
  // player.
  GameServer4X::Send(Server::RequestRenameHero{.newName = "Aldis the Old"});
  EXPECT_TRUE(Until([] { return State().LocalPlayer->Name() == "Aldis the Old"; }));
}

TEST_F(ChatStateTest, AChangeOfPresenceTakesNobodysNameAway) {
  // The push carries only the id and the status. Its empty name must not be copied over the known
  // one.
  chat.Push(Chat::NotifyPlayerStatus{
      .player = {{.playerId = "c2", .playerIsOnline = Chat::PlayerStatus::OFFLINE}}});
  EXPECT_EQ(State().GetPlayerName("c2", ""), "Maerwyn");
  EXPECT_EQ(State().Players["c2"]->Player.playerIsOnline, Chat::PlayerStatus::OFFLINE);
}

TEST_F(ChatStateTest, ANewNameStandsOnAllThatWasSaid) {
  // The result has no more than id and name. The name must reach the conversation and the messages
  // already in it, while the fields left empty here, such as tharnumPlayerId, keep their values.
  chat.Push(Chat::SearchPlayersResponse{
      .results = {{.playerId = "c2", .playerName = "Maerwyn the Bold"}}});
  EXPECT_EQ(*Room("maerwyn").Name, "Maerwyn the Bold");
  EXPECT_EQ(Room("maerwyn").Messages.front()->Message().playerName, "Maerwyn the Bold");
  EXPECT_EQ(State().Players["c2"]->Player.tharnumPlayerId, "2") << "only his name is new";
}

TEST_F(ChatStateTest, MessagesAreReadInTheLanguageOfTheReader) {
  struct Case {
    std::string original;
    std::vector<Chat::Translation> texts;
    std::string shown, translated;
  };
  const Chat::Translation english{.language = "en", .content = "Hello"};
  const Chat::Translation french{.language = "fr", .content = "Salut"};
  // In the first row the French text is the original though it stands second. In the third there
  // is no German text, so the first one, Salut, is shown as the original and the other as its
  // translation.
  const Case cases[] = {{"fr", {english, french}, "Salut", "Hello"},
                        {"fr", {french}, "Salut", ""},
                        {"de", {french, english}, "Salut", "Hello"},  // without the original
                        {"en", {}, "", ""}};
  for (const Case& c : cases) {
    const ChatMessage message({.translations = c.texts, .originalLanguage = c.original});
    EXPECT_EQ(message.GetOriginalMessage(), c.shown);
    EXPECT_EQ(message.GetTranslatedMessage(), c.translated);
  }
}

TEST_F(ChatStateTest, BookmarksGoIntoTheRoomThatIsMeant) {
  const Chat::ChatBookmark place{.name = "Old ruin", .data = "{}"};
  // An empty id means the room that is open. A room given by its id must be joined; otherwise the
  // bookmark is refused and does not go to the open room instead, as the last check shows.
  EXPECT_FALSE(ChatFacts::Share(place, "")) << "no room is open";
  State().ShowRoom("maerwyn");
  EXPECT_TRUE(ChatFacts::Share(place, ""));
  EXPECT_TRUE(Until([] { return bool(Room("maerwyn").Messages.back()->Message().bookmark); }));
  EXPECT_EQ(Room("maerwyn").Messages.back()->GetOriginalMessage(), "");
  // The player has chosen the room, and is out of it before he has chosen the place.
  chat.Push(Chat::NotifyKickedFromRoom{.roomId = "hunters"});
  EXPECT_FALSE(ChatFacts::Share(place, "hunters")) << "it is not meant for others";
}

TEST_F(ChatStateTest, MutedPlayersAndSavedMessagesAreThoseTheServerKnows) {
  // The last argument is false to mute and true to take it back. The second call below is refused,
  // so the player stays muted.
  State().MutePlayer("c5", "Corvane", false);
  State().SaveMessage("w3");
  EXPECT_TRUE(
      Until([] { return State().IsPlayerMuted("c5") && !State().SavedMessageIds.empty(); }));
  LoseChat();
  EXPECT_TRUE(State().IsPlayerMuted("c5"));
  EXPECT_THAT(State().SavedMessageIds, ElementsAre("w3"));
  world.chat.Refuse<Chat::MutePlayer>();
  State().MutePlayer("c5", "Corvane", true);
  chat.Next<Chat::MutePlayer>();
  State().RemoveSavedMessage("w3");
  EXPECT_TRUE(Until([] { return State().SavedMessageIds.empty(); }));
  EXPECT_TRUE(State().IsPlayerMuted("c5")) << "the server has refused";
}

TEST_F(ChatStateTest, ThePlayerHearsWhatTheChatRefuses) {
  // Waits for the next toast and ends it at once, so that a second call gets a new one. The queue
  // is cleared before the first call, as older news would be taken for the answer.
  const auto hears = [this](const std::string& words) {
    Ref<ToastMessage> news;
    EXPECT_TRUE(Until([&] { return bool(news = ToastSystem::ProcessToastQueue()); }));
    ToastSystem::Finished();
    return news && news->Message.ToString().find(words) != std::string::npos;
  };
  ToastSystem::ClearToastQueue();
  world.chat.Refuse<Chat::KickPlayer>();
  State().KickPlayer("hunters", "c3", false);
  EXPECT_TRUE(hears("does not allow"));
  ChatFacts::JoinRoom("closed_long_ago");
  EXPECT_TRUE(hears("room is gone"));

  // Of what was lost with the line he hears only where nothing came of it.
  Chat::InitResponse login{.player = Chat::Player{.playerId = "c1"},
                           .chatSettings = Chat::ChatSettings()};
  // The order of the two passes matters. First the new login lists no rooms, so leaving has worked
  // and no dialog may open. Then it lists hunters again, so the request was lost and the player is
  // told. The dialog is not closed in between.
  for (const bool isDone : {true, false}) {
    world.chat.Hold<Chat::LeaveRoom>();
    State().DoLeaveRoomRequest("hunters");
    // The cut must come after the server has got the request and before it answers.
    ASSERT_TRUE(Until([this] { return world.chat.IsHolding(); }));
    if (!isDone) login.rooms = {{.roomId = "hunters"}};
    EndLoginsWith(login);
    LoseChat();
    world.chat.Release();
    Frames(2);
    EXPECT_EQ(DialogSystem::PageIsOpen(GuiPageIdentifier::s_dialog_general_info), !isDone);
  }
}

TEST_F(ChatStateTest, ALostLineComesBackBeforeTheGameHasToldWhoPlays) {
  State().ShowRoom("maerwyn");
  // The message is held without an answer while the line breaks, and must come back as the draft
  // so that the player can send it again.
  world.chat.Hold<Chat::SendMessage>();
  State().Say(Room("maerwyn"), "Bring iron.");
  Frames(5);
  // Ends the game's session first, so that the chat logs in while the game has not yet said who
  // plays.
  SessionEvents::_onShutdown();
  LoseChat();
  Frames(2);
  EXPECT_EQ(std::string(ChatState::Draft), "Bring iron.");
}

}  // namespace
