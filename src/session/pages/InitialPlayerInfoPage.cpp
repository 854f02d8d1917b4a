#include "session/pages/InitialPlayerInfoPage.h"

#include "definitions/HeroDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/HeroAvatars.h"
#include "session/GameSequence.h"

MEMBERS(InitialPlayerInfoPage, InputValid, RequestingInitialData, RequestPlayerCreation)

void InitialPlayerInfoPage::OnEnable() {
  HeroAvatarChoice::OnEnable();
  Listen(HighlightedAvatar, [this](const Ref<HeroAvatarDefinition>& avatar) {
    InputValid = avatar && avatar->avatarId != HeroAvatars::Default;
  });
}

void InitialPlayerInfoPage::OnShow(const GuiPageParameters& parameters) {
  RequestingInitialData = false;
  HeroAvatarChoice::OnShow(parameters);
}

void InitialPlayerInfoPage::RequestPlayerCreation() {
  if (!InputValid || RequestingInitialData) return;
  RequestingInitialData = true;
  GameSequence::Instance->CreatePlayer(HighlightedAvatar.Value()->avatarId,
                                       {this, [this] { RequestingInitialData = false; }});
}
