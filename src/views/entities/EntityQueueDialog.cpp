#include "views/entities/EntityQueueDialog.h"

#include "core/CoroutineUtils.h"
#include "engine/objects/Members.h"
#include "model/entities/EntityState.h"

MEMBERS(EntityQueueDialog, CurrentUpgrades)

void EntityQueueDialog::OnShow(const GuiPageParameters&) {
  // What waits for an answer comes back without news of it.
  StartTask(Every(0.5, [this] { Refresh(); }));
  Refresh();
}

void EntityQueueDialog::Refresh() {
  std::vector<Ref<EntityUpgrade>> running;
  for (const Ref<Entity>& entity : EntityState::Instance->Entities) {
    const Ref<EntityUpgrade> upgrade = entity->CurrentUpgrade();
    const bool isShown = upgrade && !entity->NetworkBusy && !entity->IsAllianceResearch();
    if (isShown) running.push_back(upgrade);
  }
  CurrentUpgrades.SetListValue(std::move(running));
}
