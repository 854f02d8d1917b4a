#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <typeinfo>

class Component;

/// A hook of a base class that does its work only when derived classes call it from theirs:
///
///   void Selectable::OnEnable() {
///     BaseHookRuns<Selectable, "OnEnable">();
///
/// Tests watch over it: the first component of a class that forgets the call is an error that names
/// both.
class BaseHook {
 public:
  BaseHook(const std::type_info& owner, std::string_view hook);
  void Runs() const;

  static inline bool watching = false;
  /// Runs a hook and throws std::logic_error when it left out that of a base.
  static void Watch(const Component& component, std::string_view hook,
                    const std::function<void()>& run);

 private:
  const std::type_info& owner_;
  const std::string_view hook_;
};

template <std::size_t size>
struct HookName {
  constexpr HookName(const char (&name)[size]) { std::copy_n(name, size, text); }
  char text[size];
};

/// Known from the start of the program, whether or not it ever runs.
template <class Owner, HookName name>
inline const BaseHook kBaseHook(typeid(Owner), name.text);

template <class Owner, HookName name>
void BaseHookRuns() {
  kBaseHook<Owner, name>.Runs();
}
