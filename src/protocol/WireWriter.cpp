#include "protocol/WireWriter.h"

#include "protocol/Body.h"
#include "protocol/ProtocolError.h"

void WireWriter::MakeWay(std::size_t start, std::size_t length) {
  const int prefix = protozero::length_of_varint(length);
  out_.Room(prefix);
  char* const record = out_.data() + start - 1 + prefix;
  std::memmove(record, out_.data() + start, length);
  protozero::add_varint_to_buffer(out_.data() + start - 1, length);
  out_.EndAt(record + length);
}

void WireWriter::FailMember(std::uint32_t tag, std::int32_t value) {
  throw ProtocolError(ProtocolError::Fault::Enumeration, "no member of the enumeration of field " +
                                                             std::to_string(tag >> 3) + ": " +
                                                             std::to_string(value));
}

void detail::WriteBody(const void* record, void (*write)(const void*, WireWriter&),
                       ByteBuffer& out) {
  WireWriter writer(out);
  write(record, writer);
}
