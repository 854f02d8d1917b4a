#pragma once

#include <memory>

#include "engine/values/MissingReference.h"

/// Shares a model object or record with all who refer to it; the last one frees it. Compares by
/// identity. Using an empty one throws MissingReference.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(std::shared_ptr<T> thing) : thing_(std::move(thing)) {}
  template <class U>
  requires std::convertible_to<U*, T*> Ref(const Ref<U>& other) : thing_(other.shared()) {}

  explicit operator bool() const { return thing_ != nullptr; }
  T* get() const { return thing_.get(); }
  const std::shared_ptr<T>& shared() const { return thing_; }
  T& operator*() const {
    if (!thing_) [[unlikely]]
      ThrowMissing(typeid(T));
    return *thing_;
  }
  T* operator->() const { return &**this; }

  friend bool operator==(const Ref& a, const Ref& b) { return a.thing_ == b.thing_; }
  friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }
  friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

 private:
  std::shared_ptr<T> thing_;
};

/// The shared object's class, with the same base, if it is of that class.
template <class U, class T>
Ref<U> RefCast(const Ref<T>& ref) {
  return std::dynamic_pointer_cast<U>(ref.shared());
}

template <class T, class... Args>
Ref<T> New(Args&&... args) {
  if constexpr (std::is_constructible_v<T, Args...>) {
    return std::make_shared<T>(std::forward<Args>(args)...);
  } else {
    return std::shared_ptr<T>(new T{std::forward<Args>(args)...});
  }
}

template <class T>
struct std::hash<Ref<T>> {
  std::size_t operator()(const Ref<T>& ref) const { return hash<T*>()(ref.get()); }
};
