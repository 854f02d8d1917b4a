/*
 * Copies one Player record into bindable fields and copies it anew when an event tells of changed
 * players, stats, resources, VIP or crafting state, or another language. Refresh is the centre: it
 * settles whether this is the local player, clears the fields while there is no record or no name,
 * and otherwise runs the Show methods in an order that matters, as later ones read fields set by
 * earlier ones. Resources have a refresh of their own, which leans on what the last full one left
 * behind. The button methods hand over to PlayerState, the page systems and the map.
 */
#include "views/players/PlayerView.h"

#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "definitions/RewardDefinitions.h"
#include "engine/language/Numbers.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/ImageTypes.h"
#include "enums/Languages.h"
#include "enums/ResourceRestrictionTypes.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "enums/Strings.h"
#include "model/alliance/AllianceState.h"
#include "model/alliance/Subjugator.h"
#include "model/heroes/CraftingState.h"
#include "model/heroes/HeroInfo.h"
#include "model/map/MapFacts.h"
#include "model/player/PlayerState.h"
#include "model/player/ResourceInventoryInfo.h"
#include "model/player/ResourceRates.h"
#include "model/player/VipState.h"
#include "model/reports/ReportInboxPageParameters.h"
#include "texts/Language.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"
#include "views/ClearMissing.h"

MEMBERS(PlayerView, PlayerId, PlayerName, OriginalPlayerName, HasChosenName, IsShamed, ShameEndTime,
        IsLocalPlayer, IsInactive, Bio, HasBio, BioLoaded, PlayerLanguage, HeroInfo, HeroLevel,
        Power, HordeLevelCompleted, VipState, IsVip, VipLevel, VipIcon, CraftingState, CityLocation,
        HasCityInReach, IsShielded, IsEntrenched, IsUnderNewPlayerProtection, ShieldIcon,
        ManaConversionRate, Alliance, AllianceId, AllianceMemberLevel, IsAllianceLord,
        CanInviteToMyAlliance, CanDonateTo, Subjugator, IsSubjugated, IsTold, Resources,
        requestStats, shouldRequestBio, SetPlayer, Refresh, ViewPlayerProfile,
        ViewSubjugatorProfile, ViewReportsOfPlayer, ShowPowerBreakdown, MoveToCity)
LIST(PlayerListView, PlayerView)

using enum GuiPageIdentifier;

namespace {

/// Nobody is told where the others live.
bool IsInReach(Vector2 city) {
  // The zero vector stands for no known location, so it is out of reach even where the bounds
  // contain that point. Without a local player nothing is in reach.
  const Ref<Player>& me = PlayerState::me;
  return me && city != Vector2() && me->MapBounds.Contains(ToInt(city.x), ToInt(city.y));
}

}  // namespace

void PlayerView::OnEnable() {
  NetworkItemView::OnEnable();
  // Used for events that are taken as news of the local player, so views of others skip the work.
  // The flag is read when the event comes, so it fits whoever is shown by then.
  const auto refreshMe = [this] {
    if (IsLocalPlayer) Refresh();
  };
  // This event names its player, so only a view that shows him refreshes.
  Listen(PlayerState::_onUpdateStats, [this](const std::string& playerId) {
    if (Item() && Item()->PlayerId == playerId) Refresh();
  });
  Listen(PlayerState::_onPlayersUpdated, &PlayerView::Refresh);
  Listen(PlayerState::_onVipStateUpdated, refreshMe);
  Listen(PlayerState::_onCraftingStateUpdated, [this, refreshMe] {
    refreshMe();
    if (IsLocalPlayer) CraftingState.MarkChanged();  // the same one, with other contents
  });
  Listen(PlayerState::_onUpdatePlayerResources, &PlayerView::RefreshResources);
  // The text that stands in for a missing bio comes from the string table and has to be fetched
  // again in the new language.
  Listen(Language::OnLanguageChanged, &PlayerView::Refresh);
}

void PlayerView::SetPlayer(const std::string& playerId) {
  // Setting the same id twice does nothing, so a scene may repeat the call without changing the
  // item.
  if (!Item() || Item()->PlayerId != playerId) SetItem(PlayerState::GetPlayer(playerId, true));
}

void PlayerView::Refresh() {
  NetworkItemView::Refresh();
  // Set before the early return, so it holds for a nameless record too, and before the Show
  // methods that read it. The test for an item keeps an empty view from matching an empty
  // PlayerState::me.
  IsLocalPlayer = Item() && Item() == PlayerState::me;
  if (!Item() || Item()->Name().empty()) return Clear();
  Player& player = *Item();
  // ShowHero has to come before ShowStats, which reads HeroLevel, and both ShowHero and
  // ShowAlliance before RefreshResources, whose filter reads the threshold flag and the alliance.
  ShowPerson(player);
  ShowHero(player);
  ShowAlliance(player);
  ShowBio(player);
  ShowStats(player);
  RefreshResources();
}

