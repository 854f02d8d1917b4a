#pragma once

#include <cstring>
#include <functional>
#include <type_traits>

#include "engine/values/Trackable.h"

struct NoOwner {};
/// Says that a lambda may be called for ever: it refers to nothing that can die.
inline constexpr NoOwner kNoOwner;

template <class Signature>
class Callback;

/// Something to call: an operation of an object, `{this, &Page::Refresh}`, a lambda that belongs to
/// an object, `{this, [this] { ... }}`, or a free function. An operation may leave the arguments
/// out. Two callbacks are equal when they call the same operation of the same object; a lambda
/// equals only its own copies. Does nothing when it is empty or its owner is gone.
template <class R, class... Args>
class Callback<R(Args...)> {
 public:
  Callback() = default;
  Callback(std::nullptr_t) {}

  template <std::derived_from<Trackable> T, class Operation>
  requires std::is_member_function_pointer_v<Operation> Callback(T* owner, Operation operation)
      : Callback(owner->LifeOf(), owner, operation) {}

  /// For as long as `life` lasts, which must end before the owner does.
  template <class T, class Operation>
  requires std::is_member_function_pointer_v<Operation> Callback(const CountedPtr<Life>& life,
                                                                 T* owner, Operation operation)
      : life_(life), target_(owner), call_(&CallOperation<T, Operation>) {
    static_assert(sizeof operation <= sizeof operation_);
    std::memcpy(operation_, &operation, sizeof operation);
  }

  template <class Lambda>
  requires std::is_class_v<Lambda> Callback(const Trackable* owner, Lambda lambda)
      : Callback(owner->LifeOf(), std::move(lambda)) {}

  template <class Lambda>
  requires std::is_class_v<Lambda> Callback(NoOwner, Lambda lambda)
      : Callback(Life::Endless(), std::move(lambda)) {}

  Callback(R (*function)(Args...)) : life_(Life::Endless()), call_(&CallFunction) {
    std::memcpy(operation_, &function, sizeof function);
  }

  R operator()(Args... args) const {
    if (life_->over) return R();
    return call_(*this, std::forward<Args>(args)...);
  }

  /// There is something to call, and its owner lives.
  explicit operator bool() const { return !life_->over; }

  /// The object whose operation or lambda this is, for those who ask about it.
  const CountedPtr<Life>& OwnersLife() const { return life_; }

  friend bool operator==(const Callback& a, const Callback& b) {
    return a.target_ == b.target_ && a.body_ == b.body_ &&
           std::memcmp(a.operation_, b.operation_, sizeof operation_) == 0;
  }

  template <class Lambda>
  requires std::is_class_v<Lambda> Callback(const CountedPtr<Life>& life, Lambda lambda)
      : life_(life), call_(&CallLambda<Lambda>), body_(new LambdaBody<Lambda>(std::move(lambda))) {}

 private:
  struct Body : Counted {
    virtual ~Body() = default;
  };
  template <class Lambda>
  struct LambdaBody : Body {
    explicit LambdaBody(Lambda lambda) : lambda(std::move(lambda)) {}
    Lambda lambda;
  };

  template <class F, class... Front>
  static R Call(F& f, Front... front, Args... args) {
    if constexpr (std::is_invocable_v<F&, Front..., Args...>) {
      return static_cast<R>(std::invoke(f, front..., std::forward<Args>(args)...));
    } else {
      return static_cast<R>(std::invoke(f, front...));
    }
  }
  template <class T, class Operation>
  static R CallOperation(const Callback& self, Args... args) {
    Operation operation;
    std::memcpy(&operation, self.operation_, sizeof operation);
    return Call<Operation, T*>(operation, static_cast<T*>(self.target_),
                               std::forward<Args>(args)...);
  }
  template <class Lambda>
  static R CallLambda(const Callback& self, Args... args) {
    CountedPtr<Body> body = self.body_;  // the lambda may replace the callback that holds it
    return Call<Lambda>(static_cast<LambdaBody<Lambda>&>(*body).lambda,
                        std::forward<Args>(args)...);
  }
  static R CallFunction(const Callback& self, Args... args) {
    R (*function)(Args...);
    std::memcpy(&function, self.operation_, sizeof function);
    return function(std::forward<Args>(args)...);
  }

  CountedPtr<Life> life_ = Life::None();
  void* target_ = nullptr;
  R (*call_)(const Callback&, Args...) = nullptr;
  void* operation_[2] = {};
  CountedPtr<Body> body_;
};
