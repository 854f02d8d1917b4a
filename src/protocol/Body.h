#pragma once

#include <string_view>

#include "protocol/ByteBuffer.h"

class WireReader;
class WireWriter;

namespace detail {
void ReadBody(std::string_view body, void* record, void (*read)(void*, WireReader&));
void WriteBody(const void* record, void (*write)(const void*, WireWriter&), ByteBuffer& out);
}  // namespace detail

// Reads the one record that fills a body: the rest of a packet, or a cache file. Throws
// ProtocolError.
template <class Record>
Record ReadBody(std::string_view body) {
  Record record;
  detail::ReadBody(body, &record,
                   [](void* record, WireReader& in) { static_cast<Record*>(record)->Read(in); });
  return record;
}

// Appends the body of a record. Throws ProtocolError for an enumeration that holds no member.
template <class Record>
void WriteBody(const Record& record, ByteBuffer& out) {
  detail::WriteBody(
      &record,
      [](const void* record, WireWriter& out) { static_cast<const Record*>(record)->Write(out); },
      out);
}