// The fields are reset through lists of pointers, one list for each type, so a new field has to be
// added to its list by hand. IsLocalPlayer is left out because Refresh has just set it.
void PlayerView::Clear() {
  for (auto* text : {&PlayerId, &PlayerName, &OriginalPlayerName, &Bio, &AllianceId}) *text = "";
  for (auto* flag : {&IsSubjugated, &IsEntrenched, &IsShielded, &CanInviteToMyAlliance,
                     &CanDonateTo, &IsUnderNewPlayerProtection, &IsInLocalPlayerAlliance,
                     &HasPassedAdvancedPlayerThreshold, &HasChosenName, &IsShamed, &IsInactive,
                     &HasBio, &BioLoaded, &IsVip, &IsAllianceLord, &HasCityInReach}) {
    *flag = false;
  }
  for (auto* figure : {&HeroLevel, &Power, &HordeLevelCompleted, &VipLevel}) *figure = 0;
  BindingUtils::ClearValues(Stats);
  BindingUtils::ClearValues(IsTold);
  VipIcon.SetCRC(0);
  PlayerLanguage = Languages();
  Alliance = Ref<AllianceData>();
  Subjugator = Ref<::Subjugator>();
  HeroInfo = Ref<::HeroInfo>();
}

void PlayerView::ShowPerson(const Player& player) {
  PlayerId = player.PlayerId;
  PlayerName = player.Name();
  OriginalPlayerName = player.OriginalName();
  HasChosenName = player.HasChosenName;
  // A name that differs counts as shame only once he has chosen one. If he chose Ada and is now
  // called Toad, he is shamed.
  IsShamed = HasChosenName && player.Name() != player.OriginalName();
  // With a setting of 3600 this is one hour after the last shaming. It is worked out whether or
  // not he is shamed now.
  ShameEndTime = player.LastShameTime + TimeSpan::FromSeconds(GameDefinitions::GlobalSettingAsInt(
                                            GlobalSettings::ShameDurationSeconds));
  IsInactive = player.IsInactive;
  PlayerLanguage = player.LanguageUI;
}

void PlayerView::ShowHero(const Player& player) {
  HeroInfo = player.HeroInfo;
  HeroLevel = player.HeroInfo ? player.HeroInfo->HeroLevel : 0;
  // Reaching the threshold is enough: with a setting of 10, castle level 10 passes and 9 doesn't.
  // Without hero info it counts as not passed.
  HasPassedAdvancedPlayerThreshold =
      player.HeroInfo &&
      player.HeroInfo->CastleLevel >=
          GameDefinitions::GlobalSettingAsInt(GlobalSettings::CastleLevelForAdvanceThreshold);
  Power = player.Power;
  HordeLevelCompleted = player.HordeLevelCompleted;
  VipState = player.VipState;
  IsVip = player.IsVip;
  VipLevel = player.VipLevel;
  VipIcon.SetCRC(GetVipIcon(player));
  CraftingState = player.CraftingState;
  CityLocation = player.CityLocation;
  HasCityInReach = IsInReach(player.CityLocation);
  IsUnderNewPlayerProtection = player.IsUnderNewPlayerProtection;
  IsShielded = player.IsShielded();
  IsEntrenched = player.IsEntrenched();
  ShieldIcon.SetCRC(
      player.GetEntrenchmentResourceSpriteCRC(Player::EntrenchmentDisplayTypes::Shield));
  ManaConversionRate = ResourceRates::ManaConversionRate();
}

void PlayerView::ShowAlliance(const Player& player) {
  const Ref<Player>& me = PlayerState::me;
  const Ref<AllianceData> alliance = player.Alliance();
  Alliance = alliance;
  AllianceId = player.AllianceId;
  AllianceMemberLevel = AllianceData::GetAllianceMemberLevel(alliance, player.PlayerId);
  IsAllianceLord = player.IsAllianceLord();
  // The local player belongs to his own side even without an alliance. For others the empty id is
  // ruled out first, or two players without an alliance would pass for allies.
  IsInLocalPlayerAlliance =
      IsLocalPlayer || (me && !player.AllianceId.empty() && player.AllianceId == me->AllianceId);
  CanInviteToMyAlliance = AllianceState::CanInvitePlayerToAlliance(Item(), me);
  CanDonateTo = PlayerState::Instance->CanDonateTo(player.PlayerId);
  Subjugator = player.Subjugator;
  IsSubjugated = player.IsSubjugated();
}

