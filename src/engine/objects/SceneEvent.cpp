#include "engine/objects/SceneEvent.h"

#include "engine/content/MemberName.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"

namespace {

std::string ClassName(const Component& component) {
  const ClassInfo* info = ClassInfo::Of(typeid(component));
  return info ? std::string(info->name) : "";
}

}  // namespace

void WiredCalls::Load(const ContentValue& value) {
  calls_.clear();
  for (std::size_t i = 0; i < value.Size(); ++i) calls_.push_back(LoadOne(value.At(i)));
}

WiredCalls::One WiredCalls::LoadOne(const ContentValue& value) {
  const ContentValue call = value.IsRecord() ? value["call"] : value;
  const MemberName name(call.Text());
  One one{.object = content::FindObject(call, name.object),
          .component = {},
          .operation = name.member,
          .fixed = {}};
  FoundMember found;
  if (name.component.empty()) found = ClassInfo::Find(typeid(SceneObject), name.member);
  for (const auto& component : one.object->Components()) {
    if (found) break;
    if (!name.component.empty() && ClassName(*component) != name.component) continue;
    found = ClassInfo::Find(typeid(*component), name.member);
    if (found) one.component = component.get();
  }
  if (!found || !found.member->call)
    call.Fail("\"" + call.Text() + "\" names no published operation");
  if (value.IsRecord() && value.Has("with")) {
    const FieldType* argument = found.member->argument;
    if (!argument || !argument->fresh) call.Fail("\"" + call.Text() + "\" takes no fixed argument");
    one.fixed = argument->fresh(value["with"]);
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
    if (!one.object) continue;
    void* target = one.component ? dynamic_cast<void*>(one.component.get()) : one.object.get();
    const std::type_info& type = one.component ? typeid(*one.component) : typeid(SceneObject);
    ClassInfo::Find(type, one.operation).Call(target, one.fixed.has_value() ? one.fixed : argument);
  }
}
