#pragma once

#include <array>
#include <cstdint>
#include <cstring>
#include <optional>
#include <protozero/varint.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/OptionalRecord.h"
#include "protocol/ProtocolError.h"

/// Reads fields from a body, for the generated code. The place in the body is handed through all
/// functions, which keeps it in a register; a tag is a field's number and wire type.
class WireReader {
 public:
  explicit WireReader(std::string_view body);

  /// Moves behind the tag of the next field; null at the end of the record.
  const char* Next(const char* at, std::uint32_t& tag) {
    if (at == end_) return nullptr;
    field_ = at;
    std::uint64_t value;
    at = Varint(at, value);
    tag = static_cast<std::uint32_t>(value);
    return at;
  }

  template <class T>
  const char* Plain(const char* at, std::uint32_t tag, T& value) {
    Expect(tag, 0);
    return Plain(at, value);
  }
  template <class T>
  const char* Zigzag(const char* at, std::uint32_t tag, T& value) {
    Expect(tag, 0);
    return Zigzag(at, value);
  }
  const char* Fixed(const char* at, std::uint32_t tag, float& value) {
    Expect(tag, 5);
    return Fixed(at, value);
  }
  template <class Enumeration>
  const char* Member(const char* at, std::uint32_t tag, Enumeration& value) {
    Enumeration member;
    at = Plain(at, tag, member);
    if (!IsMember(member)) Fail(ProtocolError::Fault::Enumeration);
    value = member;
    return at;
  }
  const char* Text(const char* at, std::uint32_t tag, std::string& text) {
    Expect(tag, 2);
    return Text(at, text);
  }
  const char* Text(const char* at, std::uint32_t tag, std::optional<std::string>& text) {
    return Text(at, tag, text ? *text : text.emplace());
  }
  template <class T>
  const char* Record(const char* at, std::uint32_t tag, OptionalRecord<T>& record) {
    Expect(tag, 2);
    TakeMemory(sizeof(T));
    return Inside(at, record ? &*record : &record.emplace(), ReadFields<T>);
  }

  /// Lists: one element and all that follow it directly, or numbers packed into one field.
  template <class T>
  const char* Plain(const char* at, std::uint32_t tag, std::vector<T>& list) {
    return Numbers(at, tag, 0, [&](const char* at) { return Plain(at, list.emplace_back()); });
  }
  template <class T>
  const char* Zigzag(const char* at, std::uint32_t tag, std::vector<T>& list) {
    return Numbers(at, tag, 0, [&](const char* at) { return Zigzag(at, list.emplace_back()); });
  }
  const char* Fixed(const char* at, std::uint32_t tag, std::vector<float>& list) {
    return Numbers(at, tag, 5, [&](const char* at) { return Fixed(at, list.emplace_back()); });
  }
  const char* Text(const char* at, std::uint32_t tag, std::vector<std::string>& list);
  template <class T>
  const char* Record(const char* at, std::uint32_t tag, std::vector<T>& list) {
    Expect(tag, 2);
    const std::size_t size = list.size(), count = CountRun(at, sizeof(T));
    list.resize(size + count);
    return Records(at, &list[size], sizeof(T), count, ReadFields<T>);
  }

  /// Keeps a field that the schema does not have.
  const char* Unknown(const char* at, std::uint32_t tag, OptionalRecord<std::string>& fields);

  /// Throws what is wrong with the current field.
  [[noreturn]] void Fail(ProtocolError::Fault fault) const;

 private:
  static constexpr int kDeepest = 100;

  void Expect(std::uint32_t tag, std::uint32_t wireType) const {
    if ((tag & 7) != wireType) Fail(ProtocolError::Fault::WireType);
  }

  const char* Varint(const char* at, std::uint64_t& value) const {
    if (at == end_ || *at < 0) return LongVarint(at, value);
    value = *at;
    return at + 1;
  }
  const char* LongVarint(const char* at, std::uint64_t& value) const;
  /// The size of a text or record, which must have room behind it.
  const char* Size(const char* at, std::size_t& size) const;

  template <class T>
  const char* Plain(const char* at, T& value) const {
    std::uint64_t number;
    at = Varint(at, number);
    value = static_cast<T>(number);
    return at;
  }
  template <class T>
  const char* Zigzag(const char* at, T& value) const {
    std::uint64_t number;
    at = Varint(at, number);
    value = static_cast<T>(protozero::decode_zigzag32(static_cast<std::uint32_t>(number)));
    return at;
  }
  const char* Fixed(const char* at, float& value) const {
    if (end_ - at < 4) Fail(ProtocolError::Fault::Truncated);
    std::memcpy(&value, at, 4);
    return at + 4;
  }
  const char* Text(const char* at, std::string& text) const;

  /// Records of all types share the code around their fields.
  using ReadFieldsOf = void (*)(void* record, const char* at, WireReader& in);
  template <class T>
  static void ReadFields(void* record, const char* at, WireReader& in) {
    static_cast<T*>(record)->Read(at, in);
  }
  const char* Inside(const char* at, void* record, ReadFieldsOf read);
  const char* Records(const char* at, void* records, std::size_t size, std::size_t count,
                      ReadFieldsOf read);
  /// How many texts or records of one list stand here in a row. Takes the memory for them.
  std::size_t CountRun(const char* at, std::size_t elementSize);
  void TakeMemory(std::size_t size);

  /// Narrows the view to a record or packed list, up to its end; Leave takes what Enter gave.
  const char* Enter(const char* end);
  void Leave(const char* end) {
    end_ = end;
    --depth_;
  }

  template <class ReadOne>
  const char* Each(const char* at, ReadOne readOne) {
    const char* const tag = field_;
    const std::size_t tagSize = at - tag;
    while (true) {
      at = readOne(at);
      if (!IsNext(at, tag, tagSize)) return at;
      field_ = at;
      at += tagSize;
    }
  }
  template <class ReadOne>
  const char* Numbers(const char* at, std::uint32_t tag, std::uint32_t wireType, ReadOne readOne) {
    if ((tag & 7) != 2) {
      Expect(tag, wireType);
      return Each(at, readOne);
    }
    std::size_t size;
    at = Size(at, size);
    const char* const end = Enter(at + size);
    while (at != end_) at = readOne(at);
    Leave(end);
    return at;
  }
  bool IsNext(const char* at, const char* tag, std::size_t tagSize) const {
    if (static_cast<std::size_t>(end_ - at) < tagSize) return false;
    while (tagSize != 0 && at[tagSize - 1] == tag[tagSize - 1]) --tagSize;
    return tagSize == 0;
  }

  const std::string_view body_;
  const char* end_;    // of the current record
  const char* field_;  // where the current field starts
  int depth_ = 0;
  std::int64_t memory_;                     // that records may still take
  std::array<const char*, kDeepest> path_;  // the fields that led here
};
