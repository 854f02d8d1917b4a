#include "heroes/news/HeroLevelUpDialog.h"

#include "definitions/GameDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "engine/objects/Members.h"
#include "model/heroes/HeroInfo.h"
#include "model/player/PlayerState.h"

MEMBERS(HeroLevelUpDialog, Rewards)

void HeroLevelUpDialog::OnShow(const GuiPageParameters&) {
  const Ref<HeroInfo> hero = PlayerState::me ? PlayerState::me->HeroInfo : nullptr;
  const Ref<HeroLevelDefinition> level =
      hero ? GameDefinitions::HeroLevels[hero->HeroLevel] : nullptr;
  Rewards = level ? level->Effects : std::vector<EffectDefinition>();
}
