#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "ui/pages/GuiPageContent.h"

class EntityUpgrade;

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
