/*
 * Decodes one message body by passing a pointer through it, where each reading method returns the
 * place behind what it has read. ReadBody makes a reader for the whole body and hands it to the
 * type's read function; nested records narrow `end_` and widen it again afterwards. `field_` must
 * stand at the tag of the current field, because tag lengths, kept unknown fields and error
 * messages are all worked out from it. Errors leave as exceptions, so no method returns a failure.
 */
#include "protocol/WireReader.h"

#include <algorithm>
#include <bit>

#include "protocol/Body.h"

namespace {

// Empty records cost their sender two bytes each, and us some hundred. Real messages stay far
// below.
constexpr std::int64_t kMemoryPerByte = 64;
// Gives a short body room for records that are large compared with its few bytes.
constexpr std::int64_t kMemoryAtLeast = 1 << 20;

// Gathers the bits of all bytes and tests the high ones once at the end, without a branch for each
// byte. The last one to seven bytes go into the lowest byte of `seen`, which the mask covers too.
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

// The length of the character that starts here; 0 at the end and where it is no valid UTF-8.
int CharacterLength(std::string_view text) {
  // Bytes past the end read as 0, which is no continuation byte, so a character that is cut off
  // gives 0.
  if (text.empty()) return 0;
  const auto byte = [&](std::size_t i) {
    return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u;
  };
  const auto follows = [&](std::size_t i) { return (byte(i) & 0xC0) == 0x80; };
  if (byte(0) < 0x80) return 1;
  // 0x80 to 0xBF only continue a character, and 0xC0 and 0xC1 could only start overlong forms.
  if (byte(0) < 0xC2) return 0;
  if (byte(0) < 0xE0) return follows(1) ? 2 : 0;
  // The first two bytes together decide the range: E0 9F is overlong, ED A0 starts a surrogate,
  // and F4 90 lies above U+10FFFF.
  const unsigned second = byte(0) << 8 | byte(1);
  if (byte(0) < 0xF0) {
    const bool overlong = second < 0xE0A0, surrogate = second >= 0xEDA0 && second < 0xEE00;
    return follows(1) && follows(2) && !overlong && !surrogate ? 3 : 0;
  }
  const bool inRange = second >= 0xF090 && second < 0xF490;
  return follows(1) && follows(2) && follows(3) && inRange ? 4 : 0;
}

// Whether half of a surrogate pair starts here, written as if it were a character. Texts that their
// sender has cut end with one.
bool IsHalfAPair(std::string_view text) {
  return text.size() >= 3 && text[0] == '\xED' && (text[1] & 0xE0) == 0xA0 &&
         (text[2] & 0xC0) == 0x80;
}

// How much of the text is UTF-8 from its start.
std::size_t Utf8Length(std::string_view text) {
  std::size_t at = 0;
  while (const int length = CharacterLength(text.substr(at))) at += length;
  return at;
}

// Puts the replacement character in place of what is no UTF-8: nobody shall miss a whole message
// for one bad name in it.
void MakeUtf8(std::string& text) {
  // Text that is valid already, by far the usual case, is left without a copy.
  if (IsAscii(text) || Utf8Length(text) == text.size()) return;
  std::string repaired;
  for (std::string_view rest = text; !rest.empty();) {
    if (const std::size_t good = Utf8Length(rest)) {
      repaired += rest.substr(0, good);
      rest.remove_prefix(good);
    } else {
      repaired += "\uFFFD";
      // Half a pair becomes one replacement character instead of three. Either way at least one
      // byte goes, so the loop ends.
      rest.remove_prefix(IsHalfAPair(rest) ? 3 : 1);
    }
  }
  text = std::move(repaired);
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
    case ProtocolError::Fault::Nesting:
      return "records are nested too deeply";
    case ProtocolError::Fault::Size:
      return "too many records for the size of the body";
  }
  return "";
}

}  // namespace

WireReader::WireReader(std::string_view body)
    : body_(body),
      end_(body.data() + body.size()),
      field_(body.data()),
      memory_(kMemoryAtLeast + kMemoryPerByte * static_cast<std::int64_t>(body.size())) {}

// Seven bits come from each byte, the lowest first: AC 02 gives 44 + (2 << 7) = 300. Ten bytes are
// enough for 64 bits; if the tenth still asks for more, the number is refused.
const char* WireReader::LongVarint(const char* at, std::uint64_t& value) const {
  value = 0;
#pragma GCC unroll 10
  for (int shift = 0; shift < 70; shift += 7) {
    if (at == end_) Fail(ProtocolError::Fault::Truncated);
    const std::uint64_t byte = static_cast<unsigned char>(*at++);
    value |= (byte & 0x7F) << shift;
    if (byte < 0x80) return at;
  }
  Fail(ProtocolError::Fault::Overlong);
}

const char* WireReader::Size(const char* at, std::size_t& size) const {
  at = Varint(at, size);
  // Compares with the bytes that are left instead of adding to `at` first, as a huge size would
  // carry the pointer out of the body.
  if (size > static_cast<std::size_t>(end_ - at)) Fail(ProtocolError::Fault::Truncated);
  return at;
}

