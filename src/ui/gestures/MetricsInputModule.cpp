#include "ui/gestures/MetricsInputModule.h"

#include "diagnostics/telemetry/MetricsSystem.h"
#include "engine/objects/Members.h"

MEMBERS(MetricsInputModule)

void MetricsInputModule::OnClicked(SceneObject& button) {
  if (MetricsSystem::Instance) MetricsSystem::Instance->ButtonHasBeenClicked(button);
}
