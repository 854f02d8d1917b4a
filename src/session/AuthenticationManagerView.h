#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"

/// Shows binders who is signed in, how long it is until the next attempt, and what else he can do.
class AuthenticationManagerView : public Component {
 public:
  Bindable<std::string> AccountType, Username;
  Bindable<int> ConnectionCountdown;
  Bindable<std::string> NextAttempt;  // the same in words
  Bindable<bool> MayChooseWorld;

  void ChooseWorld();

 protected:
  void OnEnable() override;

 private:
  void Refresh();
};
