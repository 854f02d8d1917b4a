// Monsters that are sacrificed for the skills of others. What fails can be tried once more.
// Variants promote whom they are given up for.
#include <algorithm>
#include <cmath>
#include <optional>

#include "enums/GlobalSettings.h"
#include "enums/MonsterVariantTypes.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "enums/StoreItems.h"
#include "protocol/Definitions.h"
#include "world/Luck.h"
#include "world/game/Cards.h"
#include "world/game/GameSettings.h"
#include "world/game/Holdings.h"
#include "world/game/SquadRoster.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;

// What the result of an attempt says.
constexpr int kSuccess = 0, kFailure = 1, kFailureWithRetry = 2;
/// With each level that the sacrifice has reached in its skill, others learn it more easily.
constexpr float kGainPerLevel = 0.02F;

class Altar {
 public:
  explicit Altar(LocalWorld& world)
      : cards_(world.Shared<Cards>()),
        squads_(world.Shared<SquadRoster>()),
        holdings_(world.Shared<Holdings>()),
        stock_(world.Shared<Stock>()),
        settings_(world.Shared<GameSettings>()) {}

  void Try(Client& client, const Server::Synthesis& request) {
    const bool isRetry = request.retryAttempt > 0;
    if (isRetry != (failed_ && failed_->id == request.sacrificeCardId)) {
      throw std::runtime_error("nothing to retry, or something else");
    }
    const Server::Card card = cards_.At(request.enhanceCardId);
    const Server::Card sacrifice = isRetry ? *failed_ : cards_.At(request.sacrificeCardId);
    if (sacrifice.id == card.id || !sacrifice.squadId.empty()) {
      throw std::runtime_error("can't be sacrificed");
    }
    Server::Entity* skill = request.skillId.empty() ? nullptr : &holdings_.At(request.skillId);
    const bool teaches = skill && (request.acquire || cards_.CanRise(*skill));
    const bool promotes = !request.acquire && IsPromotedBy(sacrifice, card);
    if (!teaches && !promotes) throw std::runtime_error("would change nothing");
    // Who has nothing left to learn pays by his own skill.
    const Server::Entity& measure = skill ? *skill : holdings_.At(card.skillIds.at(0));
    stock_.Pay({Price(sacrifice, request, measure.level)});
    if (!isRetry) {
      stock_.Give({{.type = Resources::Souls, .amount = cards_.RarityOf(sacrifice).discardValue}});
      cards_.Remove(sacrifice.id);
      squads_.Forget(sacrifice.id);
    }
    const bool succeeds = Luck::Favours(ChanceOf(card, sacrifice, request));
    if (isRetry) Forget(client);
    if (succeeds) {
      if (teaches) Improve(*skill, sacrifice, request.acquire);
      if (promotes) cards_.Change(card.id).cardId = sacrifice.cardId;  // which is of the same kind
    } else if (!isRetry) {
      failed_ = sacrifice;
      failed_->discardEnhance = !request.acquire;
      failed_->discardTargetSkillId = request.skillId;
    }
    cards_.Push(client);
    stock_.Push(client);
    client.Push(Server::SynthesisResult{.result = succeeds  ? kSuccess
                                                  : isRetry ? kFailure
                                                            : kFailureWithRetry,
                                        .destinationCardId = request.enhanceCardId,
                                        .sourceCardId = request.sacrificeCardId,
                                        .skillId = request.skillId,
                                        .acquire = request.acquire});
  }
  void GiveUp(Client& client, const Server::SynthesisCancel&) { Forget(client); }
  /// What the player left when he went.
  void Remind(Client& client) const {
    if (failed_) client.Push(Server::UpdateDiscardedCards{.cardsDiscarded = {*failed_}});
  }

 private:
  /// The client has it among its cards again, once it was reminded.
  void Forget(Client& client) {
    if (failed_) client.Push(Server::UpdateInventoryState{.cardsRemoved = {*failed_->id}});
    failed_.reset();
  }
  Server::ResourceAmount Price(const Server::Card& sacrifice, const Server::Synthesis& request,
                               std::int32_t level) const {
    using enum StoreItems;
    const bool isRetry = request.retryAttempt > 0;
    const StoreItems item = request.acquire ? (isRetry                ? AcquireRetry
                                               : request.spendPremium ? AcquirePremium
                                                                      : AcquireSoft)
                                            : (isRetry                ? EnhanceRetry
                                               : request.spendPremium ? EnhancePremium
                                                                      : EnhanceSoft);
    const Server::ResourceAmount price = stock_.PriceOf(item);
    const Server::Rarity& rarity = cards_.RarityOf(sacrifice);
    const auto& byLevel = rarity.enhanceCostMultiplier;
    const float factor = request.acquire                       ? rarity.acquireCostMultiplier
                         : std::size_t(level) < byLevel.size() ? byLevel[std::size_t(level)]
                                                               : 1;
    return {.type = price.type, .amount = std::llround(std::ceil(factor * float(price.amount)))};
  }
  /// As pages tell it. Another try is likelier to succeed.
  float ChanceOf(const Server::Card& card, const Server::Card& sacrifice,
                 const Server::Synthesis& request) const {
    using enum GlobalSettings;
    const Server::Rarity& rarity = cards_.RarityOf(card);
    float chance = 0;
    if (request.acquire) {
      const int level = holdings_.At(sacrifice.skillIds.front()).level;
      chance = kGainPerLevel * float(level) +
               float(settings_[request.spendPremium ? SynthesisAcquireChancePremium
                                                    : SynthesisAcquireChanceStandard]);
    } else {
      const Stats measure = request.spendPremium ? Stats::PremiumChance : Stats::Chance;
      chance = std::ranges::find(rarity.stat, measure, &Server::Stat::type)->value;
    }
    if (request.retryAttempt > 0) chance += (1 - chance) * rarity.retryBoost;
    return chance;
  }
  bool IsPromotedBy(const Server::Card& sacrifice, const Server::Card& card) const {
    return cards_.DefinitionOf(card).variant != MonsterVariantTypes::VariantA &&
           cards_.DefinitionOf(sacrifice).variant == MonsterVariantTypes::VariantA;
  }
  void Improve(const Server::Entity& skill, const Server::Card& sacrifice, bool acquire) {
    const Entities learned = holdings_.At(sacrifice.skillIds.front()).type;
    cards_.ChangeSkill(skill.id, acquire ? learned : skill.type, acquire ? 1 : skill.level + 1);
  }

  Cards& cards_;
  SquadRoster& squads_;
  Holdings& holdings_;
  Stock& stock_;
  const GameSettings& settings_;
  std::optional<Server::Card> failed_;  // the sacrifice of what may be retried
};

const LocalWorld::Answers synthesis([](LocalWorld& world) {
  const auto altar = std::make_shared<Altar>(world);
  world.initialState.push_back(std::bind_front(&Altar::Remind, altar));
  auto answer = [&](auto operation) { return std::bind_front(operation, altar); };
  world.game.On<Server::Synthesis>(answer(&Altar::Try));
  world.game.On<Server::SynthesisCancel>(answer(&Altar::GiveUp));
});

}  // namespace
