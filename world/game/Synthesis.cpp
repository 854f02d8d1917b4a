// Monsters that are sacrificed for the skills of others. Premium attempts succeed, and of the
// others two in three; what fails can be retried. Variants promote whom they are given up for.
#include <algorithm>
#include <cmath>
#include <optional>

#include "enums/MonsterVariantTypes.h"
#include "enums/Resources.h"
#include "enums/StoreItems.h"
#include "protocol/Definitions.h"
#include "world/game/Cards.h"
#include "world/game/Holdings.h"
#include "world/game/SquadRoster.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;

class Altar {
 public:
  explicit Altar(LocalWorld& world)
      : cards_(world.Shared<Cards>()),
        squads_(world.Shared<SquadRoster>()),
        holdings_(world.Shared<Holdings>()),
        stock_(world.Shared<Stock>()) {}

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
    // Who has nothing left to learn pays by his own skill.
    const Server::Entity& measure = skill ? *skill : holdings_.At(card.skillIds.at(0));
    stock_.Pay({Price(sacrifice, request, measure.level)});
    if (!isRetry) {
      stock_.Give({{.type = Resources::Souls, .amount = cards_.RarityOf(sacrifice).discardValue}});
      cards_.Remove(sacrifice.id);
      squads_.Forget(sacrifice.id);
    }
    const bool succeeds = request.spendPremium || ++attempts_ % 3 != 0;
    if (succeeds) {
      if (isRetry) Forget(client);
      if (skill) Improve(*skill, sacrifice, request.acquire);
      if (!request.acquire) Promote(cards_.Change(card.id), sacrifice);
    } else {
      failed_ = sacrifice;
      failed_->discardEnhance = !request.acquire;
      failed_->discardTargetSkillId = request.skillId;
    }
    cards_.Push(client);
    stock_.Push(client);
    client.Push(Server::SynthesisResult{.result = succeeds ? 0 : 2,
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
  void Promote(Server::Card& card, const Server::Card& sacrifice) const {
    const Server::MonsterDefinition &now = cards_.DefinitionOf(card),
                                    &other = cards_.DefinitionOf(sacrifice);
    const bool isBetter = now.variant != MonsterVariantTypes::VariantA &&
                          other.variant == MonsterVariantTypes::VariantA;
    if (isBetter) card.cardId = std::int32_t(other.uniqueId);  // which is of the same kind
  }
  void Improve(const Server::Entity& skill, const Server::Card& sacrifice, bool acquire) {
    const Entities learned = holdings_.At(sacrifice.skillIds.front()).type;
    cards_.ChangeSkill(skill.id, acquire ? learned : skill.type, acquire ? 1 : skill.level + 1);
  }

  Cards& cards_;
  SquadRoster& squads_;
  Holdings& holdings_;
  Stock& stock_;
  std::optional<Server::Card> failed_;  // the sacrifice of what may be retried
  int attempts_ = 0;                    // that were not premium
};

const LocalWorld::Answers synthesis([](LocalWorld& world) {
  const auto altar = std::make_shared<Altar>(world);
  world.initialState.push_back(std::bind_front(&Altar::Remind, altar));
  auto answer = [&](auto operation) { return std::bind_front(operation, altar); };
  world.game.On<Server::Synthesis>(answer(&Altar::Try));
  world.game.On<Server::SynthesisCancel>(answer(&Altar::GiveUp));
});

}  // namespace
