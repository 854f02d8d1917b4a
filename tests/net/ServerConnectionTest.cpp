/*
 * Checks the life of a connection: the order of sending, what becomes of unanswered messages, when
 * it connects again and when it ends for good. Game time moves only by the frames a test runs, so
 * long waits pass in one frame, while the peers answer in real time on their own. Waiting with a
 * step of 0 lets an answer arrive without the clock moving, which makes exact times possible. The
 * tests read `end`, set when a connection is over for good, and the peer's count of connections to
 * tell a new attempt from an end.
 */
#include "net/ServerConnection.h"

#include <gmock/gmock.h>

#include <random>
#include <set>

#include "ConnectionTest.h"
#include "RawPeer.h"
#include "engine/objects/Scenes.h"
#include "engine/platform/Clock.h"
#include "enums/Strings.h"
#include "net/NetworkReachabilityDetector.h"
#include "net/websocket/WebSocketLogger.h"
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
  // Without an acknowledgement the login stays incomplete, and the two requests queued before
  // connecting must wait behind it.
  peer.acknowledges = false;
  GameServer4X::Send(Server::RequestSquads(), note);
  GameServer4X::Send(Server::LogoutRequest());
  GameServer4X::Instance->Connect(peer.Url(), "");
  EXPECT_THAT(Next(peer), ElementsAre("AuthRequest"));
  Frames(5);
  EXPECT_EQ(connection->SendQueueSize(), 2);

  peer.acknowledges = true;
  connection->LoginComplete = true;
  Frames(1);
  // One frame takes one message from the queue, so of two one is left.
  EXPECT_EQ(connection->SendQueueSize(), 1);
  EXPECT_THAT(Next(peer, 2), ElementsAre("RequestSquads", "LogoutRequest"));
  EXPECT_TRUE(WaitUntil([&] { return !answers.empty(); }));
  // Only the first request carries the note. Its number is 2, as the login went out before it.
  EXPECT_EQ(answers, "2:0 ");

  GameServer4X::Send(Server::RequestSquads(), note);
  // A message thrown out of the queue is answered with -1 for both number and status.
  connection->FlushSendQueue();
  EXPECT_TRUE(WaitUntil([&] { return answers == "2:0 -1:-1 "; })) << answers;
}

// By then the server has told what became of it, and nobody orders the same twice.
TEST_F(ServerConnectionTest, WhatWasLostWithTheLineIsToldAfterTheNextLogin) {
  using enum ServerConnection::Login;
  PacketPeer peer;
  std::string told;
  const auto send = [&](const std::string& what, ServerConnection::Login login) {
    GameServer4X::Send(Server::RequestSquads(),
                       {kNoOwner,
                        [&told, what](int id, int status) {
                          // A dash marks an answer with id -1, and a question mark a status that
                          // does not mean lost, so the text tells how each message ended.
                          told += what + (id == -1 ? "-" : "");
                          told += IsLost(status) ? " " : "? ";
                        }},
                       login);
  };
  const auto loseTheLine = [&](int connections) {
    // The queue must be empty before the cut: the messages are then on the line without an answer,
    // not still waiting to be sent.
    ASSERT_TRUE(WaitUntil([&] { return connection->SendQueueSize() == 0; }));
    peer.Cut();
    ASSERT_TRUE(WaitUntil([&] { return peer.Connections() == connections; }, 0.1));
  };
  Connect(peer);
  peer.acknowledges = false;
  send("order", Needed);
  send("another", Needed);
  send("receipt", AnyPlayer);
  send("clocks", NotNeeded);
  loseTheLine(2);
  // Messages that do not need the login are told as lost by the time the new connection stands.
  // The two orders are held back until a login succeeds.
  EXPECT_EQ(told, "clocks receipt ");
  loseTheLine(3);  // within the login
  peer.acknowledges = true;
  // The peer acknowledges the next login, and with it the orders are told at last, in the order in
  // which they were sent.
  loseTheLine(4);
  EXPECT_TRUE(WaitUntil([&] { return told == "clocks receipt order another "; })) << told;

  peer.acknowledges = false;
  send("last", Needed);
  ASSERT_TRUE(WaitUntil([&] { return connection->SendQueueSize() == 0; }));
  connection->ForceDisconnect(false);
  ASSERT_TRUE(WaitUntil([&] { return end == "4000"; }));
  // The end of the session tells "last" as dropped, with id -1, since no login is to come that it
  // could wait for.
  EXPECT_EQ(told, "clocks receipt order another last- ") << "with its session";
  send("late", Needed);
  connection->FlushSendQueue();
  EXPECT_TRUE(told.ends_with("late- ")) << "not in the next one";
}

