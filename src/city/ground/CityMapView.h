#pragma once

#include <unordered_map>

#include "city/ground/CityTile.h"
#include "core/MonoSingleton.h"
#include "engine/objects/SceneEvent.h"

enum class ContextChange;

/// The player's city: fills its slots with what he has there, and finds slots for others. Other
/// rooms ask it through CityFacts.
class CityMapView : public MonoSingleton<CityMapView> {
 public:
  using Tiles = std::vector<Handle<CityTile>>;

  Handle<SceneObject> cityTileHighlightAsset;  // a template
  SceneEvent<> onInitialPopulation;            ///< all buildings stand there

  /// Only the slots of what the list names change.
  void PopulateCity(const std::vector<Ref<Entity>>& entities);

  // None, or no tiles, where there is no such slot. They come in the order of the scene.
  Handle<CityTile> FindTile(CityTiles location) const;
  /// The same for those who may ask while there is no city.
  static Handle<CityTile> TileAt(CityTiles location) {
    return Instance ? Instance->FindTile(location) : nullptr;
  }
  Tiles GetInstances(Entities type) const;
  /// Where something of that placement can be built now.
  Tiles FindFreeTiles(EntityPlacementTypes placement) const;
  /// Where it could be, if something else were gone: see CityFacts::OccupiedTiles.
  Tiles FindOccupiedTiles(EntityPlacementTypes wanted) const;

  /// For the city's page, when it is shown: the slot that it was opened for, or none. Then it is
  /// what waits for the player, if anything does.
  void SelectTile(const Handle<CityTile>& tile);

 protected:
  void OnCreate() override;
  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void FillInFacts();
  static Task TellOnceSeen();
  Task LeaveOutCoveredSigns();
  void OnShutdown();
  void OnContext(ContextChange change, const Handle<SceneObject>& object);

  void ShowPlanned(const Ref<Entity>& planned);
  void LearnParents(const std::vector<Ref<Entity>>& buildings);
  int GetDepth(CityTiles location) const;
  void Place(const Ref<Entity>& building);
  static void Remove(CityTile& tile);
  void ShowCovered(const Entity& building, bool isGone) const;
  void Show(CityTiles location, bool visible) const;
  void ResetAllTiles();

  template <class Test>
  Tiles Those(const Test& fits) const {
    Tiles some;
    for (const Handle<CityTile>& tile : tiles_) {
      if (fits(*tile)) some.push_back(tile);
    }
    return some;
  }
  bool LeadsTo(const CityTile& from, EntityPlacementTypes placement) const;

  void SelectCityTile(Handle<CityTile> tile, bool tryAutoSelectTile);
  Handle<CityTile> AutoSelectTileIfAble(bool& viewOnly);
  void Highlight(const Handle<CityTile>& tile);
  Task SelectWhenReady(Handle<CityTile> tile, bool viewOnly);
  bool SelectFor(CityTiles location, Entities build);

  Tiles tiles_;
  std::unordered_map<CityTiles, CityTiles> parentMap_;  // from a slot to what covers it
  Handle<SceneObject> highlight_;
  bool isPopulated_ = false;
  bool firstCityVisit_ = true;  // since the login
  bool wasSubjugatedOnShow_ = false;
  std::vector<std::string> knownToWait_;  // the player was led there before
};
