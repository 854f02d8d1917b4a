/*
 * Runs the dialog with the map's picture, its lists of objectives and own land, and the shortcuts
 * to known places. A tab is fetched through the content widget; Gather turns the answer into
 * entries and SortTiles makes from these both the rows and the marks, so that their numbers agree.
 * Events fetch the open tab again without leaving it. The chosen place is shared with the place
 * chooser, and SelectZoom derives from it the visible region and the directions in which one may
 * page.
 */
#include "map/overview/MapOverviewDialog.h"

#include "engine/language/StableSort.h"
#include "engine/objects/Members.h"
#include "enums/Entities.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Strings.h"
#include "map/land/MapView.h"
#include "map/overview/PlaceChooser.h"
#include "model/alliance/AllianceData.h"
#include "model/alliance/AllianceState.h"
#include "model/bases/BaseState.h"
#include "model/bases/MonumentState.h"
#include "model/player/PlayerState.h"
#include "texts/StringTable.h"
#include "ui/lists/DropDownBox.h"
#include "ui/pages/DialogSystem.h"
#include "ui/widgets/ServerContent.h"

ENUM_MEMBERS(MapOverviewDialog::PagingDirection, PlusX, MinusX, PlusY, MinusY)
MEMBERS(MapOverviewDialog, place, content, sortings, onSorted, CurrentTab, DetailContents, Markers,
        IsZoomed, CanPaginate, HasMonument, HasAllianceLord, ToggleZoom, PaginatePlusX,
        PaginateMinusX, PaginatePlusY, PaginateMinusY, ShortcutCity, ShortcutMonument,
        ShortcutAllianceLord, ShowObjectives, ShowTiles, InvertSorting, MoveToSelectedLocation)

using Entry = MapOverviewDetailEntry;
using SubPage = MapOverviewDialog::SubPage;

namespace {

constexpr auto kPage = GuiPageIdentifier::s_dialog_map_overview;
/// From near the player sees so many cells to each side of the place that he has chosen.
constexpr int kReach = 16;
/// So near to the end of the map there is nowhere to page.
constexpr int kMargin = 3;

MapOverviewData::DataType ListOf(SubPage page) {
  using enum MapOverviewData::DataType;
  // Whatever is not the tab of objectives gets the player's own land.
  return page == SubPage::Objectives ? Objectives : OwnedTiles;
}

Grid::Region WindowAround(Vector2 place) {
  Grid::Region window = Grid::Region::Around(place, kReach), map = PlayerState::me->MapBounds;
  // The window may go one cell past the end of the map, so that its border can be seen.
  map.Grow(1);
  window.StayWithin(map);
  return window;
}

/// None where he is the player himself, or where nobody knows yet where he lives.
Ref<Player> AllianceLord() {
  const Ref<Player>& me = PlayerState::me;
  const Ref<AllianceData> alliance = me ? me->Alliance() : nullptr;
  // An alliance may be known before its leader is, in which case the id is still empty.
  if (!alliance || alliance->LeaderPlayerId.empty() || me->IsAllianceLord()) return {};
  const Ref<Player> lord = PlayerState::GetPlayer(alliance->LeaderPlayerId, true);
  return lord && !lord->Name().empty() ? lord : nullptr;
}

/// Arks that are on their way, and where they are heading.
void AddDestinations(MapOverviewSorting::Places& markers) {
  // Marks are numbered from 0 without gaps so far, so their count is the next free number. This
  // holds only while the city's mark, which has none, is not among them.
  int next = int(markers.size());
  for (const Ref<Base>& ark : BaseState::Instance->GetBases(
           [](const Base& base) { return base.IsMoving() && base.Task; })) {
    const auto listed = std::ranges::find_if(
        markers, [&](const Entry::Place& place) { return place->BaseData == ark; });
    // With five marks, an ark listed with index 2 gives its destination 2 as well; one that is not
    // listed takes 5 and the next 6. The index is read before the push below, which may move the
    // marks and make the iterator invalid.
    const int index = listed == markers.end() ? next++ : (*listed)->Index;
    markers.push_back(Entry::OfDestination(*ark)->WithIndex(index));
  }
}

bool IsCity(const Entry& place) { return place.BaseData && place.BaseData->IsCity(); }

}  // namespace

void MapOverviewDialog::OnCreate() {
  // SortTiles picks an entry of the box by the number of its sorting, so the order here must be
  // that of the enum's values.
  const std::pair<Strings, MapOverviewTileSorting> kinds[] = {
      {Strings::OVERVIEW_BY_DISTANCE, MapOverviewTileSorting::DistanceFromCity},
      {Strings::OVERVIEW_BY_LEVEL, MapOverviewTileSorting::TileLandLevel},
      {Strings::OVERVIEW_BY_RESOURCES, MapOverviewTileSorting::TileLandResources},
      {Strings::OVERVIEW_BY_TIME, MapOverviewTileSorting::TileTimeHeld}};
  for (const auto& [name, sort] : kinds) {
    sortings->AddEntry(StringTable::GetString(name), {this, [this, sort] { SetSorting(sort); }});
  }
}