// Three cases: a loaded bio is shown, one that exists but isn't loaded leaves the text empty, and
// where there is none a standard text stands in, worded differently for the local player.
void PlayerView::ShowBio(Player& player) {
  HasBio = player.HasBio;
  BioLoaded = player.BioLoaded;
  if (player.HasBio) {
    Bio = player.BioLoaded ? player.Bio : "";
  } else {
    Bio = StringTable::GetString(IsLocalPlayer ? Strings::PLAYER_PROFILE_BIO_EMPTY_LOCAL
                                               : Strings::PLAYER_PROFILE_BIO_EMPTY);
  }
  // Once, however often the view refreshes before the answer.
  if (player.BioLoaded) askedForBioOf_.clear();
  if (!shouldRequestBio || !HasBio || BioLoaded || askedForBioOf_ == player.PlayerId) return;
  // An id is kept rather than a flag, so a view that is given another player asks for his bio too.
  // It is noted before the request, in case that sets off a refresh at once.
  askedForBioOf_ = player.PlayerId;
  player.RequestBio();
}

void PlayerView::ShowStats(Player& player) {
  DictionaryWithDefault<::Stats, float> stats;
  // The level comes from the hero, not from the stat list, and gets no entry among the told ones
  // unless the list has one. An entry for it in the list would replace this figure.
  stats.Set(::Stats::Level, float(HeroLevel));
  DictionaryWithDefault<::Stats, bool> told;
  for (const PlayerStat& stat : player.GetStatList(requestStats)) {
    stats.Set(stat.StatType, float(stat.Value));
    // A default date means that no figure has come yet, which tells an unknown value from a real
    // zero.
    told.Set(stat.StatType, stat.LastUpdated != DateTime());
  }
  // IsTold is brought up to date before Stats, so whoever reacts to a new figure already finds
  // whether it was told.
  ClearMissing(IsTold, told);
  BindingUtils::Populate(IsTold, told);
  ClearMissing(Stats, stats);
  BindingUtils::Populate(Stats, stats);
}

// Also runs alone on resource events, so it checks the item itself.
void PlayerView::RefreshResources() {
  if (!Item()) return;
  std::vector<Stock> listed;
  for (const auto& [type, stock] : Item()->GetResources()) {
    if (IsListed(type)) listed.push_back(stock);
  }
  if (*Resources != listed) {
    Resources = std::move(listed);
  } else {
    Resources.MarkChanged();  // the same entries, with other amounts
  }
}

// Below the threshold a player in an alliance sees the beginner resources and not the advanced
// ones; once he passes it, the two change places. A type without a definition is not listed.
bool PlayerView::IsListed(::Resources type) const {
  const Ref<ResourceDefinition> definition = GameDefinitions::Resources[type];
  if (!definition) return false;
  switch (definition->restriction) {
    case ResourceRestrictionTypes::Disabled:
      return false;
    case ResourceRestrictionTypes::AdvancedPlayer:
      return HasPassedAdvancedPlayerThreshold;
    case ResourceRestrictionTypes::AllianceLord:
      // Clear empties Alliance but leaves the member level as it was, so the rank counts only
      // together with an alliance.
      return *Alliance && AllianceMemberLevel == AllianceMemberLevels::Leader;
    case ResourceRestrictionTypes::BeginnerPlayerInAlliance:
      return !HasPassedAdvancedPlayerThreshold && *Alliance;
    default:
      return true;
  }
}

std::int32_t PlayerView::GetVipIcon(const Player& player) {
  // The level is looked up only while VIP is active, so a player whose VIP has run out gets 0
  // though he still has a level.
  const Ref<VipLevelDefinition> level =
      player.IsVip ? GameDefinitions::VipLevels[player.VipLevel] : nullptr;
  return level ? level->Images[ImageTypes::Main] : 0;
}

void PlayerView::ViewPlayerProfile() {
  if (Item()) PlayerState::Instance->ShowPlayerProfile(Item()->PlayerId);
}

void PlayerView::ViewSubjugatorProfile() {
  if (Item() && Item()->Subjugator) Item()->Subjugator->ShowProfile(true);
}

void PlayerView::ViewReportsOfPlayer() {
  DialogSystem::CloseAllPages();
  // The filter is his original name, so a shamed player is looked up by that and not by the name
  // shown.
  MenuSystem::MoveToPage(
      {s_menu_report_inbox, ReportInboxPageParameters{.FilterName = OriginalPlayerName}});
}

void PlayerView::ShowPowerBreakdown() {
  if (Item()) PlayerState::Instance->ShowPowerBreakdown(Item()->PlayerId);
}

void PlayerView::MoveToCity() {
  if (!Item() || Item()->IsInactive) return;
  DialogSystem::CloseAllPages();
  MapFacts::ViewCoordinates({.DesiredFocusPoint = Item()->CityLocation});
}
