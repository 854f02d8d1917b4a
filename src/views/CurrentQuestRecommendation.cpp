/*
 * Publishes the recommended quest and a summary of unclaimed rewards, and holds a completed quest
 * while its animation runs. The events listened to all lead to OnQuestStateChanged, which
 * refreshes the held quest, starts the animation or moves on to the next quest. completion_ marks
 * a running animation and currentQuest_ the quest that is shown; OnQuestAnimationComplete clears
 * the first and renews the second.
 */
#include "views/CurrentQuestRecommendation.h"

#include <algorithm>

#include "core/CoroutineUtils.h"
#include "engine/animation/Animator.h"
#include "engine/objects/Members.h"
#include "engine/widgets/Button.h"
#include "model/player/PlayerState.h"
#include "model/quests/QuestSetRules.h"
#include "model/quests/QuestState.h"

MEMBERS(CurrentQuestRecommendation, completedQuestAnimator, animationName, animationReset,
        updateQuestAnimationOffset, recommendedQuestButton, RecommendedQuest,
        RecommendationAvailable, MustClaimQuests, QuestsToClaimCount)

namespace {

constexpr double kSecondsUntilButtonWorks = 2;

const QuestState& State() { return *QuestState::Instance; }

bool IsClaimable(const Ref<Quest>& quest) { return QuestSetRules::AllowedToCollect(quest->Set()); }

}  // namespace

void CurrentQuestRecommendation::OnEnable() {
  Listen(QuestState::QuestStateUpdated, &CurrentQuestRecommendation::OnQuestStateChanged);
  Listen(PlayerState::_onVipStateUpdated, &CurrentQuestRecommendation::OnQuestStateChanged);
  Listen(PlayerState::_onUpdateMe, &CurrentQuestRecommendation::OnQuestStateChanged);
  if (completedQuestAnimator) completedQuestAnimator->Play(animationReset);
  OnQuestStateChanged();
}

void CurrentQuestRecommendation::OnDisable() {
  // Disabling in the middle of an animation stops the wait and does its final steps here, so that
  // the next quest is taken and the button is not left off.
  if (!completion_) return;
  completion_.Stop();
  OnQuestAnimationComplete();
}

void CurrentQuestRecommendation::OnQuestStateChanged() {
  // With no quest shown or none recommended there is nothing to hold, so the update is made at
  // once, even during an animation.
  if (currentQuest_.empty() || !State().RecommendedQuest()) return UpdateRecommendedQuest();
  if (completion_) {
    // Only the data of the held quest is renewed; the next recommendation waits for the end of the
    // animation.
    RecommendedQuest = State().Quests[currentQuest_];
  } else if (CurrentQuestIsComplete()) {
    PlayQuestCompleteAnimation();
  } else {
    UpdateRecommendedQuest();
  }
}

void CurrentQuestRecommendation::UpdateRecommendedQuest() {
  const Ref<Quest> next = State().RecommendedQuest();
  currentQuest_ = next ? next->ServerID : "";
  RecommendedQuest = next;
  RecommendationAvailable = bool(next);
  RefreshSummary();
}

void CurrentQuestRecommendation::RefreshSummary() {
  const QuestState::List& complete = State().UnclaimedCompleteQuests;
  // Needs RecommendationAvailable to be up to date, so UpdateRecommendedQuest sets that first. The
  // count below includes quests that may not be collected yet: three of those give a count of 3,
  // but MustClaimQuests stays false.
  MustClaimQuests = !RecommendationAvailable && std::ranges::any_of(complete, &IsClaimable);
  QuestsToClaimCount = int(complete.size());
}

bool CurrentQuestRecommendation::CurrentQuestIsComplete() const {
  const Ref<Quest> quest = State().Quests[currentQuest_];
  return quest && quest->Completed;
}

void CurrentQuestRecommendation::PlayQuestCompleteAnimation() {
  if (!completedQuestAnimator) return;
  completedQuestAnimator->Play(animationName);
  if (recommendedQuestButton) recommendedQuestButton->interactable = false;
  completion_ = StartTask(WaitForAnimation());
}

Task CurrentQuestRecommendation::WaitForAnimation() {
  co_await NextFrame();  // the animator shows the new state by then
  const float length = completedQuestAnimator ? completedQuestAnimator->State().length : 0;
  // A negative offset shortens the wait: a state of 3 seconds with -1 brings the next quest after
  // 2.
  co_await Seconds(length + updateQuestAnimationOffset);
  OnQuestAnimationComplete();
}

void CurrentQuestRecommendation::OnQuestAnimationComplete() {
  // Cleared so that later state changes can move on or start another animation, instead of only
  // refreshing the held quest.
  completion_ = {};
  UpdateRecommendedQuest();
  // The button comes back only after the next quest has been on show for this delay.
  CoroutineUtils::Delay({this,
                         [this] {
                           if (recommendedQuestButton) recommendedQuestButton->interactable = true;
                         }},
                        kSecondsUntilButtonWorks);
}
