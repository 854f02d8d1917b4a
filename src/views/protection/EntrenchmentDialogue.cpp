/*
 * Runs the page where the player protects his city by a daily entrenchment, an immediate one or a
 * shield. Refresh turns the phases of the local player into flags for the buttons, and
 * ShowObstacles then puts into words why one can't be used. The buttons change no flags
 * themselves: they go through EntrenchmentState or open another dialog, and the page follows when
 * the player's state is updated. A task running beside this keeps the possible end time current,
 * since that moves on with the clock and without an event.
 */
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceAmount.h"
#include "engine/language/DateTime.h"
#include "engine/language/Format.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "enums/EntrenchmentPhaseTypes.h"
#include "enums/EntrenchmentTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "model/entities/EntrenchmentState.h"
#include "model/player/PlayerState.h"
#include "model/store/SpendGate.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContent.h"
#include "views/protection/EntrenchmentTimeDialogue.h"
#include "views/protection/EntrenchmentView.h"
#include "views/protection/ShieldWarningDialog.h"

namespace {

/// How the player protects his city: every day, at once, or by a shield. What is planned or runs
/// already is shown by an EntrenchmentView for each.
class EntrenchmentDialogue : public GuiPageContent {
 public:
  Bindable<TimeSpan> EntrenchmentTotalDuration, EntrenchmentInstantDuration;
  Bindable<ResourceAmount> InstantFortifyPrice;
  Bindable<bool> IsBusy;  // with a request; others are dropped meanwhile

  // What can be done, and so which buttons there are.
  Bindable<bool> IsEntrenchmentDailyTimeSetEnabled, IsEntrenchmentDailyTimeClearEnabled,
      IsEntrenchmentDailyPhaseCancelEnabled;
  // At most one of the two Enabled flags is set, depending on whether the player has an item. The
  // Interactable flag takes no account of items.
  Bindable<bool> IsEntrenchmentInstantActivationEnabled,  // with an item
      IsEntrenchmentInstantActivationPurchaseEnabled, IsEntrenchmentInstantActivationInteractable;
  Bindable<bool> IsShieldTimeSetEnabled, IsShieldTimeSetInteractable, IsShieldClearEnabled,
      IsShieldCancelEnabled;
  /// Why a button can't be used; empty where it can.
  Bindable<std::string> InstantObstacle, ShieldObstacle;
  Bindable<bool> HasInstantObstacle, HasShieldObstacle;

  /// Until when the city would be safe if it were entrenched now, where the player is.
  Bindable<DateTime> EntrenchmentInstantNextEndDate;
  Bindable<bool> IsEntrenchmentInstantNextEndingToday;

  void OnSetEntrenchmentTimeButtonPressed();
  void OnRemoveDailyEntrenchmentButtonPressed();
  void OnCancelEntrenchmentButtonPressed(bool isDaily);
  void OnActivateEntrenchmentButtonPressed();
  void OnPurchaseInstantFortifyButtonPressed();
  void OnActivateShieldButtonPressed();
  void OnClearShieldButtonPressed();
  void OnCancelShieldButtonPressed();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters&) override;
  // FollowTime never ends by itself, so it is stopped here; OnShow starts it again.
  void OnHide(const GuiPageParameters&) override { StopAllTasks(); }

 private:
  void ShowDurations();
  void Refresh();
  void ShowObstacles(const Player& me);
  Task FollowTime();
};

}  // namespace

MEMBERS(EntrenchmentDialogue, EntrenchmentTotalDuration, EntrenchmentInstantDuration,
        InstantFortifyPrice, IsBusy, IsEntrenchmentDailyTimeSetEnabled,
        IsEntrenchmentDailyTimeClearEnabled, IsEntrenchmentDailyPhaseCancelEnabled,
        IsEntrenchmentInstantActivationEnabled, IsEntrenchmentInstantActivationPurchaseEnabled,
        IsEntrenchmentInstantActivationInteractable, IsShieldTimeSetEnabled,
        IsShieldTimeSetInteractable, IsShieldClearEnabled, IsShieldCancelEnabled, InstantObstacle,
        ShieldObstacle, HasInstantObstacle, HasShieldObstacle, EntrenchmentInstantNextEndDate,
        IsEntrenchmentInstantNextEndingToday, OnSetEntrenchmentTimeButtonPressed,
        OnRemoveDailyEntrenchmentButtonPressed, OnCancelEntrenchmentButtonPressed,
        OnActivateEntrenchmentButtonPressed, OnPurchaseInstantFortifyButtonPressed,
        OnActivateShieldButtonPressed, OnClearShieldButtonPressed, OnCancelShieldButtonPressed)

