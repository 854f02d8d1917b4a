#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "definitions/TutorialDefinitions.h"
#include "engine/objects/Component.h"

class GuiPage;

/// Leads the player through one phase of a tutorial: acts out its commands, one after the other.
/// FTUEManager has one while a phase runs, and destroys it when the phase is over.
class FTUEGuidedPhase : public Component {
 public:
  /// Starts at once with the first command.
  void Begin(std::vector<FTUECommandDefinition> commands);
  /// Stops, and is gone.
  void End();

  /// Seconds in which nothing has interrupted the tutorial; FTUEManager counts them.
  double time = 0;
  /// Touches reach the pages under the tutorial's cover.
  bool AllowUIPassthrough = false;
  /// The player can use everything for a while: the pages, gestures and the back key. Then all is
  /// as the commands have left it.
  void SetFree(bool free);

  /// A command is done: its place in the list, and what it was about.
  Event<int, const std::string&> OnStepDone;
  /// The last command is done, or one that ends the phase.
  Event<> OnPhaseDone;
  /// A step can't go on, and not for want of a page: why, and what it was about. Nothing follows
  /// any more.
  Event<const std::string&, const std::string&> OnFailed;
  /// The phase is over, however it ended: what the steps have left behind goes.
  Event<> OnCleanUp;

  /// The present command is about something on that page.
  bool PointsInto(const GuiPage& page) const;
  /// The present command leads the player to a page. The others wait until he is off the loading
  /// page.
  bool OpensMenuPage() const;

  // For steps.
  /// Tells whether so many seconds have passed in which nothing has interrupted the tutorial;
  /// never, for a negative number.
  using IsOver = std::function<bool()>;
  IsOver Timer(float seconds) const;
  /// A detail for the report of the step.
  void AddStepContent(std::string_view detail);
  /// The next command is passed over.
  void SkipNextStep();
  /// Goes on behind that SetCommandTag, wherever it stands. Where there is none, nothing changes.
  void GoToCommandTag(std::string_view tag);
  /// Whether TutorialFacts::Happened has told of it during the command before this one. An empty
  /// name stands for anything.
  bool HasJustHappened(const std::string& what) const;

 private:
  Task Run();

  std::vector<FTUECommandDefinition> commands_;
  int current_ = 0;
  bool skipsNext_ = false;
  bool isFree_ = false;
  struct {
    bool passthrough = true, gestures = true;
  } whenFree_;  // and while he is free, what was before
  std::string stepContent_;
  std::vector<std::string> happened_, justHappened_;  // during this command, and the one before
};
