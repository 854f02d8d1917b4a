#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "ui/pages/OverlaySystem.h"

namespace {

/// Tells a page's widgets whether an overlay is open, for those that have to leave it room.
class OverlayWatch : public Component {
 public:
  GuiPageIdentifier page{};
  Bindable<bool> IsOpen;

 protected:
  void OnEnable() override {
    Listen(OverlaySystem::OnOverlayChanged, [this](GuiPageIdentifier) { Refresh(); });
    Listen(OverlaySystem::OnOverlayHidden, &OverlayWatch::Refresh);
    Refresh();
  }

 private:
  void Refresh() { IsOpen = OverlaySystem::IsOpen(page); }
};
MEMBERS(OverlayWatch, page, IsOpen)

}  // namespace