TEST_F(ServerConnectionTest, ActsOnTheCodeOfAClose) {
  PacketPeer peer;
  std::string refused;
  ServerConnection::_onAccountRefused +=
      {kNoOwner, [&](CloseReason reason) { refused = std::to_string(int(reason)); }};
  auto after = [&](int code) {
    Connect(peer);
    // Cleared after connecting, because the round before has left its own end there.
    end = refused = "";
    int connections = peer.Connections();
    // 1006 is not sent by a peer; it stands for a line that goes without a close, so the line is
    // cut.
    code == 1006 ? peer.Cut() : peer.Close(code);
    EXPECT_TRUE(WaitUntil([&] { return !end.empty() || peer.Connections() > connections; }, 0.05));
    // Taken down before the forced disconnect below, which puts "4000" into `end` itself.
    std::string outcome = end.empty() ? "connects again" : "ends " + end;
    connection->ForceDisconnect(false);
    EXPECT_TRUE(WaitUntil([&] { return StateNow() == State::Closed; }));
    return outcome + (refused.empty() ? "" : ", account refused");
  };

  // 3999, 4000 and 4015 are the neighbours of the range 4001 to 4014 that ends a connection. 4002
  // is in that range here, where the test sets no RenewAccessToken; ARefusedTokenIsRenewedOnce
  // sets one and connects again.
  for (int code : {1000, 1001, 1006, 3999, 4000, 4015}) EXPECT_EQ(after(code), "connects again");
  for (int code = 4001; code <= 4014; ++code) {
    bool refuses = code == 4007 || code == 4008;
    EXPECT_EQ(after(code), "ends " + std::to_string(code) + (refuses ? ", account refused" : ""));
  }
}

TEST_F(ServerConnectionTest, TriesAgainAfterOneMoreSecondEachTime) {
  /// The seconds between so many attempts.
  auto waits = [&](std::size_t count) {
    std::vector<double> result;
    double last = Clock::RealTime();
    EXPECT_TRUE(WaitUntil(
        [&] {
          // The clock stands still during an attempt, so the same attempt is not counted twice:
          // time has to have moved since the last one.
          if (StateNow() == State::Connecting && Clock::RealTime() > last) {
            result.push_back(Clock::RealTime() - std::exchange(last, Clock::RealTime()));
          }
          return result.size() == count;
        },
        0.25));
    return result;
  };
  // The peer is gone at the end of this line, so nobody listens at its address.
  std::string nobody = PacketPeer().Url();
  GameServer4X::Instance->Connect(nobody, "");
  // The steps of 0.25 seconds add up without rounding, so the waits can be compared exactly.
  EXPECT_THAT(waits(3), ElementsAre(1, 2, 3));
  EXPECT_EQ(connection->HighestWarning().type, WarningTypes::Reconnect);
  EXPECT_EQ(connection->HighestWarning().level, 3);

  // Without a network there is no point in trying, and with a new one none in waiting.
  EXPECT_TRUE(WaitUntil([&] { return StateNow() == State::Closed; }));
  NetworkReachabilityDetector::NetworkUnreachableTime = 5;
  // Ten minutes without a network raise the warning about it.
  Frames(10, 60);
  EXPECT_EQ(connection->HighestWarning().type, WarningTypes::NetworkReach);
  NetworkReachabilityDetector::NetworkUnreachableTime = 0;
  // The news itself starts the attempt, before another frame has run.
  NetworkReachabilityDetector::_onSocketConnectivityChanged(true);
  EXPECT_EQ(StateNow(), State::Connecting);

  connection->ForceDisconnect(false);
  EXPECT_TRUE(WaitUntil([&] { return end == "4000"; }));

  // The port is no number, so the attempt cannot even begin. That too must lead to another try and
  // not to an end.
  GameServer4X::Instance->Connect("ws://nobody:port", "");
  Frames(1, 0.25);
  EXPECT_EQ(connection->HighestWarning().type, WarningTypes::Reconnect) << "it waits to try again";
  // Two seconds have now passed: time for the second attempt, due after one second, but not for
  // the third, due two seconds after that.
  Frames(7, 0.25);
  EXPECT_EQ(connection->HighestWarning().level, 2);
}

