/*
 * Keeps the player's daily rewards by type as the server's pushes add, refresh and remove them,
 * and tells listeners after each change. The types of a push are also gathered in told_, from
 * which one waiting task starts at most one activation tutorial once the player is in the game and
 * logged in. A claim goes out as an order; its answer marks the reward as collected and may start
 * the claim tutorial.
 */
#include "model/rewards/DailyRewardState.h"

#include <algorithm>

#include "core/DictionaryExtensions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/RewardDefinitions.h"
#include "engine/language/StableSort.h"
#include "engine/objects/Members.h"
#include "model/player/PlayerState.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "protocol/Rewards.h"
#include "ui/pages/TutorialFacts.h"

MEMBERS(DailyRewardState)

Global<Event<>> DailyRewardState::_onUpdateDailyRewards;

namespace {

using TutorialOf = FTUETypes DailyRewardDefinition::*;
// Pointers to members, so that the helpers below serve both moments and Remove can loop over them.
constexpr TutorialOf kOnActivate = &DailyRewardDefinition::fTUETypesOnActivate,
                     kOnClaim = &DailyRewardDefinition::fTUETypesOnClaim;

/// 0 for none.
FTUETypes Tutorial(const DailyReward& reward, TutorialOf when) {
  const Ref<DailyRewardDefinition> definition = reward.Definition();
  return definition ? (*definition).*when : FTUETypes();
}

/// Whether there is one, and it could start.
bool StartTutorial(const DailyReward& reward, TutorialOf when) {
  const FTUETypes tutorial = Tutorial(reward, when);
  return tutorial != FTUETypes() && TutorialFacts::Start(tutorial);
}

void SortByDay(DailyRewardState::List& rewards) {
  // Stable, so that rewards of the same day keep the order in which they came.
  StableSort(rewards, [](const Ref<DailyReward>& a, const Ref<DailyReward>& b) -> bool {
    return a->Day() < b->Day();
  });
}

}  // namespace

void DailyRewardState::OnEnable() {
  Listen(GameServer4X::_onUpdateDailyRewards, &DailyRewardState::OnDailyRewardsUpdated);
  // Who is new enters once more when he has a player.
  Listen(SessionEvents::_onGameEntered, [this] { isInGame_ = bool(PlayerState::me); });
}

void DailyRewardState::ResetState() {
  // The waiting task goes first, as it reads told_ and Rewards, which are emptied next.
  starting_.Stop();
  told_.clear();
  isInGame_ = false;
  Rewards.Clear();
  _onUpdateDailyRewards();
}

void DailyRewardState::OnDailyRewardsUpdated(const Server::UpdateDailyRewards& update) {
  for (const Server::DailyReward& record : update.rewards) {
    AddOrRefresh(Rewards, record.rewardType, record);
    // Refreshed rewards are noted as well as new ones, and removals come after, so a type in told_
    // may have no reward by the time it is read.
    told_.push_back(record.rewardType);
  }
  for (DailyRewards type : update.removedRewards) Remove(type);
  _onUpdateDailyRewards();
  // While the task waits, further pushes only lengthen told_, which it reads when it wakes.
  if (!starting_) starting_ = StartTask(StartOneTutorial());
}

/// Once the login is through: what begins before would end with it.
Task DailyRewardState::StartOneTutorial() {
  co_await Until([this] { return isInGame_ && GameServer4X::Connection()->LoginComplete; });
  // Emptying told_ first means that each type is tried once: those behind the first tutorial that
  // starts are dropped.
  for (DailyRewards type : std::exchange(told_, {})) {
    const Ref<DailyReward> reward = Rewards[type];
    if (reward && StartTutorial(*reward, kOnActivate)) co_return;
  }
}

void DailyRewardState::Remove(DailyRewards type) {
  const Ref<DailyReward> reward = Rewards[type];
  if (!reward) return;
  // Both tutorials are ended before the entry goes, since they are found through the reward's
  // definition.
  for (TutorialOf when : {kOnActivate, kOnClaim}) {
    const FTUETypes tutorial = Tutorial(*reward, when);
    if (tutorial != FTUETypes()) TutorialFacts::End(tutorial);
  }
  Rewards.Remove(type);
}

DailyRewardState::List DailyRewardState::SortedRewards() const {
  List rewards = GetValues(Rewards);
  SortByDay(rewards);
  return rewards;
}

DailyRewardState::List DailyRewardState::LoginBonus() const {
  List days;
  int today = 0;  // the place of the player's day; the last one that he has counts
  for (const auto& [type, definition] : GameDefinitions::DailyRewards) {
    if (definition->day < 1) continue;
    const Ref<DailyReward> own = Rewards[type];
    // The day serves as an index into the sorted list, which fits as long as the days run from 1
    // without gaps. With a reward for day 3, today is 2: places 0 and 1 become collected, place 2
    // does not. Without any reward it stays 0 and nothing is collected.
    if (own) today = definition->day - 1;
    days.push_back(own ? own : New<DailyReward>(type));
  }
  SortByDay(days);
  for (int i = 0; i < int(days.size()); ++i) days[std::size_t(i)]->Collected = i < today;
  return days;
}

void DailyRewardState::ClaimReward(DailyRewards type, Callback<void(int status)> answered) {
  const Ref<DailyReward> reward = Rewards[type];
  // The order is kept per type: a second claim of the same type returns without calling
  // `answered`, while other types can still be claimed.
  const auto order = PlayerOrder::Of<Server::ClaimDailyReward>(std::to_string(int(type)));
  if (!reward || order.IsOpen()) return;
  SetStatus(StateStatus::Requesting);
  GameServer4X::Send(
      Server::ClaimDailyReward{.rewardType = type},
      order.UntilAnswered(*reward,
                          {this, [this, reward, answered = std::move(answered)](int, int told) {
                             // Looked up again, because a push may have removed or changed the
                             // reward since. If it is gone or can't be collected any more, that
                             // goes into the status as a sign that the claim took effect.
                             const Ref<DailyReward> now = Rewards[reward->RewardType];
                             const int status = WithResult(told, !now || !now->CanCollect);
                             SetStatus(StateStatus::Idle);
                             if (IsHandled(status)) reward->Collected = true;
                             answered(status);
                             if (IsHandled(status)) StartTutorial(*reward, kOnClaim);
                           }}));
}
