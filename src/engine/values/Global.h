#pragma once

#include <functional>
#include <type_traits>
#include <utility>

namespace globals {
void Register(std::function<void()> reset);
/// Puts every Global back to its first value.
void ResetAll();
}  // namespace globals

/// A value that lives as long as the process, such as a static member. Use it like the value
/// itself. ResetProcess puts all of them back to their beginning, so that tests do not see one
/// another.
template <class T>
class Global;

template <class T>
requires std::is_class_v<T>
class Global<T> : public T {
 public:
  template <class... Args>
  explicit Global(const Args&... initial) : T(initial...) {
    globals::Register([this, initial...] {
      this->~Global();
      new (this) Global(Anew(), initial...);
    });
  }
  Global(const Global&) = delete;

  template <class V = T>
  T& operator=(V&& value) {
    return static_cast<T&>(*this) = std::forward<V>(value);
  }

 private:
  struct Anew {};
  template <class... Args>
  explicit Global(Anew, const Args&... initial) : T(initial...) {}
};

template <class T>
requires(!std::is_class_v<T>) class Global<T> {
 public:
  explicit Global(T initial = {}) : value_(initial) {
    globals::Register([this, initial] { value_ = initial; });
  }
  Global(const Global&) = delete;

  T& operator=(T value) { return value_ = value; }
  operator T&() { return value_; }
  operator const T&() const { return value_; }

 private:
  T value_;
};
