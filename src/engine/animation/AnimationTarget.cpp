/*
 * Resolves a member's name from content once, on construction, and later finds that member on
 * whatever object is animated. Below gives the owner, and Read and Write work on the address in
 * it, so a caller asks Below first and checks the result. Mistakes in the name are told through
 * the place in the file while loading; a missing object or component just gives an empty owner.
 */
#include "engine/animation/AnimationTarget.h"

#include "engine/content/MemberName.h"
#include "engine/objects/MemberReference.h"
#include "engine/objects/SceneObject.h"

namespace {

const std::type_info& ClassNamed(const std::string& name, const ContentValue& place) {
  const ClassInfo* info = ClassInfo::ByName(name);
  if (!info) place.Fail("there is no component class \"" + name + "\"");
  return info->type;
}

}  // namespace

AnimationTarget::AnimationTarget(std::string text, const ContentValue& place)
    : name_(std::move(text)) {
  const MemberName name(name_);
  object_ = name.object;
  type_ = name.component.empty() ? &typeid(SceneObject) : &ClassNamed(name.component, place);
  MemberAccess access = MemberAccess::Find(*type_, name.member);
  // Without a component the name is sought in the object first and then in its Transform, so the
  // object's own member wins.
  if (!access && name.component.empty()) {
    type_ = &typeid(Transform);
    access = MemberAccess::Find(*type_, name.member);
  }
  member_ = access.write;
  // Kept only where reading goes through another member than writing; otherwise Read takes the
  // field of member_.
  if (access.read.member != access.write.member) read_ = access.read;
  if (!member_) place.Fail("\"" + name_ + "\" names no published member");
}

AnimationTarget::Owner AnimationTarget::Below(SceneObject& animated) const {
  SceneObject* object = object_.empty() ? &animated : content::FindBelow(animated, object_);
  if (!object) return {};
  if (*type_ == typeid(SceneObject)) return {object, object};
  if (*type_ == typeid(Transform)) return {&object->GetTransform(), &object->GetTransform()};
  for (const auto& component : object->Components()) {
    if (component->Destroyed() || !ClassInfo::IsA(typeid(*component), *type_)) continue;
    // The class that the name gives may lie anywhere in that component.
    const FoundMember same = MemberAccess::Find(typeid(*component), MemberName(name_).member).write;
    if (same.member != member_.member) continue;
    // The cast gives the start of the whole component, while member_ counts from the named class.
    // If the member's base is 8 there and 40 in the component, the owner's address lies 32 past
    // the start.
    char* address = static_cast<char*>(dynamic_cast<void*>(component.get()));
    return {component.get(), address + (same.base - member_.base)};
  }
  return {};
}

const FieldType* AnimationTarget::Type() const {
  return member_.member->field ? member_.member->field : member_.member->argument;
}

std::any AnimationTarget::Read(const Owner& owner) const {
  if (read_) return read_.Call(owner.address);
  const FieldType& type = *member_.member->field;
  return type.box(type.value(member_.Address(owner.address)));
}

void AnimationTarget::Write(const Owner& owner, const std::any& value) const {
  if (member_.member->call) {
    member_.Call(owner.address, value);
  } else {
    const FieldType& type = *member_.member->field;
    type.assign(member_.Address(owner.address), type.inside(value));
  }
}
