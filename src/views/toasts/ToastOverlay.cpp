/*
 * Fills the bindable values of one toast and runs its stay on the screen. Display starts the stay,
 * and Reset cuts it short. Both leave the rewards to EmitRewards, which picks what flies by Type
 * and HasResourcesWithoutPower, as Refresh has derived them from the item. They share hasEmitted_,
 * so that one showing never pays out twice.
 */
#include "views/toasts/ToastOverlay.h"

#include "definitions/GameDefinitions.h"
#include "definitions/NotificationDefinitions.h"
#include "engine/assets/Sprite.h"
#include "engine/widgets/Canvas.h"
#include "enums/NotificationCategories.h"
#include "enums/NotificationTypes.h"
#include "enums/Resources.h"
#include "ui/binding/BindingUtils.h"
#include "ui/flights/EmittableResource.h"
#include "ui/pages/TutorialFacts.h"
#include "views/bookmarks/BookmarkEntryView.h"

MEMBERS(ToastOverlay, ToastDuration, ToastCooldown, animator, canvas, rewardResources,
        giftResources, Title, Message, HasMessage, Contents, ContentsWithoutPower, HasResources,
        HasResourcesWithoutPower, HasBookmark, PowerGained, Power, Type, Category, ViewBookmark)

void ToastOverlay::OnCreate() { canvas->SetEnabled(false); }

void ToastOverlay::Refresh() {
  ItemView::Refresh();
  if (!Item()) return;
  const ToastMessage& toast = *Item();
  const std::string title = toast.Title.ToString(), message = toast.Message.ToString();
  // A toast without a title shows its message there. Title "" and message "Wood arrived" give
  // "Wood arrived" as Title and false as HasMessage, so the text does not count twice.
  Title = title.empty() ? message : title;
  Message = message;
  HasMessage = !Message->empty() && Message.Value() != *Title;
  Contents = toast.Resources;
  ContentsWithoutPower = toast.ResourcesWithoutPower();
  HasResources = !toast.Resources.empty();
  HasResourcesWithoutPower = !ContentsWithoutPower->empty();
  PowerGained = toast.PowerAmount();
  Power = {Resources::Power, PowerGained};
  HasBookmark = toast.LinkedBookmark.has_value();
  Type = toast.Type;
  // Stands before the return below, so that a type without a definition keeps no images either.
  BindingUtils::ClearValues(Images);  // the last one's
  const auto definition = GameDefinitions::ToastDefinitions[toast.Type];
  if (!definition) return;
  Category = definition->category;
  if (const auto category = GameDefinitions::ToastCategoryDefinitions[definition->category]) {
    PopulateImages(category->Images);
  }
}

void ToastOverlay::ViewBookmark() {
  if (!Item() || !Item()->LinkedBookmark || TutorialFacts::BlocksInterface()) return;
  BookmarkEntryView::View(*Item()->LinkedBookmark);
}

Task ToastOverlay::Display(Ref<ToastMessage> toast) {
  hasEmitted_ = false;
  SetItem(toast);
  canvas->SetEnabled(true);
  animator->Play("show");
  // With 4 and 1 this waits 2 seconds, then as long as StayOnscreen holds. The canvas stays on for
  // another 2 + 1 after "leave" begins.
  co_await Seconds(ToastDuration / 2);
  co_await Until([&] { return !toast->StayOnscreen; });
  toast->WasSeen = true;
  animator->Play("leave");
  co_await EndOfFrame();
  EmitRewards();
  co_await Seconds(ToastDuration / 2 + ToastCooldown);
  canvas->SetEnabled(false);
}

void ToastOverlay::Reset(bool comesBack) {
  // Must come before the flag is set, which would make EmitRewards return at once.
  if (!comesBack) EmitRewards();
  hasEmitted_ = true;
  canvas->SetEnabled(false);
}

void ToastOverlay::EmitRewards() {
  // Reads the old value and sets the flag in one step; only Display clears it again.
  if (std::exchange(hasEmitted_, true)) return;
  if (Type == NotificationTypes::GiftReceived) {
    if (giftResources) giftResources->Queue();
  } else if (rewardResources && HasResourcesWithoutPower) {
    rewardResources->Queue();
  }
}
