#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "ui/pages/GuiPageContent.h"

class EntityUpgrade;
enum class EntityCategories : std::int32_t;

/// Shows the upgrade that keeps the player from beginning another one. He may bring it to its end
/// here, and what he wanted begins; it closes when the way is free.
class SpeedupRequestPage : public GuiPageContent {
 public:
  Bindable<Ref<EntityUpgrade>> CurrentUpgrade;
  Bindable<bool> isBuilding;  // not research or a skill

  void ShowSpeedups();
  void InstantComplete();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnHide(const GuiPageParameters& parameters) override;

 private:
  Task FollowQueue();

  EntityCategories category_{};
  Callback<void()> wanted_;
};
