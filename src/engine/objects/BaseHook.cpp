/*
 * Finds overrides that forget to call the hook of their base. Each BaseHook registers itself when
 * constructed and notes itself in `ran` when called; Watch runs a hook and compares the two lists.
 */
#include "engine/objects/BaseHook.h"

#include <algorithm>
#include <set>
#include <stdexcept>
#include <typeindex>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Members.h"
#include "engine/values/TypeName.h"

namespace {

std::vector<const BaseHook*>& AllHooks() {
  // Created on first use, because hooks register during static initialisation, and never freed.
  static auto& all = *new std::vector<const BaseHook*>;
  return all;
}

/// Those that ran within the hook that is being watched.
std::vector<const BaseHook*>* ran = nullptr;

}  // namespace

BaseHook::BaseHook(const std::type_info& owner, std::string_view hook)
    : owner_(owner), hook_(hook) {
  AllHooks().push_back(this);
}

void BaseHook::Runs() const {
  if (ran) ran->push_back(this);
}

void BaseHook::Watch(const Component& component, std::string_view hook,
                     const std::function<void()>& run) {
  // Each pair of class and hook is checked once. The views are kept, so the hook names must
  // outlive the set.
  static auto& known = *new std::set<std::pair<std::type_index, std::string_view>>;
  const std::type_info& type = typeid(component);
  const bool isNew = known.emplace(type, hook).second;
  std::vector<const BaseHook*> own;
  // Hooks can nest, so the outer list comes back even when run() throws. A known hook sets null,
  // which keeps its calls out of the outer list.
  struct Restore {
    std::vector<const BaseHook*>* outer;
    ~Restore() { ran = outer; }
  } restore{std::exchange(ran, isNew ? &own : nullptr)};
  run();
  if (!isNew) return;
  for (const BaseHook* needed : AllHooks()) {
    if (needed->hook_ != hook || !ClassInfo::IsA(type, needed->owner_)) continue;
    if (std::find(own.begin(), own.end(), needed) != own.end()) continue;
    throw std::logic_error(TypeName(type) + "::" + std::string(hook) + " must call that of " +
                           TypeName(needed->owner_));
  }
}
