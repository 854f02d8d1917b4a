#pragma once

#include "city/activities/BuildingPage.h"

enum class Resources : std::int32_t;

/// How much of one resource the player gives to be turned into mana.
class ResourceToConvert : public Component {
 public:
  Resources resource{};
  Bindable<std::int64_t> Chosen, Owned;

  /// For a slider: the part of what he owns, from 0 to 1.
  void Choose(float part);

 protected:
  void OnEnable() override;

 private:
  void Refresh();
};

/// Turns resources into mana, of which some is lost on the way. The resources are
/// ResourceToConverts below it.
class ConvertManaView : public BuildingPage {
 public:
  Bindable<std::int64_t> ManaOutput;
  Bindable<int> MyEfficiencyPercent;
  Bindable<bool> CanConvert, RefreshingManaOutput;  // the latter until the server has answered

  void Convert();
  /// Who in the alliance makes it better.
  void ShowConversionHelp();

 protected:
  void Refresh() override;
  void OnEnable() override;

 private:
  std::vector<Handle<ResourceToConvert>> resources_;
};
