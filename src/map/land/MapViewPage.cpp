#include "engine/objects/Members.h"
#include "ui/pages/GuiPageContent.h"
#include "views/tiles/TilePool.h"

namespace {

/// The page of the world map. All that it shows is MapView's.
class MapViewPage : public GuiPageContent {
 protected:
  void OnHide(const GuiPageParameters&) override { TilePool::Instance->CleanPools(); }
};
MEMBERS(MapViewPage)

}  // namespace
