// Alliances: who is in them, and who wants to be.
#include <algorithm>

#include "enums/AllianceMemberLevels.h"
#include "enums/AllianceRecruitStatuses.h"
#include "enums/ErrorTypes.h"
#include "enums/InterstitialTypes.h"
#include "enums/Languages.h"
#include "enums/Stats.h"
#include "enums/StoreItems.h"
#include "protocol/Alliance.h"
#include "protocol/Profile.h"
#include "protocol/Rankings.h"
#include "world/Pace.h"
#include "world/Search.h"
#include "world/game/AllianceRecords.h"
#include "world/game/Interstitials.h"
#include "world/game/Players.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;
using Server::Alliance;

/// New members begin here.
constexpr std::int32_t kLowestRank = 5;
/// Up to this rank members may say who belongs to the alliance, and how it shows itself.
constexpr std::int32_t kRecruiters = 2;
// A new alliance shows this as its statistic, and HasRoomFor measures every alliance against it.
constexpr std::int32_t kMostMembers = 30;
/// In milliseconds: how long somebody thinks about a wish to join or merge, or an invitation.
constexpr std::int64_t kTimeToDecide = 40'000;
/// As AllianceRankedRoleTransferTimeSeconds says.
constexpr std::int64_t kHandover = 60'000;

// Answers the requests about alliances and changes the shared records. Membership is kept twice,
// in the members of the alliance and in the player's own record, and Admit, Dismiss and GiveRole
// change both together. What is not allowed is refused by an exception. What takes time goes
// through a timer that keeps ids, looks everything up again and checks whether the wish still
// stands.
class Alliances {
 public:
  explicit Alliances(LocalWorld& world)
      : game_(world.game),
        players_(world.Shared<Players>()),
        interstitials_(world.Shared<Interstitials>()),
        stock_(world.Shared<Stock>()),
        all_(world.Shared<AllianceRecords>().all) {
    for (Alliance& one : all_) {
      // Read as offsets from the start of the world and made absolute here.
      for (auto& request : one.requests) request.timeOfRequest += LocalWorld::Now();
    }
    CompareAlliances();
  }

  void TellOwn(Client& client) {
    // No advertisement promises him what the first alliance brings.
    client.Push(Server::UpdatePlayerStats{
        .playerId = Me().playerId,
        .playerStats = {{.statType = Stats::AlliancesJoined, .value = 1}}});
    if (const Alliance* own = Own()) client.Push(Server::AllianceInfo{.alliance = *own});
  }
  void Look(Client& client, const Server::MultipleAllianceRequest& request) {
    Server::MultipleAllianceResult result;
    for (const std::string& id : request.allianceIds) {
      // Unknown ids are left out of the answer and refuse nothing.
      if (const Alliance* found = Find(id)) result.alliances.push_back(*found);
    }
    client.Push(result);
  }
  void ListTop(Client& client, const Server::TopAlliancesRequest& request) {
    client.Push(
        Server::TopAlliancesResult{.alliances = Living(), .filtered = request.filterRecommended});
  }
  void Search(Client& client, const Server::FindAlliancesRequest& request) {
    Server::FindAlliancesResult result{.alliances = Living()};
    std::erase_if(result.alliances, [&](const Alliance& one) {
      // The name is dereferenced, so each alliance with members must have one.
      return !Holds(*one.allianceName, request.nameSubstring);
    });
    client.Push(result);
  }