void MapOverviewDialog::OnEnable() {
  Listen(place->Wanted, &MapOverviewDialog::OnPlaceWanted);
  // Land, objectives and bases feed the list, while the last three events touch only the
  // shortcuts.
  ListenWhileOpen(MapOverviewData::_onObjectiveTilesUpdated, &MapOverviewDialog::RefreshList);
  ListenWhileOpen(MapOverviewData::_onOwnedTilesUpdated, &MapOverviewDialog::RefreshList);
  ListenWhileOpen(BaseState::_onUpdateBaseStates, &MapOverviewDialog::RefreshList);
  ListenWhileOpen(AllianceState::OnAllianceUpdated, &MapOverviewDialog::ShowShortcuts);
  ListenWhileOpen(MonumentState::_onMonumentUpdate, &MapOverviewDialog::ShowShortcuts);
  ListenWhileOpen(PlayerState::_onPlayersUpdated, &MapOverviewDialog::ShowShortcuts);
}

void MapOverviewDialog::OnShow(const GuiPageParameters& parameters) {
  if (!PlayerState::me) return;
  // The dialog may be opened without parameters. What is not asked for then stays as it was last:
  // the zoom and the tab; the place becomes the one last seen on the map, or the city.
  const auto* opened = parameters.As<MapOverviewDialogParameters>();
  const MapOverviewDialogParameters wanted = opened ? *opened : MapOverviewDialogParameters();
  const Vector2 onMap = MapView::LastKnownLocation().value_or(PlayerState::me->CityLocation);
  // The place comes before the zoom, as SelectZoom lays its window around it.
  place->Select(wanted.SelectedLocation.value_or(onMap));
  SelectZoom(wanted.IsZoomed.value_or(IsZoomed));
  SetSubPage(wanted.SubPage.value_or(CurrentTab));
  ShowShortcuts();
}

/// As the player has left it.
void MapOverviewDialog::OnReturn(const GuiPageParameters&) {
  RefreshList();
  ShowShortcuts();
}

void MapOverviewDialog::SelectZoom(bool isZoomed) {
  if (!PlayerState::me) return;
  const Vector2 chosen = place->SelectedLocation;
  IsZoomed = isZoomed;
  // From near the window is laid anew around the chosen place, from afar the whole map is shown.
  place->Region = isZoomed ? WindowAround(chosen) : PlayerState::me->MapBounds;
  Grid::Region inner = PlayerState::me->MapBounds;
  // On a map from 0 to 999 the inner part goes from 3 to 996: at 996 there is no way on to the
  // right, at 995 there is. From afar no direction is open.
  inner.Shrink(kMargin);
  CanPaginate[PagingDirection::PlusX] = isZoomed && chosen.x < float(inner.xMax);
  CanPaginate[PagingDirection::MinusX] = isZoomed && chosen.x > float(inner.xMin);
  CanPaginate[PagingDirection::PlusY] = isZoomed && chosen.y < float(inner.yMax);
  CanPaginate[PagingDirection::MinusY] = isZoomed && chosen.y > float(inner.yMin);
}

// A wish for a closer look zooms in, but its absence never zooms out. The call is needed even
// without a change, since window and directions depend on the new place.
void MapOverviewDialog::OnPlaceWanted(bool closer) { SelectZoom(IsZoomed || closer); }

void MapOverviewDialog::Paginate(IntVector2 direction) {
  // Half a chunk is taken in whole cells.
  place->GoTo(place->SelectedLocation + Vector2(direction) * float(Grid::ChunkSize() / 2));
}

void MapOverviewDialog::ShortcutCity() { place->GoTo(PlayerState::me->CityLocation); }

void MapOverviewDialog::ShortcutMonument() {
  const Ref<const Monument>& monument = MonumentState::Instance->Monument;
  // The place is checked again here, as the monument may have changed since the shortcut was last
  // shown.
  if (monument && monument->Location) place->GoTo(*monument->Location);
}

void MapOverviewDialog::ShortcutAllianceLord() {
  // The lord is looked up at the time of the press, since leader and alliance can change while the
  // dialog is open.
  if (const Ref<Player> lord = AllianceLord()) place->GoTo(lord->CityLocation);
}

void MapOverviewDialog::ShowShortcuts() {
  const Ref<const Monument>& monument = MonumentState::Instance->Monument;
  HasMonument = monument && monument->Location;
  HasAllianceLord = bool(AllianceLord());
}

