#include <algorithm>

#include "engine/objects/Members.h"
#include "map/bases/ScoutingDialog.h"
#include "model/bases/Base.h"
#include "model/map/MapData.h"

namespace {

/// The objectives that the scouts have found. What stands there may be told later than the place.
class ScoutingReportDialog : public GuiPageContent {
 public:
  Bindable<std::vector<Ref<Base>>> Objectives;
  Bindable<bool> FoundObjectives;

 protected:
  void OnEnable() override {
    ListenWhileOpen(MapData::onTilesChanged, &ScoutingReportDialog::OnTilesChanged);
  }
  void OnShow(const GuiPageParameters& parameters) override {
    if (const auto* opened = parameters.As<ScoutingReportDialogParameters>()) {
      found_ = opened->Objectives;
    }
    Refresh();
  }

 private:
  void OnTilesChanged(const Grid::Region& region) {
    const auto isThere = [&](const Ref<Tile>& tile) { return region.Contains(tile->X, tile->Y); };
    if (std::ranges::any_of(found_, isThere)) Refresh();
  }
  /// What has gone meanwhile was found all the same.
  void Refresh() {
    std::vector<Ref<Base>> bases;
    for (Ref<Tile>& tile : found_) {
      const Ref<Tile>& known = MapData::MainTileContainer().GetTile(tile->X, tile->Y);
      if (known && known->TileBase) tile = New<Tile>(*known);
      bases.push_back(New<Base>(*tile));
    }
    FoundObjectives = !bases.empty();
    Objectives = std::move(bases);
  }

  std::vector<Ref<Tile>> found_;
};
MEMBERS(ScoutingReportDialog, Objectives, FoundObjectives)

}  // namespace
