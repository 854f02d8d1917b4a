/*
 * Keeps the records of the known players, fills them from server messages and tells listeners what
 * has changed. An id to be asked for goes into pending_, moves to inFlight_ when a polling task
 * sends it, and leaves there when its record arrives, the answer omits it or the connection is
 * lost. Handlers change the record first and raise their events afterwards, so that listeners read
 * new data. A second task ticks the local player's resources and notices the end of his VIP time.
 * The badge counts he has already viewed are loaded and saved per player id.
 */
#include "model/player/PlayerState.h"

#include <algorithm>
#include <limits>

#include "definitions/GameDefinitions.h"
#include "diagnostics/GameFacts.h"
#include "engine/objects/Members.h"
#include "engine/values/EnumInfo.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/Resources.h"
#include "model/heroes/CraftingState.h"
#include "model/heroes/HeroInfo.h"
#include "model/notifications/NotificationState.h"
#include "model/player/OnceKnown.h"
#include "model/player/PrerequisiteProgress.h"
#include "model/player/VipState.h"
#include "net/GameServer4X.h"
#include "net/ServerTime.h"
#include "protocol/Profile.h"
#include "protocol/Rankings.h"
#include "protocol/Resources.h"
#include "saving/PropertyStore.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(PlayerState)

Global<Ref<Player>> PlayerState::me;
Global<Dictionary<std::string, Ref<Player>>> PlayerState::Players;
Global<Event<>> PlayerState::_onUpdateMe;
Global<Event<const std::string&>> PlayerState::_onUpdatePlayerState;
Global<Event<const std::string&>> PlayerState::_onUpdateStats;
Global<Event<>> PlayerState::_onUpdatePlayerResources;
Global<Event<const std::vector<Resources>&>> PlayerState::_onUpdatePlayerResourcesWithTypes;
Global<Event<const Ref<VipState>&, bool>> PlayerState::_onVipStateUpdated;
Global<Event<const Ref<CraftingState>&>> PlayerState::_onCraftingStateUpdated;
Global<Event<>> PlayerState::_onPlayerMapBoundsUpdated;
Global<Event<>> PlayerState::_onPlayersUpdated;

namespace {

// Together these allow at most 100 ids a second: 50 in each request, two requests a second.
constexpr std::size_t kPlayersPerRequest = 50;
constexpr float kSecondsBetweenRequests = 0.5f;

/// The badges of the inventory, of which the save file keeps how much the player has seen.
constexpr NotificationBadges kSavedBadges[] = {
    NotificationBadges::UnopenedPacks, NotificationBadges::UnseenEquipment,
    NotificationBadges::UnseenInventoryItems, NotificationBadges::UnseenMaterials,
    NotificationBadges::UnseenRecipes};

std::string SavedName(NotificationBadges badge) { return "inventory_count_" + EnumName(badge); }

/// Nobody rises before his first record is there.
int HeroLevel() {
  const Ref<Player>& me = PlayerState::me;
  // The largest int makes the comparison in OnPlayerDataUpdated fail for a first record: max < 12
  // is false, while a later step from 11 to 12 is true.
  return me && me->HeroInfo ? me->HeroInfo->HeroLevel : std::numeric_limits<int>::max();
}

/// The server has never set the start of a membership.
bool WasNeverVip(const Player& player) {
  if (!player.VipState) return true;
  // A start date that was never set lies far in the past. In 2030, a start in 2019 counts as never
  // and one in 2020 does not.
  return !player.VipState->IsVip() &&
         player.VipState->StartDate.Year() < ServerTime::CurrentTime().Year() - 10;
}

/// Of those whom the answer has left out nobody will tell.
void StopWaitingFor(const std::vector<std::string>& playerIds, std::vector<std::string>& awaited) {
  for (const std::string& id : playerIds) {
    // Erasing comes first, so a player is told that his update is over only if his id was in this
    // list.
    const Ref<Player> player =
        std::erase(awaited, id) > 0 ? PlayerState::GetPlayer(id, false) : nullptr;
    if (player) player->NetworkUpdateReceived();
  }
}

}  // namespace

