/*
 * Runs the engine's parts in a fixed order once per frame: time and input first, then messages,
 * updates and animation, then layout and drawing.
 */
#include "engine/frame/FrameLoop.h"

#include "engine/animation/Animator.h"
#include "engine/input/Input.h"
#include "engine/objects/ComponentSteps.h"
#include "engine/objects/NativeClass.h"
#include "engine/objects/Scenes.h"
#include "engine/objects/TaskRunner.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Preferences.h"
#include "engine/platform/WebRequest.h"
#include "engine/widgets/LayoutGroup.h"
#include "engine/world/Screen.h"

void FrameLoop::Step(double realSeconds) {
  Clock::Advance(realSeconds);
  Input::Advance();
  Scenes::RunChanges();
  Web::DeliverResponses();
  NativeBridge::DeliverMessages();
  // Asked once, so a frame runs at most one fixed step.
  if (Clock::FixedStepBegins()) TaskRunner::RunFixedStep();
  ComponentSteps::RunUpdates();
  TaskRunner::RunDue();
  ComponentSteps::RunLateUpdates();
  Animator::StepAll();
  Scenes::RemoveDestroyed();
  LayoutGroup::UpdateAll();
  Screen::Draw();
  TaskRunner::RunFrameEnd();
  // A second time, for what the frame-end tasks destroyed after the first removal.
  Scenes::RemoveDestroyed();
  Preferences::Save();
}

void ResetProcess() {
  Scenes::Close();
  globals::ResetAll();
}
