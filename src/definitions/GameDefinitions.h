/*
 * Gives the game one place to look up its static data, in static tables that are read without an
 * instance. The instance is there to receive the server's messages: OnCreate subscribes its two
 * handlers, one for full definitions and one for overrides. LoadFromCache and both handlers bring
 * data in through the private Fill, which raises the events once the tables are ready. Readers
 * therefore wait for _onDefinitionsUpdated or ask IsUpToDate before they count on an entry, and
 * look up again after later events.
 */
#pragma once

#include "core/DictionaryWithDefault.h"
#include "core/DictionaryWithNew.h"
#include "core/MonoSingleton.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"
#include "engine/values/Ref.h"

// Whoever reads a table includes the header of its group, definitions/QuestDefinitions.h for
// quests.
enum class AllianceJoinPrerequisites : std::int32_t;
// The fixed underlying type lets an enum serve as a key without its enumerators being known. It
// has to match the one in the enum's own header, or a file that includes both won't compile.
enum class AllianceMemberLevels : std::int32_t;
enum class AlliancePermissions : std::int32_t;
enum class AllianceRecruitStatuses : std::int32_t;
enum class AllianceSettings : std::int32_t;
enum class ArkStates : std::int32_t;
enum class AuctionSortTypes : std::int32_t;
enum class BaseSubTypes : std::int32_t;
enum class BattleReportContextTypes : std::int32_t;
enum class BattleReportTypes : std::int32_t;
enum class BattleTypes : std::int32_t;
enum class BookmarkTypes : std::int32_t;
enum class Broadcasts : std::int32_t;
enum class Commanders : std::int32_t;
enum class DailyRewards : std::int32_t;
enum class EffectTypes : std::int32_t;
enum class Entities : std::int32_t;
enum class EntityClasses : std::int32_t;
enum class EntityTags : std::int32_t;
enum class EquipmentSlots : std::int32_t;
enum class FTUEDialogData : std::int32_t;
enum class FTUETypes : std::int32_t;
enum class GlobalSettings : std::int32_t;
enum class HeroAvatars : std::int32_t;
enum class HeroStates : std::int32_t;
enum class InterstitialTypes : std::int32_t;
enum class Languages : std::int32_t;
enum class MapActivityAlertTypes : std::int32_t;
enum class MonsterSortTypes : std::int32_t;
enum class MonsterTypes : std::int32_t;
enum class MonsterVariantTypes : std::int32_t;
enum class Monsters : std::int32_t;
enum class NotificationCategories : std::int32_t;
enum class NotificationCategoryGroups : std::int32_t;
enum class NotificationTypes : std::int32_t;
enum class QuestCategories : std::int32_t;
enum class QuestSets : std::int32_t;
enum class Quests : std::int32_t;
enum class Rarities : std::int32_t;
enum class ReportTypes : std::int32_t;
enum class ResearchCategories : std::int32_t;
enum class ResourceClasses : std::int32_t;
enum class Resources : std::int32_t;
enum class SkillColourStates : std::int32_t;
enum class SkillParamStatTypes : std::int32_t;
enum class SquadStates : std::int32_t;
enum class Stats : std::int32_t;
enum class StoreItems : std::int32_t;
enum class Teleports : std::int32_t;
enum class Terrains : std::int32_t;
enum class TileStates : std::int32_t;

