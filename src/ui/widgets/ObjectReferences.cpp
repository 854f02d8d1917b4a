#include "ui/widgets/ObjectReferences.h"

#include "engine/objects/Members.h"
#include "engine/values/Global.h"

MEMBERS(ObjectReferences, references)

namespace {

Global<std::vector<ObjectReferences*>> enabled;  // in the order in which they were

}  // namespace

Handle<SceneObject> ObjectReferences::FindReference(const std::string& name) {
  for (const ObjectReferences* one : enabled) {
    auto found = one->references.find(name);
    if (found != one->references.end()) return found->second;
  }
  return {};
}

void ObjectReferences::OnEnable() { enabled.push_back(this); }
void ObjectReferences::OnDisable() { std::erase(enabled, this); }
