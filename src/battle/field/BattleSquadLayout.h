#pragma once

#include "engine/objects/Component.h"

enum class SquadGridTypes : std::int32_t;

/// The places of one side on the battlefield: where each of the squad stands, and where those stand
/// who strike them.
class BattleSquadLayout : public Component {
 public:
  enum class Team { None, Attackers, Defenders };
  Team SquadTeam{};

  Handle<SceneObject> Commander, FrontTop, FrontMiddle, FrontBottom, BackTop, BackMiddle,
      BackBottom;
  /// In front of the first row.
  Handle<SceneObject> MiddleTop, MiddleMiddle, MiddleBottom;

  // None for a place that the grid doesn't have; nobody strikes a commander.
  Handle<SceneObject> OccupantPlace(SquadGridTypes place) const;
  Handle<SceneObject> AttackPlace(SquadGridTypes place) const;
};
