#pragma once

#include "net/NetworkItem.h"
#include "protocol/Interstitials.h"
#include "texts/OptionallyLocalisedString.h"

/// A pop-up that waits for the player, as the server told of it last.
class Interstitial : public NetworkItem {
 public:
  explicit Interstitial(const Server::Interstitial& record);

  const std::string Id;
  const bool Viewed;          // it must not show any more
  Server::Interstitial Data;  // with what its dialog tells
  OptionallyLocalisedString Message;
  int Priority = 0;  // higher ones show first; 0 for a type without a definition

  InterstitialTypes Type() const { return Data.type; }

  void Refresh(const Server::Interstitial& record);
};
