/*
 * Runs the page on which a start time is picked from wheels and hands the choice to the caller's
 * callback in UTC. OnShow keeps the callback, fills the wheels and starts a task that reads them
 * again and again to refresh the bindings. IsShield decides throughout whether the date wheels
 * take part or today's date is used. Confirming reads the wheels once more, closes the page and
 * then calls back.
 */
#include "views/protection/EntrenchmentTimeDialogue.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "engine/language/Format.h"
#include "engine/language/Notation.h"
#include "engine/objects/Members.h"
#include "enums/EntrenchmentTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Strings.h"
#include "model/entities/EntrenchmentState.h"
#include "net/ServerTime.h"
#include "ui/pages/DialogSystem.h"
#include "views/protection/TimeWheel.h"

MEMBERS(EntrenchmentTimeDialogue, minutes, hours, days, months, years, maxYears, IsShield,
        EntrenchmentTimeValid, ShieldTimeValid, ShieldTimeTooEarly, TimeIsInThePast, StartTime,
        EndTime, Duration, PreparationTime, OnConfirmButtonPressed)

namespace {

constexpr double kSecondsBetweenLooks = 0.25;
// Added to now plus the preparation time, so that a shield's first suggestion is not already too
// early when it is confirmed. At 12:00 with an hour of preparation the wheels open at 13:05.
constexpr TimeSpan kTimeToChoose{5 * TimeSpan::kMinute};

std::vector<std::string> Numbers(int from, int to) {
  std::vector<std::string> texts;
  for (int number = from; number <= to; ++number) texts.push_back(ToText(number, "D2"));
  return texts;
}

DateTime LocalNow() { return ServerTime::CurrentTime().ToLocalTime(); }

void ClosePage() {
  DialogSystem::CullPage(GuiPageIdentifier::s_dialog_set_time);
  DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_set_time);
}

}  // namespace

void EntrenchmentTimeDialogue::Show(const EntrenchmentTimeDialogParameters& parameters,
                                    const Callback<void()>& whenLoaded) {
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_set_time, parameters},
                         {.whenLoaded = {kNoOwner, [=] { whenLoaded(); }}});
}

void EntrenchmentTimeDialogue::OnShow(const GuiPageParameters& parameters) {
  const auto* given = parameters.As<EntrenchmentTimeDialogParameters>();
  if (!given) return ClosePage();
  onConfirmed_ = given->OnStartDateSelectedCallback;
  IsShield = given->EntrenchmentType == EntrenchmentTypes::Holiday;
  EntrenchmentTimeValid = !IsShield;
  ShieldTimeValid = ShieldTimeTooEarly = TimeIsInThePast = false;
  Duration = given->Duration;
  PreparationTime = TimeSpan::FromSeconds(
      GameDefinitions::GlobalSettingAsInt(GlobalSettings::EntrenchmentPreparationDurationSeconds));
  FillWheels(IsShield ? LocalNow() + *PreparationTime + kTimeToChoose : LocalNow());
  StartTask(FollowWheels());
}

// The wheels are not filled again, so what was chosen before the page was hidden stays; only the
// task that OnHide stopped is started anew.
void EntrenchmentTimeDialogue::OnReturn(const GuiPageParameters&) { StartTask(FollowWheels()); }

void EntrenchmentTimeDialogue::OnHide(const GuiPageParameters&) { StopAllTasks(); }

void EntrenchmentTimeDialogue::FillWheels(DateTime first) {
  // Kept as long as the wheels stand, since the year wheel's entries are offsets from it.
  today_ = LocalNow();
  minutes->Fill(Numbers(0, 59), first.TimeOfDay().Minutes());
  hours->Fill(Numbers(0, 23), first.TimeOfDay().Hours());
  if (!IsShield) return;
  // Entries count from 0 but days and months from 1, so the 15th is entry 14.
  days->Fill(Numbers(1, 31), first.Day() - 1);
  months->Fill(Notation::ofPlayer.months, first.Month() - 1);
  std::vector<std::string> yearTexts;
  for (int i = 0; i < maxYears; ++i) yearTexts.push_back(std::to_string(today_.Year() + i));
  years->Fill(yearTexts, first.Year() - today_.Year());
}

DateTime EntrenchmentTimeDialogue::GetSelectedDateUTC() const {
  const int year = today_.Year() + (IsShield ? years->Chosen() : 0);
  const int month = IsShield ? months->Chosen() + 1 : today_.Month();
  const int day = IsShield ? days->Chosen() + 1 : today_.Day();
  // The day wheel holds 31 days whatever the month, so 31 chosen with February becomes 28, or 29
  // in a leap year.
  return DateTime::Of(year, month, std::min(day, DateTime::DaysInMonth(year, month)),
                      hours->Chosen(), minutes->Chosen(), 0, DateTime::Kind::Local)
      .ToUniversalTime();
}

Task EntrenchmentTimeDialogue::FollowWheels() {
  for (;;) {
    UpdateDateBindings();
    co_await Seconds(kSecondsBetweenLooks);
  }
}

void EntrenchmentTimeDialogue::UpdateDateBindings() {
  const DateTime chosen = GetSelectedDateUTC();
  StartTime = chosen.ToLocalTime();
  if (!IsShield) return;
  using enum EntrenchmentState::ShieldStart;
  const EntrenchmentState::ShieldStart start = EntrenchmentState::CheckShieldStart(chosen);
  // Added in UTC, so the shield's length holds even when local clocks change in between.
  EndTime = (chosen + *Duration).ToLocalTime();
  TimeIsInThePast = start == InThePast;
  ShieldTimeTooEarly = start == TooEarly;
  ShieldTimeValid = start == Valid;
  days->SetValid(DateTime::DaysInMonth(today_.Year() + years->Chosen(), months->Chosen() + 1));
}

void EntrenchmentTimeDialogue::OnConfirmButtonPressed() {
  const DateTime chosen = GetSelectedDateUTC();
  // Emptied before the call, so one showing passes on one choice at most.
  const Callback<void(DateTime)> confirmed = std::exchange(onConfirmed_, {});
  ClosePage();
  confirmed(chosen);
}
