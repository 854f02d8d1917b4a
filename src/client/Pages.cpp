/*
 * Opens a page by the name of its scene, with parameters that give it something to show. Open
 * turns the name into an identifier, has ParametersFor make the parameters, and hands both to the
 * menu, dialog or overlay system by the page's type. The parameters draw on the shared state of
 * the game, so ids such as c1 or m2 must exist in the world the player has entered. Some cases
 * also change that state, and the change outlasts the page. Dialogs and overlays that show drawn
 * cards get them only after loading.
 */
#include "client/Pages.h"

#include "alliance/members/AllianceMemberLevelDisplay.h"
#include "alliance/members/AllianceMemberView.h"
#include "alliance/requests/AllianceRequest.h"
#include "alliance/trade/PlayerDonateDialog.h"
#include "chat/messages/ChatRoomMessageOptionsDialog.h"
#include "chat/players/ChatRoomContactView.h"
#include "city/buildings/BuildingPageParameters.h"
#include "core/CoroutineUtils.h"
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/InterstitialDefinitions.h"
#include "engine/content/Assets.h"
#include "engine/language/CRCUtils.h"
#include "engine/objects/Template.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/CityTiles.h"
#include "enums/Entities.h"
#include "enums/EntityCategories.h"
#include "enums/EntrenchmentTypes.h"
#include "enums/EquipmentSlots.h"
#include "enums/FTUEDialogData.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/ImageTypes.h"
#include "enums/InterstitialTypes.h"
#include "enums/LabelTypes.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "enums/Tasks.h"
#include "enums/Teleports.h"
#include "events/auction/AuctionPriceDialogs.h"
#include "map/bases/MapBaseListDialog.h"
#include "map/bases/ScoutingDialog.h"
#include "map/tile/MapTileMoreInfoDialog.h"
#include "model/alliance/AllianceState.h"
#include "model/alliance/AllianceTradingHelpDialogParameters.h"
#include "model/arena/ArenaState.h"
#include "model/arena/CityRewardDialogParameters.h"
#include "model/bases/ArkInfoDialogParameters.h"
#include "model/bases/BaseState.h"
#include "model/bases/TeleportDialogParameters.h"
#include "model/bases/TeleportState.h"
#include "model/battles/BattleHistoryDialogParameters.h"
#include "model/battles/BattleLogDisplayDialogParameters.h"
#include "model/cards/CardDetailDialogParameters.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/ResearchPageParameters.h"
#include "model/cards/SkillInfoParameters.h"
#include "model/chat/ChatState.h"
#include "model/entities/EntityPageParameters.h"
#include "model/entities/EntityState.h"
#include "model/entities/ResearchTreeDialogParameters.h"
#include "model/events/EventDialogParameters.h"
#include "model/events/EventState.h"
#include "model/heroes/CraftingChances.h"
#include "model/heroes/CraftingPageParameters.h"
#include "model/heroes/HeroInfo.h"
#include "model/heroes/ShameHeroDialogParameters.h"
#include "model/interstitials/InterstitialsDialogParameters.h"
#include "model/map/BookmarkPageParameters.h"
#include "model/map/BookmarkState.h"
#include "model/map/MapData.h"
#include "model/map/RenameBookmarkDialogParameters.h"
#include "model/map/Tile.h"
#include "model/map/TileInfoDialogParameters.h"
#include "model/map/TileUnitDetailsDialogParameters.h"
#include "model/player/PlayerState.h"
#include "model/player/ResourceInventoryInfo.h"
#include "model/quests/QuestCompleteDialogParameters.h"
#include "model/quests/QuestState.h"
#include "model/rewards/DailyRewardState.h"
#include "model/rewards/LootDialogParameters.h"
#include "model/squads/SquadSelectDialogParameters.h"
#include "model/squads/SquadState.h"
#include "model/store/ItemStorePageParameters.h"
#include "model/store/SpendGate.h"
#include "model/store/StoreBundlePurchaseCallbackParameters.h"
#include "model/store/StoreBundleState.h"
#include "model/store/StoreDialogParameters.h"
#include "net/ServerTime.h"
#include "protocol/AllianceTrade.h"
#include "protocol/Resources.h"
#include "protocol/Teleports.h"
#include "squads/synthesis/dialogs/SynthesisOutcome.h"
#include "store/CardDrawRevealOverlay.h"
#include "tutorial/guide/FTUEDataDialog.h"
#include "ui/lists/SortFilterDialog.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/GuiList.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"
#include "ui/pages/TypePageParameters.h"
#include "views/cards/CardDetailStatView.h"
#include "views/cards/CardFilters.h"
#include "views/protection/EntrenchmentTimeDialogue.h"
#include "views/protection/ShieldWarningDialog.h"
#include "views/resources/ResourceView.h"
#include "views/rewards/CardDraws.h"
#include "views/spending/ConsumeMultipleDialog.h"
#include "views/squads/UnitRenameDialog.h"

