/*
 * Turns the server's definitions message into lookup tables and keeps a copy of that message on
 * the device. Data take one path into the tables, GameDefinitions::Fill, whether they come from
 * the cache file or from the server; it runs the group fillers, ties research to its categories
 * and then raises the events. Overrides come on top: they change single fields of definitions that
 * are already in the tables, so a reset first fills from the cache again. Hash follows the state
 * of the cache file and is empty when that can't be used.
 */
#include "definitions/GameDefinitions.h"

#include <algorithm>

#include "definitions/AllianceDefinitions.h"
#include "definitions/CatalogueDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "definitions/InterstitialDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "definitions/NotificationDefinitions.h"
#include "definitions/QuestDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "definitions/RewardDefinitions.h"
#include "definitions/SettingDefinition.h"
#include "definitions/SkillDefinitions.h"
#include "definitions/StoreDefinitions.h"
#include "definitions/TutorialDefinitions.h"
#include "diagnostics/VNOutput.h"
#include "engine/objects/Members.h"
#include "engine/platform/Files.h"
#include "engine/platform/Folders.h"
#include "enums/EntityCategories.h"
#include "enums/GlobalSettings.h"
#include "net/GameServer4X.h"
#include "protocol/Body.h"
#include "protocol/ByteBuffer.h"

MEMBERS(GameDefinitions)

