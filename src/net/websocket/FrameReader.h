#pragma once

#include <array>
#include <optional>
#include <span>

#include "net/websocket/Frame.h"
#include "protocol/ByteBuffer.h"

/// Turns the bytes that a peer sends, however they are cut, into whole messages and control frames.
///
///   reader.Received(socket.Read(reader.Room()));
///   while (auto message = reader.Next()) ...
///
/// The bulk of a large message is read straight into the buffer that is handed over.
class FrameReader {
 public:
  /// Far beyond what a server sends. A longer message is refused before it is stored.
  static constexpr std::size_t kLargestMessage = 64 << 20;

  struct Message {
    Opcode opcode = Opcode::Binary;  // never Continuation
    ByteBuffer payload;
  };

  /// Where the next bytes belong. Ask when Next has nothing more.
  std::span<char> Room();
  void Received(std::size_t count);

  /// The next message or control frame, once it is complete. Throws BadFrame when the peer breaks a
  /// rule; nothing more can be read then.
  std::optional<Message> Next();

  /// All that was received belongs to complete messages.
  bool IsBetweenMessages() const { return Waiting().empty() && !message_; }

 private:
  struct Header;

  std::string_view Waiting() const { return {cache_.data() + begin_, end_ - begin_}; }
  bool ReadsPayloadDirectly() const { return missing_ >= cache_.size(); }

  std::optional<Header> ReadHeader() const;
  Message TakeControlFrame(const Header& header);
  void BeginDataFrame(const Header& header);
  void TakePayload();
  Message TakeMessage();

  std::array<char, 4096> cache_;
  std::size_t begin_ = 0, end_ = 0;  // what of the cache is still to be used

  std::optional<Message> message_;  // in progress
  bool inFrame_ = false;            // of that message
  bool final_ = false;
  std::size_t frameStart_ = 0;  // where in the message the frame began
  std::size_t missing_ = 0;     // what the frame has yet to bring
  std::uint32_t maskKey_ = 0;
};
