/*
 * Finds a component's field by name at run time and turns its value into text, passing it through
 * std::any.
 */
#include "texts/PropertyReference.h"

#include "engine/language/Format.h"
#include "engine/objects/Members.h"

MEMBERS(PropertyReference, target, name)

namespace {

template <class... Types>
std::string TextOf(const std::any& value) {
  std::string text;
  auto tryOne = [&]<class T>(const T* found) {
    // any_cast fits only the exact type, so at most one attempt succeeds; a value of an unlisted
    // type gives empty text.
    if (found) text = Format("{0}", *found);
  };
  (tryOne(std::any_cast<Types>(&value)), ...);
  return text;
}

}  // namespace

std::string PropertyReference::GetText() const {
  if (!target) return {};
  FoundMember found = ClassInfo::Find(typeid(*target), name);
  if (!found || !found.member->field) return {};
  // The cast yields the start of the whole object, matching the dynamic type that the field was
  // looked up in.
  void* field = found.Address(dynamic_cast<void*>(target.get()));
  const FieldType& type = *found.member->field;
  std::any value = type.bindable ? type.bindable(field)->GetValue()
                   : type.read   ? type.read(field)
                                 : std::any();
  return TextOf<std::string, bool, int, unsigned, std::int64_t, float, double>(value);
}
