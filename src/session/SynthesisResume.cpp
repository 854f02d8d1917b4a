/*
 * Brings the player back to the synthesis page when an attempt was left open. Two events lead
 * there: a discarded card reported by the server, and a quick reconnect while a failed attempt is
 * undecided. Both build the parameters and start OpenPage, which waits until dialogs can be shown
 * and then either opens the page or cancels the synthesis. The handle in resuming_ keeps a second
 * event from starting another while the first is under way.
 */
#include "session/SynthesisResume.h"

#include <algorithm>

#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "model/cards/BattleSkill.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/SynthesisParameters.h"
#include "model/entities/Entity.h"
#include "net/GameServer4X.h"
#include "net/SessionEvents.h"
#include "protocol/Cards.h"
#include "protocol/Session.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"

MEMBERS(SynthesisResume)

namespace {

constexpr auto kPage = GuiPageIdentifier::s_menu_card_inventory_page;
constexpr auto kAnimation = GuiPageIdentifier::s_menu_synthesis_animation;

template <class Fits>
Ref<BattleSkill> FindSkill(const Monster& card, const Fits& fits) {
  const auto found = std::ranges::find_if(card.Skills, fits);
  return found == card.Skills.end() ? Ref<BattleSkill>() : *found;
}

// The sacrifice gives the skill in its active slot 0, and without one nothing can be done.
// Acquiring depends on how the two skills match; enhancing needs a valid skill whose entity is
// below its highest level. The sacrifice must not be null, which Resume has checked.
bool IsPossible(const SynthesisParameters& synthesis) {
  const Ref<BattleSkill>& skill = synthesis.Skill;
  const Ref<BattleSkill> own =
      FindSkill(*synthesis.Sacrifice, [](const Ref<BattleSkill>& s) { return s->ActiveSlot == 0; });
  if (!skill || !own) return false;
  if (synthesis.Type == SynthesisType::Acquire) return skill->CanSynthesisAcquire(*own);
  return skill->IsValid && skill->Entity() && !skill->Entity()->IsAtMaxLevel();
}

}  // namespace

void SynthesisResume::OnCreate() {
  CardInventoryState::_onDiscardedCard += {this, &SynthesisResume::Resume};
  GameServer4X::_onSimpleStatus += {this, &SynthesisResume::OnStatus};
  // A task that still waits would otherwise open the page in a session that is over.
  SessionEvents::_onShutdown += {this, [this] { StopAllTasks(); }};
}

/// An attempt that runs was on its way as the line broke. If the server still offers it, it never
/// arrived.
void SynthesisResume::Resume(const Server::Card& record) {
  const SynthesisState& state = *SynthesisState::Instance;
  // An attempt that is no longer requesting is already in the player's hands, and needs no second
  // one built from the record.
  const bool isKnown = state.Attempt() && !state.IsRequesting();
  if (resuming_ || isKnown || record.isCommander) return;
  constexpr auto kReal = CardInventoryState::Group::Real;
  const CardInventoryState& cards = *CardInventoryState::Instance;
  const Ref<Monster> sacrifice = cards.GetMonsters(kReal)[record.id.value_or("")];
  const Ref<Monster> card = cards.GetMonsterBySkillId(record.discardTargetSkillId, kReal);
  // If either card isn't among the real ones of the inventory, the record is passed over without
  // cancelling anything.
  if (!sacrifice || !card) return;
  resuming_ = StartTask(
      OpenPage({.Type = record.discardEnhance ? SynthesisType::Enhance : SynthesisType::Acquire,
                .Card = card,
                .Sacrifice = sacrifice,
                .Skill = FindSkill(*card, [&](const Ref<BattleSkill>& skill) {
                  return skill->EntityId() == record.discardTargetSkillId;
                })}));
}

/// Whoever is back on the line finds the dialogs closed, and after a long break the page, too.
void SynthesisResume::OnStatus(const Server::SimpleStatus& status) {
  const std::optional<SynthesisAttempt>& failed = SynthesisState::Instance->Attempt();
  const bool isUndecided = failed && !SynthesisState::Instance->IsRequesting();
  if (status.statusCode != Server::StatusCode::QuickReconnect || resuming_ || !isUndecided) return;
  resuming_ = StartTask(OpenPage({.Type = failed->Type,
                                  .Card = failed->Card,
                                  .Sacrifice = failed->Sacrifice,
                                  .Skill = failed->Skill()}));
}

/// Once the game is entered.
Task SynthesisResume::OpenPage(SynthesisParameters synthesis) {
  // The parameters are taken by value, because the callers' temporaries are gone by the time this
  // wait ends.
  co_await Until(
      [] { return DialogSystem::ReadyToShow() && !SynthesisState::Instance->IsRequesting(); });
  // Asked again after the wait, during which the attempt may have been settled or given up.
  const bool isKnown = SynthesisState::Instance->Attempt().has_value();
  if (isKnown && MenuSystem::CurrentlyOpenPage() == kAnimation) co_return;  // which still offers it
  // Only a synthesis known from a record or from a vanished attempt is tested. One with an attempt
  // returns to the page in any case, as its outcome is still open.
  if (!isKnown && !IsPossible(synthesis)) {
    SynthesisState::Instance->Cancel();
  } else {
    MenuSystem::MoveToPage({kPage, synthesis}, {.replaceCurrent = true});
    // Keeps the task running until the page is there, so that events in between don't start
    // another.
    co_await Until([] { return MenuSystem::CurrentlyOpenPage() == kPage; });
  }
}
