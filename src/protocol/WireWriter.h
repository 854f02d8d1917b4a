#pragma once

#include <cstdint>
#include <cstring>
#include <optional>
#include <protozero/varint.hpp>
#include <string>
#include <vector>

#include "protocol/ByteBuffer.h"
#include "protocol/OptionalRecord.h"

/// Writes fields, for the generated code. The place in the buffer is handed through all functions,
/// which keeps it in a register; a tag is a field's number and wire type.
class WireWriter {
 public:
  explicit WireWriter(ByteBuffer& out) : out_(out) {}

  char* Begin() { return Grow(out_.data() + out_.size(), 0); }

  template <class T>
  [[gnu::always_inline]] char* Plain(char* at, std::uint32_t tag, T value) {
    return Varint(at, tag, static_cast<std::uint64_t>(static_cast<std::int64_t>(value)));
  }
  template <class T>
  [[gnu::always_inline]] char* Zigzag(char* at, std::uint32_t tag, T value) {
    return Varint(at, tag, protozero::encode_zigzag32(static_cast<std::int32_t>(value)));
  }
  char* Fixed(char* at, std::uint32_t tag, float value) {
    at = Tag(at, tag);
    std::memcpy(at, &value, 4);
    return at + 4;
  }
  template <class Enumeration>
  char* Member(char* at, std::uint32_t tag, Enumeration value) {
    if (!IsMember(value)) FailMember(tag, static_cast<std::int32_t>(value));
    return Plain(at, tag, value);
  }
  char* Text(char* at, std::uint32_t tag, const std::string& text);
  char* Text(char* at, std::uint32_t tag, const std::optional<std::string>& text) {
    return text ? Text(at, tag, *text) : at;
  }

  /// The length stands in front of the record and is known after it: most are shorter than 128
  /// bytes, the others are moved.
  template <class T>
  char* Record(char* at, std::uint32_t tag, const T& record) {
    at = Tag(at, tag) + 1;
    const std::size_t start = at - out_.data();
    at = record.Write(at, *this);
    const std::size_t length = at - out_.data() - start;
    if (length >= 128) return MakeWay(start, length);
    out_.data()[start - 1] = static_cast<char>(length);
    return at;
  }
  template <class T>
  char* Record(char* at, std::uint32_t tag, const OptionalRecord<T>& record) {
    return record ? Record(at, tag, *record) : at;
  }

  template <class T>
  char* Plain(char* at, std::uint32_t tag, const std::vector<T>& list) {
    for (const T value : list) at = Plain(at, tag, value);
    return at;
  }
  template <class T>
  char* Zigzag(char* at, std::uint32_t tag, const std::vector<T>& list) {
    for (const T value : list) at = Zigzag(at, tag, value);
    return at;
  }
  char* Fixed(char* at, std::uint32_t tag, const std::vector<float>& list) {
    for (const float value : list) at = Fixed(at, tag, value);
    return at;
  }
  char* Text(char* at, std::uint32_t tag, const std::vector<std::string>& list) {
    for (const std::string& text : list) at = Text(at, tag, text);
    return at;
  }
  template <class T>
  char* Record(char* at, std::uint32_t tag, const std::vector<T>& list) {
    for (const T& record : list) at = Record(at, tag, record);
    return at;
  }

  /// Fields that were kept when the record was read.
  char* Unknown(char* at, const OptionalRecord<std::string>& fields) {
    return fields ? Bytes(at, *fields) : at;
  }

 private:
  /// Room that is always left behind `limit_`, for a tag and a number.
  static constexpr std::size_t kSpare = 32;

  [[gnu::always_inline]] char* Tag(char* at, std::uint32_t tag) {
    if (at > limit_) at = Grow(at, 0);
    return Put(at, tag);
  }
  [[gnu::always_inline]] char* Varint(char* at, std::uint32_t tag, std::uint64_t value) {
    return Put(Tag(at, tag), value);
  }
  [[gnu::always_inline]] static char* Put(char* at, std::uint64_t value) {
    if (value >= 128) return PutLong(at, value);
    *at = static_cast<char>(value);
    return at + 1;
  }
  static char* PutLong(char* at, std::uint64_t value);
  char* Bytes(char* at, const std::string& bytes);
  char* Grow(char* at, std::size_t size);
  char* MakeWay(std::size_t start, std::size_t length);
  [[noreturn]] static void FailMember(std::uint32_t tag, std::int32_t value);

  ByteBuffer& out_;
  char* limit_ = nullptr;
};
