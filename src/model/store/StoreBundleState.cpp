/*
 * Turns server messages about offers into the store's list of bundles, and derives from it the
 * promoted list, the discounted list and the lookup of what supplies a resource. Definitions and
 * store updates go through one queue, which is applied in order at the ends of frames and waits
 * while a purchase awaits its result. Changes to the player, his resources or his alliance, and
 * the passing of an end time, queue a refresh of the two lists instead. Tier updates skip the
 * queue and change the bundle in place. Listeners hear of an applied update, a reset, and a
 * refresh that found a change.
 */
#include "model/store/StoreBundleState.h"

#include <algorithm>

#include "core/CoroutineUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "diagnostics/VNOutput.h"
#include "engine/language/StableSort.h"
#include "engine/objects/Members.h"
#include "engine/values/EnumInfo.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LootCategories.h"
#include "enums/ResourceClasses.h"
#include "enums/ResourceRestrictionTypes.h"
#include "enums/Resources.h"
#include "enums/StoreBundleItemTypes.h"
#include "model/alliance/AllianceState.h"
#include "model/heroes/HeroInfo.h"
#include "model/player/PlayerState.h"
#include "model/player/PremiumPrice.h"
#include "model/store/StoreManager.h"
#include "model/store/StorePurchase.h"
#include "net/GameServer4X.h"
#include "net/ServerTime.h"
#include "protocol/Definitions.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"

MEMBERS(StoreBundleState)

Global<Event<>> StoreBundleState::_onUpdateStoreBundles;

namespace {

/// The player has a ticket for one of the quantities.
bool HasTicketFor(const StoreBundleDefinition& pack) {
  return std::ranges::any_of(pack.Tiers, [](const Ref<StoreBundlePremiumTier>& tier) {
    // A tier whose resource has no definition counts as no ticket.
    const Ref<ResourceDefinition> currency = GameDefinitions::Resources[tier->resource];
    return currency && currency->category == LootCategories::PremiumDrawTickets &&
           PlayerState::StockOf(tier->resource) >= 1;
  });
}

/// Whether that changes anything.
bool Keep(StoreBundleState::Bundles& bundles, const Ref<StoreBundleDefinition>& bundle, bool keep) {
  // A bundle that is already where it belongs gives false, so a promoted one that stays promoted
  // raises no event.
  if (bundles.ContainsKey(bundle->storeBundleId) == keep) return false;
  if (keep) {
    bundles.Set(bundle->storeBundleId, bundle);
  } else {
    bundles.Remove(bundle->storeBundleId);
  }
  return true;
}

}  // namespace

void StoreBundleState::OnCreate() {
  ServerStateBase::OnCreate();
  PremiumPrice::OfBundles = &BundlePrice::Of;
}

void StoreBundleState::OnEnable() {
  Listen(GameDefinitions::_onStoreBundles, &StoreBundleState::OnStoreBundles);
  Listen(GameServer4X::_onUpdateGameDefinitions, &StoreBundleState::OnNewDefinitions);
  Listen(GameServer4X::_onUpdateStoreBundles, &StoreBundleState::OnStoreBundlesUpdated);
  Listen(GameServer4X::_onUpdateStoreBundlePremiumTier,
         &StoreBundleState::OnStoreBundlePremiumTierUpdated);
  // Castle level, alliance, rank and tickets in stock all decide what can be bought, so a change
  // to them may move a bundle into or out of the lists.
  Listen(PlayerState::_onUpdateMe, &StoreBundleState::QueueRefresh);
  Listen(PlayerState::_onUpdatePlayerResources, &StoreBundleState::QueueRefresh);
  Listen(AllianceState::OnPlayerAllianceUpdated, &StoreBundleState::QueueRefresh);
  Listen(AllianceState::OnPlayerLeftAlliance, &StoreBundleState::QueueRefresh);
  StartTask(Every(1, [this] {
    // While no end is known, nextEnd_ is kNever and this can't be true.
    if (nextEnd_ < ServerTime::CurrentTimeMS()) QueueRefresh();
  }));
}

