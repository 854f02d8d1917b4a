#include "city/ground/CityMapView.h"
#include "engine/objects/Members.h"
#include "model/entities/CityFacts.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// The page of the city. Whoever opens it may name the slot that the player wants to see.
class CityPage : public GuiPageContent {
 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }
};

}  // namespace

MEMBERS(CityPage)

void CityPage::OnShow(const GuiPageParameters& parameters) {
  const auto* city = parameters.As<CityPageParameters>();
  CityMapView::Instance->SelectTile(city ? CityMapView::TileAt(city->SelectedTile) : nullptr);
}
