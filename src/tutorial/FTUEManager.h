#pragma once

#include <vector>

#include "core/MonoSingleton.h"
#include "engine/objects/Bindable.h"
#include "engine/values/Global.h"
#include "engine/values/Ref.h"
#include "tutorial/FTUEFlow.h"
#include "ui/pages/GuiPageData.h"

class FTUEGuidedPhase;
class Quest;
namespace Server {
struct SimpleStatus;
}

/// Leads the player through the tutorials: lists of phases, each with commands. The game server
/// decides which phase he is in and tells it with his record. The manager follows, has an
/// FTUEGuidedPhase act out the phase's commands behind a cover that catches all touches, and asks
/// for the next phase at their end.
///
/// An enforced tutorial leads until it is over. The others begin when something in the game
/// triggers them, and end with the connection.
class FTUEManager : public MonoSingleton<FTUEManager> {
 public:
  /// None while no tutorial runs; 0 until the server has told.
  static Global<Bindable<FTUEPhaseTypes>> Phase;
  /// How many steps of the phase are done, as the scenes count that take part in it.
  static Global<Bindable<int>> ActivePhaseStep;
  /// The game plays itself: what waits for the player goes on after a moment, and commands that are
  /// meant for tests run, too.
  static Global<bool> TestMode;
  /// The last page that a tutorial wanted to open isn't there. Until it opens another one, it
  /// passes over what it fails to do: that may be about things on that page.
  static Global<bool> LacksPage;

  /// What covers the game, and has on it what points and speaks.
  Handle<SceneObject> uiBlockerPrefab;

  static bool IsFTUEActive();
  /// One runs that the player can't leave.
  static bool InEnforcedFTUE();

  // For the commands and for scenes that take part in a phase.

  /// Asks the server for the next phase, or for that one; after the last, the tutorial is over.
  /// `answered` hears when the server has answered, whatever it said.
  void PhaseComplete(Callback<void()> answered = {}, FTUEPhaseTypes transitionTo = {});
  /// The player is through a step, which the server hears of.
  void IncrementCurrentPhaseStep(const std::string& stepContent);
  void SetCurrentPhaseStep(int step) { ActivePhaseStep = step; }
  /// The phase begins anew.
  void ResetCurrentPhaseStep();

  /// The cover, made when it is first needed.
  SceneObject& GetUIBlocker();
  /// Shows or hides it. With `enablePassthrough` it is there, but the pages below it can be used.
  void SetUIOverlay(bool enabled, bool enablePassthrough = false);
  /// As it was asked for: it is hidden while something interrupts the tutorial.
  bool IsUIOverlayWanted() const { return overlay_.enabled; }

  /// Opens a page of any kind. `whenOpen` is called at once where it is open already.
  void LoadSceneCallback(const GuiPageData& page, Callback<void()> whenOpen = {});
  /// Dialogs and overlays that shall not open; at the end of the tutorial they may again.
  void SuppressGuiPages(const std::vector<GuiPageIdentifier>& pages, bool suppress);

  /// The tutorial is over, however it ended. Who takes something from the player that only a later
  /// command gives back, gives it back here; called once.
  Event<> OnLeave;

 protected:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  void AnswerQuestions();
  void AddDebugMenu();
  void OnSimpleStatus(const Server::SimpleStatus& status);
  void OnGameEntered();
  void OnLineRestored();
  void OnShutdown();

  // Phases.
  void FollowServer();
  bool IsToBeFollowed(FTUEPhaseTypes phase) const;
  void SetPhase(FTUEPhaseTypes phase);
  void Leave();
  void Finish();
  void RequestTransition(FTUEPhaseTypes phase, const Callback<void()>& answered);
  Task TryPhaseAgain(FTUEPhaseTypes phase);
  bool Resume(FTUEPhaseTypes phase);

  // Their commands.
  void LaunchCommandProcessor();
  void EndCommands();
  void TellStep(int index, const std::string& stepContent) const;
  void OnFailed(const std::string& error, const std::string& step);
  void SignInAnew();

  // What starts a tutorial.
  bool TriggerFTUE(FTUETypes type);
  void OnFTUETrigger(const std::string& trigger);
  void OnUIElementsUpdated(const std::string& element);
  void TellCompleted();

  void UpdateUIOverlay();
  bool IsInterrupted() const;
  bool IsInterruptedBy(GuiPageIdentifier page) const;

  FTUEFlow flow_;
  Handle<FTUEGuidedPhase> commands_;
  FTUEPhaseTypes requested_{};  // of the server, and not entered yet
  bool awaitsAnswer_ = false;   // to that request, which the record has
  bool isInGame_ = false;       // all is there that the login brings

  std::vector<Ref<Quest>> triggeredQuests_;    // whose tutorials wait for an element
  std::vector<FTUETypes> completedTutorials_;  // that others were told of

  Handle<SceneObject> uiBlocker_;
  struct {
    bool enabled = false, passthrough = false;
  } overlay_;  // as it was asked for
  std::vector<GuiPageIdentifier> suppressed_;
};
