// Alliances: who is in them, and who wants to be.
#include <algorithm>

#include "enums/AllianceMemberLevels.h"
#include "enums/AllianceRecruitStatuses.h"
#include "enums/ErrorTypes.h"
#include "protocol/Alliance.h"
#include "protocol/AllianceTrade.h"
#include "protocol/Rankings.h"
#include "world/game/Players.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;
using Server::Alliance;

/// New members begin here.
constexpr std::int32_t kLowestRank = 5;

class Alliances {
 public:
  explicit Alliances(LocalWorld& world)
      : players_(world.Shared<Players>()),
        stock_(world.Shared<Stock>()),
        ownTrade_(world.Read<Server::PlayerTrade>("trade")),
        all_(world.Read<Server::MultipleAllianceResult>("alliances").alliances) {}

  void TellOwn(Client& client) {
    if (const Alliance* own = Own()) client.Push(Server::AllianceInfo{.alliance = *own});
  }
  void Look(Client& client, const Server::MultipleAllianceRequest& request) {
    Server::MultipleAllianceResult result;
    for (const std::string& id : request.allianceIds) {
      if (const Alliance* found = Find(id)) result.alliances.push_back(*found);
    }
    client.Push(result);
  }
  void ListTop(Client& client, const Server::TopAlliancesRequest& request) {
    client.Push(
        Server::TopAlliancesResult{.alliances = all_, .filtered = request.filterRecommended});
  }
  void Search(Client& client, const Server::FindAlliancesRequest& request) {
    Server::FindAlliancesResult result{.alliances = all_};
    std::erase_if(result.alliances, [&](const Alliance& one) {
      return one.allianceName->find(request.nameSubstring) == std::string::npos;
    });
    client.Push(result);
  }

  void Found(Client& client, const Server::CreateAllianceRequest& request) {
    if (Own() || request.allianceName.value_or("").empty()) throw std::runtime_error("impossible");
    all_.push_back({.allianceId = "a" + std::to_string(all_.size() + 1),
                    .allianceName = request.allianceName,
                    .recruitStatus = AllianceRecruitStatuses::Open});
    Admit(all_.back(), Me(), AllianceMemberLevels::Leader, 1);
    client.Push(Server::CreateAllianceResult{.alliance = all_.back()});
  }
  void Join(Client& client, const Server::RequestJoinAlliance& request) {
    Alliance& alliance = At(request.allianceId);
    if (Own()) return AskToMerge(client, alliance);
    if (alliance.recruitStatus == AllianceRecruitStatuses::Closed) {
      throw std::runtime_error("takes nobody");
    }
    if (alliance.recruitStatus == AllianceRecruitStatuses::Open) return Enter(client, alliance);
    AddRequest(client, alliance,
               {.playerId = Me().playerId,
                .requestText = request.message,
                .timeOfRequest = LocalWorld::Now()});
  }
  void AcceptInvitation(Client& client, const Server::AcceptInviteToAlliance& request) {
    Alliance& alliance = At(request.allianceId);
    if (Own() || !RequestOf(alliance, Me().playerId)) throw std::runtime_error("not invited");
    Enter(client, alliance);
  }
  /// A member leaves; anybody else takes his wish back.
  void Leave(Client& client, const Server::LeaveAlliance& request) {
    Alliance& alliance = At(request.allianceId);
    if (&alliance != Own()) return RemoveRequest(client, alliance, Me().playerId);
    std::erase_if(alliance.members, [&](const auto& one) { return one.playerId == Me().playerId; });
    Me().allianceId.clear();
    client.Push(Server::AllianceMemberUpdate{.allianceId = alliance.allianceId,
                                             .membersRemoved = {Me().playerId}});
  }

  void Accept(Client& client, const Server::AcceptRequestJoinAlliance& request) {
    Alliance& own = MustBeMember();
    Server::Player& player = players_.At(request.requestPlayerId.value_or(""));
    if (!RequestOf(own, player.playerId)) throw std::runtime_error("has not asked");
    RemoveRequest(client, own, player.playerId);
    Admit(own, player, AllianceMemberLevels::Member, kLowestRank);
    client.Push(Server::AllianceMemberUpdate{.allianceId = own.allianceId,
                                             .membersUpdated = {own.members.back()}});
  }
  void Invite(Client& client, const Server::InviteToAlliance& request) {
    const Server::Player& player = players_.At(request.playerId.value_or(""));
    if (!player.allianceId.empty()) throw std::runtime_error("is in an alliance");
    AddRequest(client, MustBeMember(),
               {.playerId = player.playerId,
                .requestText = request.message,
                .timeOfRequest = LocalWorld::Now(),
                .invitation = true,
                .invitedById = Me().playerId});
  }
  void DropMerge(Client& client, const Server::RemoveMergeAllianceRequest& request) {
    Alliance &own = MustBeMember(), &other = At(request.allianceId);
    std::erase(own.mergeOutRequests, *other.allianceId);
    std::erase_if(other.mergeInRequests,
                  [&](const auto& one) { return one.allianceId == own.allianceId; });
    client.Push(Server::AllianceMergeRequestRemoved{.allianceId = other.allianceId,
                                                    .removedAllianceId = own.allianceId});
  }