namespace {

using D = GameDefinitions;
// Set by a fill from the cache as well as by one from the server, so true means that the tables
// can be read, not that the server has just confirmed them.
Global<bool> isUpToDate;

std::filesystem::path CacheFile() { return Folders::persistentData / "Definitions"; }

/// Puts what is made of each record under the record's key; the last one of a key stays.
template <class Key, class Made, class Record, class RecordKey>
void Fill(D::Table<Key, Made>& table, const std::vector<Record>& records, RecordKey Record::*key) {
  // The key is converted, since a record may carry it as another type than the table does. New
  // makes a fresh object for each record, so a Ref taken earlier still points at the former
  // definition. Records with the keys 3, 4 and 3 leave two entries, with the third record's data
  // under 3.
  for (const Record& record : records) table.Set(Key(record.*key), New<Made>(record));
}

template <class Key, class Value, class Record>
void FillValues(D::Values<Key, Value>& table, const std::vector<Record>& records, Key Record::*key,
                Value Record::*value) {
  for (const Record& record : records) table.Set(record.*key, record.*value);
}

void FillCity(const Server::UpdateGameDefinitions& m) {
  Fill(D::Entities, m.entities, &Server::EntityDefinition::type);
  Fill(D::EntityTags, m.entityTags, &Server::EntityTagDefinition::tag);
  Fill(D::EntityClasses, m.entityClasses, &Server::EntityClassDefinition::type);
  for (const auto& record : m.entityPreExisting) {  // here the first one of a key stays
    // Set would let a later record win, so a key that the table already has is passed over: of two
    // records of one type, the second is dropped.
    if (D::EntityPreExisting.ContainsKey(record.type)) continue;
    D::EntityPreExisting.Set(record.type, New<EntityPreExistingDefinition>(record));
  }
  Fill(D::ResearchCategories, m.researchCategories, &Server::ResearchCategoryDefinition::type);
}

void FillMap(const Server::UpdateGameDefinitions& m) {
  Fill(D::Terrains, m.terrain, &Server::TerrainDefinition::type);
  Fill(D::TileStates, m.tileStates, &Server::TileStates::tileState);
  Fill(D::SquadStateDefinitions, m.squadStates, &Server::SquadStateDefinition::squadState);
  Fill(D::ArkLevelDefinitions, m.arkLevels, &Server::ArkLevelDefinition::level);
  Fill(D::ArkStateDefinitions, m.arkStates, &Server::ArkStateDefinition::arkStates);
  Fill(D::TeleportDefinitions, m.teleports, &Server::TeleportDefinition::type);
  Fill(D::MapActivityAlerts, m.mapActivityAlertTypes,
       &Server::MapActivityAlertDefinition::mapActivityAlertTypes);
  Fill(D::BookmarkTypesDefinitions, m.bookmarkTypes, &Server::BookmarkDefinition::type);
  FillValues(D::BaseSubTypeValues, m.baseSubTypes, &Server::BaseSubTypes::uniqueId,
             &Server::BaseSubTypes::value);
  // A message without a remap leaves the earlier one in force; emptying it would leave packed
  // tiles with no terrain to look up.
  if (m.terrainIndexRemap.empty()) return;
  // The code is the position in the vector, which has as many places as there are records. Places
  // that no record names keep the enum's zero value. With records for the codes 0, 2 and 5 there
  // are three places: 0 and 2 are set, 1 stays zero, and 5 is left out as it lies past the end.
  std::vector<Terrains> remap(m.terrainIndexRemap.size());
  for (const Server::EnumIndexRemap& code : m.terrainIndexRemap) {
    if (code.index >= 0 && std::size_t(code.index) < remap.size())
      remap[code.index] = code.enumValue;
  }
  D::terrainRemap = std::move(remap);
}

void FillCards(const Server::UpdateGameDefinitions& m) {
  Fill(D::Commanders, m.commanders, &Server::CommanderDefinition::uniqueId);
  Fill(D::Monsters, m.monsters, &Server::MonsterDefinition::uniqueId);
  Fill(D::MonsterTypes, m.monsterTypes, &Server::MonsterTypeDefinition::monsterType);
  Fill(D::MonsterVariantTypes, m.monsterVariantTypes,
       &Server::MonsterVariantTypeDefinition::uniqueId);
  Fill(D::MonsterSortTypes, m.monsterSortTypes, &Server::MonsterSortTypeDefinition::sortType);
  Fill(D::Rarities, m.rarities, &Server::Rarity::rarity);
  Fill(D::TroopProductionCosts, m.troopProductionCosts, &Server::TroopProductionCost::race);
  Fill(D::SkillParamStats, m.skillParamStats, &Server::SkillParamStat::name);
  Fill(D::BattleSkillAnimationSettingsDefinitions, m.battleSkillAnimationSettings,
       &Server::BattleSkillAnimationSettings::skill);
  for (const Server::ColourMap& one : m.skillColourStates) {
    D::SkillColourStates.Set(one.skillState, definitions::ToColour(one.rgb));
  }
  // Records of one rarity share an entry and are added to it, where the tables above replace
  // theirs. So this one is emptied first, or the records of an earlier fill would stay among the
  // new ones. A message without such records leaves it as it was.
  if (!m.skillLevelEffects.empty()) D::SkillLevelEffects.Clear();
  for (const Server::SkillLevelEffectDefinition& one : m.skillLevelEffects) {
    D::SkillLevelEffects[one.rarity].Add(one);
  }
  // Comes after MonsterTypes is filled and reads the whole table, since types of earlier fills
  // stay in it. Without the clear, a second fill would list the races twice, and a type that is no
  // longer active would remain.
  D::Races.clear();
  for (const auto& [type, definition] : D::MonsterTypes) {
    if (definition->isActive && definition->isRace) D::Races.push_back(type);
  }
}

void FillHero(const Server::UpdateGameDefinitions& m) {
  Fill(D::HeroLevels, m.heroLevels, &Server::HeroLevelDefinition::level);
  Fill(D::HeroAvatars, m.heroAvatars, &Server::HeroAvatarDefinition::avatarId);
  Fill(D::HeroStates, m.heroStates, &Server::HeroStateDefinition::state);
  Fill(D::HeroEquipment, m.heroEquipment, &Server::HeroEquipmentDefinition::type);
  Fill(D::EquipmentSlots, m.equipmentSlots, &Server::EquipmentSlotDefinition::type);
  Fill(D::CraftingRecipes, m.craftingRecipes, &Server::CraftingRecipeDefinition::resourceType);
  Fill(D::CraftingRecipeLevels, m.craftingRecipeLevels,
       &Server::CraftingRecipeLevelDefinition::level);
}

void FillResources(const Server::UpdateGameDefinitions& m) {
  Fill(D::Resources, m.resources, &Server::ResourceDefinition::type);
  Fill(D::ResourceSpeedups, m.resourceSpeedups, &Server::ResourceSpeedupDefinition::type);
  Fill(D::ResourceClasses, m.resourceClasses, &Server::ResourceClassDefinition::type);
  Fill(D::ResourceEffects, m.resourceEffects, &Server::ResourceEffectDefinition::type);
  Fill(D::StoreItems, m.storeItems, &Server::StoreItem::type);
  Fill(D::EffectTypes, m.effectTypes, &Server::EffectTypeDefinition::effectTypes);
  Fill(D::BuffLimitations, m.buffLimitations, &Server::BuffLimitationDefinition::type);
  Fill(D::PlayerStats, m.stats, &Server::StatDefinition::type);
  Fill(D::VipLevels, m.vipLevels, &Server::VipLevelDefinition::level);
  Fill(D::DailyRewards, m.dailyRewards, &Server::DailyRewardDefinition::rewardType);
}

void FillAlliance(const Server::UpdateGameDefinitions& m) {
  Fill(D::AllianceMemberLevels, m.allianceMemberLevels,
       &Server::AllianceMemberLevelDefinition::type);
  Fill(D::AlliancePermissions, m.alliancePermissions, &Server::AlliancePermissionDefinition::type);
  Fill(D::AllianceRecruitStatuses, m.allianceRecruitStatuses,
       &Server::AllianceRecruitStatusDefinition::type);
  Fill(D::AllianceJoinPrerequisites, m.allianceJoinPrerequisites,
       &Server::AllianceJoinPrerequisiteDefinition::type);
  Fill(D::AllianceResearchPointTiers, m.allianceResearchPointTiers,
       &Server::AllianceResearchPointTierDefinition::tier);
  Fill(D::MonumentTierDefinitions, m.monumentTiers, &Server::MonumentTierDefinition::level);
  // The records have the same type as those of the global settings, so the key is cast to the
  // alliance enum. A setting that comes without a value is stored as an empty text.
  for (const Server::Settings& setting : m.allianceSettings) {
    D::AllianceSettings.Set(AllianceSettings(setting.type), setting.value.value_or(""));
  }
}

void FillTheRest(const Server::UpdateGameDefinitions& m) {
  Fill(D::Quests, m.quests, &Server::QuestDefinition::questId);
  Fill(D::QuestCategories, m.questCategories, &Server::QuestCategoryDefinition::questCategories);
  Fill(D::QuestSets, m.questSets, &Server::QuestSetDefinition::questSet);
  FillValues(D::QuestRewardTiers, m.questRewardTiers,
             &Server::QuestRewardTierDefinition::castleLevel,
             &Server::QuestRewardTierDefinition::multiplier);
  Fill(D::Broadcasts, m.broadcasts, &Server::BroadcastDefinition::type);
  Fill(D::InterstitialTypes, m.interstitialTypes, &Server::InterstitialDefinition::type);
  Fill(D::ToastDefinitions, m.notificationTypes, &Server::NotificationDefinition::type);
  Fill(D::ToastCategoryDefinitions, m.notificationCategories,
       &Server::NotificationCategory::category);
  Fill(D::ToastCategoryGroupDefinitions, m.notificationCategoryGroups,
       &Server::NotificationCategoryGroup::categoryGroup);
  Fill(D::Reports, m.reports, &Server::ReportDefinition::reportType);
  Fill(D::BattleTypeDefinitions, m.battleTypes, &Server::BattleTypeDefinition::battleTypes);
  Fill(D::BattleReportTypeDefinitions, m.battleReportTypes,
       &Server::BattleReportTypeDefinition::type);
  Fill(D::BattleReportContextTypeDefinitions, m.battleReportContextTypes,
       &Server::BattleReportContextTypeDefinition::type);
  Fill(D::AuctionSortTypeDefinitions, m.auctionSortTypes,
       &Server::AuctionSortTypeDefinition::auctionSortTypes);
  Fill(D::FTUEDialogDataDefinitions, m.ftueDialogData, &Server::FTUEDialogDefinition::type);
  Fill(D::FTUETutorialDefinitions, m.ftueTutorials, &Server::FTUETutorialDefinition::type);
  for (const Server::LanguageDefinition& language : m.languages) {
    // One object goes into both tables, so a definition found by code is the very one found by
    // language.
    auto made = New<LanguageDefinition>(language);
    D::LanguageDefinitions.Set(language.language, made);
    // Languages sent without a code meet under the empty text, where the last one stays; they can
    // still be found by language.
    D::LanguageCodeDefinitions.Set(language.code.value_or(""), made);
  }
}

/// A setting that is known takes the new value and keeps its texts.
void FillSettings(const std::vector<Server::Settings>& settings) {
  for (const Server::Settings& setting : settings) {
    // The object stays and its value changes, so whoever holds the Ref reads the new value. If a
    // message names a setting twice, the second record finds the object made for the first and its
    // value wins.
    if (auto known = D::AllGlobalSettingDefinitions[setting.type]) {
      known->SetValue(setting.value);
    } else {
      D::AllGlobalSettingDefinitions.Set(setting.type, New<SettingDefinition>(setting));
    }
  }
}

/// Entities and categories refer to one another, so this waits for both.
void LetResearchWaitForItsCategory() {
  // Walks the whole table, so that an entity left from an earlier fill is tied to the latest
  // category object too.
  for (const auto& [type, entity] : D::Entities) {
    Ref<EntityUpgradeDefinition> first = entity->Upgrades[1];
    // The table gives an empty Ref for a category that it lacks, so WaitForCategory may be handed
    // a null pointer. Entities without an upgrade 1 are skipped.
    if (first) first->WaitForCategory(D::ResearchCategories[entity->researchCategory].get());
  }
}

/// Calls `change` with what the table has under the key of each override.
template <class Overrides, class Table, class Key, class Change>
void Override(const Overrides& overrides, const Table& table, Key key, const Change& change) {
  for (const auto& one : overrides) {
    // An override for a key that the table lacks is dropped, as there is no full definition to
    // change. The change is made in the stored object itself, so whoever holds its Ref sees it.
    if (auto known = table[one.*key]) change(*known, one);
  }
}

}  // namespace