  void Found(Client& client, const Server::CreateAllianceRequest& request) {
    // Looks through all records, also those that everybody has left, so the name of such an
    // alliance stays taken.
    const auto hasThatName = [&](const auto& one) {
      return one.allianceName == request.allianceName;
    };
    if (Own() || request.allianceName.value_or("").empty() ||
        std::ranges::any_of(all_, hasThatName)) {
      throw std::runtime_error("impossible");
    }
    // Comes after the checks, so an impossible wish costs nothing.
    stock_.Pay({stock_.PriceOf(StoreItems::CreateAlliance)});
    stock_.Push(client);
    // Nothing here erases a record, so the size only grows and the number is new each time: after
    // 12 records comes "a13". Adding one may move the others in memory, which ends all pointers
    // and references to them.
    all_.push_back({.allianceId = "a" + std::to_string(all_.size() + 1),
                    .allianceName = request.allianceName,
                    .recruitStatus = AllianceRecruitStatuses::Open,
                    .stats = {{.type = Stats::MaxMembers, .value = kMostMembers}},
                    .language = Languages::EnglishUS});
    // Admit also works out power and rank, so the answer below already contains them.
    Admit(all_.back(), Me(), AllianceMemberLevels::Leader, 1);
    client.Push(Server::CreateAllianceResult{.alliance = all_.back()});
    TellWatchers();
  }
  void Join(Client& client, const Server::RequestJoinAlliance& request) {
    Alliance& alliance = At(request.allianceId);
    // For a member the same request means that his whole alliance wants to merge into the other.
    if (Own()) return AskToMerge(client, alliance);
    if (alliance.recruitStatus == AllianceRecruitStatuses::Closed) {
      throw std::runtime_error("takes nobody");
    }
    if (alliance.recruitStatus == AllianceRecruitStatuses::Open) return Enter(client, alliance);
    AddRequest(client, alliance,
               {.playerId = Me().playerId,
                .requestText = request.message,
                .timeOfRequest = LocalWorld::Now()});
    // Keeps the id and not the reference, because founding an alliance in the meantime may move
    // the records.
    AfterThought([this, id = *alliance.allianceId] { LetIn(id); });
  }
  void AcceptInvitation(Client& client, const Server::AcceptInviteToAlliance& request) {
    Alliance& alliance = At(request.allianceId);
    // Refusing members here keeps the player from being in two alliances at once.
    if (Own() || !RequestOf(alliance, Me().playerId)) throw std::runtime_error("not invited");
    Enter(client, alliance);
  }
  /// A member leaves; anybody else takes his wish back.
  void Leave(Client& client, const Server::LeaveAlliance& request) {
    Alliance& alliance = At(request.allianceId);
    // Comparing addresses is enough, since both point into the same list of records.
    if (&alliance != Own()) return RemoveRequest(alliance, Me().playerId);
    Dismiss(alliance, Me());
    client.Push(Server::AllianceMemberUpdate{.allianceId = alliance.allianceId,
                                             .membersRemoved = {Me().playerId}});
    // Dismiss has cleared the player's alliance, so the watchers get an empty id.
    TellWatchers();
  }

  void Accept(Client&, const Server::AcceptRequestJoinAlliance& request) {
    Alliance& own = MustBeMember();
    Server::Player& player = players_.At(request.requestPlayerId.value_or(""));
    // Only somebody who is on the list can be let in; Welcome then takes him off it.
    if (!RequestOf(own, player.playerId)) throw std::runtime_error("has not asked");
    Welcome(own, player);
  }
  /// Expels a member, or turns down who wants to become one.
  void Remove(Client& client, const Server::RemoveAllianceMember& request) {
    Alliance& own = MustBeRecruiter();
    const std::string id = request.removePlayerId.value_or("");
    // Has to come first: who merely wants to join is no member yet, and MemberOf would throw for
    // him.
    if (RequestOf(own, id)) return RemoveRequest(own, id);
    // Nobody outranks himself, so this also keeps a member from expelling himself.
    MustOutrank(MemberOf(own, id));
    Dismiss(own, players_.At(id));
    client.Push(Server::AllianceMemberUpdate{.allianceId = own.allianceId, .membersRemoved = {id}});
  }
  void ChangeRank(Client& client, const Server::ChangeAllianceMemberRank& request) {
    Alliance& own = MustBeMember();
    Server::AllianceMember& member = MemberOf(own, request.changePlayerId.value_or(""));
    MustOutrank(member);
    // A smaller number is a higher rank, and the new one must be below the player's own. With rank
    // 2 he can give 3, 4 or 5; 2 and 6 are refused.
    if (request.rank <= MemberOf(own, Me().playerId).memberRank || request.rank > kLowestRank) {
      throw std::runtime_error("is not his to give");
    }
    member.memberRank = request.rank;
    TellMembers(client, own, {member});
  }
  void ChangeRole(Client& client, const Server::ChangeAllianceMemberLevel& request) {
    using enum AllianceMemberLevels;
    Alliance& own = MustBeRecruiter();
    const Server::AllianceMember& member = MemberOf(own, request.changePlayerId.value_or(""));
    // A new decision about a member ends any handover to him that is still pending. If the request
    // says so, it also ends those of the same role to others. Their timers still fire, but
    // HandOver no longer finds the entry.
    std::erase_if(own.transfers, [&](const auto& one) {
      return one.playerId == member.playerId ||
             (request.cancelExistingTransfers && one.targetRole == request.memberLevel);
    });
    const bool takesTime = request.memberLevel == Leader || request.memberLevel == Officer1;
    // Whoever already holds the role gets it again at once, which leaves him as he was; by now his
    // pending handover is gone.
    if (!takesTime || member.memberLevel == request.memberLevel) {
      GiveRole(own, *member.playerId, request.memberLevel);
    } else {
      const std::int64_t duration = Pace::Of(kHandover);
      own.transfers.push_back({.playerId = member.playerId,
                               .endTime = LocalWorld::Now() + duration,
                               .targetRole = request.memberLevel});
      // The timer carries a copy of the entry, including its end time, and HandOver compares the
      // whole of it with what is still pending.
      game_.After(std::chrono::milliseconds(duration),
                  [this, id = *own.allianceId, transfer = own.transfers.back()] {
                    HandOver(At(id), transfer);
                  });
    }
    client.Push(Server::AllianceInfo{.alliance = own});
  }

