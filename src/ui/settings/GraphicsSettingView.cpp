/*
 * Connects three toggles with the fields of GraphicsSettingManager. When the view is enabled, each
 * toggle that is there takes the stored value, and from then on a change is written to the manager
 * and saved at once. The gold warning's toggle also reports its changes as telemetry.
 */
#include "diagnostics/telemetry/Analytics.h"
#include "engine/objects/Members.h"
#include "engine/widgets/Toggle.h"
#include "saving/PropertyStore.h"
#include "ui/settings/GraphicsSettingManager.h"

namespace {

/// The player's switches for what GraphicsSettingManager keeps.
class GraphicsSettingView : public Component {
 public:
  Handle<Toggle> enableCardDrawAnimationToggle, enableSynthesisAnimationToggle,
      enableGoldPurchaseWarningToggle;

 protected:
  void OnEnable() override {
    Bind(enableCardDrawAnimationToggle, &GraphicsSettingManager::EnableCardDrawAnimation);
    Bind(enableSynthesisAnimationToggle, &GraphicsSettingManager::EnableSynthesisAnimation);
    Bind(enableGoldPurchaseWarningToggle, &GraphicsSettingManager::EnableGoldPurchaseWarning);
    if (!enableGoldPurchaseWarningToggle) return;
    Listen(enableGoldPurchaseWarningToggle->onValueChanged, [](bool on) {
      VNPlugin::TelemetryParams parameters;
      parameters.Add("enabled", on);
      VNPlugin::Analytics::SendTelemetryEvent("purchaseConfirmWarning", parameters);
    });
  }

 private:
  void Bind(const Handle<Toggle>& toggle, bool GraphicsSettingManager::*setting) {
    if (!toggle) return;
    // Shown before the listener is added, so that filling in the stored value isn't taken for a
    // change by the player. The manager's Instance has to exist by now.
    toggle->on = *GraphicsSettingManager::Instance.*setting;
    Listen(toggle->onValueChanged, [setting](bool on) {
      *GraphicsSettingManager::Instance.*setting = on;
      PropertyStore::Save();
    });
  }
};
MEMBERS(GraphicsSettingView, enableCardDrawAnimationToggle, enableSynthesisAnimationToggle,
        enableGoldPurchaseWarningToggle)

}  // namespace
