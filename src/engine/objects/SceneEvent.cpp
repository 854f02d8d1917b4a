#include "engine/objects/SceneEvent.h"

#include "engine/content/MemberName.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/values/TypeName.h"

namespace {

bool IsOf(const Component& component, std::string_view className) {
  const ClassInfo* info = ClassInfo::ByName(className);
  return info && ClassInfo::IsA(typeid(component), info->type);
}

}  // namespace

void WiredCalls::Load(const ContentValue& value, const std::type_info* given) {
  calls_.clear();
  for (std::size_t i = 0; i < value.Size(); ++i) calls_.push_back(LoadOne(value.At(i), given));
}

WiredCalls::One WiredCalls::LoadOne(const ContentValue& value, const std::type_info* given) {
  const ContentValue call = value.IsRecord() ? value["call"] : value;
  const MemberName name(call.Text());
  One one{.object = content::FindObject(call, name.object),
          .component = {},
          .ofObject = false,
          .operation = name.member,
          .fixed = {}};
  FoundMember found;
  if (name.component.empty()) found = ClassInfo::Find(typeid(SceneObject), name.member);
  one.ofObject = bool(found);
  for (const auto& component : one.object->Components()) {
    if (found) break;
    if (!name.component.empty() && !IsOf(*component, name.component)) continue;
    found = ClassInfo::Find(typeid(*component), name.member);
    if (found) one.component = component.get();
  }
  if (!found || !found.member->call)
    call.Fail("\"" + call.Text() + "\" names no published operation");
  const FieldType* argument = found.member->argument;
  if (value.IsRecord() && value.Has("with")) {
    if (!argument || !argument->fresh) call.Fail("\"" + call.Text() + "\" takes no fixed argument");
    one.fixed = argument->fresh(value["with"]);
  } else if (argument && (!given || argument->type != *given)) {
    call.Fail("\"" + call.Text() + "\" needs \"with\": a " + TypeName(argument->type));
  }
  return one;
}

void WiredCalls::CopyFrom(const WiredCalls& other) {
  calls_ = other.calls_;
  for (One& one : calls_) {
    one.object = content::Twin(one.object.get());
    one.component = content::Twin(one.component.get());
  }
}

void WiredCalls::Call(const std::any& argument) const {
  const std::vector<One> now = calls_;
  for (const One& one : now) {
    if (one.ofObject ? !one.object : !one.component) continue;
    void* target = one.ofObject ? one.object.get() : dynamic_cast<void*>(one.component.get());
    const std::type_info& type = one.ofObject ? typeid(SceneObject) : typeid(*one.component);
    ClassInfo::Find(type, one.operation).Call(target, one.fixed.has_value() ? one.fixed : argument);
  }
}
