// The store: bundles for what the player has, and gold for money. Every receipt is taken for good.
#include <algorithm>

#include "enums/PurchaseFailureCodes.h"
#include "enums/PurchaseServiceStates.h"
#include "enums/PurchaseStates.h"
#include "enums/Resources.h"
#include "protocol/Definitions.h"
#include "protocol/Store.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;
using Bundle = Server::StoreBundleDefinition;
using Record = Server::PurchaseRecordUpdated;

class Store {
 public:
  explicit Store(LocalWorld& world)
      : stock_(world.Shared<Stock>()),
        definitions_(world.Read<Server::UpdateGameDefinitions>("definitions")) {}

  void Sell(Client& client, const Server::RequestStoreBundlePurchase& request) {
    const Bundle& bundle = At(request.storeBundleId);
    if (request.quantity < 1 || request.spendResources.size() != 1 || !bundle.productId.empty()) {
      throw std::runtime_error("not so");
    }
    const Stock::Amounts content = ContentOf(bundle, request.quantity);
    const Resources currency = request.spendResources.front().type;
    stock_.Pay({{.type = currency, .amount = PriceOf(bundle, currency) * request.quantity}});
    stock_.Give(content);
    stock_.Push(client);
    client.Push(Server::StoreBundlePurchaseResult{
        .storeBundleId = bundle.storeBundleId, .resources = content, .success = true});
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
    if (At(request.storeBundleId).productId.empty()) throw std::runtime_error("not for money");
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
      stock_.Give(ContentOf(At(record.storeBundleId), 1));
      stock_.Push(client);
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
  Record& RecordOf(const std::string& token) {
    const auto found = std::ranges::find(records_, token, &Record::purchaseRecordToken);
    return found == records_.end() ? throw std::runtime_error("no such purchase") : *found;
  }
  static std::int64_t PriceOf(const Bundle& bundle, Resources currency) {
    const auto found = std::ranges::find(bundle.resource, currency);
    if (found == bundle.resource.end()) throw std::runtime_error("not for this");
    const auto index = std::size_t(found - bundle.resource.begin());
    return index < bundle.discountCost.size() ? bundle.discountCost[index]
                                              : bundle.resourceCost.at(index);
  }

  /// Only what the player can have a stock of: cards are not made here.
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
  const Server::UpdateGameDefinitions definitions_;
  std::vector<Record> records_;
};

const LocalWorld::Answers store([](LocalWorld& world) {
  Store& store = world.Shared<Store>();
  world.initialState.push_back(std::bind_front(&Store::TellService, &store));
  world.game.On<Server::RequestStoreBundlePurchase>(std::bind_front(&Store::Sell, &store));
  world.game.On<Server::RequestResourcePurchase>(std::bind_front(&Store::SellItem, &store));
  world.game.On<Server::CreatePurchaseRecord>(std::bind_front(&Store::Open, &store));
  world.game.On<Server::PurchaseSuccess>(std::bind_front(&Store::TakePayment, &store));
  world.game.On<Server::PurchaseFailure>(std::bind_front(&Store::TakeFailure, &store));
});

}  // namespace
