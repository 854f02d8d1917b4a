#include "core/scenes/AnimatorHandler.h"

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"

MEMBERS(AnimatorHandler, animator, PlayAnimationState, PlayAnimationHash)

void AnimatorHandler::PlayAnimationHash(int state) {
  if (state == restsIn_ || !Object().ActiveInHierarchy()) return;
  animator->SetEnabled(true);
  animator->PlayAt(state, 0);
  StopAllTasks();
  StartTask(SwitchOffAfter(state));
}

Task AnimatorHandler::SwitchOffAfter(int state) {
  co_await Until([=, this] {
    return animator->State().hash == state && !animator->InTransition() &&
           animator->NormalisedTime() >= 1;
  });
  animator->SetEnabled(false);
  restsIn_ = state;
}