// The header only declares the definition types; the group headers included here make them
// complete. A new table takes three steps: a declaration in the class, a definition here and a
// line in one of the group fillers.
GameDefinitions::Table<::AllianceJoinPrerequisites, AllianceJoinPrerequisiteDefinition>
    GameDefinitions::AllianceJoinPrerequisites;
GameDefinitions::Table<::AllianceMemberLevels, AllianceMemberLevelDefinition>
    GameDefinitions::AllianceMemberLevels;
GameDefinitions::Table<::AlliancePermissions, AlliancePermissionDefinition>
    GameDefinitions::AlliancePermissions;
GameDefinitions::Table<::AllianceRecruitStatuses, AllianceRecruitStatusDefinition>
    GameDefinitions::AllianceRecruitStatuses;
GameDefinitions::Table<int, AllianceResearchPointTierDefinition>
    GameDefinitions::AllianceResearchPointTiers;
GameDefinitions::Values<::AllianceSettings, std::string> GameDefinitions::AllianceSettings;
GameDefinitions::Table<GlobalSettings, SettingDefinition>
    GameDefinitions::AllGlobalSettingDefinitions;
GameDefinitions::Table<int, ArkLevelDefinition> GameDefinitions::ArkLevelDefinitions;
GameDefinitions::Table<ArkStates, ArkStateDefinition> GameDefinitions::ArkStateDefinitions;
GameDefinitions::Table<AuctionSortTypes, AuctionSortTypeDefinition>
    GameDefinitions::AuctionSortTypeDefinitions;
