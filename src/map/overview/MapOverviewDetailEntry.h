#pragma once

#include <string>
#include <vector>

#include "engine/math/Colour.h"
#include "engine/math/Vector2.h"
#include "engine/values/Ref.h"

class Base;
class Squad;
class Tile;
struct BookmarkData;
struct Monument;

/// A place in lists that lead over the map, and on the overview's picture of it: one of the
/// player's, or one that he may look for.
struct MapOverviewDetailEntry {
  enum class EntryType {
    City,
    Unit,
    Ark,
    Bookmark,
    Base,
    Objective,
    Tile,
    ArkDestination,
    Monument
  };
  using Place = Ref<const MapOverviewDetailEntry>;

  EntryType Type{};
  std::string Name;
  Vector2 Location{};      ///< when the entry was made
  Ref<::Squad> SquadData;  ///< the player's
  Ref<::Base> BaseData;    ///< the player's, or the monument
  Ref<::Tile> TileData;    ///< of an objective, or of land
  int Index = 0;           ///< among those of its list

  static Place Of(const Ref<::Squad>& squad);
  static Place Of(const Ref<::Base>& base);
  static Place Of(const ::Monument& monument);
  /// None for one that leads to no place.
  static Place Of(const ::BookmarkData& bookmark);
  static Place OfObjective(const Ref<::Tile>& tile);
  static Place OfLand(const Ref<::Tile>& tile);
  /// Where the player's city stands.
  static Place OfCity();
  /// Where an ark is heading.
  static Place OfDestination(const ::Base& ark);

  /// A row that offers one still offers the other.
  bool IsSameThing(const MapOverviewDetailEntry& other) const;
  /// The same at another place in its list.
  Place WithIndex(int index) const;
  /// Where a squad or an ark on its way is by now.
  Vector2 LiveLocation() const;
  bool IsMoveable() const { return Type == EntryType::Unit || Type == EntryType::Ark; }
  /// The square of it.
  float DistanceFromCity() const;
  /// Of the base, or of land without one; 0 for what has none.
  int Level() const;
  /// Of its mark on the picture, and of its number in the list.
  Colour Tint() const;
};
