#pragma once

#include <any>
#include <array>
#include <bit>
#include <functional>
#include <memory>

#include "engine/language/DateTime.h"
#include "engine/language/Dictionary.h"
#include "engine/language/Format.h"
#include "engine/language/Numbers.h"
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
  BindableBase* (*bindable)(void* field);        // null for all but observable values
  std::any (*fresh)(const ContentValue& value);  // from content; null for what can't be copied

  const FieldType* inCell;                  // of observable values: the type of what they hold
  const void* (*value)(const void* field);  // what the field holds
  void (*assign)(void* field, const void* value);  // null where it can't be written
  std::any (*box)(const void* value);              // null alike
  const void* (*inside)(const std::any& box);      // throws std::bad_any_cast; null alike
  std::string (*text)(const void* value);          // null for what has no text form
  Number (*number)(const void* value);             // of numbers, flags and enumerations
  void (*fromNumber)(void* value, Number number);  // null alike
  bool (*same)(const void* a, const void* b);      // null for what can't be compared
  bool (*missing)(const void* value);              // whether a reference leads nowhere
  int (*length)(const void* value);                // of lists
  /// Of a map of observable values: the one of that key, made where nobody has asked for it yet.
  BindableBase* (*cellAt)(void* field, std::string_view key);
};

/// Finds the key that a text names: a member of an enumeration, a number or the text itself. Throws
/// std::invalid_argument.
std::int64_t FindEnumKey(const std::type_info& type, std::string_view name);

/// A pointer to an operation, as the C++ ABI of this platform keeps it; its type knows who calls
/// it.
using AnyOperation = std::array<std::ptrdiff_t, 2>;

/// A published field or operation. Places and functions are those of the class that published it.
struct Member {
  std::string_view name;
  const FieldType* field = nullptr;  // null for an operation
  std::ptrdiff_t offset = 0;         // where in the object the field lies

  const FieldType* yields = nullptr;    // an operation's result
  const FieldType* argument = nullptr;  // the one it takes
  AnyOperation operation{};
  std::any (*call)(void* object, AnyOperation operation, const std::any& argument) = nullptr;
};

/// A member found in an object or one of its bases, ready for use on that object.
struct FoundMember {
  const Member* member = nullptr;
  std::ptrdiff_t base = 0;  // where in the object the class lies that published the member

  explicit operator bool() const { return member != nullptr; }
  void* Address(void* object) const { return static_cast<char*>(object) + base + member->offset; }
  std::any Call(void* object, const std::any& argument = {}) const {
    return member->call(static_cast<char*>(object) + base, member->operation, argument);
  }
};

class ClassInfo {
 public:
  using Create = std::unique_ptr<Component> (*)();

  ClassInfo(std::string_view name, const std::type_info& type, Create create,
            std::initializer_list<Member> members);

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
struct CellMap {
  static constexpr bool value = false;
};
template <class Key, std::derived_from<BindableBase> Cell>
struct CellMap<Dictionary<Key, Cell>> {
  static constexpr bool value = true;
  using Held = typename Cell::CellValue;
  static BindableBase* At(void* field, std::string_view name) {
    auto& cells = *static_cast<Dictionary<Key, Cell>*>(field);
    if constexpr (std::is_same_v<Key, std::string>) {
      return &cells[name];
    } else {
      return &cells[Key(FindEnumKey(typeid(Key), name))];
    }
  }
};

template <class T>
concept IsNumber = std::is_arithmetic_v<T> || std::is_enum_v<T>;

template <class T>
Number ToNumber(const void* value) {
  const T& number = *static_cast<const T*>(value);
  if constexpr (std::is_enum_v<T>) {
    return static_cast<std::underlying_type_t<T>>(number);
  } else {
    return number;
  }
}
template <class T>
void FromNumber(void* value, Number number) {
  const bool real = number.kind == Number::Kind::Float || number.kind == Number::Kind::Double;
  T& to = *static_cast<T*>(value);
  if constexpr (std::is_enum_v<T>) {
    to = T(real ? ToInt<std::int64_t>(number.real) : number.whole);
  } else if constexpr (std::is_same_v<T, bool>) {
    to = real ? number.real != 0 : number.whole != 0;
  } else if constexpr (std::is_integral_v<T>) {
    to = real ? ToInt<T>(number.real) : static_cast<T>(number.whole);
  } else {
    to = static_cast<T>(real ? number.real : double(number.whole));
  }
}

template <class T>
struct PropertyValue {
  using type = T;
};
template <class T>
struct PropertyValue<Property<T>> {
  using type = T;
};

template <class T>
FieldType MakeFieldType();

template <class T>
const FieldType& FieldTypeOf() {
  static const FieldType type = MakeFieldType<T>();
  return type;
}

template <class T>
FieldType MakeFieldType() {
  using Value = typename PropertyValue<T>::type;
  constexpr bool copies = std::is_copy_constructible_v<Value> && std::is_copy_assignable_v<Value> &&
                          !std::is_base_of_v<BindableBase, T> && !CellMap<T>::value;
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
                 [](const void* field) -> const void* {
                   return &static_cast<const Value&>(*static_cast<const T*>(field));
                 }};
  if constexpr (copies) {
    type.assign = [](void* field, const void* value) {
      *static_cast<T*>(field) = *static_cast<const Value*>(value);
    };
    type.box = [](const void* value) -> std::any { return *static_cast<const Value*>(value); };
    type.inside = [](const std::any& box) -> const void* {
      return &std::any_cast<const Value&>(box);
    };
    if constexpr (std::is_default_constructible_v<Value>) {
      type.fresh = [](const ContentValue& value) -> std::any {
        Value fresh{};
        Content<Value>::Load(fresh, value);
        return fresh;
      };
    }
  }
  if constexpr (std::is_class_v<Value> && copies) {
    if constexpr (requires(const Value& v) {
                    v.empty();
                    v.begin();
                  } &&
                  !std::is_convertible_v<const Value&, std::string_view>) {
      type.length = [](const void* v) { return int(static_cast<const Value*>(v)->size()); };
    } else if constexpr (requires(const Value& v) { v == v; }) {
      type.same = [](const void* a, const void* b) {
        return bool(*static_cast<const Value*>(a) == *static_cast<const Value*>(b));
      };
    }
    if constexpr (std::is_constructible_v<bool, const Value&>) {
      type.missing = [](const void* v) { return !*static_cast<const Value*>(v); };
    }
  }
  if constexpr (IsNumber<Value>) {
    type.number = &ToNumber<Value>;
    type.fromNumber = &FromNumber<Value>;
  }
  if constexpr (std::is_convertible_v<const Value&, std::string_view> || IsNumber<Value> ||
                requires(const Value& v) { ToText(v); }) {
    type.text = [](const void* value) {
      return FormatArgument(*static_cast<const Value*>(value)).Write({});
    };
  }
  if constexpr (CellMap<T>::value) {
    type.inCell = &FieldTypeOf<typename CellMap<T>::Held>();
    type.cellAt = &CellMap<T>::At;
  }
  if constexpr (std::is_base_of_v<BindableBase, T>) {
    type.inCell = &FieldTypeOf<typename T::CellValue>();
    type.bindable = [](void* field) -> BindableBase* { return static_cast<T*>(field); };
  }
  return type;
}

