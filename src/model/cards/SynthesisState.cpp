/*
 * Carries a synthesis from the player's choice to the server's answer. Begin chains the questions
 * of Confirm, the price check of SpendGate and then Request, which turns unfit cards away before
 * Send goes out. Meanwhile attempt_ holds the cards and waiting_ marks that a request runs.
 * OnResult or OnAcknowledged ends it, whichever comes first, and the counter requests_ keeps a
 * late acknowledgement from ending a newer request. After the result, attempt_ stays only where a
 * retry is offered, which Retry, Cancel and DropUselessOffer then work on.
 */
#include "model/cards/SynthesisState.h"

#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/LabelTypes.h"
#include "enums/Resources.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/Synthesis.h"
#include "model/entities/Entity.h"
#include "model/entities/EntityState.h"
#include "model/player/PlayerState.h"
#include "model/store/SpendGate.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "protocol/Cards.h"
#include "texts/StringTable.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(SynthesisState, IsActive)

Global<Event<const SynthesisAttempt&, SynthesisResult>> SynthesisState::_onResult;
Global<Event<>> SynthesisState::_onNoResult;

namespace {

int Souls() { return PlayerState::StockOf(Resources::Souls); }

/// What keeps the server from being asked; NONE where nothing does.
Strings Obstacle(SynthesisType type, const Monster& card, const Monster& sacrifice,
                 const Ref<BattleSkill>& skill) {
  // Read for both types but needed only to enhance, where a missing definition counts as a
  // mismatch.
  const Ref<MonsterDefinition> one = card.Definition(), other = sacrifice.Definition();
  if (type == SynthesisType::Acquire) {
    if (card.Skills.size() < 2) return Strings::SKILL_ACQUIRE_DEFAULT;
  } else if (!one || !other || one->VariantBase != other->VariantBase) {
    return Strings::SKILL_ENHANCE_DUPLICATE_REQUIRED;
  }
  // Without a chosen skill the request passes only if the card has nothing left to raise.
  if (!skill) {
    return Synthesis::AllSkillsMaxed(card) ? Strings::NONE : Strings::SKILL_ENHANCE_SELECT_SKILL;
  }
  // Stays null when acquiring, so a skill at its highest level may still be replaced. When
  // enhancing, such a skill passes only if the sacrifice promotes the card.
  const Ref<Entity> raised = type == SynthesisType::Enhance ? skill->Entity() : nullptr;
  const bool isHighest = raised && raised->IsAtMaxLevel();
  return isHighest && !Synthesis::VariantPromotion(card, sacrifice) ? Strings::SKILL_IS_HIGHEST
                                                                    : Strings::NONE;
}

}  // namespace

// Compares with the stock of this moment: 100 souls before and 130 now make 30, wherever they came
// from.
int SynthesisAttempt::SoulsGained() const { return Souls() - SoulsBefore; }

// Searches the skills of the card as it is now, so the answer may change once OnResult has put in
// a newer card. An empty SkillId matches nothing, not even a slot whose id is empty too.
Ref<BattleSkill> SynthesisAttempt::Skill() const {
  for (const Ref<BattleSkill>& skill : Card->Skills) {
    if (!SkillId.empty() && skill->EntityId() == SkillId) return skill;
  }
  return {};
}

void SynthesisState::OnEnable() {
  Listen(GameServer4X::_onSynthesisResult, &SynthesisState::OnResult);
  Listen(EntityState::EntitiesUpdated, &SynthesisState::DropUselessOffer);
}

// Raises no event. requests_ keeps its count, so a late acknowledgement of an old request is not
// taken for that of one sent after the reset.
void SynthesisState::ResetState() {
  waiting_.reset();
  attempt_.reset();
}

void SynthesisState::Begin(SynthesisType type, const Ref<Monster>& card,
                           const Ref<Monster>& sacrifice, const Ref<BattleSkill>& skill,
                           bool premium) {
  if (type == SynthesisType::None) return;
  // The chain is built from its end: Confirm calls pay, and pay hands request to SpendGate. The
  // lambdas copy the Refs, so cards and skill stay alive while the player decides.
  const Callback<void()> request = {this,
                                    [=, this] { Request(type, card, sacrifice, skill, premium); }};
  const Callback<void()> pay = {
      kNoOwner, [=] {
        // Worked out only after the questions are answered, so the price follows the skill's level
        // at that time.
        const int level = Synthesis::LevelForCost(skill.get(), card.get());
        const ResourceAmount cost =
            Synthesis::Cost(level, sacrifice->CardRarity,
                            {.acquire = type == SynthesisType::Acquire, .premium = premium});
        SpendGate::CanAffordOrPromptForGold({cost}, StringTable::GetString(Strings::MENU_FUSION),
                                            request);
      }};
  Confirm(type, sacrifice, skill, pay);
}

