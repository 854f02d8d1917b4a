#pragma once

#include <bit>
#include <cstdint>
#include <cstring>
#include <optional>
#include <protozero/varint.hpp>
#include <string>
#include <vector>

#include "protocol/ByteBuffer.h"
#include "protocol/OptionalRecord.h"

// Writes fields, for the generated code. A tag is a field's number and wire type.
class WireWriter {
 public:
  explicit WireWriter(ByteBuffer& out) : out_(out) {}

  template <class T>
  void Plain(std::uint32_t tag, T value) {
    Varint(tag, static_cast<std::uint64_t>(static_cast<std::int64_t>(value)));
  }
  template <class T>
  void Zigzag(std::uint32_t tag, T value) {
    Varint(tag, protozero::encode_zigzag32(static_cast<std::int32_t>(value)));
  }
  void Fixed(std::uint32_t tag, float value) {
    char* const at = Put(out_.Room(12), tag);
    std::memcpy(at, &value, 4);
    out_.EndAt(at + 4);
  }
  template <class Enumeration>
  void Member(std::uint32_t tag, Enumeration value) {
    if (!IsMember(value)) FailMember(tag, static_cast<std::int32_t>(value));
    Plain(tag, value);
  }

  void Text(std::uint32_t tag, const std::string& text) {
    char* at = out_.Room(text.size() + 20);
    at = Put(Put(at, tag), text.size());
    std::memcpy(at, text.data(), text.size());
    out_.EndAt(at + text.size());
  }
  void Text(std::uint32_t tag, const std::optional<std::string>& text) {
    if (text) Text(tag, *text);
  }

  // The length stands in front of the record and is known after it: most are shorter than 128
  // bytes, the others are moved.
  template <class T>
  void Record(std::uint32_t tag, const T& record) {
    out_.EndAt(Put(out_.Room(10), tag) + 1);
    const std::size_t start = out_.size();
    record.Write(*this);
    const std::size_t length = out_.size() - start;
    if (length >= 128) return MakeWay(start, length);
    out_.data()[start - 1] = static_cast<char>(length);
  }
  template <class T>
  void Record(std::uint32_t tag, const OptionalRecord<T>& record) {
    if (record) Record(tag, *record);
  }

  template <class T>
  void Plain(std::uint32_t tag, const std::vector<T>& list) {
    for (const T value : list) Plain(tag, value);
  }
  template <class T>
  void Zigzag(std::uint32_t tag, const std::vector<T>& list) {
    for (const T value : list) Zigzag(tag, value);
  }
  void Fixed(std::uint32_t tag, const std::vector<float>& list) {
    for (const float value : list) Fixed(tag, value);
  }
  void Text(std::uint32_t tag, const std::vector<std::string>& list) {
    for (const std::string& text : list) Text(tag, text);
  }
  template <class T>
  void Record(std::uint32_t tag, const std::vector<T>& list) {
    for (const T& record : list) Record(tag, record);
  }

  // Fields that were kept when the record was read.
  void Unknown(const OptionalRecord<std::string>& fields) {
    if (fields) out_.Append(*fields);
  }

 private:
  static char* Put(char* at, std::uint64_t value) {
    if (value >= 128) return PutLong(at, value);
    *at = static_cast<char>(value);
    return at + 1;
  }
  // Without branches that depend on the length: most long numbers are hashes and times.
  static char* PutLong(char* at, std::uint64_t value) {
    if (value >> 56) return at + protozero::add_varint_to_buffer(at, value);
    value = (value & 0x0FFFFFFFu) | (value & 0x00FFFFFFF0000000u) << 4;
    value = (value & 0x00003FFF00003FFFu) | (value & 0x0FFFC0000FFFC000u) << 2;
    value = (value & 0x007F007F007F007Fu) | (value & 0x3F803F803F803F80u) << 1;
    const int last = (63 - std::countl_zero(value)) / 8;
    value |= 0x8080808080808080u & ((std::uint64_t{1} << last * 8) - 1);
    std::memcpy(at, &value, 8);
    return at + last + 1;
  }
  void Varint(std::uint32_t tag, std::uint64_t value) {
    out_.EndAt(Put(Put(out_.Room(20), tag), value));
  }
  void MakeWay(std::size_t start, std::size_t length);
  [[noreturn]] static void FailMember(std::uint32_t tag, std::int32_t value);

  ByteBuffer& out_;
};
