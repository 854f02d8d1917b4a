// The store: bundles for what the player has, and gold for money. Every receipt is taken for good.
#include <algorithm>

#include "enums/InterstitialTypes.h"
#include "enums/MonsterTypes.h"
#include "enums/PurchaseFailureCodes.h"
#include "enums/PurchaseServiceStates.h"
#include "enums/PurchaseStates.h"
#include "enums/Rarities.h"
#include "enums/Resources.h"
#include "enums/StoreBundleItemTypes.h"
#include "enums/Strings.h"
#include "protocol/Definitions.h"
#include "protocol/MonsterDefinitions.h"
#include "protocol/Store.h"
#include "world/Luck.h"
#include "world/game/Cards.h"
#include "world/game/Interstitials.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;
using Bundle = Server::StoreBundleDefinition;
using Record = Server::PurchaseRecordUpdated;

class Store {
 public:
  explicit Store(LocalWorld& world)
      : stock_(world.Shared<Stock>()),
        cards_(world.Shared<Cards>()),
        popUps_(world.Shared<Interstitials>()),
        definitions_(world.Read<Server::UpdateGameDefinitions>("definitions")) {}

  void Sell(Client& client, const Server::RequestStoreBundlePurchase& request) {
    const Bundle& bundle = OfferAt(request.storeBundleId);
    if (request.quantity < 1 || request.spendResources.size() != 1 || !bundle.productId.empty()) {
      throw std::runtime_error("not so");
    }
    int& sold = sold_[bundle.storeBundleId];
    if (bundle.purchaseLimit > 0 && sold + request.quantity > bundle.purchaseLimit) {
      throw std::runtime_error("so many are not sold");
    }
    Server::StoreBundlePurchaseResult result{.storeBundleId = bundle.storeBundleId,
                                             .success = true};
    if (!bundle.isDrawPack) result.resources = ContentOf(bundle, request.quantity);
    const Resources currency = request.spendResources.front().type;
    if (currency == Resources::Gold && IsOver(bundle.premiumEndTime)) {
      throw std::runtime_error("takes only tickets by now");
    }
    stock_.Pay({{.type = currency, .amount = PriceOf(bundle, currency, request.quantity)}});
    stock_.GiveWhatFits(result.resources);
    stock_.Push(client);
    if (bundle.isDrawPack) {
      result.cardIds = Draw(bundle, request.quantity);
      cards_.Push(client);
    }
    client.Push(result);
    sold += request.quantity;
    const bool wasReduced = UseDiscount(bundle.storeBundleId, currency, request.quantity);
    if (wasReduced || sold == bundle.purchaseLimit) TellOffers(client);
  }

  void Preview(Client& client, const Server::RequestCardBundlePreview& request) {
    Server::CardBundlePreview preview{.storeBundleId = request.storeBundleId};
    for (Monsters kind : KindsIn(At(request.storeBundleId)))
      preview.cards.push_back({.cardId = kind});
    client.Push(preview);
  }

  /// The same for every quantity, and the rarer the smaller.
  void TellChances(Client& client, const Server::RequestCardBundleChances& request) {
    const Bundle& pack = At(request.storeBundleId);
    Server::CardBundleChances told{.storeBundleId = pack.storeBundleId};
    for (const Server::StoreBundlePremiumTier& tier : pack.tiers) {
      told.headers.push_back({.stringId = Strings::STORE_DRAW_CARDS,
                              .stringParam = tier.drawQuantity,
                              .goldDraw = tier.resource == Resources::Gold,
                              .resource = tier.resource});
    }
    const std::vector<Monsters> kinds = KindsIn(pack);
    int all = 0;
    for (Monsters kind : kinds) all += ShareOf(kind);
    for (Monsters kind : kinds) {
      constexpr std::int64_t kCertain = 100 * 10000;
      const auto chance = std::int32_t(kCertain * ShareOf(kind) / all);
      told.cardChances.push_back(
          {.cardId = kind, .chances = std::vector(told.headers.size(), chance)});
    }
    client.Push(told);
  }

  /// What is sold, and what is sold out.
  void TellOffers(Client& client) {
    Server::UpdateStoreBundles update{.storeBundlesUpdated = definitions_.storeBundles};
    for (Bundle& bundle : update.storeBundlesUpdated) {
      const int sold = sold_[bundle.storeBundleId];
      bundle.unavailableForPurchase |= bundle.purchaseLimit > 0 && sold >= bundle.purchaseLimit;
    }
    client.Push(update);
  }

