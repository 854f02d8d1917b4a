#pragma once

#include <span>

#include "definitions/ResourceAmount.h"
#include "model/ServerStateBase.h"
#include "model/player/Player.h"
#include "model/player/SavedForPlayer.h"
#include "net/AckHandler.h"

class PropertyList;
enum class GlobalSettings : std::int32_t;
enum class HeroAvatars : std::int32_t;
enum class Strings : std::int32_t;
namespace Server {
struct DirtyPlayers;
struct RequestPlayerPowerBreakdownResult;
struct UpdatePlayerBio;
struct UpdatePlayerData;
struct UpdatePlayerStats;
struct UpdateVipState;
}  // namespace Server

/// For s_dialog_player_profile.
struct PlayerPageParameters {
  std::string PlayerId;
  bool operator==(const PlayerPageParameters&) const = default;
};

/// For s_dialog_power_breakdown: of a player, or of an alliance.
struct PowerBreakdownDialogParameters {
  std::string PlayerId, AllianceId;
  bool operator==(const PowerBreakdownDialogParameters&) const = default;
};

/// All players that the client knows, and which of them plays here. Records stay the same objects
/// for the whole session, also when new data arrives.
class PlayerState : public ServerStateBase<PlayerState> {
 public:
  /// The local player; none until the server has told of him. Only this state changes it.
  static Global<Ref<Player>> me;
  static Global<Dictionary<std::string, Ref<Player>>> Players;

  static Global<Event<>> _onUpdateMe;
  /// With the player's id.
  static Global<Event<const std::string&>> _onUpdatePlayerState, _onUpdateStats;
  static Global<Event<>> _onUpdatePlayerResources;
  static Global<Event<const std::vector<Resources>&>> _onUpdatePlayerResourcesWithTypes;
  /// And whether a level was reached.
  static Global<Event<const Ref<VipState>&, bool>> _onVipStateUpdated;
  static Global<Event<const Ref<CraftingState>&>> _onCraftingStateUpdated;
  static Global<Event<>> _onPlayerMapBoundsUpdated;
  /// All records of a push are there: how players stand to each other may have changed.
  static Global<Event<>> _onPlayersUpdated;

  static bool IsMe(std::string_view playerId);
  /// None for an empty id. An unknown player is none, too, or is asked for and fills in later.
  static Ref<Player> GetPlayer(std::string_view playerId, bool requestIfNotFound);

  /// `finished` hears when the dialog is on its way.
  void ShowPlayerProfile(std::string_view playerId, bool showImmediately = true,
                         const Callback<void()>& finished = {});
  void ShowPowerBreakdown(const std::string& playerId);
  /// The player has looked at what a badge of the inventory counts.
  void UpdateInventoryItemsViewed(NotificationBadges badge);
  /// Forgets all players.
  void Reset() { ResetState(); }

  // Requests of the local player.
  void RequestSelectAvatar(HeroAvatars avatar, Callback<void(int status)> answered = {});
  void RequestResurrectHero();
  void RequestVipTimeExtension(Resources item, int amount, const AckHandler& acknowledged);
  void RequestVipXpIncrease(Resources item, int amount, const AckHandler& acknowledged);
  void RequestVipRewardsCollect(int upToLevel, const AckHandler& acknowledged);
  void RequestConsumeResources(std::span<const ResourceAmount> resources, AckHandler acknowledged);
  void ValidatePlayerName(const std::string& name, Callback<void(bool valid)> answered);
  void RenameLocalPlayer(const std::string& newName, Callback<void(bool done)> answered);
  /// Imposes a name on another player's hero.
  void ShamePlayer(const std::string& playerId, const std::string& newName);

  // Rules for the local player.
  /// How much of it he has, at all levels; 0 before the server has told of him.
  static std::int32_t StockOf(Resources type);
  /// Land, and what is built there, binds some of it.
  static bool HasReignFor(int cost);
  static bool HasPlayerSelectedAvatar();
  /// Why his squads stay at home while he protects himself; Strings::NONE otherwise.
  static Strings WhatKeepsSquadsHome();
  /// Tells him, and is true, while something does.
  bool ShowDeploymentDisabledWarning();
  /// Something of it would be lost, because the stores are full.
  bool ResourcesWillCauseOverflow(std::span<const ResourceAmount> resources) const;
  /// The earliest moment while the buff doesn't run. One that stands for several runs while all of
  /// them do, unless exactly this one is meant.
  DateTime GetBuffEndTime(Resources buff, bool exactlyThisBuffOnly) const;
  /// The running buffs that keep another from being used.
  std::vector<Resources> GetBlockingBuffs(Resources buff) const;
  /// What running buffs add to a setting.
  static int GetCurrentBuffBonus(GlobalSettings setting);
  /// The local player himself, or one of his alliance.
  static bool IsAllied(std::string_view playerId, std::string_view allianceId);
  bool CanDonateTo(std::string_view playerId) const;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void ResetState() override;

 private:
  void OnPlayerDataUpdated(const Server::UpdatePlayerData& update);
  void Apply(const Server::Player& record);
  void OnDirtyPlayers(const Server::DirtyPlayers& dirty);
  void LoadPlayerBio(const Server::UpdatePlayerBio& update);
  void OnUpdatePlayerStats(const Server::UpdatePlayerStats& update);
  void OnPlayerPowerBreakdown(const Server::RequestPlayerPowerBreakdownResult& result);
  void OnUpdateVipState(const Server::UpdateVipState& update);
  void OnCraftingState(const Server::CraftingState& update);
  void OnUpdatePlayerResource(const Server::UpdatePlayerResources& update);
  void TellResources(const std::vector<Resources>& types);
  static void TellMe(const Player& player);
  void RefreshInventoryBadges();

  Task TickResources();
  Task PollPendingPlayerRequests();
  void RequestPendingPlayers();
  void AskAgain(const std::vector<std::string>& playerIds);

  void Save(PropertyList& properties, const std::string& playerId);
  void Load(const PropertyList& properties, const std::string& playerId);

  // Ids that wait for the next request, and those that were asked for.
  std::vector<std::string> pending_, inFlight_;
  std::optional<SavedForPlayer> saved_;
  DictionaryWithDefault<NotificationBadges, int> viewedItems_;
  Grid::Region mapBounds_;  // as was told last
};