GameDefinitions::Values<BaseSubTypes, std::int32_t> GameDefinitions::BaseSubTypeValues;
GameDefinitions::Table<BattleReportContextTypes, BattleReportContextTypeDefinition>
    GameDefinitions::BattleReportContextTypeDefinitions;
GameDefinitions::Table<BattleReportTypes, BattleReportTypeDefinition>
    GameDefinitions::BattleReportTypeDefinitions;
GameDefinitions::Table<int, BattleSkillAnimationSettingsDefinition>
    GameDefinitions::BattleSkillAnimationSettingsDefinitions;
GameDefinitions::Table<BattleTypes, BattleTypeDefinition> GameDefinitions::BattleTypeDefinitions;
GameDefinitions::Table<BookmarkTypes, BookmarkTypeDefinition>
    GameDefinitions::BookmarkTypesDefinitions;
GameDefinitions::Table<::Broadcasts, BroadcastDefinition> GameDefinitions::Broadcasts;
GameDefinitions::Table<::Resources, BuffLimitationDefinition> GameDefinitions::BuffLimitations;
GameDefinitions::Table<::Commanders, CommanderDefinition> GameDefinitions::Commanders;
GameDefinitions::Table<int, CraftingRecipeLevelDefinition> GameDefinitions::CraftingRecipeLevels;
GameDefinitions::Table<::Resources, CraftingRecipeDefinition> GameDefinitions::CraftingRecipes;
GameDefinitions::Table<::DailyRewards, DailyRewardDefinition> GameDefinitions::DailyRewards;
GameDefinitions::Table<::EffectTypes, EffectTypeDefinition> GameDefinitions::EffectTypes;
GameDefinitions::Table<::Entities, EntityDefinition> GameDefinitions::Entities;
GameDefinitions::Table<::EntityClasses, EntityClassDefinition> GameDefinitions::EntityClasses;
GameDefinitions::Table<::Entities, EntityPreExistingDefinition> GameDefinitions::EntityPreExisting;
GameDefinitions::Table<::EntityTags, EntityTagDefinition> GameDefinitions::EntityTags;
GameDefinitions::Table<::EquipmentSlots, EquipmentSlotDefinition> GameDefinitions::EquipmentSlots;
GameDefinitions::Table<FTUEDialogData, FTUEDialogDefinition>
    GameDefinitions::FTUEDialogDataDefinitions;
