#include "views/store/ItemUse.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/ResourceClasses.h"
#include "enums/Resources.h"
#include "model/player/Payment.h"
#include "model/player/PlayerState.h"
#include "model/rewards/LootDialogParameters.h"
#include "model/store/StoreDialogParameters.h"
#include "net/GameServer4X.h"
#include "protocol/Resources.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GlobalSpinner.h"
#include "views/spending/ConsumeMultipleDialog.h"

namespace {

int CountOf(Resources item) {
  return PlayerState::me ? PlayerState::me->GetResourceCurrentAmount(item) : 0;
}

void ShowResult(Resources item, const Server::ConsumeResourcesResult& result) {
  StorePurchaseResultDialogParameters shown{.Source =
                                                StorePurchaseResultDialogParameters::From::Items};
  for (const Server::ResourceAmount& gain : result.resources) {
    if (gain.amount > 0 && gain.type != item && gain.type != Resources::Duration) {
      shown.ResourcesGained.emplace_back(gain);
    }
  }
  if (shown.ResourcesGained.empty()) return;
  if (GameDefinitions::Resources[item]->behaviour == ResourceClasses::LootPack) {
    return DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_loot_chest_reward,
                                   LootChestRewardDialogParameters{item, shown.ResourcesGained}});
  }
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_store_purchase_results_page, shown});
}

/// The server tells what the items gave before it acknowledges the request.
void Consume(Resources item, int count, const AckHandler& ended) {
  auto listener = std::make_shared<Callback<void(const Server::ConsumeResourcesResult&)>>(
      kNoOwner, [item](const Server::ConsumeResourcesResult& result) { ShowResult(item, result); });
  GameServer4X::_onResourcesConsumed += *listener;
  const ResourceAmount used(item, count);
  PlayerState::Instance->RequestConsumeResources(
      {&used, 1}, {kNoOwner, [listener, ended](int message, int status) {
                     GameServer4X::_onResourcesConsumed -= *listener;
                     ended(message, status);
                   }});
}

void Request(Resources item, int count, const AckHandler& ended) {
  switch (GameDefinitions::Resources[item]->behaviour) {
    case ResourceClasses::VipXp:
      return PlayerState::Instance->RequestVipXpIncrease(item, count, ended);
    case ResourceClasses::VipTime:
      return PlayerState::Instance->RequestVipTimeExtension(item, count, ended);
    default:
      return Consume(item, count, ended);
  }
}

void Send(const ItemUse& use, Resources item, int wanted) {
  const int count = std::min(wanted, CountOf(item));
  if (count < 1) return;
  const DictionaryWithDefault<Resources, std::int32_t> items{{item, count}};
  const Payment payment(items);
  PlayerState::me->ProcessTransaction(items);
  use.begun();
  GlobalSpinner::BeginSpinnerBlocking();
  Request(item, count, {kNoOwner, [use, payment](int, int status) {
                          GlobalSpinner::EndSpinnerBlocking();
                          if (IsRefused(status)) payment.TakeBack();
                          use.ended();
                        }});
}

}  // namespace

bool ItemUse::IsConsumable(Resources item) {
  const auto definition = GameDefinitions::Resources[item];
  const auto itsClass =
      definition ? GameDefinitions::ResourceClasses[definition->behaviour] : nullptr;
  return itsClass && itsClass->consumable;
}

void ItemUse::Choose(Resources item) const {
  const int owned = CountOf(item);
  if (owned <= 1) return Use(item, owned);
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_consume_multiple,
                          ConsumeMultipleDialogParameters{
                              .ResourceToConsume = {item, owned},
                              .ConsumedCallback = {kNoOwner, [use = *this, item](int count) {
                                                     use.Use(item, count);
                                                   }}}});
}

void ItemUse::Use(Resources item, int count) const {
  if (count < 1 || !IsConsumable(item)) return;
  const Callback<void()> send{kNoOwner, [use = *this, item, count] { Send(use, item, count); }};
  const ResourceAmount used(item, count);
  if (!PlayerState::Instance->ResourcesWillCauseOverflow({&used, 1})) return send();
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_store_warn_capacity, StoreWarnCapacityDialogParameters{send}});
}
