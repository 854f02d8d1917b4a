#include "diagnostics/native/NativePlugin.h"

#include "diagnostics/native/StandIns.h"
#include "diagnostics/native/Store.h"
#include "diagnostics/native/WebView.h"
#include "engine/objects/NativeClass.h"
#include "engine/platform/Files.h"
#include "enums/PurchaseFailureCodes.h"
#include "support/EngineTest.h"

namespace {

using VNPlugin::Store;

class NativePluginTest : public EngineTest {
 protected:
  NativePluginTest() {
    Folders::persistentData = folder;
    StandIns::Provide();
    // Messages are addressed to an object by name, so this name must match the one that Tell()
    // sends to.
    SceneObject::New("NativePlugin").Add<NativePlugin>();
  }
  // Sends a message as the native side would and runs a frame, so its effects can be checked on
  // return.
  void Tell(const std::string& operation, const std::string& text = {}) {
    NativeBridge::Send("NativePlugin", operation, text);
    Frames(1);
  }
  void Choose(const std::string& payment) {
    Files::Write(folder / "settings.json", R"({"standIn_Payment": ")" + payment + "\"}");
  }
  std::string Record() { return Files::Read(folder / "outside_services.txt").value_or(""); }
};

TEST_F(NativePluginTest, APaymentGoesThroughAndIsSettled) {
  std::vector<CompletedPurchase> completed;
  bool ready = false;
  NativePlugin::StoreInitialised += {kNoOwner, [&] { ready = true; }};
  NativePlugin::PurchaseSuccessful +=
      {kNoOwner, [&](const CompletedPurchase& purchase) { completed.push_back(purchase); }};
  Store::Init();
  Store::Start();
  SkuDetails gold{.ProductId = "gold_100"};
  // Fills in the details of the product passed in; the completed purchase must later carry the
  // same price.
  Store::UpdateSkuDetails(gold);
  EXPECT_TRUE(Store::StartPurchaseFlow("gold_100", "token-1"));
  EXPECT_TRUE(Store::IsPurchaseInProgress("token-1", "gold_100"));
  Frames(1);
  EXPECT_TRUE(ready);
  ASSERT_EQ(completed.size(), 1u);
  EXPECT_EQ(completed[0].productId, "gold_100");
  EXPECT_EQ(completed[0].purchaseToken, "token-1");
  EXPECT_EQ(completed[0].price, gold.PriceClean);
  EXPECT_EQ(completed[0].signature, "signature");
  // Settling takes the token the purchase was started with and the transaction id it came back
  // with. After that it no longer counts as in progress.
  Store::EndPurchaseFlow("token-1", completed[0].transactionId);
  EXPECT_FALSE(Store::IsPurchaseInProgress("token-1", "gold_100"));

  // The token must appear neither in the record, where (secret) stands in its place, nor in the
  // log.
  EXPECT_EQ(Record().find("token-1"), std::string::npos);
  EXPECT_NE(Record().find("VNStoreInterface.RequestPayment(gold_100, 1, (secret))\n"),
            std::string::npos);
  for (const std::string& line : logged) {
    for (const char* secret : {"token-1", "receipt", "signature"}) {
      EXPECT_EQ(line.find(secret), std::string::npos) << line;
    }
  }
}

TEST_F(NativePluginTest, FailedPaymentsTellWhy) {
  struct Case {
    const char* setting;
    int nativeCode;
    PurchaseFailureCodes code;
  } cases[] = {{"Cancelled", -1005, PurchaseFailureCodes::Cancelled},
               {"-1007", -1007, PurchaseFailureCodes::FailedGoogleMissingToken},
               {"-1003", -1003, PurchaseFailureCodes::FailedUnhandledError},
               {"-1001", -1001, PurchaseFailureCodes::FailedGoogleRemoteException},
               {"7", 7, PurchaseFailureCodes::FailedUnhandledError}};
  for (auto [setting, nativeCode, code] : cases) {
    // Each round starts the engine afresh and repeats the constructor's setup, so no purchase is
    // carried over from the round before.
    Restart();
    Folders::persistentData = folder;
    StandIns::Provide();
    SceneObject::New("NativePlugin").Add<NativePlugin>();
    Choose(setting);
    FailedPurchase failed;
    NativePlugin::PurchaseFailed += {kNoOwner, [&](const FailedPurchase& p) { failed = p; }};
    Store::StartPurchaseFlow("gold_100", "token-1");
    Frames(1);
    EXPECT_EQ(failed.purchaseToken, "token-1");
    EXPECT_EQ(failed.nativeCode, nativeCode);
    EXPECT_EQ(failed.code, code);
    // A failed purchase is no longer in progress, without a call to EndPurchaseFlow.
    EXPECT_FALSE(Store::IsPurchaseInProgress("token-1", "gold_100"));
  }
}

