#include "definitions/HeroDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/HeroAvatars.h"
#include "session/GameSequence.h"
#include "session/WorldServerManager.h"
#include "session/pages/HeroAvatarChoice.h"

namespace {

/// Where a new player chooses what he looks like. With that the server makes him, and the game is
/// entered.
class InitialPlayerInfoPage : public HeroAvatarChoice {
 public:
  Bindable<bool> InputValid;
  Bindable<bool> RequestingInitialData;
  Bindable<bool> MayChooseWorld;  // where there is only one, another account may have a city

  void RequestPlayerCreation();
  /// He may have a player elsewhere.
  void LeaveForWorlds() { GameSequence::Instance->LeaveForWorlds(); }

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }
};

}  // namespace

MEMBERS(InitialPlayerInfoPage, InputValid, RequestingInitialData, MayChooseWorld,
        RequestPlayerCreation, LeaveForWorlds)

void InitialPlayerInfoPage::OnEnable() {
  HeroAvatarChoice::OnEnable();
  Listen(HighlightedAvatar, [this](const Ref<HeroAvatarDefinition>& avatar) {
    InputValid = avatar && avatar->avatarId != HeroAvatars::Default;
  });
}

void InitialPlayerInfoPage::OnShow(const GuiPageParameters& parameters) {
  RequestingInitialData = false;
  MayChooseWorld = WorldServerManager::MayBeElsewhere();
  HeroAvatarChoice::OnShow(parameters);
}

void InitialPlayerInfoPage::RequestPlayerCreation() {
  if (!InputValid || RequestingInitialData) return;
  RequestingInitialData = true;
  GameSequence::Instance->CreatePlayer(HighlightedAvatar.Value()->avatarId,
                                       {this, [this] { RequestingInitialData = false; }});
}
