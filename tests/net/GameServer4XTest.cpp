/*
 * Checks what the game makes of a server's packets and of its own logins. A test connects to a
 * PacketPeer in process, has it send something and reads back what the game returned, such as an
 * acknowledgement with status 0 for handled or 1 for refused. The peer hears on its own thread,
 * while the game moves on only in the frames that WaitUntil and Next run, so a result needs frames
 * before it is looked at. Next returns whatever has gathered, which is why a test first clears the
 * login away with Heard.
 */
#include "net/GameServer4X.h"

#include <gmock/gmock.h>

#include "ConnectionTest.h"
#include "core/LoadingScreen.h"
#include "engine/platform/Files.h"
#include "engine/platform/TrustedRoots.h"
#include "protocol/Definitions.h"
#include "protocol/Toasts.h"
#include "saving/PropertyStore.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class GameServer4XTest : public ConnectionTest {};

TEST_F(GameServer4XTest, KeepsASessionOverPlainAndSecureConnections) {
  Certificate certificate = Certificate::Make();
  Files::Write(folder / "trusted.pem", certificate.certificate);
  TrustedRoots::additional = folder / "trusted.pem";
  for (bool isSecure : {false, true}) {
    PacketPeer peer(isSecure ? std::optional(certificate) : std::nullopt);
    Connect(peer);
    ServerTime::RequestServerClockSync();
    // The flag must go down before the next frame, so that only an answer to come can raise it
    // again.
    ServerTime::IsTimeSynced = false;
    EXPECT_TRUE(WaitUntil([] { return bool(ServerTime::IsTimeSynced); }));
    TimeSpan ahead = ServerTime::CurrentTime() - DateTime::UtcNow();
    // The peer answers with the client's time plus 10,000 ms, so the game's idea of server time
    // runs ten seconds ahead. The tolerance of one second covers the way there and back.
    EXPECT_NEAR(ahead.TotalMilliseconds(), 10'000, 1000);

    int answered = 0;
    GameServer4X::Send(Server::ToastLogRequest(), {kNoOwner, [&] { ++answered; }});
    EXPECT_TRUE(WaitUntil([&] { return answered == 1; }));
    connection->ForceDisconnect(true);
    // The peer is new in each pass, so the first connection counts 1 and the one after the forced
    // break 2. Frames of 0.1 seconds let the wait before the new attempt go by.
    EXPECT_TRUE(WaitUntil([&] { return peer.Connections() == 2 && IsLoggedIn(); }, 0.1));
    connection->ForceDisconnect(false);
    EXPECT_TRUE(WaitUntil([&] { return end == "4000"; }));
  }
}

TEST_F(GameServer4XTest, TellsTheServerWhatBecameOfItsMessages) {
  PacketPeer peer;
  Connect(peer);
  peer.Heard();
  std::string heard;
  GameServer4X::_onToast += {kNoOwner, [&] { heard += "first "; }};
  GameServer4X::_onToast += {kNoOwner, [&](const Server::Toast& toast) {
                               if (toast.resources.empty())
                                 throw std::runtime_error("no resources");
                             }};
  GameServer4X::_onToast += {kNoOwner, [&] { heard += "last "; }};

  // One resource keeps the second handler from throwing, so that the packet counts as handled and
  // number 5 comes back with status 0.
  peer.Send(Server::Toast{.resources = {{}}}, 5);
  EXPECT_THAT(Next(peer), ElementsAre("ack 5: 0"));
  EXPECT_EQ(heard, "first last ");
  int received = connection->GetClient().TotalBytesReceived();

  // Without resources the second handler throws. That ends the round of handlers, so "last" is
  // missing from what was heard, and the acknowledgement carries status 1.
  peer.Send(Server::Toast(), 6);
  EXPECT_THAT(Next(peer), ElementsAre("ack 6: 1"));
  EXPECT_EQ(heard, "first last first ");
  EXPECT_THAT(logged.back(), HasSubstr("Toast: std::runtime_error: no resources"));

  // What it should not send costs a developer no report.
  logged.clear();
  peer.Send(Server::AuthRequest(), 7);
  EXPECT_THAT(Next(peer), ElementsAre("ack 7: 1"));
  // The second word is 0x11, or 17: the lowest bit asks for an acknowledgement and 17 >> 1 gives
  // number 8. The length is spelled out because the zero bytes would end a C string.
  peer.SendRaw(std::string("\1\0\0\0\x11\0\0\0", 8));
  EXPECT_THAT(Next(peer), ElementsAre("ack 8: 1"));
  EXPECT_THAT(logged, ElementsAre());
  // The count still stands where it did after message 5: the refused messages 6, 7 and 8 have not
  // added to it.
  EXPECT_EQ(connection->GetClient().TotalBytesReceived(), received);

  peer.SendRaw("short");
  peer.SendRaw(std::string(9, '\0'));
  peer.Send(Server::Toast());
  // Packets arrive in order, so the answer to this last one shows that the three before it were
  // dealt with and brought nothing back. The toast fails in its handler too, but has no number and
  // so gets no acknowledgement.
  peer.Send(Server::NotifyGameDefinitionsReloaded());
  EXPECT_THAT(Next(peer), ElementsAre("RequestGameDefinitions"));
}

TEST_F(GameServer4XTest, ASessionBeginsWhenTheAccountIsKnown) {
  PacketPeer peer;
  Connect(peer);
  peer.Heard();
  GameServer4X::Authorised done;
  int begun = 0;
  GameServer4X::_onAuthorised += {kNoOwner, [&] { ++begun; }};
  // Keeps the callback instead of calling it, so that the test decides when the account is known.
  // The acknowledgement of the AuthResponse waits for that call.
  GameServer4X::AuthoriseAccount = {
      kNoOwner, [&](const Server::AuthResponse&, GameServer4X::Authorised later) { done = later; }};
  for (int status : {0, 1}) {
    done = {};
    peer.Send(Server::AuthResponse{.status = status, .accountType = Server::AccountType::Guest}, 3);
    EXPECT_TRUE(WaitUntil([&] { return bool(done); }));
    // With status 0 nothing has begun until done is called, which makes it 1. With status 1 it is
    // still 1 from the first pass and stays so: such a response is acknowledged but begins no
    // session.
    EXPECT_EQ(begun, status);
    done(Server::AccountType::Guest);
    EXPECT_THAT(Next(peer), ElementsAre("ack 3: 0"));
    EXPECT_EQ(begun, 1);
  }
}

TEST_F(GameServer4XTest, ALateLoginIsNotThatOfTheNextConnection) {
  PacketPeer peer;
  Connect(peer);
  GameServer4X::Authorised done;
  int begun = 0;
  GameServer4X::_onAuthorised += {kNoOwner, [&] { ++begun; }};
  GameServer4X::AuthoriseAccount = {
      kNoOwner, [&](const Server::AuthResponse&, GameServer4X::Authorised later) { done = later; }};
  peer.Send(Server::AuthResponse{.accountType = Server::AccountType::Guest}, 3);
  ASSERT_TRUE(WaitUntil([&] { return bool(done); }));
  peer.Cut();
  ASSERT_TRUE(WaitUntil([&] { return peer.Connections() == 2 && IsLoggedIn(); }, 0.1));
  peer.Heard();
  // The callback belongs to the connection that was cut. It must neither begin a session on the
  // new one nor acknowledge number 3 there; the LogoutRequest after it marks the point up to which
  // the peer would have heard of that.
  done(Server::AccountType::Guest);
  GameServer4X::Send(Server::LogoutRequest());
  EXPECT_THAT(Next(peer), ElementsAre("LogoutRequest"));  // and no acknowledgement
  EXPECT_EQ(begun, 0);
}

TEST_F(GameServer4XTest, ThePlayersDataMovesTheLoadingBar) {
  struct Page : LoadingScreen {
    explicit Page(std::string& order) : order(order) {}
    // Writes into the same string as the handler of the definitions, so that the text shows which
    // came first: the bar moves to 0.3 before the handlers run.
    void BumpProgress(float fraction) override { order += ToText(fraction) + " "; }
    std::string& order;
  };
  std::string order;
  LoadingScreen::Current = std::make_shared<Page>(order);
  GameServer4X::_onUpdateGameDefinitions += {kNoOwner, [&] { order += "definitions"; }};
  PacketPeer peer;
  Connect(peer);
  peer.Send(Server::UpdateGameDefinitions());
  EXPECT_TRUE(WaitUntil([&] { return order == "0.3 definitions"; })) << order;
}

TEST_F(GameServer4XTest, RemembersTheServer) {
  EXPECT_EQ(GameServer4X::LastUsedServerURL, "");
  GameServer4X::Instance->Connect("ws://localhost:1", "Veshmoor");
  GameServer4X::Instance->Connect("ws://localhost:3", "Refused");  // while the first is there
  EXPECT_EQ(GameServer4X::LastUsedServerURL, "ws://localhost:1");
  connection->ForceDisconnect(false);
  // With the first connection ended the address is taken, while an empty name leaves the known one
  // as it was.
  GameServer4X::Instance->Connect("ws://localhost:2", "");
  EXPECT_EQ(*GameServer4X::ServerName, "Veshmoor");
  EXPECT_EQ(GameServer4X::GetFakeObjectID(), "1");
  EXPECT_EQ(GameServer4X::GetFakeObjectID(), "2");
  Restart();
  EXPECT_FALSE(GameServer4X::Connection());
  Start();
  // After the restart the address can only come from what was stored, and it is the last one
  // accepted, not the first.
  PropertyStore::Load();
  EXPECT_EQ(GameServer4X::LastUsedServerURL, "ws://localhost:2");
}

}  // namespace
