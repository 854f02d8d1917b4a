/*
 * Puts three kinds of waiting behind one interface: the upgrade of an entity, the production of
 * troops for a card, and a craft in the forge. SpeedupJob::Of picks the kind by the type of the
 * page parameters. The jobs keep an id or nothing at all and look the live object up on each call,
 * so Now() turns empty as soon as the wait is over. Use() does the bookkeeping for all of them: it
 * checks Now(), takes the items, and hands a wrapped answer handler to the Request() of the kind,
 * which addresses the server in its own way.
 */
#include "views/entities/SpeedupJob.h"

#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/language/Format.h"
#include "enums/ImageTypes.h"
#include "enums/LabelTypes.h"
#include "enums/ResourceClasses.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "model/cards/CardInventoryState.h"
#include "model/entities/EntityPageParameters.h"
#include "model/entities/EntityState.h"
#include "model/heroes/CraftingState.h"
#include "model/player/Payment.h"
#include "model/player/PlayerState.h"
#include "model/production/TroopProduction.h"
#include "net/GameServer4X.h"
#include "net/ServerTime.h"
#include "protocol/Crafting.h"
#include "texts/StringTable.h"
#include "ui/pages/GuiPageParameters.h"
#include "ui/pages/RefusalMessage.h"
#include "views/entities/EntityUpgradeView.h"
#include "views/resources/ResourceView.h"

namespace {

/// The server may replace the upgrade at any time, so it is always asked for anew.
class UpgradeJob : public SpeedupJob {
 public:
  explicit UpgradeJob(const Entity& entity) : entityId_(entity.ID) {}

  std::optional<State> Now() const override {
    const Ref<EntityUpgrade> upgrade = Upgrade();
    // A missing entity and an entity without an upgrade both end up here, and both count as a job
    // that is over.
    if (!upgrade) return {};
    const Ref<Entity> entity = upgrade->Parent();
    const Ref<EntityDefinition> definition = entity->Definition();
    const std::string& withLevel = StringTable::GetString(Strings::BUILDING_LEVEL);
    return State{.Name = EntityUpgradeView::TitleOf(*definition, upgrade->Level, withLevel),
                 .Picture = EntityUpgradeView::PictureOf(*definition),
                 .StartTime = upgrade->StartTime,
                 .EndTime = upgrade->EndTime,
                 .TimeWhenFree = upgrade->EndTime -
                                 EntityUpgrade::GetEntityFreeSpeedupTime(entity->Category())};
  }
  Ref<Entity> Upgraded() const override { return EntityState::Instance->EntitiesById[entityId_]; }
  std::vector<ResourceClasses> ItemClasses() const override { return {ResourceClasses::SpeedUp}; }
  PlayerOrder Order() const override {
    return PlayerOrder::Of<Server::RequestEntitySpeedup>(entityId_);
  }
  void Request(Resources item, int amount, const AckHandler& acknowledged) const override {
    // Use() has seen a state from Now() just before, so there was an upgrade to pass on.
    EntityState::Instance->RequestEntitySpeedup(Upgrade(), item, amount, acknowledged);
  }

 private:
  Ref<EntityUpgrade> Upgrade() const {
    const Ref<Entity> entity = Upgraded();
    // The entity may be gone from the state, so it is tested before its upgrade is read.
    return entity ? entity->CurrentUpgrade() : nullptr;
  }
  std::string entityId_;
};

class ProductionJob : public SpeedupJob {
 public:
  explicit ProductionJob(std::string cardId) : cardId_(std::move(cardId)) {}

  std::optional<State> Now() const override {
    const Ref<Card> card = CardInventoryState::Instance->GetCard(cardId_);
    // An unknown card counts as zero troops, so the test below returns before it reads the card's
    // end time.
    const int troops = card ? card->TroopsInProduction() : 0;
    // The end time is compared too, because the card may still count its troops when their time
    // has run out.
    if (troops < 1 || card->ProductionEndTime <= ServerTime::CurrentTime()) return {};
    return State{.Name = Format(StringTable::GetString(Strings::PRODUCING_MONSTER_AMOUNT),
                                StringTable::GetString(card->Labels[LabelTypes::Name]), troops),
                 .Picture = card->Images[ImageTypes::Main],
                 .StartTime = card->ProductionStartTime,
                 .EndTime = card->ProductionEndTime,
                 .TimeWhenFree = card->ProductionEndTime};
  }
  std::vector<ResourceClasses> ItemClasses() const override {
    // Production has item classes of its own; the general ones that serve upgrades and crafts are
    // not offered here.
    return {ResourceClasses::ProductionSpeedUp, ResourceClasses::ProductionSpeedUpPercent};
  }
  PlayerOrder Order() const override {
    return PlayerOrder::Of<Server::SpeedupMonsterProduction>(cardId_);
  }
  void Request(Resources item, int amount, const AckHandler& acknowledged) const override {
    const Ref<Card> card = CardInventoryState::Instance->GetCard(cardId_);
    // The card is used without a test, which relies on Use() having got a state from Now() first:
    // that is empty for an unknown card.
    TroopProduction::Speedup(*card, item, amount, acknowledged);
  }