TEST_F(ServerConnectionTest, WhoIsNotLetInComesBackLaterEachTime) {
  PacketPeer peer;
  Connect(peer);
  peer.acknowledges = false;  // and so it takes no login
  auto wait = [&] {
    const int connections = peer.Connections();
    connection->ForceDisconnect(true);
    // With a step of 0 the clock does not move until the line is closed, so only the wait for the
    // next attempt is measured.
    EXPECT_TRUE(WaitUntil([&] { return StateNow() == State::Closed; }, 0));
    const double from = Clock::RealTime();
    EXPECT_TRUE(WaitUntil([&] { return StateNow() == State::Connecting; }, 0.25));
    const double waited = Clock::RealTime() - from;
    EXPECT_TRUE(WaitUntil(
        [&] { return peer.Connections() > connections && StateNow() == State::Connected; }, 0));
    return waited;
  };
  const double first = wait(), second = wait(), third = wait();
  EXPECT_GT(second, first);
  EXPECT_GT(third, second);
  connection->LoginComplete = true;
  // The connection needs a frame to see that the login is complete. After that the waits start
  // small again, so the next is shorter than the second.
  Frames(1);
  EXPECT_LT(wait(), second);
}

TEST_F(ServerConnectionTest, ASilentServerIsLeft) {
  PacketPeer peer;
  Connect(peer);
  peer.acknowledges = false;
  GameServer4X::Send(Server::LogoutRequest());
  // Sends the request without letting time pass, so the waiting counts from zero.
  Frames(1, 0);
  auto warningAfter = [&](double seconds) {
    Frames(1, seconds);
    return ServerConnection::WarningMessage(connection->HighestWarning().type);
  };
  EXPECT_EQ(warningAfter(8), Strings::NONE);
  // 8 seconds are still fine and 8.001 are not.
  EXPECT_EQ(warningAfter(0.001), Strings::NETWORK_NO_SERVER_ACK);
  Frames(1, 26.9);
  EXPECT_EQ(StateNow(), State::Connected);
  // The time without an answer is 34.901 seconds before this frame and 35.101 after it, so the
  // limit of about 35 seconds falls within it.
  EXPECT_EQ(warningAfter(0.2), Strings::NETWORK_RECONNECTING);
  EXPECT_EQ(StateNow(), State::Closing);
  peer.acknowledges = true;
  EXPECT_TRUE(WaitUntil([&] { return peer.Connections() == 2 && IsLoggedIn(); }, 0.1));
}

// On a slow one the game's data take long, and the acknowledgement comes after them.
TEST_F(ServerConnectionTest, ALineThatStillBringsSomethingIsKept) {
  RawPeer peer;
  GameServer4X::Instance->Connect(peer.Url(), "");
  peer.AcceptWebSocket();
  ASSERT_TRUE(WaitUntil([&] { return StateNow() == State::Connected; }));
  // The login leaves in these frames and stays unanswered, which is what keeps the client waiting.
  Frames(2);
  const auto waits = [&] { return connection->GetClient().LongestWaitingAck(); };
  // The header announces 256 bytes, of which the parts bring only 20. The message never becomes
  // complete, so it is the bytes themselves that count as a sign of life. The length 4 is given
  // because the header ends in a zero byte.
  const std::string_view parts[] = {{"\x82\x7E\x01\x00", 4},  // 256 bytes follow
                                    "a part",
                                    "another",
                                    "a third"};
  for (const std::string_view part : parts) {
    // 30 seconds are less than the limit of 35, and each part sets the waiting back to zero, so
    // the line lasts for 120 seconds in all.
    Frames(1, 30);
    ASSERT_GT(waits(), TimeSpan()) << "nothing is on its way";
    peer.Send(part);
    ASSERT_TRUE(WaitUntil([&] { return waits() == TimeSpan(); }, 0)) << part;
  }
  EXPECT_EQ(StateNow(), State::Connected);
  // Nothing more arrives, and 36 seconds at one go are too many.
  Frames(1, 36);
  EXPECT_EQ(StateNow(), State::Closing);
}