void SynthesisState::Confirm(SynthesisType type, const Ref<Monster>& sacrifice,
                             const Ref<BattleSkill>& skill, const Callback<void()>& confirmed) {
  using enum Strings;
  // Filling an empty slot loses nothing, so it does not count as replacing.
  const bool acquire = type == SynthesisType::Acquire, replaces = skill && !skill->IsEmptySlot();
  const Ref<Entity> entity = skill ? skill->Entity() : nullptr;
  const bool isResearched = entity && entity->CurrentUpgrade();
  const Strings aboutSkill = !acquire       ? SYNTHESIS_SACRIFICE_ON_RESEARCH_IN_PROGRESS
                             : isResearched ? SYNTHESIS_ACQUIRE_SACRIFICE_EXISTING_SKILL_RESEARCHING
                                            : SYNTHESIS_ACQUIRE_SACRIFICE_EXISTING_SKILL;
  const Strings aboutCard = acquire ? SYNTHESIS_ACQUIRE_SACRIFICE_FAVOURITE_WARNING
                                    : SYNTHESIS_ENHANCE_SACRIFICE_FAVOURITE_WARNING;
  const auto ask = [](Strings about, const LabelMap& thing, Strings deed,
                      const Callback<void()>& next) {
    // Only the OK button carries on; keeping the card or skill ends the chain here.
    ConfirmationDialog::ShowConfirm({.headingText = MENU_ARE_YOU_SURE,
                                     .infoText = {about, {thing[LabelTypes::Name]}},
                                     .okAction = next,
                                     .okText = deed,
                                     .cancelText = BUTTON_KEEP});
  };
  // The second question, put only for a favourite. The capture copies sacrifice and confirmed,
  // which are references here, so next can run after Confirm has returned.
  const Callback<void()> next{kNoOwner, [=] {
                                if (!sacrifice->IsFavourite) return confirmed();
                                ask(aboutCard, sacrifice->Labels, BUTTON_SACRIFICE, confirmed);
                              }};
  // Enhancing asks about the skill only while it is being researched, acquiring also when the slot
  // is filled. A favourite given for a filled slot thus brings two questions, the skill first; one
  // given for an empty slot brings only the second.
  if (!isResearched && !(acquire && replaces)) return next();
  ask(aboutSkill, entity ? entity->Definition()->Labels : LabelMap(),
      acquire ? BUTTON_REPLACE : BUTTON_GO_ON, next);
}

bool SynthesisState::Request(SynthesisType type, const Ref<Monster>& card,
                             const Ref<Monster>& sacrifice, const Ref<BattleSkill>& skill,
                             bool premium) {
  // Tested here again, as another request may have started while the dialogs were open.
  if (IsRequesting() || type == SynthesisType::None) return false;
  const Strings obstacle = Obstacle(type, *card, *sacrifice, skill);
  const bool acquire = type == SynthesisType::Acquire;
  if (obstacle != Strings::NONE) {
    GeneralInfoDialog::ShowAtOnce(
        {acquire ? Strings::SKILL_ACQUIRE : Strings::SKILL_ENHANCE, obstacle});
    return false;
  }
  // Takes the place of an earlier attempt that could still be retried. Promotion and souls are
  // noted before sending, because the result may change both the card and the stock.
  attempt_ = {.Type = type,
              .Card = card,
              .Sacrifice = sacrifice,
              .SkillId = skill ? skill->EntityId() : "",
              .IsPromotion = !acquire && Synthesis::VariantPromotion(*card, *sacrifice),
              .SoulsBefore = Souls()};
  Send(premium, 0);
  return true;
}

void SynthesisState::Retry() {
  if (IsRequesting()) return;
  // A retry is premium whatever the first attempt was. The count of 1 goes to the server and also
  // tells the acknowledgement in Send that this was a retry.
  if (attempt_) return Send(true, 1);
  // The offer is gone, for instance through DropUselessOffer. The event lets listeners finish as
  // they do after a refused request.
  GeneralInfoDialog::ShowAtOnce({Strings::SYNTHESIS_FAILED_RETRY, Strings::SKILL_IS_HIGHEST});
  _onNoResult();
}

/// Research may have brought the skill to its highest level meanwhile.
void SynthesisState::DropUselessOffer() {
  if (!attempt_ || IsRequesting()) return;
  const Strings obstacle =
      Obstacle(attempt_->Type, *attempt_->Card, *attempt_->Sacrifice, attempt_->Skill());
  // Other obstacles leave the offer standing; only a skill that can't rise, with no promotion in
  // sight, ends it.
  if (obstacle == Strings::SKILL_IS_HIGHEST) Cancel();
}

