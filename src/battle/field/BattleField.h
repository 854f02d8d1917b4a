#pragma once

#include <set>

#include "battle/field/BattleGridSlot.h"
#include "model/battles/BattleLog.h"

class Squad;

/// One side of a wave.
struct BattleTeam {
  BattleSquadLayout::Team Type{};
  bool IsFoe = false;  // wears the enemy's colours
  Dictionary<SquadGridTypes, Ref<BattleGridSlot>> Slots;
};

/// One of the battles that make up a fight. The attackers stay on the field from wave to wave.
struct BattleWave {
  Ref<BattleLog> Log;
  Ref<BattleTeam> Attackers, Defenders;
  std::set<BattleLogInfoTypes> LogTypes;  // of the entries that the timeline has dealt with
  Ref<BattleGridSlot> SiegeTarget;        // tells what hits the building; none before a siege
  bool HasAdvanced = false;               // the attackers stand before the building

  BattleTeam& Of(BattleSquadLayout::Team team) const {
    return team == BattleSquadLayout::Team::Attackers ? *Attackers : *Defenders;
  }
};

/// Puts the fighters of a battle into their places, and takes them away again.
class BattleField : public Component {
 public:
  Handle<BattleSquadLayout> attackers, defenders;
  /// The figures that fight where a card has none of its own: they wear its picture.
  Handle<SceneObject> monsterFigure, commanderFigure;
  /// What is shown about each; it has BattleGridSlotOccupantBindings.
  Handle<SceneObject> statChangePrefab;
  Handle<FontAsset> HPFont;
  /// What the pieces of the enemy stand on, and his banners.
  Handle<Sprite> foesBase, foesBanner;

  void Place(const Squad& squad, BattleTeam& team, const BattleLogReport& report);
  /// What is told of a building where nobody stands.
  Ref<BattleGridSlot> PlaceTarget(BattleTeam& team, SquadGridTypes place);
  const BattleSquadLayout& Layout(BattleSquadLayout::Team team) const;
  void Clear();

 private:
  Ref<BattleGridSlot> PlaceFigure(const SceneObject& figure, SquadGridTypes place,
                                  BattleTeam& team);

  std::vector<Handle<SceneObject>> figures_;
};
