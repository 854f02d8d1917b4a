#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <variant>
#include <vector>

#include "engine/objects/Global.h"

/// What travels to and from native code.
using NativeValue = std::variant<std::monostate, std::string, int, bool>;

/// A call into native code failed there.
class NativeError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// A class of the device's own plug-ins, whose static methods are called by name. Where the device
/// has none, a stand-in answers; without one, the call is an error of its own kind.
class NativeClass {
 public:
  explicit NativeClass(std::string name) : name_(std::move(name)) {}

  /// R is std::string, int, bool or void.
  template <class R = void, class... Args>
  R Call(const std::string& method, const Args&... arguments) const {
    NativeValue result = CallUntyped(method, {NativeValue(arguments)...});
    if constexpr (!std::is_void_v<R>) {
      if (R* value = std::get_if<R>(&result)) return std::move(*value);
      throw NativeError(name_ + "." + method + " answers with something else");
    }
  }

 private:
  NativeValue CallUntyped(const std::string& method, std::vector<NativeValue> arguments) const;

  std::string name_;
};

/// The other side of NativeClass: who answers calls, and how native code sends messages back.
class NativeBridge {
 public:
  using StandIn =
      std::function<NativeValue(const std::string& method, const std::vector<NativeValue>&)>;

  static void Provide(const std::string& className, StandIn standIn);

  /// Calls a published operation of a component on the object of that name, before the next frame's
  /// hooks. May be sent from any thread.
  static void Send(std::string object, std::string operation, std::string text = {});

  /// For the frame loop.
  static void DeliverMessages();
};