void MapOverviewDialog::MoveToSelectedLocation() {
  // Here the tile is selected as well, so the player finds the place he chose marked on the map.
  MapFacts::ViewCoordinates({.DesiredFocusPoint = place->SelectedLocation,
                             .SelectTile = true,
                             .TeleportType = *MapFacts::InTeleportType});
  DialogSystem::CloseCurrentPage(kPage);
}

void MapOverviewDialog::SetSubPage(SubPage page) {
  // The tab is set first, because SortTiles and Gather go by it.
  CurrentTab = page;
  if (page == SubPage::Tiles) Sorting().invert = false;
  // The rows of the other tab go at once and not only when the answer arrives.
  gathered_.clear();
  SortTiles();
  content->Ask({this, [this, page](const AckHandler& answered) {
                  // The handler is passed on so that the content widget learns when the list has
                  // come.
                  MapOverviewData::Instance->GetTileList(
                      ListOf(page),
                      {this, [this, page](const auto& tiles) { Gather(page, tiles); }}, answered);
                }});
}

/// What was told while the list was fetched is in it.
void MapOverviewDialog::RefreshList() {
  // Before the first answer there is nothing to renew, as the fetch under way will bring the list.
  if (!content->IsAnswered || !PlayerState::me) return;
  const SubPage page = CurrentTab;
  // No handler for the answer is given here, so the rows shown stay until the new ones replace
  // them.
  MapOverviewData::Instance->GetTileList(
      ListOf(page), {this, [this, page](const auto& tiles) { Gather(page, tiles); }});
}

void MapOverviewDialog::Gather(SubPage page, const MapOverviewData::Tiles& tiles) {
  if (page != CurrentTab) return;  // the player has gone on
  // An answer replaces all that was gathered, so fetching twice doubles nothing.
  gathered_.clear();
  for (const Ref<Tile>& tile : tiles) {
    gathered_.push_back(page == SubPage::Objectives ? Entry::OfObjective(tile)
                                                    : Entry::OfLand(tile));
  }
  if (page == SubPage::Tiles) {  // an ark in the city is part of that
    GatherBases([](const Base& base) { return base.IsArk(); });
    // Bases are not among the tiles that were fetched and are added from the player's own state.
    GatherBases([](const Base& base) { return base.IsPlayerMapBase(); });
  }
  SortTiles();
}

void MapOverviewDialog::GatherBases(bool (*isMeant)(const Base&)) {
  std::vector<Ref<Base>> bases = BaseState::Instance->GetBases(isMeant);
  // Bases with the same date keep the order in which they were given.
  StableSort(bases, &BaseState::CreationDateSort);
  for (const Ref<Base>& base : bases) gathered_.push_back(Entry::Of(base));
}

void MapOverviewDialog::SetSorting(MapOverviewTileSorting sort) {
  // Choosing the kind in use turns the order round, and choosing it again turns it back; another
  // kind starts unturned. Level, level, distance gives turned and then unturned.
  Sorting() = {sort, sort == Sorting().sort && !Sorting().invert};
  SortTiles();
  onSorted();
}

// This is the same as choosing the present kind once more.
void MapOverviewDialog::InvertSorting() { SetSorting(Sorting().sort); }

void MapOverviewDialog::SortTiles() {
  const auto [sort, invert] = Sorting();
  // That closes the box, which the player may just have opened.
  if (sortings->SelectedIndex() != int(sort)) sortings->SelectEntry(int(sort));
  const bool isOwnLand = CurrentTab == SubPage::Tiles;
  // The gathered entries stay whole and unsorted, so that another sorting can start from all of
  // them, also from those that are left out below.
  MapOverviewSorting::Places places = gathered_, markers;
  if (isOwnLand) {
    places = MapOverviewSorting::OnePerLocation(places, MapOverviewSorting::IsForBases(sort));
  }
  MapOverviewSorting::Sort(places, sort);
  // Numbers are given only after this, so they run down the list as the player sees it.
  if (invert) std::ranges::reverse(places);
  for (Entry::Place& listed : places) {
    if (listed->Type == Entry::EntryType::Tile || IsCity(*listed)) continue;
    // For land, a base, land and an ark the base gets index 0 and the ark 1, which the rows show
    // as 1 and 2. Row and mark are the same entry.
    listed = listed->WithIndex(int(markers.size()));
    markers.push_back(listed);
  }
  if (isOwnLand) AddDestinations(markers);
  // The city's mark comes last, after the destinations have taken their numbers from the count of
  // marks. It is there on both tabs.
  if (PlayerState::me) markers.push_back(Entry::OfCity());
  DetailContents = std::move(places);
  Markers = std::move(markers);
}
