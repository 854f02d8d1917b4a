#pragma once

#include "core/MonoSingleton.h"
#include "saving/PropertyList.h"

/// What the player has switched on or off for himself on this device.
class GraphicsSettingManager : public MonoSingleton<GraphicsSettingManager> {
 public:
  bool EnableCardDrawAnimation = true;
  bool EnableSynthesisAnimation = true;
  bool EnableGoldPurchaseWarning = true;  ///< asks before gold is spent

 protected:
  void OnCreate() override;

 private:
  void Save(PropertyList& list) const;
  void Load(const PropertyList& list, bool isNewFile);
};
