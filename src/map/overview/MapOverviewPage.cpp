/*
 * Keeps a small picture of the player's map up to date and unfolds it to a numbered list with
 * marks. Open selects where the player looks, sets IsOpen and fills the lists; while open, changes
 * of squads, bases, bookmarks or the tab fill them again through Refresh. Choices run through the
 * PlaceChooser, whose Wanted event moves the map.
 */
#include "engine/objects/Members.h"
#include "enums/BookmarkTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/SquadStates.h"
#include "map/land/MapView.h"
#include "map/land/TileSelection.h"
#include "map/overview/MapOverviewDetailEntry.h"
#include "map/overview/MapOverviewDialog.h"
#include "map/overview/PlaceChooser.h"
#include "model/bases/BaseState.h"
#include "model/map/BookmarkState.h"
#include "model/player/PlayerState.h"
#include "model/squads/SquadState.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContent.h"

namespace {

using Place = MapOverviewDetailEntry::Place;

/// A small picture of the player's part of the map, over that. It unfolds to what of his is on its
/// way and to the places that he has kept, in a list and on a larger picture: the map goes where he
/// chooses.
class MapOverviewPage : public GuiPageContent {
 public:
  enum class TabTypes { Squads, Arks, Bookmarks };

  Handle<PlaceChooser> place;
  Bindable<bool> IsOpen;
  Bindable<Grid::Region> MapBounds;
  Bindable<Vector2> SeenLocation;  ///< where the player looks
  Bindable<TabTypes> CurrentTab;
  Bindable<std::vector<Place>> Places;   ///< in the list
  Bindable<std::vector<Place>> Markers;  ///< on the picture: the same and the city

  void Open() {
    if (!PlayerState::me) return;
    if (MapView::Instance) MapView::Instance->selection->RemoveSelection();  // its panel is there
    place->Region = PlayerState::me->MapBounds;
    // Starts from where the player looks now, so that the coordinates shown don't stem from the
    // last time it was open.
    place->Select(SeenLocation);
    // Has to come before Refresh, which does nothing while the page is closed.
    IsOpen = true;
    Refresh();
  }
  void Close() { IsOpen = false; }
  /// In the dialog, which has more.
  void ShowLand() {
    DialogSystem::ShowPage(
        {GuiPageIdentifier::s_dialog_map_overview,
         MapOverviewDialogParameters{.SubPage =
                                         MapOverviewDialogParameters::MapOverviewSubPage::Tiles}});
  }

  void ChangeToSquadTab() { CurrentTab = TabTypes::Squads; }
  void ChangeToArkTab() { CurrentTab = TabTypes::Arks; }
  void ChangeToBookmarkTab() { CurrentTab = TabTypes::Bookmarks; }

  void CentreOnOwnCity() {
    // GoTo raises Wanted, so the map moves through the listener set in OnEnable. Without a city
    // nothing happens.
    if (const Ref<Base>& city = BaseState::Instance->City()) place->GoTo(city->Location);
  }
  void GoToManualCoordinates() {
    // PlaceChooser::Select has already held this location within the player's bounds.
    MapFacts::ViewCoordinates(
        {.DesiredFocusPoint = place->SelectedLocation, .TeleportType = *MapFacts::InTeleportType});
  }

 protected:
  void OnEnable() override {
    // The flag for a closer look is dropped, because the map goes to the place either way.
    Listen(place->Wanted, [this](bool) { GoToManualCoordinates(); });
    ListenWhileOpen(TileSelection::_onTileSelected, &MapOverviewPage::Close);
    ListenWhileOpen(SquadState::_onUpdateSquadStates, &MapOverviewPage::Refresh);
    ListenWhileOpen(BaseState::_onUpdateBaseStates, &MapOverviewPage::Refresh);
    ListenWhileOpen(BookmarkState::BookmarksUpdated, &MapOverviewPage::Refresh);
    Listen(CurrentTab, &MapOverviewPage::Refresh);
  }
  void OnHide(const GuiPageParameters&) override { Close(); }
  void OnLateUpdate() override {
    if (!PlayerState::me) return;
    MapBounds = PlayerState::me->MapBounds;
    // Until the map has a location to tell, the player's city stands in for it.
    SeenLocation = MapView::LastKnownLocation().value_or(PlayerState::me->CityLocation);
  }

 private:
  void Refresh() {
    // A change of tab while closed is not lost: Open calls this again and reads CurrentTab then.
    if (!IsOpen || !PlayerState::me) return;
    std::vector<Place> places = CurrentTab == TabTypes::Squads ? Squads()
                                : CurrentTab == TabTypes::Arks ? Arks()
                                                               : Bookmarks();
    int index = 0;
    // Numbers must be given before the lists part, so that an entry and its mark agree. Three
    // squads get the indices 0 to 2, which the marks show as 1 to 3.
    for (Place& place : places) place = place->WithIndex(index++);
    Places = places;
    // Added after Places is set, so the city is on the picture but not in the list: three squads
    // make three entries and four marks.
    places.push_back(MapOverviewDetailEntry::OfCity());
    Markers = std::move(places);
  }

  static std::vector<Place> Squads() {
    std::vector<Place> places;
    for (const auto& [id, squad] : SquadState::Instance->Squads) {
      const bool isPlayers = PlayerState::IsMe(squad->PlayerId);
      // Reinforcing squads count as on their way even when IsMoving says no.
      const bool isOnItsWay = squad->IsMoving() || squad->State == SquadStates::Reinforcing;
      if (isPlayers && isOnItsWay) places.push_back(MapOverviewDetailEntry::Of(squad));
    }
    return places;
  }

  static std::vector<Place> Arks() {
    std::vector<Place> places;
    for (const Ref<Base>& ark : BaseState::Instance->GetBases(
             [](const Base& base) { return base.IsArk() && base.IsMoving(); })) {
      places.push_back(MapOverviewDetailEntry::Of(ark));
    }
    return places;
  }

  /// The newest first.
  static std::vector<Place> Bookmarks() {
    std::vector<Place> places;
    for (const auto& [id, bookmark] : BookmarkState::Instance->Bookmarks) {
      if (bookmark.type != BookmarkTypes::MapTileLink) continue;
      // Of can give null for a bookmark. Leaving those out here lets Refresh use every place
      // without a check.
      if (const Place kept = MapOverviewDetailEntry::Of(bookmark)) places.push_back(kept);
    }
    // Gives the newest first only as long as Bookmarks runs from the oldest to the newest.
    std::ranges::reverse(places);
    return places;
  }
};
MEMBERS(MapOverviewPage, place, IsOpen, MapBounds, SeenLocation, CurrentTab, Places, Markers, Open,
        Close, ShowLand, ChangeToSquadTab, ChangeToArkTab, ChangeToBookmarkTab, CentreOnOwnCity,
        GoToManualCoordinates)

}  // namespace
