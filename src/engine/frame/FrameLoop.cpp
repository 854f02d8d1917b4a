#include "engine/frame/FrameLoop.h"

#include "engine/frame/Clock.h"
#include "engine/frame/Tasks.h"
#include "engine/objects/ComponentSteps.h"
#include "engine/scenes/Scenes.h"

void FrameLoop::Step(double realSeconds) {
  Clock::Advance(realSeconds);
  Scenes::RunChanges();
  ComponentSteps::RunUpdates();
  Tasks::RunDue();
  ComponentSteps::RunLateUpdates();
  Tasks::RunFrameEnd();
  Scenes::RemoveDestroyed();
}

void ResetProcess() {
  Scenes::Close();
  globals::ResetAll();
}
