#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "engine/values/Ref.h"
#include "enums/EntityCategories.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "model/entities/EntityPageParameters.h"
#include "model/entities/EntityState.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// Shows the upgrade that keeps the player from beginning another one. He may bring it to its end
/// here, and what he wanted begins; it closes when the way is free.
class SpeedupRequestPage : public GuiPageContent {
 public:
  Bindable<Ref<EntityUpgrade>> CurrentUpgrade;
  Bindable<bool> isBuilding;  // not research or a skill

  void ShowSpeedups();
  void InstantComplete();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnHide(const GuiPageParameters& parameters) override;

 private:
  Task FollowQueue();

  EntityCategories category_{};
  Callback<void()> wanted_;
};

}  // namespace

MEMBERS(SpeedupRequestPage, CurrentUpgrade, isBuilding, ShowSpeedups, InstantComplete)

namespace {

constexpr double kSecondsBetweenLooks = 0.25;

}  // namespace

void SpeedupRequestPage::OnShow(const GuiPageParameters& parameters) {
  const auto* request = parameters.As<SpeedupRequestParameters>();
  if (request) {
    category_ = request->DesiredCategory;
    wanted_ = request->Callback;
    isBuilding = category_ == EntityCategories::City || category_ == EntityCategories::Map;
  }
  StartTask(FollowQueue());
}

void SpeedupRequestPage::OnHide(const GuiPageParameters&) { StopAllTasks(); }

Task SpeedupRequestPage::FollowQueue() {
  while (const Ref<EntityUpgrade> first = EntityState::Instance->CurrentUpgrade(category_)) {
    CurrentUpgrade = first;
    co_await Seconds(kSecondsBetweenLooks);
  }
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_speedup_request);
}

void SpeedupRequestPage::ShowSpeedups() {
  const Ref<EntityUpgrade> first = EntityState::Instance->CurrentUpgrade(category_);
  if (!first) return;
  const auto begin = [wanted = wanted_] {
    DialogSystem::ClosePages({GuiPageIdentifier::s_dialog_speedup_request});
    wanted();
  };
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_speedup,
                          EntitySpeedupParameters{first->Parent(), {kNoOwner, begin}}});
}

void SpeedupRequestPage::InstantComplete() {
  // Another one may have taken the place of the one that is shown.
  const Ref<EntityUpgrade> first = EntityState::Instance->CurrentUpgrade(category_);
  if (first && !first->CanInstantComplete()) return;
  if (first) EntityState::Instance->RequestEntitySpeedup(first, Resources::InstantComplete, 1);
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_speedup_request);
  wanted_();  // the server takes one after the other
}
