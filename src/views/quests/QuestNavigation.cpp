/*
 * Leads the player from a quest's condition to the page, building or map tile where he can fulfil
 * it. HasPlace tells whether there is such a place, and ShowMe goes there by the condition's type.
 * For entities, an existing one is looked for first, then one it depends on, then its research
 * page or a tile to build on. Searches in the city and on the map run late: the page is opened,
 * OnceReady waits for its data, and only then is a tile selected. What they need is therefore
 * captured by value.
 */
#include "views/quests/QuestNavigation.h"

#include <algorithm>
#include <climits>

#include "definitions/GameDefinitions.h"
#include "engine/language/Random.h"
#include "engine/language/StableSort.h"
#include "enums/CardTypes.h"
#include "enums/Entities.h"
#include "enums/EntityCategories.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "model/alliance/OpenAlliance.h"
#include "model/cards/CardInventoryState.h"
#include "model/entities/CityFacts.h"
#include "model/entities/EntityState.h"
#include "model/map/Tile.h"
#include "model/player/PlayerState.h"
#include "model/player/PremiumPrice.h"
#include "model/quests/QuestState.h"
#include "model/squads/SquadConstructionPageParameters.h"
#include "model/store/StoreHubParameters.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"
#include "views/alliance/OpenAllianceTradeMenu.h"
#include "views/research/ResearchView.h"

namespace {

using Page = GuiPageIdentifier;
using Found = Callback<void(bool)>;

constexpr int kAnyLevel = INT_MAX;

void MoveToMap(const Callback<void(GuiPage&)>& whenShown = {}) {
  MenuSystem::MoveToPage({Page::s_menu_main_map}, {.flattenStack = true, .whenShown = whenShown});
}

void MoveToCards(CardTypes type, const std::string& squad = {}) {
  MenuSystem::MoveToPage({Page::s_menu_card_inventory_page,
                          SquadConstructionPageParameters{.CardType = type, .SquadId = squad}});
}

void MoveToMonsterStore() {
  MenuSystem::MoveToPage({Page::s_menu_store_hub, StoreHubParameters{StoreHubPages::MonsterStore}});
}

/// Goes on as soon as the page can be asked; not at all, if the player leaves it before.
Task OnceReady(Page page, Callback<bool()> isReady, Callback<void()> goOn) {
  const auto isOpen = [page] { return MenuSystem::CurrentlyOpenPage() == page; };
  co_await NextFrame();  // by then the map has asked for what it is to show
  // Leaving the page also ends the wait, so the second look at isOpen decides whether goOn may
  // run. Without it a tile would be selected on a page the player has left.
  co_await Until([&] { return !isOpen() || isReady(); });
  if (isOpen()) goOn();
}

/// The squad with the most troops, with those that are in production; none without any.
std::string LargestSquad() {
  Dictionary<std::string, int> troops;
  for (const auto& [id, monster] :
       CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real)) {
    if (monster->SquadId.empty()) continue;
    const int count = monster->FinalTroopCount();
    // Summed over the squad's monsters: two with 40 and 30 troops give 70 and beat a single one
    // with 60.
    if (count > 0) troops[monster->SquadId] += count;
  }
  std::string largest;
  int most = 0;
  for (const auto& [squad, count] : troops) {
    if (count <= most) continue;
    most = count;
    largest = squad;
  }
  return largest;
}

/// It stands somewhere, is researched, or can be built in the city.
bool HasEntityPlace(Entities type) {
  using enum EntityCategories;
  const Ref<EntityDefinition> definition = GameDefinitions::Entities[type];
  if (!definition) return false;
  return definition->category == City || definition->category == ResearchTree ||
         definition->category == AllianceResearch || EntityState::Instance->EntitiesByType[type];
}

void ShowEntity(const Prerequisite& condition) {
  using enum EntityCategories;
  const Entities type = condition.entityType;
  // A removal looks for entities at or above the level, which must go; otherwise for those still
  // below it, which can be raised.
  const bool mustGo = condition.prerequisiteType == PrerequisiteTypes::EntityRemoval;
  if (QuestNavigation::JumpToEntity(type, condition.level, mustGo)) return;
  const Entities before = QuestNavigation::GetPreExistingDependent(type);
  if (before != Entities::None && QuestNavigation::JumpToEntity(before, condition.level, mustGo)) {
    return;
  }
  const Ref<EntityDefinition> definition = GameDefinitions::Entities[type];
  if (!definition) return;
  if (definition->category == AllianceResearch || definition->category == ResearchTree) {
    ResearchView::ShowDetail(EntityState::Instance->EntitiesByType[type], type);
  } else if (definition->category == City) {
    QuestNavigation::FocusOnEmptyTile(definition->placement, type);
  }
}

