/*
 * Acts out a list of commands in a single task: Run looks up the step for each command, waits for
 * it and reports it, until the list ends or a step fails. Steps steer that loop from within:
 * SkipNextStep and GoToCommandTag only change members that Run reads when it moves on. FTUEManager
 * subscribes to the events, calls Begin, adds to the time while nothing interrupts, and calls End
 * to stop.
 */
#include "tutorial/FTUEGuidedPhase.h"

#include <algorithm>
#include <limits>

#include "diagnostics/VNOutput.h"
#include "engine/language/Format.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/values/EnumInfo.h"
#include "enums/FTUECommandTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/GuidedProcess.h"
#include "ui/gestures/GestureMonitor.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/TutorialFacts.h"
#include "ui/pages/UIElementRepository.h"

MEMBERS(FTUEGuidedPhase)

namespace {
bool IsInGame() {
  return MenuSystem::CurrentlyOpenPage() != GuiPageIdentifier::s_menu_loading_page;
}
}  // namespace

void FTUEGuidedPhase::Begin(std::vector<FTUECommandDefinition> commands) {
  commands_ = std::move(commands);
  TutorialFacts::Happened += {this, [this](const std::string& what) { happened_.push_back(what); }};
  StartTask(Run());
}

void FTUEGuidedPhase::End() {
  // The task stops first, so that no step goes on after the clean-up; the object goes last, as the
  // clean-up may still need it.
  StopAllTasks();
  OnCleanUp();
  Object().Destroy();
}

Task FTUEGuidedPhase::Run() {
  // Goes on by 1, or by 2 after SkipNextStep: from 3 to 5, and the flag is down again. When a step
  // has set current_ to a tag at 7, this leads to 8.
  for (; current_ < std::ssize(commands_); current_ += 1 + std::exchange(skipsNext_, false)) {
    const FTUECommandDefinition& command = commands_[std::size_t(current_)];
    stepContent_ = EnumName(command.type);
    justHappened_ = std::exchange(happened_, {});
    const GuidedSteps::Step act = GuidedSteps::Find(command.type);
    if (!act) VNOutput::LogError("Unknown FTUE command type: " + stepContent_);
    if (!act || (command.testOnly && !FTUEManager::TestMode)) {
      co_await NextFrame();
    } else {
      std::string failure;
      try {
        GuidedProcess step(*this, command);
        // A command that opens a menu page may be the very one that leads off the loading page, so
        // it must not wait for that.
        if (!OpensMenuPage()) co_await Until(&IsInGame);
        co_await act(step);
      } catch (const std::exception& error) {
        failure = error.what();
      }
      // While LacksPage is set, a failed step is only logged and then counts as done.
      if (!failure.empty() && !FTUEManager::LacksPage) {
        OnFailed(failure, stepContent_);
        co_return;
      }
      if (!failure.empty()) VNOutput::LogError(Format("{0} in {1}", failure, stepContent_));
    }
    OnStepDone(current_, stepContent_);
  }
  OnPhaseDone();
}

void FTUEGuidedPhase::SetFree(bool free) {
  // A repeated call with the same value must not swap again, or it would undo the first.
  if (std::exchange(isFree_, free) == free) return;
  // After the swap whenFree_ holds the commands' own settings, and the next change swaps them
  // back.
  std::swap(AllowUIPassthrough, whenFree_.passthrough);
  std::swap(GestureMonitor::Instance->recognising, whenFree_.gestures);
}

FTUEGuidedPhase::IsOver FTUEGuidedPhase::Timer(float seconds) const {
  // Timer(3) at time 10 is over at 13. The result reads the phase's time, so it must not outlive
  // the phase.
  const double end = seconds < 0 ? std::numeric_limits<double>::infinity() : time + seconds;
  return [this, end] { return time >= end; };
}

bool FTUEGuidedPhase::PointsInto(const GuiPage& page) const {
  if (current_ >= std::ssize(commands_)) return false;
  const std::string& name = commands_[std::size_t(current_)].sceneElementName;
  const Handle<SceneObject> element = UIElementRepository::GetNamedElement(name);
  return element && element->GetTransform().IsBelow(page.GetTransform());
}

bool FTUEGuidedPhase::OpensMenuPage() const {
  if (current_ >= std::ssize(commands_)) return false;
  const FTUECommandDefinition& command = commands_[std::size_t(current_)];
  return command.type == FTUECommandTypes::OpenScene && command.sceneName.starts_with("s_menu_");
}

void FTUEGuidedPhase::AddStepContent(std::string_view detail) {
  stepContent_ = Format("{0}: {1}", stepContent_, detail);
}

bool FTUEGuidedPhase::HasJustHappened(const std::string& what) const {
  return what.empty() ? !justHappened_.empty() : std::ranges::count(justHappened_, what) > 0;
}

void FTUEGuidedPhase::SkipNextStep() { skipsNext_ = true; }

void FTUEGuidedPhase::GoToCommandTag(std::string_view tag) {
  const auto found = std::ranges::find_if(commands_, [&](const FTUECommandDefinition& command) {
    return command.type == FTUECommandTypes::SetCommandTag && command.sceneElementName == tag;
  });
  if (found == commands_.end()) {
    return VNOutput::LogError(Format("Command tag: {0} not found", tag));
  }
  current_ = int(found - commands_.begin());
}
