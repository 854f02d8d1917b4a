// Which commanders the player has, and could have.
#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/language/Numbers.h"
#include "enums/CommanderStates.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "model/cards/CardInventoryState.h"
#include "model/entities/EntityState.h"
#include "model/player/PlayerState.h"

namespace {

/// Others are not for hire.
bool HasCost(const CommanderDefinition& definition) { return definition.Stats[Stats::Cost] > 0; }

}  // namespace

std::vector<Ref<Commander>> CardInventoryState::GetCommanders(
    CommanderFilterType filter, const Callback<bool(const Card&)>& isValid) const {
  std::vector<Ref<Commander>> found;
  // Hired commanders are taken from the player's own cards, so no definitions are walked and no
  // cards are made.
  if (filter == CommanderFilterType::Hired) {
    for (const auto& [id, commander] : commanders_) {
      const bool isHired = commander->CommanderState == CommanderStates::Hired;
      if (isHired && !commander->IsFake && isValid(*commander)) found.push_back(commander);
    }
    return found;
  }
  for (const auto& [kind, definition] : GameDefinitions::Commanders) {
    const Ref<Commander> owned = commandersByType_[kind];
    // A kind the player lacks is shown by a new fake card, made afresh on each call.
    const Ref<Commander> commander = owned ? owned : New<Commander>(kind);
    const bool isOffered =
        filter == CommanderFilterType::Unlocked
            ? !commander->IsLocked() && HasCost(*definition) && isValid(*commander)
            : (!commander->IsLocked() || definition->ShowIfLocked) &&
                  (owned || HasCost(*definition));
    if (isOffered) found.push_back(commander);
  }
  return found;
}

bool CardInventoryState::CanAffordCommander(const CommanderDefinition& definition,
                                            int commanderPoints) {
  const int cost = ToInt(definition.Stats[Stats::Cost]);
  if (cost <= 0 || commanderPoints < cost) return false;
  // Without a card the prerequisites decide directly. With one, its state does: Locked passes once
  // the prerequisites are met, and otherwise only Available passes, so a hired commander is not
  // counted.
  const Ref<Commander> owned = Instance ? Instance->commandersByType_[definition.CardId] : nullptr;
  if (!owned) return EntityState::PrerequisitesMet(definition.Prerequisites, false, false);
  if (owned->CommanderState == CommanderStates::Locked) return !owned->IsLocked();
  return owned->CommanderState == CommanderStates::Available;
}

int CardInventoryState::NumAffordableCommanders() const {
  const Ref<ResourceDefinition> points = GameDefinitions::Resources[Resources::CommanderPoints];
  if (!points || !PlayerState::me) return 0;
  // The current amount is what is already taken up, so the room left is the maximum less that
  // amount.
  const int free =
      points->maxAmount - PlayerState::me->GetResourceCurrentAmount(Resources::CommanderPoints);
  int count = 0;
  for (const auto& [kind, definition] : GameDefinitions::Commanders) {
    // Each commander is held against the whole room, not against what the others would leave: with
    // 10 points free, two who cost 8 each count as 2.
    count += CanAffordCommander(*definition, free);
  }
  return count;
}
