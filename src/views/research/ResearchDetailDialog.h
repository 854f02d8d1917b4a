#pragma once

#include "engine/objects/Bindable.h"
#include "model/entities/EntityState.h"
#include "ui/pages/GuiPageContent.h"

/// One node of the research, with what is being researched meanwhile. That of the alliance derives
/// from it.
class ResearchDetailDialog : public GuiPageContent {
 public:
  Bindable<Ref<::Entity>> Entity;
  Bindable<Ref<EntityUpgrade>> CurrentUpgrade;
  Bindable<bool> MaxedOut, ShowResearchQueue;

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters& parameters) override { OnShow(parameters); }
  virtual void Refresh();

 private:
  void OnEntityStateUpdated(const EntityState::List& entities);
};
