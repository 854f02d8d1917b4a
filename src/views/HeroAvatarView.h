#pragma once

#include "engine/values/Ref.h"
#include "ui/lists/DynamicListView.h"

struct HeroAvatarDefinition;
enum class HeroAvatars : std::int32_t;

/// A portrait among others, from which the player chooses.
class HeroAvatarView : public ItemView<Ref<HeroAvatarDefinition>> {
 public:
  Bindable<HeroAvatars> AvatarId;  // Default without an item
  Bindable<bool> IsHighlightedAvatar;

  void Refresh() override;
  /// For the page that the view stands in, a HeroAvatarChoice.
  void HighlightAvatar();

 protected:
  void OnEnable() override;
};
