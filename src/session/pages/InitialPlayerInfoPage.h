#pragma once

#include "session/pages/HeroAvatarChoice.h"

/// Where a new player chooses what he looks like. With that the server makes him, and the game is
/// entered.
class InitialPlayerInfoPage : public HeroAvatarChoice {
 public:
  Bindable<bool> InputValid;
  Bindable<bool> RequestingInitialData;

  void RequestPlayerCreation();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }
};