/// Calls the operation that a member points to, which takes `Args` and belongs to `Class`.
template <class Class, class Pointer, class R, class... Args>
std::any Call(void* object, AnyOperation operation, [[maybe_unused]] const std::any& argument) {
  Class* self = static_cast<Class*>(object);
  const Pointer pointer = std::bit_cast<Pointer>(operation);
  if constexpr (std::is_void_v<R>) {
    (self->*pointer)(std::any_cast<const std::decay_t<Args>&>(argument)...);
    return {};
  } else {
    return std::decay_t<R>((self->*pointer)(std::any_cast<const std::decay_t<Args>&>(argument)...));
  }
}

template <class Class, class R, class... Args, class Pointer>
Member MakeOperation(std::string_view name, Pointer pointer) {
  static_assert(sizeof...(Args) <= 1, "a published operation takes one argument at most");
  Member made{.name = name, .operation = std::bit_cast<AnyOperation>(pointer)};
  if constexpr (!std::is_void_v<R>) made.yields = &FieldTypeOf<std::decay_t<R>>();
  ((made.argument = &FieldTypeOf<std::decay_t<Args>>()), ...);
  made.call = &Call<Class, Pointer, R, Args...>;
  return made;
}

template <class Class, class C, class R, class... Args>
Member Make(std::string_view name, R (C::*operation)(Args...)) {
  return MakeOperation<Class, R, Args...>(name, operation);
}
template <class Class, class C, class R, class... Args>
Member Make(std::string_view name, R (C::*operation)(Args...) const) {
  return MakeOperation<Class, R, Args...>(name, operation);
}
/// The same ABI keeps a pointer to a field as the field's place in its class.
template <class Class, class C, class T>
requires(!std::is_function_v<T>) Member Make(std::string_view name, T C::*field) {
  return {name, &FieldTypeOf<T>(), std::bit_cast<std::ptrdiff_t>(static_cast<T Class::*>(field))};
}

template <class Class>
std::string_view NameAfterBases(std::string_view name) {
  if constexpr (requires { Class::PublishTemplateMembers(); }) Class::PublishTemplateMembers();
  return name;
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

// The types that most published fields have, and cells with them: made once, in Members.cpp, and
// not by every file that has such a field.
#define COMMON_FIELD_TYPES(make)                                                                   \
  make(bool) make(int) make(std::int64_t) make(float) make(std::string) make(Vector2) make(Colour) \
      make(DateTime) make(TimeSpan) make(std::vector<std::string>)
#define MADE_ELSEWHERE(T)                                     \
  extern template class Bindable<T>;                          \
  extern template const FieldType& members::FieldTypeOf<T>(); \
  extern template const FieldType& members::FieldTypeOf<Bindable<T>>();
COMMON_FIELD_TYPES(MADE_ELSEWHERE)

#define MEMBERS(Class, ...)                                                                \
  static const ClassInfo UNIQUE_NAME(kClassInfo)(members::NameAfterBases<Class>(#Class),   \
                                                 typeid(Class), members::Creator<Class>(), \
                                                 {FOR_EACH(MEMBERS_ONE, Class, __VA_ARGS__)});
#define MEMBERS_ONE(Class, member) members::Make<Class>(#member, &Class::member),

/// The same for a class template, inside its body: what derives from it and has its own MEMBERS
/// has these too.
///
///   template <class Item>
///   class ItemView : public ItemViewBase {
///     TEMPLATE_MEMBERS(ItemView, ItemBinding)
#define TEMPLATE_MEMBERS(Class, ...)                                          \
 public:                                                                      \
  static void PublishTemplateMembers() {                                      \
    static const ClassInfo info({}, typeid(Class), nullptr,                   \
                                {FOR_EACH(MEMBERS_ONE, Class, __VA_ARGS__)}); \
  }                                                                           \
                                                                              \
 private:
