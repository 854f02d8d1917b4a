#include "engine/objects/Members.h"
#include "saving/PropertyStore.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// s_menu_settings. Each part of it keeps its own settings; what was changed is on the device when
/// the player leaves.
class SettingsPage : public GuiPageContent {
 protected:
  void OnHide(const GuiPageParameters&) override { PropertyStore::Save(); }
};
MEMBERS(SettingsPage)

}  // namespace