GameDefinitions::Table<FTUETypes, FTUETutorialDefinition> GameDefinitions::FTUETutorialDefinitions;
GameDefinitions::Table<::HeroAvatars, HeroAvatarDefinition> GameDefinitions::HeroAvatars;
GameDefinitions::Table<::Resources, HeroEquipmentDefinition> GameDefinitions::HeroEquipment;
GameDefinitions::Table<int, HeroLevelDefinition> GameDefinitions::HeroLevels;
GameDefinitions::Table<::HeroStates, HeroStateDefinition> GameDefinitions::HeroStates;
GameDefinitions::Table<::InterstitialTypes, InterstitialDefinition>
    GameDefinitions::InterstitialTypes;
GameDefinitions::Table<std::string, LanguageDefinition> GameDefinitions::LanguageCodeDefinitions;
GameDefinitions::Table<Languages, LanguageDefinition> GameDefinitions::LanguageDefinitions;
GameDefinitions::Table<MapActivityAlertTypes, MapActivityAlertDefinition>
    GameDefinitions::MapActivityAlerts;
GameDefinitions::Table<::MonsterSortTypes, MonsterSortTypeDefinition>
    GameDefinitions::MonsterSortTypes;
GameDefinitions::Table<::MonsterTypes, MonsterTypeDefinition> GameDefinitions::MonsterTypes;
GameDefinitions::Table<::MonsterVariantTypes, MonsterVariantTypeDefinition>
    GameDefinitions::MonsterVariantTypes;
