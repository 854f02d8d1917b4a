/*
 * Puts a copy of a building's looks on an empty slot and hides the plot's own look meanwhile. Show
 * begins with Hide, so one preview object stands at most.
 */
#include "city/buildings/BuildingPreview.h"

#include "assets/BundleRegistry.h"
#include "city/ground/BuildingTileValidator.h"
#include "city/ground/CityMapView.h"

void BuildingPreview::Show(Entities building, CityTiles slot) {
  Hide();
  slot_ = CityMapView::TileAt(slot);
  if (!slot_ || slot_->Building()) return;
  auto looks = BundleRegistry::LoadComponentAndCache<BuildingTileValidator>(
      BuildingTileValidator::CalculateCRC(building, 0), BundleRegistry::Errors::Suppressed);
  if (!looks) looks = BuildingTileValidator::GetDefault();
  // Left before the plot is hidden, so without looks to copy the empty plot stays visible.
  if (!looks) return;
  shown_ = SceneObject::Clone(looks->Object(), slot_->GetTransform());
  slot_->EnableEmptyPlot(false);
}

void BuildingPreview::Hide() {
  if (!shown_) return;
  shown_->Destroy();
  if (slot_ && !slot_->Building()) slot_->EnableEmptyPlot(true);
}
