/*
 * Checks how a message becomes a packet with a header of eight bytes and a body, and how
 * DispatchTable reads a body and hands the message to its handler. It also checks that the list of
 * received messages holds what the servers send and not what the client sends.
 */
#include "protocol/Packet.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "protocol/Chat.h"
#include "protocol/DispatchTable.h"
#include "protocol/Messages.h"
#include "protocol/Session.h"
#include "protocol/Squads.h"
#include "protocol/Toasts.h"

TEST(Packet, HoldsHeaderAndBody) {
  Packet packet = Chat::JoinRoom{.roomId = "r1"};
  // 7 << 1 | 1 is 15, which lands in bytes 4 to 7 with the low byte first: 0F 00 00 00. The body
  // follows at byte 8.
  packet.SetMessageWord(7 << 1 | 1);
  EXPECT_EQ(packet.name, "JoinRoom");
  EXPECT_EQ(std::string_view(packet.bytes),
            std::string_view("\x45\x91\x4C\xB0\x0F\0\0\0\x0A\x02r1", 12));
}

TEST(DispatchTable, CallsTheHandlerOfTheMessage) {
  DispatchTable table(Server::packets);
  std::shared_ptr<const Server::SyncClocks> received;
  table.On<Server::SyncClocks>([&](const auto& message) { received = message; });
  int completed = 0;
  // A null pointer means success, so only calls without an error are counted.
  const auto complete = [&](std::exception_ptr error) { completed += !error; };

  const Packet packet = Server::SyncClocks{.clientTime = 5, .serverTime = -6};
  // Dispatch takes the body without its header. The view points into packet, which must stay alive
  // meanwhile.
  const std::string_view body = std::string_view(packet.bytes).substr(8);
  table.Dispatch(Server::SyncClocks::PacketId, body, complete);
  ASSERT_TRUE(received);
  EXPECT_EQ(received->serverTime, -6);
  EXPECT_EQ(completed, 1);

  // In turn: a body that ends after a key, a message without a handler, and a message of the other
  // package. Each throws and leaves the count at 1.
  EXPECT_THROW(table.Dispatch(Server::SyncClocks::PacketId, "\x08", complete), std::runtime_error);
  EXPECT_THROW(table.Dispatch(Server::LogoutRequest::PacketId, "", complete), std::runtime_error);
  EXPECT_THROW(table.Dispatch(Chat::JoinRoom::PacketId, "", complete), std::runtime_error);
  EXPECT_EQ(completed, 1);
  EXPECT_EQ(table.NameOf(Server::Toast::PacketId), "Toast");
}

TEST(DispatchTable, TheSchemaTellsWhichMessagesTheClientHandles) {
  const auto isReceived = [](std::int32_t id) {
    return std::any_of(Server::received.begin(), Server::received.end(),
                       [&](const auto type) { return type().id == id; });
  };
  EXPECT_TRUE(isReceived(Server::Toast::PacketId));
  EXPECT_TRUE(isReceived(Server::AuthResponse::PacketId));
  EXPECT_FALSE(isReceived(Server::AuthRequest::PacketId));
}
