#include "assets/BundleRegistry.h"
#include "definitions/HeroDefinitions.h"
#include "engine/animation/SkeletalAnimation.h"
#include "engine/assets/Sprite.h"
#include "engine/objects/Bindable.h"
#include "engine/widgets/Image.h"
#include "enums/HeroStates.h"

namespace {

/// Draws a hero large, and as he is: before his own ground, in prison, or fallen. A HeroView beside
/// it shows its hero here:
///
///   "HeroView": { "show": { "figure:HeroAvatarRender.Avatar": "HeroAvatar",
///                           "figure:HeroAvatarRender.State": "HeroState" } }
class HeroAvatarRender : public Component {
 public:
  Handle<Image> background;
  Handle<SkeletalAnimation> character;

  Bindable<Ref<HeroAvatarDefinition>> Avatar;
  Bindable<HeroStates> State;

 protected:
  void OnEnable() override;

 private:
  void Refresh();
};

}  // namespace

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