// Else he would wait for ever for one that it has forgotten.
TEST_F(ServerConnectionTest, AServerThatGoesOnWithoutAnAnswerIsLeftAfterMinutes) {
  PacketPeer peer;
  Connect(peer);
  peer.acknowledges = false;
  GameServer4X::Send(Server::RequestSquads());
  const auto received = [&] { return connection->GetClient().TotalBytesReceived(); };
  // Twelve frames of 30 seconds make six minutes, in each of which the server sends something but
  // not the acknowledgement.
  for (int seconds = 0; seconds < 360; seconds += 30) {
    Frames(1, 30);
    ASSERT_EQ(StateNow(), State::Connected) << seconds;
    const int before = received();
    peer.Send(Server::SyncClocks());
    // The clock stands until the packet is in, so silence is not what ends the line.
    ASSERT_TRUE(WaitUntil([&] { return received() > before; }, 0));
  }
  // After 370 seconds the request has waited too long, however lively the line is.
  Frames(1, 10);
  EXPECT_EQ(StateNow(), State::Closing);
}

// The player may be reading, and nothing is sent that could remain without an answer.
TEST_F(ServerConnectionTest, ADeadLineIsKnownByItsPings) {
  PacketPeer peer;
  Connect(peer);
  const Client& client = connection->GetClient();
  Frames(1, 16);
  // A latency above zero shows that a ping has been answered, so pings do work before the silence
  // begins.
  ASSERT_TRUE(WaitUntil([&] { return client.Latency() > 0; }));
  std::promise<void> silence = peer.FallSilent();
  Frames(1, 15);
  // 49 seconds of silence, but the ping that goes unanswered left only about 15 seconds in. It has
  // waited for 34, enough for a warning; the two seconds below take it past 35.
  Frames(1, 34);
  EXPECT_EQ(StateNow(), State::Connected);
  EXPECT_EQ(connection->HighestWarning().type, WarningTypes::FailedAck);
  Frames(1, 2);
  EXPECT_EQ(StateNow(), State::Closing);
  // The peer has to run again to take its part in closing the line.
  silence.set_value();
  ASSERT_TRUE(WaitUntil([&] { return StateNow() == State::Closed; }));
  EXPECT_EQ(client.LongestWaitingAck(), TimeSpan()) << "nobody waits on a line that is gone";
}

TEST_F(ServerConnectionTest, KnowsHowSlowTheLineIs) {
  PacketPeer peer;
  Connect(peer);
  const Client& client = connection->GetClient();
  Frames(1, 15);  // a ping leaves, and is answered six seconds later
  Frames(1, 6);
  EXPECT_TRUE(WaitUntil([&] { return client.Latency() > 0; }, 0));
  EXPECT_NEAR(client.Latency(), 6000, 1);
  EXPECT_EQ(connection->HighestWarning().type, WarningTypes::Latency);

  auto acknowledgeAfter = [&](double seconds) {
    GameServer4X::Send(Server::LogoutRequest());
    // Sends at a standing clock; the frame below is then the whole time the answer seems to take.
    Frames(1, 0);
    Frames(1, seconds);
    EXPECT_TRUE(WaitUntil([&] { return client.NoofPendingAcks() == 0; }, 0));
    return client.Latency();
  };
  // 200 ms replace the 6000 of the ping at once, without being averaged with them.
  EXPECT_NEAR(acknowledgeAfter(0.2), 200, 1);
  // An answer after 900 ms does not raise the figure again.
  EXPECT_NEAR(acknowledgeAfter(0.9), 200, 1);
}

