// The player sees something, and the tutorial goes on by itself.
#include "assets/BundleRegistry.h"
#include "definitions/GameDefinitions.h"
#include "definitions/QuestDefinitions.h"
#include "diagnostics/VNOutput.h"
#include "engine/animation/Animator.h"
#include "engine/language/CRCUtils.h"
#include "engine/language/Format.h"
#include "enums/Entities.h"
#include "enums/FTUECommandTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/NotificationTypes.h"
#include "enums/Strings.h"
#include "model/entities/EntityState.h"
#include "model/notifications/ToastSystem.h"
#include "model/quests/Quest.h"
#include "squads/synthesis/SynthesisPanel.h"
#include "tutorial/FTUEGuidedPhase.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/GuidedProcess.h"
#include "tutorial/guide/FTUEDataDialog.h"
#include "tutorial/guide/GuideObjects.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GlobalSpinner.h"
#include "ui/pages/GuiPageLoader.h"

namespace {

// Shows the player highlights, animations, a prefab, a blocking spinner, toasts or a dialog,
// without waiting for a touch. A missing animator, prefab or synthesis page throws, while an
// unknown quest or dialog is only logged and its step skipped. What outlasts its step is ended
// elsewhere: an own spinner by EndOwnSpinner at clean-up, the fake toast at the manager's OnLeave.
// The spinner steps share the flag spins, which keeps the clean-up from ending a spinner that
// others have begun.
Task ShowUIElement(GuidedProcess& step) {
  step.ReportElement();
  co_await step.WaitForSceneElement();
  step.Guide().ShowElement(step.instruction.sceneElementName);
  co_await step.Pause();
}

Task RemoveButtonHighlight(GuidedProcess& step) {
  step.Guide().RemoveButtonHighlight();
  // One frame is enough here; the command's pause isn't used.
  co_await NextFrame();
}

Task PlayAnimator(GuidedProcess& step) {
  step.ReportElement();
  // The first name is the element with the animator, the second the state to play.
  const std::vector<std::string> names = step.Names(2);
  co_await step.WaitForSceneElement(names[0]);
  Animator& animator = step.Needed<Animator>(names[0] + " animator missing.");
  // An animator already in that state isn't started again, and the step ends without its pause.
  if (animator.State().name == names[1]) co_return;
  animator.Play(names[1]);
  co_await step.Pause();
}

/// Stays as long as the cover.
Task InstantiatePrefab(GuidedProcess& step) {
  step.ReportElement();
  const std::string& name = step.instruction.sceneElementName;
  // The bundles know the asset by a number made from its name, so the command must give the very
  // name the number was made from.
  const auto prefab = BundleRegistry::LoadAsset<SceneObject>(CRCUtils::GenerateInt(name));
  if (!prefab) throw std::runtime_error(name + " prefab missing.");
  // The copy hangs under the guide's transform and so shares its fate. It is switched on in case
  // the prefab itself is inactive.
  SceneObject::Clone(*prefab, step.Guide().GetTransform()).SetActive(true);
  co_await step.Pause();
}

/// With the two cards on the synthesis page.
Task ShowFusionAnimation(GuidedProcess& step) {
  // The page must be loaded already, as this step doesn't open it. A missing page and a page
  // without the panel give the same error.
  const auto page = GuiPageLoader::GetLoadedPage(GuiPageIdentifier::s_menu_card_inventory_page);
  const auto panel = page ? page->Object().GetInChildren<SynthesisPanel>() : nullptr;
  if (!panel) throw std::runtime_error("Synthesis page missing.");
  panel->ShowFakeAnimation();
  co_await step.Pause();
}

// Spinners.

Global<bool> spins;  // one that a step has begun and none has ended

void EndOwnSpinner() {
  // Show, hide and show again within one phase queue this twice: the first call ends the spinner
  // and clears the flag, the second returns here.
  if (!spins) return;
  spins = false;
  GlobalSpinner::EndSpinnerBlocking();
}

Task ShowGlobalSpinner(GuidedProcess& step) {
  // Where a spinner already blocks, none is added and the flag stays as it is, so a spinner of
  // others outlives the clean-up.
  if (!GlobalSpinner::HasBlockingSpinner()) {
    GlobalSpinner::BeginSpinnerBlocking();
    spins = true;
    step.processor.OnCleanUp += EndOwnSpinner;
  }
  co_await step.Pause();
}

/// Also one that others have begun.
Task HideGlobalSpinner(GuidedProcess& step) {
  if (GlobalSpinner::HasBlockingSpinner()) GlobalSpinner::EndSpinnerBlocking();
  // Cleared even if nothing was spinning. Otherwise the clean-up could end a spinner that somebody
  // else has begun since.
  spins = false;
  co_await step.Pause();
}

// News.

/// Stays until the tutorial is over.
Task ShowFakeToast(GuidedProcess& step) {
  step.ReportElement();
  // Emptied first, so that no toast still waiting in the queue comes before this one.
  ToastSystem::ClearToastQueue();
  const Ref<ToastMessage> toast =
      ToastSystem::QueueToast({.Type = NotificationTypes::TileBattleVictory,
                               .Title = step.instruction.LocalisedString(),
                               .StayOnscreen = true});
  // The callback holds its own reference to the toast, which therefore still exists when the
  // tutorial is left, long after this step.
  FTUEManager::Instance->OnLeave += {kNoOwner, [toast] { toast->StayOnscreen = false; }};
  co_await step.Pause();
}

Task ShowQuestReward(GuidedProcess& step) {
  const Ref<QuestDefinition> quest = GameDefinitions::Quests[step.instruction.questType];
  // The reward is only for show, so an unknown quest is logged and the tutorial goes on without a
  // pause.
  if (!quest) {
    VNOutput::LogError(
        Format("No quest {0} to show the reward of", int(step.instruction.questType)));
    co_return;
  }
  // Rewards depend on the castle's level; with several castles the highest counts.
  const int castleLevel = EntityState::Instance->HighestEntityLevel(Entities::Castle);
  ToastMessage toast{.Type = NotificationTypes::GenericOnline,
                     .Title = Strings::TOAST_QUEST_REWARD_RECIEVED,
                     .Message = Strings::TOAST_QUEST_REWARD_RECIEVED};
  // Filled in before the toast is queued, one resource for each reward of the quest.
  for (const Server::QuestRewardDefinition& reward : quest->rewards) {
    toast.Resources.push_back(Quest::RewardAt(castleLevel, reward));
  }
  ToastSystem::QueueToast(toast);
  co_await step.Pause();
}

// A dialog.

Task OpenFTUEDialog(GuidedProcess& step) {
  const FTUEDialogData dialog = step.instruction.fTUEDialogData;
  // Checked before the dialog is shown, so that it never opens for data without a definition.
  if (!GameDefinitions::FTUEDialogDataDefinitions[dialog]) {
    VNOutput::LogError(Format("No tutorial dialog {0}", int(dialog)));
    co_return;
  }
  constexpr GuiPageIdentifier kPage = GuiPageIdentifier::s_dialog_ftue;
  DialogSystem::ShowPage(
      {kPage, FTUEDataDialogParameters{dialog, step.instruction.LocalisedString()}});
  // The dialog may be closed before it has loaded. Without the second condition the step would
  // then wait for ever.
  co_await Until([] { return GuiPageLoader::IsLoaded(kPage) || !DialogSystem::PageIsOpen(kPage); });
  co_await step.Pause();
}

const GuidedSteps kSteps{{FTUECommandTypes::ShowUIElement, ShowUIElement},
                         {FTUECommandTypes::RemoveButtonHighlight, RemoveButtonHighlight},
                         {FTUECommandTypes::PlayAnimator, PlayAnimator},
                         {FTUECommandTypes::InstantiatePrefab, InstantiatePrefab},
                         {FTUECommandTypes::ShowFusionAnimation, ShowFusionAnimation},
                         {FTUECommandTypes::ShowGlobalSpinner, ShowGlobalSpinner},
                         {FTUECommandTypes::HideGlobalSpinner, HideGlobalSpinner},
                         {FTUECommandTypes::ShowFakeToast, ShowFakeToast},
                         {FTUECommandTypes::ShowQuestReward, ShowQuestReward},
                         {FTUECommandTypes::OpenFTUEDialog, OpenFTUEDialog}};

}  // namespace
