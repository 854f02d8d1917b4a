#pragma once

#include "engine/animation/Animator.h"
#include "model/notifications/ToastSystem.h"
#include "ui/lists/ItemView.h"

class Canvas;
class QueueEmittableResources;
enum class NotificationCategories : std::int32_t;

/// Shows one piece of news for a while: it slides in and out again, and what the player got flies
/// to the counters.
class ToastOverlay : public ItemView<Ref<ToastMessage>> {
 public:
  float ToastDuration = 4, ToastCooldown = 1;  ///< seconds
  Handle<Animator> animator;                   ///< has the states "show" and "leave"
  Handle<Canvas> canvas;                       ///< drawn only meanwhile
  Handle<QueueEmittableResources> rewardResources, giftResources;

  Bindable<std::string> Title, Message;
  Bindable<bool> HasMessage;  // that says more than the title
  Bindable<std::vector<ResourceAmount>> Contents, ContentsWithoutPower;
  Bindable<bool> HasResources, HasResourcesWithoutPower, HasBookmark;
  Bindable<int> PowerGained;
  Bindable<ResourceAmount> Power;  // the same
  Bindable<NotificationTypes> Type;
  Bindable<NotificationCategories> Category;

  void Refresh() override;
  /// Leads the player to what the news are about, unless the tutorial leads him.
  void ViewBookmark();
  /// Ends when the toast is gone, which one that stays never is.
  Task Display(Ref<ToastMessage> toast);
  /// Takes the toast away; what the player got flies now, unless the toast comes back.
  void Reset(bool comesBack);

 protected:
  void OnCreate() override;

 private:
  void EmitRewards();

  bool hasEmitted_ = true;
};
