#pragma once

#include "definitions/HeroDefinitions.h"
#include "ui/lists/DynamicListView.h"

/// A portrait among others, from which the player chooses.
class HeroAvatarView : public ItemView<Ref<HeroAvatarDefinition>> {
 public:
  Bindable<HeroAvatars> AvatarId;      ///< Default without an item
  Bindable<bool> IsHighlightedAvatar;  ///< on the page that the view stands in
  Bindable<bool> IsPlayerAvatar, CanSelect;
  Bindable<bool> HasPlayerSelectedAvatar;     ///< his first choice is free
  Bindable<ResourceAmount> ChangeAvatarCost;  ///< of Nothing where it is free

  void Refresh() override;
  /// For the page that the view stands in, a HeroAvatarChoice.
  void HighlightAvatar();
  /// Pays for it, and closes the choice once the hero has it.
  void SelectAvatar();

  /// A portrait's pictures in that state, or those of a free hero where there are no others.
  static ImageMap PicturesOf(const HeroAvatarDefinition& avatar, HeroStates state);

 protected:
  void OnEnable() override;

 private:
  void ShowHighlight();
};