const char* WireReader::Text(const char* at, std::string& text) const {
  std::size_t size;
  at = Size(at, size);
  text.assign(at, size);
  MakeUtf8(text);
  return at + size;
}

const char* WireReader::Text(const char* at, std::uint32_t tag, std::vector<std::string>& list) {
  Expect(tag, 2);
  if (list.empty()) list.reserve(CountRun(at, sizeof(std::string)));
  return Each(at, [&](const char* at) { return Text(at, list.emplace_back()); });
}

// Remembers the field that is being entered, for the path in error messages, and returns the old
// end, which the caller must give to Leave. The depth is checked first because `path_` has exactly
// `kDeepest` places.
const char* WireReader::Enter(const char* end) {
  if (depth_ == kDeepest) Fail(ProtocolError::Fault::Nesting);
  path_[depth_++] = field_;
  return std::exchange(end_, end);
}

const char* WireReader::Inside(const char* at, void* record, ReadFieldsOf read) {
  std::size_t size;
  at = Size(at, size);
  // An exception skips Leave, so `path_` and `depth_` still describe the failing place when
  // ReadBody calls Fail.
  const char* const end = Enter(at + size);
  read(record, at, *this);
  Leave(end);
  return at + size;
}

// Needs a count of at least one, taken by CountRun from the same place: the tags between the
// records are skipped unchecked because CountRun has compared them. The type is erased, so `size`
// is the step in bytes from one record to the next.
const char* WireReader::Records(const char* at, void* records, std::size_t size, std::size_t count,
                                ReadFieldsOf read) {
  const std::size_t tagSize = at - field_;
  char* record = static_cast<char*>(records);
  while (true) {
    at = Inside(at, record, read);
    if (--count == 0) return at;
    record += size;
    // Keeps error messages pointing at the record that is read now, not at the first of the run.
    field_ = at;
    at += tagSize;
  }
}

// The allowance is for the whole body and is not given back. It is signed so that overdrawing
// shows as a negative number.
void WireReader::TakeMemory(std::size_t size) {
  memory_ -= static_cast<std::int64_t>(size);
  if (memory_ < 0) Fail(ProtocolError::Fault::Size);
}

std::size_t WireReader::CountRun(const char* at, std::size_t elementSize) {
  const std::size_t tagSize = at - field_;
  std::size_t count = 0, size;
  do {
    at = Size(at, size) + size;
    ++count;
  } while (IsNext(at, field_, tagSize) && (at += tagSize));
  // Charged before the caller allocates, so a body with too many elements fails without the memory
  // being taken.
  TakeMemory(count * elementSize);
  return count;
}

const char* WireReader::Unknown(const char* at, std::uint32_t tag,
                                OptionalRecord<std::string>& fields) {
  std::size_t size = 0;
  switch (tag & 7) {
    case 0:
      // Varint has moved past the number already, so nothing remains to be skipped.
      at = Varint(at, size), size = 0;
      break;
    case 1:
      size = 8;
      break;
    case 2:
      at = Size(at, size);
      break;
    case 5:
      size = 4;
      break;
    default:
      Fail(ProtocolError::Fault::WireType);
  }
  // A tag below 8 has field number 0, which is not allowed.
  if (tag < 8) Fail(ProtocolError::Fault::WireType);
  // Needed for the fixed sizes of 4 and 8, which have not been compared with the end yet. The
  // bytes are then kept from `field_` on, tag included, so that the writer can put them out
  // unchanged.
  if (size > static_cast<std::size_t>(end_ - at)) Fail(ProtocolError::Fault::Truncated);
  (fields ? *fields : fields.emplace()).append(field_, at + size);
  return at + size;
}

void WireReader::Fail(ProtocolError::Fault fault) const {
  // Decodes the tag again from the body, without Varint, which could fail and call Fail once more.
  const auto number = [&](const char* tag) {
    std::uint32_t value = 0;
    for (int shift = 0; shift < 32 && tag != body_.end(); shift += 7) {
      value |= (*tag & 0x7Fu) << shift;
      if (*tag++ >= 0) break;
    }
    return std::to_string(value >> 3);
  };
  std::string text = Describe(fault);
  text += " at byte " + std::to_string(field_ - body_.data()) + ", field ";
  // A record with tag 1A that holds a faulty field with tag 0A is reported as field 3.1.
  for (int i = 0; i < depth_; ++i) text += number(path_[i]) + ".";
  throw ProtocolError(fault, text + number(field_));
}

void detail::ReadBody(std::string_view body, void* record,
                      void (*read)(void*, const char*, WireReader&)) {
  // Stands outside the try block because the handlers need its position for their messages.
  WireReader in(body);
  try {
    read(record, body.data(), in);
  } catch (const protozero::end_of_buffer_exception&) {
    in.Fail(ProtocolError::Fault::Truncated);
  } catch (const protozero::varint_too_long_exception&) {
    in.Fail(ProtocolError::Fault::Overlong);
  }
}
