#pragma once

#include <any>
#include <typeinfo>
#include <vector>

#include "engine/math/Colour.h"
#include "engine/math/Quaternion.h"
#include "engine/values/Event.h"
#include "engine/values/Handle.h"

/// Whether a cell's value stays what it was: numbers exactly, where not-a-number equals itself;
/// model objects if they are the same one. A list counts as a new one whenever it is set, since its
/// items may have changed; SetListValue compares them.
template <class T>
bool SameValue(const T& a, const T& b) {
  if constexpr (std::is_floating_point_v<T>) {
    return a == b || (a != a && b != b);
  } else {
    return a == b;
  }
}
template <class T>
bool SameValue(const std::vector<T>&, const std::vector<T>&) {
  return false;
}
template <class T>
inline constexpr bool kIsList = false;
template <class T>
inline constexpr bool kIsList<std::vector<T>> = std::equality_comparable<T>;
inline bool SameValue(Vector2 a, Vector2 b) { return SameValue(a.x, b.x) && SameValue(a.y, b.y); }
inline bool SameValue(Vector3 a, Vector3 b) {
  return SameValue(a.XY(), b.XY()) && SameValue(a.z, b.z);
}
inline bool SameValue(Quaternion a, Quaternion b) {
  return SameValue(Vector3{a.x, a.y, a.z}, Vector3{b.x, b.y, b.z}) && SameValue(a.w, b.w);
}
inline bool SameValue(Colour a, Colour b) {
  return SameValue(Vector3{a.r, a.g, a.b}, Vector3{b.r, b.g, b.b}) && SameValue(a.a, b.a);
}

/// What all observable values have in common, for those who find them by name.
class BindableBase : public Trackable {
 public:
  BindableBase();
  virtual ~BindableBase();

  virtual std::any GetValue() const = 0;
  virtual const std::type_info& ValueType() const = 0;
  /// The value itself, for those who know its type.
  virtual const void* ValueAddress() const = 0;
  virtual void Assign(const void* value) = 0;

  /// Tells the listeners, although the value may be the same.
  void MarkChanged();

  /// Called inside each change of a value, when everybody has heard of it.
  using AllTold = void (*)();
  static constinit AllTold onAllTold;

  /// Whoever may read the value may listen to it.
  mutable Event<> Changed;

 protected:
  struct Telling {
    ~Telling() {
      if (onAllTold) onAllTold();
    }
  };

  /// Tells of a new value. The first one counts as told only when all have heard it.
  void TellChange();
  void Follow(const BindableBase* target);

  bool initialised_ = false;
  bool telling_ = false;
  Handle<const BindableBase> boundTo_;
};

/// A value that tells its listeners when it changes, at once and inside the assignment.
/// - The first assignment always tells them, later ones only when the value differs.
/// - Listeners read the new value, and may assign again.
/// - Bound to another cell, it shows that cell's value and changes, and ignores assignments.
template <class T>
class Bindable : public BindableBase {
 public:
  using CellValue = T;
  using Comparer = bool (*)(const T&, const T&);

  explicit Bindable(T initial = {}, Comparer same = nullptr)
      : value_(std::move(initial)), same_(same) {}
  Bindable(const Bindable&) = delete;

  Bindable& operator=(T value) {
    if (!boundTo_) SetValue(std::move(value));
    return *this;
  }
  Bindable& operator=(const Bindable& other) { return *this = T(other.Value()); }

  virtual const T& Value() const {
    return boundTo_ ? static_cast<const Bindable&>(*boundTo_).Value() : value_;
  }
  const T& operator*() const { return Value(); }
  const T* operator->() const { return &Value(); }
  operator const T&() const { return Value(); }

  /// Stores and tells also while bound; the stored value shows once the cell is unbound.
  virtual void SetValue(T value) {
    if (initialised_ && IsSame(value)) return;
    value_ = std::move(value);
    TellChange();
  }
  /// Sets a list only where it differs from the present one.
  void SetListValue(T list) {
    if (!initialised_ || Value() != list) *this = std::move(list);
  }
  /// For content and clones, which fill in a component before it lives: nobody hears of it.
  T& Silent() { return value_; }

  void BindTo(const Bindable* target) { Follow(target); }
  void Unbind() { BindTo(nullptr); }

  std::any GetValue() const override { return Value(); }
  const std::type_info& ValueType() const override { return typeid(T); }
  const void* ValueAddress() const override { return &Value(); }
  void Assign(const void* value) override {
    if constexpr (std::is_copy_constructible_v<T>) *this = *static_cast<const T*>(value);
  }

 protected:
  /// The cell's own value, whatever it is bound to.
  const T& Stored() const { return value_; }

 private:
  bool IsSame(const T& value) const {
    const T& present = Bindable::Value();  // a derived cell may be loading it just now
    if (same_) return same_(present, value);
    // A listener that sets the list it was told of has nothing new to tell.
    if constexpr (kIsList<T>) return telling_ && present == value;
    return SameValue(present, value);
  }

  T value_;
  Comparer same_;
};

/// A cell that only its owner changes; others read it and listen to it.
///
///   class BaseState : public ServerStateBase<BaseState> {
///    public:
///     Owned<BaseState, int> Level;
template <class Owner, class T>
class Owned : public Bindable<T> {
 public:
  using Bindable<T>::Bindable;

 private:
  friend Owner;
  using Bindable<T>::operator=;
  using Bindable<T>::SetValue;
  using Bindable<T>::SetListValue;
  using Bindable<T>::Silent;
  using Bindable<T>::BindTo;
  using Bindable<T>::Unbind;
  using BindableBase::MarkChanged;
  Owned& operator=(const Owned& other) {
    Bindable<T>::operator=(other);
    return *this;
  }
};
