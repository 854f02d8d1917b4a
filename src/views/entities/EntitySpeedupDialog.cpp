#include "views/entities/EntitySpeedupDialog.h"

#include "engine/assets/Sprite.h"
#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "model/entities/EntityPageParameters.h"
#include "net/ServerTime.h"
#include "ui/pages/DialogSystem.h"
#include "views/entities/EntityView.h"
#include "views/entities/SpeedupView.h"

MEMBERS(EntitySpeedupDialog, items, JobName, Picture, StartTime, EndTime, OriginalEndTime,
        AdjustedCurrentTime, RemainingTime, CanInstantComplete, CanStop, InstantComplete, Stop)

namespace {

constexpr double kSecondsBetweenLooks = 0.25;

}  // namespace

void EntitySpeedupDialog::OnShow(const GuiPageParameters& parameters) {
  shown_ = parameters;
  job_ = SpeedupJob::Of(parameters);
  items->SetJob(job_);
  if (!job_) return;
  CanStop = bool(job_->Upgraded());
  const std::optional<SpeedupJob::State> now = job_->Now();
  if (now) OriginalEndTime = now->EndTime;
  StartTask(FollowJob());
}

/// From under the question how many items to use.
void EntitySpeedupDialog::OnReturn(const GuiPageParameters&) {
  if (job_) StartTask(FollowJob());
}

void EntitySpeedupDialog::OnHide(const GuiPageParameters&) { StopAllTasks(); }

Task EntitySpeedupDialog::FollowJob() {
  while (const std::optional<SpeedupJob::State> now = job_->Now()) {
    Show(*now);
    co_await Seconds(kSecondsBetweenLooks);
  }
  Finish();
}

void EntitySpeedupDialog::Show(const SpeedupJob::State& now) {
  const DateTime clock = ServerTime::CurrentTime();
  JobName = now.Name;
  if (Picture.GetCRC() != now.Picture) Picture.SetCRC(now.Picture);
  StartTime = now.StartTime;
  EndTime = now.EndTime;
  AdjustedCurrentTime = clock + (*OriginalEndTime - now.EndTime);
  RemainingTime = std::max(now.EndTime - clock, TimeSpan());
  CanInstantComplete = clock >= now.TimeWhenFree;
}

void EntitySpeedupDialog::Finish() {
  // Called once, though the dialog may come back with the same parameters.
  auto* upgrade = shown_.As<EntitySpeedupParameters>();
  const Callback<void()> next =
      upgrade ? std::exchange(upgrade->onUpgradeCallback, {}) : Callback<void()>();
  // Whoever has an upgrade at once wants to see it; of others the player may do something else.
  if (upgrade && job_->WasShortened()) {
    DialogSystem::CloseAllPages();
  } else {
    DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_speedup);
  }
  next();
}

void EntitySpeedupDialog::InstantComplete() {
  // It may just have ended, and the next one has begun.
  const std::optional<SpeedupJob::State> now = job_ ? job_->Now() : std::nullopt;
  if (!now || ServerTime::CurrentTime() < now->TimeWhenFree) return;
  job_->Use(Resources::InstantComplete, 1, {});
}

void EntitySpeedupDialog::Stop() {
  if (job_) EntityView::AskToCancelUpgrade(job_->Upgraded());
}
