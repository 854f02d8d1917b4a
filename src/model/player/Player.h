#pragma once

#include <string>
#include <vector>

#include "core/DictionaryWithDefault.h"
#include "engine/language/DateTime.h"
#include "engine/math/Vector2.h"
#include "model/map/Grid.h"
#include "model/player/PlayerStat.h"
#include "net/NetworkItem.h"
#include "protocol/Player.h"

class AllianceData;
class CraftingState;
struct HeroInfo;
class ResourceInventoryInfo;
class Subjugator;
class Vassal;
struct VipState;
enum class EntrenchmentPhaseTypes : std::int32_t;
enum class EntrenchmentTypes : std::int32_t;
enum class NotificationBadges;
enum class Privacy : std::int32_t;
namespace Server {
struct PlayerStat;
struct UpdatePlayerResources;
}  // namespace Server

/// One player as the server told of him last: the one at this device, and everybody whom he has
/// met. PlayerState keeps one record for each, and fills it anew; the inventory is the local
/// player's only.
class Player : public NetworkItem {
 public:
  /// Kinds of protection as the player knows them.
  enum class EntrenchmentDisplayTypes { AnyEntrenchment, Daily, Instant, Shield };
  using Resources = DictionaryWithDefault<::Resources, Ref<ResourceInventoryInfo>>;

  /// Somebody of whom only the id is known.
  explicit Player(std::string playerId);
  ~Player();

  const std::string PlayerId;
  std::string AllianceId;  // empty for none
  Ref<::Subjugator> Subjugator;
  std::vector<Ref<Vassal>> Vassals;
  bool Teleporting = false;
  OptionalRecord<Server::PlayerTeleport> TeleportingInfo;
  Ref<::HeroInfo> HeroInfo;  // none before the first record
  std::vector<Server::BaseCaptureTask> BaseCaptureTimers;
  DateTime LastHelpRequestCheckTime, LastAllianceRequestCheckTime, LastAllianceJoinTime;
  Ref<::VipState> VipState;            // a new one with every push; none before the first
  Ref<::CraftingState> CraftingState;  // none before the first record
  bool IsVip = false, IsCrafting = false;
  std::int32_t VipLevel = 0;
  std::int32_t Power = 0;
  Vector2 CityLocation;
  DateTime LastShameTime;  // when another player renamed the hero
  bool HasChosenName = false;
  Grid::Region MapBounds;  // the part of the map that is open to the player
  std::vector<Vector2> MapTargets;
  std::vector<Server::ActiveBuff> ActiveBuffs;
  std::int32_t HordeLevelCompleted = 0;
  bool IsUnderNewPlayerProtection = false;
  std::string Bio;
  bool HasBio = false, BioLoaded = false;
  TimeSpan TimezoneOffset;
  FTUEPhaseTypes FTUEPhase{};
  DateTime SubjugationSelfProtectionEndTime, SubjugationAlliesProtectionEndTime;
  DateTime SacrificeCaptureStartTime;
  AllianceMemberLevels AllianceMemberLevel{};  // 0 where it is not known
  Languages LanguageUI{}, LanguageChat{};
  bool TranslateChat = false;
  bool IsInactive = false, IsOnline = false;
  std::int64_t LastActiveTime = 0;

  /// An update of the record is applied.
  Event<> OnUpdated;

  /// As others see it: the imposed name, where there is one.
  const std::string& Name() const { return overrideName_.empty() ? playerName_ : overrideName_; }
  const std::string& OriginalName() const { return playerName_; }
  /// None without one. An unknown one is asked for and fills in later.
  Ref<AllianceData> Alliance() const;
  bool HasCompletedTutorial(FTUETypes type) const;
  const std::vector<Server::EquippedHeroEquipment>& Equipment() const { return equipment_; }

  void SetDefinition(const Server::Player& record);
  void SetVipState(const Server::VipState& record);
  /// Without a record nothing is being crafted.
  void SetCraftingState(const Server::CraftingState* record);
  /// What one slot holds now.
  void SetEquipment(const Server::EquippedHeroEquipment& item);
  void SetBio(std::string bio);
  /// Asks for the profile text, if there is one that isn't here.
  void RequestBio();
  void UpdatePower(std::int32_t power, bool notify);

