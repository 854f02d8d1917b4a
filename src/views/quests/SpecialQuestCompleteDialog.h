#pragma once

#include "assets/BindableAsset.h"
#include "model/quests/Quest.h"
#include "ui/pages/GuiPageContent.h"

class Entity;

/// Tells that the player has completed a quest that matters.
class SpecialQuestCompleteDialog : public GuiPageContent {
 public:
  Bindable<Ref<::Quest>> Quest;
  BindableAsset<Sprite> QuestIcon;

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
};

/// Also shows the building whose next level the quest was about, as it was before.
class CastleLevelUpDialog : public SpecialQuestCompleteDialog {
 public:
  Bindable<Ref<::Entity>> Entity;

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
};