GameDefinitions::Table<::Monsters, MonsterDefinition> GameDefinitions::Monsters;
GameDefinitions::Table<int, MonumentTierDefinition> GameDefinitions::MonumentTierDefinitions;
GameDefinitions::Table<::Stats, StatDefinition> GameDefinitions::PlayerStats;
GameDefinitions::Table<::QuestCategories, QuestCategoryDefinition> GameDefinitions::QuestCategories;
GameDefinitions::Values<int, float> GameDefinitions::QuestRewardTiers;
GameDefinitions::Table<::QuestSets, QuestSetDefinition> GameDefinitions::QuestSets;
GameDefinitions::Table<::Quests, QuestDefinition> GameDefinitions::Quests;
GameDefinitions::Table<::Rarities, RarityDefinition> GameDefinitions::Rarities;
GameDefinitions::Table<ReportTypes, ReportDefinition> GameDefinitions::Reports;
GameDefinitions::Table<::ResearchCategories, ResearchCategoryDefinition>
    GameDefinitions::ResearchCategories;
GameDefinitions::Table<::ResourceClasses, ResourceClassDefinition> GameDefinitions::ResourceClasses;
GameDefinitions::Table<::Resources, ResourceEffectDefinition> GameDefinitions::ResourceEffects;
GameDefinitions::Table<::Resources, ResourceSpeedupDefinition> GameDefinitions::ResourceSpeedups;
GameDefinitions::Table<::Resources, ResourceDefinition> GameDefinitions::Resources;
GameDefinitions::Values<::SkillColourStates, Colour> GameDefinitions::SkillColourStates;
Global<DictionaryWithNew<::Rarities, SkillLevelEffectDefinition>>
    GameDefinitions::SkillLevelEffects;
GameDefinitions::Table<SkillParamStatTypes, SkillParamStatTypeDefinition>
    GameDefinitions::SkillParamStats;
GameDefinitions::Table<SquadStates, SquadStateDefinition> GameDefinitions::SquadStateDefinitions;
GameDefinitions::Table<::StoreItems, StoreItem> GameDefinitions::StoreItems;
GameDefinitions::Table<Teleports, TeleportDefinition> GameDefinitions::TeleportDefinitions;
GameDefinitions::Table<::Terrains, TerrainDefinition> GameDefinitions::Terrains;
GameDefinitions::Table<::TileStates, TileStateDefinition> GameDefinitions::TileStates;
GameDefinitions::Table<NotificationCategories, ToastCategoryDefinition>
    GameDefinitions::ToastCategoryDefinitions;
GameDefinitions::Table<NotificationCategoryGroups, ToastCategoryGroupDefinition>
    GameDefinitions::ToastCategoryGroupDefinitions;
GameDefinitions::Table<NotificationTypes, ToastDataDefinition> GameDefinitions::ToastDefinitions;
GameDefinitions::Table<::MonsterTypes, TroopProductionCost> GameDefinitions::TroopProductionCosts;
GameDefinitions::Table<int, VipLevelDefinition> GameDefinitions::VipLevels;
Global<std::vector<::MonsterTypes>> GameDefinitions::Races;
Global<std::vector<::Terrains>> GameDefinitions::terrainRemap;
Global<std::string> GameDefinitions::Hash;
Global<Event<>> GameDefinitions::_onDefinitionsUpdated;
Global<Event<const std::vector<::Resources>&>> GameDefinitions::_onResourcesOverridden;
Global<Event<const std::vector<Server::StoreBundleDefinition>&>> GameDefinitions::_onStoreBundles;

