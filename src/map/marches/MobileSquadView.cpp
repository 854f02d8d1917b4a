/*
 * Adds the leader's portrait and the outcome of a battle to what SquadView shows of a squad. The
 * portrait follows each refresh, while the outcome comes straight from the server's updates and is
 * not kept in the squad.
 */
#include "map/marches/MobileSquadView.h"

#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "enums/BattleOutcomeTypes.h"
#include "enums/Commanders.h"
#include "enums/ImageTypes.h"
#include "model/squads/SquadState.h"

MEMBERS(MobileSquadView, MessageActive, MessageWin, CommanderCard)

void MobileSquadView::OnEnable() {
  SquadView::OnEnable();
  Listen(SquadState::_onUpdateSquadStates, &MobileSquadView::UpdateSquad);
}

void MobileSquadView::OnDisable() {
  MessageActive = false;
  SquadView::OnDisable();
}

void MobileSquadView::RefreshImmediate() {
  SquadView::RefreshImmediate();
  if (!Item()) return;
  // An enemy is shown with his FakeCommander, never with the value of SquadCommander.
  const Commanders commander =
      Item()->IsEnemySquad ? Item()->FakeCommander : Item()->SquadCommander();
  const Ref<CommanderDefinition> definition = GameDefinitions::Commanders[commander];
  CommanderCard.SetCRC(definition ? definition->Images[ImageTypes::Thumb] : 0);
}

void MobileSquadView::UpdateSquad(const Server::UpdateSquadStates& update) {
  for (const Server::Squad& squad : update.squads) {
    // An update may hold many squads; only this one counts, and only once its task has an outcome
    // other than the default.
    const bool isTold = Item() && squad.squadId == Item()->SquadId && squad.task &&
                        squad.task->battleOutcomeType != BattleOutcomeTypes();
    if (isTold) UpdateMessageBinders(squad.task->battleOutcomeType);
  }
}

void MobileSquadView::UpdateMessageBinders(BattleOutcomeTypes outcome) {
  MessageActive = false;  // it is told anew
  // Set before MessageActive turns true, so that whoever reacts to that finds the right outcome.
  MessageWin = outcome == BattleOutcomeTypes::Won;
  MessageActive = true;
}
