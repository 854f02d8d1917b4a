#pragma once

#include "engine/objects/Bindable.h"
#include "model/cards/Monster.h"
#include "ui/pages/GuiPageContent.h"

class Entity;
class SkillListView;

/// Shows the skills of a monster, and what can be done for the one that the player chooses.
class SynthesisSelectDialog : public GuiPageContent {
 public:
  Handle<SkillListView> skills;

  Bindable<Ref<Card>> SynthesisCard;
  Bindable<bool> OtherIsResearched;  ///< a skill of another monster, and only one can be

  void ShowOtherResearch();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnEnable() override;

 private:
  void Show(const Ref<Monster>& card, const Ref<BattleSkill>& skill);
  void Update();
  void OnEntitiesUpdated(const std::vector<Ref<Entity>>& updated);
  void CheckResearch();

  Ref<Monster> researchedCard_;
};
