#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/values/Ref.h"

class Entity;
enum class Entities : std::int32_t;

/// On the root of what stands in a slot of the city, a template named "CastleTile-4" after the type
/// of the building and the level from which it looks so. Without a picture of its own it shows the
/// one of the building's definition.
class BuildingTileValidator : public Component {
 public:
  // What its template was found for.
  Entities type{};
  int upgradeLevel = 0;

  /// None until the slot says what stands there.
  Bindable<Ref<Entity>> Building;
  /// Somebody works there: for smoke, light and the like.
  Bindable<bool> ActivityEnabled;

  /// The asset id of the template for that type and level.
  static std::int32_t CalculateCRC(Entities type, int level);
  /// The template of what has none of its own.
  static Handle<BuildingTileValidator> GetDefault();

 protected:
  void OnEnable() override;

 private:
  void Refresh() { ActivityEnabled = IsActive(); }
  void ShowPicture();
  bool IsActive() const;
};
