/*
 * Cuts received bytes into frames and joins data frames into messages. Bytes land in a small
 * cache, from which Next parses headers and copies payload; while a frame lacks at least a cache's
 * worth, Room and Received bypass the cache and fill the message itself. This keeps the order of
 * bytes because Next leaves the cache empty whenever payload is missing, so Next must be drained
 * before each call of Room. The unfinished message outlives the calls, and control frames may come
 * between its fragments.
 */
#include "net/websocket/FrameReader.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "net/websocket/Utf8.h"
#include "net/websocket/WebSocketException.h"

struct FrameReader::Header {
  Opcode opcode;
  bool final;
  std::size_t size;  // of the header itself
  std::uint64_t length;
  std::uint32_t maskKey;  // 0 changes nothing

  bool IsControl() const { return opcode >= Opcode::Close; }
};

namespace {

void Require(bool rule) {
  if (!rule) throw WebSocketException(WebSocketException::ErrorType::BadFrame);
}

bool IsKnown(Opcode opcode) {
  return opcode <= Opcode::Binary || (opcode >= Opcode::Close && opcode <= Opcode::Pong);
}

}  // namespace

std::span<char> FrameReader::Room() {
  if (ReadsPayloadDirectly()) return {message_->payload.Room(missing_), missing_};
  // Moves the unread bytes to the front so that the free space is one piece. A drained Next leaves
  // at most an incomplete header or control frame, less than 131 bytes, so some space is always
  // left.
  std::memmove(cache_.data(), cache_.data() + begin_, end_ - begin_);
  end_ -= std::exchange(begin_, 0);
  return std::span(cache_).subspan(end_);
}

void FrameReader::Received(std::size_t count) {
  if (ReadsPayloadDirectly()) {
    message_->payload.EndAt(message_->payload.Room(count) + count);
    missing_ -= count;
  } else {
    end_ += count;
  }
}

std::optional<FrameReader::Message> FrameReader::Next() {
  while (true) {
    if (!inFrame_) {
      std::optional<Header> header = ReadHeader();
      if (!header) return {};
      if (header->IsControl()) return TakeControlFrame(*header);
      BeginDataFrame(*header);
    }
    TakePayload();
    // The frame stays open, and the next call goes on with its payload instead of looking for a
    // header.
    if (missing_ > 0) return {};
    inFrame_ = false;
    ByteBuffer& payload = message_->payload;
    // Each fragment has its own key, which starts at the fragment's first byte; what earlier
    // frames brought is unmasked already.
    if (maskKey_) ApplyMask(payload.data() + frameStart_, payload.size() - frameStart_, maskKey_);
    if (final_) return TakeMessage();
  }
}

/// None while the header, or anything of a control frame, has yet to come.
std::optional<FrameReader::Header> FrameReader::ReadHeader() const {
  std::string_view bytes = Waiting();
  if (bytes.size() < 2) return {};
  auto first = std::uint8_t(bytes[0]), second = std::uint8_t(bytes[1]);
  bool masked = second & 0x80;
  Header header{.opcode = Opcode(first & 0x0F),
                .final = (first & 0x80) != 0,
                .size = 2,
                .length = second & 0x7Fu,
                .maskKey = 0};

  Require((first & 0x70) == 0);  // the reserved bits
  Require(IsKnown(header.opcode));
  if (header.IsControl()) {
    Require(header.final && header.length <= kLargestControlPayload);
    Require(header.opcode != Opcode::Close || header.length != 1);  // half a close code
  } else {
    // A continuation needs a message in progress, and a new message may not begin inside another.
    Require((header.opcode == Opcode::Continuation) == message_.has_value());
  }

  std::size_t lengthBytes = header.length == 126 ? 2 : header.length == 127 ? 8 : 0;
  header.size += lengthBytes + (masked ? sizeof header.maskKey : 0);
  // Nothing has been consumed yet, so a later call parses the same header again from its start.
  if (bytes.size() < header.size) return {};
  if (lengthBytes == 2) header.length = ReadBigEndian<std::uint16_t>(&bytes[2]);
  if (lengthBytes == 8) header.length = ReadBigEndian<std::uint64_t>(&bytes[2]);
  if (masked) std::memcpy(&header.maskKey, &bytes[2 + lengthBytes], sizeof header.maskKey);
  if (header.IsControl() && bytes.size() < header.size + header.length) return {};
  return header;
}

FrameReader::Message FrameReader::TakeControlFrame(const Header& header) {
  Message frame{header.opcode, {}};
  frame.payload.Append(Waiting().substr(header.size, header.length));
  ApplyMask(frame.payload.data(), frame.payload.size(), header.maskKey);
  begin_ += header.size + header.length;
  return frame;
}

void FrameReader::BeginDataFrame(const Header& header) {
  if (!message_) message_ = Message{header.opcode, {}};
  frameStart_ = message_->payload.size();
  // Compared by subtraction, since adding a 64-bit length could overflow. Earlier frames passed
  // this check, so frameStart_ is never above the limit: after 60 MiB, a frame of 5 MiB is
  // refused.
  Require(header.length <= kLargestMessage - frameStart_);
  begin_ += header.size;
  missing_ = header.length;
  maskKey_ = header.maskKey;
  final_ = header.final;
  inFrame_ = true;
}

void FrameReader::TakePayload() {
  std::string_view part = Waiting().substr(0, missing_);
  message_->payload.Room(missing_);  // all at once
  message_->payload.Append(part);
  begin_ += part.size();
  missing_ -= part.size();
}

FrameReader::Message FrameReader::TakeMessage() {
  Message message = std::move(*message_);
  message_.reset();
  // Checked on the whole message only, because a character may be split between two fragments.
  Require(message.opcode != Opcode::Text || IsUtf8(message.payload));
  return message;
}
