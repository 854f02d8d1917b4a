#pragma once

#include "assets/BindableAsset.h"
#include "city/alerts/BuildingAlert.h"
#include "engine/assets/Sprite.h"

/// The forge has finished a piece of equipment, and the player has not been told yet.
class CraftingAlert : public BuildingAlert {
 public:
  BindableAsset<Sprite> Image;  // of the piece

 protected:
  bool IsReady() override;
  void OnActivated() override;
  void OnEnable() override;
};
