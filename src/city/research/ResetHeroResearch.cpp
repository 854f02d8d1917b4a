/*
 * Takes back the hero's research in steps. RequestReset asks for a confirmation, CheckAndPay looks
 * for what the player would then have too much of and hands the price to SpendGate, and Reset
 * sends the order. Refresh keeps the bindable values in step with entities, resources and orders;
 * CanReset, which it sets, guards both the first step and the last.
 */
#include "city/research/ResetHeroResearch.h"

#include <algorithm>

#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "definitions/StoreDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/EffectTypes.h"
#include "enums/EntityCategories.h"
#include "enums/LabelTypes.h"
#include "enums/Resources.h"
#include "enums/StoreItems.h"
#include "model/bases/BaseState.h"
#include "model/entities/EntityState.h"
#include "model/player/PlayerState.h"
#include "model/store/SpendGate.h"
#include "net/PlayerOrder.h"
#include "protocol/Heroes.h"
#include "texts/StringTable.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(ResetHeroResearch, OwnsHeroResearch, AwaitingResponse, CanReset, Cost, CanAfford,
        RequestReset)

namespace {

using Lines = std::vector<OptionallyLocalisedString>;

// Refresh asks whether this order is open and Reset sends it. Both get it here, so that they mean
// the same one.
PlayerOrder Forgetting() { return PlayerOrder::Of<Server::RequestResetHeroResearch>(); }

/// What the research of the hero has added so far.
struct Gains {
  int reign = 0;
  Dictionary<Entities, int> instances;  // how many more the player may have of each type

  Gains() {
    for (const Ref<Entity>& entity : EntityState::Instance->Entities) {
      if (!entity->IsHeroResearch()) continue;
      for (const Ref<EntityUpgradeDefinition>& level : entity->UpgradeDefinitions()) {
        // With Level 2 the effects of levels 1 and 2 are added up; level 0 and level 3 are left
        // out.
        if (level->level < 1 || level->level > entity->Level) continue;
        for (const EffectDefinition& effect : level->Effects) Add(effect);
      }
    }
  }

 private:
  void Add(const EffectDefinition& effect) {
    const int more = effect.delta;
    if (effect.type == EffectTypes::MaxResourceAmount && effect.resourceType == Resources::Reign) {
      reign += more;
    }
    // Several effects may raise the limit of the same type, so they are summed by type.
    if (effect.type == EffectTypes::MaxEntityInstances) instances[effect.entityType] += more;
  }
};

/// A line for each thing of which the player would have too much.
Lines Obstacles() {
  using enum Strings;
  const Gains gains;
  Lines obstacles;
  // The maximum as it would be without the research: 500 now, with 200 of it gained, leaves 300. A
  // stock of 300 still fits, 301 is in the way.
  const int reign = GameDefinitions::Resources[Resources::Reign]->MaxAmount() - gains.reign;
  if (PlayerState::StockOf(Resources::Reign) > reign) {
    obstacles.push_back({MENU_HERO_RESET_CANCELLED_REIGN_SHORTFALL, {std::to_string(reign)}});
  }
  for (const auto& [type, more] : gains.instances) {
    const Ref<EntityDefinition> base = GameDefinitions::Entities[type];
    // Types without a definition, and those outside the category Map, make no line.
    if (!base || base->category != EntityCategories::Map) continue;
    // With maxInstances at 5 and 2 of them gained, 3 may stay: a fourth base is an obstacle.
    const int most = base->maxInstances - more;
    if (BaseState::Instance->GetAmountOfBaseType(type) <= most) continue;
    obstacles.push_back({MENU_HERO_RESET_CANCELLED_BASE_OVER_CAP,
                         {base->Labels[LabelTypes::Name], std::to_string(most)}});
  }
  return obstacles;
}

// The introduction becomes entry 0, and the text gets one placeholder for each entry: two
// obstacles give {0}, {1} and {2}, each on its own line. The list is taken by value because it is
// added to here.
void Tell(Lines obstacles) {
  obstacles.insert(obstacles.begin(), Strings::MENU_HERO_RESET_CANCELLED_BODY);
  std::string lines;
  for (std::size_t i = 0; i < obstacles.size(); ++i) {
    lines += (i == 0 ? "{" : "\n{") + std::to_string(i) + "}";
  }
  GeneralInfoDialog::ShowAtOnce({Strings::MENU_HERO_RESET_CANCELLED_TITLE, {lines, obstacles}});
}

/// There is nothing left that could be taken back.
bool IsReset() {
  // Also true if there is no hero research at all. A level of 0 is not enough by itself: an entity
  // that still has upgrades counts as not reset.
  return std::ranges::none_of(EntityState::Instance->Entities, [](const Ref<Entity>& one) {
    return one->IsHeroResearch() && (one->Level > 0 || one->HasUpgrades());
  });
}

}  // namespace

void ResetHeroResearch::OnEnable() {
  Listen(EntityState::EntitiesUpdated, &ResetHeroResearch::Refresh);
  Listen(EntityState::EntitiesDestroyed, &ResetHeroResearch::Refresh);
  Listen(PlayerState::_onUpdatePlayerResources, &ResetHeroResearch::Refresh);
  Listen(PlayerOrder::Changed, &ResetHeroResearch::Refresh);
  // Fills the values at once, without waiting for the first event.
  Refresh();
}

void ResetHeroResearch::Refresh() {
  const Ref<StoreItem> item = GameDefinitions::StoreItems[StoreItems::ResetHeroResearch];
  // If the store has no such item, the price is a default ResourceAmount, so that the line below
  // still has a type and an amount to compare.
  Cost = item ? item->Cost : ResourceAmount();
  CanAfford = PlayerState::StockOf(Cost->Type) >= Cost->Amount;
  OwnsHeroResearch =
      std::ranges::any_of(EntityState::Instance->Entities,
                          [](const Ref<Entity>& one) { return one->IsHeroResearch(); });
  AwaitingResponse = Forgetting().IsOpen();
  // Uses the two values set just above, so it has to come after them.
  CanReset = OwnsHeroResearch && !AwaitingResponse;
}

void ResetHeroResearch::RequestReset() {
  if (!CanReset) return;
  ConfirmationDialog::ShowConfirm({.headingText = Strings::HERO_RESET_RESEARCH,
                                   .infoText = Strings::MENU_HERO_RESET_RESEARCH_BODY,
                                   .okAction = {this, &ResetHeroResearch::CheckAndPay},
                                   .okText = Strings::HERO_RESET_RESEARCH,
                                   .cancelText = Strings::BUTTON_KEEP});
}

void ResetHeroResearch::CheckAndPay() {
  const Lines obstacles = Obstacles();
  // Obstacles end the matter before the price comes up, so nobody is asked to pay for a reset that
  // cannot go ahead.
  if (!obstacles.empty()) return Tell(obstacles);
  SpendGate::CanAffordOrPromptForGold({Cost}, StringTable::GetString(Strings::HERO_RESET_RESEARCH),
                                      {this, &ResetHeroResearch::Reset});
}

void ResetHeroResearch::Reset() {
  // Asked again because dialogs lie between RequestReset and this call: by now an order may be
  // open, or the research gone.
  if (!CanReset) return;
  EntityState::Instance->ResetHeroResearch(
      Forgetting().UntilAnswered(RefusalMessage::Unless(&IsReset)));
}
