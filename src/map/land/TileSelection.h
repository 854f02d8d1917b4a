#pragma once

#include <optional>

#include "engine/objects/SceneObject.h"
#include "engine/values/Global.h"
#include "model/map/Tile.h"

class RangeIndicator;
struct TouchGesture;

/// The tile that the player has chosen on the map: a tap chooses one, marks it, brings it beside
/// the panel that opens, and asks the server for its details.
class TileSelection : public Component {
 public:
  Handle<SceneObject> marker;          ///< of the scene; active while something is chosen
  Handle<RangeIndicator> markedTiles;  ///< part of that
  /// Where the chosen tile comes to stand, as part of the screen's width from the far side: the
  /// panel needs the rest.
  float tileSelectionScreenOffset = 0.3f;

  /// Another tile was chosen; the former one is told of first.
  static Global<Event<const Tile&>> _onTileSelected, _onTileDeselected;

  /// Chooses it as soon as it is shown.
  void SelectTile(int x, int y);
  /// A choice that still waits for its tile stays.
  void RemoveSelection();
  /// From now on the player can choose this tile alone; none lifts that.
  void RestrictTileSelection(std::optional<IntVector2> cell);

  /// None while nothing is chosen. A copy.
  const Ref<Tile>& Selected() const { return selected_; }

 protected:
  void OnEnable() override;
  void OnLateUpdate() override;
  void OnDisable() override;

 private:
  void OnTap(const TouchGesture& tap);
  void Choose(const Ref<Tile>& tile);
  void Open(const Ref<Tile>& chosen);
  void AskForDetails();
  void Mark(const Tile& tile);
  void MoveBesidePanel(const Tile& tile);

  std::optional<IntVector2> wanted_;  // not shown yet
  std::optional<IntVector2> only_;
  Ref<Tile> selected_;
};