namespace {

// The loop returns in its first round and serves only to reach the first entry. An empty inventory
// gives null, which ParametersFor takes as the sign that nobody is logged in.
Ref<Monster> AnyMonster() {
  for (const auto& [id, monster] :
       CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real)) {
    return monster;
  }
  return {};
}

/// The player's own, where there is always somebody who fights.
Ref<Tile> FrontierBase() {
  // A new tile and not the map's own, so that setting its building changes nothing in MapData.
  const auto tile = New<Tile>(47, 30, nullptr);
  tile->BuildingType = Entities::FrontierBase;
  return tile;
}

/// One that the map knows.
Ref<Tile> LandAt(int x, int y) {
  const Ref<Tile>& known = MapData::MainTileContainer().GetTile(x, y);
  // A valid tile is copied, so the page does not hold the object that belongs to the map.
  // Otherwise the page gets a bare tile with nothing but its coordinates.
  return known && known->Valid ? New<Tile>(*known) : New<Tile>(x, y, nullptr);
}

// One monster is both the card and the sacrifice, and its first skill is the one to enhance. It
// must have at least one skill, since front() needs an element.
SynthesisOutcome Outcome(const Ref<Monster>& monster, SynthesisResult result) {
  return {{.Type = SynthesisType::Enhance,
           .Card = monster,
           .Sacrifice = monster,
           .SkillId = monster->Skills.front()->EntityId()},
          result};
}

/// One that the player runs; null until he is logged in to the chat.
const ChatRoom* OwnChatRoom() {
  // Find gives a pointer to the entry, or null if the player is not in this room. The room stays
  // owned by the chat's state, so callers use the result at once and do not keep it.
  const Ref<ChatRoom>* room = ChatState::Instance->JoinedChatRooms.Find("hunters");
  return room ? room->get() : nullptr;
}

// The value of the enum is the CRC of the bundle's name. A misspelt name therefore still compiles,
// and shows only when the bundle is looked up.
Ref<StoreBundleDefinition> Offer(const char* name) {
  return StoreBundleState::Instance->StoreBundles[StoreBundles(CRCUtils::GenerateInt(name))];
}

// Goes from the name to the value in the same way as Offer does for bundles.
Resources Item(const char* name) { return Resources(CRCUtils::GenerateInt(name)); }

// The event is the shared one from EventState and not a copy: its score of 60 stays after the page
// has closed. Both event pages call this, so they show the same score.
Ref<EventItem> EventWithMedals() {
  const Ref<EventItem> event = EventState::Instance->Events["lanterns"];
  event->EventParticipationData.score = 60;
  return event;
}

// Fits all parameters that have a type, labels and images. If the type has no definition, labels
// and images keep their defaults, and the caller can still add its message.
template <class News>
News NewsOf(InterstitialTypes type) {
  News news;
  news.type = type;
  const Ref<InterstitialDefinition> kind = GameDefinitions::InterstitialTypes[type];
  if (kind) news.labels = kind->Labels;
  if (kind) news.images = kind->Images;
  return news;
}

