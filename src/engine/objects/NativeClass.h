#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <variant>
#include <vector>

#include "engine/values/Global.h"

class NativeMethods;
/// An object of native code.
using NativeObject = std::shared_ptr<const NativeMethods>;
/// What travels to and from native code.
using NativeValue = std::variant<std::monostate, std::string, int, bool, NativeObject>;

/// A call into native code failed there.
class NativeError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// What native code offers, called by name: the methods of a class or of an object.
class NativeMethods {
 public:
  virtual ~NativeMethods() = default;

  /// R is std::string, int, bool, NativeObject or void.
  template <class R = void, class... Args>
  R Call(const std::string& method, const Args&... arguments) const {
    NativeValue result = CallUntyped(method, {NativeValue(arguments)...});
    if constexpr (!std::is_void_v<R>) {
      if (R* value = std::get_if<R>(&result)) return std::move(*value);
      throw NativeError(method + " answers with something else");
    }
  }

 private:
  virtual NativeValue CallUntyped(const std::string& method,
                                  std::vector<NativeValue> arguments) const = 0;
};

/// A class of the device's own plug-ins, with its static methods. Where the device has none, a
/// stand-in answers; without one, the call is an error of its own kind.
class NativeClass : public NativeMethods {
 public:
  explicit NativeClass(std::string name) : name_(std::move(name)) {}

  NativeObject New(const std::string& text) const { return Call<NativeObject>("new", text); }

 private:
  NativeValue CallUntyped(const std::string& method,
                          std::vector<NativeValue> arguments) const override;

  std::string name_;
};

/// The other side of NativeClass: who answers calls, and how native code sends messages back.
class NativeBridge {
 public:
  using StandIn =
      std::function<NativeValue(const std::string& method, const std::vector<NativeValue>&)>;

  static void Provide(const std::string& className, StandIn standIn);
  /// For stand-ins that make objects.
  static NativeObject MakeObject(StandIn standIn);

  /// What Android calls the running program; some plug-ins want to be given it.
  static Global<NativeObject> activity;

  /// Calls a published operation of a component on the object of that name, before the next frame's
  /// hooks. May be sent from any thread.
  static void Send(std::string object, std::string operation, std::string text = {});

  /// For the frame loop.
  static void DeliverMessages();
};
