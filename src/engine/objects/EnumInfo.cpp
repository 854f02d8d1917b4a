/*
 * Gathers the EnumInfo objects as they are constructed into two process-wide tables, by C++ type
 * and by name, and translates between member names and numbers with a linear search of the member
 * list.
 */
#include "engine/objects/EnumInfo.h"

#include <algorithm>
#include <typeindex>
#include <unordered_map>

namespace {

struct Registry {
  std::unordered_map<std::type_index, const EnumInfo*> byType;
  std::unordered_map<std::string_view, const EnumInfo*> byName;
};

Registry& AllEnums() {
  // Made on first use and not destroyed, so static infos can register and be looked up whatever
  // order statics are set up or torn down in.
  static auto& registry = *new Registry;
  return registry;
}

template <class Map, class Key>
const EnumInfo* Look(const Map& map, const Key& key) {
  auto found = map.find(key);
  return found == map.end() ? nullptr : found->second;
}

}  // namespace

EnumInfo::EnumInfo(std::string_view name, const std::type_info& type, std::vector<Member> members)
    : name(name), members(std::move(members)) {
  // The tables keep this bare address and emplace leaves an earlier entry in place, so an info
  // must outlive every lookup.
  AllEnums().byType.emplace(type, this);
  AllEnums().byName.emplace(name, this);
}

const EnumInfo* EnumInfo::Of(const std::type_info& type) { return Look(AllEnums().byType, type); }
const EnumInfo* EnumInfo::ByName(std::string_view name) { return Look(AllEnums().byName, name); }

const EnumInfo::Member* EnumInfo::Find(std::string_view name) const {
  auto found = std::find_if(members.begin(), members.end(),
                            [&](const Member& member) { return member.name == name; });
  return found == members.end() ? nullptr : &*found;
}

std::string EnumInfo::NameOf(std::int64_t value) const {
  auto found = std::find_if(members.begin(), members.end(),
                            [&](const Member& member) { return member.value == value; });
  return found == members.end() ? std::to_string(value) : std::string(found->name);
}