// The tables are static and can be filled from the cache without an instance. The instance is the
// link to the server: its two messages reach the tables once this has run.
void GameDefinitions::OnCreate() {
  MonoSingleton::OnCreate();
  GameServer4X::_onUpdateGameDefinitions += {this, &GameDefinitions::OnUpdateGameDefinitions};
  GameServer4X::_onGameDefinitionsOverrides += {this, &GameDefinitions::OnGameDefinitionsOverrides};
}

bool GameDefinitions::IsUpToDate() { return isUpToDate; }

// Entries whose keys the message lacks stay, since the group fillers set keys and remove none.
// Races is rebuilt whole, as are SkillLevelEffects and terrainRemap when the message has records
// for them.
void GameDefinitions::Fill(const Server::UpdateGameDefinitions& message) {
  FillSettings(message.globalSettings);
  FillResources(message);
  FillCity(message);
  FillMap(message);
  FillCards(message);
  FillHero(message);
  FillAlliance(message);
  FillTheRest(message);
  // Needs the entities and categories from FillCity, and has to be done before listeners hear of
  // the update and read the upgrades.
  LetResearchWaitForItsCategory();
  // The offers aren't stored here but handed on. The flag is set after this and before
  // _onDefinitionsUpdated, so during a first fill IsUpToDate is still false when the offers go out
  // and true when the update is announced.
  _onStoreBundles(message.storeBundles);
  isUpToDate = true;
  _onDefinitionsUpdated();
}

/// Hands over what the device has kept, if it can be read.
static void WithCached(const std::function<void(Server::UpdateGameDefinitions&)>& use) {
  std::optional<std::string> bytes = Files::Read(CacheFile());
  // Having nothing to read, as on a first start, is no cause for a warning.
  if (!bytes) return;
  // The call of use stands inside the try as well, so an exception from the filling is caught like
  // one from an unreadable body. Tables filled up to that point keep what they got.
  try {
    auto message = ReadBody<Server::UpdateGameDefinitions>(*bytes);
    use(message);
  } catch (const std::exception& error) {
    VNOutput::LogWarning(std::string("The definitions are asked for again: ") + error.what());
  }
}

void GameDefinitions::LoadFromCache() {
  // Emptied first, so that a missing or unreadable file leaves no version behind that the device
  // can't back with data.
  Hash = std::string();
  WithCached([](Server::UpdateGameDefinitions& message) {
    Fill(message);
    // Comes after Fill: if that throws, WithCached catches it and Hash stays empty.
    Hash = message.hash;
  });
}

void GameDefinitions::OnUpdateGameDefinitions(const Server::UpdateGameDefinitions& message) {
  // A message without a version is used but not kept; the file and Hash stay as they were.
  if (!message.hash.empty()) {
    ByteBuffer body;
    // The whole message is kept in the form that ReadBody takes in WithCached, so a load from the
    // cache goes through the same Fill as a message from the server.
    WriteBody(message, body);
    const bool isKept = Files::Write(CacheFile(), body);
    std::error_code error;
    if (!isKept) std::filesystem::remove(CacheFile(), error);  // it holds older ones
    // Say Hash is v1 and a message of v2 comes. If the file is written, Hash becomes v2. If not,
    // removal of the v1 file is tried and Hash goes empty, so it doesn't name a version that the
    // device can't load. The tables are filled with v2 either way.
    Hash = isKept ? message.hash : "";
  }
  Fill(message);
}

