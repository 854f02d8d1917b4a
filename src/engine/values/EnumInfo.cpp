/*
 * Enters each enumeration's EnumInfo into process-wide maps by type and by name, and finds members
 * by binary search in sorted copies of their list. The maps hold the address of the EnumInfo
 * itself, so it must stay in place for as long as anyone looks it up.
 */
#include "engine/values/EnumInfo.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <typeindex>
#include <unordered_map>

namespace {

struct Registry {
  std::unordered_map<std::type_index, const EnumInfo*> byType;
  std::unordered_map<std::string_view, const EnumInfo*> byName;
};

Registry& AllEnums() {
  // Made on first use, because static EnumInfo objects in different .cpp files are constructed in
  // no fixed order.
  static auto& registry = *new Registry;
  return registry;
}

template <class Map, class Key>
const EnumInfo* Look(const Map& map, const Key& key) {
  auto found = map.find(key);
  return found == map.end() ? nullptr : found->second;
}

using Members = std::vector<EnumInfo::Member>;
using Member = EnumInfo::Member;

// Stable, so where two members share a value, Find and NameOf give the one declared first.
Members Sorted(Members members, bool (*before)(const Member&, const Member&)) {
  std::stable_sort(members.begin(), members.end(), before);
  return members;
}
bool NameBefore(const Member& a, const Member& b) { return a.name < b.name; }
bool ValueBefore(const Member& a, const Member& b) {
  // Unsigned, -1 becomes the largest number: -1, 0, 2 sorts as 0, 2, -1.
  return std::uint64_t(a.value) < std::uint64_t(b.value);
}

}  // namespace

// The copies read this->members because the parameter is already moved from.
EnumInfo::EnumInfo(std::string_view name, const std::type_info& type, std::vector<Member> members)
    : name(name),
      members(std::move(members)),
      byValue(Sorted(this->members, ValueBefore)),
      byName_(Sorted(this->members, NameBefore)) {
  // A type published again keeps its first entry; only a new type under a taken name aborts.
  const bool isNewType = AllEnums().byType.emplace(type, this).second;
  if (AllEnums().byName.emplace(name, this).second || !isNewType) return;
  std::fprintf(stderr, "There are two enumerations %s\n", std::string(name).c_str());
  std::abort();
}

const EnumInfo* EnumInfo::Of(const std::type_info& type) { return Look(AllEnums().byType, type); }
const EnumInfo* EnumInfo::ByName(std::string_view name) { return Look(AllEnums().byName, name); }

const EnumInfo::Member* EnumInfo::Find(std::string_view name) const {
  auto found = std::lower_bound(byName_.begin(), byName_.end(), Member{name, 0}, NameBefore);
  return found != byName_.end() && found->name == name ? &*found : nullptr;
}

const EnumInfo::Member* EnumInfo::Find(std::int64_t value) const {
  auto found = std::lower_bound(byValue.begin(), byValue.end(), Member{{}, value}, ValueBefore);
  return found != byValue.end() && found->value == value ? &*found : nullptr;
}

std::string EnumInfo::NameOf(std::int64_t value) const {
  const Member* member = Find(value);
  return member ? std::string(member->name) : std::to_string(value);
}