void StoreBundleState::ResetState() {
  updates_.clear();
  defined_.clear();
  told_.clear();
  StoreBundles.Clear();
  PromotedBundles.Clear();
  DiscountedBundles.Clear();
  sources_.Clear();
  nextEnd_ = kNever;
  _onUpdateStoreBundles();
}

void StoreBundleState::OnStoreBundles(const std::vector<Server::StoreBundleDefinition>& bundles) {
  for (const Server::StoreBundleDefinition& record : bundles) {
    // An offer the server has told of on its own stays out of defined_, so OnNewDefinitions can't
    // remove it.
    if (!told_.contains(record.storeBundleId)) defined_.insert(record.storeBundleId);
  }
  Queue({.storeBundlesUpdated = bundles});
}

/// Messages without a version may hold only a part, and take nothing away. Nor do those without any
/// offers: such lists stay as they were.
void StoreBundleState::OnNewDefinitions(const Server::UpdateGameDefinitions& definitions) {
  if (definitions.hash.empty() || definitions.storeBundles.empty()) return;
  // What is left of defined_ after this is gone: with 1, 2, 3 defined and 2, 3, 4 in the message,
  // only 1 is removed. Offer 4 enters defined_ through OnStoreBundles, not here.
  std::set<::StoreBundles> gone = defined_;
  for (const Server::StoreBundleDefinition& record : definitions.storeBundles) {
    gone.erase(record.storeBundleId);
  }
  for (::StoreBundles id : gone) defined_.erase(id);
  Queue({.storeBundlesRemoved = {gone.begin(), gone.end()}});
}

void StoreBundleState::OnStoreBundlesUpdated(const Server::UpdateStoreBundles& update) {
  for (const Server::StoreBundleDefinition& record : update.storeBundlesUpdated) {
    told_.insert(record.storeBundleId);
    // The offer changes hands here: from now on only an update of this kind can remove it.
    defined_.erase(record.storeBundleId);
  }
  for (::StoreBundles id : update.storeBundlesRemoved) told_.erase(id);
  Queue(update);
}

void StoreBundleState::Queue(Server::UpdateStoreBundles update) {
  updates_.push_back(std::move(update));
  // Each entry schedules a call of its own, and a call that has to wait schedules itself again, so
  // there is a call for each entry. After a reset the calls left over find the queue empty.
  CoroutineUtils::OnFrameEnd({this, &StoreBundleState::ApplyNextUpdate});
}

void StoreBundleState::ApplyNextUpdate() {
  if (updates_.empty()) return;
  if (StorePurchase::AwaitsResult()) {
    return CoroutineUtils::OnFrameEnd({this, &StoreBundleState::ApplyNextUpdate});
  }
  // The update leaves the queue before it is applied, because a listener may queue another or
  // reset the state while Apply runs.
  const Server::UpdateStoreBundles update = std::move(updates_.front());
  updates_.pop_front();
  Apply(update);
}

void StoreBundleState::Apply(const Server::UpdateStoreBundles& update) {
  for (const Server::StoreBundleDefinition& record : update.storeBundlesUpdated) {
    // The result can be ignored, since the event at the end of Apply is raised in any case.
    RefreshLists(AddOrRefresh(StoreBundles, record.storeBundleId, record));
  }
  for (::StoreBundles id : update.storeBundlesRemoved) {
    // RefreshLists walks StoreBundles alone, so a removed bundle would stay in the other two lists
    // for good if it were not taken out here.
    StoreBundles.Remove(id);
    PromotedBundles.Remove(id);
    DiscountedBundles.Remove(id);
  }
  InitialiseResourceBundleLookup();
  // FindNextEnd has just replaced the old end, so the timer would no longer notice that it has
  // passed. Only the updated bundles were sorted above; the one that ended may be another.
  if (FindNextEnd()) QueueRefresh();
  _onUpdateStoreBundles();
}

/// Some offers are for certain players only, take tickets, or have just ended.
void StoreBundleState::QueueRefresh() {
  // Several changes in one frame lead to a single refresh.
  if (std::exchange(listsAreDue_, true)) return;
  CoroutineUtils::OnFrameEnd({this, [this] { RefreshLists(); }});
}