void PlayerState::OnCreate() {
  ServerStateBase::OnCreate();
  GameFacts::LocalPlayerId = {this, [] { return me ? std::optional(me->PlayerId) : std::nullopt; }};
  GameFacts::LocalPlayersGold = {this, [] { return StockOf(Resources::Gold); }};
  PrerequisiteProgress::Counts.Set(
      PrerequisiteTypes::ResourceAmount,
      {this, [](const Prerequisite& prerequisite) { return StockOf(prerequisite.resource); }});
  PrerequisiteProgress::Counts.Set(
      PrerequisiteTypes::ConquerorLevel,
      {this, [](const Prerequisite& prerequisite) {
         // Counts 1 or 0 instead of the level itself, because TargetCount gives at least 1 for
         // this kind. A hero of level 12 meets a required level of 10 with a count of 1.
         return me && me->HeroInfo && me->HeroInfo->HeroLevel >= prerequisite.level ? 1 : 0;
       }});
  saved_.emplace(SavedForPlayer::SaveHandler{this, &PlayerState::Save},
                 SavedForPlayer::LoadHandler{this, &PlayerState::Load});
}

void PlayerState::OnEnable() {
  Listen(GameServer4X::_onPlayerDataUpdated, &PlayerState::OnPlayerDataUpdated);
  Listen(GameServer4X::_onDirtyPlayers, &PlayerState::OnDirtyPlayers);
  Listen(GameServer4X::_onPlayerBioUpdated, &PlayerState::LoadPlayerBio);
  Listen(GameServer4X::_onUpdateVipState, &PlayerState::OnUpdateVipState);
  Listen(GameServer4X::_onCraftingState, &PlayerState::OnCraftingState);
  Listen(GameServer4X::_onPlayerResourcesUpdated,
         OnceKnown::Hear(this, &PlayerState::OnUpdatePlayerResource));
  Listen(GameServer4X::_onAuthorised, [] { OnceKnown::Drop(); });  // the new login tells it again
  Listen(GameServer4X::_onUpdatePlayerStats, &PlayerState::OnUpdatePlayerStats);
  Listen(GameServer4X::_onRequestPlayerPowerBreakdownResult, &PlayerState::OnPlayerPowerBreakdown);
  Listen(GameDefinitions::_onResourcesOverridden, &PlayerState::TellResources);
  StartTask(TickResources());
  StartTask(PollPendingPlayerRequests());
}

void PlayerState::ResetState() {
  NotificationState::ClearAllUnseenNotifications();
  OnceKnown::Drop();
  // With both lists empty, a late answer to an old request finds none of its ids and neither
  // queues nor ends anything.
  inFlight_.clear();
  pending_.clear();
  Players.Clear();
  me = Ref<Player>();
  mapBounds_ = {};
}

bool PlayerState::IsMe(std::string_view playerId) { return me && me->PlayerId == playerId; }

Ref<Player> PlayerState::GetPlayer(std::string_view playerId, bool requestIfNotFound) {
  if (playerId.empty()) return {};
  if (const Ref<Player>* known = Players.Find(playerId)) return *known;
  if (!requestIfNotFound || !Instance) return {};
  // The blank record is stored right away. A second call finds it and does not queue the id again,
  // and whoever holds it sees the data once Apply fills the same object.
  const Ref<Player> player = Players.Add(playerId, New<Player>(std::string(playerId)));
  player->NetworkUpdateRequested();
  Instance->pending_.emplace_back(playerId);
  return player;
}

Task PlayerState::PollPendingPlayerRequests() {
  while (true) {
    if (!pending_.empty()) RequestPendingPlayers();
    co_await Seconds(kSecondsBetweenRequests);
  }
}

void PlayerState::RequestPendingPlayers() {
  // Takes the oldest ids first. Of 120 waiting, three rounds send 50, 50 and 20.
  const auto end = pending_.begin() + std::ptrdiff_t(std::min(pending_.size(), kPlayersPerRequest));
  const std::vector<std::string> ids(pending_.begin(), end);
  pending_.erase(pending_.begin(), end);
  // The ids must be listed before sending, as the answer's handler looks for them there.
  inFlight_.insert(inFlight_.end(), ids.begin(), ids.end());
  GameServer4X::Send(Server::RequestOtherPlayerDataMultiple{.playerIds = ids},
                     {this, [this, ids](int, int status) {
                        // Apply has already removed the ids whose records came. What is still
                        // listed gets queued again after a lost connection; after any other answer
                        // its wait is ended.
                        IsLost(status) ? AskAgain(ids) : StopWaitingFor(ids, inFlight_);
                      }});
}