namespace {

using enum Player::EntrenchmentDisplayTypes;
using enum EntrenchmentPhaseTypes;

// In seconds; the end time shown lags behind the clock by about this much at most.
constexpr double kSecondsBetweenLooks = 0.5;

EntrenchmentState& State() { return *EntrenchmentState::Instance; }

TimeSpan Setting(GlobalSettings setting) {
  return TimeSpan::FromSeconds(GameDefinitions::GlobalSettingAsInt(setting));
}

// The warning type only decides what the dialog is told. Whichever it is, the callback calls
// CancelShield and ignores its argument.
void AskBeforeEndingShield(ShieldWarningDialog::WarningType warning) {
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_shield_warning,
       ShieldWarningDialogParameters{
           .WarningType = warning, .Callback = {kNoOwner, [](bool) { State().CancelShield(); }}}});
}

}  // namespace

void EntrenchmentDialogue::OnEnable() {
  // Followed even while the page is closed, unlike the updates below.
  Listen(State().IsBusy, [this] { IsBusy = *State().IsBusy; });
  ListenWhileOpen(GameDefinitions::_onDefinitionsUpdated, &EntrenchmentDialogue::ShowDurations);
  ListenWhileOpen(PlayerState::_onUpdateMe, &EntrenchmentDialogue::Refresh);
  ListenWhileOpen(PlayerState::_onUpdatePlayerResources, &EntrenchmentDialogue::Refresh);
}

// Updates are followed only while the page is open, so all that may have changed since is read
// again here.
void EntrenchmentDialogue::OnShow(const GuiPageParameters&) {
  InstantFortifyPrice = EntrenchmentState::PriceAtOnce();
  ShowDurations();
  Refresh();
  StartTask(FollowTime());
}

void EntrenchmentDialogue::ShowDurations() {
  using enum GlobalSettings;
  // The bonus is added to the basic time: settings of 28800 and 3600 seconds show 9 hours.
  EntrenchmentTotalDuration =
      Setting(EntrenchmentDurationSeconds) + Setting(EntrenchmentBonusDurationSeconds);
  EntrenchmentInstantDuration = Setting(EntrenchmentEmergencyDurationSeconds);
}

void EntrenchmentDialogue::Refresh() {
  // Until the local player is known, the flags stay as they are.
  if (!PlayerState::me) return;
  const Player& me = *PlayerState::me;
  const EntrenchmentPhaseTypes daily = me.GetCurrentEntrenchmentPhaseType(Daily),
                               instant = me.GetCurrentEntrenchmentPhaseType(Instant),
                               shield = me.GetCurrentEntrenchmentPhaseType(Shield);
  const bool renews = me.IsEntrenchmentRenewing(Daily);
  // A daily plan can be set only while none renews, and removed only between its runs. If it
  // renews and is active, just the cancel button is there; when recovery begins, cancel gives way
  // to clear.
  IsEntrenchmentDailyTimeSetEnabled = !renews;
  IsEntrenchmentDailyTimeClearEnabled = renews && (daily == None || daily == Recovery);
  IsEntrenchmentDailyPhaseCancelEnabled = daily == Preparation || daily == Active;

  const bool hasItem = me.GetResourceCurrentAmount(Resources::InstantFortify) > 0;
  IsEntrenchmentInstantActivationEnabled = hasItem && instant != Active;
  IsEntrenchmentInstantActivationPurchaseEnabled = !hasItem && instant != Active;
  // Any protection that holds now blocks an immediate entrenchment, be it a shield or the daily
  // one, and so does the recovery from the last immediate one.
  IsEntrenchmentInstantActivationInteractable =
      !me.IsShielded() && !me.IsEntrenched() && instant != Recovery;

  const bool isScheduled = me.IsEntrenchmentScheduled(Shield);
  // A shield that is planned but hasn't begun is cleared; one that prepares or runs is cancelled.
  IsShieldClearEnabled = isScheduled && shield == None;
  IsShieldCancelEnabled = shield == Preparation || shield == Active;
  // In cooldown the button is there although the next line makes it unusable, which leaves room
  // for the obstacle that tells from when it works again. With a shield planned and no phase
  // begun, only the clear button is left.
  IsShieldTimeSetEnabled = shield == Cooldown || (!isScheduled && !IsShieldCancelEnabled);
  IsShieldTimeSetInteractable = !me.IsAllianceLord() && shield == None && instant != Active;
  // Comes last, because it reads IsShieldTimeSetEnabled.
  ShowObstacles(me);
}

