/*
 * Wraps server records for languages, reports, bookmarks, map alerts and auction sorting as
 * definitions. None adds members of its own: the inherited constructor takes a record, and the
 * base adds the maps for the lists it has.
 */
#pragma once

#include "definitions/Definition.h"
#include "protocol/CatalogueDefinitions.h"

struct LanguageDefinition : Definition<Server::LanguageDefinition> {
  using Definition::Definition;
};
struct ReportDefinition : Definition<Server::ReportDefinition> {
  using Definition::Definition;
};
struct BattleReportTypeDefinition : Definition<Server::BattleReportTypeDefinition> {
  using Definition::Definition;
};
struct BattleReportContextTypeDefinition : Definition<Server::BattleReportContextTypeDefinition> {
  using Definition::Definition;
};
/* The server's record has no "Type" in its name, unlike this one. */
struct BookmarkTypeDefinition : Definition<Server::BookmarkDefinition> {
  using Definition::Definition;
};
struct MapActivityAlertDefinition : Definition<Server::MapActivityAlertDefinition> {
  using Definition::Definition;
};
struct AuctionSortTypeDefinition : Definition<Server::AuctionSortTypeDefinition> {
  using Definition::Definition;
};