TEST_F(ServerConnectionTest, ReturnsFromAPause) {
  struct Case {
    double seconds;
    bool timeout;
    int connections;
    std::string heard;
  };
  DateTime::SetUtcNow(DateTime::Of(2020, 1, 1));
  int resumed = 0;
  connection->_onResumeReconnect += {kNoOwner, [&] { ++resumed; }};
  // The limit lies between 29 and 31 seconds. Below it, or with the timeout switched off, the line
  // is kept and only the clocks are compared; above it a new connection starts with a login.
  for (const Case& c : {Case{29, true, 1, "SyncClocks"}, Case{31, true, 2, "AuthRequest"},
                        Case{300, false, 1, "SyncClocks"}}) {
    PacketPeer peer;
    Connect(peer);
    peer.Heard();
    resumed = 0;
    connection->SuspendTimeoutEnabled = c.timeout;
    Scenes::SetPaused(true);
    // No frame runs during a pause, so only the date can tell how long it lasted.
    DateTime::SetUtcNow(DateTime::UtcNow() + TimeSpan::FromSeconds(c.seconds));
    Scenes::SetPaused(false);
    EXPECT_THAT(Next(peer), ElementsAre(c.heard)) << c.seconds;
    EXPECT_EQ(peer.Connections(), c.connections);
    // Told once for a new connection and not at all for a kept one: 0, 1 and 0.
    EXPECT_EQ(resumed, c.connections - 1);
    connection->ForceDisconnect(false);
    EXPECT_TRUE(WaitUntil([&] { return StateNow() == State::Closed; }));
  }
}

// On a phone the program stands still in the pocket: the next frame is as long as that lasted.
TEST_F(ServerConnectionTest, TheServersTimeStaysRightAfterAPause) {
  PacketPeer peer;
  Connect(peer);
  const auto ahead = [] { return (ServerTime::CurrentTime() - DateTime::UtcNow()).TotalSeconds(); };
  for (const double seconds : {0.0, 20.0}) {
    Scenes::SetPaused(true);
    Scenes::SetPaused(false);
    ServerTime::IsTimeSynced = false;
    Frames(1, seconds);
    ASSERT_TRUE(WaitUntil([] { return bool(ServerTime::IsTimeSynced); }));
    // The peer's clock is 10 seconds ahead. If the 20 seconds of the long frame were added on top,
    // this would be 30.
    EXPECT_NEAR(ahead(), 10, 1) << seconds;
  }
}

TEST_F(ServerConnectionTest, ARefusedTokenIsRenewedOnce) {
  PacketPeer peer;
  std::optional<CloseReason> answer;
  int asked = 0;
  // Answers at once: an empty answer means that there is a new token, a reason that there is none
  // and why.
  ServerConnection::RenewAccessToken = {kNoOwner, [&](ServerConnection::Reauthorised done) {
                                          ++asked;
                                          done(answer);
                                        }};
  auto refuse = [&](int connections) {
    peer.Close(4002);
    EXPECT_TRUE(WaitUntil([&] { return !end.empty() || peer.Connections() == connections; }));
  };
  Connect(peer);
  refuse(2);  // the token has run out
  ASSERT_TRUE(WaitUntil([&] { return IsLoggedIn(); }));
  // More than a minute after the last renewal the token may be renewed again. The refusal right
  // after this second one ends the connection with 4002, without asking a third time.
  Frames(1, 61);
  refuse(3);  // and again, much later
  EXPECT_EQ(end, "");
  ASSERT_TRUE(WaitUntil([&] { return IsLoggedIn(); }));
  refuse(4);  // the new one is not taken after all
  EXPECT_EQ(end, "4002");
  EXPECT_EQ(asked, 2);

  // A server may also say so in a message.
  Connect(peer);
  // Connect has made the fourth connection, and `end` still holds the last reason, which the next
  // waits would take for a new one.
  end = "";
  connection->AttemptReauthorization();
  EXPECT_TRUE(WaitUntil([&] { return peer.Connections() == 5 && IsLoggedIn(); }));
  // The second request comes straight after the renewal, so it ends the connection with 4000 and
  // does not ask again.
  connection->AttemptReauthorization();
  EXPECT_TRUE(WaitUntil([&] { return end == "4000" && StateNow() == State::Closed; }));
  EXPECT_EQ(asked, 3);

  answer = CloseReason::AccountBanned;
  peer.acknowledges = true;
  Connect(peer);
  end = "";
  refuse(7);
  // The reason given by whoever should renew the token takes the place of the server's 4002.
  EXPECT_EQ(end, "4008");
}

