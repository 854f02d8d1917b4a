#include "engine/objects/Component.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneEvent.h"
#include "ui/pages/DialogSystem.h"

namespace {

/// Lets a scene react when the first dialog page opens and when the last one was closed.
class DialogSystemListener : public Component {
 public:
  SceneEvent<> onOpened, onClosed;

 protected:
  void OnEnable() override;
};

}  // namespace

MEMBERS(DialogSystemListener, onOpened, onClosed)

void DialogSystemListener::OnEnable() {
  Listen(DialogSystem::OnSystemOpened, [this] { onOpened(); });
  Listen(DialogSystem::OnSystemClosed, [this] { onClosed(); });
}
