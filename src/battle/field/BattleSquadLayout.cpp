/*
 * Translates a place of the squad grid into scene objects of one side. OccupantPlace gives the
 * marker on which a fighter stands, AttackPlace the marker one column further forward in the same
 * line. Other values give an empty handle, so callers have to test the result.
 */
#include "battle/field/BattleSquadLayout.h"

#include "enums/SquadGridTypes.h"

ENUM_MEMBERS(BattleSquadLayout::Team, None, Attackers, Defenders)
MEMBERS(BattleSquadLayout, SquadTeam, Commander, FrontTop, FrontMiddle, FrontBottom, BackTop,
        BackMiddle, BackBottom, MiddleTop, MiddleMiddle, MiddleBottom)

Handle<SceneObject> BattleSquadLayout::OccupantPlace(SquadGridTypes place) const {
  switch (place) {
    case SquadGridTypes::Commander:
      return Commander;
    case SquadGridTypes::FrontTop:
      return FrontTop;
    case SquadGridTypes::FrontMiddle:
      return FrontMiddle;
    case SquadGridTypes::FrontBottom:
      return FrontBottom;
    case SquadGridTypes::BackTop:
      return BackTop;
    case SquadGridTypes::BackMiddle:
      return BackMiddle;
    case SquadGridTypes::BackBottom:
      return BackBottom;
    default:
      return {};
  }
}

// The front row is struck from the middle markers, the back row from the front ones: BackTop gives
// FrontTop, whether or not somebody stands there.
Handle<SceneObject> BattleSquadLayout::AttackPlace(SquadGridTypes place) const {
  switch (place) {
    case SquadGridTypes::FrontTop:
      return MiddleTop;
    case SquadGridTypes::FrontMiddle:
      return MiddleMiddle;
    case SquadGridTypes::FrontBottom:
      return MiddleBottom;
    case SquadGridTypes::BackTop:
      return FrontTop;
    case SquadGridTypes::BackMiddle:
      return FrontMiddle;
    case SquadGridTypes::BackBottom:
      return FrontBottom;
    default:
      return {};
  }
}
