/*
 * Keeps the skill that the page was opened with, and on request offers to bookmark it by its
 * entity's type and name.
 */
#include "views/skills/SkillInfoPage.h"

#include "definitions/EntityDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/LabelTypes.h"
#include "model/cards/SkillInfoParameters.h"
#include "model/entities/Entity.h"
#include "model/map/BookmarkDataType.h"
#include "model/map/BookmarkState.h"

MEMBERS(SkillInfoPage, Skill, BookmarkSkill)

void SkillInfoPage::OnShow(const GuiPageParameters& parameters) {
  const auto* given = parameters.As<SkillInfoParameters>();
  // If no skill is given, the one from before stays.
  if (given && given->Skill) Skill = given->Skill;
}

void SkillInfoPage::BookmarkSkill() {
  const Ref<Entity> skill = *Skill ? Skill.Value()->Entity() : nullptr;
  // An empty page, or a skill without an entity, has nothing to bookmark.
  if (!skill) return;
  BookmarkState::Instance->PromptAddBookmark(
      New<BookmarkDataTypeSkill>(skill->Type),
      definitions::GetString(skill->Definition()->Labels, LabelTypes::Name));
}
