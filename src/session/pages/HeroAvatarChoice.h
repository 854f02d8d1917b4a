#pragma once

#include <vector>

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "ui/pages/GuiPageContent.h"

struct HeroAvatarDefinition;
enum class HeroAvatars : std::int32_t;

/// Base of the pages on which a player chooses his portrait. HeroAvatarView shows each of them.
class HeroAvatarChoice : public GuiPageContent {
 public:
  Bindable<std::vector<Ref<HeroAvatarDefinition>>> Avatars;  // those that can be chosen
  Bindable<Ref<HeroAvatarDefinition>> HighlightedAvatar;     // none until the player chooses

 protected:
  // Those who override them call them.
  void OnEnable() override;
  void OnShow(const GuiPageParameters&) override;
  void OnReturn(const GuiPageParameters&) override { ListAvatars(); }

 private:
  void ListAvatars();
};
