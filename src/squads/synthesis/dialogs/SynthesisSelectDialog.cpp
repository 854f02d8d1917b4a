/*
 * Lets the player pick a skill of one monster and keeps track of which monster has a skill in
 * research. OnShow takes card and skill from the parameters; without a card there, and on
 * inventory updates, Update reloads the skills of the present one. These paths end in
 * CheckResearch, which derives researchedCard_ and OtherIsResearched from the running upgrade.
 * Entity updates also close the dialog once the chosen skill of the researched card has no level
 * left.
 */
#include <algorithm>

#include "engine/assets/Sprite.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "enums/ColourTypes.h"
#include "enums/EntityCategories.h"
#include "enums/GuiPageIdentifier.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/Monster.h"
#include "model/cards/ResearchPageParameters.h"
#include "model/entities/EntityState.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContent.h"
#include "views/skills/SkillView.h"

namespace {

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

  // Null when no skill is in research or its monster isn't found; it may be the shown card itself.
  Ref<Monster> researchedCard_;
};

}  // namespace

MEMBERS(SynthesisSelectDialog, skills, SynthesisCard, OtherIsResearched, ShowOtherResearch)

void SynthesisSelectDialog::OnEnable() {
  ListenWhileOpen(CardInventoryState::_onUpdateInventoryState, &SynthesisSelectDialog::Update);
  ListenWhileOpen(EntityState::EntitiesUpdated, &SynthesisSelectDialog::OnEntitiesUpdated);
}

void SynthesisSelectDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* given = parameters.As<ResearchPageParameters>();
  given && given->Card ? Show(given->Card, given->Skill) : Update();
}

void SynthesisSelectDialog::Show(const Ref<Monster>& card, const Ref<BattleSkill>& skill) {
  SynthesisCard = Ref<Card>(card);
  skills->SetItems(card->Skills);
  // After SetItems, so that the skill is chosen among the items of the new card. A null skill
  // leaves the selection to the list.
  if (skill) skills->Select(skill);
  CheckResearch();
}

/// The card has got its skills anew.
void SynthesisSelectDialog::Update() {
  if (*SynthesisCard) skills->SetItems(SynthesisCard.Value()->Skills);
  CheckResearch();
}

/// With the last level of the skill that the player has looked at there is nothing more to do.
void SynthesisSelectDialog::OnEntitiesUpdated(const EntityState::List& updated) {
  // Read before CheckResearch, which overwrites researchedCard_ and finds no running upgrade once
  // the research is over.
  const bool wasResearched = researchedCard_ && researchedCard_ == *SynthesisCard;
  CheckResearch();
  const Ref<BattleSkill>& chosen = *skills->CurrentSelection;
  const auto isDone = [&](const Ref<Entity>& one) {
    // A skill with a further level or an upgrade still under way keeps the dialog open.
    return chosen && one->ID == chosen->EntityId() && !one->HasUpgrades() &&
           !one->NextLevelDefinition();
  };
  if (wasResearched && std::ranges::any_of(updated, isDone)) {
    DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_synthesis_research);
  }
}

void SynthesisSelectDialog::CheckResearch() {
  const Ref<EntityUpgrade> running =
      EntityState::Instance->CurrentUpgrade(EntityCategories::MonsterSkill);
  const Ref<Entity> skill = running ? running->Parent() : nullptr;
  researchedCard_ = skill ? CardInventoryState::Instance->GetMonsterBySkillId(
                                skill->ID, CardInventoryState::Group::Real)
                          : nullptr;
  // False both when nothing is researched and when it is a skill of this card.
  OtherIsResearched = researchedCard_ && researchedCard_ != *SynthesisCard;
}

void SynthesisSelectDialog::ShowOtherResearch() {
  // Holds the monster on its own, since Show has researchedCard_ assigned anew.
  const Ref<Monster> card = researchedCard_;
  if (!card) return;
  const auto skill = std::ranges::find_if(card->Skills, [](const Ref<BattleSkill>& one) {
    return one->Entity() && one->Entity()->CurrentUpgrade();
  });
  // If no skill has a running upgrade, the card is shown without choosing one.
  Show(card, skill != card->Skills.end() ? *skill : nullptr);
}
