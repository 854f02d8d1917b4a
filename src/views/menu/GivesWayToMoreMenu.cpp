#include "engine/objects/Members.h"
#include "engine/widgets/CanvasGroup.h"
#include "views/menu/MainMenuBar.h"

namespace {

/// Its widget lies where the menu's drawer opens, and is away while that is open.
class GivesWayToMoreMenu : public Component {
 protected:
  void OnCreate() override {
    group_ = Object().Get<CanvasGroup>();
    if (!group_) group_ = &Object().Add<CanvasGroup>();
  }
  void OnEnable() override {
    Listen(MainMenuBar::MoreMenuVisible, [this](bool isOpen) {
      group_->opacity = isOpen ? 0 : 1;
      group_->catchesTouches = !isOpen;
    });
  }

 private:
  Handle<CanvasGroup> group_;
};
MEMBERS(GivesWayToMoreMenu)

}  // namespace
