#include "engine/objects/Members.h"
#include "enums/ReportTypes.h"
#include "enums/SquadStates.h"
#include "model/bases/BaseState.h"
#include "model/reports/ReportState.h"
#include "model/squads/SquadState.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/map/MapTargets.h"

namespace {

/// Tells scenes how far the player's squads are with the tiles that the tutorial is about, and goes
/// on to the next phase when all of them are his, or begins the present one anew.
class FTUEUnitStateChecking : public Component {
 public:
  Bindable<bool> HasValidData;
  Bindable<bool> PlayerHasValidUnit;  ///< since it is enabled, like HasValidReport
  Bindable<bool> UnitIsAttacking, UnitIsReturning;
  Bindable<bool> HasValidReport;  ///< of a battle
  Bindable<int> AttackableTilesRemaining;
  bool endPhaseIfNoTilesRemain = false;  ///< otherwise that counts as a step
  bool resetPhaseIfTileRemain = false;

 protected:
  void OnEnable() override { StartTask(Check()); }

 private:
  Task Check() {
    do {
      CheckSquads();
      co_await NextFrame();
    } while (!IsDecided(MapTargets::Attackable()));
  }

  void CheckSquads() {
    if (ReportState::Instance->HasReportCount(ReportTypes::BattleLog)) HasValidReport = true;
    const Ref<Base>& city = BaseState::Instance->City();
    for (const Ref<Squad>& squad :
         SquadState::Instance->GetSquadsInBase(city ? city->ServerId : "")) {
      if (squad->SquadCards.empty()) continue;
      PlayerHasValidUnit = true;
      if (squad->State == SquadStates::Deploying) {
        UnitIsAttacking = true;
      } else if (squad->State == SquadStates::Returning && squad->CurrentTask) {
        UnitIsReturning = true;
      } else {
        UnitIsAttacking = UnitIsReturning = false;
      }
    }
  }

  bool IsDecided(const std::optional<MapTargets>& targets) {
    if (!targets) return false;
    AttackableTilesRemaining = targets->count;
    HasValidData = true;
    FTUEManager& tutorial = *FTUEManager::Instance;
    if (targets->count > 0) {
      if (resetPhaseIfTileRemain) tutorial.ResetCurrentPhaseStep();
      return resetPhaseIfTileRemain;
    }
    if (endPhaseIfNoTilesRemain) {
      tutorial.PhaseComplete();
    } else {
      tutorial.IncrementCurrentPhaseStep(Name());
    }
    return true;
  }
};
MEMBERS(FTUEUnitStateChecking, HasValidData, PlayerHasValidUnit, UnitIsAttacking, UnitIsReturning,
        HasValidReport, AttackableTilesRemaining, endPhaseIfNoTilesRemain, resetPhaseIfTileRemain)

}  // namespace