void GameDefinitions::OnGameDefinitionsOverrides(
    const Server::GameDefinitionsOverrides& overrides) {
  // Overrides are written into the definitions and the former values aren't remembered, so a reset
  // goes back to the cache file. It comes before the overrides below, or it would undo them. A
  // resource whose maxAmount of 100 was overridden to 150 returns to 100, then takes the amount in
  // this message if there is one. When the file can't be read, the tables stay as they are and the
  // overrides still apply.
  if (overrides.resetDefinitions) {
    WithCached([](Server::UpdateGameDefinitions& message) {
      // Fill still raises _onStoreBundles, with an empty list now.
      message.storeBundles.clear();  // the server has changed the offers since
      Fill(message);
    });
  }
  // The three fields are replaced together, so an override has to carry the ones that should stay
  // the same too.
  Override(overrides.resources, Resources, &Server::ResourceOverride::type,
           [](ResourceDefinition& resource, const Server::ResourceOverride& o) {
             resource.maxAmount = o.maxAmount;
             resource.resourceRate = o.resourceRate;
             resource.mapResourceRate = o.mapResourceRate;
           });
  if (!overrides.resources.empty()) {
    std::vector<::Resources> changed;
    // Taken straight from the message: a type that the table lacks is listed too, and one sent
    // twice is listed twice. The event follows the change, so a listener reads the new rates.
    for (const auto& one : overrides.resources) changed.push_back(one.type);
    _onResourcesOverridden(changed);
  }
  Override(overrides.entities, Entities, &Server::EntityOverride::type,
           [](EntityDefinition& entity, const auto& o) { entity.maxInstances = o.maxInstances; });
  Override(overrides.globalSettings, AllGlobalSettingDefinitions, &Server::SettingOverride::type,
           [](SettingDefinition& setting, const auto& o) { setting.SetValue(o.value); });
  Override(overrides.monsterTypes, MonsterTypes, &Server::MonsterTypeOverride::monsterType,
           [](MonsterTypeDefinition& type, const auto& o) {
             // Stats are merged one by one: a type with the stats A 10 and B 5 that gets an
             // override of A 12 ends up with A 12 and B 5.
             for (const Server::Stat& stat : o.stat) type.Stats.Set(stat.type, stat.value);
           });
  Override(overrides.troopProductionCosts, TroopProductionCosts,
           &Server::TroopProductionOverride::race,
           [](TroopProductionCost& cost, const auto& o) { cost.maxTroops = o.maxTroops; });
  Override(
      overrides.allianceMemberLevels, AllianceMemberLevels,
      &Server::AllianceMemberLevelOverride::type,
      [](AllianceMemberLevelDefinition& level, const auto& o) { level.unlocked = o.unlocked; });
}

int GameDefinitions::GlobalSettingAsInt(GlobalSettings setting) {
  Ref<SettingDefinition> known = AllGlobalSettingDefinitions[setting];
  // A missing setting reads like one that is set to 0; where the difference matters, look into
  // AllGlobalSettingDefinitions itself.
  return known ? known->asInt : 0;
}

float GameDefinitions::GlobalSettingAsFloat(GlobalSettings setting) {
  Ref<SettingDefinition> known = AllGlobalSettingDefinitions[setting];
  return known ? known->asFloat : 0;
}

bool GameDefinitions::GlobalSettingAsBool(GlobalSettings setting) {
  Ref<SettingDefinition> known = AllGlobalSettingDefinitions[setting];
  return known && known->asBool;
}

const std::string& GameDefinitions::GlobalSettingAsString(GlobalSettings setting) {
  static const std::string none;
  Ref<SettingDefinition> known = AllGlobalSettingDefinitions[setting];
  // The setting or its value may be missing, and both give the empty text, which is static because
  // a reference to it leaves the function. Otherwise the reference points into the setting, which
  // the table keeps alive; copy the text to hold on to it past a later SetValue.
  return known && known->value ? *known->value : none;
}

Colour GameDefinitions::GetColour(::SkillColourStates state) {
  // Find gives null for a state that the table lacks. The answer is a copy, so it stays good when
  // the table is filled again.
  const Colour* known = SkillColourStates.Find(state);
  return known ? *known : Colour();
}
