/*
 * Holds the less frequent paths of writing: long numbers, raw bytes, growing the buffer and long
 * records. Grow can change the place to write at, so callers go on with the pointer it returns.
 */
#include "protocol/WireWriter.h"

#include <bit>

#include "protocol/Body.h"
#include "protocol/ProtocolError.h"

char* WireWriter::PutLong(char* at, std::uint64_t value) {
  return at + protozero::add_varint_to_buffer(at, value);
}

char* WireWriter::Text(char* at, std::uint32_t tag, const std::string& text) {
  return Bytes(Varint(at, tag, text.size()), text);
}

char* WireWriter::Bytes(char* at, const std::string& bytes) {
  // The room left may be negative, since a tag and number can reach past `limit_`; hence the
  // signed comparison.
  if (static_cast<std::ptrdiff_t>(bytes.size()) > limit_ - at) at = Grow(at, bytes.size());
  std::memcpy(at, bytes.data(), bytes.size());
  return at + bytes.size();
}

char* WireWriter::Grow(char* at, std::size_t size) {
  out_.EndAt(at);
  // The spare is requested on top and kept out of the limit, so a tag and number still fit after
  // `size` bytes.
  at = out_.Room(size + kSpare);
  limit_ = out_.EndOfRoom() - kSpare;
  return at;
}

// Record left one byte for the length. A length of 300 needs two, so the record moves up by one,
// and before the length is written, which would otherwise overwrite its first byte.
char* WireWriter::MakeWay(std::size_t start, std::size_t length) {
  const int prefix = protozero::length_of_varint(length);
  char* const at = Grow(out_.data() + start + length, prefix) - length;
  std::memmove(at - 1 + prefix, at, length);
  protozero::add_varint_to_buffer(at - 1, length);
  return at - 1 + prefix + length;
}

void WireWriter::FailMember(std::uint32_t tag, std::int32_t value) {
  throw ProtocolError(ProtocolError::Fault::Enumeration, "no member of the enumeration of field " +
                                                             std::to_string(tag >> 3) + ": " +
                                                             std::to_string(value));
}

void detail::WriteBody(const void* record, char* (*write)(const void*, char*, WireWriter&),
                       ByteBuffer& out) {
  WireWriter writer(out);
  out.EndAt(write(record, writer.Begin(), writer));
}