/// The connection was lost before the answer came.
void PlayerState::AskAgain(const std::vector<std::string>& playerIds) {
  for (const std::string& id : playerIds) {
    // An id that is no longer in flight got its record before the connection was lost, so it is
    // not requested twice.
    if (std::erase(inFlight_, id) > 0) pending_.push_back(id);
  }
}

void PlayerState::OnDirtyPlayers(const Server::DirtyPlayers& dirty) {
  for (const std::string& id : dirty.playerIds) {
    const Ref<Player> player = GetPlayer(id, false);
    // Players the client doesn't know are of no interest, and an id that is already queued or sent
    // needs no second entry.
    if (!player || std::ranges::count(pending_, id) > 0 || std::ranges::count(inFlight_, id) > 0) {
      continue;
    }
    pending_.push_back(id);
    player->NetworkUpdateRequested();
  }
}

void PlayerState::OnPlayerDataUpdated(const Server::UpdatePlayerData& update) {
  // Must be read before the records are applied, since Apply changes the hero that it is compared
  // with below.
  const int oldLevel = HeroLevel();
  for (const Server::Player& record : update.players) {
    if (!record.playerId.empty()) Apply(record);
  }
  // Comes after the loop because me may have been set by one of these very records.
  if (me) OnceKnown::TellWhatWaits();
  StopWaitingFor(update.missingPlayers, inFlight_);
  // A missing player may also have been queued without being sent yet; he is taken out here so
  // that he isn't asked for in vain.
  StopWaitingFor(update.missingPlayers, pending_);
  if (oldLevel < HeroLevel()) DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_hero_level_up});
  // Starts only after the loop above has applied the whole push, so a listener for one player can
  // also read the others. _onUpdateMe is different: Apply raises it while later records may still
  // be old.
  for (const Server::Player& record : update.players) _onUpdatePlayerState(record.playerId);
  _onPlayersUpdated();
  SetStatus(StateStatus::Idle);
}

void PlayerState::Apply(const Server::Player& record) {
  std::erase(inFlight_, record.playerId);
  Ref<Player>& known = Players[record.playerId];
  if (!known) known = New<Player>(record.playerId);
  // `known` refers into the dictionary, which listeners could change; this copy keeps the record
  // alive and reachable until the end of the method.
  const Ref<Player> player = known;
  // Set before SetDefinition, so that whatever compares a player with me there already finds the
  // right one.
  if (record.isMe) me = player;
  player->SetDefinition(record);
  if (me != player) return;
  // mapBounds_ remembers what was told last, so the event is raised for a change and not for each
  // record of the local player.
  if (player->MapBounds != mapBounds_) {
    mapBounds_ = player->MapBounds;
    _onPlayerMapBoundsUpdated();
  }
  _onUpdateMe();
}

void PlayerState::LoadPlayerBio(const Server::UpdatePlayerBio& update) {
  // A message without an id turns into an empty one, for which GetPlayer gives none, so it is
  // ignored.
  const Ref<Player> player = GetPlayer(update.playerId.value_or(""), false);
  if (player) player->SetBio(update.bio.value_or(""));
}

void PlayerState::OnUpdatePlayerStats(const Server::UpdatePlayerStats& update) {
  const Ref<Player> player = GetPlayer(update.playerId.value_or(""), false);
  if (!player) return;
  player->UpdateStats(update.playerStats);
  _onUpdateStats(player->PlayerId);
}

void PlayerState::OnPlayerPowerBreakdown(const Server::RequestPlayerPowerBreakdownResult& result) {
  const Ref<Player> player = GetPlayer(result.playerId.value_or(""), false);
  if (!player || !result.power) return;
  const Server::PlayerPowerBreakdown& power = *result.power;
  // The total is the sum of the five parts: 100, 50, 20, 5 and 25 make 200.
  player->UpdatePower(
      std::int32_t(power.city + power.hero + power.map + power.monsters + power.research), true);
}

void PlayerState::OnUpdateVipState(const Server::UpdateVipState& update) {
  if (!me || !update.vipState) return;
  const Ref<Player> player = me;
  // Has to be asked before SetVipState replaces the dates it looks at; otherwise the first-time
  // dialog would not appear.
  const bool wasNeverVip = WasNeverVip(*player);
  player->SetVipState(*update.vipState);
  if (update.vipState->loginChainProtection == 1) {
    DialogSystem::EnqueuePageAfterCurrent({GuiPageIdentifier::s_dialog_vip_protection});
  }
  if (wasNeverVip && player->IsVip) {
    DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_vip_firsttime});
  }
  _onVipStateUpdated(player->VipState, update.vipState->isNewLevel);
  player->NetworkUpdateReceived();
}

