/*
 * Gives the server's notification, category and category group records their own definition types,
 * adding nothing beyond the constructors inherited from Definition.
 */
#pragma once

#include "definitions/Definition.h"
#include "protocol/NotificationDefinitions.h"

struct ToastDataDefinition : Definition<Server::NotificationDefinition> {
  using Definition::Definition;
};
struct ToastCategoryDefinition : Definition<Server::NotificationCategory> {
  using Definition::Definition;
};
struct ToastCategoryGroupDefinition : Definition<Server::NotificationCategoryGroup> {
  using Definition::Definition;
};
