#include "core/CoroutineUtils.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "engine/values/Ref.h"
#include "model/entities/EntityState.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// Lists all that the player upgrades, of every kind, but not what his alliance researches.
class EntityQueueDialog : public GuiPageContent {
 public:
  Bindable<std::vector<Ref<EntityUpgrade>>> CurrentUpgrades;

 protected:
  void OnShow(const GuiPageParameters&) override;
  void OnHide(const GuiPageParameters&) override { StopAllTasks(); }

 private:
  void Refresh();
};

}  // namespace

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
