/*
 * Wraps one pop-up record of the server and derives its message and priority from it, again at
 * each Refresh.
 */
#include "model/interstitials/Interstitial.h"

#include "definitions/GameDefinitions.h"
#include "definitions/InterstitialDefinitions.h"

// Id and Viewed are constant, so a later Refresh changes Data but not these two.
Interstitial::Interstitial(const Server::Interstitial& record)
    : Id(record.id.value_or("")), Viewed(record.viewed) {
  Refresh(record);
}

void Interstitial::Refresh(const Server::Interstitial& record) {
  Data = record;
  Message =
      record.message ? OptionallyLocalisedString(*record.message) : OptionallyLocalisedString();
  const Ref<InterstitialDefinition> definition = GameDefinitions::InterstitialTypes[record.type];
  Priority = definition ? definition->priority : 0;
}