  // The inventory.
  void SetPlayerResources(const Server::UpdatePlayerResources& update);
  void TickResourcesByOneSecond();
  /// Level 0 is the whole stock.
  std::int32_t GetResourceCurrentAmount(::Resources type, int level = 0,
                                        bool levelOrHigher = false) const;
  double GetResourceCurrentAmountAsDouble(::Resources type, int level = 0) const;
  /// What there is at a level, or at the first higher one that has some; none otherwise.
  Ref<ResourceInventoryInfo> GetNonZeroResourceAtLevel(::Resources type, int level,
                                                       bool levelOrHigher) const;
  /// The stock at the highest level that serves, between these two where there is one.
  Ref<ResourceInventoryInfo> GetOptimalResource(::Resources type, int minLevel, int maxLevel,
                                                bool doNotExceed) const;
  /// Made where there is none.
  Ref<ResourceInventoryInfo> GetInventoryInfo(::Resources type);
  const Resources& GetResources() const { return resources_; }
  /// How much there is of what each badge counts, seen or not.
  DictionaryWithDefault<NotificationBadges, int> GetNumberOfUnseenInventoryItems() const;
  bool CanCraft() const;
  /// Takes costs off at once; the server's next push tells the true amounts.
  void ProcessTransaction(const DictionaryWithDefault<::Resources, std::int32_t>& costs);
  float GetOwnTradeEfficiency() const;
  float GetAllianceTradeEfficiency() const;
  float GetTotalTradeEfficiency() const;

  // Protection. Other players' is known of members of the same alliance only.
  const std::vector<Server::Entrenchment>& GetEntrenchments() const { return entrenchments_; }
  /// Null where the local player may not see them.
  const std::vector<Server::Entrenchment>* GetEntrenchmentsVisibleToLocalPlayer() const;
  const Server::Entrenchment* GetEntrenchment(EntrenchmentDisplayTypes type,
                                              bool startTimeRequired = false) const;
  const Server::EntrenchmentPhase* GetEntrenchmentPhase(EntrenchmentDisplayTypes type,
                                                        EntrenchmentPhaseTypes phase) const;
  bool IsEntrenchmentPhaseActive(EntrenchmentDisplayTypes type, EntrenchmentPhaseTypes phase) const;
  bool IsEntrenched() const;
  bool IsShielded() const;
  /// None without one.
  EntrenchmentPhaseTypes GetCurrentEntrenchmentPhaseType(EntrenchmentDisplayTypes type) const;
  /// The start of 1970 without such a phase.
  DateTime GetEntrenchmentPhaseEndTime(EntrenchmentDisplayTypes type,
                                       EntrenchmentPhaseTypes phase) const;
  DateTime GetCurrentEntrenchmentPhaseEndTime(EntrenchmentDisplayTypes type) const;
  /// Where it is planned, else TimeUtils::Epoch.
  DateTime GetEntrenchmentLocalTime(EntrenchmentDisplayTypes type, bool start) const;
  bool IsEntrenchmentScheduled(EntrenchmentDisplayTypes type) const;
  bool IsEntrenchmentRenewing(EntrenchmentDisplayTypes type) const;
  TimeSpan GetEntrenchmentResourceDuration(EntrenchmentDisplayTypes type) const;
  /// The icon of the item in use; 0 without one.
  std::int32_t GetEntrenchmentResourceSpriteCRC(EntrenchmentDisplayTypes type) const;

  // Subjugation and alliance.
  bool IsSubjugated() const { return bool(Subjugator); }
  bool IsVassal(const Vassal& vassal) const;
  bool IsAllianceLord() const;
  /// The first of the player's and his alliance's captures of a base to end; null without any.
  const Server::BaseCaptureTask* GetBaseCaptureTask(std::string_view baseId) const;
  bool IsOnAllianceJoinCooldown() const;
  DateTime AllianceCooldownEndTime() const;

  // Statistics.
  /// How a player stands to the local one, who may see more of those that are near.
  static Privacy GetPrivacyLevel(const Player& player);
  /// 0 and stale where it was never told.
  PlayerStat GetStat(Stats type);
  void UpdateStats(const std::vector<Server::PlayerStat>& stats);
  /// All that the local player may see, as far as it is known; asks for what is stale if wished.
  std::vector<PlayerStat> GetStatList(bool requestStats);

 private:
  bool IsMe() const;
  void SetHeroInfo(const Server::HeroInfo* record);
  void SetSubjugation(const Server::Player& record);
  void SetFullData(const Server::Player& record);
  void SetLanguages(const Server::Player& record);
  void RequestStats(std::vector<Stats> types);

  std::string playerName_, overrideName_;
  std::vector<Server::EquippedHeroEquipment> equipment_;
  std::vector<FTUETypes> tutorialsCompleted_;
  std::vector<Server::Entrenchment> entrenchments_;
  Resources resources_;
  std::vector<Ref<ResourceInventoryInfo>> tickingResources_;
  DictionaryWithDefault<Stats, PlayerStat> stats_;
  std::vector<Stats> requestedStats_;
};
