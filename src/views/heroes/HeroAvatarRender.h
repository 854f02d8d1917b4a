#pragma once

#include "engine/animation/SkeletalAnimation.h"
#include "engine/objects/Bindable.h"
#include "engine/widgets/Image.h"

struct HeroAvatarDefinition;
enum class HeroStates : std::int32_t;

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
