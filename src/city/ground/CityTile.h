#pragma once

#include "city/ground/BuildingSigns.h"
#include "engine/objects/Component.h"
#include "engine/values/Ref.h"

class BuildingTileValidator;
class Entity;
enum class CityTiles : std::int32_t;
enum class Entities : std::int32_t;
enum class EntityPlacementTypes : std::int32_t;

/// A slot of the city, with what the player has there: an empty plot, a building, a site.
/// CityMapView tells it of every change. What the player asks for shows at once, with a sign that
/// the server has not answered yet.
class CityTile : public Component {
 public:
  enum class State { None, Locked, Idle, Building, Upgrading, Removing };

  CityTiles location{};
  EntityPlacementTypes placement{};
  /// The name of the empty plot for tutorials; {0} is that of the location.
  std::string UIElementId = "plot-marker-{0}-button";
  // Templates. Sites have their own by the building's next level, if its definition names one.
  Handle<SceneObject> emptyPlotAsset, constructionAsset, serverWaitingAsset, placeEffectAsset;
  BuildingSigns Signs{*this};

  /// None on an empty plot.
  Ref<Entity> Building() const;
  const Handle<BuildingTileValidator>& BuildingObject() const { return building_; }
  State GetState() const { return state_; }
  bool IsLocked() const { return state_ == State::Locked; }
  bool ConstructionInProgress() const;
  /// Something can be built there, as soon as nothing stands in the way.
  bool CanHaveEmptyPlot() const;
  /// Of an empty plot EmptyInner or EmptyOuter.
  bool IsType(Entities type) const;
  bool CanDelete() const;
  /// What can be cleared for good comes first, what leaves something behind last; else by names.
  int CompareTo(const CityTile& other) const;

  /// `asked` is what the player has just asked for; none leaves it to the building.
  void SetBuilding(const Ref<Entity>& building, State asked = State::None);
  /// Nothing stands there any more, and something else can be built.
  void Clear();
  void EnableEmptyPlot(bool enable);

  /// What a tap does: it takes what waits in the building, else opens its menu, or only looks at
  /// it. On an empty plot the player is led to `build`, if it is not None. Buttons ask whether the
  /// finger has tapped; others that it is none of their business.
  void OnSelected(bool selected, bool viewOnly = false, Entities build = {},
                  bool ignoreTapValidation = false);
  void Select() { OnSelected(true); }
  void SetCameraPosition(bool selected, bool viewOnly = false) const;

  static State GetBuildingState(const Entity& building);

 protected:
  void OnCreate() override;
  void OnEnable() override { Signs.SetVisible(true); }
  void OnDisable() override { Signs.SetVisible(false); }

 private:
  void PlaceBuilding(const Entity& building);
  void RemoveBuilding();
  void Show(const Entity& building, State state, bool hasGrown);
  void ShowSite(const Entity& building);
  void RemoveSite();
  void FinishConstruction(bool hasGrown);
  void ShowWaiting(bool waiting);

  State state_ = State::None;
  Handle<BuildingTileValidator> building_;
  Handle<SceneObject> emptyPlot_, site_, serverWaiting_, placeEffect_;
};