// Borrows the avatar of the player's own hero, so the player and his hero must be known by now.
// ParametersFor comes here only after it has found a monster.
GuiPageParameters NewsOfSubjugation() {
  auto news = NewsOf<PlayerInterstitialsDialogParameters>(InterstitialTypes::PlayerSubjugated);
  news.message = "Corvane rules over your city now.";
  news.subjugationData = {.subjugatorName = "Corvane", .subjugatorId = "5", .isPlayer = true};
  news.subjugationData.heroInfo =
      Server::HeroInfo{.heroLevel = 7, .heroAvatar = PlayerState::me->HeroInfo->HeroAvatar};
  return news;
}

GuiPageParameters Announcement() {
  const auto id = [](const char* name) { return CRCUtils::GenerateInt(name); };
  // Labels and images are numbers made from names, so one lambda serves both. The types of
  // resources and their amounts are separate lists that belong together by position: the first
  // type, gold, goes with the first amount, 200.
  return BroadcastInterstitialsDialogParameters{
      New<BroadcastDefinition>(Server::BroadcastDefinition{
          .label = {{LabelTypes::Name, Strings(id("POPUP_BROADCAST"))},
                    {LabelTypes::Description, Strings(id("POPUP_WHAT_IS_NEW"))}},
          .image = {{ImageTypes::Main, id("events/lantern")},
                    {ImageTypes::Background, id("quests/stones")}},
          .resourceType = {Resources::Gold},
          .amount = {200},
          .menuToOpen = GuiPageIdentifier::s_menu_events})};
}

GuiPageParameters NewsOfPlace() {
  // Labels and images come from the definition of DebrisSpawn; only the message and the place are
  // added here.
  auto news = NewsOf<SmallInterstitialsDialogParameters>(InterstitialTypes::DebrisSpawn);
  news.message = "Stones of an old tower lie open. Whoever is first there takes them home.";
  news.location = {50, 25};
  return news;
}

GuiPageParameters NewsOfAlliance() {
  auto news = NewsOf<AllianceInterstitialsDialogParameters>(InterstitialTypes::JoinedAlliance);
  // The alliance is written out here and not looked up, so this page does not depend on what
  // AllianceState knows of a2. Its two members have nothing but their ids.
  news.allianceData.allianceInfo = Server::Alliance{
      .allianceId = "a2",
      .allianceName = "Mirefolk",
      .members = {{.playerId = "5"}, {.playerId = "6"}},
      .stats = {{Stats::Power, 1250000}, {Stats::Rank, 128}, {Stats::MaxMembers, 100}},
      .tagLine = "Out of the reeds",
      .tradeEfficiencyBonus = 0.25f,
      .wisdom = 1250};
  return news;
}

/// To a member who wants it, whatever the server has told of trades by now.
GuiPageParameters DonationOfIron() {
  // The parameters carry only the member's id and the resource, so the trade itself is written
  // into the shared member first. With 1500 of 4000 received, 2500 are still open. Without an
  // alliance, or without member 2 in it, the trade is skipped and the parameters are returned all
  // the same.
  const Ref<AllianceData> own = PlayerState::me->Alliance();
  if (const Ref<AllianceMember> member = own ? own->GetMember("2") : nullptr) {
    member->UpdateTrade(
        {.requestedResources = {{.type = Resources::Iron, .requested = 4000, .received = 1500}}});
  }
  return PlayerDonateDialogParameters{"2", Resources::Iron};
}

// Serves the pages that ParametersFor passes on, and may rely on the player being known. If he has
// no alliance, own is null and is handed on as it is.
GuiPageParameters ParametersForAlliance(GuiPageIdentifier page) {
  using enum GuiPageIdentifier;
  const Ref<AllianceData> own = PlayerState::me->Alliance();
  switch (page) {
    case s_dialog_alliance_manage:
      return AlliancePageParameters{own};
    case s_dialog_alliance_assign_rank:
      return AllianceRankAssignDialogParameters{
          .PlayerId = "4", .PlayerName = "Ysolde", .PlayerRank = 5};
    case s_dialog_alliance_rank_player_selection:
      return AllianceRankPlayerSelectionDialogParameters{AllianceMemberLevels::Trademaster, own};
    case s_dialog_alliance_request:
      return AllianceRequest{.Kind = AllianceRequest::Kinds::Join,
                             .Id = "7",
                             .Text = "I am new here. May I join?",
                             .Time = 1'700'000'000'000};
    default:
      // Joining and the summary end up here: they are shown alliance a2 and not the player's own.
      // So would any page that ParametersFor passes on without a case above.
      return AlliancePageParameters{AllianceState::GetAlliance("a2", true)};
  }
}

