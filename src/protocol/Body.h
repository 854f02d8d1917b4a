#pragma once

#include <string_view>

#include "protocol/ByteBuffer.h"

class WireReader;
class WireWriter;

namespace detail {
void ReadBody(std::string_view body, void* record, void (*read)(void*, const char*, WireReader&));
void WriteBody(const void* record, char* (*write)(const void*, char*, WireWriter&),
               ByteBuffer& out);
}  // namespace detail

/// Reads the one record that fills a body: the rest of a packet, or a cache file. Throws
/// ProtocolError.
template <class Record>
void ReadBody(std::string_view body, Record& record) {
  detail::ReadBody(body, &record, [](void* record, const char* at, WireReader& in) {
    static_cast<Record*>(record)->Read(at, in);
  });
}
template <class Record>
Record ReadBody(std::string_view body) {
  Record record;
  ReadBody(body, record);
  return record;
}

/// Appends the body of a record. Throws ProtocolError for an enumeration that holds no member.
template <class Record>
void WriteBody(const Record& record, ByteBuffer& out) {
  detail::WriteBody(
      &record,
      [](const void* record, char* at, WireWriter& out) {
        return static_cast<const Record*>(record)->Write(at, out);
      },
      out);
}
