/*
 * Lets a number of one item be picked with a slider and hands that number to a callback. OnShow
 * reads the parameters, settles the item's kind and the upper bound, then sets up the slider; each
 * later change of it goes through UpdateNumberToConsume, which refreshes the yield and then the
 * times. A repeating task calls RefreshTime, which for speed-ups moves the projected time, adjusts
 * the bound and closes the page when the task has ended. The callback gets the count from Consume,
 * or 0 from OnHide if the page closes without it.
 */
#include "views/spending/ConsumeMultipleDialog.h"

#include <cmath>

#include "core/CoroutineUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "definitions/RewardDefinitions.h"
#include "engine/language/Format.h"
#include "engine/language/Numbers.h"
#include "engine/objects/Members.h"
#include "engine/widgets/Slider.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/ResourceClasses.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "model/player/PlayerState.h"
#include "model/player/VipState.h"
#include "net/ServerTime.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(ConsumeMultipleDialog, slider, CurrentResource, CurrentCount, MaxCount, IsVIPXP,
        IsDiscarding, HasYield, YieldsDuration, CurrentYield, CooldownTime, HasCooldown, HasTask,
        TaskName, TaskStartTime, TaskEndTime, ProjectedCurrentTime, ProjectedVipLevel,
        ProjectedVipRest, ProjectedVipLevelProgress, Plus, Minus, Consume)

namespace {

using enum ResourceClasses;

constexpr double kSecondsBetweenLooks = 0.5;

/// What so many items save, each of them a part of what is left after the others.
int SecondsSaved(double remaining, int percent, int count) {
  // The shares multiply instead of adding up: two items of 30 percent leave 0.7 * 0.7 = 0.49, so
  // of 1000 seconds about 510 are saved, not 600.
  const float left = std::pow(1 - float(percent) / 100, float(count));
  return ToInt(remaining * double(1 - left));
}

}  // namespace

void ConsumeMultipleDialog::OnEnable() {
  // Plus and Minus only move the slider, so their change reaches the count through this event too.
  Listen(slider->onValueChanged, &ConsumeMultipleDialog::UpdateNumberToConsume);
}

void ConsumeMultipleDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* given = parameters.As<ConsumeMultipleDialogParameters>();
  const ConsumeMultipleDialogParameters shown = given ? *given : ConsumeMultipleDialogParameters();
  onConsumed_ = shown.ConsumedCallback;
  IsDiscarding = shown.Discarding;
  CurrentResource = shown.ResourceToConsume;
  ShowTask(shown.Task);
  // Reads IsDiscarding and CurrentResource, so both are set before it; MostOfUse in turn needs the
  // IsVIPXP that is set here.
  ShowKind();
  MaxCount = std::min(shown.ResourceToConsume.Amount, MostOfUse());
  slider->wholeNumbers = true;
  slider->minimum = 1;
  slider->maximum = float(MaxCount);
  slider->value = 1;
  // Called directly so that count and yield are filled whether or not setting the slider has
  // raised its event.
  UpdateNumberToConsume(1);
  FollowTime();
}

void ConsumeMultipleDialog::OnReturn(const GuiPageParameters&) { FollowTime(); }

void ConsumeMultipleDialog::OnHide(const GuiPageParameters& parameters) {
  // The task stops even when another page merely covers this one; OnReturn starts it again. The
  // callback is kept in that case, since the player has not decided yet.
  StopAllTasks();
  const bool isOnlyCovered = DialogSystem::PageIsOpen(parameters);
  if (!isOnlyCovered) std::exchange(onConsumed_, {})(0);
}

void ConsumeMultipleDialog::FollowTime() {
  StartTask(Every(kSecondsBetweenLooks, [this] { RefreshTime(); }));
}

void ConsumeMultipleDialog::ShowTask(
    const std::optional<ConsumeMultipleDialogParameters::SpeedupTask>& task) {
  HasTask = bool(task);
  TaskName = task ? task->Name : "";
  TaskStartTime = task ? task->StartTime : ServerTime::CurrentTime();
  // Without a task the end is put 24 hours ahead, so that the yield of a percentage item still has
  // a time to work on: 25 percent shows as 21600 seconds.
  TaskEndTime = task ? task->EndTime : ServerTime::CurrentTime() + TimeSpan::FromHours(24);
}

void ConsumeMultipleDialog::ShowKind() {
  const Resources item = CurrentResource.Value().Type;
  kind_ = IsDiscarding ? ResourceClasses() : ResourceDefinition::ClassOf(item);
  IsVIPXP = kind_ == VipXp;
  const Ref<ResourceEffectDefinition> effect = GameDefinitions::ResourceEffects[item];
  CooldownTime = TimeSpan::FromSeconds(effect ? effect->CooldownSeconds : 0);
  HasCooldown = !IsDiscarding && *CooldownTime > TimeSpan();
  const std::vector<ResourceAmount> contents = ResourceEffectDefinition::Unbox(item, 1);
  YieldsDuration = !contents.empty() && contents.front().Type == Resources::Duration;
}

