#pragma once

#include <any>
#include <functional>
#include <memory>

#include "engine/objects/Bindable.h"
#include "engine/objects/Content.h"
#include "engine/values/ForEach.h"

// A class publishes what others find by name, once, in its own .cpp file:
//
//   MEMBERS(CurrentUpgradeView, category, CurrentUpgrade, onQueueEmpty, Refresh)
//
// Scenes fill in its fields and wire their events to its operations, clones take its fields over,
// binders read and write it, animation clips and native messages call it. A component without
// published members still needs MEMBERS(Name) to be placed in a scene or cloned. What its bases
// published is found as well.

/// What can be done with every field or argument of one type.
struct FieldType {
  const std::type_info& type;
  void (*load)(void* field, const ContentValue& value);
  void (*copy)(void* to, const void* from);
  std::any (*read)(const void* field);                // null where it can't be copied out
  void (*write)(void* field, const std::any& value);  // throws std::bad_any_cast; null alike
  BindableBase* (*bindable)(void* field);             // null for all but observable values
  std::any (*fresh)(const ContentValue& value);       // a value from content; null alike
};

/// A published field or operation. Functions take a pointer to the class that published it.
struct Member {
  std::string_view name;
  const FieldType* field = nullptr;  // null for an operation
  void* (*address)(void* object) = nullptr;

  const FieldType* yields = nullptr;    // an operation's result
  const FieldType* argument = nullptr;  // the one it takes
  std::any (*call)(void* object, const std::any& argument) = nullptr;
};

/// A member found in an object or one of its bases, ready for use on that object.
struct FoundMember {
  const Member* member = nullptr;
  std::ptrdiff_t base = 0;  // where in the object the class lies that published the member

  explicit operator bool() const { return member != nullptr; }
  void* Address(void* object) const { return member->address(static_cast<char*>(object) + base); }
  std::any Call(void* object, const std::any& argument = {}) const {
    return member->call(static_cast<char*>(object) + base, argument);
  }
};

class ClassInfo {
 public:
  using Create = std::unique_ptr<Component> (*)();

  ClassInfo(std::string_view name, const std::type_info& type, Create create,
            std::vector<Member> members);

  static const ClassInfo* Of(const std::type_info& type);
  static const ClassInfo* ByName(std::string_view name);
  /// The member of that name that an object of exactly this type has; empty when there is none.
  static FoundMember Find(const std::type_info& type, std::string_view name);
  /// Whether objects of a type are also of that class.
  static bool IsA(const std::type_info& type, const std::type_info& base);
  /// Every published field of an object of exactly this type, its bases' first.
  static const std::vector<FoundMember>& Fields(const std::type_info& type);

  const std::string_view name;
  const std::type_info& type;
  const Create create;  // null for a class that is no component or can't be made on its own
  const std::vector<Member> members;
};

namespace members {

template <class T>
struct PropertyValue {
  using type = T;
};
template <class T>
struct PropertyValue<Property<T>> {
  using type = T;
};

template <class T>
constexpr FieldType MakeFieldType() {
  using Value = typename PropertyValue<T>::type;
  constexpr bool copies = std::is_copy_constructible_v<Value> && std::is_copy_assignable_v<Value> &&
                          !std::is_base_of_v<BindableBase, T>;
  FieldType type{typeid(Value),
                 [](void* field, const ContentValue& value) {
                   Content<T>::Load(*static_cast<T*>(field), value);
                 },
                 [](void* to, const void* from) {
                   Content<T>::Copy(*static_cast<T*>(to), *static_cast<const T*>(from));
                 },
                 nullptr,
                 nullptr,
                 nullptr,
                 nullptr};
  if constexpr (copies) {
    type.read = [](const void* field) -> std::any {
      return static_cast<const Value&>(*static_cast<const T*>(field));
    };
    type.write = [](void* field, const std::any& value) {
      *static_cast<T*>(field) = std::any_cast<const Value&>(value);
    };
    if constexpr (std::is_default_constructible_v<Value>) {
      type.fresh = [](const ContentValue& value) -> std::any {
        Value fresh{};
        Content<Value>::Load(fresh, value);
        return fresh;
      };
    }
  }
  if constexpr (std::is_base_of_v<BindableBase, T>) {
    type.bindable = [](void* field) -> BindableBase* { return static_cast<T*>(field); };
  }
  return type;
}

template <class T>
inline const FieldType kFieldType = MakeFieldType<T>();

template <class Class, auto member, class R, class... Args>
Member MakeOperation(std::string_view name) {
  static_assert(sizeof...(Args) <= 1, "a published operation takes one argument at most");
  Member made{.name = name};
  if constexpr (!std::is_void_v<R>) made.yields = &kFieldType<std::decay_t<R>>;
  ((made.argument = &kFieldType<std::decay_t<Args>>), ...);
  made.call = [](void* object, [[maybe_unused]] const std::any& argument) -> std::any {
    Class* self = static_cast<Class*>(object);
    if constexpr (std::is_void_v<R>) {
      (self->*member)(std::any_cast<const std::decay_t<Args>&>(argument)...);
      return {};
    } else {
      return std::decay_t<R>(
          (self->*member)(std::any_cast<const std::decay_t<Args>&>(argument)...));
    }
  };
  return made;
}

template <class Class, auto member, class C, class R, class... Args>
Member Make(std::string_view name, R (C::*)(Args...)) {
  return MakeOperation<Class, member, R, Args...>(name);
}
template <class Class, auto member, class C, class R, class... Args>
Member Make(std::string_view name, R (C::*)(Args...) const) {
  return MakeOperation<Class, member, R, Args...>(name);
}
template <class Class, auto member, class C, class T>
requires(!std::is_function_v<T>) Member Make(std::string_view name, T C::*) {
  return {.name = name, .field = &kFieldType<T>, .address = [](void* object) -> void* {
            return &(static_cast<Class*>(object)->*member);
          }};
}

template <class Class>
constexpr ClassInfo::Create Creator() {
  if constexpr (std::is_base_of_v<Component, Class> && std::is_default_constructible_v<Class>) {
    return []() -> std::unique_ptr<Component> { return std::make_unique<Class>(); };
  } else {
    return nullptr;
  }
}

}  // namespace members

#define MEMBERS(Class, ...)                                                                        \
  static const ClassInfo UNIQUE_NAME(kClassInfo)(#Class, typeid(Class), members::Creator<Class>(), \
                                                 {FOR_EACH(MEMBERS_ONE, Class, __VA_ARGS__)});
#define MEMBERS_ONE(Class, member) members::Make<Class, &Class::member>(#member, &Class::member),
