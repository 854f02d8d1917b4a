#include "city/ground/CityPage.h"

#include "city/ground/CityMapView.h"
#include "engine/objects/Members.h"
#include "model/entities/CityFacts.h"

MEMBERS(CityPage)

void CityPage::OnShow(const GuiPageParameters& parameters) {
  const auto* city = parameters.As<CityPageParameters>();
  CityMapView::Instance->SelectTile(city ? CityMapView::TileAt(city->SelectedTile) : nullptr);
}
