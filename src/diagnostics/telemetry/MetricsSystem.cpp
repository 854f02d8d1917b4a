/*
 * Links the scene to the navigation metrics: clicks are passed on with a name and a place, and
 * each update passes on the real duration of the frame.
 */
#include "diagnostics/telemetry/MetricsSystem.h"

#include "diagnostics/telemetry/NavigationCollector.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Clock.h"

MEMBERS(MetricsSystem)

Global<Callback<std::optional<std::string>(const SceneObject&)>> MetricsSystem::ElementName;

void MetricsSystem::ButtonHasBeenClicked(const SceneObject& button) {
  const SceneObject* parent = button.ParentObject();
  // The path is the parent's, as the button's name is sent beside it; a button at the top has an
  // empty path.
  NavigationCollector::OnPressedButton(ElementName(button).value_or(button.name),
                                       parent ? parent->Path() : "");
}

void MetricsSystem::OnUpdate() { NavigationCollector::SetFPS(Clock::RealDeltaTime()); }
