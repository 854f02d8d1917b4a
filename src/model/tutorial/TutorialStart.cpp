/*
 * Decides whether a tutorial may start, from its definition and the player's present state.
 * ValidateFTUEType first rules out a missing leader, player or definition and a completed
 * tutorial, then looks at the required card, and last puts the prerequisites to IsMet. The helpers
 * read the game's state anew on each call, so an answer holds for that moment only. The component
 * at the end destroys its object once its tutorial is completed.
 */
#include "model/tutorial/TutorialStart.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "definitions/TutorialDefinitions.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "enums/FTUEPrerequisites.h"
#include "enums/FTUETypes.h"
#include "enums/GlobalSettings.h"
#include "enums/Rarities.h"
#include "enums/Resources.h"
#include "enums/SquadStates.h"
#include "enums/Stats.h"
#include "model/bases/BaseState.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/CardStatsBreakdown.h"
#include "model/cards/Synthesis.h"
#include "model/entities/EntityState.h"
#include "model/player/PlayerState.h"
#include "model/squads/SquadState.h"

Global<bool> TutorialStart::CanLead;
Global<Event<FTUETypes>> TutorialStart::OnTutorialComplete;

namespace {

std::vector<Ref<Squad>> SquadsAtHome() {
  const Ref<Base>& city = BaseState::Instance->City();
  return city ? SquadState::Instance->GetSquadsInBase(city->ServerId) : std::vector<Ref<Squad>>();
}

// The index counts from 0 among the squads at home: with three of them, 2 gives the last, while 3
// or -1 gives null.
Ref<Squad> ReferencedUnit(const FTUETutorialDefinition& tutorial) {
  const std::vector<Ref<Squad>> squads = SquadsAtHome();
  const int index = tutorial.squadIndex;
  return index >= 0 && index < std::ssize(squads) ? squads[std::size_t(index)] : nullptr;
}

Ref<Monster> ReferencedCard(const FTUETutorialDefinition& tutorial) {
  const Ref<Squad> squad = ReferencedUnit(tutorial);
  if (!squad || !squad->HasCommander() || !squad->RealSquad || !squad->StationedBaseId.empty()) {
    return nullptr;
  }
  for (const Ref<Monster>& monster : squad->GetMonsters()) {
    if (monster->CardId() == tutorial.requiredCard) return monster;
  }
  return nullptr;
}

// Takes null and gives false for it. A single entry in SquadCards is too few, while a cost equal
// to the limit still passes.
bool CanSetOut(const Ref<Squad>& squad) {
  return squad && squad->HasCommander() && squad->SquadCards.size() > 1 &&
         squad->GetCost() <= GameDefinitions::GlobalSettingAsInt(GlobalSettings::MaxUnitCost);
}

/// How much more of it the player can store.
int RoomFor(Resources type) {
  // A type without a definition has a maximum of 0, so the room can be negative: 50 held gives
  // -50.
  const auto definition = GameDefinitions::Resources[type];
  return (definition ? definition->MaxAmount() : 0) -
         PlayerState::me->GetResourceCurrentAmount(type);
}

// True as well when no squad is at home, since nothing is found that produces.
bool NoTroopsAreProducing() {
  return std::ranges::none_of(SquadsAtHome(), [](const Ref<Squad>& squad) {
    return std::ranges::any_of(squad->GetMonsters(), [](const Ref<Monster>& monster) {
      return monster->TroopsInProduction() != 0;
    });
  });
}

/// The player has never improved a card by another, and can do so now.
bool CanFuse() {
  Player& me = *PlayerState::me;
  if (me.GetStat(Stats::EnhanceSynthesisAttempts).Value >= 1) return false;
  const int silver = me.GetResourceCurrentAmount(Resources::Silver);
  if (silver < Synthesis::Cost(1, Rarities::SuperRare, {}).Amount) return false;
  const int wanted =
      GameDefinitions::GlobalSettingAsInt(GlobalSettings::FtueFusionNumRequiredMonsters);
  int found = 0;
  for (const auto& [id, monster] :
       CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real)) {
    // Once enough are found, the first test spares the rest the call of CanEnhance: with 2 wanted,
    // the count stops at 2.
    if (found < wanted && Synthesis::CanEnhance(*monster)) ++found;
  }
  // A setting of 0 or less would be met by no cards at all, so it counts as false.
  return wanted > 0 && found >= wanted;
}

