#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "ui/pages/GuiPageContent.h"

class CityTile;
class Entity;
class RectTransform;
enum class CityTiles : std::int32_t;
enum class Entities : std::int32_t;

/// The menu of the slot that the player has selected in the city: it stays around it, and follows
/// what stands there.
class CityBuildingMenu : public GuiPageContent {
 public:
  Handle<RectTransform> above, below;  ///< the building's name, and the buttons
  Handle<RectTransform> room;          ///< in which they stay

  Bindable<Ref<Entity>> Building;  // none on an empty plot
  Bindable<bool> IsEmpty;          // something can be built there

  /// Lists what can be built there.
  void ClickBuildButton();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }
  void OnLateUpdate() override;
  int Order() const override { return 1; }  // the camera has moved

 private:
  void Follow();
  void PlaceAround(const CityTile& slot);

  CityTiles slot_{};
  Entities selection_{};
};
