#include "diagnostics/telemetry/MetricsSystem.h"
#include "engine/input/InputModule.h"
#include "engine/objects/Members.h"

namespace {

/// Tells the navigation metrics of every click.
class MetricsInputModule : public InputModule {
 protected:
  void OnClicked(SceneObject& button) override;
};

}  // namespace

MEMBERS(MetricsInputModule)

void MetricsInputModule::OnClicked(SceneObject& button) {
  if (MetricsSystem::Instance) MetricsSystem::Instance->ButtonHasBeenClicked(button);
}
