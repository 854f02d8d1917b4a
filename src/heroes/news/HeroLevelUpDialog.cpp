/*
 * Fills the dialog with the effects that the level definitions list for the level the player's
 * hero has now, read again whenever the page is shown or reset.
 */
#include "definitions/EffectDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "model/heroes/HeroInfo.h"
#include "model/player/PlayerState.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// The player's hero has reached a level: what that gives him.
class HeroLevelUpDialog : public GuiPageContent {
 public:
  Bindable<std::vector<EffectDefinition>> Rewards;

 protected:
  void OnShow(const GuiPageParameters&) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }
};

}  // namespace

MEMBERS(HeroLevelUpDialog, Rewards)

void HeroLevelUpDialog::OnShow(const GuiPageParameters&) {
  const Ref<HeroInfo> hero = PlayerState::me ? PlayerState::me->HeroInfo : nullptr;
  const Ref<HeroLevelDefinition> level =
      hero ? GameDefinitions::HeroLevels[hero->HeroLevel] : nullptr;
  // Without a player, a hero or a definition for his level the list is emptied, so no rewards from
  // an earlier showing remain.
  Rewards = level ? level->Effects : std::vector<EffectDefinition>();
}
