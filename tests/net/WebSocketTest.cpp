/*
 * Runs the socket against a real WebSocket server, plain and over TLS, and checks messages,
 * closing, certificates, logging and the parsing of addresses. Most tests fill in Settings with
 * callbacks that decide how the server behaves, start it, and connect a TestSocket to its Url.
 * What the client saw is then read back as text through Next. Certificates must be trusted before
 * the socket connects, which Trust does by writing a file and naming it in TrustedRoots.
 */
#include "net/websocket/WebSocket.h"

#include <gmock/gmock.h>

#include <asio/io_context.hpp>
#include <asio/post.hpp>
#include <fstream>
#include <future>

#include "TestSocket.h"
#include "engine/frame/FrameLoop.h"
#include "engine/platform/Log.h"
#include "engine/platform/TrustedRoots.h"
#include "net/websocket/SocketThread.h"
#include "net/websocket/WebSocketLogger.h"
#include "world/WebSocketServer.h"

using namespace std::chrono_literals;

namespace {

/// Against a server that somebody else's library runs.
class WebSocketTest : public testing::Test {
 protected:
  ~WebSocketTest() override { ResetProcess(); }

  /// A server that sends every message back.
  static WebSocketServer::Settings Echo() {
    WebSocketServer::Settings settings;
    settings.received = [](const WebSocketServer::Session& session, std::string message,
                           bool isText) {
      // The kind of message is kept, so a test can tell from the echo whether binary and text were
      // mixed up.
      isText ? session->SendText(std::move(message)) : session->Send(std::move(message));
    };
    return settings;
  }

