/*
 * Copies the state of a skill and its entity into bindable fields for a badge. Refresh picks the
 * skill, checks that it has an entity with a definition, and hands it to Show, which writes the
 * fields. It runs again when the shown entity is updated or when a synthesis preview is set or
 * taken away. The list passes such a preview only to the views whose skill is ready for synthesis.
 */
#include "views/skills/SkillIconView.h"

#include <algorithm>

#include "definitions/EntityDefinitions.h"
#include "engine/assets/Sprite.h"
#include "engine/language/CRCUtils.h"
#include "enums/ColourTypes.h"
#include "enums/ImageTypes.h"
#include "model/entities/EntityState.h"

MEMBERS(SkillIconView, Colours, CurrentLevel, ActiveSlot, MaxedOut, IsValid, IsFake, HasLevel,
        IsDefaultSkill, SynthesisReady, SynthesisToUpdate, IsOnCard)
MEMBERS(SkillIconListView, IsOnCard)

void SkillIconView::OnEnable() {
  NetworkItemView::OnEnable();
  Listen(EntityState::EntitiesUpdated, &SkillIconView::OnEntitiesUpdated);
}

void SkillIconView::OnEntitiesUpdated(const std::vector<Ref<Entity>>& entities) {
  const bool isShown = Item() && std::ranges::any_of(entities, [this](const Ref<Entity>& entity) {
                         return entity->ID == Item()->EntityId();
                       });
  if (isShown) Refresh();
}

void SkillIconView::Refresh() {
  NetworkItemView::Refresh();
  // The preview goes before the view's own item until SetSynthesisAcquireSkill is given null.
  const Ref<BattleSkill>& skill = acquireSkill_ ? acquireSkill_ : Item();
  ValidItemSet = skill && skill->Entity() && skill->Entity()->Definition();
  // With nothing valid to show, the fields that Show writes keep the last skill's values, so they
  // count only together with ValidItemSet.
  if (ValidItemSet) Show(*skill);
}

void SkillIconView::Show(const BattleSkill& skill) {
  const Ref<Entity> entity = skill.Entity();
  const Ref<EntityDefinition> definition = entity->Definition();
  if (std::exchange(shownType_, entity->Type) != entity->Type) {
    BindingUtils::ClearValues(Labels);  // the next kind may lack some of them
    BindingUtils::ClearValues(Images);
  }
  PopulateLabels(definition->Labels);
  PopulateImages(definition->Images);
  constexpr std::int32_t kShut = CRCUtils::GenerateInt("icons/lock");
  // This has to come after PopulateImages, which could otherwise put the skill's own icon over the
  // lock.
  if (entity->Level < 1) Images[ImageTypes::Icon].SetCRC(kShut);
  for (ColourTypes type : {ColourTypes::Background, ColourTypes::Foreground, ColourTypes::Primary,
                           ColourTypes::Secondary}) {
    Colours[type] = definition->GetColour(type);
  }
  CurrentLevel = entity->Level;
  // A skill without any upgrades doesn't count as maxed out, whatever its level.
  MaxedOut = !entity->UpgradeDefinitions().empty() && entity->Level >= entity->MaxLevel();
  ActiveSlot = skill.ActiveSlot;
  IsDefaultSkill = skill.ActiveSlot == 0;
  IsValid = skill.IsValid;
  IsFake = skill.IsFake;
  HasLevel = !skill.IsEmptySlot() && entity->Level > 0;
  SynthesisReady = skill.IsSynthesisReady;
  SynthesisToUpdate = skill.IsSynthesisToUpdate || acquireSkill_;
}

void SkillIconView::SetSynthesisAcquireSkill(const Ref<BattleSkill>& skill) {
  if (skill == acquireSkill_) return;
  acquireSkill_ = skill;
  Refresh();
}

void SkillIconListView::SetSynthesisAcquireSkill(const Ref<BattleSkill>& skill) {
  for (SkillIconView& view : Views()) {
    const bool takesIt = view.Item() && view.Item()->IsSynthesisReady;
    // Views that don't take part get null, which also removes a preview from before.
    view.SetSynthesisAcquireSkill(takesIt ? skill : nullptr);
  }
}