void ShowMapBuilding(const Prerequisite& condition, Quests quest) {
  // The condition is copied, since the test runs after the map has loaded.
  const MapFacts::TileTest fits{kNoOwner, [condition](const Tile& tile) {
                                  return tile.BuildingType == condition.entityType &&
                                         tile.BuildingLevel == condition.level;
                                }};
  // Only a single horde of level 1 goes through the quest's own search; two of them, or one of
  // level 2, are looked for like other map buildings.
  const bool isFirstHorde =
      condition.entityType == Entities::Horde && condition.level == 1 && condition.count == 1;
  if (isFirstHorde) {
    QuestNavigation::SelectMapTileForQuest(fits, quest);
  } else {
    QuestNavigation::SelectMapTile(fits);
  }
}

/// Or to where it can be built.
void JumpToAny(Entities type) {
  // A level under kAnyLevel counts as still below it, so the highest entity of the type is shown.
  // This rests on prerequisiteType being left at a value other than EntityRemoval, which would
  // turn the comparison round.
  ShowEntity(Server::Prerequisite{.entityType = type, .level = kAnyLevel});
}

void ShowStat(const Prerequisite& condition) {
  switch (condition.statType) {
    using enum Stats;
    case CityUpgradesInitiated:
    case CityUpgradesCompleted:
    case CityRewardsCollected:
    case MagnaRewardsCollected:
      return MenuSystem::MoveToPage({Page::s_menu_city_map}, {.resetPageIfCurrent = false});
    case StoneTraded:
    case WoodTraded:
    case IronTraded:
    case ManaTraded:
    case ResourcesTraded:
      return OpenAllianceTradeMenu::AttemptOpenTradingPage();
    case CardsOpened:
      return MoveToMonsterStore();
    case ResearchInitiated:
    case ResearchCompleted:
    case RaceResearchCompleted:
      return MenuSystem::MoveToPage({Page::s_menu_research_categories});
    case AuctionsStarted:
    case AuctionsWon:
    case AuctionsLost:
      return MenuSystem::MoveToPage({Page::s_menu_auction_house});
    case TroopsProduced:
    case MonstersSacrificed:
    case MonstersSacrificedDirectly:
    case EnhanceSynthesis:
    case EnhanceSynthesisAttempts:
    case AcquireSynthesis:
    case AcquireSynthesisAttempts:
    case ResearchSynthesis:
    case SkillResearchInitiated:
    case SkillsLevelledUp:
      return MenuSystem::MoveToPage({Page::s_menu_card_inventory_page});
    case HeroCaptures:
    case HeroShamings:
    case HeroSacrifices:
      return JumpToAny(Entities::MagicPrison);
    case CrystalsCollectedFromResidence:
      return JumpToAny(Entities::Residence);
    case ResourcesConvertedToMana:
      return JumpToAny(Entities::Resource4Works);
    case CommandersHired:
      return JumpToAny(Entities::CommanderHouse);
    case AllianceMembersHelped:
    case AllianceHelpRequests:
      return DialogSystem::ShowPage({Page::s_dialog_alliance_help});
    case OversightActivated:
      return EntityState::JumpToOversightBuilding();
    // Resources other than hero points lead nowhere, and HasPlace answers false for them; the two
    // must agree.
    case ResourceConsumed:
      if (condition.resource == Resources::HeroPoints) {
        MenuSystem::MoveToPage({Page::s_menu_hero});
      }
      return;
    default:
      return MoveToMap();
  }
}

/// Where no such land lies next to the player's own, he sees at least where to go for it.
void ShowLandToTake(int level) {
  const auto isMeant = [level](const Tile& tile) {
    return tile.LandLevel() == level && tile.IsLandToTake();
  };
  const auto isInReach = [=](const Tile& tile) {
    return isMeant(tile) && tile.TouchesLinkableLand();
  };
  // Acts only if the first search ended with nothing; the second then drops the condition of
  // touching linkable land. For level 5, a level 5 tile within reach is thus preferred to a nearer
  // one that is not.
  const auto lookFarther = [=](bool found) {
    if (!found) QuestNavigation::SelectMapTile({kNoOwner, isMeant});
  };
  QuestNavigation::SelectMapTile({kNoOwner, isInReach}, {kNoOwner, lookFarther});
}

}  // namespace