// Gives one reason for each button, the first that applies. A shield goes before an entrenchment,
// and an alliance lord in cooldown reads the text for leaders, not a date. An immediate
// entrenchment that runs is no obstacle to itself, as its buttons are gone by then, but it does
// stand in the way of a shield.
void EntrenchmentDialogue::ShowObstacles(const Player& me) {
  const auto text = [](Strings id) { return StringTable::GetString(id); };
  const bool isInstant = me.IsEntrenchmentPhaseActive(Instant, Active);
  // While the city recovers from the last time, the dialog tells until when anyway.
  InstantObstacle = me.IsShielded()                   ? text(Strings::SHIELD_ALREADY)
                    : me.IsEntrenched() && !isInstant ? text(Strings::FORTIFY_ALREADY)
                                                      : "";
  ShieldObstacle = "";
  if (me.IsAllianceLord()) {
    ShieldObstacle = text(Strings::SHIELD_HELP_LEADER);
  } else if (me.IsEntrenchmentPhaseActive(Shield, Cooldown)) {
    const DateTime next = me.GetEntrenchmentPhaseEndTime(Shield, Cooldown);
    // The end of the cooldown is turned into the player's local time before it is put into the
    // text.
    ShieldObstacle = Format(text(Strings::SHIELD_AGAIN_FROM), next.ToLocalTime());
  } else if (isInstant) {
    ShieldObstacle = text(Strings::FORTIFY_ALREADY);
  }
  HasInstantObstacle = !InstantObstacle->empty();
  // A reason is shown only along with the button it explains.
  HasShieldObstacle = IsShieldTimeSetEnabled && !ShieldObstacle->empty();
}

Task EntrenchmentDialogue::FollowTime() {
  for (;;) {
    // Turned into local time before it is stored, so the test for today below works on the same
    // date that the player sees.
    EntrenchmentInstantNextEndDate = EntrenchmentState::NextEndAtOnce().ToLocalTime();
    IsEntrenchmentInstantNextEndingToday =
        EntrenchmentView::IsToday(*EntrenchmentInstantNextEndDate);
    co_await Seconds(kSecondsBetweenLooks);
  }
}

void EntrenchmentDialogue::OnSetEntrenchmentTimeButtonPressed() {
  // The callback uses nothing of this page, so it doesn't depend on the page being open when a
  // time is picked.
  EntrenchmentTimeDialogue::Show({.EntrenchmentType = EntrenchmentTypes::Daily,
                                  .OnStartDateSelectedCallback = {kNoOwner, [](DateTime start) {
                                                                    State().ScheduleDaily(start);
                                                                  }}});
}

void EntrenchmentDialogue::OnRemoveDailyEntrenchmentButtonPressed() { State().RemoveDaily(); }
void EntrenchmentDialogue::OnCancelEntrenchmentButtonPressed(bool isDaily) {
  State().Cancel(isDaily);
}
// The purchase below ends in the same call, but with true.
void EntrenchmentDialogue::OnActivateEntrenchmentButtonPressed() { State().EntrenchAtOnce(false); }

void EntrenchmentDialogue::OnPurchaseInstantFortifyButtonPressed() {
  // The entrenchment is requested in the callback, not here, so SpendGate can deal with the price
  // first.
  SpendGate::CanAffordOrPromptForGold({InstantFortifyPrice},
                                      StringTable::GetString(Strings::ENTRENCHMENT_TITLE),
                                      {kNoOwner, [] { State().EntrenchAtOnce(true); }});
}

void EntrenchmentDialogue::OnActivateShieldButtonPressed() {
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_use_shield});
}

void EntrenchmentDialogue::OnClearShieldButtonPressed() {
  AskBeforeEndingShield(ShieldWarningDialog::WarningType::Clear);
}

void EntrenchmentDialogue::OnCancelShieldButtonPressed() {
  using enum ShieldWarningDialog::WarningType;
  // A shield that still prepares gets the same warning as one that is only planned. Without a
  // known player the warning is the one for a running shield.
  const bool isPreparing =
      PlayerState::me && PlayerState::me->IsEntrenchmentPhaseActive(Shield, Preparation);
  AskBeforeEndingShield(isPreparing ? Clear : Cancel);
}
