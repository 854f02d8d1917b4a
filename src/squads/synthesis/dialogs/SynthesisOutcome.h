#pragma once

#include "model/cards/Monster.h"
#include "model/cards/SynthesisState.h"

/// What came of a synthesis: for s_menu_synthesis_animation and s_dialog_synthesis_retry.
///
///   void SynthesisPanel::OnResult(const SynthesisAttempt& attempt, SynthesisResult result) {
///     SynthesisOutcome{attempt, result}.Show();
///   }
struct SynthesisOutcome {
  SynthesisAttempt Attempt;
  SynthesisResult Result{};

  /// On the page that plays it or, where the player wants no animations, in the dialog.
  void Show() const;
  /// On that page in any case.
  void Play() const;

  /// Every outcome is one of its own.
  bool operator==(const SynthesisOutcome&) const { return false; }
};
