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
  virtual ~BindableBase() = default;

  virtual std::any GetValue() const = 0;
  virtual const std::type_info& ValueType() const = 0;

  /// Tells the listeners, although the value may be the same.
  void MarkChanged() { Changed(); }

  Event<> Changed;
};

/// A value that tells its listeners when it changes, at once and inside the assignment.
/// - The first assignment always tells them, later ones only when the value differs.
/// - Listeners read the new value, and may assign again.
/// - Bound to another cell, it shows that cell's value and changes, and ignores assignments.
template <class T>
class Bindable : public BindableBase {
 public:
  using Comparer = bool (*)(const T&, const T&);

  explicit Bindable(T initial = {}, Comparer same = nullptr)
      : value_(std::move(initial)), same_(same) {}
  Bindable(const Bindable&) = delete;

  Bindable& operator=(T value) {
    if (!boundTo_) SetValue(std::move(value));
    return *this;
  }
  Bindable& operator=(const Bindable& other) { return *this = T(other.Value()); }

  virtual const T& Value() const { return boundTo_ ? boundTo_->Value() : value_; }
  const T& operator*() const { return Value(); }
  const T* operator->() const { return &Value(); }
  operator const T&() const { return Value(); }

  /// Stores and tells also while bound; the stored value shows once the cell is unbound.
  virtual void SetValue(T value) {
    if (initialised_ && (same_ ? same_(Value(), value) : SameValue(Value(), value))) return;
    value_ = std::move(value);
    bool first = !initialised_;
    Changed();
    // Later on, a listener may have dropped the model object that holds the cell.
    if (first) initialised_ = true;
  }

  void BindTo(Bindable* target) {
    if (boundTo_ == target) return;
    if (boundTo_) boundTo_->Changed -= {this, &Bindable::MarkChanged};
    boundTo_ = target;
    if (target) target->Changed += {this, &Bindable::MarkChanged};
    MarkChanged();
  }
  void Unbind() { BindTo(nullptr); }

  std::any GetValue() const override { return Value(); }
  const std::type_info& ValueType() const override { return typeid(T); }

 private:
  T value_;
  Comparer same_;
  Handle<Bindable> boundTo_;
  bool initialised_ = false;
};

/// Sets a list only where it differs from the present one.
template <class T>
void SetListValue(Bindable<std::vector<T>>& cell, std::vector<T> list) {
  if (cell.Value() != list) cell = std::move(list);
}