/// Of VIP points. What saves time follows its task.
int ConsumeMultipleDialog::MostOfUse() const {
  const Ref<VipState> vip = PlayerState::me ? PlayerState::me->VipState : nullptr;
  const std::vector<ResourceAmount> contents =
      ResourceEffectDefinition::Unbox(CurrentResource.Value().Type, 1);
  // No bound of its own: the minimum in OnShow then leaves the amount given. Contents below 1 are
  // turned away here because the next lines divide by them.
  if (!IsVIPXP || !vip || contents.empty() || contents.front().Amount < 1) return INT32_MAX;
  const int left = vip->XpToHighestLevel(), each = contents.front().Amount;
  // Rounded up, as the last item may be used in part: 250 points left at 100 each make 2 + 1 = 3.
  // With nothing left it is still 1, the least the slider offers.
  return std::max(left / each + (left % each > 0 ? 1 : 0), 1);
}

bool ConsumeMultipleDialog::IsSpeedup() const {
  return kind_ == ProductionSpeedUpPercent || kind_ == SpeedUp || kind_ == ProductionSpeedUp;
}

void ConsumeMultipleDialog::UpdateNumberToConsume(float count) {
  // The inner maximum keeps the upper limit from falling below the lower one, for which std::clamp
  // is undefined. A MaxCount of 0 thus gives a count of 1.
  CurrentCount = std::clamp(ToInt(count), 1, std::max(*MaxCount, 1));
  CurrentResource = ResourceAmount(CurrentResource.Value().Type, CurrentCount);
  // Yield before time: RefreshTime adds the amount in CurrentYield to the present.
  RefreshYield();
  RefreshTime();
}

void ConsumeMultipleDialog::Plus() {
  if (CurrentCount < MaxCount) slider->value = float(CurrentCount + 1);
}

void ConsumeMultipleDialog::Minus() {
  if (CurrentCount > 1) slider->value = float(CurrentCount - 1);
}

void ConsumeMultipleDialog::Consume() {
  // Emptied before the page closes, so that the 0 from OnHide does not reach the same receiver
  // after the count.
  std::exchange(onConsumed_, {})(CurrentCount);
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_consume_multiple);
}

void ConsumeMultipleDialog::RefreshYield() {
  const Resources item = CurrentResource.Value().Type;
  const std::vector<ResourceAmount> contents = ResourceEffectDefinition::Unbox(item, CurrentCount);
  HasYield = kind_ != LootPack && !IsDiscarding && !contents.empty();
  if (contents.empty()) return;
  ResourceAmount yield(contents.front().Type, contents.front().Amount);
  if (ResourceDefinition::ClassOf(item) == ProductionSpeedUpPercent) {
    const double remaining = (*TaskEndTime - ServerTime::CurrentTime()).TotalSeconds();
    // The percentage of a single item, because SecondsSaved applies the count itself: 3600 seconds
    // left, 50 percent and two items give 2700.
    const int percent = ResourceEffectDefinition::Unbox(item, 1).front().Amount;
    yield.Amount = SecondsSaved(remaining, percent, CurrentCount);
  } else if (ResourceDefinition::ClassOf(item) == VipXp) {
    ProjectVip(yield.Amount);
    yield.Type = Resources::VipXp1;
  }
  CurrentYield = yield;
}

void ConsumeMultipleDialog::ProjectVip(int xp) {
  int remaining = 0;
  const Ref<VipLevelDefinition> level = VipState::ProjectVipLevel(xp, remaining);
  ProjectedVipLevel = level;
  ProjectedVipRest = remaining > 0
                         ? Format(StringTable::GetString(Strings::VIP_LEVEL_TAKES), remaining)
                         : StringTable::GetString(Strings::VIP_HIGHEST);
  // The part of the level already covered: 250 missing of 1000 gives 0.75. Without a level, or
  // with one that takes no points, the bar is full.
  ProjectedVipLevelProgress = level && level->xp > 0 ? 1 - float(remaining) / float(level->xp) : 1;
}

void ConsumeMultipleDialog::RefreshTime() {
  if (!IsSpeedup()) return;
  const DateTime now = ServerTime::CurrentTime();
  ProjectedCurrentTime = now + TimeSpan::FromSeconds(CurrentYield.Value().Amount);
  RefreshMaxCount(now);
  if (!HasTask || now <= *TaskEndTime) return;
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_consume_multiple);
}

/// More than what ends the task would be wasted.
void ConsumeMultipleDialog::RefreshMaxCount(DateTime now) {
  if (!PlayerState::me) return;
  const Resources item = CurrentResource.Value().Type;
  const int owned = PlayerState::me->GetResourceCurrentAmount(item);
  const int useful =
      ResourceEffectDefinition::GetNumberOfSpeedupsRequired(item, *TaskEndTime - now);
  // Owning 10 when 4 would end the task gives 4; the bound stays at 1 even if nothing is owned or
  // needed.
  const int most = std::max(std::min(owned, useful), 1);
  if (most == MaxCount) return;
  MaxCount = most;
  slider->maximum = float(most);
}