/// What some pages must be told, so that there is something to see: of the local world.
GuiPageParameters ParametersFor(GuiPageIdentifier page) {
  using enum GuiPageIdentifier;
  // Looks up one of the entities by its id. Some cases below use the result at once, as in
  // entity("r1")->Definition(), so their ids must exist.
  const auto entity = [](const char* id) { return EntityState::Instance->EntitiesById[id]; };
  const Ref<Monster> monster = AnyMonster();
  // From here on the cases use monster without asking again. Without one, every page gets empty
  // parameters.
  if (!monster) return {};  // nobody is logged in
  // Chosen by its id, so the card pages show the same monster each time, whichever one AnyMonster
  // comes upon first.
  const Ref<Monster> inSquad =
      CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real)["m2"];
  switch (page) {
    case s_dialog_alliance_manage:
    case s_dialog_alliance_assign_rank:
    case s_dialog_alliance_rank_player_selection:
    case s_dialog_alliance_request:
    case s_dialog_alliance_join:
    case s_dialog_alliance_summary:
      return ParametersForAlliance(page);
    case s_dialog_alliance_request_accept:
      // Takes news of having joined, unlike s_dialog_alliance_request, which takes the request
      // itself.
      return NewsOfAlliance();
    case s_menu_alliance_info:
      return BooleanPageParameters{true};
    case s_dialog_auction_bid:
      // A lot for bidding is built from the server's data, with its reserve of 240 already in it.
      // The page that sets a reserve gets a lot built from the card alone.
      return AuctionPriceDialogParameters{New<AuctionLot>(
          Server::Auction{.reserve = 240, .cardLevel = 6, .cardId = monster->CardId()}, false)};
    case s_dialog_auction_set_reserve:
      return AuctionPriceDialogParameters{New<AuctionLot>(monster)};
    case s_dialog_confirmation:
      return ConfirmationDialogParameters{.headingText = Strings::MENU_RELEASE_VASSAL,
                                          .infoText = {Strings::VASSAL_CONFIRM_RELEASE, {"Osric"}}};
    case s_dialog_teleport_warning:
      // The same kind of parameters as for the plain confirmation, but with both buttons named;
      // there they keep their defaults.
      return ConfirmationDialogParameters{.headingText = {Strings::TELEPORT_CASTLE_LEVEL, {"3"}},
                                          .infoText = {Strings::TELEPORT_THRESHOLD_TEXT, {"3"}},
                                          .okText = Strings::BUTTON_GO_ON,
                                          .cancelText = Strings::BUTTON_LATER};
    case s_dialog_daily_reward:
      return DailyRewardDialogParameters{DailyRewards(CRCUtils::GenerateInt("CityReward"))};
    case s_dialog_set_time:
      return EntrenchmentTimeDialogParameters{EntrenchmentTypes::Daily};
    case s_dialog_general_info:
      return GeneralInfoDialogParameters{Strings::MENU_ERROR, Strings::STORE_OFFER_OVER};
    case s_dialog_cannot_afford:
      // Ninety million of each, so the player falls short of both unless he owns at least that
      // much.
      return GoldFlowDialogParameters{
          {{Resources::Wood, 90'000'000}, {Resources::Silver, 90'000'000}}, {}};
    case s_dialog_purchase_confirm:
      return PurchaseConfirmationDialogParameters{ResourceAmount::Gold(1200), "Crate of timber"};
    case s_dialog_consume_multiple:
      return ConsumeMultipleDialogParameters{
          .ResourceToConsume = {Resources(CRCUtils::GenerateInt("Hourglass60")), 8}};
    case s_dialog_set_bookmark_name:
      return SetBookmarkNameDialogParameters{New<BookmarkDataTypeLocation>(41, 27), "Heather bay"};
    case s_dialog_rename_bookmark:
      return RenameBookmarkDialogParameters{"k1", "Old ruin"};
    case s_dialog_chat_bookmark:
      return BookmarkPageParameters{"1"};
    case s_dialog_chat_message_details:
      // The room is null until the chat has let the player in, and the page then opens with empty
      // parameters. Otherwise the last message is taken, so the room must have one.
      if (!OwnChatRoom()) return {};
      return ChatRoomMessageOptionsDialogParameters{OwnChatRoom()->Messages.back()};
    case s_dialog_chat_room_contact_options:
      // As with the messages: without a room there are no parameters, and with one there must be
      // somebody in it.
      if (!OwnChatRoom()) return {};
      return ChatRoomContactOptionsDialogParameters{OwnChatRoom()->PlayersInRoom.back()};
    case s_dialog_unit_rename:
      return UnitRenameDialogParameters{"Heathguard"};
    case s_dialog_monster_details:
    case s_dialog_monster_production:
      return CardDetailDialogParameters{.Card = inSquad};
    case s_dialog_commander_details:
      // Looked up among the commanders. An id counts only within its own kind: the bookmark to
      // rename above is called k1 too.
      return CardDetailDialogParameters{.Card = CardInventoryState::Instance->GetCommanders(
                                            CardInventoryState::Group::Real)["k1"]};
    case s_dialog_ballista:
      return BuildingParameters{entity("c19")};
    case s_dialog_collect_crystals:
      return BuildingParameters{entity("c2")};
    case s_dialog_oversight_details:
      return BuildingParameters{entity("c9")};
    case s_menu_mana_convert:
      // A new entity that EntityState does not know, where the buildings above are looked up by
      // their ids.
      return BuildingParameters{New<Entity>(Entities::Resource4Works, 1)};
    case s_dialog_stat_breakdown:
    case s_dialog_stat_points:
    case s_dialog_reset_stat_points:
      return CardStatBreakdownDialogParameters{inSquad, Stats::Attack};
    case s_dialog_squad_overview:
      // The squad is passed as an object and again by its id, so both have to name the same one.
      return SquadOverviewDialogParameters{SquadState::Instance->Squads["s1"], "s1"};
    case s_dialog_squad_selection:
      // The target is a bare tile: it has a place, but nothing of what the map knows about it.
      return SquadSelectDialogParameters{.TaskType = Tasks::Attack,
                                         .TileData = New<Tile>(50, 25, nullptr)};
    case s_menu_arena_contests:
      return ArenaCampaignContestsPageParameters{"heath"};
    case s_dialog_battle_history:
      return BattleHistoryDialogParameters{.tileData = FrontierBase()};
    case s_dialog_battle_report:
    case s_menu_battle_anamatic:
      // The report and s_menu_battle_anamatic are told of the same battle.
      return BattleLogDisplayDialogParameters("forest");
    case s_menu_synthesis_animation:
      // The same attempt as for the retry below; only the result differs between the two pages.
      return Outcome(monster, SynthesisResult::Success);
    case s_dialog_synthesis_retry:
      return Outcome(monster, SynthesisResult::FailureWithRetry);
    case s_dialog_synthesis_research:
      return ResearchPageParameters{monster, monster->Skills.back()};
    case s_dialog_skill_info:
      return SkillInfoParameters{monster->Skills.front()};
    case s_dialog_skill_reward:
      // Both values are taken from the first skill, so the entity is the one that belongs to it.
      return EntityBreakdownParameters{monster->Skills.front()->Entity(), monster->Skills.front()};
    case s_dialog_speedup:
      return EntitySpeedupParameters{entity("r3")};
    case s_dialog_speedup_request:
      return SpeedupRequestParameters{.DesiredCategory = EntityCategories::ResearchTree};
    case s_dialog_building_upgrade_breakdown:
      return EntityBreakdownParameters{entity("c1")};
    case s_overlay_city_context_menu:
      // Told of a slot and not of an entity. NeedsCity names this page, so the city map is opened
      // behind it.
      return CityBuildingInfoDialogParameters{CityTiles::Plot54};
    case s_dialog_city_building_list:
      // Also told of a slot, a different one from the context menu's, and also shown over the city
      // map.
      return CityBuildingListDialogParameters{CityTiles::Plot56};
    case s_dialog_city_building_info:
    case s_dialog_city_build_req:
      // The two pages share a building, but only s_dialog_city_build_req gets the city map behind
      // it.
      return BuildingParameters{entity("c6")};
    case s_dialog_city_reward:
      return CityRewardDialogParameters{.Entity = entity("c12")};
    case s_dialog_research_breakdown:
      return EntityBreakdownParameters{entity("r1")};
    case s_dialog_player_profile:
      return PlayerPageParameters{"2"};
    case s_dialog_conqueror_rename:
      return StringPageParameters{PlayerState::me->OriginalName()};
    case s_dialog_shame_hero:
      return ShameHeroDialogParameters{PlayerState::me};
    case s_dialog_hero_states:
      return NewsOfSubjugation();
    case s_dialog_vip_rewards:
      // A rise of two levels at once, from 1 to 3, so levels 2 and 3 are both new.
      return VipRewardsParameters{.NewLevel = 3, .OldLevel = 1};
    case s_dialog_power_breakdown:
      return PowerBreakdownDialogParameters{.PlayerId = "1"};
    case s_dialog_bundle_details:
      return BundleDetailsParameters{Offer("RareCards")};
    case s_dialog_premium_bundle_details:
      return BundleDetailsParameters{Offer("PremiumCards")};
    case s_dialog_card_draw_results_page:
    case s_overlay_card_draw_animation:
      // Tells only of the purchase. The cards that were drawn are not part of it: ShowDrawnCards
      // adds them once the page is there.
      return StoreBundlePurchaseCallbackParameters{
          .Bundle = Offer("RareCards"),
          .PurchaseRequest = {.spendResources = {{.type = Resources::Gold}}}};
    case s_dialog_card_draw_all:
    case s_dialog_card_gatcha_breakdown:
      return CardDrawAllDialogParameters{Offer("RareCards")};
    case s_dialog_general_store:
      return ItemStorePageParameters{ItemStoreTabs::Wood, entity("c1")};
    case s_dialog_help_premium_bundles:
      return BundleHelpDialogParameters{Offer("PremiumCards")};
    case s_dialog_promo_contents:
      return StoreBundlePromotionDialogParameters{Offer("SettlersBundle")};
    case s_dialog_resource_list:
      return ResourceListDialogParameters{{{Resources::Gold, 1200},
                                           {Resources::Wood, 2500},
                                           {Resources::Iron, 800},
                                           {Resources::AdvancedTeleportRune, 1}}};
    case s_dialog_store_purchase_results_page:
      return StorePurchaseResultDialogParameters{
          {{Resources::Gold, 1200}, {Resources::AdvancedTeleportRune, 1}, {Resources::Wood, 2500}}};
    case s_dialog_research_tree:
      // The category is read from r1, so the tree is one to which that entity belongs.
      return ResearchTreeDialogParameters{entity("r1")->Definition()->researchCategory};
    case s_dialog_research_detail:
      // The type is read from the same entity, so the two cannot differ.
      return ResearchDetailParameters{entity("r1"), entity("r1")->Type};
    case s_dialog_alliance_research_detail:
      return ResearchDetailParameters{entity("a1/1"), entity("a1/1")->Type};
    case s_dialog_player_donate:
      return DonationOfIron();
    case s_dialog_reset_research_contributions:  // which is for who has none left
      // The page takes no parameters, so the player's own stock is changed instead, by an entry
      // that names no amount. The stock stays like this for the pages that are opened afterwards.
      PlayerState::me->SetPlayerResources(
          {.resources = {{.type = Resources::ResearchContributions}}});
      return {};
    case s_dialog_alliance_trading_help:
      return AllianceTradingHelpDialogParameters{.Alliance = PlayerState::me->Alliance(),
                                                 .Role = AllianceMemberLevels::Trademaster};
    case s_dialog_event_details:
      return EventDetailsDialogParameters{EventWithMedals(), EventDetailTab::Rewards};
    case s_dialog_event_interstitial:
      return EventProgressDialogParameters{EventWithMedals()};
    case s_dialog_interstitials_small:
      return NewsOfPlace();
    case s_dialog_interstitials_broadcast:
      return Announcement();
    case s_dialog_special_quest_complete:
    case s_dialog_castle_level_up:
      // Both pages tell of the same quest, found by the CRC of its name.
      return QuestCompleteDialogParameters{
          QuestState::Instance->FindQuestById(Quests(CRCUtils::GenerateInt("RoofOverTheMoor")))};
    case s_dialog_loot_chest_reward:
      return LootChestRewardDialogParameters{
          Resources::CrystalTickets,
          {{Resources::Wood, 2500}, {Resources::Gold, 40}, {Resources::AdvancedTeleportRune, 1}}};
    case s_dialog_loot_info:
      return LootInfoDialogParameters{Item("RiverChest")};
    case s_menu_crafting:
      return CraftingPageParameters{.Slot = EquipmentSlots::Head,
                                    .Recipe = New<ResourceInventoryInfo>(Item("PlansIronHead"), 1)};
    case s_menu_crafting_equipment:
      return CraftingEquipmentPageParameters{EquipmentSlots::Feet, "old-boots"};
    case s_dialog_crafting_chances:
      return CraftingChoice{.recipe = GameDefinitions::CraftingRecipes[Item("PlansIronHead")],
                            .recipeLevel = GameDefinitions::CraftingRecipeLevels[1],
                            .materialLevels = {3, 3, 2}};
    case s_dialog_crafting_complete:
      // The same piece of equipment that the recipe page below is told of, there together with its
      // item IronHands.
      return CraftingCompleteDialogParameters{.EquipmentIds = {"gauntlets"}};
    case s_dialog_crafting_equipment_recipe_info:
      return CraftingEquipmentRecipeInfoDialogParameters{
          New<ResourceInventoryInfo>(Item("IronHands"), 3, "gauntlets")};
    case s_dialog_crafting_material_info:
      return CraftingMaterialInfoDialogParameters{.Material = {Item("IronIngot"), 1, 1}};
    case s_dialog_ftue:
      return FTUEDataDialogParameters{FTUEDialogData::DialogIntroMapObjectives, "Land of your own"};
    case s_overlay_map_tile_info:
      // If the map does not know the place, LandAt still gives a tile, so the page opens with the
      // coordinates alone. The same holds for the other pages that use it.
      return TileInfoDialogParameters{LandAt(48, 22)};
    case s_dialog_tile_more_info:
      return MapTileMoreInfoDialogParameters{LandAt(39, 26)};
    case s_dialog_tile_unit_details:
      return TileUnitDetailsDialogParameters{.tabToSelect = ManoeuvreTypes::IncomingEnemyAttacks,
                                             .playerId = "1"};
    case s_dialog_map_base_list:
      return MapBaseListDialogParameters{LandAt(38, 25)};
    case s_dialog_ark_info:
      return ArkInfoDialogParameters{BaseState::Instance->GetBase("b3")};
    case s_dialog_teleport:
      return TeleportDialogParameters{LandAt(44, 28)};
    case s_dialog_teleport_invalid:
      // A refusal with a single reason, given as plain content and not as a key into the string
      // table.
      return InvalidTeleportDialogParameters{
          New<const Server::ValidateTeleportResponse>(Server::ValidateTeleportResponse{
              .teleportType = Teleports::AdvancedTeleport,
              .validationList = {{.reason = Server::OptionallyLocalisedString{
                                      .content = "Your city has rested since it moved last"}}}})};
    case s_dialog_shield_warning:
      // Counted from the server's time at this moment, so the start always lies one day ahead.
      // With seven days of duration the end is eight days from now.
      return ShieldWarningDialogParameters{
          .StartDate = ServerTime::CurrentTime() + TimeSpan{TimeSpan::kDay},
          .Duration = TimeSpan{7 * TimeSpan::kDay}};
    case s_dialog_scouting:
      return ScoutingDialogParameters{LandAt(47, 30)};
    case s_dialog_scouting_report:
      return ScoutingReportDialogParameters{{LandAt(44, 34), LandAt(50, 27)}};
    default:
      // A page without a case of its own is opened all the same, with empty parameters.
      return {};
  }
}

