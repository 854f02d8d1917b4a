#include "views/heroes/HeroAvatarRender.h"

#include "assets/BundleRegistry.h"
#include "definitions/HeroDefinitions.h"
#include "engine/assets/Sprite.h"
#include "enums/HeroStates.h"

MEMBERS(HeroAvatarRender, background, character, Avatar, State)

void HeroAvatarRender::OnEnable() { Listen(std::tie(Avatar, State), &HeroAvatarRender::Refresh); }

void HeroAvatarRender::Refresh() {
  const Ref<HeroAvatarDefinition>& avatar = Avatar;
  if (!avatar) return;
  const bool isCaptive = State == HeroStates::Captured;
  const bool isDead = State == HeroStates::Sacrificed || State == HeroStates::Resurrecting;
  if (background) {
    background->Object().SetActive(!isDead);
    background->sprite = BundleRegistry::LoadAsset<Sprite>(
        avatar->AvatarBackgrounds[isCaptive ? HeroStates::Captured : HeroStates::Free]);
  }
  if (!character) return;
  const Handle<Skeleton> figure = BundleRegistry::LoadAsset<Skeleton>(
      avatar->Avatars[isDead ? HeroStates::Sacrificed : HeroStates::Free]);
  // One whose bundle is still on its way leaves the former figure.
  if (figure && figure != *character->skeleton) character->skeleton = figure;
  const char* animation = isCaptive ? "Captured" : "Idle";
  if (character->animation != animation) character->Play(animation);
}