TEST_F(ServerConnectionTest, ASessionTakesItsMessagesWithIt) {
  PacketPeer peer;
  std::string dropped;
  auto buy = [&](const std::string& what) {
    GameServer4X::Send(Server::RequestSquads(), {kNoOwner, [&, what](int id, int) {
                                                   dropped += id == -1 ? what + " " : "";
                                                 }});
  };
  Connect(peer);
  // Holds what needs a login in the queue, so the close finds it unsent.
  connection->LoginComplete = false;
  buy("before");
  GameServer4X::Send(Server::LogoutRequest(), {}, ServerConnection::Login::AnyPlayer);
  peer.Close(4007);
  ASSERT_TRUE(WaitUntil([&] { return end == "4007"; }));
  EXPECT_EQ(dropped, "before ");
  buy("after");

  // Nor does what was meant for the last login disturb the next.
  GameServer4X::Send(Server::SyncClocks(), {kNoOwner, [&] { dropped += "clocks "; }},
                     ServerConnection::Login::NotNeeded);
  peer.Heard();
  Connect(peer);
  // "after" is told as dropped, not sent with the next login. The callback of the clocks is not
  // called at all.
  EXPECT_EQ(dropped, "before after ");
  // The LogoutRequest is for any player, so it outlives the session and goes out behind the new
  // login.
  EXPECT_THAT(Next(peer, 2), ElementsAre("AuthRequest", "LogoutRequest"));
}

TEST_F(ServerConnectionTest, WhatHasEndedStaysSo) {
  PacketPeer peer;
  ServerConnection::Reauthorised renewed;
  ServerConnection::RenewAccessToken = {
      kNoOwner, [&](ServerConnection::Reauthorised done) { renewed = done; }};
  Connect(peer);
  peer.Close(4002);
  ASSERT_TRUE(WaitUntil([&] { return bool(renewed); }));
  NetworkReachabilityDetector::_onSocketConnectivityChanged(true);
  EXPECT_EQ(StateNow(), State::Closed);  // until there is a token
  connection->ForceDisconnect(false);
  ASSERT_TRUE(WaitUntil([&] { return end == "4000"; }));
  // The token arrives after the connection was ended, and neither it nor the return of the network
  // may start an attempt.
  renewed({});
  NetworkReachabilityDetector::_onSocketConnectivityChanged(true);
  Frames(10, 1);
  EXPECT_EQ(StateNow(), State::Closed);
  EXPECT_EQ(peer.Connections(), 1);

  // Nor does it end twice, or come back with the player.
  Connect(peer);
  peer.Heard();
  peer.acknowledges = false;
  // The callback runs when the close tells it of its loss, and so calls for an end within an end.
  // `end` must keep 4007 and not turn into 4000.
  GameServer4X::Send(Server::RequestSquads(),
                     {kNoOwner, [&] { connection->ForceDisconnect(false); }});
  EXPECT_THAT(Next(peer), ElementsAre("RequestSquads"));
  Scenes::SetPaused(true);
  peer.Close(4007);
  ASSERT_TRUE(WaitUntil([&] { return end == "4007"; }));
  DateTime::SetUtcNow(DateTime::UtcNow() + TimeSpan::FromHours(1));
  // Coming back after an hour would connect again if the line had merely been paused.
  Scenes::SetPaused(false);
  Frames(10, 1);
  EXPECT_EQ(end, "4007");
  EXPECT_EQ(StateNow(), State::Closed);
  EXPECT_EQ(peer.Connections(), 2);

  // Nor where the other side takes long to hang up.
  peer.acknowledges = true;
  Connect(peer);
  std::promise<void> silence = peer.FallSilent();
  GameServer4X::Send(Server::RequestSquads());
  Frames(1);
  connection->ForceDisconnect(false);
  // 40 seconds are more than the 35 after which a silent line is given up for a new one. As the
  // disconnect was asked for, it must still end the connection.
  Frames(2, 20);
  silence.set_value();
  ASSERT_TRUE(WaitUntil([&] { return StateNow() == State::Closed; }));
  EXPECT_EQ(end, "4000");
}

