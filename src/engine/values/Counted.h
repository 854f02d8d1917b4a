#pragma once

#include <cstdint>
#include <utility>

/// Base of things that several holders share on the frame's thread. Counts without locks.
struct Counted {
  Counted() = default;
  Counted(const Counted&) {}
  Counted& operator=(const Counted&) { return *this; }

  std::uint32_t holders = 0;
};

/// Holds a Counted thing; the last holder deletes it.
template <class T>
class CountedPtr {
 public:
  CountedPtr() = default;
  CountedPtr(T* thing) : thing_(thing) { Take(); }
  CountedPtr(const CountedPtr& other) : thing_(other.thing_) { Take(); }
  CountedPtr(CountedPtr&& other) noexcept : thing_(std::exchange(other.thing_, nullptr)) {}
  CountedPtr& operator=(CountedPtr other) noexcept {
    std::swap(thing_, other.thing_);
    return *this;
  }
  ~CountedPtr() {
    if (thing_ && --thing_->holders == 0) Free(thing_);
  }

  T* get() const { return thing_; }
  T* operator->() const { return thing_; }
  T& operator*() const { return *thing_; }
  explicit operator bool() const { return thing_ != nullptr; }
  bool operator==(const CountedPtr&) const = default;

 private:
  // Kept out of line: it is rare, and the compiler loses track of shared things otherwise.
  [[gnu::noinline]] static void Free(T* thing) { delete thing; }
  void Take() {
    if (thing_) ++thing_->holders;
  }

  T* thing_ = nullptr;
};
