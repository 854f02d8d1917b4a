#include "views/cards/StatPointsRow.h"

#include <cmath>

#include "engine/objects/Members.h"
#include "enums/Stats.h"
#include "views/cards/CardStatsView.h"

MEMBERS(StatPointsRow, stat, Value, Points, CanAdd, CanTake, Add, Take)

StatPointsRow::StatPointsRow() : stat(Stats::Attack) {}

void StatPointsRow::OnEnable() {
  points_ = Object().GetInParents<CardStatsView>();
  Listen(std::tie(points_->FutureValues[stat], points_->PointsAssigned[stat],
                  points_->PointsAvailable),
         &StatPointsRow::Refresh);
}

void StatPointsRow::Refresh() {
  Value = std::floor(*points_->FutureValues[stat]);
  Points = points_->PointsAssigned[stat];
  CanAdd = points_->PointsAvailable > 0;
  CanTake = Points > 0;
}

void StatPointsRow::Add() { points_->ModifyPoints(stat, 1); }
void StatPointsRow::Take() { points_->ModifyPoints(stat, -1); }
