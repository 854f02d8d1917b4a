#pragma once

#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

class PropertyList;
class SubPages;

/// The prison in the player's city: whose heroes he holds there, and whose he could capture.
class MagicPrisonDialog : public GuiPageContent {
 public:
  enum class PlayerFilterTypes { PotentialCaptives, CurrentCaptives, All };

  /// A tab for each filter, in their order. The last choice stays on this device.
  Handle<SubPages> filters;

  Bindable<std::vector<std::string>> PlayerIds;
  Bindable<int> CaptiveCount, MaxCaptives;
  Bindable<bool> PrisonHasSpace;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnShow(const GuiPageParameters&) override { Refresh(); }

 private:
  void Refresh();
  void Save(PropertyList& properties) const;
  void Load(const PropertyList& properties, bool isNewFile);
};
