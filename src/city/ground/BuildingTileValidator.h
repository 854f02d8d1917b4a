#pragma once

#include "assets/BundleContentValidator.h"
#include "engine/math/Vector3.h"
#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"

class CityTile;
class Entity;
enum class Entities : std::int32_t;

/// On the root of what stands in a city slot, a template named "CastleTile-3" after the type and
/// the level that it shows: knows the building, and leads its buttons to the slot.
class BuildingTileValidator : public BundleContentValidator {
 public:
  Entities type{};
  int upgradeLevel = 0;
  // The place of the slot's highlight below this object.
  Vector3 highlightOffset, highlightScale{1, 1, 1};

  /// None until the slot says what stands there.
  Bindable<Ref<Entity>> Building;
  /// Somebody works there: for smoke, light and the like.
  Bindable<bool> ActivityEnabled;

  /// Null for a building that stands in no slot.
  Handle<CityTile> Tile() const;

  // For the template's own events.
  void OnSelected(bool selected);
  void EnableHighlight(bool enable);
  void EnableButtons(bool enable);

  std::string GetCorrectName() const override;
  /// The asset id of the template for that type and level.
  static std::int32_t CalculateCRC(Entities type, int level);
  /// The template of what has none of its own.
  static Handle<BuildingTileValidator> GetDefault();

 protected:
  void OnEnable() override;

 private:
  void Refresh() { ActivityEnabled = IsActive(); }
  bool IsActive() const;
};
