#pragma once

#include "views/entities/SpeedupJob.h"
#include "views/spending/ConsumableItemView.h"

/// An item that shortens what the player waits for.
class SpeedupView : public ConsumableItemView {
 public:
  void SetJob(Ref<const SpeedupJob> job);

 protected:
  int ConsumableCount() const override;
  PlayerOrder UseOrder() const override;
  Use HowToUse() const override;
  void ProcessConsumeParameters(ConsumeMultipleDialogParameters& parameters) const override;

 private:
  Ref<const SpeedupJob> job_;
};

/// The items for one job, whether the player has them or may buy them.
class SpeedupListView : public ConsumableItemListView {
 public:
  void SetJob(const Ref<const SpeedupJob>& job);

 protected:
  bool IncludeItem(const Ref<ResourceDefinition>& item) override;
  void ProcessView(ConsumableItemView& view, int index) override;

 private:
  Ref<const SpeedupJob> job_;
};