void PlayerState::OnCraftingState(const Server::CraftingState& update) {
  if (!me) return;
  me->SetCraftingState(&update);
  _onCraftingStateUpdated(me->CraftingState);
}

void PlayerState::OnUpdatePlayerResource(const Server::UpdatePlayerResources& update) {
  // There is no check of me here, so this may run only once the local player is known. It is
  // registered through OnceKnown for that reason.
  me->SetPlayerResources(update);
  RefreshInventoryBadges();
  std::vector<Resources> types;
  for (const Server::ResourceInventoryInfo& record : update.resources) types.push_back(record.type);
  TellResources(types);
}

void PlayerState::TellResources(const std::vector<Resources>& types) {
  _onUpdatePlayerResources();
  _onUpdatePlayerResourcesWithTypes(types);
}

/// Nobody else tells when the VIP membership ends, either.
Task PlayerState::TickResources() {
  bool wasVip = false;
  while (true) {
    if (me) me->TickResourcesByOneSecond();
    const Ref<VipState> vip = me ? me->VipState : nullptr;
    const bool isVip = vip && vip->IsVip();
    // The exchange stores the new state and yields the old one, so the end of a membership is told
    // once, in the second it is noticed. After a reset vip is null, and wasVip falls back without
    // an event.
    if (std::exchange(wasVip, isVip) && vip && !isVip) {
      me->IsVip = false;
      _onVipStateUpdated(vip, false);
    }
    co_await Seconds(1);
  }
}

void PlayerState::RefreshInventoryBadges() {
  const auto counts = me->GetNumberOfUnseenInventoryItems();
  for (NotificationBadges badge : kSavedBadges) {
    // The viewed count may not exceed the present one. With 5 viewed and 3 left it drops to 3 and
    // the badge shows 0; one new item then gives 4 - 3 = 1, where the old count would give -1.
    viewedItems_.Set(badge, std::min(viewedItems_[badge], counts[badge]));
    NotificationState::SetUnseenNotifications(badge, counts[badge] - viewedItems_[badge]);
  }
}

void PlayerState::UpdateInventoryItemsViewed(NotificationBadges badge) {
  if (!me) return;
  // Taking over the full present count makes the difference in RefreshInventoryBadges 0 until
  // something new arrives.
  viewedItems_.Set(badge, me->GetNumberOfUnseenInventoryItems()[badge]);
  PropertyStore::Save();
  NotificationState::ClearUnseenNotifications(badge);
}

void PlayerState::Save(PropertyList& properties, const std::string& playerId) {
  for (NotificationBadges badge : kSavedBadges) {
    // Removes the shared count, which has no player id in its name. If it was 7, the first player
    // loads 7 and saves it under his own id; the next one finds neither entry and starts at 0.
    properties.RemoveProperty(SavedName(badge));
    properties.AddProperty(SavedName(badge) + playerId, viewedItems_[badge]);
  }
}

/// One count was for all players, once: the first to come takes it over.
void PlayerState::Load(const PropertyList& properties, const std::string& playerId) {
  for (NotificationBadges badge : kSavedBadges) {
    const int forAll = properties.AsInt(SavedName(badge), 0);
    viewedItems_.Set(badge, properties.AsInt(SavedName(badge) + playerId, forAll));
  }
}

void PlayerState::ShowPlayerProfile(std::string_view playerId, bool showImmediately,
                                    const Callback<void()>& finished) {
  // An unknown player gets a blank record and is requested, so the dialog can open before his data
  // is there. For an empty id nothing opens and `finished` is not called.
  const Ref<Player> player = GetPlayer(playerId, true);
  if (!player) return;
  const GuiPageData page{GuiPageIdentifier::s_dialog_player_profile,
                         PlayerPageParameters{player->PlayerId}};
  if (showImmediately) {
    DialogSystem::ShowPage(page);
  } else {
    DialogSystem::EnqueuePage(page);
  }
  finished();
}

void PlayerState::ShowPowerBreakdown(const std::string& playerId) {
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_power_breakdown,
                          PowerBreakdownDialogParameters{.PlayerId = playerId}});
}
