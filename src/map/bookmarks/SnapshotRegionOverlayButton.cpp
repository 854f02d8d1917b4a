#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "enums/Strings.h"
#include "map/land/MapView.h"
#include "model/map/BookmarkState.h"
#include "net/GameServer4X.h"
#include "protocol/Snapshots.h"
#include "texts/StringTable.h"

namespace {

/// Keeps the part of the map that the player sees, as it is now: the server copies it, and the
/// player names the bookmark.
class SnapshotRegionOverlayButton : public Component {
 public:
  Bindable<bool> NetworkBusy;  ///< from the press to the answer

  void SnapshotRegion() {
    if (NetworkBusy || !MapView::Instance) return;
    NetworkBusy = isAwaited_ = true;
    const Grid::Region area = MapView::Instance->VisibleArea();
    const auto onAck = [this](int, int status) {
      if (!IsHandled(status)) NetworkBusy = isAwaited_ = false;
    };
    BookmarkState::Instance->SnapshotRegion(area.xMin, area.yMin, area.xMax, area.yMax,
                                            {this, onAck});
  }

 protected:
  /// An answer that comes when the map is closed still counts.
  void OnCreate() override {
    GameServer4X::_onSnapshotRegionResult += {this, &SnapshotRegionOverlayButton::OnResult};
  }
  void OnEnable() override { NetworkBusy = false; }

 private:
  void OnResult(const Server::SnapshotRegionResult& result) {
    if (!std::exchange(isAwaited_, false)) return;
    NetworkBusy = false;
    BookmarkState::Instance->PromptAddBookmark(
        New<BookmarkDataTypeRegion>(result.regionSnapshotHash.value_or("")),
        StringTable::GetString(Strings::ADD_BOOKMARK_REGION));
  }

  bool isAwaited_ = false;
};
MEMBERS(SnapshotRegionOverlayButton, NetworkBusy, SnapshotRegion)

}  // namespace
