#pragma once

#include "engine/values/Callback.h"
#include "engine/values/Ref.h"

class BattleSkill;
class Card;
class Entity;
enum class EntityCategories : std::int32_t;

// What the pages about levels and upgrades are opened with.

/// For s_dialog_speedup: the running upgrade of an entity.
struct EntitySpeedupParameters {
  Ref<Entity> entity;
  Callback<void()> onUpgradeCallback;  // when the upgrade ends while the dialog is shown
  bool operator==(const EntitySpeedupParameters&) const = default;
};

/// For s_dialog_speedup: the troops that are being produced for a card.
struct TroopProductionSpeedupParameters {
  Ref<Card> card;
  bool operator==(const TroopProductionSpeedupParameters&) const = default;
};

/// For s_dialog_speedup: what the player's forge works on.
struct CraftingSpeedupParameters {
  bool operator==(const CraftingSpeedupParameters&) const = default;
};

/// For s_dialog_speedup_request, which shows the upgrade that others of its category wait for.
struct SpeedupRequestParameters {
  ::Callback<void()> Callback;  // when the player has brought it to its end there
  EntityCategories DesiredCategory{};
  bool operator==(const SpeedupRequestParameters&) const = default;
};

/// For the dialogs that list all levels: s_dialog_building_upgrade_breakdown,
/// s_dialog_research_breakdown, and s_dialog_skill_reward for a monster's skill.
struct EntityBreakdownParameters {
  Ref<Entity> entity;
  Ref<BattleSkill> skill;  // none for all else
  bool operator==(const EntityBreakdownParameters&) const = default;
};
