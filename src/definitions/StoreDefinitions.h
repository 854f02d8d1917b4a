#pragma once

#include "definitions/Definition.h"
#include "definitions/ResourceAmount.h"
#include "protocol/StoreDefinitions.h"

/// The price of an action, such as renaming the hero.
struct StoreItem : Definition<Server::StoreItem> {
  explicit(false) StoreItem(Server::StoreItem record)
      : Definition(std::move(record)), Cost(currency, cost) {}
  ResourceAmount Cost;
};
