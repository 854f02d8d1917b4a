/*
 * Tests how the store manager carries a purchase from the player's tap to the server's verdict,
 * with the test speaking as the server. A purchase begins with PurchaseSku, which sends
 * CreatePurchaseRecord. A pushed record in PendingStoreResponse then makes the manager ask the
 * billing service for payment and send back a receipt or a failure, and a final record such as
 * Verified ends the flow. Many tests cut the line, hold an answer or refuse a message midway, then
 * count the billing calls to show that nobody pays twice. The last test runs the whole path
 * through the local world instead.
 */
#include "model/store/StoreManager.h"

#include "diagnostics/native/NativePlugin.h"
#include "engine/platform/Files.h"
#include "engine/platform/Settings.h"
#include "enums/ErrorTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/PurchaseFailureCodes.h"
#include "enums/PurchaseServiceStates.h"
#include "enums/PurchaseStates.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "model/StateTest.h"
#include "model/store/StoreBundleState.h"
#include "net/Client.h"
#include "support/ComeBackSoon.h"
#include "support/HearsAnswers.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"

namespace {

using testing::ElementsAre;
using Record = Server::PurchaseRecordUpdated;
using enum PurchaseStates;
using enum PurchaseServiceStates;

constexpr auto kPurse = StoreBundles(301);

/// The test plays the game's server; the device's billing service has its stand-in.
class StoreManagerTest : public StateTest {
 protected:
  StoreManagerTest() {
    ComeBackSoon(world);
    // These three handlers do nothing, so a purchase moves on only when a test pushes the next
    // record itself.
    world.game.On<Server::CreatePurchaseRecord>([](auto&, const auto&) {});
    world.game.On<Server::PurchaseSuccess>([](auto&, const auto&) {});
    world.game.On<Server::PurchaseFailure>([](auto&, const auto&) {});
    server.Push(Server::UpdateStoreBundles{
        .storeBundlesUpdated = {{.storeBundleId = kPurse, .productId = "gold_purse"}}});
    // Lets the pushed bundle arrive before the test body starts, since PurchaseSku refuses a
    // bundle it doesn't know.
    Frames(2);
  }
  // The environment belongs to the whole process, so a payment result set by one test would
  // otherwise carry over into the next.
  ~StoreManagerTest() override { unsetenv("VESHMOOR_standIn_Payment"); }
  static StoreManager& Manager() { return *StoreManager::Instance; }
  void Tell(PurchaseServiceStates state, std::vector<Record> records = {}) {
    server.Push(Server::PurchaseServiceUpdate{.purchaseServiceStateAndroid = state,
                                              .purchaseRecords = std::move(records)});
  }
  // The token and transaction id are the same each time, so records pushed one after another stand
  // for one purchase moving through its states.
  static Record Purchase(PurchaseStates state,
                         PurchaseFailureCodes code = PurchaseFailureCodes::None) {
    return {.storeBundleId = kPurse,
            .purchaseRecordToken = "token",
            .purchaseState = state,
            .failureErrorCode = code,
            .transactionId = "transaction-1"};
  }
  /// How often the billing service was asked for this.
  int Asked(const std::string& operation) {
    // A file that isn't there counts as no calls, which lets a test expect 0 before billing has
    // been used.
    const std::string record = Files::Read(folder / "outside_services.txt").value_or("");
    int count = 0;
    for (std::size_t at = 0; (at = record.find(operation, at)) != std::string::npos; ++at) ++count;
    return count;
  }
};

TEST_F(StoreManagerTest, SellsWhatTheServerAndTheBillingServiceAllow) {
  Tell(ServiceUnavailable);
  EXPECT_FALSE(Manager().PurchaseSku(kPurse));
  Tell(Available);
  // Bundle 999 was never pushed, so it is refused even though the service is available.
  EXPECT_FALSE(Manager().PurchaseSku(StoreBundles(999)));
  EXPECT_EQ(Manager().GetSkuDetails("gold_purse")->PriceString, "$4.99");
  EXPECT_TRUE(Manager().PurchaseSku(kPurse));
  EXPECT_EQ(server.Next<Server::CreatePurchaseRecord>().storeBundleId, kPurse);
  EXPECT_EQ(Manager().ServiceState(), PurchaseInProgress);
  // The first purchase has already set the state to PurchaseInProgress, and that blocks a second
  // one.
  EXPECT_FALSE(Manager().PurchaseSku(kPurse));

  server.Push(Purchase(PendingStoreResponse));
  const auto payment = server.Next<Server::PurchaseSuccess>();
  EXPECT_EQ(payment.purchaseRecordToken, "token");
  EXPECT_EQ(payment.productSkuId, "gold_purse");
  EXPECT_EQ(payment.transactionId, "transaction-1");
  EXPECT_EQ(payment.currencyCode, "USD");
  EXPECT_EQ(payment.price, "4.99");
  EXPECT_EQ(payment.receiptData, "receipt");
  EXPECT_EQ(payment.signature, "signature");
  // Accepted is not yet final: the flow with the billing service stays open until the record says
  // Verified.
  server.Push(Purchase(AcceptedAwaitingVerification));
  EXPECT_EQ(Asked("EndPurchaseFlow"), 0);
  server.Push(Purchase(Verified));
  EXPECT_EQ(Asked("EndPurchaseFlow"), 1);
}

/// The desktop's billing is done between two quick taps.
TEST_F(StoreManagerTest, ADoubleTapPaysOnce) {
  Tell(Available);
  EXPECT_TRUE(Manager().PurchaseSku(kPurse));
  EXPECT_TRUE(Until(HearsAnswers()));
  Tell(Available);
  // Refused although the server has just said Available again, so the state alone doesn't decide.
  // After 12 frames of 0.05, 0.6 in all, the same tap is accepted.
  EXPECT_FALSE(Manager().PurchaseSku(kPurse));
  Frames(12, 0.05);
  EXPECT_TRUE(Manager().PurchaseSku(kPurse));
}

TEST_F(StoreManagerTest, ARefusedPurchaseCanBeTriedAgain) {
  Tell(Available);
  world.game.Refuse<Server::CreatePurchaseRecord>(int(ErrorTypes::ALLIANCE_NOT_FOUND));
  EXPECT_TRUE(Manager().PurchaseSku(kPurse));
  // No Tell comes after the refusal, so the manager must return to Available by itself.
  EXPECT_TRUE(Until([] { return Manager().ServiceState() == Available; }));
  EXPECT_TRUE(DialogSystem::PageIsOpen(GuiPageIdentifier::s_dialog_general_info)) << "says so";
  // What the server says of its service counts more.
  world.game.Hold<Server::CreatePurchaseRecord>();
  // The answer is held back until the server has reported ServiceUnavailable. When it comes late,
  // it must not put the state back to Available.
  EXPECT_TRUE(Manager().PurchaseSku(kPurse));
  Tell(ServiceUnavailable);
  world.game.Release();
  Frames(20, 0.05);
  EXPECT_EQ(Manager().ServiceState(), ServiceUnavailable);
}

TEST_F(StoreManagerTest, APurchaseThatTheServerNeverHeardOfIsMissed) {
  // The heard round has to go first: it expects no dialog, and nothing in the loop closes the one
  // that the unheard round opens.
  for (const bool isHeard : {true, false}) {
    Tell(Available);
    world.game.Hold<Server::CreatePurchaseRecord>();
    ASSERT_TRUE(Manager().PurchaseSku(kPurse));
    // The line may be cut only once the request has reached the server, or the round would test a
    // message that was never delivered.
    ASSERT_TRUE(Until([this] { return world.game.IsHolding(); }));
    if (isHeard) server.Push(Purchase(PendingStoreResponse));
    LoseLine();
    EXPECT_TRUE(Until(HearsAnswers()));
    EXPECT_EQ(DialogSystem::PageIsOpen(GuiPageIdentifier::s_dialog_general_info), !isHeard);
  }
}

TEST_F(StoreManagerTest, AReceiptThatTheServerFailedToTakeGoesAgain) {
  Tell(Available);
  world.game.Refuse<Server::PurchaseSuccess>();
  server.Push(Purchase(PendingStoreResponse));
  server.Next<Server::PurchaseSuccess>();
  // Waits until the refusal has been received; otherwise the check below could pass merely because
  // the answer was still on its way.
  ASSERT_TRUE(Until([] { return GameServer4X::Connection()->GetClient().NoofPendingAcks() == 0; }));
  Frames(20, 0.05);
  EXPECT_FALSE(world.game.Take<Server::PurchaseSuccess>());  // not at once
  // Listing the purchase as still pending is what sends the receipt again. The kept receipt is
  // used, so the payment count at the end stays at 1.
  Tell(PurchaseInProgress, {Purchase(PendingStoreResponse)});
  EXPECT_EQ(server.Next<Server::PurchaseSuccess>().receiptData, "receipt");
  Frames(20, 0.05);
  server.Push(Purchase(PurchaseFailed));  // it has judged it
  Tell(Available);
  Frames(20, 0.05);
  EXPECT_FALSE(world.game.Take<Server::PurchaseSuccess>());
  EXPECT_EQ(Asked("RequestPayment"), 1);
}

TEST_F(StoreManagerTest, AReceiptThatWasLostGoesAgain) {
  // Take removes what it returns, so each call counts only the receipts that came in since the
  // last call.
  auto receipts = [&] {
    int count = 0;
    while (world.game.Take<Server::PurchaseSuccess>()) ++count;
    return count;
  };
  // After each login the server tells how its purchases stand: it has heard the receipt, or not.
  for (auto [state, expected] :
       {std::pair(PendingStoreResponse, 1), std::pair(AcceptedAwaitingVerification, 0)}) {
    world.game.Hold<Server::PurchaseSuccess>();
    server.Push(Purchase(PendingStoreResponse));
    LoseLine();
    Frames(5);
    // The new connection alone resends nothing; the manager waits for the server's list of
    // purchases.
    EXPECT_EQ(receipts(), 0);
    Tell(PurchaseInProgress, {Purchase(state)});
    Frames(5);
    server.Push(Purchase(Verified));  // the server has heard all that was sent before
    // A record still in PendingStoreResponse shows that the receipt was lost, so one more is sent.
    // AcceptedAwaitingVerification shows that it arrived, so none is.
    EXPECT_EQ(receipts(), expected);
  }
  EXPECT_EQ(Asked("RequestPayment"), 2);  // the player pays once for each
}

TEST_F(StoreManagerTest, ARefusalToPayIsToldAndNotAskedForAgain) {
  setenv("VESHMOOR_standIn_Payment", "Cancelled", 1);
  // Holding the answer keeps the failure unconfirmed while the server lists the purchase as
  // pending again. That must not bring up a second payment request.
  world.game.Hold<Server::PurchaseFailure>();
  server.Push(Purchase(PendingStoreResponse));
  Frames(3);
  Tell(PurchaseInProgress, {Purchase(PendingStoreResponse)});
  world.game.Release();
  const auto failure = server.Next<Server::PurchaseFailure>();
  EXPECT_EQ(failure.failureErrorCode, PurchaseFailureCodes::Cancelled);
  EXPECT_EQ(failure.purchaseRecordToken, "token");
  EXPECT_EQ(failure.productSkuId, "gold_purse");
  EXPECT_EQ(Asked("RequestPayment"), 1);
}

TEST_F(StoreManagerTest, APurchaseWaitsForItsBundle) {
  for (int expected : {1, 2}) {
    // After the shutdown the bundle from the constructor no longer counts, so each round starts
    // with a purchase whose bundle is unknown.
    SessionEvents::_onShutdown();
    Record pending = Purchase(PendingStoreResponse);
    // A token of its own makes the second round a new purchase, which may ask for payment again:
    // the count goes from 0 to 1, then from 1 to 2.
    pending.purchaseRecordToken = std::to_string(expected);
    Tell(PurchaseInProgress, {pending});
    Frames(2);
    EXPECT_EQ(Asked("RequestPayment"), expected - 1);
    server.Push(Server::UpdateStoreBundles{
        .storeBundlesUpdated = {{.storeBundleId = kPurse, .productId = "gold_purse"}}});
    Frames(2);
    EXPECT_EQ(Asked("RequestPayment"), expected);
  }
}

TEST_F(StoreManagerTest, WhatWasOrderedIsPaidForThoughItsOfferHasGone) {
  Tell(Available);
  ASSERT_TRUE(Manager().PurchaseSku(kPurse));
  server.Push(Server::UpdateStoreBundles{.storeBundlesRemoved = {kPurse}});
  Frames(2);
  // Makes sure the offer is really gone, so the product id in the receipt can't have been looked
  // up in the current bundles.
  ASSERT_FALSE(StoreBundleState::Instance->StoreBundles.ContainsKey(kPurse));
  server.Push(Purchase(PendingStoreResponse));
  EXPECT_EQ(server.Next<Server::PurchaseSuccess>().productSkuId, "gold_purse");
}

TEST_F(StoreManagerTest, FailuresAreExplained) {
  using enum PurchaseFailureCodes;
  struct Case {
    PurchaseFailureCodes code;
    Strings text;
  };
  // An empty Strings() means that no dialog is expected. A code without a text of its own, such as
  // FailedDuplicateReceipt, gets the generic one.
  for (const Case& c : {Case{None, Strings()}, Case{Cancelled, Strings::ERROR_PURCHASE_CANCELLED},
                        Case{FailedVerificationCheck, Strings::ERROR_PURCHASE_FAILED_VERIFICATION},
                        Case{FailedDuplicateReceipt, Strings::ERROR_PURCHASE_FAILED_GENERIC}}) {
    // Dialogs left from the case before would spoil the count of 0 or 1.
    DialogSystem::CloseAllPages(true);
    server.Push(Purchase(PurchaseFailed, c.code));
    const auto dialogs = DialogSystem::GetAllPageDatas();
    ASSERT_EQ(dialogs.size(), c.text == Strings() ? 0u : 1u) << int(c.code);
    if (dialogs.empty()) continue;
    const auto* message = dialogs[0].parameters.As<GeneralInfoDialogParameters>();
    EXPECT_EQ(message->infoText.ToString(), StringTable::GetString(c.text));
  }
  // Each of the four failures ends the flow, including None, which shows nothing.
  EXPECT_EQ(Asked("EndPurchaseFlow"), 4);
}

/// Through the local world, which gives the gold.
TEST_F(StateTest, GoldIsThereOnceItIsPaidFor) {
  Frames(2);
  const auto& bundles = StoreBundleState::Instance->StoreBundles;
  const Ref<StoreBundleDefinition> purse = bundles.FindValue(
      [](const Ref<StoreBundleDefinition>& one) { return one->productId == "gold_550"; });
  ASSERT_TRUE(purse);
  const int gold = Me().GetResourceCurrentAmount(Resources::Gold);
  EXPECT_TRUE(StoreManager::Instance->PurchaseSku(purse->storeBundleId));
  // The amount must match exactly: starting with 1000 gold, it waits for 1550, and a purse given
  // twice in one step would not pass.
  EXPECT_TRUE(Until([&] { return Me().GetResourceCurrentAmount(Resources::Gold) == gold + 550; }));
  EXPECT_TRUE(Until([] { return StoreManager::Instance->ServiceState() == Available; }));
}

}  // namespace
