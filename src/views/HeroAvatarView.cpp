/*
 * Shows a portrait and shares the highlight with other views through the HeroAvatarChoice above
 * them. HighlightAvatar writes the item there, and every listening view compares it with its own,
 * so choosing one clears the others without their knowing each other.
 */
#include "views/HeroAvatarView.h"

#include "definitions/HeroDefinitions.h"
#include "engine/assets/Sprite.h"
#include "engine/objects/SceneObject.h"
#include "enums/HeroAvatars.h"
#include "enums/HeroStates.h"
#include "enums/ImageTypes.h"
#include "session/pages/HeroAvatarChoice.h"

MEMBERS(HeroAvatarView, AvatarId, IsHighlightedAvatar, HighlightAvatar)
LIST(HeroAvatarListView, HeroAvatarView)

void HeroAvatarView::OnEnable() {
  ItemView::OnEnable();
  const Handle<HeroAvatarChoice> choice = Object().GetInParents<HeroAvatarChoice>();
  if (!choice) return;
  Listen(choice->HighlightedAvatar, [this](const Ref<HeroAvatarDefinition>& avatar) {
    // The item is read at each change, so a view that has been given another one compares
    // correctly. The first test keeps an empty view dark when the highlighted avatar is null too.
    IsHighlightedAvatar = Item() && avatar == Item();
  });
}

void HeroAvatarView::Refresh() {
  ItemView::Refresh();
  // Set before the early return, so that an empty view does not keep the previous id.
  AvatarId = Item() ? Item()->avatarId : HeroAvatars::Default;
  if (!Item()) return;
  ImageMap portrait;
  portrait.Set(ImageTypes::Thumb, Item()->AvatarThumbs[HeroStates::Free]);
  portrait.Set(ImageTypes::Main, Item()->Avatars[HeroStates::Free]);
  portrait.Set(ImageTypes::Background, Item()->AvatarBackgrounds[HeroStates::Free]);
  PopulateImages(portrait);
}

void HeroAvatarView::HighlightAvatar() {
  const Handle<HeroAvatarChoice> choice = Object().GetInParents<HeroAvatarChoice>();
  if (choice) choice->HighlightedAvatar = Item();
}
