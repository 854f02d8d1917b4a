#pragma once

#include <concepts>
#include <cstddef>
#include <functional>

#include "engine/values/MissingReference.h"
#include "engine/values/Trackable.h"

/// Points to a scene object, component, asset or other Trackable that somebody else owns. Reads as
/// missing from the moment that thing is destroyed; using it then throws MissingReference.
template <class T>
class Handle {
 public:
  Handle() = default;
  Handle(std::nullptr_t) {}
  Handle(T* thing) {
    if (thing) *this = Handle(thing, *thing);
  }
  Handle(T& thing) : Handle(&thing) {}
  /// For an interface: `life` is the object that implements it.
  Handle(T* thing, const Trackable& life) : thing_(thing), life_(life.LifeOf()) {}
  template <std::derived_from<T> U>
  Handle(const Handle<U>& other) : thing_(other.thing_), life_(other.life_) {}

  explicit operator bool() const { return !life_->over; }
  T* get() const { return life_->over ? nullptr : thing_; }
  T& operator*() const {
    if (life_->over) [[unlikely]]
      ThrowMissing(typeid(T));
    return *thing_;
  }
  T* operator->() const { return &**this; }

  /// The same thing; all missing ones are equal.
  template <class U>
  friend bool operator==(const Handle& a, const Handle<U>& b) {
    return a.get() == b.get();
  }
  friend bool operator==(const Handle& a, const T* b) { return a.get() == b; }
  friend bool operator==(const Handle& a, std::nullptr_t) { return !a; }

 private:
  template <class U>
  friend class Handle;

  T* thing_ = nullptr;
  CountedPtr<Life> life_ = Life::None();
};

template <class T>
struct std::hash<Handle<T>> {
  std::size_t operator()(const Handle<T>& handle) const { return hash<T*>()(handle.get()); }
};
