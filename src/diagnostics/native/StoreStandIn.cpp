/*
 * Plays the native store in memory: each product asked for exists, and a payment is decided within
 * the call that requests it. AnswerForStore gets the calls by method name, writes them to the
 * record except for Update and the product getters, and works on one global Billing. A successful
 * payment enters its token there, IsPurchaseInProgress looks it up, and EndPurchaseFlow removes
 * it. Outcomes go to "NativePlugin" as text with one field a line.
 */
#include <map>

#include "diagnostics/native/StandInRecord.h"
#include "diagnostics/native/StandIns.h"
#include "engine/language/Format.h"
#include "engine/platform/Settings.h"

namespace {

constexpr const char* kClass = "com.keldra.ashenreach3.store.VNStoreInterface";
// Store casts kDone to ProductState, so it has to be the number of ProductInfoDone. kCancelled is
// the number that Store translates to Cancelled.
constexpr int kDone = 2, kCancelled = -1005;

/// In dollars: 0.99 for "gold_100", and 4.99 for what has no number.
std::string PriceOf(const std::string& product) {
  // The number after the last underscore, less one, is the price in cents: "gold_100" gives 99 and
  // "0.99", "gold_106" gives 105 and "1.05". Without a number 500 - 1 = 499 gives "4.99". D2 keeps
  // the leading zero of the cents.
  const int cents = Parse<int>(product.substr(product.rfind('_') + 1)).value_or(500) - 1;
  return Format("{0}.{1:D2}", cents / 100, cents % 100);
}

/// Sells every product that it is asked for, and pays by the setting "standIn_Payment": "Success",
/// "Cancelled", or the code of a failure.
struct Billing {
  std::string product;                                // that was asked about last
  std::map<std::string, std::string> productByToken;  // that are paid for and not settled
  int payments = 0;

  void Answer(const char* operation, const std::string& record) {
    NativeBridge::Send("NativePlugin", operation, record);
  }

  void Pay(const std::string& product, int quantity, const std::string& token) {
    std::string outcome = Settings::Text("standIn_Payment");
    // Failed payments are counted too, so each payment of a run has a transaction name of its own,
    // from "transaction-1" on.
    std::string transaction = Format("transaction-{0}", ++payments);
    if (outcome.empty() || outcome == "Success") {
      // Entered before the answer goes out, so that a receiver that checks or settles the purchase
      // at once finds it. A second payment with the same token replaces the product.
      productByToken[token] = product;
      // Ten lines whose positions carry the meaning: the third and the ninth are empty and must
      // stay, or the fields after them would move up.
      Answer("OnStoreTransactionSuccess",
             Format("{0}\n{1}\n\n{2}\n{3}\nreceipt\n{4}\nUSD\n\nsignature", product, quantity,
                    token, transaction, PriceOf(product)));
    } else {
      // "-1002" is passed on as that number; "Cancelled" doesn't parse and becomes -1005. The
      // token isn't entered, so the purchase never counts as in progress.
      Answer("OnStoreTransactionFailed",
             Format("{0}\n{1}\n{2}\n{3}", product, Parse<int>(outcome).value_or(kCancelled), token,
                    transaction));
    }
  }
};
Global<Billing> billing;

std::string Text(const NativeValue& value) { return std::get<std::string>(value); }

NativeValue AnswerAboutProduct(std::string_view method) {
  if (method == "GetProductInfoName") return billing.product;
  if (method == "GetProductInfoDesc") return "What " + billing.product + " is good for";
  if (method == "GetProductInfoCurrencyCode") return "USD";
  if (method == "GetProductInfoPrice") return "$" + PriceOf(billing.product);
  return PriceOf(billing.product);  // GetProductInfoPriceClean
}

NativeValue AnswerForStore(const std::string& method, const std::vector<NativeValue>& arguments) {
  // Comes in each frame and would flood the record.
  if (method == "Update") return {};
  // GetProductInfo begins with the same letters but brings the product as an argument; the empty
  // list tells the getters from it.
  if (method.starts_with("GetProductInfo") && arguments.empty()) return AnswerAboutProduct(method);
  StandInRecord::Add(kClass, method, arguments);
  if (method == "Start") billing.Answer("OnStoreInitialised", {});
  if (method == "GetProductInfo") {
    billing.product = Text(arguments.at(0));
    return kDone;
  }
  if (method == "RequestPayment") {
    billing.Pay(Text(arguments.at(0)), std::get<int>(arguments.at(1)), Text(arguments.at(2)));
    return true;
  }
  if (method == "IsPurchaseInProgress") {
    auto open = billing.productByToken.find(Text(arguments.at(0)));
    // The token must be open and must have been paid for this very product.
    return open != billing.productByToken.end() && open->second == Text(arguments.at(1));
  }
  // A token that isn't open is passed over without an error, and the transaction in the second
  // argument isn't compared.
  if (method == "EndPurchaseFlow") billing.productByToken.erase(Text(arguments.at(0)));
  return {};
}

}  // namespace

void StandIns::ProvideStore() { NativeBridge::Provide(kClass, &AnswerForStore); }
