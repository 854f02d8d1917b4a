/*
 * Brings the server's records of a player into the model object and raises its events.
 * SetDefinition takes a whole record and hands parts of it to SetSubjugation, SetFullData,
 * SetLanguages and SetHeroInfo; a record marked limitedData skips SetFullData, so what that sets
 * keeps its former values. The public setters take smaller pieces that arrive alone. SetDefinition
 * raises OnUpdated last, so listeners see the record complete, with the parts already in
 * agreement.
 */
#include "model/player/Player.h"

#include <algorithm>

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "diagnostics/native/EventTrackerPlugin.h"
#include "enums/GlobalSettings.h"
#include "model/alliance/AllianceState.h"
#include "model/alliance/Subjugator.h"
#include "model/heroes/CraftingState.h"
#include "model/heroes/HeroInfo.h"
#include "model/player/PlayerState.h"
#include "model/player/VipState.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "protocol/Profile.h"
#include "texts/Language.h"

namespace {

// The setting holds a length in seconds: a start at 1000 with a setting of 3600 ends at 4600.
DateTime ProtectionEnd(DateTime start, GlobalSettings seconds) {
  return start + TimeSpan::FromSeconds(GameDefinitions::GlobalSettingAsInt(seconds));
}

}  // namespace

Player::Player(std::string playerId) : PlayerId(std::move(playerId)) {}
Player::~Player() = default;

// Compares the object, not the id, so a second object with the same PlayerId is not the local
// player.
bool Player::IsMe() const { return PlayerState::me == this; }

Ref<AllianceData> Player::Alliance() const { return AllianceState::GetAlliance(AllianceId, true); }

bool Player::HasCompletedTutorial(FTUETypes type) const {
  return std::ranges::count(tutorialsCompleted_, type) > 0;
}

void Player::SetDefinition(const Server::Player& record) {
  // A record without bounds leaves the former ones standing.
  if (record.mapBounds) {
    const Server::Region& bounds = *record.mapBounds;
    MapBounds = {bounds.xMin, bounds.xMax, bounds.yMin, bounds.yMax};
  }
  IsOnline = record.isOnline;
  LastActiveTime = record.lastActiveTime;
  playerName_ = record.name;
  overrideName_ = record.overrideName;
  Teleporting = record.teleporting && record.teleporting->teleporting;
  SetSubjugation(record);
  entrenchments_ = record.entrenchments;
  if (!record.limitedData) SetFullData(record);
  SetLanguages(record);
  // A limited record never reaches SetCraftingState, so the object is made here; after any record
  // CraftingState is not null.
  if (!CraftingState) CraftingState = New<::CraftingState>();
  AllianceId = record.allianceId;
  // The zero level means that it isn't known, and must not wipe out a level told earlier.
  if (record.allianceMemberLevel != AllianceMemberLevels()) {
    AllianceMemberLevel = record.allianceMemberLevel;
  }
  // Written after SetFullData, so these plain values replace those that SetVipState took from the
  // same record.
  IsVip = record.isVip;
  VipLevel = record.vipLevel;
  // In a full record a missing hero is news and resets him. In a limited one it only means that he
  // wasn't told, so an existing hero stays and a blank one is made just where there is none.
  if (record.heroInfo || !record.limitedData || !HeroInfo) {
    SetHeroInfo(record.heroInfo ? &*record.heroInfo : nullptr);
  }
  Power = record.power;
  if (record.cityLocation) {
    CityLocation = {float(record.cityLocation->x), float(record.cityLocation->y)};
  }
  IsUnderNewPlayerProtection = record.underNewPlayerProtection;
  HasBio = record.hasBio;
  Bio = record.bio;
  BioLoaded = !Bio.empty();
  IsInactive = record.isInactive;
  NetworkUpdateReceived();
  OnUpdated();
}

void Player::SetSubjugation(const Server::Player& record) {
  // No subjugator, one without an id and one with an empty id all mean that the player is free.
  if (!record.subjugator || record.subjugator->subjugatorId.value_or("").empty()) {
    Subjugator = {};
  } else if (Subjugator) {
    Subjugator->SetSubjugator(*record.subjugator);
  } else {
    Subjugator = New<::Subjugator>(*record.subjugator);
  }
  // The list is built anew with each record, so a Vassal kept from before is no longer the same
  // object as its successor here.
  Vassals.clear();
  for (const Server::Vassal& vassal : record.vassals) Vassals.push_back(New<Vassal>(vassal));

  const DateTime start = TimeUtils::FromUnixTime(record.subjugationSelfProtectionStartTime);
  using enum GlobalSettings;
  // All three moments count from the same start and differ only in the setting. A start of 0 puts
  // them near the beginning of 1970, long past.
  SubjugationSelfProtectionEndTime = ProtectionEnd(start, SubjugationSelfProtectionTimeSeconds);
  SubjugationAlliesProtectionEndTime = ProtectionEnd(start, SubjugationProtectionTimeSeconds);
  SacrificeCaptureStartTime = ProtectionEnd(start, SacrificeCaptureDurationSeconds);
}

