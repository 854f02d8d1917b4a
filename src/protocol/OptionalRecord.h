#pragma once

#include <optional>
#include <utility>

// A record inside a record that may be absent, and then costs no more than a pointer. It is a
// value: copies are deep. Reaching into an absent one throws std::bad_optional_access. A record may
// hold itself this way.
template <class T>
class OptionalRecord {
 public:
  OptionalRecord() = default;
  OptionalRecord(std::nullopt_t) {}
  OptionalRecord(const T& record) : record_(new T(record)) {}
  OptionalRecord(T&& record) : record_(new T(std::move(record))) {}
  OptionalRecord(const OptionalRecord& other) : record_(other ? new T(*other) : nullptr) {}
  OptionalRecord(OptionalRecord&& other) noexcept
      : record_(std::exchange(other.record_, nullptr)) {}
  ~OptionalRecord() { delete record_; }
  OptionalRecord& operator=(OptionalRecord other) noexcept {
    std::swap(record_, other.record_);
    return *this;
  }

  explicit operator bool() const { return record_; }
  bool has_value() const { return record_; }
  T& operator*() { return *Present(); }
  const T& operator*() const { return *Present(); }
  T* operator->() { return Present(); }
  const T* operator->() const { return Present(); }

  T& emplace() { return *(*this = OptionalRecord(T{})); }
  void reset() { *this = {}; }

  friend bool operator==(const OptionalRecord& a, const OptionalRecord& b) {
    return a && b ? *a == *b : a.has_value() == b.has_value();
  }

 private:
  T* Present() const { return record_ ? record_ : throw std::bad_optional_access(); }

  T* record_ = nullptr;
};
