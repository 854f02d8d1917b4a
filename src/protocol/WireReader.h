#pragma once

#include <array>
#include <cstdint>
#include <cstring>
#include <initializer_list>
#include <optional>
#include <protozero/varint.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/OptionalRecord.h"
#include "protocol/ProtocolError.h"

// Reads fields from a body, for the generated code: Next moves to a field, and the function that
// fits its form then reads the value.
class WireReader {
 public:
  explicit WireReader(std::string_view body);

  // False at the end of the record.
  bool Next() {
    if (at_ == end_) return false;
    field_ = at_;
    tag_ = static_cast<std::uint32_t>(Varint());
    return true;
  }

  // Field number and wire type, as they stand in the body.
  std::uint32_t Tag() const { return tag_; }

  template <class T>
  void Plain(T& value) {
    value = static_cast<T>(Varint());
  }
  void Plain(bool& value) { value = Varint() != 0; }

  template <class T>
  void Zigzag(T& value) {
    value = static_cast<T>(protozero::decode_zigzag32(static_cast<std::uint32_t>(Varint())));
  }

  void Fixed(float& value) {
    if (end_ - at_ < 4) Fail(ProtocolError::Fault::Truncated);
    std::memcpy(&value, at_, 4);
    at_ += 4;
  }

  template <class Enumeration>
  void Member(Enumeration& value) {
    const auto member = static_cast<Enumeration>(Varint());
    if (!IsMember(member)) Fail(ProtocolError::Fault::Enumeration);
    value = member;
  }

  void Text(std::string& text);
  void Text(std::optional<std::string>& text) { Text(text ? *text : text.emplace()); }

  template <class T>
  void Record(T& record) {
    const char* const end = Enter(sizeof(T));
    record.Read(*this);
    Leave(end);
  }
  template <class T>
  void Record(OptionalRecord<T>& record) {
    Record(record ? *record : record.emplace());
  }

  // Lists: one element, and all that follow it directly.
  template <class T>
  void Plain(std::vector<T>& list) {
    Each([&] { Plain(list.emplace_back()); });
  }
  template <class T>
  void Zigzag(std::vector<T>& list) {
    Each([&] { Zigzag(list.emplace_back()); });
  }
  void Fixed(std::vector<float>& list) {
    Each([&] { Fixed(list.emplace_back()); });
  }
  void Text(std::vector<std::string>& list) {
    if (list.empty()) list.reserve(CountRun(sizeof(list[0])));
    Each([&] { Text(list.emplace_back()); });
  }
  template <class T>
  void Record(std::vector<T>& list) {
    if (list.empty()) list.reserve(CountRun(sizeof(list[0])));
    Each([&] { Record(list.emplace_back()); });
  }

  // Lists whose elements stand together in one field.
  template <class T>
  void PackedPlain(std::vector<T>& list) {
    Packed([&] { Plain(list.emplace_back()); });
  }
  template <class T>
  void PackedZigzag(std::vector<T>& list) {
    Packed([&] { Zigzag(list.emplace_back()); });
  }
  void PackedFixed(std::vector<float>& list) {
    Packed([&] { Fixed(list.emplace_back()); });
  }

  // Keeps a field that the record does not have. One of `known` has come in the wrong wire type.
  void Unknown(std::initializer_list<std::uint16_t> known, OptionalRecord<std::string>& unknown);

  // Throws what is wrong, with the place.
  [[noreturn]] void Fail(ProtocolError::Fault fault) const;

 private:
  static constexpr int kDeepest = 100;

  std::uint64_t Varint() {
    if (at_ != end_ && *at_ >= 0) return *at_++;
    return LongVarint();
  }
  std::uint64_t LongVarint();
  std::string_view Bytes();
  void Skip(std::ptrdiff_t size);

  // Narrows the view to the record or packed list that starts here; Leave takes what Enter gave.
  const char* Enter(std::size_t memory);
  void Leave(const char* end) {
    end_ = end;
    tag_ = path_[--depth_];
  }

  template <class ReadOne>
  void Each(ReadOne readOne) {
    const char* const tag = field_;
    const std::size_t tagSize = at_ - tag;
    do {
      field_ = at_ - tagSize;
      readOne();
    } while (IsNext(at_, tag, tagSize) && (at_ += tagSize));
  }
  // Whether the same tag stands at a place.
  bool IsNext(const char* at, const char* tag, std::size_t tagSize) const {
    return at != end_ && *at == *tag && static_cast<std::size_t>(end_ - at) >= tagSize &&
           std::memcmp(at, tag, tagSize) == 0;
  }
  // How many texts or records of one list stand here in a row.
  std::size_t CountRun(std::size_t elementSize) const;

  template <class ReadOne>
  void Packed(ReadOne readOne) {
    const char* const end = Enter(0);
    while (at_ != end_) readOne();
    Leave(end);
  }

  const char* at_;
  const char* end_;
  const char* field_;  // where the current field starts
  std::uint32_t tag_ = 0;
  int depth_ = 0;
  std::int64_t memory_;  // that records may still take
  const char* begin_;
  std::array<std::uint32_t, kDeepest> path_;  // the tags that led here
};
