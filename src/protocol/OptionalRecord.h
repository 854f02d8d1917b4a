#pragma once

#include <optional>
#include <type_traits>
#include <utility>

/// A value that lives elsewhere, so that its owner pays no more than a pointer while there is none.
template <class T>
class Apart {
 public:
  Apart() = default;
  Apart(const Apart& other) : value_(other ? new T(*other) : nullptr) {}
  Apart(Apart&& other) noexcept : value_(std::exchange(other.value_, nullptr)) {}
  ~Apart() { delete value_; }
  Apart& operator=(Apart other) noexcept {
    std::swap(value_, other.value_);
    return *this;
  }

  template <class... Arguments>
  T& emplace(Arguments&&... arguments) {
    delete std::exchange(value_, nullptr);
    return *(value_ = new T(std::forward<Arguments>(arguments)...));
  }
  explicit operator bool() const { return value_; }
  T& operator*() { return *value_; }
  const T& operator*() const { return *value_; }

 private:
  T* value_ = nullptr;
};

/// A record inside a record that may be absent. It is a value: copies are deep. Reaching into an
/// absent one throws std::bad_optional_access. Records that hold themselves are never small.
template <class T, bool isSmall = (sizeof(T) <= 16)>
class OptionalRecord {
 public:
  OptionalRecord() = default;
  OptionalRecord(std::nullopt_t) {}
  OptionalRecord(const T& record) { record_.emplace(record); }
  OptionalRecord(T&& record) { record_.emplace(std::move(record)); }

  explicit operator bool() const { return bool(record_); }
  bool has_value() const { return bool(record_); }
  T& operator*() { return record_ ? *record_ : throw std::bad_optional_access(); }
  const T& operator*() const { return record_ ? *record_ : throw std::bad_optional_access(); }
  T* operator->() { return &**this; }
  const T* operator->() const { return &**this; }

  T& emplace() { return record_.emplace(); }
  void reset() { record_ = {}; }

  friend bool operator==(const OptionalRecord& a, const OptionalRecord& b) {
    return a && b ? *a == *b : a.has_value() == b.has_value();
  }

 private:
  std::conditional_t<isSmall, std::optional<T>, Apart<T>> record_;
};
