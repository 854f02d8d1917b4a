/*
 * Lists the store's bundles by tab and, while an upgrade is pending, measures which of its
 * resources are still lacking. OnShow picks the tab and hands over to OnReturn, which takes the
 * pending entity from the parameters and refreshes all that is shown. From then on, changes of
 * tab, resource updates and a timer each second lead to RefreshShortfalls, which closes the page
 * once nothing is missing.
 */
#include "store/ItemStorePage.h"

#include <algorithm>
#include <utility>

#include "core/CoroutineUtils.h"
#include "definitions/EntityDefinitions.h"
#include "engine/objects/Members.h"
#include "engine/widgets/ScrollView.h"
#include "enums/PrerequisiteTypes.h"
#include "model/entities/Entity.h"
#include "model/player/PlayerState.h"
#include "model/player/PrerequisiteProgress.h"
#include "model/store/StoreBundleState.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"
#include "ui/widgets/SubPages.h"

MEMBERS(ItemStorePage, tabs, scrollView, Bundles, HasPending, Shortfalls, HasShortfall, Progress)

void ItemStorePage::OnEnable() {
  Listen(tabs->Current, &ItemStorePage::ShowTab);
  ListenWhileOpen(StoreBundleState::_onUpdateStoreBundles, &ItemStorePage::ShowBundles);
  ListenWhileOpen(PlayerState::_onUpdatePlayerResources, &ItemStorePage::RefreshShortfalls);
}

void ItemStorePage::OnShow(const GuiPageParameters& parameters) {
  // Done here and not in OnReturn, so that a player who comes back finds the tab he left.
  if (const auto* given = parameters.As<ItemStorePageParameters>()) SetTab(given->Tab);
  OnReturn(parameters);
}

void ItemStorePage::OnReturn(const GuiPageParameters& parameters) {
  const auto* given = parameters.As<ItemStorePageParameters>();
  // Must be set before ShowTab, whose last step measures the shortfalls of this entity.
  pending_ = given ? given->Pending : nullptr;
  HasPending = bool(pending_);
  ShowTab();
  // The city's own production counts, too, and nobody tells of it.
  if (pending_) StartTask(Every(1, [this] { RefreshShortfalls(); }));
}

void ItemStorePage::OnHide(const GuiPageParameters&) {
  // Ends the timer, which would otherwise go on measuring for a hidden page.
  StopAllTasks();
  pending_ = nullptr;
}

ItemStoreTabs ItemStorePage::CurrentTab() const { return ItemStoreTabs(*tabs->Current); }

void ItemStorePage::SetTab(ItemStoreTabs tab) { tabs->Show(tab); }

void ItemStorePage::ShowTab() {
  ShowBundles();
  // shownTab_ starts as None, so the first tab shown also resets the scroll; a refresh of the same
  // tab leaves it alone.
  if (std::exchange(shownTab_, CurrentTab()) != CurrentTab()) scrollView->ResetScroll();
  RefreshShortfalls();
}

void ItemStorePage::ShowBundles() {
  std::vector<Ref<StoreBundleDefinition>> bundles;
  for (const auto& [id, bundle] : StoreBundleState::Instance->StoreBundles) {
    if (ItemStorePageParameters::IsListedIn(CurrentTab(), *bundle)) bundles.push_back(bundle);
  }
  Bundles = std::move(bundles);
}

/// Without an upgrade nothing is missing.
void ItemStorePage::RefreshShortfalls() {
  std::vector<ResourceAmount> shortfalls;
  std::vector<ItemStoreTabs> lacking;
  double needed = 0, missing = 0;
  const Ref<EntityUpgradeDefinition> level = pending_ ? pending_->NextLevelDefinition() : nullptr;
  // With no pending entity or no next level the loop runs over an empty list: Progress becomes 1
  // and no tab is marked.
  for (const Prerequisite& one : level ? level->Prerequisites : std::vector<Prerequisite>()) {
    if (one.prerequisiteType != PrerequisiteTypes::ResourceAmount) continue;
    // A surplus counts as 0, so it can't make up for another resource. Needing 100 with 40 there
    // and 50 with 80 there gives needed 150, missing 60 and a Progress of 90 / 150 = 0.6.
    const int lack = std::max(0, one.count - PrerequisiteProgress::CurrentCount(one));
    needed += one.count;
    missing += lack;
    if (lack == 0) continue;
    lacking.push_back(ItemStorePageParameters::TabForResource(one.resource));
    // Shortfalls names the lacks of the current tab alone, while lacking gathers those of all tabs
    // for the marks below.
    if (lacking.back() == CurrentTab()) shortfalls.emplace_back(one.resource, lack);
  }
  Shortfalls.SetListValue(std::move(shortfalls));
  // Relies on None coming after all real tabs in the enum.
  for (int tab = 0; tab < int(ItemStoreTabs::None); ++tab) {
    HasShortfall[ItemStoreTabs(tab)] = std::ranges::count(lacking, ItemStoreTabs(tab)) > 0;
  }
  Progress = needed >= 1 ? float((needed - missing) / needed) : 1;
  if (pending_ && missing == 0) DialogSystem::CloseCurrentPage(ParentPage().Identifier());
}