  // How it shows itself, and whom it takes.
  void SetDisplay(Client& client, const Server::SetAllianceDisplayOptions& request) {
    Alliance& own = MustBeRecruiter();
    // A default language or an empty text means that the request does not change that field.
    if (request.language != Languages()) own.language = request.language;
    if (!request.tagLine.empty()) own.tagLine = request.tagLine;
    if (!request.bio.empty()) own.bio = request.bio;
    client.Push(Server::AllianceInfo{.alliance = own});
  }
  void SetRequirements(Client& client, const Server::SetAllianceJoinPrerequisites& request) {
    Alliance& own = MustBeRecruiter();
    own.joinPrerequisites = request.joinPrerequisites;
    client.Push(Server::AllianceInfo{.alliance = own});
  }
  void SetRecruiting(Client& client, const Server::ChangeAllianceRecruitStatus& request) {
    Alliance& own = MustBeRecruiter();
    // Join and AnswerMerge read this: it decides whether players enter at once, have to ask or are
    // turned away, and whether a merge is welcome.
    own.recruitStatus = request.recruitStatus;
    client.Push(Server::AllianceInfo{.alliance = own});
  }

  void AcceptMerge(Client& client, const Server::AcceptRequestMergeAlliance& request) {
    Alliance &own = MustBeRecruiter(), &other = At(request.allianceId);
    // The order matters: the other alliance is the one that asks, and the wish is looked up in the
    // player's own.
    if (!WantsToMerge(other, own)) throw std::runtime_error("never asked");
    const std::size_t before = own.members.size();
    Merge(other, own);
    // Merge appends the newcomers, so they begin at the former size: with 12 members before and 3
    // more, those at 12 to 14 are told.
    TellMembers(client, own, {own.members.begin() + std::ptrdiff_t(before), own.members.end()});
  }
  void Invite(Client& client, const Server::InviteToAlliance& request) {
    const Server::Player& player = players_.At(request.playerId.value_or(""));
    if (!player.allianceId.empty()) throw std::runtime_error("is in an alliance");
    Alliance& own = MustBeMember();
    AddRequest(client, own,
               {.playerId = player.playerId,
                .requestText = request.message,
                .timeOfRequest = LocalWorld::Now(),
                .invitation = true,
                .invitedById = Me().playerId});
    // The guest may have joined another alliance, the invitation may be gone or the alliance full
    // by then. In each case nothing happens.
    AfterThought([this, id = *own.allianceId, guest = player.playerId] {
      Alliance& host = At(id);
      const bool isFree = players_.At(guest).allianceId.empty();
      if (isFree && RequestOf(host, guest) && HasRoomFor(host, 1)) {
        Welcome(host, players_.At(guest));
      }
    });
  }
  void DropMerge(Client&, const Server::RemoveMergeAllianceRequest& request) {
    ForgetMerge(MustBeMember(), At(request.allianceId));
  }

  void TellPower(Client& client, const Server::RequestAlliancePowerBreakdown& request) {
    const Alliance& alliance = At(request.allianceId);
    // Worked out anew from the members and not taken from the stored statistic.
    client.Push(Server::RequestAlliancePowerBreakdownResult{.power = players_.PowerOf(alliance),
                                                            .allianceId = alliance.allianceId});
  }

