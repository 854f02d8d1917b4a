/*
 * Gathers the places that are listed without the player marking them, and sorts them by kind and
 * then by distance from his city. Bases and the monument are read from their states on each
 * Refresh, while the towers come from a separate query and are kept in towers_. OnEnable does
 * both, so the list can appear without towers at first and is built again when they arrive.
 */
#include "engine/language/StableSort.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "enums/Entities.h"
#include "map/overview/MapOverviewDetailEntry.h"
#include "model/bases/BaseState.h"
#include "model/bases/MonumentState.h"
#include "model/map/MapOverviewData.h"
#include "model/player/PlayerState.h"
#include "net/IfCutOff.h"

namespace {

using Place = Ref<const MapOverviewDetailEntry>;

/// Where a place stands in the list: first the towers and where arks are heading.
int RankOf(const MapOverviewDetailEntry& place) {
  using enum Entities;
  static constexpr Entities kOrder[] = {Ark,          City,         DefenceBase, Catapult,
                                        FrontierBase, ResourceBase, Monument};
  if (!place.BaseData) return -1;
  const auto found = std::ranges::find(kOrder, place.BaseData->Type);
  // The index in kOrder is the rank: Ark is 0, City 1 and Monument 6. A kind that isn't in it, or
  // a place without BaseData, gets -1 and so comes before them all.
  return found == std::end(kOrder) ? -1 : int(found - kOrder);
}

// Distance counts only within a rank: an ark 90 away still comes before a city at 0.
bool ComesBefore(const Place& a, const Place& b) {
  const int rankA = RankOf(*a), rankB = RankOf(*b);
  return rankA == rankB ? a->DistanceFromCity() < b->DistanceFromCity() : rankA < rankB;
}

/// What the player always wants to find again, without keeping it: his bases and arks, where these
/// are heading, the monument of his alliance, and the debris towers.
class AutoBookmarkPage : public Component {
 public:
  Bindable<std::vector<Place>> BookmarkLocations;

 protected:
  void OnEnable() override {
    towers_.clear();
    Listen(BaseState::_onUpdateBaseStates, [this](const Server::UpdateBaseStates&) { Refresh(); });
    Listen(MonumentState::_onMonumentUpdate, &AutoBookmarkPage::Refresh);
    Listen(MapOverviewData::_onObjectiveTilesUpdated, &AutoBookmarkPage::AskForTowers);
    Refresh();
    AskForTowers();
  }

 private:
  void AskForTowers() {
    const auto receive = [this](const MapOverviewData::Tiles& objectives) {
      // Emptied only when the answer is here, so the known towers stay listed while a new query
      // runs, and a repeated answer doesn't double them.
      towers_.clear();
      for (const Ref<Tile>& tile : objectives) {
        if (tile->BuildingType == Entities::DebrisTower) towers_.push_back(tile);
      }
      Refresh();
    };
    MapOverviewData::Instance->GetTileList(MapOverviewData::DataType::Objectives, {this, receive},
                                           IfCutOff({this, &AutoBookmarkPage::AskForTowers}));
  }

  void Refresh() {
    if (!PlayerState::me) return;  // the session is over
    std::vector<Place> places;
    for (const Ref<Tile>& tower : towers_) {
      places.push_back(MapOverviewDetailEntry::OfObjective(tower));
    }
    for (const Ref<Base>& base : BaseState::Instance->GetBases(&IsListed)) {
      // A base on its way gives two entries, one for where it is heading and one for itself.
      if (base->IsMoving() && base->Task) {
        places.push_back(MapOverviewDetailEntry::OfDestination(*base));
      }
      places.push_back(MapOverviewDetailEntry::Of(base));
    }
    const Ref<const Monument>& monument = MonumentState::Instance->Monument;
    if (monument && monument->Location) {
      places.push_back(MapOverviewDetailEntry::Of(*monument));
    }
    StableSort(places, &ComesBefore);
    BookmarkLocations = std::move(places);
  }
  // Monuments are left out because Refresh adds the alliance's from MonumentState; otherwise it
  // could appear twice.
  static bool IsListed(const Base& base) {
    return base.IsArk() || (base.IsPlayerMapBase() && base.Type != Entities::Monument);
  }

  std::vector<Ref<Tile>> towers_;
};
MEMBERS(AutoBookmarkPage, BookmarkLocations)

}  // namespace
