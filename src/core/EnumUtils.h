#pragma once

#include <optional>
#include <type_traits>

#include "engine/language/Dictionary.h"
#include "engine/values/EnumInfo.h"

/// What can be asked about an enumeration as a whole. Its members come in the order of their
/// values, the negative ones last: numbered ones as they are declared, hashed ones in a fixed
/// order. An enumeration that has published no names is an error.
namespace EnumUtils {

const EnumInfo& InfoOf(const std::type_info& type);
std::optional<std::int64_t> FindValue(const EnumInfo& info, std::string_view text);
[[noreturn]] void ThrowNoMember(const EnumInfo& info, std::string_view text);

template <class E>
const EnumInfo& InfoOf() {
  static const EnumInfo& info = InfoOf(typeid(E));
  return info;
}

template <class E>
const std::vector<E>& GetValues() {
  static const std::vector<E> values = [] {
    std::vector<E> all;
    for (const EnumInfo::Member& member : InfoOf<E>().byValue) all.push_back(E(member.value));
    return all;
  }();
  return values;
}

template <class E>
std::vector<std::string> GetNames() {
  std::vector<std::string> names;
  for (const EnumInfo::Member& member : InfoOf<E>().byValue) names.emplace_back(member.name);
  return names;
}

template <class E>
Dictionary<E, std::string> GetNamesDictionary() {
  Dictionary<E, std::string> names;
  for (const EnumInfo::Member& member : InfoOf<E>().byValue) names[E(member.value)] = member.name;
  return names;
}

template <class E>
int GetCount() {
  return static_cast<int>(InfoOf<E>().members.size());
}

/// The value that a text names: a member by its exact name, several joined by commas, or any number
/// of the enumeration's type.
template <class E>
std::optional<E> TryParse(std::string_view text) {
  std::optional<std::int64_t> value = FindValue(InfoOf<E>(), text);
  auto narrow = static_cast<std::underlying_type_t<E>>(value.value_or(0));
  return value && *value == static_cast<std::int64_t>(narrow) ? std::optional(E(narrow))
                                                              : std::nullopt;
}

/// Throws std::invalid_argument when the text names no value.
template <class E>
E Parse(std::string_view text) {
  std::optional<E> value = TryParse<E>(text);
  if (!value) ThrowNoMember(InfoOf<E>(), text);
  return *value;
}

template <class E>
E SafeParse(std::string_view text, E fallback) {
  return TryParse<E>(text).value_or(fallback);
}

/// Takes out what is no member.
template <class E>
void RemoveInvalidEntries(std::vector<E>& list) {
  std::erase_if(list, [](E entry) { return !InfoOf<E>().Find(std::int64_t(entry)); });
}

}  // namespace EnumUtils
