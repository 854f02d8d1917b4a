#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"

class CardStatsView;
enum class Stats : std::int32_t;

/// One stat in the CardStatsView above it, with the points that the player assigns to it.
class StatPointsRow : public Component {
 public:
  Stats stat;

  Bindable<float> Value;
  Bindable<int> Points;
  Bindable<bool> CanAdd, CanTake;

  StatPointsRow();
  void Add();
  void Take();

 protected:
  void OnEnable() override;

 private:
  void Refresh();

  Handle<CardStatsView> points_;
};
