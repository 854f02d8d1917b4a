#pragma once

#include "engine/language/DateTime.h"
#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

class TimeWheel;
enum class EntrenchmentTypes : std::int32_t;

/// For s_dialog_set_time.
struct EntrenchmentTimeDialogParameters {
  EntrenchmentTypes EntrenchmentType{};                  // Daily or Holiday
  Callback<void(DateTime)> OnStartDateSelectedCallback;  // in UTC
  TimeSpan Duration{};                                   // of the shield
  bool operator==(const EntrenchmentTimeDialogParameters&) const { return false; }
};

/// Lets the player choose when his protection starts: a time of day, or a day and time for a
/// shield.
class EntrenchmentTimeDialogue : public GuiPageContent {
 public:
  static void Show(const EntrenchmentTimeDialogParameters& parameters,
                   const Callback<void()>& whenLoaded = {});

  Handle<TimeWheel> minutes, hours;
  Handle<TimeWheel> days, months, years;  ///< for a shield only
  int maxYears = 10;

  Bindable<bool> IsShield;
  // Whether the chosen time can be confirmed, and why not.
  Bindable<bool> EntrenchmentTimeValid, ShieldTimeValid, ShieldTimeTooEarly, TimeIsInThePast;
  Bindable<DateTime> StartTime, EndTime;  // where the player is
  Bindable<TimeSpan> Duration, PreparationTime;

  void OnConfirmButtonPressed();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters& parameters) override;
  void OnHide(const GuiPageParameters& parameters) override;

 private:
  void FillWheels(DateTime first);
  DateTime GetSelectedDateUTC() const;
  Task FollowWheels();
  void UpdateDateBindings();

  Callback<void(DateTime)> onConfirmed_;
  DateTime today_;  // where the player is, when the wheels were filled
};
