#pragma once

#include <initializer_list>

#include "definitions/TutorialDefinitions.h"
#include "engine/objects/SceneObject.h"
#include "engine/values/Task.h"
#include "tutorial/guide/TouchableArea.h"

class FTUEGuidedPhase;
class GuideObjects;

/// One command of a tutorial's phase while it is being acted out, with what that takes.
///
///   Task DisableDialogSystem(GuidedProcess&) {
///     DialogSystem::SetReady(false);
///     co_await NextFrame();
///   }
///
///   static const GuidedSteps kSteps{{FTUECommandTypes::DisableDialogSystem, DisableDialogSystem}};
///
/// What the player shall do can be out of his reach for long: then he may go everywhere until it
/// isn't.
///
/// The command is done when its task ends. One that throws ends the tutorial, and the player reads
/// the error's text, unless FTUEManager::LacksPage. What listens in the step's name stops with it;
/// what shall stay until the end of the phase goes by FTUEGuidedPhase::OnCleanUp.
class GuidedProcess : public Trackable {
 public:
  GuidedProcess(FTUEGuidedPhase& phase, const FTUECommandDefinition& command)
      : processor(phase), instruction(command) {}

  FTUEGuidedPhase& processor;
  const FTUECommandDefinition instruction;

  /// How long a step waits for what must come, and for itself while the game plays itself.
  static constexpr float kTimeoutDelay = 15, kShortPause = 1, kLongPause = 5;

  /// What points and speaks. What the step shows there goes at the end of the phase, unless a later
  /// one removes it.
  GuideObjects& Guide();

  /// Finds an element of the interface, which may be inactive. Where it doesn't come in time, the
  /// step fails; a negative time lasts for ever.
  Task WaitForSceneElement(std::string name, float seconds = kTimeoutDelay);
  /// That of the command.
  Task WaitForSceneElement() { return WaitForSceneElement(instruction.sceneElementName); }
  /// The same, but none may come: it is looked for as long as the time lasts, if there is any.
  Task LookForElement(std::string name, float seconds);
  /// The element of the command must be active, too.
  Task WaitForActiveElement();
  /// What was found; missing where there is none.
  Handle<SceneObject> element;
  bool ElementIsActive() const { return element && element->ActiveInHierarchy(); }
  /// Its component of that class. Without one the step fails.
  template <class T>
  T& Needed(const std::string& error) const {
    const Handle<T> found = element ? element->Get<T>() : Handle<T>();
    if (!found) throw std::runtime_error(error);
    return *found;
  }

  /// Lights the command's element until the player has touched it, and finds it then. Where it is
  /// destroyed meanwhile, another one may take its place in time; else there is none.
  Task WaitForTouch();
  /// The same for anything else, a tile of the map for example.
  Task WaitForTouch(TouchableArea::Place place);
  /// Until it is so, which the player brings about; in FTUEManager::TestMode, for so many seconds
  /// at most, unless they are negative.
  Task WaitForPlayer(std::function<bool()> isDone, float testPause = kShortPause);
  /// The same where he does it on what is lit.
  Task WaitForPlayer(std::function<bool()> isDone, const TouchableArea& area, float testPause);

  /// What the player has begun comes to an end. That may never be: after a while he can use
  /// everything until it does.
  Task WaitForOutcome(std::function<bool()> hasCome);

  /// The server hears what the step was about.
  void ReportElement() const;
  /// After the step, as the command says.
  Wait Pause() const { return Seconds(instruction.durationSeconds); }

  /// "card,slot": several names in one command.
  std::vector<std::string> Names() const;
  /// The same; the step fails where there are not so many.
  std::vector<std::string> Names(std::size_t count) const;
};

/// What acts out each kind of command. A file of steps announces its own.
class GuidedSteps {
 public:
  using Step = Task (*)(GuidedProcess&);

  GuidedSteps(std::initializer_list<std::pair<FTUECommandTypes, Step>> steps);
  /// Null for a kind that only a newer server knows.
  static Step Find(FTUECommandTypes type);
};
