#pragma once

#include <optional>

#include "definitions/ResourceAmount.h"
#include "engine/language/DateTime.h"
#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "ui/pages/GuiPageContent.h"

class Slider;
struct VipLevelDefinition;
enum class ResourceClasses : std::int32_t;

/// For s_dialog_consume_multiple.
struct ConsumeMultipleDialogParameters {
  /// What a speed-up is used on.
  struct SpeedupTask {
    std::string Name;
    DateTime StartTime, EndTime;
  };

  ResourceAmount ResourceToConsume;      // the item, and how many may be chosen at most
  Callback<void(int)> ConsumedCallback;  // with 0 where the player changes his mind
  std::optional<SpeedupTask> Task;
  bool Discarding = false;

  bool operator==(const ConsumeMultipleDialogParameters&) const { return false; }
};

/// Lets the player choose how many of an item to use, or to throw away, and shows what he gets for
/// them. It closes by itself when what he wanted to speed up is done.
class ConsumeMultipleDialog : public GuiPageContent {
 public:
  Handle<Slider> slider;

  Bindable<ResourceAmount> CurrentResource;  // the item, and how many are chosen
  Bindable<int> CurrentCount, MaxCount;
  Bindable<bool> IsVIPXP, IsDiscarding;
  Bindable<bool> HasYield, YieldsDuration;
  Bindable<ResourceAmount> CurrentYield;
  Bindable<TimeSpan> CooldownTime;  // until more can be used
  Bindable<bool> HasTask, HasCooldown;
  Bindable<std::string> TaskName;
  Bindable<DateTime> TaskStartTime, TaskEndTime;
  Bindable<DateTime> ProjectedCurrentTime;  // how far the task will be after them
  Bindable<Ref<VipLevelDefinition>> ProjectedVipLevel;
  Bindable<std::string> ProjectedVipRest;  // what is missing to the level after it
  Bindable<float> ProjectedVipLevelProgress;

  void Plus();
  void Minus();
  void Consume();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters& parameters) override;
  void OnHide(const GuiPageParameters& parameters) override;

 private:
  void ShowTask(const std::optional<ConsumeMultipleDialogParameters::SpeedupTask>& task);
  void ShowKind();
  int MostOfUse() const;
  void FollowTime();
  void UpdateNumberToConsume(float count);
  bool IsSpeedup() const;
  void RefreshYield();
  void ProjectVip(int xp);
  void RefreshTime();
  void RefreshMaxCount(DateTime now);

  /// 0 while items are thrown away.
  ResourceClasses kind_{};
  Callback<void(int)> onConsumed_;
};
