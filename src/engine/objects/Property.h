#pragma once

#include <utility>

class Component;
void TellChanged(Component& owner, const void* property);

/// A field of a component that acts on its change: `label->text = "Hi"`. The component's OnChanged
/// hears of it when the value differs, and gets the field's address to tell which one it was.
template <class T>
class Property {
 public:
  explicit Property(Component* owner, T initial = {}) : value_(std::move(initial)), owner_(owner) {}
  Property(const Property&) = delete;

  Property& operator=(T value) {
    if (value_ == value) return *this;
    value_ = std::move(value);
    TellChanged(*owner_, this);
    return *this;
  }
  Property& operator=(const Property& other) { return *this = other.value_; }

  operator const T&() const { return value_; }
  const T& operator*() const { return value_; }
  const T* operator->() const { return &value_; }

  /// For content and clones, which fill in a component before it lives: nobody hears of it.
  T& Silent() { return value_; }

 private:
  T value_;
  Component* owner_;
};