void StoreBundleState::RefreshLists() {
  if (StorePurchase::AwaitsResult()) {
    // listsAreDue_ stays true during the wait, so QueueRefresh doesn't start a second chain of
    // calls.
    return CoroutineUtils::OnFrameEnd({this, [this] { RefreshLists(); }});
  }
  // This is cleared before the event, so a listener that causes another change can queue a new
  // refresh.
  listsAreDue_ = false;
  bool hasChanged = FindNextEnd();
  // The |= calls RefreshLists for each bundle even when a change is already known; a
  // short-circuiting || would skip the rest.
  for (const auto& [id, bundle] : StoreBundles) hasChanged |= RefreshLists(bundle);
  if (hasChanged) _onUpdateStoreBundles();
}

/// Tells whether the last one that was found is over.
bool StoreBundleState::FindNextEnd() {
  const std::int64_t now = ServerTime::CurrentTimeMS();
  const bool isOver = nextEnd_ < now;
  nextEnd_ = kNever;
  for (const auto& [id, bundle] : StoreBundles) {
    for (std::int64_t end : {bundle->endTime, bundle->premiumEndTime}) {
      // Ends in the past are passed over. At 1000, ends of 900, 1500 and 2000 give 1500. An end
      // equal to now is kept although the offer can no longer be bought, so the refresh comes as
      // soon as the clock moves past it.
      if (end >= now) nextEnd_ = std::min(nextEnd_, end);
    }
  }
  return isOver;
}

bool StoreBundleState::RefreshLists(const Ref<StoreBundleDefinition>& bundle) {
  const bool isOffered = !bundle->IsRedirect() && PurchasableStoreBundleValid(bundle);
  // Both lists must be brought up to date, so this result is stored first, and the second Keep
  // stands to the left of the || below.
  const bool promotes = Keep(PromotedBundles, bundle, isOffered && bundle->isPromoted);
  return Keep(DiscountedBundles, bundle, isOffered && bundle->discountPercent > 0) || promotes;
}

void StoreBundleState::OnStoreBundlePremiumTierUpdated(
    const Server::UpdateStoreBundlePremiumTier& update) {
  const Ref<StoreBundleDefinition> bundle = StoreBundles[update.storeBundleId];
  if (!bundle || !update.tier) return;
  // The tiers take their new values before the bundle itself is told of the update.
  for (const Ref<StoreBundlePremiumTier>& tier : bundle->Tiers) {
    if (tier->tierId != update.tier->tierId) continue;
    tier->Refresh(*update.tier);
    tier->NetworkUpdateReceived();
  }
  bundle->NetworkUpdateReceived();
}

bool StoreBundleState::PurchasableStoreBundleValid(const Ref<StoreBundleDefinition>& bundle) {
  if (!bundle || bundle->hidden || bundle->unavailableForPurchase) return false;
  // An offer is over at the very moment of its end, not just after it.
  if (bundle->HasEndTime() && bundle->EndTime() <= ServerTime::CurrentTime()) return false;
  // A bundle without restrictions passes, as all_of is true for an empty list.
  if (!std::ranges::all_of(bundle->resourceRestrictionTypes, &RestrictionSatisfied)) return false;
  // During the cooldown a draw pack can still be had with a ticket.
  return !bundle->IsPremiumDrawPackCooldown() || HasTicketFor(*bundle);
}

bool StoreBundleState::RestrictionSatisfied(ResourceRestrictionTypes restriction) {
  if (restriction == ResourceRestrictionTypes()) return true;
  const Ref<Player>& me = PlayerState::me;
  const bool isInAlliance = me && !me->AllianceId.empty();
  // Reaching the threshold is enough: with a threshold of 10, level 10 is advanced. Without a
  // player or his HeroInfo this is false, so an alliance member whose HeroInfo is missing counts
  // as a beginner.
  const bool isAdvanced =
      me && me->HeroInfo &&
      me->HeroInfo->CastleLevel >=
          GameDefinitions::GlobalSettingAsInt(GlobalSettings::CastleLevelForAdvanceThreshold);
  switch (restriction) {
    case ResourceRestrictionTypes::AdvancedPlayer:
      return isAdvanced;
    case ResourceRestrictionTypes::BeginnerPlayerInAlliance:
      return !isAdvanced && isInAlliance;
    case ResourceRestrictionTypes::AllianceLord:
      // isInAlliance is true only if there is a player, which makes it possible to use me here.
      return isInAlliance && me->AllianceMemberLevel == AllianceMemberLevels::Leader;
    case ResourceRestrictionTypes::Disabled:
      return false;
  }
  VNOutput::LogError(
      Format("Unimplemented resource restriction {0} in StoreBundleState", restriction));
  return false;
}

