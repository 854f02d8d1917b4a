/*
 * Gives the chat tests a loaded interface, a fast simulated world and helpers that act as a player
 * does: open the chat, choose a room by its tab, write into a field. The helpers wait until a
 * widget can be used before they touch it.
 */
#pragma once

#include "chat/messages/ChatMessageView.h"
#include "chat/window/ChatRoomView.h"
#include "chat/window/ChatWindow.h"
#include "engine/widgets/InputField.h"
#include "enums/GuiPageIdentifier.h"
#include "model/chat/ChatTest.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"
#include "world/Pace.h"

/// Stands before the world, so that it answers quickly.
struct QuickWorld {
  // Bases are built in the order they are listed and destroyed in reverse, so the factor holds
  // from before ChatTest begins until after it ends.
  QuickWorld() { Pace::factor = 0.01; }
  ~QuickWorld() { Pace::factor = 1; }
};

/// Plays with the pages of the chat, on a screen of 1280 x 720.
class ChatPagesTest : private QuickWorld, public ChatTest {
 protected:
  using Page = GuiPageIdentifier;

  ChatPagesTest() {
    Screen::size = Vector2{1280, 720};
    EXPECT_EQ(Load("s_gui"), "");
  }

  void OpenChat(const GuiPageParameters& parameters = {}) {
    MenuSystem::MoveToPage({Page::s_menu_chat_messenger, parameters});
    ASSERT_TRUE(Until([] {
      return MenuSystem::CurrentlyOpenPage() == Page::s_menu_chat_messenger && Usable("chat/send");
    }));
    Frames(10, 0.05);
  }
  /// By its tab.
  void OpenRoom(const std::string& id) {
    // Searched afresh for each use, so no handle is carried across the frames in between. Tabs
    // without an item are passed over.
    const auto tab = [&]() -> Handle<ChatRoomView> {
      for (const auto& view : Scenes::FindAll<ChatRoomView>(SceneObject::Inactive::Skipped)) {
        if (view->Object().name == "chat_room_tab" && view->Item() && view->Item()->Id == id)
          return view;
      }
      return {};
    };
    ASSERT_TRUE(Until([&] { return bool(tab()); })) << id;
    Frames(2);
    Tap(tab()->Object());
    ASSERT_TRUE(Until([&] { return ChatState::ActiveChatRoom->Id == id; })) << id;
  }
  bool Shows(Page dialog) {
    return Until([=] { return DialogSystem::CurrentlyOpenPage() == dialog; });
  }
  void Write(const std::string& field, const std::string& text) {
    // A field cannot be tapped before it is usable; the frames after that let the page come to
    // rest.
    ASSERT_TRUE(Until([&] { return bool(Usable(field)); })) << field;
    Frames(10, 0.05);
    Tap(Usable(field)->Object());
    Type(text);
  }
  static bool IsSaid(const std::string& room, const std::string& text) {
    const auto& messages = Room(room).Messages;
    return std::ranges::any_of(
        messages, [&](const auto& message) { return message->GetOriginalMessage() == text; });
  }
};
