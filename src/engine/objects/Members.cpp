/*
 * Records what classes publish as their ClassInfo objects are constructed, and answers lookups
 * that also reach into base classes. Each hit carries the distance from the start of the object to
 * the publishing base, so the member can be used on a derived object. Results are cached per type,
 * and a field list is kept as first collected, so a class and its bases must be registered before
 * Fields is asked about it.
 */
#include "engine/objects/Members.h"

#include <cxxabi.h>

#include <cstdio>
#include <cstdlib>

#include <typeindex>
#include <unordered_map>

#include "engine/values/TypeName.h"

namespace {

struct Registry {
  std::unordered_map<std::type_index, const ClassInfo*> byType;
  std::unordered_map<std::string_view, const ClassInfo*> byName;
  std::unordered_map<std::type_index, std::unordered_map<std::string, FoundMember>> found;
  std::unordered_map<std::type_index, std::vector<FoundMember>> fields;
};

Registry& AllClasses() {
  static auto& registry = *new Registry;
  return registry;
}

/// Calls `visit` with each direct base and where it lies in the object. The compiler keeps that in
/// the type's run-time information, in the form that the C++ ABI of this platform fixes.
template <class Visit>
void ForEachBase(const std::type_info& type, const Visit& visit) {
  // This form stands for a single public, non-virtual base at offset 0. A type without bases
  // matches neither cast and gets no visit.
  if (auto* single = dynamic_cast<const abi::__si_class_type_info*>(&type)) {
    visit(*single->__base_type, 0);
  } else if (auto* several = dynamic_cast<const abi::__vmi_class_type_info*>(&type)) {
    for (unsigned i = 0; i < several->__base_count; ++i) {
      const abi::__base_class_type_info& base = several->__base_info[i];
      // A virtual base has no fixed place to add, and a base that isn't public is not part of what
      // others may use.
      if (base.__is_public_p() && !base.__is_virtual_p()) visit(*base.__base_type, base.__offset());
    }
  }
}

FoundMember Search(const std::type_info& type, std::string_view name) {
  if (const ClassInfo* info = ClassInfo::Of(type)) {
    // The class's own members come first, so they hide those of the same name in its bases.
    for (const Member& member : info->members) {
      if (member.name == name) return {&member, 0};
    }
  }
  FoundMember found;
  ForEachBase(type, [&](const std::type_info& base, std::ptrdiff_t offset) {
    if (found) return;
    found = Search(base, name);
    // Offsets add up on the way back: a member published by a base at 8 within a base at 16 ends
    // with 24.
    found.base += offset;
  });
  return found;
}

void CollectFields(const std::type_info& type, std::ptrdiff_t at,
                   std::vector<FoundMember>& fields) {
  // Bases go first, each with its place in the whole object, which gives the order that Fields
  // promises.
  ForEachBase(type, [&](const std::type_info& base, std::ptrdiff_t offset) {
    CollectFields(base, at + offset, fields);
  });
  const ClassInfo* info = ClassInfo::Of(type);
  if (!info) return;
  for (const Member& member : info->members) {
    if (member.field) fields.push_back({&member, at});
  }
}

}  // namespace

std::int64_t FindEnumKey(const std::type_info& type, std::string_view name) {
  if (const EnumInfo* info = EnumInfo::Of(type)) {
    if (const EnumInfo::Member* member = info->Find(name)) return member->value;
  }
  // Reached for key types that aren't published enumerations and for names that no member has; the
  // number isn't checked against the members.
  if (std::optional<std::int64_t> number = Parse<std::int64_t>(name)) return *number;
  throw std::invalid_argument("there is no " + TypeName(type) + " \"" + std::string(name) + "\"");
}

ClassInfo::ClassInfo(std::string_view name, const std::type_info& type, Create create,
                     std::initializer_list<Member> members)
    : name(name), type(type), create(create), members(members) {
  AllClasses().byType.emplace(type, this);
  if (name.empty()) return;  // of a template
  auto [known, isNew] = AllClasses().byName.emplace(name, this);
  // The same type may register again, and the first info stays. Two types under one name would
  // make lookups by name ambiguous, so the program stops.
  if (!isNew && known->second->type != type) {
    std::fprintf(stderr, "There are two classes %s: %s and %s\n", std::string(name).c_str(),
                 TypeName(known->second->type).c_str(), TypeName(type).c_str());
    std::abort();
  }
}

const ClassInfo* ClassInfo::Of(const std::type_info& type) {
  auto found = AllClasses().byType.find(type);
  return found == AllClasses().byType.end() ? nullptr : found->second;
}

const ClassInfo* ClassInfo::ByName(std::string_view name) {
  auto found = AllClasses().byName.find(name);
  return found == AllClasses().byName.end() ? nullptr : found->second;
}

FoundMember ClassInfo::Find(const std::type_info& type, std::string_view name) {
  auto& cache = AllClasses().found[type];
  if (auto known = cache.find(std::string(name)); known != cache.end()) return known->second;
  FoundMember found = Search(type, name);
  // Only hits are cached, so a name that was asked for too early can still be found once its class
  // has registered.
  if (found) cache.emplace(name, found);
  return found;
}

bool ClassInfo::IsA(const std::type_info& type, const std::type_info& base) {
  if (type == base) return true;
  bool found = false;
  ForEachBase(type, [&](const std::type_info& one, std::ptrdiff_t) { found |= IsA(one, base); });
  return found;
}

const std::vector<FoundMember>& ClassInfo::Fields(const std::type_info& type) {
  auto [entry, isNew] = AllClasses().fields.try_emplace(type);
  if (isNew) CollectFields(type, 0, entry->second);
  // Later insertions into an unordered_map leave its elements in place, so callers may hold on to
  // this reference.
  return entry->second;
}

// Supplies the one definition of each template that the header declares extern; both expand the
// same type list, so they stay in step.
#define MADE_HERE(T)                                   \
  template class Bindable<T>;                          \
  template const FieldType& members::FieldTypeOf<T>(); \
  template const FieldType& members::FieldTypeOf<Bindable<T>>();
COMMON_FIELD_TYPES(MADE_HERE)