// A Ref to such a type can be declared without its layout, so a change to one definition doesn't
// touch files that include just this header. Using what a table gives needs the full type.
struct AllianceJoinPrerequisiteDefinition;
struct AllianceMemberLevelDefinition;
struct AlliancePermissionDefinition;
struct AllianceRecruitStatusDefinition;
struct AllianceResearchPointTierDefinition;
struct ArkLevelDefinition;
struct ArkStateDefinition;
struct AuctionSortTypeDefinition;
struct BattleReportContextTypeDefinition;
struct BattleReportTypeDefinition;
struct BattleSkillAnimationSettingsDefinition;
struct BattleTypeDefinition;
struct BookmarkTypeDefinition;
struct BroadcastDefinition;
struct BuffLimitationDefinition;
// Kept by value in SkillColourStates and returned by value from GetColour. The declarations do
// without the full type; a caller of GetColour doesn't.
struct Colour;
struct CommanderDefinition;
struct CraftingRecipeDefinition;
struct CraftingRecipeLevelDefinition;
struct DailyRewardDefinition;
struct EffectTypeDefinition;
struct EntityClassDefinition;
class EntityDefinition;
struct EntityPreExistingDefinition;
struct EntityTagDefinition;
struct EquipmentSlotDefinition;
struct FTUEDialogDefinition;
struct FTUETutorialDefinition;
struct HeroAvatarDefinition;
struct HeroEquipmentDefinition;
struct HeroLevelDefinition;
struct HeroStateDefinition;
struct InterstitialDefinition;
struct LanguageDefinition;
struct MapActivityAlertDefinition;
struct MonsterDefinition;
struct MonsterSortTypeDefinition;
struct MonsterTypeDefinition;
struct MonsterVariantTypeDefinition;
struct MonumentTierDefinition;
struct QuestCategoryDefinition;
struct QuestDefinition;
struct QuestSetDefinition;
struct RarityDefinition;
struct ReportDefinition;
struct ResearchCategoryDefinition;
struct ResourceClassDefinition;
struct ResourceDefinition;
class ResourceEffectDefinition;
struct ResourceSpeedupDefinition;
struct SettingDefinition;
struct SkillLevelEffectDefinition;
struct SkillParamStatTypeDefinition;
struct SquadStateDefinition;
struct StatDefinition;
struct StoreItem;
struct TeleportDefinition;
struct TerrainDefinition;
struct TileStateDefinition;
struct ToastCategoryDefinition;
struct ToastCategoryGroupDefinition;
struct ToastDataDefinition;
struct TroopProductionCost;
struct VipLevelDefinition;

namespace Server {
// The events and handlers below take these by reference, alone or in a vector, so the protocol's
// headers can stay out of this one.
struct GameDefinitionsOverrides;
struct StoreBundleDefinition;
struct UpdateGameDefinitions;
}  // namespace Server

/// The static data of the game, which the server sends in one message and the device keeps:
///
///   if (auto quest = GameDefinitions::Quests[id]) title = quest->Labels[LabelTypes::Name];
///
/// A table gives nothing for a key that it lacks. Later messages replace entries and take none
/// away; who holds a definition keeps it as it was.
class GameDefinitions : public MonoSingleton<GameDefinitions> {
 public:
  // The Ref is empty for a key that the table lacks, so test it before use; the server decides
  // which keys there are.
  template <class Key, class Definition>
  using Table = Global<DictionaryWithDefault<Key, Ref<Definition>>>;
  // Holds the value itself, so there is no Ref to test: a missing key gives a default value, which
  // may look like a real one. Find or ContainsKey tells them apart.
  template <class Key, class Value>
  using Values = Global<DictionaryWithDefault<Key, Value>>;

