/*
 * Resolves the calls that a scene file wires to an event, and runs them when the event fires.
 * Loading finds the target and its published operation and checks where the argument comes from,
 * so mistakes show as content errors before anything is called. Calling looks each operation up
 * again by name on the live target and converts what the event tells. Copying leads the handles to
 * twins instead of the originals.
 */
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

/// What an event tells, as the type that an operation takes: numbers widen, and numbers and flags
/// become texts. Empty where it can't.
std::any Converted(const std::any& told, const FieldType& wanted) {
  if (wanted.type == told.type()) return told;
  const bool wantsText = wanted.type == typeid(std::string),
             wantsDouble = wanted.type == typeid(double);
  if (const int* number = std::any_cast<int>(&told)) {
    if (wantsText) return ToText(*number);
    if (wantsDouble) return double(*number);
    if (wanted.type == typeid(float)) return float(*number);
    if (wanted.type == typeid(std::int64_t)) return std::int64_t(*number);
  } else if (const float* real = std::any_cast<float>(&told)) {
    if (wantsText) return ToText(*real);
    if (wantsDouble) return double(*real);
  } else if (const bool* flag = std::any_cast<bool>(&told)) {
    if (wantsText) return ToText(*flag);
  }
  return {};
}

// Tries a sample of each convertible type through Converted, so the check at load time agrees with
// the later call. An event that tells an int passes for a double through the sample 0; a text
// passes for a text alone.
bool CanTake(const FieldType& wanted, const std::type_info& told) {
  if (wanted.type == told) return true;
  const std::any examples[] = {0, 0.0f, false};
  return std::any_of(std::begin(examples), std::end(examples), [&](const std::any& example) {
    return example.type() == told && Converted(example, wanted).has_value();
  });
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
  // Without a component in the name, the object's own operations come before those of its
  // components, and a match here leaves the component empty.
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
  } else if (argument && (!given || !CanTake(*argument, *given))) {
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
  // A copy, since an operation may change calls_ while the loop is still going through it.
  const std::vector<One> now = calls_;
  for (const One& one : now) {
    if (one.ofObject ? !one.object : !one.component) continue;
    // dynamic_cast to void* gives the start of the most derived object, which fits the lookup by
    // typeid below.
    void* target = one.ofObject ? one.object.get() : dynamic_cast<void*>(one.component.get());
    const std::type_info& type = one.ofObject ? typeid(SceneObject) : typeid(*one.component);
    const FoundMember operation = ClassInfo::Find(type, one.operation);
    const FieldType* wanted = operation.member->argument;
    // An operation without an argument gets the empty fixed value. Where Converted is used,
    // LoadOne has already refused the types that it can't convert.
    operation.Call(target,
                   one.fixed.has_value() || !wanted ? one.fixed : Converted(argument, *wanted));
  }
}
