#include "core/CoroutineUtils.h"
#include "core/DictionaryExtensions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "enums/EntrenchmentTypes.h"
#include "enums/FTUETypes.h"
#include "enums/GuiPageIdentifier.h"
#include "model/entities/EntrenchmentState.h"
#include "model/player/PlayerState.h"
#include "model/store/StoreBundleState.h"
#include "protocol/Entrenchment.h"
#include "ui/pages/DialogSystem.h"
#include "views/protection/EntrenchmentTimeDialogue.h"
#include "views/protection/ShieldWarningDialog.h"
#include "views/spending/ConsumableItemView.h"

namespace {

/// A shield that the player has or can buy. He says when it starts.
class EntrenchmentShieldView : public ConsumableItemView {
 protected:
  PlayerOrder UseOrder() const override {
    return PlayerOrder::Of<Server::RequestScheduledHolidayShield>();
  }
  Use HowToUse() const override;
};

/// All shields that there are, also those that no bundle sells.
class EntrenchmentShieldListView : public ConsumableItemListView {
 protected:
  void OnEnable() override;
  bool IncludeItem(const Ref<ResourceDefinition>& item) override { return ShowsClassOf(*item); }
};

}  // namespace

MEMBERS(EntrenchmentShieldView)
MEMBERS(EntrenchmentShieldListView)

namespace {

void Schedule(Resources shield, DateTime start, bool completesTutorial) {
  EntrenchmentState::Instance->ScheduleShield(shield, start, completesTutorial);
}

/// Who plans his first shields is told what they mean, until he wants to hear it no more.
void OnStartChosen(Resources shield, DateTime start, TimeSpan duration) {
  const Ref<Player>& me = PlayerState::me;
  if (!me || me->HasCompletedTutorial(FTUETypes::HolidayShield)) {
    return Schedule(shield, start, false);
  }
  const ShieldWarningDialogParameters warning{
      .WarningType = ShieldWarningDialog::WarningType::Activate,
      .Callback = {kNoOwner, [=](bool dontShowAgain) { Schedule(shield, start, dontShowAgain); }},
      .StartDate = start,
      .Duration = duration};
  CoroutineUtils::OnNextFrame(
      {kNoOwner, [=] {
         DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_shield_warning, warning});
       }});
}

}  // namespace

/// The player chooses when it begins, and only then is it used.
EntrenchmentShieldView::Use EntrenchmentShieldView::HowToUse() const {
  return {kNoOwner, [](Resources shield, int) {
            const TimeSpan duration = ResourceEffectDefinition::TimeOf(shield);
            const auto chosen = [=](DateTime start) { OnStartChosen(shield, start, duration); };
            EntrenchmentTimeDialogue::Show(
                {.EntrenchmentType = EntrenchmentTypes::Holiday,
                 .OnStartDateSelectedCallback = {kNoOwner, chosen},
                 .Duration = duration},
                // The choice of shields does not come back after it.
                {kNoOwner, [] { DialogSystem::CullPage(GuiPageIdentifier::s_dialog_use_shield); }});
          }};
}

void EntrenchmentShieldListView::OnEnable() {
  ConsumableItemListView::OnEnable();
  SetItems(GetValues(GameDefinitions::Resources));
}
