/*
 * Shows the place that a base report is about, using the tile that BaseReportTiles holds for it.
 * Refresh and each tile update both end in ShowTile, so a tile that arrives late fills the view
 * then.
 */
#include "views/bases/BaseReportView.h"

#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "engine/assets/Sprite.h"
#include "model/map/MapFacts.h"
#include "model/reports/BaseReport.h"
#include "model/reports/BaseReportTiles.h"
#include "views/tiles/TileSprites.h"

MEMBERS(BaseReportView, Location, MapTile, Base, Picture, RequestingTile, View)

void BaseReportView::OnEnable() {
  ReportView::OnEnable();
  Listen(BaseReportTiles::_onTilesUpdated, &BaseReportView::ShowTile);
}

const std::type_info& BaseReportView::ItemType() const { return typeid(BaseReport); }

void BaseReportView::Refresh() {
  ReportView::Refresh();
  ShowTile();
}

void BaseReportView::ShowTile() {
  const Ref<BaseReport> report = RefCast<BaseReport>(Item());
  // An item that is no base report leaves the cells as they were.
  if (!report) return;
  Location = report->Location;
  const Ref<Tile> tile = BaseReportTiles::Instance->Find(Location);
  // True only while the tile is missing and still awaited; a missing tile that is not awaited
  // gives false.
  RequestingTile = !tile && BaseReportTiles::Instance->IsAwaited(Location);
  MapTile = tile ? New<Tile>(*tile) : nullptr;  // the map uses its records for other places later
  Base = tile ? New<::Base>(*tile) : nullptr;
  Picture = tile ? TileSprites::GetSimpleIcon(*tile) : nullptr;
  ShowName(tile);
}

/// Of the land, where nothing stands any more.
void BaseReportView::ShowName(const Ref<Tile>& tile) {
  // Cleared before the null check, so that the labels of a former tile do not outlive it.
  BindingUtils::ClearValues(Labels);
  if (!tile) return;
  // The building's labels win; the terrain's serve only where the building type has no definition.
  const Ref<EntityDefinition> kind = GameDefinitions::Entities[tile->BuildingType];
  const Ref<TerrainDefinition> land = GameDefinitions::Terrains[tile->Terrain];
  if (kind) {
    PopulateLabels(kind->Labels);
  } else if (land) {
    PopulateLabels(land->Labels);
  }
}

void BaseReportView::View() { MapFacts::ViewCoordinates({.DesiredFocusPoint = Location}); }
