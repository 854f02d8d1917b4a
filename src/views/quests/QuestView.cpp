/*
 * Copies a quest and its definition into bindable fields and carries out what its buttons ask.
 * Refresh does the copying, and runs again when this quest is marked seen or when the player's VIP
 * state or own data update, since whether a reward may be collected can change with them.
 * ClaimReward and ShowMe look at the quest itself, not at the bound flags, so they don't depend on
 * the last Refresh. The list view passes the selection of each view it adds on to its one onSelect
 * event.
 */
#include "views/quests/QuestView.h"

#include "definitions/QuestDefinitions.h"
#include "engine/language/CRCUtils.h"
#include "enums/ImageTypes.h"
#include "enums/LabelTypes.h"
#include "enums/QuestCategories.h"
#include "enums/QuestSets.h"
#include "model/player/PlayerState.h"
#include "model/quests/QuestSetRules.h"
#include "model/quests/QuestState.h"
#include "model/tutorial/TutorialStart.h"
#include "net/AckStatus.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/RefusalMessage.h"
#include "ui/pages/TutorialFacts.h"
#include "views/quests/QuestNavigation.h"

MEMBERS(QuestView, QuestID, Priority, Target, Progress, ProgressAmount, Condition, Category,
        Rewards, Completed, Claimed, Recommended, IsNew, AllowedToCollect, CanClaim, CanShowMe,
        LacksVip, LacksAlliance, IsSelected, SelectQuest, ClaimReward, ShowMe)
MEMBERS(QuestListView, onSelect)

namespace {

// The picture's name is turned into the number that SetCRC takes. A category without a case of its
// own gets the "quest_other" picture.
std::int32_t IconOf(QuestCategories category) {
  switch (category) {
    using enum QuestCategories;
    case City:
      return CRCUtils::GenerateInt("quest_city");
    case Map:
      return CRCUtils::GenerateInt("quest_map");
    case Monster:
      return CRCUtils::GenerateInt("quest_monster");
    case Research:
      return CRCUtils::GenerateInt("quest_research");
    case Combat:
      return CRCUtils::GenerateInt("quest_combat");
    default:
      return CRCUtils::GenerateInt("quest_other");
  }
}

}  // namespace

void QuestView::OnEnable() {
  NetworkItemView::OnEnable();
  Listen(QuestState::QuestMarkedSeen, &QuestView::OnQuestMarkedSeen);
  // Some rewards are for VIPs, or for members of an alliance.
  Listen(PlayerState::_onVipStateUpdated, &QuestView::Refresh);
  Listen(PlayerState::_onUpdateMe, &QuestView::Refresh);
}

// The event comes for whichever quest was marked, so the ids are compared and only a view that
// shows this one refreshes.
void QuestView::OnQuestMarkedSeen(const Ref<Quest>& quest) {
  if (quest->QuestID == QuestID) Refresh();
}

/// Not every quest has all texts and pictures.
void QuestView::OnItemChanged() {
  // Refresh sets the icon and the sub-description only where the quest has them. Without clearing,
  // a view that is given another quest would keep those of the one before.
  BindingUtils::ClearValues(Labels);
  BindingUtils::ClearValues(Images);
}

void QuestView::Refresh() {
  NetworkItemView::Refresh();
  const Ref<Quest> quest = Item();
  // Without a quest only the rewards are emptied; the other fields keep their last values.
  if (!quest) return Rewards.SetListValue({});
  const QuestDefinition& definition = *quest->Definition();
  QuestID = quest->QuestID;
  Priority = definition.priority;
  Target = quest->Target;
  Progress = quest->Progress;
  ProgressAmount = quest->Fraction();
  Condition = *definition.condition;
  Category = definition.category;
  Rewards.SetListValue(quest->CalculateRewards());
  Completed = quest->Completed;
  Claimed = quest->Claimed;
  Recommended = quest->Recommended;
  IsNew = QuestState::Instance->IsNew(quest->QuestID);
  AllowedToCollect = QuestSetRules::AllowedToCollect(quest->Set());
  CanClaim = Completed && !Claimed && AllowedToCollect;
  // A finished, unclaimed quest is either claimable or withheld, never both. One of the Vip set
  // that may not be collected gives CanClaim false, LacksVip true and LacksAlliance false; one
  // withheld in a set other than these two sets neither reason.
  const bool isWithheld = Completed && !Claimed && !AllowedToCollect;
  LacksVip = isWithheld && quest->Set() == QuestSets::Vip;
  LacksAlliance = isWithheld && quest->Set() == QuestSets::Alliance;
  CanShowMe = !Completed && (TutorialStart::ValidateFTUEType(definition.fTUETypes) ||
                             QuestNavigation::HasPlace(*definition.condition));

  PopulateLabels(definition.Labels);
  if (const auto category = quest->CategoryDefinition()) {
    PopulateImages(category->Images);
    Labels[LabelTypes::SubDescription] = definitions::GetString(category->Labels, LabelTypes::Name);
  }
  // Comes after PopulateImages, so that the quest's own category icon replaces one that the
  // category's images may have brought.
  if (definition.categoryIcon != QuestCategories()) {
    Images[ImageTypes::Icon].SetCRC(IconOf(definition.categoryIcon));
  }
}

void QuestView::SelectQuest() {
  if (Item()) _onSelected(Item());
}

void QuestView::ClaimReward() {
  const Ref<Quest> quest = Item();
  if (!quest || !quest->Completed || quest->Claimed) return;
  // While an earlier claim for this quest is still open, another touch sends nothing.
  if (QuestState::ClaimOf(*quest).IsOpen()) return;
  // Keeps the id and looks the quest up when called, so it judges the state at that time and not
  // at the touch. A quest that is no longer found counts as claimed.
  const auto isClaimed = [id = quest->QuestID] {
    const Ref<Quest> now = QuestState::Instance->FindQuestById(id);
    return !now || now->Claimed;
  };
  QuestState::Instance->ClaimReward(*quest, RefusalMessage::Unless({kNoOwner, isClaimed}));
}

void QuestView::ShowMe() {
  const Ref<Quest> quest = Item();
  if (!quest) return;
  const QuestDefinition& definition = *quest->Definition();
  const FTUETypes tutorial = definition.fTUETypes;
  // A tutorial that starts takes over: the dialog is then not closed here and no navigation
  // follows. If it doesn't start, the quest's condition leads the way.
  if (tutorial != FTUETypes() && TutorialFacts::Start(tutorial)) return;
  const Handle<GuiPage> page = Object().GetInParents<GuiPage>();
  if (page && page->Type() == PageType::Dialog) DialogSystem::CloseCurrentPage(page->Identifier());
  QuestNavigation::ShowMe(*definition.condition, {}, quest->QuestID);
}

void QuestListView::ViewAdded(QuestView& view) {
  view._onSelected += {this, [this](const Ref<Quest>& quest) { onSelect(quest); }};
}
