#pragma once

#include <limits>
#include <map>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/content/ContentValue.h"
#include "engine/language/Dictionary.h"
#include "engine/math/Colour.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Rect.h"
#include "engine/objects/Property.h"
#include "engine/values/Event.h"
#include "engine/values/Handle.h"

class Asset;
template <class T>
class Bindable;
class Component;
class SceneObject;

/// How a field of type T is read from a content file, and what of it a clone takes over. Types that
/// are no numbers, texts or records of published fields specialise it.
template <class T>
struct Content;

namespace content {

/// Fills in a record from its published fields.
void LoadRecord(void* record, const std::type_info& type, const ContentValue& value);
void CopyRecord(void* to, const void* from, const std::type_info& type);
bool IsPublished(const std::type_info& type);
long long LoadEnum(const std::type_info& type, const ContentValue& value);

/// What a reference in a content file names: "name", "path/name" or "path:Component" among the
/// scene's objects, or { "template": "name" }.
SceneObject& FindObject(const ContentValue& value);
SceneObject& FindObject(const ContentValue& value, std::string_view path);
/// The first object below that one that the path leads to; null where there is none.
SceneObject* FindBelow(const SceneObject& object, std::string_view path);
Component* FindComponent(const ContentValue& value, const std::function<bool(Component&)>& fits,
                         const std::type_info& wanted);
Handle<Asset> FindAsset(const ContentValue& value, const std::type_info& kind);

/// The copy of a thing that is being cloned with its surroundings, or the thing itself.
SceneObject* Twin(SceneObject* object);
Component* Twin(Component* component);

}  // namespace content

template <class T>
struct Content {
  static void Load(T& field, const ContentValue& value) {
    if constexpr (std::is_same_v<T, bool>) {
      field = value.Flag();
    } else if constexpr (std::is_integral_v<T>) {
      using Limits = std::numeric_limits<T>;
      field = T(value.Whole((long long)Limits::min(), sizeof(T) == 8
                                                          ? std::numeric_limits<long long>::max()
                                                          : (long long)Limits::max()));
    } else if constexpr (std::is_floating_point_v<T>) {
      field = T(value.Number());
    } else if constexpr (std::is_enum_v<T>) {
      field = T(content::LoadEnum(typeid(T), value));
    } else if constexpr (std::is_class_v<T>) {
      content::LoadRecord(&field, typeid(T), value);
    } else {
      value.Fail("a field of this type is not set by content");
    }
  }
  static void Copy(T& to, const T& from) {
    if constexpr (std::is_class_v<T>) {
      static const bool published = content::IsPublished(typeid(T));
      if (published) return content::CopyRecord(&to, &from, typeid(T));
    }
    if constexpr (std::is_copy_assignable_v<T>) to = from;
  }
};

/// A type whose values are copied as they are, and read by a function of its own.
template <class T>
struct ContentOfValue {
  static void Load(T& field, const ContentValue& value);
  static void Copy(T& to, const T& from) { to = from; }
};
template <>
struct Content<std::string> : ContentOfValue<std::string> {};
template <>
struct Content<Vector2> : ContentOfValue<Vector2> {};  // [x, y]
template <>
struct Content<Vector3> : ContentOfValue<Vector3> {};  // [x, y, z]
template <>
struct Content<Quaternion> : ContentOfValue<Quaternion> {};  // [x, y, z] in degrees
template <>
struct Content<Colour> : ContentOfValue<Colour> {};  // "#rrggbb" or "#rrggbbaa"
template <>
struct Content<Rect> : ContentOfValue<Rect> {};  // [x, y, width, height]

template <class T>
struct Content<std::vector<T>> {
  static void Load(std::vector<T>& field, const ContentValue& value) {
    field.clear();
    for (std::size_t i = 0; i < value.Size(); ++i) {
      T item{};
      Content<T>::Load(item, value.At(i));
      field.push_back(std::move(item));
    }
  }
  static void Copy(std::vector<T>& to, const std::vector<T>& from) {
    to.clear();
    to.reserve(from.size());
    for (const T& source : from) {
      T item{};
      Content<T>::Copy(item, source);
      to.push_back(std::move(item));
    }
  }
};

