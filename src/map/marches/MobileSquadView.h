#pragma once

#include "views/squads/SquadView.h"

enum class BattleOutcomeTypes : std::int32_t;

/// What stands over a squad on the map of which the player knows more than its way, his own above
/// all: who leads it, how long it will take, and how its battle has ended.
class MobileSquadView : public SquadView {
 public:
  Bindable<bool> MessageActive, MessageWin;  ///< the battle's outcome, told once
  BindableAsset<Sprite> CommanderCard;       ///< his portrait

  void RefreshImmediate() override;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void UpdateSquad(const Server::UpdateSquadStates& update);
  void UpdateMessageBinders(BattleOutcomeTypes outcome);
};
