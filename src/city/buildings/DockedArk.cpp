/*
 * Copies the state of the ark that belongs to a dock into fields for widgets; without an ark the
 * flags are false and the time is the epoch.
 */
#include "city/buildings/DockedArk.h"

#include "core/TimeUtils.h"
#include "enums/ArkStates.h"
#include "enums/Entities.h"
#include "model/bases/BaseState.h"
#include "model/entities/Entity.h"

void DockedArk::ShowArk(const Entity* building) {
  const bool isDock = building && building->Type == Entities::Dock;
  const Ref<Base> ark = isDock ? BaseState::Instance->GetBaseFromEntity(building->ID) : nullptr;
  ArkDocked = ark && ark->ArkState() == ArkStates::Docked;
  CanDeployArk = ark && ark->CanDeploy();
  IsUpgrading = ark && ark->IsUpgrading();
  // Built from the three flags above, so it has to follow them.
  IsArkRepairing = ArkDocked && !CanDeployArk && !IsUpgrading;
  ArkCompleteRepairEndTime = ark ? ark->RedeployTime() : TimeUtils::Epoch;
}