 private:
  Server::Player& Me() { return players_.Me(); }
  // The pointer is good until an alliance is founded, which may move the records.
  Alliance* Find(const std::string& id) {
    const auto found = std::find_if(all_.begin(), all_.end(),
                                    [&](const Alliance& one) { return one.allianceId == id; });
    return found == all_.end() ? nullptr : &*found;
  }
  Alliance& At(const std::optional<std::string>& id) {
    // A missing id is looked up as an empty one. If nothing is found, the client gets a refusal
    // with an error code, unlike the plain exceptions elsewhere.
    Alliance* found = Find(id.value_or(""));
    return found ? *found : throw PacketServer::Refusal(int(ErrorTypes::ALLIANCE_NOT_FOUND));
  }
  Alliance* Own() { return Find(Me().allianceId); }
  /// One that everybody has left is gone.
  std::vector<Alliance> Living() const {
    // Filters a copy. The records themselves stay, as ids are numbered by their count.
    std::vector<Alliance> living = all_;
    std::erase_if(living, [](const Alliance& one) { return one.members.empty(); });
    return living;
  }
  Alliance& MustBeMember() { return Own() ? *Own() : throw std::runtime_error("not a member"); }
  Alliance& MustBeRecruiter() {
    Alliance& own = MustBeMember();
    // Ranks 1 and 2 pass, 3 to 5 are refused.
    if (MemberOf(own, Me().playerId).memberRank > kRecruiters) {
      throw std::runtime_error("has no say in this");
    }
    return own;
  }
  static Server::AllianceMember& MemberOf(Alliance& alliance, const std::string& playerId) {
    const auto found =
        std::ranges::find(alliance.members, playerId, &Server::AllianceMember::playerId);
    return found == alliance.members.end() ? throw std::runtime_error("not a member") : *found;
  }
  void MustOutrank(const Server::AllianceMember& member) {
    // Equal ranks do not suffice: with rank 2 the player can act on 3 to 5, but not on another 2.
    if (MemberOf(MustBeMember(), Me().playerId).memberRank >= member.memberRank) {
      throw std::runtime_error("is no lower member");
    }
  }
  /// Whoever held it becomes a plain member.
  void GiveRole(Alliance& alliance, const std::string& playerId, AllianceMemberLevels role) {
    using enum AllianceMemberLevels;
    for (Server::AllianceMember& one : alliance.members) {
      // Many can be plain members, but each other role has one holder, so only those are taken
      // away.
      if (role == Member || one.memberLevel != role) continue;
      one.memberLevel = players_.At(*one.playerId).allianceMemberLevel = Member;
      // The former leader moves down to the lowest rank that still decides about members.
      if (role == Leader) one.memberRank = kRecruiters;
    }
    // Comes after the loop, so a leader who gets his role again is first lowered to rank 2 and
    // then set back to 1.
    Server::AllianceMember& member = MemberOf(alliance, playerId);
    member.memberLevel = players_.At(playerId).allianceMemberLevel = role;
    if (role == Leader) member.memberRank = 1;
  }
  /// Unless somebody has thought better of it.
  void HandOver(Alliance& alliance, const Server::AllianceRoleTransferDefinition& transfer) {
    // ChangeRole removes the entry when the handover is called off, and nothing is erased then.
    if (std::erase(alliance.transfers, transfer) == 0) return;
    GiveRole(alliance, *transfer.playerId, transfer.targetRole);
    game_.Tell(Server::AllianceInfo{.alliance = alliance});
  }
  static void TellMembers(Client& client, const Alliance& alliance,
                          std::vector<Server::AllianceMember> changed) {
    client.Push(Server::AllianceMemberUpdate{.allianceId = alliance.allianceId,
                                             .membersUpdated = std::move(changed)});
  }

  // What is passed in should hold ids and check again whether it still applies, since anything may
  // have changed by the time it runs.
  void AfterThought(std::function<void()> decide) {
    game_.After(std::chrono::milliseconds(Pace::Of(kTimeToDecide)), std::move(decide));
  }
  /// One without members is gone.
  static bool HasRoomFor(const Alliance& alliance, std::size_t more) {
    // With 28 members there is room for 2 more but not for 3. An alliance without members has room
    // for nobody.
    return !alliance.members.empty() && alliance.members.size() + more <= kMostMembers;
  }

  // Wishes to join and invitations are in the same list, so this finds either.
  static bool RequestOf(const Alliance& alliance, const std::string& playerId) {
    return std::any_of(alliance.requests.begin(), alliance.requests.end(),
                       [&](const auto& one) { return one.playerId == playerId; });
  }

