#pragma once

#include <string>

#include "engine/math/Vector2.h"
#include "engine/values/Ref.h"

class Base;
class Tile;
struct Monument;

/// A place in lists that lead over the map: one of the player's, or one that he may look for.
struct MapOverviewDetailEntry {
  enum class EntryType { Ark, Base, Objective, ArkDestination, Monument };

  EntryType Type{};
  std::string Name;
  Vector2 Location{};    ///< when the entry was made
  Ref<::Base> BaseData;  ///< the player's, or the monument
  Ref<::Tile> TileData;  ///< of an objective

  static Ref<const MapOverviewDetailEntry> Of(const Ref<::Base>& base);
  static Ref<const MapOverviewDetailEntry> Of(const ::Monument& monument);
  static Ref<const MapOverviewDetailEntry> OfObjective(const Ref<::Tile>& tile);
  /// Where an ark is heading.
  static Ref<const MapOverviewDetailEntry> OfDestination(const ::Base& ark);

  /// Where an ark on its way is by now.
  Vector2 LiveLocation() const;
  /// The square of it.
  float DistanceFromCity() const;
};