  // The leading :: names the enum, since within the class the same name belongs to the table.
  // Enums whose name no table shares, such as ArkStates, do without it.
  static Table<::AllianceJoinPrerequisites, AllianceJoinPrerequisiteDefinition>
      AllianceJoinPrerequisites;
  static Table<::AllianceMemberLevels, AllianceMemberLevelDefinition> AllianceMemberLevels;
  static Table<::AlliancePermissions, AlliancePermissionDefinition> AlliancePermissions;
  static Table<::AllianceRecruitStatuses, AllianceRecruitStatusDefinition> AllianceRecruitStatuses;
  static Table<int, AllianceResearchPointTierDefinition> AllianceResearchPointTiers;
  // Kept as texts, with an empty one for a setting that came without a value.
  static Values<::AllianceSettings, std::string> AllianceSettings;
  // Settings are changed in place, by a fill as well as by overrides, so a held Ref follows along.
  static Table<GlobalSettings, SettingDefinition> AllGlobalSettingDefinitions;
  static Table<int, ArkLevelDefinition> ArkLevelDefinitions;
  static Table<ArkStates, ArkStateDefinition> ArkStateDefinitions;
  static Table<AuctionSortTypes, AuctionSortTypeDefinition> AuctionSortTypeDefinitions;
  static Values<BaseSubTypes, std::int32_t> BaseSubTypeValues;
  static Table<BattleReportContextTypes, BattleReportContextTypeDefinition>
      BattleReportContextTypeDefinitions;
  static Table<BattleReportTypes, BattleReportTypeDefinition> BattleReportTypeDefinitions;
  static Table<int, BattleSkillAnimationSettingsDefinition> BattleSkillAnimationSettingsDefinitions;
  static Table<BattleTypes, BattleTypeDefinition> BattleTypeDefinitions;
  static Table<BookmarkTypes, BookmarkTypeDefinition> BookmarkTypesDefinitions;
  static Table<::Broadcasts, BroadcastDefinition> Broadcasts;
  static Table<::Resources, BuffLimitationDefinition> BuffLimitations;
  static Table<::Commanders, CommanderDefinition> Commanders;
  static Table<int, CraftingRecipeLevelDefinition> CraftingRecipeLevels;
  static Table<::Resources, CraftingRecipeDefinition> CraftingRecipes;
  static Table<::DailyRewards, DailyRewardDefinition> DailyRewards;
  static Table<::EffectTypes, EffectTypeDefinition> EffectTypes;
  static Table<::Entities, EntityDefinition> Entities;
  static Table<::EntityClasses, EntityClassDefinition> EntityClasses;
  // Shares its key type with Entities; of several records for one entity the first is kept.
  static Table<::Entities, EntityPreExistingDefinition> EntityPreExisting;
  static Table<::EntityTags, EntityTagDefinition> EntityTags;
  static Table<::EquipmentSlots, EquipmentSlotDefinition> EquipmentSlots;
  static Table<FTUEDialogData, FTUEDialogDefinition> FTUEDialogDataDefinitions;
  static Table<FTUETypes, FTUETutorialDefinition> FTUETutorialDefinitions;
  static Table<::HeroAvatars, HeroAvatarDefinition> HeroAvatars;
  // Looked up by a resource, as CraftingRecipes is, so one key serves both tables.
  static Table<::Resources, HeroEquipmentDefinition> HeroEquipment;
  static Table<int, HeroLevelDefinition> HeroLevels;
  static Table<::HeroStates, HeroStateDefinition> HeroStates;
  static Table<::InterstitialTypes, InterstitialDefinition> InterstitialTypes;
  // Finds the same objects as LanguageDefinitions, by the language's code instead of its enum
  // value.
  static Table<std::string, LanguageDefinition> LanguageCodeDefinitions;
  static Table<Languages, LanguageDefinition> LanguageDefinitions;
  static Table<MapActivityAlertTypes, MapActivityAlertDefinition> MapActivityAlerts;
  static Table<::MonsterSortTypes, MonsterSortTypeDefinition> MonsterSortTypes;
  static Table<::MonsterTypes, MonsterTypeDefinition> MonsterTypes;
  static Table<::MonsterVariantTypes, MonsterVariantTypeDefinition> MonsterVariantTypes;
  static Table<::Monsters, MonsterDefinition> Monsters;
  static Table<int, MonumentTierDefinition> MonumentTierDefinitions;
  static Table<::Stats, StatDefinition> PlayerStats;
  static Table<::QuestCategories, QuestCategoryDefinition> QuestCategories;
  static Values<int, float> QuestRewardTiers;  // by castle level
  static Table<::QuestSets, QuestSetDefinition> QuestSets;
  static Table<::Quests, QuestDefinition> Quests;
  static Table<::Rarities, RarityDefinition> Rarities;
  static Table<ReportTypes, ReportDefinition> Reports;
  static Table<::ResearchCategories, ResearchCategoryDefinition> ResearchCategories;
  static Table<::ResourceClasses, ResourceClassDefinition> ResourceClasses;
  static Table<::Resources, ResourceEffectDefinition> ResourceEffects;
  static Table<::Resources, ResourceSpeedupDefinition> ResourceSpeedups;
  // Limits and rates in here can change between fills, through overrides; _onResourcesOverridden
  // tells which entries to read again.
  static Table<::Resources, ResourceDefinition> Resources;
  static Values<::SkillColourStates, Colour> SkillColourStates;
  // Gathers the records of one rarity in one entry. A message with such records empties the table
  // first, so don't hold on to the address of an entry across a fill.
  static Global<DictionaryWithNew<::Rarities, SkillLevelEffectDefinition>> SkillLevelEffects;
  static Table<SkillParamStatTypes, SkillParamStatTypeDefinition> SkillParamStats;
  static Table<SquadStates, SquadStateDefinition> SquadStateDefinitions;
  static Table<::StoreItems, StoreItem> StoreItems;
  static Table<Teleports, TeleportDefinition> TeleportDefinitions;
  static Table<::Terrains, TerrainDefinition> Terrains;
  static Table<::TileStates, TileStateDefinition> TileStates;
  static Table<NotificationCategories, ToastCategoryDefinition> ToastCategoryDefinitions;
  static Table<NotificationCategoryGroups, ToastCategoryGroupDefinition>
      ToastCategoryGroupDefinitions;
  static Table<NotificationTypes, ToastDataDefinition> ToastDefinitions;
  // The key is a race, which is one of the monster types, so a value from Races can be looked up
  // here.
  static Table<::MonsterTypes, TroopProductionCost> TroopProductionCosts;
  static Table<int, VipLevelDefinition> VipLevels;

