// The rankings that there are.
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "views/rankings/AllianceMemberRankingView.h"
#include "views/rankings/AlliancePowerRankingView.h"
#include "views/rankings/PlayerPowerRankingView.h"
#include "views/rankings/Ranking.h"

namespace {

// The id is read from PlayerState::me when a request is sent, so a ranking that asks before the
// player is known sends an empty id instead of dereferencing null. MyAllianceId() keeps the same
// rule.
std::string MyId() { return PlayerState::me ? PlayerState::me->PlayerId : ""; }
std::string MyAllianceId() { return PlayerState::me ? PlayerState::me->AllianceId : ""; }

/// Of all players.
class PlayerRanking : public RankingOf<PlayerPowerRankingView> {
  void OnEnable() override {
    Ranking::OnEnable();
    // Show() gets the whole answer and, apart from it, the player's own rank, which the answer
    // carries in specificPlayerRank whatever piece was asked for.
    Listen(GameServer4X::_onPlayerPowerRanking,
           [this](const auto& answer) { Show(answer, answer.specificPlayerRank); });
  }
  // Sending and showing are separate paths: the rows come in through the listener from OnEnable(),
  // while the acknowledgement handler is only passed on to GameServer4X::Send. Criterion is read
  // at this moment, so a changed sort order takes effect with the next piece.
  void Send(Piece piece, const AckHandler& acknowledged) override {
    GameServer4X::Send(Server::RequestPlayerPowerRanking{.specificPlayerId = MyId(),
                                                         .rankStart = piece.start,
                                                         .rankCount = piece.count,
                                                         .sortCriterion = Criterion},
                       acknowledged);
  }
};
MEMBERS(PlayerRanking, list)

/// Of all alliances.
class AllianceRanking : public RankingOf<AlliancePowerRankingView> {
  void OnEnable() override {
    Ranking::OnEnable();
    // The own rank is that of an alliance here, matching the alliance id that Send() puts into the
    // request.
    Listen(GameServer4X::_onAlliancePowerRanking,
           [this](const auto& answer) { Show(answer, answer.specificAllianceRank); });
  }
  void Send(Piece piece, const AckHandler& acknowledged) override {
    GameServer4X::Send(Server::RequestAlliancePowerRanking{.specificAllianceId = MyAllianceId(),
                                                           .rankStart = piece.start,
                                                           .rankCount = piece.count,
                                                           .sortCriterion = Criterion},
                       acknowledged);
  }
};
MEMBERS(AllianceRanking, list)

/// Of the members of the player's alliance.
class AllianceMemberRanking : public RankingOf<AllianceMemberRankingView> {
  void OnEnable() override {
    Ranking::OnEnable();
    Listen(GameServer4X::_onAllianceMemberRanking,
           [this](const auto& answer) { Show(answer, answer.specificPlayerRank); });
  }
  void Send(Piece piece, const AckHandler& acknowledged) override {
    // Two ids go out: the alliance whose members are ranked, and the player whose rank comes back
    // as specificPlayerRank. Without PlayerState::me both are empty.
    GameServer4X::Send(Server::RequestAllianceMemberRanking{.allianceId = MyAllianceId(),
                                                            .specificPlayerId = MyId(),
                                                            .rankStart = piece.start,
                                                            .rankCount = piece.count,
                                                            .sortCriterion = Criterion},
                       acknowledged);
  }
};
MEMBERS(AllianceMemberRanking, list)

}  // namespace
