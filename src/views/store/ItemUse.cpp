/*
 * Uses up items that the player owns, from the choice of a count to the news of what they gave.
 * Choose asks how many, Use drops what can't be used now, Begin warns of overflow, and Send takes
 * the items from the stock and sends the request. The results of opened items arrive apart from
 * the acknowledgement, so a shared queue of openings matches them up. OrderOf names the order that
 * stays open until the answer, and Choose refuses to start while it is.
 */
#include "views/store/ItemUse.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/language/TimeSpan.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "enums/NotificationTypes.h"
#include "enums/ResourceClasses.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "model/notifications/ToastSystem.h"
#include "model/player/Payment.h"
#include "model/player/PlayerState.h"
#include "model/player/VipState.h"
#include "model/rewards/LootDialogParameters.h"
#include "model/store/StoreDialogParameters.h"
#include "net/GameServer4X.h"
#include "protocol/Resources.h"
#include "protocol/Vip.h"
#include "texts/StringTable.h"
#include "ui/formatting/TimeFormatting.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/GlobalSpinner.h"
#include "ui/pages/RefusalMessage.h"
#include "views/spending/ConsumeMultipleDialog.h"

namespace {

// VIP points bring nothing once the highest level is reached. Without a known VIP state the answer
// is false, and the item counts as usable.
bool IsWasted(Resources item) {
  return ResourceDefinition::ClassOf(item) == ResourceClasses::VipXp && PlayerState::me &&
         PlayerState::me->VipState && PlayerState::me->VipState->MaxLevelReached();
}

bool IsForVip(const ResourceAmount& item) {
  const ResourceClasses kind = ResourceDefinition::ClassOf(item.Type);
  return kind == ResourceClasses::VipXp || kind == ResourceClasses::VipTime;
}

void ShowResult(const std::vector<ResourceAmount>& used,
                const Server::ConsumeResourcesResult& result) {
  StorePurchaseResultDialogParameters shown{.Source =
                                                StorePurchaseResultDialogParameters::From::Items};
  for (const Server::ResourceAmount& gain : result.resources) {
    // The result may also name the kinds that were used up. These are no gain, nor is an entry of
    // zero or less.
    const bool isUsed = std::ranges::count(used, gain.type, &ResourceAmount::Type) > 0;
    if (gain.amount > 0 && !isUsed && gain.type != Resources::Duration) {
      shown.ResourcesGained.emplace_back(gain);
    }
  }
  if (shown.ResourcesGained.empty()) return;
  // The first item used decides the page. There is one, since Send stops at an empty list.
  const Resources item = used.front().Type;
  if (ResourceDefinition::ClassOf(item) == ResourceClasses::LootPack) {
    return DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_loot_chest_reward,
                                   LootChestRewardDialogParameters{item, shown.ResourcesGained}});
  }
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_store_purchase_results_page, shown});
}

struct Opening {
  std::vector<ResourceAmount> items;
  bool hasResult = false;
};
Global<std::vector<Ref<Opening>>> openings;  // the server answers them in this order

void OnResult(const Server::ConsumeResourcesResult& result) {
  // Takes the oldest opening still without a result. With two under way, the first result goes to
  // the first and the next to the second, even if neither has been acknowledged yet.
  const auto first = std::ranges::find(openings, false, &Opening::hasResult);
  if (first == openings.end()) return;
  (*first)->hasResult = true;
  ShowResult((*first)->items, result);
}

/// The server tells what the items gave before it acknowledges the request.
void Consume(const std::vector<ResourceAmount>& items, const AckHandler& ended) {
  // Subscribes with the first opening and unsubscribes with the last, so that OnResult is not
  // called twice for one result. The test must come before the new opening is added.
  if (openings.empty()) GameServer4X::_onResourcesConsumed += &OnResult;
  // Shared between the queue and the handler below, which learns from it whether a result has
  // come.
  const auto opening = New<Opening>(items);
  openings.push_back(opening);
  PlayerState::Instance->RequestConsumeResources(
      items, {kNoOwner, [opening, ended](int message, int status) {
                // Removed whatever the status, or an opening that gave no result would catch the
                // one meant for the next.
                std::erase(openings, opening);
                if (openings.empty()) GameServer4X::_onResourcesConsumed -= &OnResult;
                ended(message, WithResult(status, opening->hasResult));
              }});
}

/// Those for the VIP status have requests of their own, for one kind each.
void Request(const std::vector<ResourceAmount>& items, const AckHandler& ended) {
  // Looking at the first is enough, as Use hands over each VIP item in a list of its own.
  const ResourceAmount& first = items.front();
  switch (ResourceDefinition::ClassOf(first.Type)) {
    case ResourceClasses::VipXp:
      return PlayerState::Instance->RequestVipXpIncrease(first.Type, first.Amount, ended);
    case ResourceClasses::VipTime:
      return PlayerState::Instance->RequestVipTimeExtension(first.Type, first.Amount, ended);
    default:
      return Consume(items, ended);
  }
}

/// Nothing else would tell of them.
void TellOfBuffs(const std::vector<ResourceAmount>& items) {
  for (const ResourceAmount& item : items) {
    const Ref<ResourceDefinition> buff = GameDefinitions::Resources[item.Type];
    if (!buff || buff->behaviour != ResourceClasses::StatBuff) continue;
    const TimeSpan time = ResourceEffectDefinition::TimeOf(item.Type, item.Amount);
    const OptionallyLocalisedString news{Strings::STORE_BUY_BOOST_CONFIRM,
                                         {TimeFormatting::LocaliseDuration(time),
                                          StringTable::GetString(buff->Labels[LabelTypes::Name])}};
    const Strings about = buff->Labels[LabelTypes::Description];
    // A buff without a description shows the news as its message too.
    ToastSystem::QueueToast({.Type = NotificationTypes::GenericOnline,
                             .Title = news,
                             .Message = about == Strings() ? news : about});
  }
}