/// They are about a place there, which stays in sight.
bool NeedsCity(GuiPageIdentifier page) {
  using enum GuiPageIdentifier;
  // Open asks this twice: to bring up the city map before the page, and to switch off the
  // background process for a dialog that is shown over it. A page added here gets both.
  return page == s_dialog_city_building_list || page == s_dialog_city_build_req ||
         page == s_overlay_city_context_menu;
}

/// Where a page tells what was drawn: as if the player had just drawn all that he has.
void ShowDrawnCards(GuiPageIdentifier identifier) {
  // Runs after loading, for dialogs and overlays of every kind. It does nothing if the page is no
  // longer loaded, or if it has neither of the two components below.
  const Handle<GuiPage> shown = GuiPageLoader::GetLoadedPage(identifier);
  if (!shown) return;
  const auto& monsters = CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real);
  std::vector<Ref<Card>> cards;
  for (const auto& [id, monster] : monsters) {
    // Takes the first ten at most; the loop still runs through the rest. With fewer monsters all
    // of them are taken.
    if (cards.size() < 10) cards.push_back(monster);
  }
  if (const auto overlay = shown->Object().Get<CardDrawRevealOverlay>()) {
    overlay->FilterCards(cards);
  }
  if (const auto list = shown->Object().Get<SimpleCardRevealDialog>()) {
    // The list is marked as loaded because its cards are handed over here, without a purchase that
    // would bring them.
    list->CardsLoaded = true;
    list->newCards = cards;
  }
}

}  // namespace

