#include "views/entities/SpeedupView.h"

#include "core/DictionaryExtensions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "enums/Resources.h"
#include "net/ServerTime.h"
#include "views/spending/ConsumeMultipleDialog.h"

MEMBERS(SpeedupView)
MEMBERS(SpeedupListView)

int SpeedupView::ConsumableCount() const {
  const std::optional<SpeedupJob::State> now = job_ ? job_->Now() : std::nullopt;
  if (!now) return 0;
  return ResourceEffectDefinition::GetNumberOfSpeedupsRequired(
      Item()->type, now->EndTime - ServerTime::CurrentTime());
}

void SpeedupView::ConfirmConsumeItem(Resources item, int howMany) {
  if (!job_) return OnItemConsumed();
  job_->Use(item, howMany, {this, [this] { OnItemConsumed(); }});
}

void SpeedupView::ProcessConsumeParameters(ConsumeMultipleDialogParameters& parameters) const {
  const std::optional<SpeedupJob::State> now = job_ ? job_->Now() : std::nullopt;
  if (now) {
    parameters.Task = {.Name = now->Name, .StartTime = now->StartTime, .EndTime = now->EndTime};
  }
}

void SpeedupListView::SetJob(const Ref<const SpeedupJob>& job) {
  job_ = job;
  if (job) resourceClasses = job->ItemClasses();
  SetItems(job ? GetValues(GameDefinitions::Resources) : std::vector<Ref<ResourceDefinition>>());
}

bool SpeedupListView::IncludeItem(const Ref<ResourceDefinition>& item) {
  return item->type != Resources::InstantComplete && item->enabled &&
         ConsumableItemListView::IncludeItem(item);
}

void SpeedupListView::ProcessView(ConsumableItemView& view, int) {
  static_cast<SpeedupView&>(view).SetJob(job_);
}
