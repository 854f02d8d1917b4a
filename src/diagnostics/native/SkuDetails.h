#pragma once

#include <string>

enum class ProductState {
  ProductInfoNone,
  ProductInfoFetching,
  ProductInfoDone,  // only these are sold
  ProductInfoError,
  ProductInfoErrorNA,
  ProductInfoDoneRefreshing,
};

/// What the platform's store says of a product that costs real money.
struct SkuDetails {
  std::string ProductId;
  ::ProductState ProductState{};
  std::string Title, Description;
  std::string CurrencyCode, PriceString, PriceClean;
};
