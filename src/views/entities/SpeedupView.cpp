/*
 * Lists the items that can shorten one job and lets the player use them. The list view takes the
 * job, filters the resource definitions down to fitting items, and passes the job on to each item
 * view as it is processed. The item views leave the paying and sending to SpeedupJob::Use().
 */
#include "views/entities/SpeedupView.h"

#include "core/DictionaryExtensions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "enums/Resources.h"
#include "net/ServerTime.h"
#include "protocol/Entities.h"
#include "views/spending/ConsumeMultipleDialog.h"

MEMBERS(SpeedupView)
MEMBERS(SpeedupListView)

void SpeedupView::SetJob(Ref<const SpeedupJob> job) {
  job_ = std::move(job);
  ShowBusy();
}

/// Its list gives it the job a moment after the item.
PlayerOrder SpeedupView::UseOrder() const {
  // Until then an order without an entity id stands in, so the view can be asked before it has a
  // job.
  return job_ ? job_->Order() : PlayerOrder::Of<Server::RequestEntitySpeedup>();
}

int SpeedupView::ConsumableCount() const {
  const std::optional<SpeedupJob::State> now = job_ ? job_->Now() : std::nullopt;
  if (!now) return 0;
  // Counts from the time that is left at this moment, so the number falls as the job goes on.
  return ResourceEffectDefinition::GetNumberOfSpeedupsRequired(
      Item()->type, now->EndTime - ServerTime::CurrentTime());
}

SpeedupView::Use SpeedupView::HowToUse() const {
  // The job is copied into the callback, so a later SetJob() on this view does not redirect a use
  // that was already prepared.
  return {kNoOwner, [job = job_](Resources item, int howMany) { job->Use(item, howMany, {}); }};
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
  // All resources go in and IncludeItem() narrows them down; without a job the list is emptied.
  SetItems(job ? GetValues(GameDefinitions::Resources) : std::vector<Ref<ResourceDefinition>>());
}

bool SpeedupListView::IncludeItem(const Ref<ResourceDefinition>& item) {
  return item->type != Resources::InstantComplete && item->enabled &&
         ConsumableItemListView::IncludeItem(item);
}

void SpeedupListView::ProcessView(ConsumableItemView& view, int) {
  // The cast is unchecked, so the views of this list must be SpeedupViews.
  static_cast<SpeedupView&>(view).SetJob(job_);
}
