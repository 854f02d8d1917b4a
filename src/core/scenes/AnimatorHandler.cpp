/*
 * Starts an animator state, found by its name or by the hash of it, together with a task that
 * disables the animator once the state has run through. The task notes the finished state in
 * restsIn_, and the next request for another state clears it.
 */
#include "core/scenes/AnimatorHandler.h"

#include "engine/language/CRCUtils.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"

MEMBERS(AnimatorHandler, animator, PlayAnimationState, PlayAnimationId)

void AnimatorHandler::PlayAnimationState(const std::string& state) {
  if (state == restsIn_ || !Object().ActiveInHierarchy()) return;
  restsIn_.clear();
  animator->SetEnabled(true);
  animator->Play(state);
  // Only the newest request may switch the animator off, so a task still waiting for an earlier
  // state goes first.
  StopAllTasks();
  StartTask(SwitchOffAfter(state));
}

void AnimatorHandler::PlayAnimationId(int id) {
  for (const AnimatorState& state : (*animator->controller)->states) {
    if (CRCUtils::GenerateInt(state.name) == id) return PlayAnimationState(state.name);
  }
}

// The name is taken by value because the task outlives the call that started it.
Task AnimatorHandler::SwitchOffAfter(std::string state) {
  co_await Until([&] {
    return animator->State().name == state && !animator->InTransition() &&
           animator->NormalisedTime() >= 1;
  });
  animator->SetEnabled(false);
  restsIn_ = state;
}
