#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/values/Ref.h"

class Animator;
class Button;
class Quest;

/// Tells what the player should do next. A quest that he has just completed stays until its
/// animation has ended.
class CurrentQuestRecommendation : public Component {
 public:
  // The scene sets these. Without the animator a completed quest stays.
  Handle<Animator> completedQuestAnimator;
  std::string animationName;   // for a completed quest
  std::string animationReset;  // whenever the view is enabled
  float updateQuestAnimationOffset =
      -1;  // seconds by which the next quest comes later than its end
  Handle<Button> recommendedQuestButton;

  Bindable<Ref<Quest>> RecommendedQuest;
  Bindable<bool> RecommendationAvailable;
  Bindable<bool> MustClaimQuests;  // nothing is left to do but to collect rewards
  Bindable<int> QuestsToClaimCount;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnQuestStateChanged();
  void UpdateRecommendedQuest();
  void RefreshSummary();
  bool CurrentQuestIsComplete() const;
  void PlayQuestCompleteAnimation();
  Task WaitForAnimation();
  void OnQuestAnimationComplete();

  /// Its ServerID, which no quest of another player has; empty for none.
  std::string currentQuest_;
  TaskHandle completion_;
};
