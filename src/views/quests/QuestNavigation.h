#pragma once

#include "definitions/Prerequisite.h"
#include "engine/values/Callback.h"
#include "engine/values/Ref.h"
#include "model/map/MapFacts.h"

class Entity;
enum class EntityPlacementTypes : std::int32_t;

/// Leads the player to where he can do what a quest, an upgrade or a tutorial asks for.
struct QuestNavigation {
  /// Some things can be done nowhere in particular.
  static bool HasPlace(const Prerequisite& condition);
  /// Does nothing for what has no place. `upgraded` is the entity whose level asks for it.
  static void ShowMe(const Prerequisite& condition, const Ref<Entity>& upgraded = {},
                     Quests quest = {});

  /// To the highest of the player's entities of that type at the level or above, or else below it.
  /// False where there is none, though its place may show by then.
  static bool JumpToEntity(Entities type, int level, bool atOrAbove);
  /// Selects a place in the city where such a thing can be built, or made free for it.
  static void FocusOnEmptyTile(EntityPlacementTypes placement, Entities toBuild);

  /// Selects the nearest tile on the map that fits. `found` hears whether there is one.
  static void SelectMapTile(const MapFacts::TileTest& fits, const Callback<void(bool)>& found = {});
  /// The same for a quest, for which the server also knows tiles that are out of sight.
  static void SelectMapTileForQuest(const MapFacts::TileTest& fits, Quests quest,
                                    const Callback<void(bool)>& found = {});

  /// What keeps the place of such an entity closed in a new city; None without such a thing.
  static Entities GetPreExistingDependent(Entities type);
};