// Goes by the beginning of the name alone and does not ask whether GuiList knows the page. The
// gallery relies on it to tell pages from examples, which it loads as plain scenes.
bool Pages::IsPage(const std::string& scene) {
  return scene.starts_with("s_menu_") || scene.starts_with("s_dialog_") ||
         scene.starts_with("s_overlay_");
}

void Pages::Open(const std::string& scene) {
  const GuiPageIdentifier page = GuiList::SceneNameToIdentifier(scene);
  // This dialog is opened through SortFilterDialog::Ask, which is given the kind of list, the
  // texts and a view for the entries. None of the steps below apply to it, so it returns here.
  if (page == GuiPageIdentifier::s_dialog_auction_filter) {
    // The template has to be among the assets, as its root is used right away.
    const Handle<Template> entry = Assets::Find<Template>("filter_entry");
    return SortFilterDialog::Ask<RaceListView>(Strings::FILTER_BY_RACE, Strings::NONE,
                                               entry->Root().Get<ItemViewBase>(), {});
  }
  // The map is asked for first, so that the page comes to lie over it.
  if (NeedsCity(page)) MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_city_map});
  // Made before the page is shown, since ParametersFor may also change the state that the page
  // will read.
  const GuiPageData data{page, ParametersFor(page)};
  // Holds the identifier by value, because it runs when Open has long returned.
  const auto fill = [page] { ShowDrawnCards(page); };
  switch (GuiList::SceneNameToPageType(scene)) {
    case PageType::Menu:
      // Menus are not given fill: drawn cards appear only in dialogs and overlays.
      return MenuSystem::MoveToPage(data);
    case PageType::Dialog:
      return DialogSystem::ShowPage(data,
                                    {.whenLoaded = {kNoOwner,
                                                    [fill](GuiPage&) {
                                                      // Waits one more frame after loading, so that the
                                                      // cards come after what the page does in the frame
                                                      // in which it is loaded. An overlay gets fill
                                                      // directly, without this delay.
                                                      CoroutineUtils::OnNextFrame({kNoOwner, fill});
                                                    }},
                                     .applyBackgroundProcess = !NeedsCity(page)});
    case PageType::Overlay:
      // No object owns the callback, so ShowDrawnCards looks the page up again when it runs and
      // does not rely on its still being there.
      return OverlaySystem::ShowPage(data, {kNoOwner, fill});
  }
}
