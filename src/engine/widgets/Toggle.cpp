/*
 * Switches a toggle on a click or submit and keeps its group to one that is on. A change of on
 * arrives in OnChanged, which updates the marks, turns the others in the group off and then raises
 * the event. joined_ is the group that lists this toggle, and Join brings it in line with the
 * group property.
 */
#include "engine/widgets/Toggle.h"

#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "engine/widgets/ToggleGroup.h"

MEMBERS(Toggle, on, group, joinsGroupAround, onMark, offMark, onLabelTint, onValueChanged)
MEMBERS(ToggleGroup, mayBeTurnedOff, TurnAllOff)

void Toggle::OnCreate() {
  BaseHookRuns<Toggle, "OnCreate">();
  ShowMarks();
  const SceneObject* around = Object().ParentObject();
  if (joinsGroupAround && around) group.Silent() = around->Get<ToggleGroup>();
  Join();
}

void Toggle::OnDestroy() {
  BaseHookRuns<Toggle, "OnDestroy">();
  if (joined_) std::erase(joined_->toggles_, this);
}

void Toggle::Join() {
  // The group property already holds the new group here, so the old one is left through joined_.
  if (joined_) std::erase(joined_->toggles_, this);
  joined_ = *group;
  if (!joined_) return;
  // Whoever is on in the group stays on; the newcomer gives way.
  if (on && joined_->Current()) on = false;
  joined_->toggles_.push_back(this);
}

void Toggle::OnPointerClick(PointerEventData&) { Switch(); }
void Toggle::OnSubmit() { Switch(); }

void Toggle::Switch() {
  if (!CanBeUsed()) return;
  if (on && *group && !group->get()->mayBeTurnedOff) return;
  Used(*this);
  on = !on;
}

void Toggle::ShowMarks() const {
  if (onMark) onMark->SetEnabled(on);
  if (offMark) offMark->SetEnabled(!on);
}

void Toggle::OnChanged(const void* property) {
  BaseHookRuns<Toggle, "OnChanged">();
  Selectable::OnChanged(property);
  if (property == &group) Join();
  if (property != &on) return;
  ShowMarks();
  ShowState();
  if (on && joined_) joined_->TurnOthersOff(*this);
  onValueChanged(on);
}

Handle<Toggle> ToggleGroup::Current() const {
  for (const Handle<Toggle>& toggle : toggles_) {
    if (toggle && toggle->on) return toggle;
  }
  return {};
}

void ToggleGroup::TurnAllOff() {
  // A copy, because the events raised here may make toggles join or leave the list.
  for (const Handle<Toggle>& toggle : std::vector(toggles_)) {
    if (toggle) toggle->on = false;
  }
}

void ToggleGroup::TurnOthersOff(const Toggle& toggle) {
  for (const Handle<Toggle>& other : std::vector(toggles_)) {
    if (other && other != &toggle) other->on = false;
  }
}