  /// The races that can be played, in the server's order.
  static Global<std::vector<::MonsterTypes>> Races;
  /// What the terrain codes of packed map tiles mean.
  static Global<std::vector<::Terrains>> terrainRemap;

  /// Settings by which the server tunes the game; 0, false or an empty text where it has none.
  static int GlobalSettingAsInt(GlobalSettings setting);
  static float GlobalSettingAsFloat(GlobalSettings setting);
  static bool GlobalSettingAsBool(GlobalSettings setting);
  // The reference can point into the setting itself; copy the text to keep it beyond the next
  // change of settings.
  static const std::string& GlobalSettingAsString(GlobalSettings setting);

  static Colour GetColour(::SkillColourStates state);

  /// The version of what the device has kept, for the server; empty when that can't be used.
  static Global<std::string> Hash;
  // True once the tables have been filled, from the device or from the server.
  static bool IsUpToDate();
  /// The tables were filled.
  static Global<Event<>> _onDefinitionsUpdated;
  /// The server changed the rates or limits of these resources.
  static Global<Event<const std::vector<::Resources>&>> _onResourcesOverridden;
  /// The store's offers, which come along with the definitions.
  static Global<Event<const std::vector<Server::StoreBundleDefinition>&>> _onStoreBundles;

  /// Fills the tables from what the device has kept.
  static void LoadFromCache();

 protected:
  void OnCreate() override;

 private:
  // Raises _onStoreBundles and then _onDefinitionsUpdated when the tables are done. A new table
  // has to be filled here once to serve both the cache and the server.
  static void Fill(const Server::UpdateGameDefinitions& message);
  // Tries to keep a message that has a version on the device before the tables are filled, and
  // brings Hash in line with the result.
  void OnUpdateGameDefinitions(const Server::UpdateGameDefinitions& message);
  // Goes back to the kept definitions first if asked to, then changes single fields. The overrides
  // aren't written to the device, so a later load from the cache doesn't bring them back.
  void OnGameDefinitionsOverrides(const Server::GameDefinitionsOverrides& overrides);
};