TEST_F(ServerConnectionTest, ConnectingAnewLosesNothingThatHasArrived) {
  PacketPeer peer;
  ServerConnection::RenewAccessToken = {kNoOwner,
                                        [](ServerConnection::Reauthorised done) { done({}); }};
  Connect(peer);
  int heard = 0;
  GameServer4X::_onToast += {kNoOwner, [&] {
                               // Breaks the connection from within a handler, while the other two
                               // toasts are still waiting to be handled.
                               if (++heard == 1) connection->AttemptReauthorization();
                             }};
  for (int i = 0; i < 3; ++i) peer.Send(Server::Toast());
  // No frame runs here, so the toasts gather in real time.
  std::this_thread::sleep_for(std::chrono::milliseconds(100));  // all for one frame
  EXPECT_TRUE(WaitUntil([&] { return peer.Connections() == 2 && IsLoggedIn(); }));
  EXPECT_EQ(heard, 3);
}

TEST_F(ServerConnectionTest, TheSocketsLogHasAFileOfItsOwn) {
  ServerConnection::SetupLog();
  PacketPeer peer;
  Connect(peer);
  WebSocketLogger::SetLogFile({});
  std::uintmax_t written = 0;
  // Looks through the whole folder because the test does not rely on the file's name, only on
  // something having been written.
  for (auto& entry : std::filesystem::recursive_directory_iterator(folder / "NetworkLogs")) {
    if (entry.is_regular_file()) written += entry.file_size();
  }
  EXPECT_GT(written, 0u);
}

/// The line goes at any moment, for any reason, while messages go both ways.
TEST_F(ServerConnectionTest, NothingIsLostOrDoneTwiceInAThousandCuts) {
  PacketPeer peer;
  // The seed is fixed and the standard lays down this generator's numbers, so each run draws the
  // same ones. A remainder is used since the standard's distributions may differ between
  // libraries.
  std::minstd_rand random(5);
  auto upTo = [&](int most) { return int(random() % (most + 1)); };
  std::vector<int> told, answered;  // how often, for each request
  GameServer4X::_onToastLogResult +=
      {kNoOwner, [&](const Server::ToastLogResult& result) { ++answered.at(result.start); }};
  auto request = [&] {
    // The number is the request's place in both lists. The peer sends it back as `start`, which
    // ties a result to its request.
    int number = int(told.size());
    told.push_back(0);
    answered.push_back(0);
    // Counts each answer, whether it says handled or lost, and finds its place by index because
    // the list moves as it grows.
    GameServer4X::Send(Server::ToastLogRequest{.start = number},
                       {kNoOwner, [&told, number] { ++told[number]; }});
  };

  Connect(peer);
  for (int cut = 0; cut < 1000; ++cut) {
    for (int i = upTo(4); i > 0; --i) request();
    int frames = upTo(20);
    // Runs exactly that many frames, with short sleeps between them in which the peer can work.
    WaitUntil([&] { return frames-- == 0; });
    switch (upTo(3)) {
      case 0:
        connection->ForceReconnect();
        break;
      case 1:
        peer.Close(1001);
        break;
      // Two of the four draws end here, so about half of the breaks come without a close.
      default:
        peer.Cut();
    }
    // Frames of five seconds shorten the waits before an attempt. The login is not waited for, so
    // the next break may fall into the middle of it.
    WaitUntil([&] { return StateNow() != State::Closed; }, 5);
  }
  EXPECT_TRUE(WaitUntil([&] { return IsLoggedIn() && connection->SendQueueSize() == 0; }));
  EXPECT_TRUE(WaitUntil([&] { return connection->GetClient().NoofPendingAcks() == 0; }));

  EXPECT_GT(told.size(), 1000u);
  // Each request is told of once, be it handled or lost.
  EXPECT_THAT(told, testing::Each(1));
  // A result may be missing when the line went, but must not come twice. The check below makes
  // sure that enough of them came for this to mean something.
  EXPECT_THAT(answered, testing::Each(testing::Le(1)));
  EXPECT_GT(std::count(answered.begin(), answered.end(), 1), 500);
  std::vector<std::string> heard = peer.Heard();
  std::erase_if(heard, [](const std::string& what) { return !what.starts_with("Toast"); });
  // What remains are entries such as "ToastLogRequest 17". With no two alike, no request has
  // reached the server twice.
  EXPECT_EQ(std::set(heard.begin(), heard.end()).size(), heard.size());
}

}  // namespace