TEST_F(NativePluginTest, DamagedTransactionRecordsStopHere) {
  int heard = 0;
  NativePlugin::PurchaseSuccessful += {kNoOwner, [&] { ++heard; }};
  NativePlugin::PurchaseFailed += {kNoOwner, [&] { ++heard; }};
  // Fields are separated by line breaks, and a failure has four: product, code, token,
  // transaction. This one has three, the next has a code that is no number, and the success after
  // it has nine fields where ten are needed. Each costs one log line and raises no event.
  Tell("OnStoreTransactionFailed", "sku\n-1005\ntoken");
  Tell("OnStoreTransactionFailed", "sku\nnumber\ntoken\ntransaction");
  Tell("OnStoreTransactionSuccess", "sku\n1\n\ntoken\ntransaction\nreceipt\n1\nUSD\n");
  EXPECT_EQ(heard, 0);
  EXPECT_EQ(logged.size(), 3u);
  // Empty fields are allowed as long as the count is right: this splits into "sku", "-1005" and
  // two empty ones.
  Tell("OnStoreTransactionFailed", "sku\n-1005\n\n");
  Tell("OnStoreTransactionSuccess", "sku\n1\n\ntoken\ntransaction\nreceipt\n1\nUSD\n\n");
  EXPECT_EQ(heard, 2);
}

TEST_F(NativePluginTest, ProductDetailsStayWhileTheStoreHasNoNewOnes) {
  SkuDetails gold{.ProductId = "gold_100"};
  Store::UpdateSkuDetails(gold);
  EXPECT_EQ(gold.ProductState, ProductState::ProductInfoDone);
  NativeBridge::Provide("com.keldra.ashenreach3.store.VNStoreInterface",
                        [](const std::string& method, const auto&) {
                          // GetProductInfo is answered with 3 and any other method throws, so no
                          // new price can arrive. The state turns to an error while the price
                          // fetched before stays.
                          if (method != "GetProductInfo") throw NativeError("not now");
                          return NativeValue(3);
                        });
  Store::UpdateSkuDetails(gold);
  EXPECT_EQ(gold.ProductState, ProductState::ProductInfoError);
  EXPECT_EQ(gold.PriceString, "$0.99");
  EXPECT_EQ(logged.back(), "UPDATE SKU - gold_100 - ProductInfoError");
}

TEST_F(NativePluginTest, ASecondMemoryWarningInAShortWhileIsWorse) {
  std::string heard;
  NativePlugin::MemoryLow += {kNoOwner, [&](bool again) { heard += again ? "again " : "first "; }};
  Frames(1);
  Tell("ReceivedMemoryWarning");
  // Nine seconds after the first warning the next one counts as "again"; a further 2 x 8 = 16
  // seconds later a warning is a "first" one anew.
  Frames(1, 9);
  Tell("ReceivedMemoryWarning");
  Frames(2, 8);
  Tell("ReceivedMemoryWarning");
  EXPECT_EQ(heard, "first again first ");
}

TEST_F(NativePluginTest, KeepsTheLastPushToken) {
  EXPECT_FALSE(NativePlugin::Instance->HasReceivedPushToken());
  Tell("OnGCMRegistration", "one");
  // The later token replaces the earlier one, and the launch message below, which has no text,
  // leaves it alone.
  Tell("OnGCMRegistration", "two");
  Tell("OnLaunchedFromPushNotification");
  EXPECT_TRUE(NativePlugin::Instance->HasReceivedPushToken());
  EXPECT_TRUE(NativePlugin::Instance->AppLaunchedFromPushNotification());
  EXPECT_EQ(NativePlugin::Instance->GetPushToken(), "two");
}

TEST_F(NativePluginTest, TheGameGoesOnWithoutAWebView) {
  VNPlugin::WebView::PrepareWebViewHeaderField("Authorization", "very secret");
  VNPlugin::WebView::OpenWebView("https://forum", "veshmoor://exit", true);
  EXPECT_EQ(Record(),
            "VNWebViewInterface.PrepareWebViewHeaderField(Authorization, (secret))\n"
            "VNWebViewInterface.Open(https://forum, veshmoor://exit, True)\n");
  // From here each call to the web view throws. The error must end in one log line and not reach
  // the caller.
  NativeBridge::Provide("com.keldra.ashenreach3.webview.VNWebViewInterface",
                        [](auto&, auto&) -> NativeValue { throw NativeError("no view"); });
  VNPlugin::WebView::OpenWebViewWithHTML("<p>", "https://host", "veshmoor://exit");
  // Stops the test if the count is wrong, since the next line reads the first entry.
  ASSERT_EQ(logged.size(), 1u);
  EXPECT_EQ(logged[0], "LogError: 0: VNWebView - Unable to open webview - no view");
}

}  // namespace
