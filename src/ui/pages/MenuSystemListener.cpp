#include "engine/objects/Component.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneEvent.h"
#include "ui/pages/MenuSystem.h"

namespace {

/// Lets a scene react when the first menu page opens and when the last one was closed.
class MenuSystemListener : public Component {
 public:
  SceneEvent<> onOpened, onClosed;

 protected:
  void OnEnable() override;
};

}  // namespace

MEMBERS(MenuSystemListener, onOpened, onClosed)

void MenuSystemListener::OnEnable() {
  Listen(MenuSystem::OnSystemOpened, [this] { onOpened(); });
  Listen(MenuSystem::OnSystemClosed, [this] { onClosed(); });
}
