#include "protocol/WireReader.h"

#include <algorithm>
#include <bit>

#include "protocol/Body.h"

namespace {

// Empty records cost their sender two bytes each, and us some hundred. Real messages stay far
// below.
constexpr std::int64_t kMemoryPerByte = 64;
constexpr std::int64_t kMemoryAtLeast = 1 << 20;

bool IsAscii(std::string_view text) {
  const char* at = text.data();
  const char* const end = at + text.size();
  std::uint64_t seen = 0;
  for (; end - at >= 8; at += 8) {
    std::uint64_t eight;
    std::memcpy(&eight, at, 8);
    seen |= eight;
  }
  for (; at != end; ++at) seen |= static_cast<unsigned char>(*at) & 0x80u;
  return (seen & 0x8080808080808080u) == 0;
}

// The length of the character that starts here, or 0 when it is no valid UTF-8.
int CharacterLength(std::string_view text) {
  const auto byte = [&](std::size_t i) {
    return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u;
  };
  const auto follows = [&](std::size_t i) { return (byte(i) & 0xC0) == 0x80; };
  if (byte(0) < 0x80) return 1;
  if (byte(0) < 0xC2) return 0;
  if (byte(0) < 0xE0) return follows(1) ? 2 : 0;
  const unsigned second = byte(0) << 8 | byte(1);
  if (byte(0) < 0xF0) {
    const bool overlong = second < 0xE0A0, surrogate = second >= 0xEDA0 && second < 0xEE00;
    return follows(1) && follows(2) && !overlong && !surrogate ? 3 : 0;
  }
  const bool inRange = second >= 0xF090 && second < 0xF490;
  return follows(1) && follows(2) && follows(3) && inRange ? 4 : 0;
}

bool IsUtf8(std::string_view text) {
  if (IsAscii(text)) return true;
  while (!text.empty()) {
    const int length = CharacterLength(text);
    if (length == 0) return false;
    text.remove_prefix(length);
  }
  return true;
}

const char* Describe(ProtocolError::Fault fault) {
  switch (fault) {
    case ProtocolError::Fault::Truncated:
      return "the body ends inside a field";
    case ProtocolError::Fault::Overlong:
      return "a number does not end";
    case ProtocolError::Fault::WireType:
      return "a field has the wrong wire type";
    case ProtocolError::Fault::Enumeration:
      return "no member of the enumeration";
    case ProtocolError::Fault::Text:
      return "a text is not UTF-8";
    case ProtocolError::Fault::Nesting:
      return "records are nested too deeply";
    case ProtocolError::Fault::Size:
      return "too many records for the size of the body";
  }
  return "";
}

}  // namespace

WireReader::WireReader(std::string_view body)
    : at_(body.data()),
      end_(at_ + body.size()),
      field_(at_),
      memory_(kMemoryAtLeast + kMemoryPerByte * static_cast<std::int64_t>(body.size())),
      begin_(at_) {}

// Without branches that depend on the length: most long numbers are hashes and times.
std::uint64_t WireReader::LongVarint() {
  if (end_ - at_ < 8) return protozero::decode_varint(&at_, end_);
  std::uint64_t bytes;
  std::memcpy(&bytes, at_, 8);
  const std::uint64_t last = ~bytes & 0x8080808080808080u;
  if (last == 0) return protozero::decode_varint(&at_, end_);
  at_ += (std::countr_zero(last) + 1) / 8;
  bytes &= (last ^ (last - 1)) & 0x7F7F7F7F7F7F7F7Fu;
  bytes = (bytes & 0x007F007F007F007Fu) | (bytes & 0x7F007F007F007F00u) >> 1;
  bytes = (bytes & 0x00003FFF00003FFFu) | (bytes & 0x3FFF00003FFF0000u) >> 2;
  return (bytes & 0x0FFFFFFFu) | (bytes & 0x0FFFFFFF00000000u) >> 4;
}

std::size_t WireReader::CountRun(std::size_t elementSize) const {
  const std::size_t tagSize = at_ - field_;
  std::size_t count = 0;
  const char* at = at_;
  do {
    const std::uint64_t size = protozero::decode_varint(&at, end_);
    if (size > static_cast<std::uint64_t>(end_ - at)) Fail(ProtocolError::Fault::Truncated);
    at += size;
    ++count;
  } while (IsNext(at, field_, tagSize) && (at += tagSize));
  if (count * elementSize > static_cast<std::uint64_t>(memory_)) Fail(ProtocolError::Fault::Size);
  return count;
}

std::string_view WireReader::Bytes() {
  const std::uint64_t size = Varint();
  if (size > static_cast<std::uint64_t>(end_ - at_)) Fail(ProtocolError::Fault::Truncated);
  const char* const bytes = at_;
  at_ += size;
  return {bytes, size};
}

void WireReader::Text(std::string& text) {
  const std::string_view bytes = Bytes();
  if (!IsUtf8(bytes)) Fail(ProtocolError::Fault::Text);
  text.assign(bytes);
}

const char* WireReader::Enter(std::size_t memory) {
  const std::string_view inside = Bytes();
  if (depth_ == kDeepest) Fail(ProtocolError::Fault::Nesting);
  memory_ -= memory;
  if (memory_ < 0) Fail(ProtocolError::Fault::Size);
  path_[depth_++] = tag_;
  at_ = inside.data();
  return std::exchange(end_, at_ + inside.size());
}

void WireReader::Unknown(std::initializer_list<std::uint16_t> known,
                         OptionalRecord<std::string>& unknown) {
  const std::uint32_t number = tag_ >> 3;
  const bool isKnown = std::find(known.begin(), known.end(), number) != known.end();
  if (isKnown || number == 0) Fail(ProtocolError::Fault::WireType);
  switch (tag_ & 7) {
    case 0:
      Varint();
      break;
    case 1:
      Skip(8);
      break;
    case 2:
      Bytes();
      break;
    case 5:
      Skip(4);
      break;
    default:
      Fail(ProtocolError::Fault::WireType);
  }
  (unknown ? *unknown : unknown.emplace()).append(field_, at_);
}

void WireReader::Skip(std::ptrdiff_t size) {
  if (end_ - at_ < size) Fail(ProtocolError::Fault::Truncated);
  at_ += size;
}

void WireReader::Fail(ProtocolError::Fault fault) const {
  std::string text = Describe(fault);
  text += " at byte " + std::to_string(field_ - begin_) + ", field ";
  for (int i = 0; i < depth_; ++i) text += std::to_string(path_[i] >> 3) + ".";
  throw ProtocolError(fault, text + std::to_string(tag_ >> 3));
}

void detail::ReadBody(std::string_view body, void* record, void (*read)(void*, WireReader&)) {
  WireReader in(body);
  try {
    read(record, in);
  } catch (const protozero::end_of_buffer_exception&) {
    in.Fail(ProtocolError::Fault::Truncated);
  } catch (const protozero::varint_too_long_exception&) {
    in.Fail(ProtocolError::Fault::Overlong);
  }
}