  static void Trust(const Certificate& certificate) {
    std::string file = testing::TempDir() + "trusted.pem";
    // The temporary stream is closed at the end of this statement, so the file is complete before
    // its path is handed on. Each call overwrites the certificate trusted before.
    std::ofstream(file) << certificate.certificate;
    TrustedRoots::additional = file;
  }
};

std::string Pattern(std::size_t length) {
  std::string bytes(length, '\0');
  // Gives characters from '!' to 'y', which are valid UTF-8 and so fit text messages too. The
  // period of 89 shares no factor with powers of two, so a block of such a size that is lost or
  // moved shows up.
  for (std::size_t i = 0; i < length; ++i) bytes[i] = char('!' + i % 89);
  return bytes;
}

TEST_F(WebSocketTest, CarriesMessagesOfEveryLengthBothWays) {
  Certificate certificate = Certificate::Make();
  Trust(certificate);
  for (bool isSecure : {false, true}) {
    for (std::size_t frameSize : {0, 1000}) {
      WebSocketServer::Settings settings = Echo();
      settings.frameSize = frameSize;
      if (isSecure) settings.certificate = certificate;
      WebSocketServer server(std::move(settings));
      TestSocket socket(server.Url());
      socket.Connect(WebSocket::AddressType::IPv4);
      ASSERT_EQ(socket.Next(), "open");
      // 125 and 126 lie on either side of the step from a one-byte length to a two-byte one, 65535
      // and 65536 on either side of the step to eight bytes.
      for (std::size_t length : {0, 1, 125, 126, 4096, 65535, 65536, 1'000'000}) {
        std::string message = Pattern(length);
        socket.Send(ByteBuffer(message));
        socket.SendText(message);
        // Comparing inside ASSERT_TRUE keeps a failure from printing up to a million characters.
        ASSERT_TRUE(socket.Next() == "binary " + message) << length;
        ASSERT_TRUE(socket.Next() == "text " + message) << length;
      }
    }
  }
}

TEST_F(WebSocketTest, TellsTheCodeWithWhichEitherSideCloses) {
  std::promise<std::string> heard;
  auto settings = Echo();
  settings.received = [](const WebSocketServer::Session& session, std::string message, bool) {
    // "4002 Unauthorized" closes with the number 4002 and the text from position 5 on. The order
    // "1001 " needs its trailing space: substr(5) then gives an empty reason, while on four
    // characters it would throw.
    message == "cut" ? session->Cut() : session->Close(std::stoi(message), message.substr(5));
  };
  settings.closed = [&](const WebSocketServer::Session&, int code, std::string reason) {
    heard.set_value(std::to_string(code) + " " + reason);
  };
  WebSocketServer server(std::move(settings));
  auto close = [&](const std::string& order) {
    // A promise can be fulfilled only once, so each connection gets a fresh one.
    heard = {};
    TestSocket socket(server.Url());
    socket.Connect(WebSocket::AddressType::IPv4);
    EXPECT_EQ(socket.Next(), "open");
    order.empty() ? socket.Close(1000, "Closing") : socket.Send(ByteBuffer(order));
    // get blocks until the server's closed callback has reported, so each run ends with both
    // sides' view of the close.
    return socket.Next() + ", heard " + heard.get_future().get();
  };

  // The server hears the client's reason, but its answer carries only the code, so the client
  // tells an empty one.
  EXPECT_EQ(close(""), "close 1000 , heard 1000 Closing");
  EXPECT_EQ(close("4002 Unauthorized"), "close 4002 Unauthorized, heard 4002 Unauthorized");
  EXPECT_EQ(close("1001 "), "close 1001 , heard 1001 ");
  // Without a close frame there is no code to pass on: the client tells 1006 and the server's
  // callback gets 0.
  EXPECT_EQ(close("cut"), "close 1006 Closed, heard 0 ");
}

TEST_F(WebSocketTest, AListenerMayReconnectOrDestroyTheSocket) {
  auto settings = Echo();
  settings.opened = [](const WebSocketServer::Session& session) { session->Close(1001, ""); };
  WebSocketServer server(std::move(settings));
  auto socket = std::make_unique<TestSocket>(server.Url());
  int opened = 0;
  socket->OnOpen += {kNoOwner, [&] { ++opened; }};
  socket->OnClose += {kNoOwner, [&] {
                        // The payload of a control frame may have at most 125 bytes, and the
                        // length is checked even on a closed socket.
                        EXPECT_THROW(socket->SendPing(std::string(126, 'p')), std::length_error);
                        // The first two closes connect again, the third destroys the socket from
                        // inside its own event. The listener must return at once, as the socket it
                        // belongs to is gone, and the empty pointer ends the loop below.
                        if (opened == 3) return socket.reset();
                        socket->Connect(WebSocket::AddressType::IPv4);
                        // The Connect just before is still under way, and a second one is refused
                        // until the socket is closed again.
                        EXPECT_THROW(socket->Connect({}), std::logic_error);
                      }};
  socket->Connect(WebSocket::AddressType::IPv4);
  while (socket) socket->Update();
  EXPECT_EQ(opened, 3);
}

TEST_F(WebSocketTest, PingsAreAnswered) {
  WebSocketServer::Settings settings;
  settings.opened = [](const WebSocketServer::Session& session) { session->Ping("from there"); };
  WebSocketServer server(std::move(settings));
  TestSocket socket(server.Url());
  socket.Connect(WebSocket::AddressType::IPv4);
  EXPECT_EQ(socket.Next(), "open");
  EXPECT_EQ(socket.Next(), "ping from there");
  socket.SendPing("from here");
  EXPECT_EQ(socket.Next(), "pong from here");
}

TEST_F(WebSocketTest, AcceptsOnlyACertificateThatIsTrustedValidAndTheHosts) {
  Certificate good = Certificate::Make(), stranger = Certificate::Make();
  // This certificate and the next are each passed as trusted too, so a lack of trust cannot be
  // what refuses them.
  Certificate old = Certificate::Make("DNS:localhost", 0);
  Certificate other = Certificate::Make("DNS:example.org");
  auto connect = [](const Certificate& certificate, const Certificate& trusted) {
    Trust(trusted);
    WebSocketServer::Settings settings;
    settings.certificate = certificate;
    WebSocketServer server(std::move(settings));
    TestSocket socket(server.Url());
    socket.Connect(WebSocket::AddressType::IPv4);
    return socket.Next();
  };

  EXPECT_EQ(connect(good, good), "open");
  EXPECT_EQ(connect(stranger, good), "error SllHandshake");
  EXPECT_EQ(connect(old, old), "error SllHandshake");
  std::string logged;
  // Listening starts only now, so the logged text belongs to the last refusal and not to the two
  // before it.
  Log::Written += {kNoOwner, [&](const LogLine& line) { logged += line.text; }};
  EXPECT_EQ(connect(other, other), "error SllHandshake");
  EXPECT_THAT(logged, testing::HasSubstr("certificate verify failed"));
}

TEST_F(WebSocketTest, WhatGoesWrongOnItsThreadIsLogged) {
  std::string logged;
  Log::Written += {kNoOwner, [&](const LogLine& line) { logged += line.text; }};
  // The exception is thrown on the socket thread, where no caller could catch it, and must end up
  // in the log instead.
  asio::post(SocketThread::Context(), [] { throw std::runtime_error("lost"); });
  // This socket never connects. It is here for WaitUntil, whose Update calls keep things running
  // until the line is logged.
  TestSocket socket("ws://localhost");
  EXPECT_TRUE(socket.WaitUntil([&] { return !logged.empty(); }));
  EXPECT_EQ(logged, "The socket thread: std::runtime_error: lost");
}

TEST_F(WebSocketTest, TheLogTellsWhatHappensButNotWhatIsSaid) {
  std::string file = testing::TempDir() + "network.txt";
  WebSocketLogger::SetLogFile(file);
  WebSocketServer server(Echo());
  TestSocket socket(server.Url());
  socket.Connect(WebSocket::AddressType::IPv4);
  socket.Next();
  socket.Send(ByteBuffer("token"));
  EXPECT_EQ(socket.Next(), "binary token");
  // Takes the logger off the file before it is read back.
  WebSocketLogger::SetLogFile({});

  std::ifstream input(file);
  std::string log((std::istreambuf_iterator<char>(input)), {});
  EXPECT_THAT(log, testing::HasSubstr("[Debug] Sending Binary packet (length 5)\n"));
  // The five bytes of "token" went out and came back, so neither direction may write contents to
  // the log.
  EXPECT_THAT(log, testing::Not(testing::HasSubstr("token")));
}

TEST(WebSocketUrl, TakesOnlyAddressesOfWebSockets) {
  auto parse = [](const char* text) {
    WebSocketUrl url = WebSocketUrl::Parse(text);
    // Puts all four parts into one text, so that each comparison also covers the defaults: port 80
    // or 443 by scheme, and the path "/".
    return (url.isSecure ? "secure " : "plain ") + url.host + " " + std::to_string(url.port) + " " +
           url.path;
  };
  EXPECT_EQ(parse("ws://host"), "plain host 80 /");
  EXPECT_EQ(parse("wss://host"), "secure host 443 /");
  EXPECT_EQ(parse("wss://host:8443/a%20game"), "secure host 8443 /a%20game");
  // Refused are another scheme, a query, a missing host or scheme, a port that is no number, and a
  // line break, which would begin a header of its own in the upgrade request.
  for (const char* text : {"http://host/", "ws://host/?query", "ws://", "host", "",
                           "ws://host/\r\nCookie: mine", "ws://host:port/"}) {
    EXPECT_THROW(parse(text), std::invalid_argument) << text;
  }
}

}  // namespace
