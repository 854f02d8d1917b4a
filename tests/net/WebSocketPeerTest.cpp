/*
 * Plays the server's side byte by byte to see how the socket treats handshakes and frames that a
 * proper library would not send. RawPeer accepts the connection and sends raw bytes, and
 * TestSocket gives back the resulting events as text. Most tests first go through Open, which
 * takes the "open" event off the queue, so later comparisons start after it. Other tests let the
 * peer stay silent, stop reading or send without end, to check timeouts and limits.
 */
#include <gtest/gtest.h>

#include "RawPeer.h"
#include "TestSocket.h"
#include "engine/frame/FrameLoop.h"
#include "net/websocket/FrameReader.h"

using namespace std::chrono_literals;
using namespace std::string_literals;

namespace {

/// Against a peer that says whatever it likes.
class WebSocketPeerTest : public testing::Test {
 protected:
  ~WebSocketPeerTest() override { ResetProcess(); }

  void Open() {
    socket.Connect(WebSocket::AddressType::IPv4);
    peer.AcceptWebSocket();
    ASSERT_EQ(socket.Next(), "open");
  }

  // The peer must be declared before the socket, whose initializer asks it for its address.
  RawPeer peer;
  TestSocket socket{peer.Url()};
};

TEST_F(WebSocketPeerTest, AsksForTheUpgradeAndChecksTheAnswer) {
  struct Case {
    const char* what;
    std::string wanted, instead;  // in a sound answer
    std::string told;
  };
  const std::string accept = "Sec-WebSocket-Accept: ";
  const Case cases[] = {
      {"sound", "", "", "open"},
      {"other letters and spaces", "Connection: Upgrade", "CONNECTION:  UPGRADE ", "open"},
      {"further headers", accept, "X: 1\r\nX: 2\r\n" + accept, "open"},
      {"older HTTP", "HTTP/1.1", "HTTP/1.0", "error BadHTTPStatus"},
      {"no HTTP", "HTTP/1.1 101", "Hello", "error BadHTTPStatus"},
      {"no upgrade", "101", "200", "error NotSupported"},
      {"no colon", accept, "Nonsense\r\n" + accept, "error BadHTTPHeader"},
      {"no name", accept, ": 1\r\n" + accept, "error BadHTTPHeader"},
      {"wrong key", accept, accept + "A", "error BadHTTPHeader"},
      {"no key", accept, "Accept: ", "error BadHTTPHeader"},
      {"other protocol", "chat", "CHAT", "error BadHTTPHeader"},
      {"two connections", "Connection", "Connection: Upgrade\r\nConnection", "error BadHTTPHeader"},
  };
  for (const Case& c : cases) {
    socket.Connect(WebSocket::AddressType::IPv4);
    std::string answer = RawPeer::AnswerTo(peer.Accept());
    // Only the first match is replaced: for "no upgrade" the status 101 becomes 200. An empty
    // wanted is found at position 0 and replaces nothing, which leaves the sound answer as it is.
    peer.Send(answer.replace(answer.find(c.wanted), c.wanted.size(), c.instead));
    EXPECT_EQ(socket.Next(), c.told) << c.what;
    // A refused handshake ends in Closed with no close event. An opened connection has to be ended
    // here, because the same socket connects again for the next case.
    if (socket.ConnectionState() != WebSocket::State::Closed) {
      peer.Close();
      EXPECT_EQ(socket.Next(), "close 1006 Closed");
    }
  }
}

TEST_F(WebSocketPeerTest, GivesUpAnAnswerWithoutEnd) {
  socket.Connect(WebSocket::AddressType::IPv4);
  peer.Accept();
  peer.Send("HTTP/1.1 101 Switching Protocols\r\n");
  // The blank line that ends the headers never comes. The loop stops when Send reports that
  // nothing more was taken.
  while (peer.Send("X: and so on\r\n")) {
  }
  EXPECT_EQ(socket.Next(), "error BadHTTPHeader");
}

TEST_F(WebSocketPeerTest, EveryRuleOfTheFramesHolds) {
  struct Case {
    const char* what;
    std::string bytes, told;
  };
  const std::string end = "close 1006 Closed", bad = "error BadFrame, close 1006 BadFrame";
  // The first byte of a frame holds the final bit 0x80 and the opcode, the second the mask bit
  // 0x80 and the length, where 0x7E announces two further length bytes and 0x7F eight. In
  // "masked", the mask 1 2 3 4 turns "Igohn" back into "Hello": 'I' ^ 1 is 'H', 'g' ^ 2 is 'e'.
  // "more than memory holds" announces 0x04000001 bytes, one more than 64 MiB. Texts with a zero
  // byte need the s suffix, or they would end at that byte.
  const Case cases[] = {
      {"nothing", "", end},
      {"empty message", "\x82\0"s, "binary , " + end},
      {"text", "\x81\5Hello", "text Hello, " + end},
      {"masked", "\x81\x85\1\2\3\4Igohn", "text Hello, " + end},
      {"longer length than needed", "\x82\x7E\0\2ab"s, "binary ab, " + end},
      {"in parts", "\1\2ab\0\2cd\x80\1e"s, "text abcde, " + end},
      {"ping between parts", "\2\2ab\x89\1p\x80\1c", "ping p, binary abc, " + end},
      {"reserved bit 1", "\xC2\0"s, bad},
      {"reserved bit 2", "\xA2\0"s, bad},
      {"reserved bit 3", "\x92\0"s, bad},
      {"unknown data", "\x83\0"s, bad},
      {"unknown control", "\x8B\0"s, bad},
      {"ping in parts", "\x09\1p", bad},
      {"long ping", "\x89\x7E\0\x7E"s + std::string(126, 'p'), bad},
      {"half a close code", "\x88\1a", bad},
      {"continues nothing", "\x80\1a", bad},
      {"message within a message", "\2\1a\x82\1b", bad},
      {"negative length", "\x82\x7F\x80\0\0\0\0\0\0\1"s, bad},
      {"more than memory holds", "\x82\x7F\0\0\0\0\4\0\0\1"s, bad},
      {"not UTF-8", "\x81\2\xC3\x28", bad},
      {"half a surrogate", "\x81\3\xED\xA0\x80", bad},
      {"breaks off in a header", "\x82", bad},
      {"breaks off in a payload", "\x82\2a", bad},
      {"breaks off between parts", "\2\1a", bad},
      {"close without a code", "\x88\0\x82\0"s, "close 1000 "},
      {"close reason cut within a letter", "\x88\4\x03\xE9z\xC3", "close 1001 z"},
  };
  for (std::size_t step : {1, 1000}) {  // byte by byte, and all at once
    for (const Case& c : cases) {
      Open();
      for (std::size_t i = 0; i < c.bytes.size(); i += step) peer.Send(c.bytes.substr(i, step));
      // Ending the stream shows whether a frame or message was left incomplete: between messages
      // it is told as Closed, in the middle of one as BadFrame.
      peer.FinishSending();
      EXPECT_EQ(socket.RestOfConnection(), c.told) << c.what << ", " << step << " at a time";
      peer.Close();
    }
  }
}

TEST_F(WebSocketPeerTest, AnswersPingAndCloseWithWhatTheyBring) {
  Open();
  peer.Send("\x89\3abc\x88\2\x0F\xA2");
  auto frame = [this](std::size_t length) {
    // The client masks its frames, so four mask bytes stand between header and payload. The
    // declarators are evaluated from left to right, which keeps the reads in that order.
    std::string header = peer.Read(2), mask = peer.Read(4), payload = peer.Read(length);
    for (std::size_t i = 0; i < payload.size(); ++i) payload[i] ^= mask[i % 4];
    return header + payload;
  };
  // The literal is split because a, b and c are hex digits and would otherwise be read as part of
  // \x83. That byte is the mask bit plus the length 3.
  EXPECT_EQ(frame(3),
            "\x8A\x83"
            "abc");
  // The close code comes back unchanged: 0x0FA2 is 4002.
  EXPECT_EQ(frame(2), "\x88\x82\x0F\xA2");
  EXPECT_EQ(socket.RestOfConnection(), "ping abc, close 4002 ");
}

TEST_F(WebSocketPeerTest, TellsWhetherAFrameWasWritten) {
  std::string written;
  WebSocket::Completion note(&socket, [&](bool done) { written += done ? "yes " : "no "; });
  socket.Connect(WebSocket::AddressType::IPv4);
  // A frame that cannot go out still gets its completion, with false, both before the connection
  // is open and after Close.
  socket.SendPing("too early", note);
  peer.AcceptWebSocket();
  EXPECT_EQ(socket.Next(), "open");
  socket.Send(ByteBuffer("message"), note);
  EXPECT_TRUE(socket.WaitUntil([&] { return written == "no yes "; })) << written;
  socket.Close(1000, "");
  socket.SendText("too late", note);
  EXPECT_TRUE(socket.WaitUntil([&] { return written == "no yes no "; })) << written;
}

TEST_F(WebSocketPeerTest, WaitsOnlySoLongForASilentPeer) {
  WebSocket::ConnectTimeout = 50ms;
  socket.Connect(WebSocket::AddressType::IPv4);
  // The peer has not accepted or answered anything, so the wait runs out before there is a status
  // line.
  EXPECT_EQ(socket.Next(), "error BadHTTPStatus");

  WebSocket::ConnectTimeout = 10s;
  WebSocket::CloseTimeout = 50ms;
  // Takes the abandoned connection out of the queue, otherwise Open would answer that one instead
  // of the new attempt.
  peer.Accept();  // the first attempt
  Open();
  socket.Close(1000, "Closing");
  // The peer never answers the close, so after the timeout the socket tells the code and reason it
  // was itself closed with.
  EXPECT_EQ(socket.Next(), "close 1000 Closing");
}

TEST_F(WebSocketPeerTest, GivesUpAPeerThatDoesNotRead) {
  Open();
  int refused = 0;
  WebSocket::Completion count(&socket, [&](bool written) { refused += !written; });
  for (int i = 0; i < 100; ++i) socket.Send(ByteBuffer(std::string(1 << 20, 'x')), count);
  EXPECT_EQ(socket.RestOfConnection(), "error CantWrite, close 1006 CantWrite");
  // Messages still waiting when the connection is given up must be completed too, with false, and
  // here they are more than half of the 100.
  EXPECT_GT(refused, 50);
}

/// A mebibyte as one frame of a binary message.
std::string Mebibyte(char opcodeAndFinal) {
  // 0x7F announces an eight-byte length, and the bytes that follow make 0x100000, which is 1 <<
  // 20. With its ten header bytes the frame has 1'048'586 bytes.
  return opcodeAndFinal + "\x7F\0\0\0\0\0\x10\0\0"s + std::string(1 << 20, 'x');
}

TEST_F(WebSocketPeerTest, RefusesAMessageThatNeverEnds) {
  Open();
  // Opcode 2 without the final bit starts a binary message, and each '\0' frame continues it
  // without ending it. Each frame is acceptable by itself, so the limit has to apply to the sum of
  // the parts.
  peer.Send(Mebibyte('\2'));
  while (peer.Send(Mebibyte('\0')) > 0) {
  }
  EXPECT_EQ(socket.RestOfConnection(), "error BadFrame, close 1006 BadFrame");
}

TEST_F(WebSocketPeerTest, ReadsNoMoreThanTheFrameTakes) {
  Open();
  std::size_t sent = 0, message = Mebibyte('\x82').size();
  // Nothing calls Update here, so the socket must stop reading at some point and a Send comes back
  // short after 200 ms. The short part is still added to sent, and the limit of 100 messages fails
  // the test if reading never stops.
  for (std::size_t part = message; part == message; sent += part) {
    ASSERT_LT(sent, 100 * message);
    part = peer.Send(Mebibyte('\x82'), 200ms);
  }
  socket.Update();
  // Sends the rest of the frame that was cut. If 3.5 messages had gone out, the remainder would be
  // the half already sent, and 3 + 1 messages must arrive.
  peer.Send(Mebibyte('\x82').substr(sent % message));
  EXPECT_TRUE(socket.WaitUntil([&] { return socket.told.size() == sent / message + 1; }));
}

TEST_F(WebSocketPeerTest, FallsBackToIPv6OnlyWhereIPv4CannotServe) {
  RawPeer other(RawPeer::Address::IPv6);
  TestSocket ipv6(other.Url());
  // The peer listens on IPv6 alone, so asking for IPv4 must still reach it.
  ipv6.Connect(WebSocket::AddressType::IPv4);
  other.AcceptWebSocket();
  EXPECT_EQ(ipv6.Next(), "open");

  std::string url = RawPeer().Url();  // nobody listens there any more
  TestSocket refused(url);
  refused.Connect(WebSocket::AddressType::IPv4);
  EXPECT_EQ(refused.Next(), "error InitialConnect");
}

}  // namespace