// Must match ShowMe: the types that answer false here have no case there. A type added to the enum
// answers true by default, so it needs either a case in ShowMe or a place in the list below.
bool QuestNavigation::HasPlace(const Prerequisite& condition) {
  switch (condition.prerequisiteType) {
    using enum PrerequisiteTypes;
    case None:
    case QuestCompletion:
    case MonsterSkillLevel:
    case ReleaseLand:
    case ConquerorLevel:
    case EventReward:
    case Campaign:
    case ConquerMapBuilding:
    case AllianceEngagements:
    case MonumentLevel:
    case Wisdom:
    case PlayerRenamed:
    case FTUEType:
      return false;
    case EntityLevel:
    case EntityRemoval:
      return HasEntityPlace(condition.entityType);
    case ResourceAmount:
      return condition.resource == Resources::CrystalTickets ||
             PremiumPrice::Exists(condition.resource);
    case PlayerStats:
      return condition.statType != Stats::ResourceConsumed ||
             condition.resource == Resources::HeroPoints;
    default:
      return true;
  }
}

void QuestNavigation::ShowMe(const Prerequisite& condition, const Ref<Entity>& upgraded,
                             Quests quest) {
  const int level = condition.level;
  switch (condition.prerequisiteType) {
    using enum PrerequisiteTypes;
    case EntityLevel:
    case EntityRemoval:
      return ShowEntity(condition);
    case AllianceMembership:
      return OpenAlliance::OpenAllianceMenu();
    case CaptureLand:
      return ShowLandToTake(level);
    case HordesDefeated:
      return SelectMapTile({kNoOwner, [level](const Tile& tile) {
                              return tile.BuildingType == Entities::Horde &&
                                     tile.BuildingLevel == level;
                            }});
    case CaptureMapBuilding:
      return ShowMapBuilding(condition, quest);
    case BaseLevel:
      return MoveToMap();
    case CommanderLevel:
      // Level 1 is met by getting a first commander, so the house is shown; from level 2 on it is
      // the cards that must be raised. Monsters below follow the same rule, with the store in
      // place of the house.
      return level == 1 ? JumpToAny(Entities::CommanderHouse) : MoveToCards(CardTypes::Commander);
    case MonsterLevel:
      return level == 1 ? MoveToMonsterStore() : MoveToCards(CardTypes::Monster);
    case SquadMonsterCount:
      return MoveToCards(CardTypes::Monster, LargestSquad());
    case TotalMonsterCount:
    case AssignLevelUpPoints:
    case ConstructLegalUnits:
    case SkillSlotLevel:
      return MoveToCards(CardTypes::Monster);
    case PerformAcquireSynthesis:
    case PerformEnhanceSynthesis:
    case PerformResearchSynthesis:
      return MenuSystem::MoveToPage({Page::s_menu_card_inventory_page});
    case CardsOpened:
      return MoveToMonsterStore();
    case ResourceAmount:
      if (condition.resource == Resources::CrystalTickets) return JumpToAny(Entities::Residence);
      return DialogSystem::ShowPage(
          {Page::s_dialog_general_store,
           ItemStorePageParameters{ItemStorePageParameters::TabForResource(condition.resource),
                                   upgraded}});
    case PlayerStats:
      return ShowStat(condition);
    default:
      return;
  }
}

// Jumps to the highest entity of the type on one side of the level; if there is none, it goes on
// along GetPreExistingDependent. True only when an existing entity was shown. At the end of the
// chain it may still move to a fixed place in the city and yet return false, so the caller can try
// further.
bool QuestNavigation::JumpToEntity(Entities type, int level, bool atOrAbove) {
  std::vector<Entities> visited;  // two of them may name each other
  for (;;) {
    EntityState::List fitting = EntityState::Instance->Entities;
    // Keeps one side of the level. With entities of levels 3, 4 and 6 and level 5 asked for,
    // atOrAbove false leaves 3 and 4, of which 4 is shown; true leaves only 6.
    std::erase_if(fitting, [&](const Ref<Entity>& one) {
      return one->Type != type || (one->Level >= level) != atOrAbove;
    });
    if (!fitting.empty()) {
      (*std::ranges::max_element(fitting, {}, &Entity::Level))->JumpTo();
      return true;
    }
    visited.push_back(type);
    const Entities before = GetPreExistingDependent(type);
    if (before == Entities::None || std::ranges::count(visited, before)) break;
    type = before;
    // For what the type depends on, being built at all is enough, whatever level was asked of the
    // first.
    level = 1;
    atOrAbove = true;
  }
  const Ref<EntityPreExistingDefinition> place = GameDefinitions::EntityPreExisting[type];
  if (!place || place->cityLocation.empty()) return false;
  // An entity of level 0 made only to carry the place to JumpTo; nothing here adds it to
  // EntityState.
  const Ref<Entity> missing = New<Entity>(type, 0);
  missing->Location = place->cityLocation.front();
  missing->JumpTo();
  return false;
}