void SynthesisState::Cancel() {
  // While a request runs, attempt_ has to stay, since End and OnResult still read it. The server
  // is told in both cases.
  if (!IsRequesting()) attempt_.reset();
  GameServer4X::Send(Server::SynthesisCancel());
}

void SynthesisState::Resume(SynthesisType type, const Ref<Monster>& card,
                            const Ref<Monster>& sacrifice, const std::string& skillId) {
  if (IsRequesting()) return;
  // The souls of the sacrifice are taken off the present stock, so that SoulsGained comes out
  // right: with 130 now and 30 for the card, SoulsBefore is 100 and the gain 30.
  attempt_ = {.Type = type,
              .Card = card,
              .Sacrifice = sacrifice,
              .SkillId = skillId,
              .SoulsBefore = Souls() - Synthesis::SoulsFor(*sacrifice)};
  // Listeners get a copy, because one of them may call Cancel and so clear attempt_ while the
  // event still runs.
  _onResult(SynthesisAttempt(*attempt_), SynthesisResult::FailureWithRetry);
}

// Needs attempt_ to be set and no other request to run; the callers see to both. End undoes the
// marks that are set on the two cards here.
void SynthesisState::Send(bool premium, int retries) {
  waiting_.emplace();
  attempt_->Card->NetworkUpdateRequested();
  attempt_->Sacrifice->NetworkUpdateRequested();
  GameServer4X::Send(Server::Synthesis{.enhanceCardId = attempt_->Card->InventoryId,
                                       .sacrificeCardId = attempt_->Sacrifice->InventoryId,
                                       .skillId = attempt_->SkillId,
                                       .acquire = attempt_->Type == SynthesisType::Acquire,
                                       .spendPremium = premium,
                                       .retryAttempt = retries},
                     {this, [this, retries, sacrificed = attempt_->Sacrifice->InventoryId,
                             request = ++requests_](int, int status) {
                        // Request 5 is acknowledged with requests_ at 5 if no result came, and at
                        // 6 if OnResult was first. This is read before OnAcknowledged, whose
                        // listeners may send again and raise the count.
                        const bool hasResult = request != requests_;
                        // Else the server has tried, and has the sacrifice.
                        const bool isOfferedAgain =
                            retries > 0 && IsLost(status) &&
                            CardInventoryState::Instance->GetCard(sacrificed);
                        OnAcknowledged(request);
                        // Stays quiet after a result, and after a lost retry whose sacrifice is
                        // still in the inventory.
                        if (!hasResult && !isOfferedAgain) RefusalMessage::ShowIfRefused(status);
                      }});
}

// Reads the cards from attempt_, so it must run before that is reset or its card is exchanged;
// otherwise the marks set in Send would not come off the same cards.
void SynthesisState::End() {
  waiting_.reset();
  attempt_->Card->NetworkUpdateReceived();
  attempt_->Sacrifice->NetworkUpdateReceived();
}

void SynthesisState::OnResult(const Server::SynthesisResult& result) {
  // Drops a result for which nothing waits any more, as after a reset or an earlier
  // acknowledgement.
  if (!IsRequesting()) return;
  ++requests_;  // that one is answered
  End();
  const auto& monsters = CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real);
  // Without a card under that id, the one known so far stays.
  if (const auto* now = monsters.Find(result.destinationCardId.value_or(""))) attempt_->Card = *now;
  // From here on Skill() and a retry go by the id that the server names.
  if (!result.skillId.empty()) attempt_->SkillId = result.skillId;
  CardInventoryState::Instance->Forget(attempt_->Sacrifice->InventoryId);
  // Copied because attempt_ may be reset before the event. Since End has run, a listener may
  // already start the next synthesis, which would overwrite attempt_.
  const SynthesisAttempt attempt = *attempt_;
  // Converted by number: 0 is success, 1 failure, 2 failure with retry. The order of the enum
  // therefore has to match what the server sends.
  const auto outcome = ::SynthesisResult(result.result);
  if (outcome != SynthesisResult::FailureWithRetry) attempt_.reset();
  _onResult(attempt, outcome);
}

/// The result comes before it, if at all.
void SynthesisState::OnAcknowledged(int request) {
  // The first test drops an acknowledgement whose result was already handled, the second one that
  // comes after a reset.
  if (request != requests_ || !IsRequesting()) return;
  End();
  attempt_.reset();
  _onNoResult();
}
