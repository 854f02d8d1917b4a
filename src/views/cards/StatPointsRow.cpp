/*
 * Mirrors one stat of a CardStatsView found among its parents and passes changes of one point back
 * to it. The view holds the points; the row's own fields are only written in Refresh.
 */
#include <cmath>

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/objects/Members.h"
#include "enums/Stats.h"
#include "views/cards/CardStatsView.h"

namespace {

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

}  // namespace

MEMBERS(StatPointsRow, stat, Value, Points, CanAdd, CanTake, Add, Take)

StatPointsRow::StatPointsRow() : stat(Stats::Attack) {}

void StatPointsRow::OnEnable() {
  points_ = Object().GetInParents<CardStatsView>();
  // The stat is used as an index here, so it has to be set before the row is enabled.
  Listen(std::tie(points_->FutureValues[stat], points_->PointsAssigned[stat],
                  points_->PointsAvailable),
         &StatPointsRow::Refresh);
}

void StatPointsRow::Refresh() {
  // Rounds down: 12.9 shows as 12.
  Value = std::floor(*points_->FutureValues[stat]);
  Points = points_->PointsAssigned[stat];
  CanAdd = points_->PointsAvailable > 0;
  // Reads the Points set just above, so it has to come after them.
  CanTake = Points > 0;
}

void StatPointsRow::Add() { points_->ModifyPoints(stat, 1); }
void StatPointsRow::Take() { points_->ModifyPoints(stat, -1); }
