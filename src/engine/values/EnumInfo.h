#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

/// The member names of an enumeration, for content, texts and logs. An enumeration publishes them
/// once, in a .cpp file: ENUM_MEMBERS(TextAnchor, UpperLeft, UpperCentre, ...)
class EnumInfo {
 public:
  struct Member {
    std::string_view name;
    std::int64_t value;
  };

  EnumInfo(std::string_view name, const std::type_info& type, std::vector<Member> members);

  /// Null for an enumeration that has published nothing.
  static const EnumInfo* Of(const std::type_info& type);
  static const EnumInfo* ByName(std::string_view name);

  /// Null where there is no such member.
  const Member* Find(std::string_view name) const;
  const Member* Find(std::int64_t value) const;
  /// The member's name, or the number where no member has it.
  std::string NameOf(std::int64_t value) const;

  const std::string_view name;
  const std::vector<Member> members;  // in the order of their declaration
  const std::vector<Member> byValue;  // in that of their values, the negative ones last

 private:
  const std::vector<Member> byName_;
};

template <class E>
requires std::is_enum_v<E> std::string EnumName(E value) {
  const EnumInfo* info = EnumInfo::Of(typeid(E));
  return info ? info->NameOf(std::int64_t(value)) : std::to_string(std::int64_t(value));
}

#include "engine/values/ForEach.h"

#define ENUM_MEMBERS(Enum, ...)                                     \
  static const EnumInfo UNIQUE_NAME(kEnumInfo)(#Enum, typeid(Enum), \
                                               {FOR_EACH(ENUM_MEMBER, Enum, __VA_ARGS__)});
#define ENUM_MEMBER(Enum, member) {#member, std::int64_t(Enum::member)},
