/*
 * Wraps the server's dialog and broadcast records, normalising the limits of a dialog.
 */
#pragma once

#include "definitions/Definition.h"
#include "protocol/InterstitialDefinitions.h"

/// When a kind of queued dialog may show, and how.
struct InterstitialDefinition : Definition<Server::InterstitialDefinition> {
  explicit(false) InterstitialDefinition(Server::InterstitialDefinition record)
      : Definition(std::move(record)) {
    // Zero stands for no limit; the largest value replaces it, so a plain comparison suffices.
    for (std::int32_t* limit : {&maxCastleLevel, &perSessionLimit}) {
      if (*limit == 0) *limit = INT32_MAX;
    }
  }
};

struct BroadcastDefinition : Definition<Server::BroadcastDefinition> {
  using Definition::Definition;
};
