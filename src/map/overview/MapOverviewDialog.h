#pragma once

#include <array>
#include <optional>

#include "core/DictionaryWithNew.h"
#include "engine/objects/SceneEvent.h"
#include "map/overview/MapOverviewSorting.h"
#include "model/map/Grid.h"
#include "model/map/MapOverviewData.h"
#include "ui/pages/GuiPageContent.h"

class DropDownBox;
class PlaceChooser;
class ServerContent;

/// For s_dialog_map_overview. What is missing stays as the player had it last.
struct MapOverviewDialogParameters {
  enum class MapOverviewSubPage { Objectives, Tiles };

  std::optional<MapOverviewSubPage> SubPage{};
  std::optional<Vector2> SelectedLocation{};
  std::optional<bool> IsZoomed{};
  bool operator==(const MapOverviewDialogParameters&) const = default;
};

/// The player's part of the map in a small picture, whole or from near, and lists of what is his
/// and of what he may go for. From a place that he chooses there he goes on to the map.
class MapOverviewDialog : public GuiPageContent {
 public:
  using SubPage = MapOverviewDialogParameters::MapOverviewSubPage;
  enum class PagingDirection { PlusX, MinusX, PlusY, MinusY };

  Handle<PlaceChooser> place;
  Handle<ServerContent> content;
  Handle<DropDownBox> sortings;  ///< in the order of their enumeration
  SceneEvent<> onSorted;         ///< by the player: other places come first now

  Bindable<SubPage> CurrentTab{SubPage::Tiles};
  Bindable<MapOverviewSorting::Places> DetailContents;  ///< in the list
  Bindable<MapOverviewSorting::Places> Markers;         ///< on the picture
  Bindable<bool> IsZoomed{true};
  DictionaryWithNew<PagingDirection, Bindable<bool>> CanPaginate;
  Bindable<bool> HasMonument, HasAllianceLord;

  // What buttons do.
  void ToggleZoom() { SelectZoom(!IsZoomed); }
  void PaginatePlusX() { Paginate({1, 0}); }
  void PaginateMinusX() { Paginate({-1, 0}); }
  void PaginatePlusY() { Paginate({0, 1}); }
  void PaginateMinusY() { Paginate({0, -1}); }
  void ShortcutCity();
  void ShortcutMonument();
  void ShortcutAllianceLord();
  void ShowObjectives() { SetSubPage(SubPage::Objectives); }
  void ShowTiles() {
    if (CurrentTab != SubPage::Tiles) SetSubPage(SubPage::Tiles);
  }
  void InvertSorting();
  /// The map shows the chosen place with its panel.
  void MoveToSelectedLocation();

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override;

 private:
  struct CachedSorting {
    MapOverviewTileSorting sort{};
    bool invert = false;
  };
  CachedSorting& Sorting() { return sortings_[std::size_t(*CurrentTab)]; }

  void SelectZoom(bool isZoomed);
  void OnPlaceWanted(bool closer);
  void Paginate(IntVector2 direction);
  void ShowShortcuts();
  void SetSubPage(SubPage page);
  void RefreshList();
  void Gather(SubPage page, const MapOverviewData::Tiles& tiles);
  void GatherBases(bool (*isMeant)(const Base&));
  /// The present one again turns the list round.
  void SetSorting(MapOverviewTileSorting sort);
  void SortTiles();

  std::array<CachedSorting, 2> sortings_;  // of the sub-pages
  MapOverviewSorting::Places gathered_;
};