 private:
  std::string cardId_;
};

class CraftingJob : public SpeedupJob {
 public:
  std::optional<State> Now() const override {
    // The forge hangs on the player, so without a player there is no craft either.
    const Ref<CraftingState> forge = PlayerState::me ? PlayerState::me->CraftingState : nullptr;
    if (!forge || !forge->IsRunning()) return {};
    const Resources recipe = forge->CurrentJob->Type;
    const Ref<ResourceDefinition> definition = GameDefinitions::Resources[recipe];
    // Name and picture come from the definition of the recipe's resource; without it the job is
    // reported as over even while the forge runs.
    if (!definition) return {};
    // The labels are filled from the definition first and then adapted to the recipe, so the name
    // may be read only after both steps.
    LabelCells labels;
    BindingUtils::PopulateStrings(labels, definition->Labels);
    ResourceView::ProcessLabels(labels, recipe);
    return State{.Name = labels[LabelTypes::Name],
                 .Picture = definition->Images[ImageTypes::Icon],
                 .StartTime = forge->StartDate,
                 .EndTime = forge->EndDate,
                 .TimeWhenFree = forge->EndDate};
  }
  std::vector<ResourceClasses> ItemClasses() const override { return {ResourceClasses::SpeedUp}; }
  PlayerOrder Order() const override { return PlayerOrder::Of<Server::SpeedupCrafting>(); }
  void Request(Resources item, int amount, const AckHandler& acknowledged) const override {
    GameServer4X::Send(Server::SpeedupCrafting{.speedupType = item, .amount = amount},
                       acknowledged);
  }
};

}  // namespace

// Books the items and the count before the server has answered, and undoes both if it refuses. The
// page therefore shows the cost at once, and WasShortened() is already true while the request is
// under way.
void SpeedupJob::Use(Resources item, int amount, const AckHandler& acknowledged) const {
  const std::optional<State> before = Now();
  // The job ended in the meantime: the caller gets its answer here, and nothing is paid, counted
  // or sent.
  if (!before) return acknowledged(-1, 1);
  ++timesShortened_;
  DictionaryWithDefault<Resources, std::int32_t> items;
  // InstantComplete is a way to end the job and no item from the stock, so the payment stays empty
  // for it.
  if (item != Resources::InstantComplete) items.Set(item, amount);
  const Payment payment(items);
  if (PlayerState::me) PlayerState::me->ProcessTransaction(items);
  // The handler holds the job itself, so the job outlives a page that closes before the answer.
  // This needs a job owned by a shared reference, as Of() makes them. The old end time is kept to
  // tell later whether anything changed.
  const auto answered = [self = shared_from_this(), end = before->EndTime, payment, acknowledged](
                            int message, int status) {
    if (IsRefused(status)) {
      payment.TakeBack();
      // Matches the increment above. With two requests under way and one refused, the count goes
      // from 2 to 1 and WasShortened() stays true.
      --self->timesShortened_;
    }
    acknowledged(message, status);
    // Asked anew after the caller's handler. A job that is over needs no message; otherwise an end
    // that moved from 12:00 to 11:50 counts as a result, and one still at 12:00 does not.
    const std::optional<State> now = self->Now();
    if (now) RefusalMessage::ShowIfRefused(WithResult(status, now->EndTime < end));
  };
  Request(item, amount, Order().UntilAnswered({kNoOwner, answered}));
}

// Tries the parameter types in turn. Parameters for an upgrade or a production count only if they
// name an entity or a card; those for crafting need nothing more, as the job finds the forge
// through the player.
Ref<const SpeedupJob> SpeedupJob::Of(const GuiPageParameters& parameters) {
  const auto* upgrade = parameters.As<EntitySpeedupParameters>();
  if (upgrade && upgrade->entity) return New<UpgradeJob>(*upgrade->entity);
  const auto* production = parameters.As<TroopProductionSpeedupParameters>();
  if (production && production->card) return New<ProductionJob>(production->card->InventoryId);
  if (parameters.As<CraftingSpeedupParameters>()) return New<CraftingJob>();
  return {};
}