// Two types share a place when the first tile of one is a later tile of the other. If this type's
// tiles start at 7, an entity that has 3 and 7 is returned; one that starts at 7, such as the type
// itself, is not.
Entities QuestNavigation::GetPreExistingDependent(Entities type) {
  const Ref<EntityPreExistingDefinition> own = GameDefinitions::EntityPreExisting[type];
  if (!own || own->cityLocation.empty()) return Entities::None;
  for (const auto& [other, definition] : GameDefinitions::EntityPreExisting) {
    const std::vector<CityTiles>& tiles = definition->cityLocation;
    const auto place = std::ranges::find(tiles, own->cityLocation.front());
    if (place != tiles.end() && place != tiles.begin()) return other;
  }
  return Entities::None;
}

void QuestNavigation::FocusOnEmptyTile(EntityPlacementTypes placement, Entities toBuild) {
  const auto select = [=] {
    std::vector<CityTiles> tiles = CityFacts::FreeTiles(placement);
    // Drawn from the number of free tiles. When there are none, the index goes on to the occupied
    // ones, so this counts on Random::Range(0, 0) giving 0.
    const int chosen = Random::Range(0, int(tiles.size()));
    if (tiles.empty()) tiles = CityFacts::OccupiedTiles(placement);
    if (!tiles.empty()) CityFacts::SelectTile(tiles[std::size_t(chosen)], toBuild);
  };
  const auto whenShown = [=](GuiPage&) {
    // FreeTiles is itself a callback that can be unset, and select calls it without asking.
    const auto isReady = [] { return bool(CityFacts::FreeTiles); };
    QuestState::Instance->StartTask(
        OnceReady(Page::s_menu_city_map, {kNoOwner, isReady}, {kNoOwner, select}));
  };
  MenuSystem::MoveToPage({Page::s_menu_city_map},
                         {.resetPageIfCurrent = false, .whenShown = {kNoOwner, whenShown}});
}

void QuestNavigation::SelectMapTile(const MapFacts::TileTest& fits, const Found& found) {
  const Vector2 city = PlayerState::me->CityLocation;
  const auto select = [=] {
    const Ref<Tile> nearest = MapFacts::GetNearestToPlayer(fits, 0);
    if (nearest)
      MapFacts::ViewCoordinates({.DesiredFocusPoint = nearest->Location, .SelectTile = true});
    // Called with false too when nothing fits, which ShowLandToTake builds on; not at all if the
    // player leaves the map first.
    found(bool(nearest));
  };
  const auto whenShown = [=](GuiPage&) {
    // The view goes to the city first, so that the map asks for the tiles around it; isReady then
    // waits for the city's own tile before the nearest fitting one is sought.
    MapFacts::ViewCoordinates({.DesiredFocusPoint = city});
    const auto isReady = [=] {
      return !MapFacts::IsWaiting() && MapFacts::GetTile(ToInt(city.x), ToInt(city.y));
    };
    QuestState::Instance->StartTask(
        OnceReady(Page::s_menu_main_map, {kNoOwner, isReady}, {kNoOwner, select}));
  };
  MoveToMap({kNoOwner, whenShown});
}

void QuestNavigation::SelectMapTileForQuest(const MapFacts::TileTest& fits, Quests quest,
                                            const Found& found) {
  const auto select = [=] {
    // Unlike in SelectMapTile, found is handed to GetNearestForQuest instead of being called here,
    // and the view is not moved to the city first.
    const Ref<Tile> nearest = MapFacts::GetNearestForQuest(fits, quest, found);
    if (nearest)
      MapFacts::ViewCoordinates({.DesiredFocusPoint = nearest->Location, .SelectTile = true});
  };
  const auto whenShown = [=](GuiPage&) {
    const auto isReady = [] { return MapFacts::GetNearestForQuest && !MapFacts::IsWaiting(); };
    QuestState::Instance->StartTask(
        OnceReady(Page::s_menu_main_map, {kNoOwner, isReady}, {kNoOwner, select}));
  };
  MoveToMap({kNoOwner, whenShown});
}