  /// Items that are sold by themselves.
  void SellItem(Client& client, const Server::RequestResourcePurchase& request) {
    const auto sold = [&](const Server::ResourceDefinition& one) {
      return one.type == request.resourceType && one.purchasable;
    };
    if (request.quantity < 1 || std::ranges::none_of(definitions_.resources, sold)) {
      throw std::runtime_error("is not sold");
    }
    stock_.Pay({{.type = Resources::Gold,
                 .amount = stock_.PriceOf(request.resourceType, request.quantity)}});
    stock_.Give({{.type = request.resourceType, .amount = request.quantity}});
    stock_.Push(client);
  }

  void TellService(Client& client) {
    Server::PurchaseServiceUpdate update{
        .purchaseServiceStateiOS = PurchaseServiceStates::ServiceUnavailable,
        .purchaseServiceStateAndroid = PurchaseServiceStates::Available};
    for (const Record& record : records_) {
      if (record.purchaseState != PurchaseStates::PendingStoreResponse) continue;
      update.purchaseServiceStateAndroid = PurchaseServiceStates::PurchaseInProgress;
      update.purchaseRecords.push_back(record);
    }
    client.Push(update);
  }
  void Open(Client& client, const Server::CreatePurchaseRecord& request) {
    if (OfferAt(request.storeBundleId).productId.empty()) throw std::runtime_error("not for money");
    records_.push_back({.storeBundleId = request.storeBundleId,
                        .purchaseRecordToken = "purchase-" + std::to_string(records_.size() + 1),
                        .purchaseState = PurchaseStates::PendingStoreResponse,
                        .failureErrorCode = PurchaseFailureCodes::None});
    client.Push(records_.back());
  }
  void TakePayment(Client& client, const Server::PurchaseSuccess& payment) {
    Record& record = RecordOf(payment.purchaseRecordToken);
    record.transactionId = payment.transactionId.value_or("");
    // A receipt that comes twice has given its gold already.
    if (record.purchaseState == PurchaseStates::PendingStoreResponse) {
      record.purchaseState = PurchaseStates::AcceptedAwaitingVerification;
      client.Push(record);
      Server::StoreBundlePurchaseResult result{.storeBundleId = record.storeBundleId,
                                               .success = true};
      result.resources = ContentOf(At(record.storeBundleId), 1);
      stock_.Give(result.resources);
      stock_.Push(client);
      popUps_.Add(
          {.type = InterstitialTypes::IAPSuccess, .IAPCompletionResultData = {{.data = result}}});
    }
    Close(client, record, PurchaseStates::Verified);
  }
  void TakeFailure(Client& client, const Server::PurchaseFailure& failure) {
    Record& record = RecordOf(failure.purchaseRecordToken);
    record.transactionId = failure.transactionId.value_or("");
    record.failureErrorCode = failure.failureErrorCode;
    Close(client, record, PurchaseStates::PurchaseFailed);
  }

 private:
  const Bundle& At(StoreBundles id) const {
    const auto found = std::ranges::find(definitions_.storeBundles, id, &Bundle::storeBundleId);
    return found == definitions_.storeBundles.end() ? throw std::runtime_error("no such bundle")
                                                    : *found;
  }
  /// The request fails for one that has ended.
  const Bundle& OfferAt(StoreBundles id) const {
    const Bundle& bundle = At(id);
    return IsOver(bundle.endTime) ? throw std::runtime_error("is no longer sold") : bundle;
  }
  static bool IsOver(std::int64_t end) { return end > 0 && end <= LocalWorld::Now(); }
  Record& RecordOf(const std::string& token) {
    const auto found = std::ranges::find(records_, token, &Record::purchaseRecordToken);
    return found == records_.end() ? throw std::runtime_error("no such purchase") : *found;
  }
  /// Packs of cards have a price for each quantity.
  static std::int64_t PriceOf(const Bundle& bundle, Resources currency, std::int32_t count) {
    for (const Server::StoreBundlePremiumTier& tier : bundle.tiers) {
      if (tier.resource != currency || tier.drawQuantity != count) continue;
      return tier.discountActive ? tier.discountCost : tier.resourceCost;
    }
    const auto found = std::ranges::find(bundle.resource, currency);
    if (found == bundle.resource.end()) throw std::runtime_error("not for this");
    const auto index = std::size_t(found - bundle.resource.begin());
    const std::int64_t one = index < bundle.discountCost.size() ? bundle.discountCost[index]
                                                                : bundle.resourceCost.at(index);
    return one * count;
  }

