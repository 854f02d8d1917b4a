#pragma once

#include "session/pages/HeroAvatarChoice.h"

/// Lets the player give his hero another portrait. Its HeroAvatarViews choose and pay.
class AvatarSelectDialog : public HeroAvatarChoice {
 public:
  Bindable<bool> PlayerStateIsRequesting;

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }
};
