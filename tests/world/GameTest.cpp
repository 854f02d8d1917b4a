/*
 * Checks both directions of the connection: what the server pushes reaches the client's handler,
 * and what the client sends reaches the server with its fields.
 */
#include "support/GameTest.h"

#include "enums/Languages.h"
#include "protocol/StringTable.h"
#include "protocol/Toasts.h"
#include "texts/StringTable.h"

namespace {

TEST_F(GameTest, TheClientHearsTheServerAndTheServerTheClient) {
  EXPECT_NE(std::string(StringTable::Hash), "") << "the texts are the server's";

  int toasts = 0;
  GameServer4X::_onToast += {kNoOwner, [&](const auto&) { ++toasts; }};
  server.Push(Server::Toast());
  // Checked without waiting: the handler runs before Push returns.
  EXPECT_EQ(toasts, 1);

  GameServer4X::Send(Server::StringsRequest{.language = Languages::French});
  EXPECT_EQ(server.Next<Server::StringsRequest>().language, Languages::French);
}

}  // namespace
