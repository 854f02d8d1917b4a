/*
 * Fills one portrait of the choice and acts on its clicks. Refresh derives the flags and the price
 * from the item and the local player, and SelectAvatar relies on those fields, so a click goes by
 * what the last Refresh found. The highlight is not kept in the portrait but in the
 * HeroAvatarChoice above it: HighlightAvatar writes it there, and ShowHighlight, called on its
 * change, compares it with the own item.
 */
#include "views/heroes/HeroAvatarView.h"

#include "definitions/GameDefinitions.h"
#include "definitions/StoreDefinitions.h"
#include "engine/assets/Sprite.h"
#include "engine/objects/SceneObject.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/HeroAvatars.h"
#include "enums/HeroStates.h"
#include "enums/ImageTypes.h"
#include "enums/StoreItems.h"
#include "enums/Strings.h"
#include "model/heroes/HeroInfo.h"
#include "model/player/PlayerState.h"
#include "model/store/SpendGate.h"
#include "net/AckStatus.h"
#include "session/pages/HeroAvatarChoice.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(HeroAvatarView, IsHighlightedAvatar, CanSelect, HasPlayerSelectedAvatar, ChangeAvatarCost,
        HighlightAvatar, SelectAvatar)
LIST(HeroAvatarListView, HeroAvatarView)

void HeroAvatarView::OnEnable() {
  ItemView::OnEnable();
  Listen(PlayerState::_onUpdateMe, &HeroAvatarView::Refresh);
  const Handle<HeroAvatarChoice> choice = Object().GetInParents<HeroAvatarChoice>();
  if (choice) Listen(choice->HighlightedAvatar, &HeroAvatarView::ShowHighlight);
}

void HeroAvatarView::ShowHighlight() {
  const Handle<HeroAvatarChoice> choice = Object().GetInParents<HeroAvatarChoice>();
  // Without the test of Item() an empty portrait would count as highlighted while nothing is, as
  // null equals null.
  IsHighlightedAvatar = Item() && choice && *choice->HighlightedAvatar == Item();
}

void HeroAvatarView::Refresh() {
  ItemView::Refresh();
  AvatarId = Item() ? Item()->avatarId : HeroAvatars::Default;
  const Ref<Player>& me = PlayerState::me;
  HasPlayerSelectedAvatar = PlayerState::HasPlayerSelectedAvatar();
  IsPlayerAvatar = Item() && me && me->HeroInfo && me->HeroInfo->HeroAvatar == *AvatarId;
  CanSelect = !IsPlayerAvatar && AvatarId != HeroAvatars::Default;
  const Ref<StoreItem> change = GameDefinitions::StoreItems[StoreItems::ChangeHeroAvatar];
  // Needs CanSelect from above. Only a portrait that can be chosen, after a first choice, bears
  // the store's price; without a store item the change costs nothing.
  const bool isFree = !CanSelect || !HasPlayerSelectedAvatar || !change;
  ChangeAvatarCost = isFree ? ResourceAmount() : change->Cost;
  ShowHighlight();
  if (Item()) PopulateImages(PicturesOf(*Item(), HeroStates::Free));
}

ImageMap HeroAvatarView::PicturesOf(const HeroAvatarDefinition& avatar, HeroStates state) {
  const auto picture = [state](const HeroAvatarDefinition::Assets& assets) {
    // Decided for each table by itself: a captive may get his own background and still the thumb
    // of a free hero.
    return assets[assets.ContainsKey(state) ? state : HeroStates::Free];
  };
  ImageMap pictures;
  pictures.Set(ImageTypes::Thumb, picture(avatar.AvatarThumbs));
  pictures.Set(ImageTypes::Main, picture(avatar.Avatars));
  pictures.Set(ImageTypes::Background, picture(avatar.AvatarBackgrounds));
  return pictures;
}

void HeroAvatarView::HighlightAvatar() {
  const Handle<HeroAvatarChoice> choice = Object().GetInParents<HeroAvatarChoice>();
  if (choice) choice->HighlightedAvatar = Item();
}

void HeroAvatarView::SelectAvatar() {
  if (!CanSelect) return;
  const auto finish = [](int status) {
    if (IsHandled(status))
      DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_avatar_select);
  };
  // The avatar is copied, so the request does not depend on what this view holds when it runs.
  const auto request = [avatar = *AvatarId, finish] {
    PlayerState::Instance->RequestSelectAvatar(avatar, {kNoOwner, finish});
  };
  std::vector<ResourceAmount> costs;
  // A free choice passes an empty list, not a cost of 0.
  if (ChangeAvatarCost->Amount > 0) costs.push_back(ChangeAvatarCost);
  SpendGate::CanAffordOrPromptForGold(costs, StringTable::GetString(Strings::HERO_CHOOSE_AN_AVATAR),
                                      {kNoOwner, request});
}
