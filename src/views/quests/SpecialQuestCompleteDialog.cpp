/*
 * Fills two dialogs from the same parameters: the completed quest with its picture, and in the
 * castle dialog also an entity made from the quest's condition. With parameters of another kind,
 * both leave their fields as they are.
 */
#include "views/quests/SpecialQuestCompleteDialog.h"

#include "definitions/QuestDefinitions.h"
#include "engine/assets/Sprite.h"
#include "engine/objects/Members.h"
#include "enums/ImageTypes.h"
#include "model/entities/Entity.h"
#include "model/quests/QuestCompleteDialogParameters.h"

MEMBERS(SpecialQuestCompleteDialog, Quest, QuestIcon)
MEMBERS(CastleLevelUpDialog, Entity)

namespace {

/// Its own, or that of its kind.
std::int32_t PictureOf(const Quest& quest) {
  // 0 stands for no picture. The category's icon is used only if the quest has none and a category
  // exists; with neither, the result is 0.
  const std::int32_t own = quest.Definition()->Images[ImageTypes::Main];
  const Ref<QuestCategoryDefinition> kind = quest.CategoryDefinition();
  return own != 0 || !kind ? own : kind->Images[ImageTypes::Icon];
}

}  // namespace

void SpecialQuestCompleteDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* shown = parameters.As<QuestCompleteDialogParameters>();
  if (!shown) return;
  Quest = shown->Quest;
  QuestIcon.SetCRC(PictureOf(*shown->Quest));
}

void CastleLevelUpDialog::OnShow(const GuiPageParameters& parameters) {
  SpecialQuestCompleteDialog::OnShow(parameters);
  const auto* shown = parameters.As<QuestCompleteDialogParameters>();
  if (!shown) return;
  const Server::Prerequisite& condition = *shown->Quest->Definition()->condition;
  // A new entity made for the dialog: a condition that asks for level 5 shows level 4.
  Entity = New<::Entity>(condition.entityType, condition.level - 1);
}