bool IsMet(FTUEPrerequisites condition, const FTUETutorialDefinition& tutorial) {
  const Ref<Squad> unit = ReferencedUnit(tutorial);
  const Ref<Entity> entity = EntityState::Instance->EntitiesByType[tutorial.entity];
  switch (condition) {
    case FTUEPrerequisites::TroopsNotProducing:
      return NoTroopsAreProducing();
    case FTUEPrerequisites::RemainingReignLTOET:
      // Passes when little room is left: with a maximum of 100, 95 held and an intValue of 10, the
      // room is 5. HasCommanderPoints compares the other way.
      return RoomFor(Resources::Reign) <= tutorial.intValue;
    case FTUEPrerequisites::UnitNotMoving:
      // CanSetOut has to come first: it rules out a null unit before the unit is used.
      return CanSetOut(unit) && !unit->IsMoving();
    case FTUEPrerequisites::TroopsNotReinforcing:
      return CanSetOut(unit) && unit->State != SquadStates::Reinforcing;
    case FTUEPrerequisites::Entity:
      return bool(entity);
    case FTUEPrerequisites::EntityLevel:
      return entity && entity->Level >= tutorial.entityLevel;
    case FTUEPrerequisites::EntityMissing:
      return !entity;
    case FTUEPrerequisites::CanFuse:
      return CanFuse();
    case FTUEPrerequisites::HasCommanderAssigned:
      return std::ranges::any_of(SquadsAtHome(),
                                 [](const Ref<Squad>& squad) { return squad->HasCommander(); });
    case FTUEPrerequisites::HasCommanderPoints:
      return RoomFor(Resources::CommanderPoints) >= tutorial.intValue;
    // A condition without a case counts as met, so a new one blocks nothing until it is handled
    // here.
    default:
      return true;
  }
}

}  // namespace

bool TutorialStart::ValidateFTUEType(FTUETypes type) {
  const Ref<FTUETutorialDefinition> tutorial = GameDefinitions::FTUETutorialDefinitions[type];
  if (!CanLead || !PlayerState::me || !tutorial) return false;
  if (PlayerState::me->HasCompletedTutorial(type)) return false;
  if (tutorial->requiredCard != Monsters() || tutorial->statPoints > 0) {
    const Ref<Monster> card = ReferencedCard(*tutorial);
    if (!card) return false;
    // A card without a breakdown has 0 points to spend, which is enough when the tutorial asks for
    // none.
    const int unspent = card->StatsBreakdown ? card->StatsBreakdown->UnspentPoints : 0;
    if (unspent < tutorial->statPoints) return false;
  }
  return std::ranges::all_of(tutorial->prerequisites, [&](FTUEPrerequisites condition) {
    return IsMet(condition, *tutorial);
  });
}

namespace {

/// Goes for good once the player has completed a tutorial.
class FTUETutorialValidity : public Component {
 public:
  FTUETypes validTutorial{};

 protected:
  void OnEnable() override {
    Listen(PlayerState::_onUpdateMe, &FTUETutorialValidity::Check);
    Listen(TutorialStart::OnTutorialComplete, [this](FTUETypes type) {
      if (type == validTutorial) Object().Destroy();
    });
    // The tutorial may have been completed before this was enabled, and neither event would tell
    // of that.
    Check();
  }

 private:
  void Check() {
    // While there is no player the object stays; the next _onUpdateMe checks again.
    if (PlayerState::me && PlayerState::me->HasCompletedTutorial(validTutorial)) {
      Object().Destroy();
    }
  }
};
MEMBERS(FTUETutorialValidity, validTutorial)

}  // namespace
