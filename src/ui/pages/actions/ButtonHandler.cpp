/*
 * Leads a button's click and a toggle's turning on to OnClick, by way of Click.
 */
#include "ui/pages/actions/ButtonHandler.h"

#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Toggle.h"

MEMBERS(ButtonHandler, OnClick)

void ButtonHandler::OnCreate() {
  BaseHookRuns<ButtonHandler, "OnCreate">();
  if (Handle<Button> button = Object().Get<Button>()) {
    button->onClick += {this, &ButtonHandler::Click};
  }
  if (Handle<Toggle> toggle = Object().Get<Toggle>()) {
    toggle->onValueChanged += {this, &ButtonHandler::Toggled};
  }
}

void ButtonHandler::Click() {
  // Only this path checks Enabled(): a direct call of OnClick, from a scene or a subclass, acts
  // even while the component is disabled.
  if (Enabled()) OnClick();
}

void ButtonHandler::Toggled(bool on) {
  if (on) Click();
}
