#pragma once

#include "../StateTest.h"
#include "model/chat/ChatState.h"

/// The player is logged in to the chat of the local world, too.
///
///   chat.Push(Chat::NotifyMessage{.roomId = "hunters", .message = Line("x1", "Hello")});
class ChatTest : public StateTest {
 protected:
  ChatTest() {
    ServerConnection::AccessToken = {kNoOwner,
                                     [this] { return world.authentication.NewAccessToken(); }};
    SceneObject::New("chat").Add<ChatState>();
    State().Connect();
    EXPECT_TRUE(Until([] { return IsLoggedIn(); }));
  }

  static ChatState& State() { return *ChatState::Instance; }
  static ChatRoom& Room(std::string_view id) { return *State().JoinedChatRooms.At(id); }
  static bool IsLoggedIn() {
    return State().LoginCompleted && ChatState::Connection()->LoginComplete;
  }
  /// Every login from now on.
  void EndLoginsWith(Chat::InitResponse answer) {
    world.chat.On<Chat::InitRequest>([answer](auto& client, const auto&) { client.Push(answer); });
  }
  /// The line breaks, and the client comes back.
  void LoseChat() {
    world.chat.Cut();
    EXPECT_TRUE(Until([] { return !IsLoggedIn(); }));
    EXPECT_TRUE(Until([] { return IsLoggedIn(); }));
  }

  static Chat::Message Line(const std::string& id, const std::string& text,
                            const std::string& from = "c3") {
    return {.messageId = id,
            .playerId = from,
            .time = ServerTime::CurrentTimeMS(),
            .playerName = "Osric",
            .translations = {{.language = "en", .content = text}},
            .originalLanguage = "en"};
  }

  TestServer chat{world.chat};
};