  static void SetStat(Alliance& alliance, Stats type, float value) {
    // Changes the entry if there is one, which keeps a single value for each type.
    const auto known = std::ranges::find(alliance.stats, type, &Server::Stat::type);
    if (known != alliance.stats.end()) {
      known->value = value;
    } else {
      alliance.stats.push_back({.type = type, .value = value});
    }
  }
  /// Who is in them says how strong they are.
  void CompareAlliances() {
    for (Alliance& one : all_) {
      // Compared as whole numbers: a float cannot tell all neighbouring values above 16777216
      // apart.
      const std::int64_t power = players_.PowerOf(one).total;
      const auto isStronger = [&](const Alliance& other) {
        return players_.PowerOf(other).total > power;
      };
      SetStat(one, Stats::Power, float(power));
      // One more than the number of stronger alliances, so equal ones share a rank: powers of 900,
      // 700, 700 and 100 get 1, 2, 2 and 4.
      SetStat(one, Stats::Rank, float(1 + std::ranges::count_if(all_, isStronger)));
    }
  }

  // Neither checks for room nor tells anybody, and leaves a request on the list; all this is up to
  // the caller. The player must have left his former alliance, as only the new one is changed.
  void Admit(Alliance& alliance, Server::Player& player, AllianceMemberLevels role,
             std::int32_t rank) {
    alliance.members.push_back(
        {.playerId = player.playerId, .memberLevel = role, .memberRank = rank});
    player.allianceId = *alliance.allianceId;
    player.allianceMemberLevel = role;
    CompareAlliances();
  }
  void Dismiss(Alliance& alliance, Server::Player& player) {
    std::erase_if(alliance.members,
                  [&](const auto& one) { return one.playerId == player.playerId; });
    player.allianceId.clear();
    player.lastAllianceJoinTime = LocalWorld::Now();  // from which on he has to wait
    // Losing a member can change the rank of every alliance, so all are compared again.
    CompareAlliances();
  }
  /// Somebody else comes in who has asked or was invited.
  void Welcome(Alliance& alliance, Server::Player& player) {
    RemoveRequest(alliance, player.playerId);
    Admit(alliance, player, AllianceMemberLevels::Member, kLowestRank);
    // Admit appends, so the last member is the new one.
    game_.Tell(Server::AllianceMemberUpdate{.allianceId = alliance.allianceId,
                                            .membersUpdated = {alliance.members.back()}});
    game_.Tell(Server::UpdatePlayerData{.players = {player}});
  }
  void TellWatchers() {
    // Call this only after the player's own membership has changed: the watchers get his present
    // alliance, and the help list and the research follow it.
    for (const auto& watcher : players_.allianceWatchers) watcher(Me().allianceId);
  }
  void Enter(Client& client, Alliance& alliance) {
    // Erased without a message of its own, because the whole alliance is sent below and no longer
    // contains the request.
    std::erase_if(alliance.requests,
                  [&](const auto& one) { return one.playerId == Me().playerId; });
    Admit(alliance, Me(), AllianceMemberLevels::Member, kLowestRank);
    client.Push(Server::AllianceInfo{.alliance = alliance});
    TellWatchers();
  }
  /// The player has waited for it, unless he has thought better of it.
  void LetIn(const std::string& allianceId) {
    Alliance& alliance = At(allianceId);
    // He may have joined another alliance or taken his wish back while he waited.
    if (Own() || !RequestOf(alliance, Me().playerId)) return;
    std::erase_if(alliance.requests,
                  [&](const auto& one) { return one.playerId == Me().playerId; });
    Admit(alliance, Me(), AllianceMemberLevels::Member, kLowestRank);
    TellOfNewOne(alliance);
  }
  void TellOfNewOne(const Alliance& own) {
    game_.Tell(Server::AllianceInfo{.alliance = own});
    TellWatchers();
    interstitials_.Add({.type = InterstitialTypes::JoinedAlliance,
                        .allianceData = Server::AllianceInterstitialData{.allianceInfo = own}});
  }
  void AskToMerge(Client& client, Alliance& other) {
    Alliance& own = *Own();
    if (&own == &other) throw std::runtime_error("is in it");
    // The wish is noted on both sides, as incoming here and as outgoing below; ForgetMerge clears
    // both.
    other.mergeInRequests.push_back(
        {.allianceId = own.allianceId, .timeOfRequest = LocalWorld::Now()});
    own.mergeOutRequests.push_back(*other.allianceId);
    client.Push(Server::AllianceMergeRequestAdded{.allianceId = other.allianceId,
                                                  .request = other.mergeInRequests.back()});
    AfterThought(
        [this, from = *own.allianceId, to = *other.allianceId] { AnswerMerge(At(from), At(to)); });
  }
  void AnswerMerge(Alliance& asking, Alliance& asked) {
    // The wish may have been dropped or accepted by hand before the timer fired.
    if (!WantsToMerge(asking, asked)) return;  // any more
    const bool isWelcome = asked.recruitStatus != AllianceRecruitStatuses::Closed &&
                           HasRoomFor(asked, asking.members.size());
    if (!isWelcome) return ForgetMerge(asking, asked);
    // Must be found out before the merge, which moves the player: afterwards his own alliance is
    // the one that was asked.
    const bool isOwn = &asking == Own();
    Merge(asking, asked);
    if (isOwn) TellOfNewOne(asked);
  }

