#include "session/pages/HeroAvatarChoice.h"

#include "definitions/GameDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/HeroAvatars.h"

MEMBERS(HeroAvatarChoice, Avatars, HighlightedAvatar)

void HeroAvatarChoice::OnShow(const GuiPageParameters&) {
  std::vector<Ref<HeroAvatarDefinition>> avatars;
  for (const auto& [id, avatar] : GameDefinitions::HeroAvatars) {
    if (avatar->canSelect && id != HeroAvatars::Default) avatars.push_back(avatar);
  }
  std::ranges::stable_sort(avatars, {}, [](const auto& avatar) { return avatar->sortOrder; });
  Avatars = std::move(avatars);
  HighlightedAvatar = GameDefinitions::HeroAvatars[HeroAvatars::Default];
}