void Player::SetFullData(const Server::Player& record) {
  FTUEPhase = record.ftuePhaseType;
  BaseCaptureTimers = record.baseCaptureTimers;
  LastHelpRequestCheckTime = TimeUtils::FromUnixTime(record.lastHelpRequestCheckTime);
  LastAllianceRequestCheckTime = TimeUtils::FromUnixTime(record.lastAllianceRequestCheckTime);
  LastAllianceJoinTime = TimeUtils::FromUnixTime(record.lastAllianceJoinTime);
  for (FTUETypes type : record.ftueTypesCompleted) {
    // Tutorials are only ever added: one that a later record leaves out still counts as completed.
    if (!HasCompletedTutorial(type)) tutorialsCompleted_.push_back(type);
  }
  MapTargets.clear();
  for (const Server::Coord& cell : record.mapTargetHighlights) {
    MapTargets.push_back({float(cell.x), float(cell.y)});
  }
  TeleportingInfo = record.teleporting;
  ActiveBuffs = record.activeBuffs;
  equipment_ = record.equipment;
  HasChosenName = record.hasChosenName;
  if (record.vipState) SetVipState(*record.vipState);
  SetCraftingState(record.craftingState ? &*record.craftingState : nullptr);
  LastShameTime = TimeUtils::FromUnixTime(record.lastShameTime);
  // Never goes down: with 12 stored, a record that says 10 leaves 12.
  HordeLevelCompleted = std::max(HordeLevelCompleted, record.hordeLevel);
  TimezoneOffset = TimeSpan::FromMinutes(record.timezoneOffsetMinutes);
}

void Player::SetLanguages(const Server::Player& record) {
  LanguageUI = record.language;
  // Without a chat language of his own the player chats in that of his interface.
  LanguageChat = record.languageChat == Languages() ? record.language : record.languageChat;
  TranslateChat = record.translateChat;
  if (!record.isMe) return;
  // For the local player, what the server doesn't know is filled from this device first, so that
  // the settings are never matched against an unset language.
  if (LanguageUI == Languages()) LanguageUI = Language::GetLanguage(LanguagePurpose::UI);
  if (LanguageChat == Languages()) LanguageChat = Language::GetLanguage(LanguagePurpose::Chat);
  Language::EnsureLanguageSettingsMatchThese(LanguageUI, LanguageChat, TranslateChat);
}

void Player::SetVipState(const Server::VipState& record) {
  // The old state goes into the making of the new one and is let go only when the assignment
  // replaces it.
  VipState = New<::VipState>(record, VipState.get());
  IsVip = VipState->IsVip();
  VipLevel = VipState->XpLevel;
}

void Player::SetCraftingState(const Server::CraftingState* record) {
  // Cleared before the check, so a missing record ends the crafting while the CraftingState object
  // stays.
  IsCrafting = false;
  if (!record) return;
  if (!CraftingState) CraftingState = New<::CraftingState>();
  CraftingState->Update(*record);
  IsCrafting = CraftingState->IsRunning();
}

void Player::SetHeroInfo(const Server::HeroInfo* record) {
  // Must come before the hero is replaced below, as it compares both levels. A step from 4 to 5 is
  // tracked; the first hero to arrive is not, since there is nothing to compare him with.
  if (IsMe() && HeroInfo && record && HeroInfo->HeroLevel < record->heroLevel) {
    EventTrackerPlugin::TrackEvent(EventTrackerPlugin::Event::ConquerorUpgrade,
                                   EventTrackerPlugin::Param::Level,
                                   std::to_string(record->heroLevel));
  }
  HeroInfo = New<::HeroInfo>(record, this);
}

void Player::SetEquipment(const Server::EquippedHeroEquipment& item) {
  // Keeps one item for each slot: the former one goes before the new one is put at the end.
  std::erase_if(equipment_, [&](const auto& one) { return one.slot == item.slot; });
  equipment_.push_back(item);
}

void Player::SetBio(std::string bio) {
  Bio = std::move(bio);
  HasBio = BioLoaded = !Bio.empty();
  NetworkUpdateReceived();
  OnUpdated();
}

void Player::RequestBio() {
  if (!HasBio || BioLoaded) return;
  GameServer4X::Send(Server::RequestBio{.playerId = PlayerId},
                     IfCutOff({this, &Player::RequestBio}));
}

void Player::UpdatePower(std::int32_t power, bool notify) {
  // An unchanged value raises no event, even with notify set.
  if (power == Power) return;
  Power = power;
  if (notify) OnUpdated();
}
