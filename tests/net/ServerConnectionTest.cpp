#include "net/ServerConnection.h"

#include <gmock/gmock.h>

#include "ConnectionTest.h"
#include "engine/platform/Application.h"
#include "engine/platform/Device.h"
#include "engine/platform/TrustedRoots.h"
#include "enums/Strings.h"
#include "net/NetworkReachabilityDetector.h"
#include "protocol/Squads.h"
#include "protocol/Toasts.h"

namespace {

using Server::CloseReason;
using testing::ElementsAre;
using WarningTypes = ServerConnection::WarningTypes;

class ServerConnectionTest : public ConnectionTest {};

TEST_F(ServerConnectionTest, SendsTheLoginFirstAndOneMessageAFrame) {
  PacketPeer peer;
  std::string answers;
  AckHandler note{kNoOwner, [&](int id, int status) {
                    answers += std::to_string(id) + ":" + std::to_string(status) + " ";
                  }};
  peer.acknowledges = false;
  GameServer4X::Send(Server::RequestSquads(), note);
  GameServer4X::Send(Server::ToastLogRequest());
  GameServer4X::Instance->Connect(peer.Url(), "");
  std::vector<std::string> heard;
  EXPECT_TRUE(WaitUntil([&] { return !(heard = peer.Heard()).empty(); }));
  Frames(5);
  EXPECT_THAT(heard, ElementsAre("AuthRequest"));
  EXPECT_EQ(connection->SendQueueSize(), 2);

  peer.acknowledges = true;
  connection->LoginComplete = true;
  Frames(1);
  EXPECT_EQ(connection->SendQueueSize(), 1);
  EXPECT_TRUE(WaitUntil([&] { return !answers.empty(); }));
  EXPECT_EQ(answers, "2:0 ");
  EXPECT_THAT(peer.Heard(), ElementsAre("RequestSquads", "ToastLogRequest"));

  GameServer4X::Send(Server::RequestSquads(), note);
  connection->FlushSendQueue();
  EXPECT_EQ(answers, "2:0 -1:-1 ");
}

TEST_F(ServerConnectionTest, ActsOnTheCodeOfAClose) {
  PacketPeer peer;
  std::string refused;
  ServerConnection::_onAccountRefused +=
      {kNoOwner, [&](CloseReason reason) { refused = std::to_string(int(reason)); }};
  auto after = [&](int code) {
    Connect(peer);
    end = refused = "";
    int connections = peer.Connections();
    code == 1006 ? peer.Cut() : peer.Close(code);
    EXPECT_TRUE(WaitUntil([&] { return !end.empty() || peer.Connections() > connections; }, 0.05));
    std::string outcome = end.empty() ? "connects again" : "ends " + end;
    connection->ForceDisconnect(false);
    EXPECT_TRUE(WaitUntil([&] { return StateNow() == State::Closed; }));
    return outcome + (refused.empty() ? "" : ", account refused");
  };

  for (int code : {1000, 1001, 1006, 3999, 4000, 4015}) EXPECT_EQ(after(code), "connects again");
  for (int code = 4001; code <= 4014; ++code) {
    bool refuses = code == 4007 || code == 4008;
    EXPECT_EQ(after(code), "ends " + std::to_string(code) + (refuses ? ", account refused" : ""));
  }
}

}  // namespace
