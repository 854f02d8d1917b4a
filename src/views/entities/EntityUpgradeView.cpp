/*
 * Keeps a running upgrade in view and passes the player's requests about it to EntityState or a
 * dialog. Entity lists from the state reach Follow, which swaps the item for the current upgrade
 * of the same entity, and Refresh fills the bindables from the item. A timer calls Refresh every
 * second, but titles, labels and images are written only when the upgrade differs from shown_.
 * Setting shown_ to null therefore has them written again.
 */
#include "views/entities/EntityUpgradeView.h"

#include <algorithm>

#include "core/CoroutineUtils.h"
#include "enums/EntityCategories.h"
#include "enums/EntityPlacementTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/ImageTypes.h"
#include "enums/LabelTypes.h"
#include "enums/Resources.h"
#include "model/entities/EntityPageParameters.h"
#include "model/entities/EntityState.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "views/entities/EntityView.h"

MEMBERS(EntityUpgradeView, Category, Level, Title, StartTime, EndTime, CanSpeedUpForFree,
        CanBeHelped, ParentEntity, AccumulatedEffects, IsSkill, IsClearing, RequestInstantComplete,
        RequestAllianceHelp, ShowSpeedups, ShowMe)
LIST(EntityQueueView, EntityUpgradeView)

void EntityUpgradeView::OnEnable() {
  shown_ = nullptr;  // the player may have chosen another language meanwhile
  NetworkItemView::OnEnable();
  Follow(EntityState::Instance->Entities);
  Listen(EntityState::EntitiesUpdated, &EntityUpgradeView::Follow);
  Listen(EntityState::EntitiesDestroyed, &EntityUpgradeView::Follow);
  Listen(StringTable::StringsTableHandlers, &EntityUpgradeView::ShowAnew);
  StartTask(Every(1, [this] { Refresh(); }));
}

void EntityUpgradeView::Follow(const std::vector<Ref<Entity>>& entities) {
  // An empty view has no parent to look for, so it stays empty until it is given an item.
  if (!Item()) return;
  const Ref<Entity> parent = Item()->Parent();
  const auto same = std::ranges::find_if(
      entities, [&](const Ref<Entity>& one) { return one->IsSameEntity(*parent); });
  // This may be the next upgrade, or null, which empties the view. A list without the entity
  // changes nothing.
  if (same != entities.end()) SetItem((*same)->CurrentUpgrade());
}

void EntityUpgradeView::ShowAnew() {
  // If shown_ stayed as it was, Refresh would return before it looks up the texts in the new
  // language.
  shown_ = nullptr;
  Refresh();
}

std::string EntityUpgradeView::TitleOf(const EntityDefinition& kind, int level,
                                       std::string_view withLevel) {
  const std::string name = StringTable::GetString(kind.Labels[LabelTypes::Name]);
  // With "{0} {1}", the name Wall and level 5 give "Wall 5". Level 0 stands for a removal, which
  // is worded by the placement.
  if (level > 0) return Format(withLevel, name, level);
  using enum EntityPlacementTypes;
  const bool isCleared = kind.placement == Obstruction || kind.placement == Attackable;
  return Format(StringTable::GetString(isCleared ? Strings::CITY_CLEARING_AWAY
                                                 : Strings::CITY_DEMOLISHING_BUILDING),
                name);
}

std::int32_t EntityUpgradeView::PictureOf(const EntityDefinition& kind) {
  using enum ImageTypes;
  return kind.Images[kind.Images.ContainsKey(Main) ? Main : Icon];
}

void EntityUpgradeView::Refresh() {
  NetworkItemView::Refresh();
  const Ref<EntityUpgrade>& upgrade = Item();
  // These two can change while the upgrade stays the same, so they are set before the early
  // return.
  CanSpeedUpForFree = upgrade && upgrade->CanInstantComplete();
  CanBeHelped = upgrade && upgrade->CanBeHelped();
  if (upgrade == shown_) return;
  // ShowLevel reads the kind through shown_ and ParentEntity, so both have to be set before it is
  // called.
  shown_ = upgrade;
  ParentEntity = upgrade ? upgrade->Parent() : nullptr;
  Level = upgrade ? upgrade->Level : 0;
  Title = upgrade ? TitleOf(*upgrade->Parent()->Definition(), upgrade->Level, "{0} {1}") : "";
  StartTime = upgrade ? upgrade->StartTime : DateTime();
  EndTime = upgrade ? upgrade->EndTime : DateTime();
  ShowLevel(upgrade ? upgrade->Definition() : nullptr);
}

void EntityUpgradeView::ShowLevel(const Ref<EntityUpgradeDefinition>& level) {
  BindingUtils::ClearValues(Labels);
  BindingUtils::ClearValues(Images);
  AccumulatedEffects = level ? level->AccumulatedEffects() : std::vector<EffectDefinition>();
  const Ref<EntityDefinition> kind = shown_ ? (*ParentEntity)->Definition() : nullptr;
  IsSkill = kind && !level && kind->category == EntityCategories::MonsterSkill;
  IsClearing = kind && EntityView::IsObstacle(*kind);
  if (!kind) return;
  Category = kind->category;
  if (level) PopulateLabels(level->Labels);
  PopulateLabels(kind->Labels);
  PopulateImages(kind->Images, level ? level->Images : ImageMap());
  if (!kind->Images.ContainsKey(ImageTypes::Main))
    Images[ImageTypes::Main].SetCRC(PictureOf(*kind));
}

int EntityUpgradeView::CompareTo(const EntityUpgradeView* other) const {
  // Empty views go last: an empty one against a filled one gives 1 - 0 = 1, and two empty ones
  // give 0.
  if (!Item() || !other->Item()) return int(bool(other->Item())) - int(bool(Item()));
  const auto place = [](const EntityUpgrade& upgrade) {
    // Help goes before a free finish where both are possible. The end time counts only within a
    // kind, so (0, 900) stands before (1, 100).
    const int kind = upgrade.CanBeHelped() ? 0 : upgrade.CanInstantComplete() ? 1 : 2;
    return std::pair(kind, upgrade.EndTime.ticks);
  };
  const auto own = place(*Item()), others = place(*other->Item());
  return int(own > others) - int(own < others);
}

void EntityUpgradeView::RequestInstantComplete() {
  if (Item()) EntityState::Instance->RequestEntitySpeedup(Item(), Resources::InstantComplete, 1);
}

void EntityUpgradeView::RequestAllianceHelp() {
  if (Item()) EntityState::Instance->RequestEntityHelp(Item()->Parent());
}

void EntityUpgradeView::ShowSpeedups() {
  if (!Item()) return;
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_speedup, EntitySpeedupParameters{Item()->Parent()}});
}

void EntityUpgradeView::ShowMe() {
  if (Item()) Item()->Parent()->JumpTo();
}
