// The monument of the player's alliance, for which its members give what they have. Then they beat
// its guardians, one after the other, before the next level can begin.
#include <algorithm>

#include "enums/MonumentStates.h"
#include "protocol/Definitions.h"
#include "protocol/Monument.h"
#include "world/Pace.h"
#include "world/game/Players.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;
using Amounts = std::vector<Server::ResourceAmount>;

// Keeps one alliance monument and moves it through a cycle of states. Begin opens a level for
// donations, Take adds them up until the cost of the next tier is covered, and GrowIfPaid then
// raises the level and starts the guardian timer, whose last run lets Begin work again. The
// handlers at the end share one Monument, so they see the same state.
constexpr int kGuardianTime = 60'000;

// Adds an entry for a type that is not there yet, so the result can be compared or increased at
// once. The reference holds until the vector grows again.
std::int64_t& AmountOf(Amounts& amounts, Resources type) {
  const auto found = std::ranges::find(amounts, type, &Server::ResourceAmount::type);
  return found != amounts.end() ? found->amount : amounts.emplace_back(type).amount;
}

class Monument {
 public:
  explicit Monument(LocalWorld& world)
      : world_(world),
        players_(world.Shared<Players>()),
        allianceId_(players_.Me().allianceId),
        stock_(world.Shared<Stock>()),
        tiers_(world.Read<Server::UpdateGameDefinitions>("definitions").monumentTiers),
        now_(world.Read<Server::AllianceMonumentUpdate>("monument")),
        donations_(world.Read<Server::MonumentDonationRecordsResult>("monument_donations")) {
    // The data holds times relative to the start; adding the clock makes them comparable with
    // those that Take records.
    for (Server::DonationRecord& record : donations_.records) record.time += LocalWorld::Now();
  }

  void Tell(Client& client) const {
    if (IsOwn()) client.Push(now_);
  }
  /// Other alliances have none.
  void TellAgain() const {
    if (IsOwn()) world_.game.Tell(now_);
  }
  void TellDonations(Client& client) const { client.Push(donations_); }

  void Begin(Client& client) {
    if (!IsOwn() || now_.monumentState != MonumentStates::AllGuardiansDefeated ||
        !TierOf(now_.level + 1)) {
      throw std::runtime_error("can't grow now");
    }
    now_.monumentState = MonumentStates::ResourceDonation;
    Tell(client);
  }

  void Take(Client& client, const Amounts& given) {
    if (!IsOwn() || now_.monumentState != MonumentStates::ResourceDonation) {
      throw std::runtime_error("needs nothing");
    }
    // Paid first: if this throws, neither the totals nor the records have changed.
    stock_.Pay(given);
    std::int64_t total = 0;
    for (const Server::ResourceAmount& one : given) {
      AmountOf(now_.resourceTotals, one.type) += one.amount;
      total += one.amount;
    }
    const Server::Player& me = players_.Me();
    const Server::DonationRecord record{
        .recordId = "d" + std::to_string(donations_.records.size() + 1),
        .playerId = me.playerId,
        .monumentId = *now_.monumentId,
        .time = LocalWorld::Now(),
        .resources = given,
        .resourceTotal = total,
        .playerName = me.name};
    // New records go to the front, and an empty donation leaves none.
    if (total > 0) donations_.records.insert(donations_.records.begin(), record);
    GrowIfPaid();
    stock_.Push(client);
    Tell(client);
  }

 private:
  // allianceId_ is the alliance at the start and stays the same, while that of Me() may change.
  // After the player leaves, Begin and Take fail until he is back.
  bool IsOwn() const { return !allianceId_.empty() && players_.Me().allianceId == allianceId_; }
  const Server::MonumentTierDefinition* TierOf(int level) const {
    const auto tier = std::ranges::find(tiers_, level, &Server::MonumentTierDefinition::level);
    return tier == tiers_.end() ? nullptr : &*tier;
  }
  void GrowIfPaid() {
    const Server::MonumentTierDefinition* next = TierOf(now_.level + 1);
    const bool isPaid = next && std::ranges::all_of(next->cost, [&](const auto& cost) {
                          return AmountOf(now_.resourceTotals, cost.type) >= cost.amount;
                        });
    if (!isPaid) return;
    // Raised before the guardians come, since BeatNextGuardian looks up their number by the
    // current level.
    ++now_.level;
    now_.monumentState = MonumentStates::Guardian;
    now_.guardianSouls = 0;
    // What was given beyond the cost goes, too: with 120 given for a cost of 100, the next level
    // still starts from nothing.
    now_.resourceTotals.clear();
    BeatNextGuardian();
  }
  void BeatNextGuardian() {
    world_.game.After(std::chrono::milliseconds(Pace::Of(kGuardianTime)), [this] {
      // With 3 guardians the first two runs set a new timer and the third ends the fight. The tier
      // is there, as GrowIfPaid found it before raising the level.
      if (++now_.guardianSouls >= TierOf(now_.level)->guardians) {
        now_.monumentState = MonumentStates::AllGuardiansDefeated;
      } else {
        BeatNextGuardian();
      }
      TellAgain();
    });
  }

  LocalWorld& world_;
  Players& players_;
  const std::string allianceId_;
  Stock& stock_;
  const std::vector<Server::MonumentTierDefinition> tiers_;
  Server::AllianceMonumentUpdate now_;
  Server::MonumentDonationRecordsResult donations_;
};

const LocalWorld::Answers answers([](LocalWorld& world) {
  const auto monument = std::make_shared<Monument>(world);
  world.initialState.push_back([monument](Client& client) { monument->Tell(client); });
  world.Shared<Players>().allianceWatchers.push_back(
      [monument](const std::string&) { monument->TellAgain(); });
  world.game.On<Server::RequestMonumentDonationRecords>(
      [monument](Client& client, const auto&) { monument->TellDonations(client); });
  world.game.On<Server::InitiateUpgradeMonument>(
      [monument](Client& client, const auto&) { monument->Begin(client); });
  world.game.On<Server::DonateToMonument>([monument](Client& client, const auto& request) {
    monument->Take(client, request.resources);
  });
});

}  // namespace