std::vector<Ref<StoreBundleDefinition>> StoreBundleState::PurchasableStoreBundles() const {
  std::vector<Ref<StoreBundleDefinition>> purchasable;
  for (const auto& [id, bundle] : StoreBundles) {
    if (PurchasableStoreBundleValid(bundle)) purchasable.push_back(bundle);
  }
  return purchasable;
}

Ref<StoreBundleDefinition> StoreBundleState::PurchasableBundleByResource(Resources currency) const {
  return StoreBundles.FindValue([&](const Ref<StoreBundleDefinition>& bundle) {
    // Only the first cost counts as the price, while any of the tiers may match.
    const bool isItsPrice =
        !bundle->ResourceCost.empty() && bundle->ResourceCost.front().Type == currency;
    const bool takesIt = isItsPrice || std::ranges::any_of(bundle->Tiers, [&](const auto& tier) {
                           return tier->resource == currency;
                         });
    return takesIt && PurchasableStoreBundleValid(bundle);
  });
}

Ref<StoreBundleDefinition> StoreBundleState::GetEquivalentBundle(Resources item) const {
  return StoreBundles.FindValue([&](const Ref<StoreBundleDefinition>& bundle) {
    return bundle->inventoryEquivalent == item;
  });
}

void StoreBundleState::InitialiseResourceBundleLookup() {
  // The lookup is built anew each time, so nothing remains of bundles that were removed or
  // changed.
  sources_.Clear();
  for (const auto& [id, bundle] : StoreBundles) {
    if (bundle->inventoryEquivalent != Resources()) {
      AddSource({.BundleId = id}, bundle->inventoryEquivalent);
    }
    // This is how StoreManager learns which products to ask about. It ignores those it already
    // has, so repeating this at each rebuild does no harm.
    if (bundle->IsSoldForMoney() && StoreManager::Instance) {
      StoreManager::Instance->AddSku(bundle->productId);
    }
  }
  for (const auto& [type, resource] : GameDefinitions::Resources) {
    if (resource->behaviour == ResourceClasses::SpeedUp && resource->premiumCostMultiplier > 0) {
      AddSource({.ItemId = type}, type);
    }
  }
  // Bundles were added before single items, and the stable sort keeps them first among equal
  // amounts.
  for (auto& [type, sources] : sources_) {
    StableSort(sources, [](const ResourceSource& a, const ResourceSource& b) -> bool {
      return a.Amount < b.Amount;
    });
  }
}

/// What the item holds first is what it is for. Only items sold by themselves save time.
void StoreBundleState::AddSource(ResourceSource source, Resources item) {
  if (!GameDefinitions::ResourceEffects[item]) return;
  const ResourceAmount content = ResourceEffectDefinition::Unbox(item, 1).front();
  // ItemId is set for items sold by themselves and left empty for bundles. An item that holds 60
  // of Duration is therefore skipped as a bundle's content but kept as a single item.
  const bool isBundle = source.ItemId == Resources();
  if (content.Amount < 1 || (isBundle && content.Type == Resources::Duration)) return;
  source.Amount = content.Amount;
  // The cast selects the operator[] of the plain Dictionary, as the source must be added to an
  // entry of sources_ itself.
  static_cast<Dictionary<Resources, std::vector<ResourceSource>>&>(sources_)[content.Type]
      .push_back(source);
}

void StoreBundleState::ShowGoldStore() {
  // The snapshot is taken before the page opens, which happens a frame later.
  MenuSystem::SaveSnapshot();
  CoroutineUtils::OnNextFrame({kNoOwner, [] {
                                 DialogSystem::ShowPage(
                                     {GuiPageIdentifier::s_dialog_gold_store,
                                      StorePageParameters{StoreBundleItemTypes::Gold}});
                               }});
}
