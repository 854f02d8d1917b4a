/*
 * Hands clicks to the metrics system, if there is one at that moment, and on creation gives that
 * system its way to name a button.
 */
#include "diagnostics/telemetry/MetricsSystem.h"
#include "engine/input/InputModule.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "ui/pages/UIElementIdentifier.h"

namespace {

/// Tells the navigation metrics of every click.
class MetricsInputModule : public InputModule {
 protected:
  void OnCreate() override;
  void OnClicked(SceneObject& button) override;
};

}  // namespace

MEMBERS(MetricsInputModule)

void MetricsInputModule::OnCreate() {
  MetricsSystem::ElementName = {
      kNoOwner, [](const SceneObject& button) {
        // A button without this component, or whose id is empty, has no name: nullopt, not an
        // empty string.
        const auto element = button.Get<UIElementIdentifier>();
        return element && !element->id.empty() ? std::optional(element->id) : std::nullopt;
      }};
}

void MetricsInputModule::OnClicked(SceneObject& button) {
  if (MetricsSystem::Instance) MetricsSystem::Instance->ButtonHasBeenClicked(button);
}
