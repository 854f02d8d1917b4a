#pragma once

#include "engine/language/TimeSpan.h"
#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

/// Tells the player that the days on which he missed to log in don't count against him this once.
class VipProtectionDialog : public GuiPageContent {
 public:
  Bindable<int> CurrentXpPerDay;
  Bindable<TimeSpan> TimeSinceLastLogin;  ///< whole days once it is more than one

 protected:
  void OnShow(const GuiPageParameters&) override;
};