/// { "name": value, ... }
template <class T>
struct Content<std::map<std::string, T>> {
  static void Load(std::map<std::string, T>& field, const ContentValue& value) {
    field.clear();
    value.ForEach([&](const std::string& name, const ContentValue& item) {
      Content<T>::Load(field[name], item);
    });
  }
  static void Copy(std::map<std::string, T>& to, const std::map<std::string, T>& from) {
    to.clear();
    for (const auto& [name, item] : from) Content<T>::Copy(to[name], item);
  }
};

template <class T>
struct Content<std::optional<T>> {
  static void Load(std::optional<T>& field, const ContentValue& value) {
    if (value.IsNull()) return field.reset();
    Content<T>::Load(field.emplace(), value);
  }
  static void Copy(std::optional<T>& to, const std::optional<T>& from) {
    to.reset();
    if (from) Content<T>::Copy(to.emplace(), *from);
  }
};

template <class T>
struct Content<Property<T>> {
  static void Load(Property<T>& field, const ContentValue& value) {
    Content<T>::Load(field.Silent(), value);
  }
  static void Copy(Property<T>& to, const Property<T>& from) {
    Content<T>::Copy(to.Silent(), *from);
  }
};

template <class T>
struct Content<Handle<T>> {
  static void Load(Handle<T>& field, const ContentValue& value) {
    if (value.IsNull()) {
      field = nullptr;
    } else if constexpr (std::is_base_of_v<Asset, T>) {
      field = dynamic_cast<T*>(content::FindAsset(value, typeid(T)).get());
    } else if constexpr (std::is_same_v<T, SceneObject>) {
      field = &content::FindObject(value);
    } else {
      Component* component = content::FindComponent(
          value, [](Component& c) { return std::is_same_v<T, Component> || dynamic_cast<T*>(&c); },
          typeid(T));
      field = Handle<T>(dynamic_cast<T*>(component), *component);
    }
  }
  static void Copy(Handle<T>& to, const Handle<T>& from) {
    T* thing = from.get();
    if constexpr (std::is_base_of_v<Asset, T>) {
      to = from;
    } else if constexpr (std::is_same_v<T, SceneObject>) {
      to = content::Twin(thing);
    } else if (!thing) {
      to = nullptr;
    } else {
      Component* twin = content::Twin(dynamic_cast<Component*>(thing));
      to = twin ? Handle<T>(dynamic_cast<T*>(twin), *twin) : from;
    }
  }
};

/// A clone's cell holds what the content says, and tells of its first value like a new one.
template <class Cell>
requires requires { typename Cell::CellValue; }
struct Content<Cell> {
  using Value = typename Cell::CellValue;
  static void Load(Cell& field, const ContentValue& value) {
    Content<Value>::Load(Silent(field), value);
  }
  static void Copy(Cell& to, const Cell& from) {
    if constexpr (std::is_copy_assignable_v<Value>) Content<Value>::Copy(Silent(to), *from);
  }

 private:
  static Value& Silent(Bindable<Value>& cell) { return cell.Silent(); }
};

/// Maps of cells are filled by code alone; a clone's begin empty.
template <class Key, class Cell>
requires requires { typename Cell::CellValue; }
struct Content<Dictionary<Key, Cell>> {
  static void Load(Dictionary<Key, Cell>&, const ContentValue& value) {
    value.Fail("values that the code fills in are not set by content");
  }
  static void Copy(Dictionary<Key, Cell>&, const Dictionary<Key, Cell>&) {}
};

/// Run-time listeners belong to the object they were added to.
template <class... Args>
struct Content<Event<Args...>> {
  static void Load(Event<Args...>&, const ContentValue& value) {
    value.Fail("an event of the code's own is not set by content");
  }
  static void Copy(Event<Args...>&, const Event<Args...>&) {}
};