  static bool WantsToMerge(const Alliance& asking, const Alliance& asked) {
    return std::ranges::any_of(asked.mergeInRequests, [&](const auto& one) {
      return one.allianceId == asking.allianceId;
    });
  }
  void ForgetMerge(Alliance& one, Alliance& other) {
    // Runs once in each direction, so wishes either way between the two are gone. The order of the
    // arguments matters only for the message below.
    for (const auto& [to, from] : {std::pair(&one, &other), {&other, &one}}) {
      std::erase(to->mergeOutRequests, *from->allianceId);
      std::erase_if(to->mergeInRequests,
                    [&](const auto& merge) { return merge.allianceId == from->allianceId; });
    }
    game_.Tell(Server::AllianceMergeRequestRemoved{.allianceId = one.allianceId,
                                                   .removedAllianceId = other.allianceId});
  }
  /// All who are in the first join the second.
  void Merge(Alliance& from, Alliance& into) {
    ForgetMerge(from, into);
    Server::UpdatePlayerData records;
    // Empties the old alliance before anybody is admitted, so its members do not count in both
    // when power is compared. Its record stays without members. All of them, the former leader
    // too, begin as plain members of the lowest rank.
    for (const Server::AllianceMember& one : std::exchange(from.members, {})) {
      Server::Player& player = players_.At(*one.playerId);
      Admit(into, player, AllianceMemberLevels::Member, kLowestRank);
      // Copied after Admit, so the record already names the new alliance.
      records.players.push_back(player);
    }
    game_.Tell(records);
  }

  static void AddRequest(Client& client, Alliance& alliance,
                         Server::AllianceMemberRequestDefinition request) {
    // One entry for each player in an alliance: whoever has been invited cannot ask as well.
    if (RequestOf(alliance, *request.playerId)) throw std::runtime_error("has asked already");
    alliance.requests.push_back(request);
    client.Push(
        Server::AllianceRequestAdded{.allianceId = alliance.allianceId, .request = request});
  }
  void RemoveRequest(Alliance& alliance, const std::string& playerId) {
    std::erase_if(alliance.requests, [&](const auto& one) { return one.playerId == playerId; });
    // Sent even if there was nothing to erase.
    game_.Tell(
        Server::AllianceRequestRemoved{.allianceId = alliance.allianceId, .playerId = playerId});
  }

  PacketServer& game_;
  Players& players_;
  Interstitials& interstitials_;
  Stock& stock_;
  // Belongs to the shared records, so changes made here are seen by whoever else uses them.
  std::vector<Alliance>& all_;
};

const LocalWorld::Answers alliances([](LocalWorld& world) {
  // The bound handlers share this one object, which lives as long as any of them. Its constructor
  // compares the alliances, so their ranks are known before the first request.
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
  world.game.On<Server::RemoveAllianceMember>(answer(&Alliances::Remove));
  world.game.On<Server::ChangeAllianceMemberRank>(answer(&Alliances::ChangeRank));
  world.game.On<Server::ChangeAllianceMemberLevel>(answer(&Alliances::ChangeRole));
  world.game.On<Server::SetAllianceDisplayOptions>(answer(&Alliances::SetDisplay));
  world.game.On<Server::SetAllianceJoinPrerequisites>(answer(&Alliances::SetRequirements));
  world.game.On<Server::ChangeAllianceRecruitStatus>(answer(&Alliances::SetRecruiting));
  world.game.On<Server::AcceptRequestMergeAlliance>(answer(&Alliances::AcceptMerge));
  world.game.On<Server::NotifyAllianceRequestsChecked>(
      [&players = world.Shared<Players>()](auto&, const auto&) {
        players.Me().lastAllianceRequestCheckTime = LocalWorld::Now();
      });
  world.game.On<Server::RemoveMergeAllianceRequest>(answer(&Alliances::DropMerge));
  world.game.On<Server::RequestAlliancePowerBreakdown>(answer(&Alliances::TellPower));
});

}  // namespace
