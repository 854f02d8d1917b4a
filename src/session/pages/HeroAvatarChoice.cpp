/*
 * Builds the sorted list of portraits that can be chosen and keeps the highlight in step with it.
 * Showing the page clears the highlight; an update of the definitions while it is open, or a
 * return to it, fills the list again and keeps the choice.
 */
#include "session/pages/HeroAvatarChoice.h"

#include "definitions/GameDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "enums/HeroAvatars.h"

MEMBERS(HeroAvatarChoice, Avatars, HighlightedAvatar)

/// The definitions may come after the page, and again.
void HeroAvatarChoice::OnEnable() {
  BaseHookRuns<HeroAvatarChoice, "OnEnable">();
  ListenWhileOpen(GameDefinitions::_onDefinitionsUpdated, &HeroAvatarChoice::ListAvatars);
}

void HeroAvatarChoice::OnShow(const GuiPageParameters&) {
  HighlightedAvatar = Ref<HeroAvatarDefinition>();
  ListAvatars();
}

void HeroAvatarChoice::ListAvatars() {
  std::vector<Ref<HeroAvatarDefinition>> avatars;
  for (const auto& [id, avatar] : GameDefinitions::HeroAvatars) {
    if (avatar->canSelect && id != HeroAvatars::Default) avatars.push_back(avatar);
  }
  std::ranges::stable_sort(avatars, {}, [](const auto& avatar) { return avatar->sortOrder; });
  Avatars = std::move(avatars);
  // Looked up again by its id, so that the highlight is an entry of the present definitions. With
  // nothing chosen it becomes the Default entry, which the list leaves out.
  const Ref<HeroAvatarDefinition> chosen = *HighlightedAvatar;
  HighlightedAvatar =
      GameDefinitions::HeroAvatars[chosen ? chosen->avatarId : HeroAvatars::Default];
}