  /// Everybody can be given something.
  void TellTrade(Client& client, const Server::RequestAllianceTrade&) {
    Server::UpdateAllianceTrade update;
    for (const Server::AllianceMember& member : MustBeMember().members) {
      const bool isMe = member.playerId == Me().playerId;
      update.trades.push_back(isMe ? ownTrade_ : Server::PlayerTrade{.playerId = member.playerId});
    }
    client.Push(update);
  }
  void CollectTrade(Client& client, const Server::CollectTradeResources&) {
    for (Server::ResourceRequest& wish : ownTrade_.requestedResources) {
      const std::int64_t sent =
          std::exchange(wish.queued, 0) + std::exchange(wish.previousQueue, 0);
      stock_.Give({{.type = wish.type, .amount = sent}});
      wish.received += sent;
    }
    stock_.Push(client);
    client.Push(Server::UpdateAllianceTrade{.trades = {ownTrade_}});
  }
  void TellPower(Client& client, const Server::RequestAlliancePowerBreakdown& request) {
    const Alliance& alliance = At(request.allianceId);
    std::int64_t power = 0;
    for (const Server::AllianceMember& member : alliance.members) {
      power += players_.At(*member.playerId).power;
    }
    client.Push(Server::RequestAlliancePowerBreakdownResult{
        .power = Server::AlliancePower{.total = power, .combined = power},
        .allianceId = alliance.allianceId});
  }

 private:
  Server::Player& Me() { return players_.Me(); }
  Alliance* Find(const std::string& id) {
    const auto found = std::find_if(all_.begin(), all_.end(),
                                    [&](const Alliance& one) { return one.allianceId == id; });
    return found == all_.end() ? nullptr : &*found;
  }
  Alliance& At(const std::optional<std::string>& id) {
    Alliance* found = Find(id.value_or(""));
    return found ? *found : throw PacketServer::Refusal(int(ErrorTypes::ALLIANCE_NOT_FOUND));
  }
  Alliance* Own() { return Find(Me().allianceId); }
  Alliance& MustBeMember() { return Own() ? *Own() : throw std::runtime_error("not a member"); }

  static bool RequestOf(const Alliance& alliance, const std::string& playerId) {
    return std::any_of(alliance.requests.begin(), alliance.requests.end(),
                       [&](const auto& one) { return one.playerId == playerId; });
  }

  static void Admit(Alliance& alliance, Server::Player& player, AllianceMemberLevels role,
                    std::int32_t rank) {
    alliance.members.push_back(
        {.playerId = player.playerId, .memberLevel = role, .memberRank = rank});
    player.allianceId = *alliance.allianceId;
    player.allianceMemberLevel = role;
  }
  void Enter(Client& client, Alliance& alliance) {
    std::erase_if(alliance.requests,
                  [&](const auto& one) { return one.playerId == Me().playerId; });
    Admit(alliance, Me(), AllianceMemberLevels::Member, kLowestRank);
    client.Push(Server::AllianceInfo{.alliance = alliance});
  }
  void AskToMerge(Client& client, Alliance& other) {
    Alliance& own = *Own();
    if (&own == &other) throw std::runtime_error("is in it");
    other.mergeInRequests.push_back(
        {.allianceId = own.allianceId, .timeOfRequest = LocalWorld::Now()});
    own.mergeOutRequests.push_back(*other.allianceId);
    client.Push(Server::AllianceMergeRequestAdded{.allianceId = other.allianceId,
                                                  .request = other.mergeInRequests.back()});
  }

  static void AddRequest(Client& client, Alliance& alliance,
                         Server::AllianceMemberRequestDefinition request) {
    if (RequestOf(alliance, *request.playerId)) throw std::runtime_error("has asked already");
    alliance.requests.push_back(request);
    client.Push(
        Server::AllianceRequestAdded{.allianceId = alliance.allianceId, .request = request});
  }
  static void RemoveRequest(Client& client, Alliance& alliance, const std::string& playerId) {
    std::erase_if(alliance.requests, [&](const auto& one) { return one.playerId == playerId; });
    client.Push(
        Server::AllianceRequestRemoved{.allianceId = alliance.allianceId, .playerId = playerId});
  }

  Players& players_;
  Stock& stock_;
  Server::PlayerTrade ownTrade_;
  std::vector<Alliance> all_;
};

const LocalWorld::Answers alliances([](LocalWorld& world) {
  const auto all = std::make_shared<Alliances>(world);
  world.initialState.push_back(std::bind_front(&Alliances::TellOwn, all));
  auto answer = [&](auto operation) { return std::bind_front(operation, all); };
  world.game.On<Server::MultipleAllianceRequest>(answer(&Alliances::Look));
  world.game.On<Server::TopAlliancesRequest>(answer(&Alliances::ListTop));
  world.game.On<Server::FindAlliancesRequest>(answer(&Alliances::Search));
  world.game.On<Server::CreateAllianceRequest>(answer(&Alliances::Found));
  world.game.On<Server::RequestJoinAlliance>(answer(&Alliances::Join));
  world.game.On<Server::AcceptInviteToAlliance>(answer(&Alliances::AcceptInvitation));
  world.game.On<Server::LeaveAlliance>(answer(&Alliances::Leave));
  world.game.On<Server::AcceptRequestJoinAlliance>(answer(&Alliances::Accept));
  world.game.On<Server::InviteToAlliance>(answer(&Alliances::Invite));
  world.game.On<Server::RemoveMergeAllianceRequest>(answer(&Alliances::DropMerge));
  world.game.On<Server::RequestAllianceTrade>(answer(&Alliances::TellTrade));
  world.game.On<Server::CollectTradeResources>(answer(&Alliances::CollectTrade));
  world.game.On<Server::RequestAlliancePowerBreakdown>(answer(&Alliances::TellPower));
});

}  // namespace