void Send(const std::vector<ResourceAmount>& wanted) {
  DictionaryWithDefault<Resources, std::int32_t> counts;
  for (const auto& [type, count, level, importance] : wanted) {
    // Adds up entries of the same kind, but not beyond the stock. With 5 owned and entries of 3
    // and 4, the count goes to 3 and then to 5, not 7. The stock is read here because the player
    // may have spent some while the warning was open.
    counts.Set(type, std::min(counts[type] + count, PlayerState::StockOf(type)));
  }
  std::vector<ResourceAmount> items;
  for (const auto& [type, count] : counts) {
    if (count > 0) items.emplace_back(type, count);
  }
  if (items.empty()) return;
  const Payment payment(counts);
  // Booked before the server answers, so the player sees the new stock at once. The payment is
  // kept for the handler, which takes it back on a refusal.
  PlayerState::me->ProcessTransaction(counts);
  // Holds the spinner by a shared pointer, so it lasts as long as some copy of this handler does.
  AckHandler answered{kNoOwner,
                      [payment, items, wait = std::make_shared<AnswerSpinner>()](int, int status) {
                        if (IsHandled(status)) TellOfBuffs(items);
                        if (IsRefused(status)) payment.TakeBack();
                        RefusalMessage::ShowIfRefused(status);
                      }};
  // Wraps the handler once for each kind, so one answer closes the orders of all of them. With two
  // kinds of items it ends up wrapped twice.
  for (const ResourceAmount& item : items) {
    answered = ItemUse::OrderOf(item.Type).UntilAnswered(std::move(answered));
  }
  Request(items, answered);
}

/// Asks first if some of what they hold would be lost.
void Begin(const std::vector<ResourceAmount>& items) {
  if (items.empty()) return;
  // Has its own copy of the items, since the warning page may call it long after this function has
  // returned.
  const Callback<void()> send{kNoOwner, [items] { Send(items); }};
  if (!PlayerState::Instance->ResourcesWillCauseOverflow(items)) return send();
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_store_warn_capacity, StoreWarnCapacityDialogParameters{send}});
}

}  // namespace

bool ItemUse::IsConsumable(Resources item) {
  const auto itsClass = GameDefinitions::ResourceClasses[ResourceDefinition::ClassOf(item)];
  return itsClass && itsClass->consumable;
}

// An empty text means that nothing blocks, and Use relies on that. Blocking kinds without a
// definition are left out.
std::string ItemUse::NamesOfBlocking(Resources buff) {
  std::string names;
  for (Resources type : PlayerState::Instance->GetBlockingBuffs(buff)) {
    const Ref<ResourceDefinition> blocking = GameDefinitions::Resources[type];
    if (!blocking) continue;
    if (!names.empty()) names += "\n\n";
    names += StringTable::GetString(blocking->Labels[LabelTypes::Name]);
  }
  return names;
}

// Items for VIP points share one order, whatever their kind, and so do those for VIP time. Others
// have one for each kind, so two different chests can be under way together.
PlayerOrder ItemUse::OrderOf(Resources item) {
  switch (ResourceDefinition::ClassOf(item)) {
    case ResourceClasses::VipXp:
      return PlayerOrder::Of<Server::RequestVipXpIncrease>();
    case ResourceClasses::VipTime:
      return PlayerOrder::Of<Server::RequestVipTimeExtension>();
    default:
      return PlayerOrder::Of<Server::RequestConsumeResources>(std::to_string(int(item)));
  }
}

void ItemUse::Choose(Resources item) {
  if (OrderOf(item).IsOpen()) return;
  const int owned = PlayerState::StockOf(item);
  // With one item there is no count to ask for. With none, Use drops the entry, and for wasted
  // items it tells the player why.
  if (owned <= 1 || IsWasted(item)) return Use({{item, owned}});
  const auto use = [item](int count) {
    // Checked again, because the same kind may have been ordered while the dialog was open.
    if (!OrderOf(item).IsOpen()) Use({{item, count}});
  };
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_consume_multiple,
                          ConsumeMultipleDialogParameters{.ResourceToConsume = {item, owned},
                                                          .ConsumedCallback = {kNoOwner, use}}});
}

// Sorts out what can't be used and goes on with the rest, so one blocked item doesn't hold up the
// others.
void ItemUse::Use(const std::vector<ResourceAmount>& items) {
  std::vector<ResourceAmount> together;
  for (const ResourceAmount& item : items) {
    if (item.Amount < 1 || !IsConsumable(item.Type)) continue;
    if (IsWasted(item.Type)) {
      GeneralInfoDialog::ShowAtOnce({Strings::VIP_TITLE, Strings::VIP_HIGHEST});
      continue;
    }
    if (const std::string blocking = NamesOfBlocking(item.Type); !blocking.empty()) {
      GeneralInfoDialog::ShowAtOnce(
          {Strings::STORE_BOOSTS, {Strings::STORE_BOOST_BLOCKED, {blocking}}});
      continue;
    }
    // A VIP request carries a single kind, so each such item starts on its own. Two kinds of
    // chests and one VIP item thus make two requests, one of them for both chests.
    IsForVip(item) ? Begin({item}) : together.push_back(item);
  }
  Begin(together);
}