  /// Whether there is one less at a lower price.
  bool UseDiscount(StoreBundles id, Resources currency, std::int32_t count) {
    const auto pack = std::ranges::find(definitions_.storeBundles, id, &Bundle::storeBundleId);
    for (Server::StoreBundlePremiumTier& tier : pack->tiers) {
      const bool isMeant = tier.resource == currency && tier.drawQuantity == count;
      if (!isMeant || tier.discountItemsLeft < 1) continue;
      tier.discountActive = --tier.discountItemsLeft > 0;
      return true;
    }
    return false;
  }

  /// The better the pack, the rarer its worst card.
  std::vector<Monsters> KindsIn(const Bundle& pack) const {
    using enum Rarities;
    std::vector<Rarities> rarities{Rare, SuperRare};
    if (pack.storeBundleSubType != StoreBundleItemTypes::DrawPackType3) {
      rarities.push_back(Uncommon);
    }
    if (pack.storeBundleSubType == StoreBundleItemTypes::DrawPackType1) rarities.push_back(Common);
    std::vector<Monsters> kinds;
    for (const Server::MonsterDefinition& monster : definitions_.monsters) {
      const bool canBeOwned = monster.type != MonsterTypes::Boss;
      if (canBeOwned && std::ranges::count(rarities, monster.rarity) > 0) {
        kinds.push_back(monster.uniqueId);
      }
    }
    return kinds;
  }
  int ShareOf(Monsters kind) const {
    const auto& all = definitions_.monsters;
    switch (std::ranges::find(all, kind, &Server::MonsterDefinition::uniqueId)->rarity) {
      case Rarities::Common:
        return 60;
      case Rarities::Uncommon:
        return 25;
      case Rarities::Rare:
        return 10;
      default:
        return 4;
    }
  }
  /// Gives the cards' ids.
  std::vector<std::string> Draw(const Bundle& pack, std::int32_t count) {
    const std::vector<Monsters> kinds = KindsIn(pack);
    std::vector<double> shares;
    for (Monsters kind : kinds) shares.push_back(ShareOf(kind));
    std::vector<std::string> ids;
    for (int i = 0; i < count; ++i) {
      ids.push_back(cards_.Add(Cards::Fresh(kinds[Luck::Pick(shares)])).id.value());
    }
    return ids;
  }

  /// Only what the player can have a stock of.
  Stock::Amounts ContentOf(const Bundle& bundle, std::int32_t count) const {
    Stock::Amounts content;
    for (std::size_t i = 0; i < bundle.content.size(); ++i) {
      const auto type = Resources(bundle.content[i]);
      if (std::ranges::count(definitions_.resources, type, &Server::ResourceDefinition::type) > 0) {
        content.push_back({.type = type, .amount = std::int64_t(bundle.quantity.at(i)) * count});
      }
    }
    return content.empty() ? throw std::runtime_error("has nothing in it") : content;
  }
  void Close(Client& client, Record& record, PurchaseStates state) {
    record.purchaseState = state;
    client.Push(record);
    TellService(client);
  }

  Stock& stock_;
  Cards& cards_;
  Interstitials& popUps_;
  Server::UpdateGameDefinitions definitions_;
  std::vector<Record> records_;
  std::map<StoreBundles, int> sold_;
};

const LocalWorld::Answers store([](LocalWorld& world) {
  Store& store = world.Shared<Store>();
  world.initialState.push_back(std::bind_front(&Store::TellOffers, &store));
  world.initialState.push_back(std::bind_front(&Store::TellService, &store));
  world.game.On<Server::RequestStoreBundlePurchase>(std::bind_front(&Store::Sell, &store));
  world.game.On<Server::RequestCardBundlePreview>(std::bind_front(&Store::Preview, &store));
  world.game.On<Server::RequestCardBundleChances>(std::bind_front(&Store::TellChances, &store));
  world.game.On<Server::RequestResourcePurchase>(std::bind_front(&Store::SellItem, &store));
  world.game.On<Server::CreatePurchaseRecord>(std::bind_front(&Store::Open, &store));
  world.game.On<Server::PurchaseSuccess>(std::bind_front(&Store::TakePayment, &store));
  world.game.On<Server::PurchaseFailure>(std::bind_front(&Store::TakeFailure, &store));
});

}  // namespace
