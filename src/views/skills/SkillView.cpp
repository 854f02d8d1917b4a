/*
 * Works out what the player can do with a skill and what it gives, on top of what the badge shows.
 * Refresh finds the card through ParentCard, then sets the possible actions, the texts for those
 * that aren't possible, the effects and the activation chances. Chances that aren't known yet are
 * asked for by a delayed task, whose answer leads back to Refresh. The list holds the selection,
 * and OnSelect reports to it; the other button methods open pages with the skill as parameter.
 */
#include "views/skills/SkillView.h"

#include <algorithm>

#include "definitions/EntityDefinitions.h"
#include "definitions/SkillDefinitions.h"
#include "engine/assets/Sprite.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "enums/Strings.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/CardStatsBreakdown.h"
#include "model/cards/ResearchPageParameters.h"
#include "model/cards/SkillInfoParameters.h"
#include "model/cards/Synthesis.h"
#include "model/cards/SynthesisParameters.h"
#include "model/entities/Entity.h"
#include "model/entities/EntityPageParameters.h"
#include "texts/OptionallyLocalisedString.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "views/cards/CardView.h"

MEMBERS(SkillView, RequestStatsDelayTime, SkillEntity, Selected, CanEnhance, CanAcquire,
        CanResearch, EnhanceObstacle, AcquireObstacle, WhenItOpens, Kind, Effects,
        ActivationChanceKnown, ActivationChance, ActivationNextLevelChance, ActivationMaxChance,
        HasNextLevel, OnSelect, OpenSkillInfoPage, SelectEnhance, SelectAcquire, SelectResearch,
        ShowUpgradeBreakdown)
MEMBERS(SkillListView, cardView, SelectFirst, CurrentSelection)

namespace {

std::string Label(const Ref<Entity>& skill, LabelTypes type) {
  return skill ? definitions::GetString(skill->Definition()->Labels, type) : "";
}

/// Empty for a skill's place that is open.
std::string OpeningOf(const Monster& card, const BattleSkill& place) {
  // A place is closed while its level is 0 and it has an unlock level: with UnlockLevel 10 the
  // text gets 10 and the name of the card's first skill. From level 1 on the result is empty.
  if (place.Level() > 0 || place.UnlockLevel < 1) return "";
  const std::string native = Label(card.Skills.front()->Entity(), LabelTypes::Name);
  return OptionallyLocalisedString(Strings::SKILL_OPENS_AT, {ToText(place.UnlockLevel), native})
      .ToString();
}

std::string WhyNotRaised(const BattleSkill& skill) {
  if (skill.Level() < 1 || skill.IsEmptySlot()) return "";
  // This is asked only when enhancing isn't possible. If the skill itself could still rise, the
  // missing part is a card of the same kind; if not, it has reached its highest level.
  return StringTable::GetString(Synthesis::IsEnhanceable(&skill)
                                    ? Strings::SKILL_ENHANCE_NEEDS_SAME_KIND
                                    : Strings::SKILL_IS_HIGHEST);
}

std::string WhyNotReplaced(const Monster& card, const BattleSkill& skill) {
  // A closed place can't be replaced before it opens, so its opening is the reason that counts.
  if (skill.Level() < 1) return OpeningOf(card, skill);
  const Strings reason = Synthesis::IsReplaceable(&skill) ? Strings::SKILL_ACQUIRE_NEEDS_OTHER
                                                          : Strings::SKILL_IS_NATIVE;
  return OptionallyLocalisedString(reason, {Label(skill.Entity(), LabelTypes::SubDescription)})
      .ToString();
}

}  // namespace

void SkillView::OnEnable() {
  SkillIconView::OnEnable();
  // What can be done for the skill depends on the other cards.
  Listen(CardInventoryState::_onUpdateInventoryState, &SkillView::Refresh);
}

void SkillView::OnDisable() {
  SkillIconView::OnDisable();
  StopAllTasks();
  // A stopped task sends no request, so the entity must be forgotten, or the view would not ask
  // for it when it is shown again.
  askedFor_ = {};
}

Ref<Monster> SkillView::ParentCard() const {
  const Handle<CardView> around = Object().GetInParents<CardView>();
  // The card around the view goes first. If its item isn't a monster, the search goes on by the
  // skill itself.
  if (const auto card = around ? RefCast<Monster>(around->Item()) : nullptr) return card;
  if (!Item()) return {};
  if (const Ref<Monster> owner = OwnerOf(*Item())) return owner;
  // The view may show the next card before the list has got its skills.
  const Handle<SkillListView> list = Object().GetInParents<SkillListView>();
  const auto shown = list && list->cardView ? RefCast<Monster>(list->cardView->Item()) : nullptr;
  return shown && std::ranges::count(shown->Skills, Item()) > 0 ? shown : nullptr;
}

Ref<Monster> SkillView::OwnerOf(const BattleSkill& skill) {
  using enum CardInventoryState::Group;
  return CardInventoryState::Instance->GetMonsterBySkillId(skill.EntityId(),
                                                           skill.IsValid ? Real : Fake);
}

std::vector<EffectDefinition> SkillView::EffectsOf(const Monster& card, const BattleSkill& skill) {
  if (skill.IsEmptySlot()) return {};
  // The effects hang on the card's rarity, the slot and the level; a combination without an entry
  // gives an empty list.
  const auto* effects = GameDefinitions::SkillLevelEffects[card.CardRarity].GetEffects(
      skill.ActiveSlot, skill.Level());
  return effects ? *effects : std::vector<EffectDefinition>();
}

Entity::Levels SkillView::LevelsOf(const Monster& card, const BattleSkill& skill) {
  const SkillLevelEffectDefinition& table = GameDefinitions::SkillLevelEffects[card.CardRarity];
  Entity::Levels levels;
  // Level 1 may be empty, but the first later level with neither effects nor an unlock ends the
  // list: with effects at 2 and 3 only, 1 is skipped, two steps are added and 4 returns. Unlocks
  // of the card are listed for slot 0 alone.
  for (int level = 1;; ++level) {
    const auto* effects = table.GetEffects(skill.ActiveSlot, level);
    const bool unlocks = skill.ActiveSlot == 0 && card.LevelUnlocksSkill(level);
    if (!effects && !unlocks && level > 1) return levels;
    if (!effects && !unlocks) continue;
    auto step = New<EntityUpgradeDefinition>(Server::EntityUpgradeDefinition{.level = level});
    if (effects) step->Effects = *effects;
    step->WillUnlock = unlocks;
    levels.push_back(std::move(step));
  }
}

void SkillView::Refresh() {
  // The base has to go first, as it sets the ValidItemSet, IsDefaultSkill and Labels that are read
  // below.
  SkillIconView::Refresh();
  const BattleSkill* skill = Item().get();
  const Ref<Monster> card = ParentCard();
  SkillEntity = skill ? skill->Entity() : nullptr;
  if (ValidItemSet && IsDefaultSkill) {
    // The native skill's sort is wrapped in a text that says so; Strings::NONE fills the place of
    // a missing sort.
    const Strings* kind = (*SkillEntity)->Definition()->Labels.Find(LabelTypes::SubDescription);
    Labels[LabelTypes::SubDescription] =
        OptionallyLocalisedString(Strings::SKILL_NATIVE_LABEL, {kind ? *kind : Strings::NONE})
            .ToString();
  }
  HasNextLevel = Synthesis::IsEnhanceable(skill);
  CanResearch = card && !card->IsFake && HasNextLevel && skill->Level() > 0;
  CanEnhance = card && Synthesis::CanEnhance(*card, skill);
  CanAcquire = card && Synthesis::CanAcquire(*card, skill);
  WhenItOpens = card && skill ? OpeningOf(*card, *skill) : "";
  // This needs the WhenItOpens and the SubDescription that were set above.
  Kind = WhenItOpens->empty() ? *Labels[LabelTypes::SubDescription] : *WhenItOpens;
  // CanEnhance and CanAcquire must be up to date by now, since a reason is given only where the
  // action isn't possible.
  EnhanceObstacle = !card || !skill || CanEnhance ? "" : WhyNotRaised(*skill);
  AcquireObstacle = !card || !skill || CanAcquire ? "" : WhyNotReplaced(*card, *skill);
  Effects = card && skill ? EffectsOf(*card, *skill) : std::vector<EffectDefinition>();
  ShowActivationChance(card);
}

void SkillView::ShowActivationChance(const Ref<Monster>& card) {
  // Starts as unknown, so that neither an early return nor the wait for an answer leaves the last
  // skill's chances standing as known.
  ActivationChanceKnown = false;
  if (!ValidItemSet || IsFake || !IsValid || !HasLevel || !card || !card->StatsBreakdown) return;
  const Ref<Entity> entity = *SkillEntity;
  const Server::SkillInfo* told = card->StatsBreakdown->GetSkillInfo(*entity);
  if (told) {
    ActivationChance = told->chance;
    ActivationNextLevelChance = told->nextLevelChance;
    ActivationMaxChance = told->maxChance;
    ActivationChanceKnown = true;
    askedFor_ = {};  // it may be forgotten again
  } else if (askedFor_ != entity && ActiveAndEnabled()) {
    // Answers refresh it while it is hidden, too, when it can ask nothing.
    askedFor_ = entity;
    // Ends the wait that an earlier entity began. While askedFor_ holds the same entity, further
    // calls of Refresh don't get here and so can't start the delay anew.
    StopAllTasks();
    StartTask(AskForActivationChance(card, entity));
  }
}

// Card and entity are taken by value, because the coroutine goes on after its caller has returned
// and references to the caller's variables would dangle.
Task SkillView::AskForActivationChance(Ref<Monster> card, Ref<Entity> entity) {
  // A view that is hidden or turns to another skill within this time has its task stopped, and no
  // request goes out for the skill that was passed by.
  co_await Seconds(RequestStatsDelayTime);
  if (card->StatsBreakdown->GetSkillInfo(*entity)) co_return Refresh();  // others have asked
  // What the server told of an earlier level is of no use.
  if (!card->StatsBreakdown->IsRequesting()) card->ClearStatsBreakdown();
  card->StatsBreakdown->RequestStats({this, [this](bool answered) {
                                        if (answered) return Refresh();
                                        askedFor_ = {};  // and is asked again
                                      }});
}

void SkillView::OnSelect() {
  if (const auto list = Object().GetInParents<SkillListView>()) list->Select(Item());
}

void SkillView::OpenSkillInfoPage() {
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_skill_info, SkillInfoParameters{Item()}});
}

void SkillView::SelectEnhance() { Synthesise(SynthesisType::Enhance); }
void SkillView::SelectAcquire() { Synthesise(SynthesisType::Acquire); }

void SkillView::Synthesise(SynthesisType type) {
  const Ref<Monster> card = ParentCard();
  if (!card) return;
  SynthesisParameters{.Type = type, .Card = card, .Skill = Item()}.Show();
}

void SkillView::SelectResearch() {
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_synthesis_research,
                          ResearchPageParameters{ParentCard(), Item()}});
}

void SkillView::ShowUpgradeBreakdown() {
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_skill_reward, EntityBreakdownParameters{*SkillEntity, Item()}});
}

void SkillListView::SetItems(const std::vector<Ref<BattleSkill>>& skills) {
  DynamicListView::SetItems(skills);
  // The selection is found again by entity id, so it survives a list of new objects. With 7
  // chosen, a list of 7 and 9 keeps 7; a list of 9 and 11 takes 9 if SelectFirst is set, and
  // otherwise nothing.
  const auto same = std::ranges::find_if(Items(), [this](const Ref<BattleSkill>& skill) {
    return *CurrentSelection && skill->EntityId() == (*CurrentSelection)->EntityId();
  });
  const bool takesFirst = SelectFirst && !Items().empty();
  Select(same != Items().end() ? *same : takesFirst ? Items().front() : nullptr);
}

void SkillListView::Select(const Ref<BattleSkill>& skill) {
  CurrentSelection = skill;
  // Without the test for null, choosing nothing would mark the views that have no item.
  for (SkillView& view : Views()) view.Selected = skill && view.Item() == skill;
}

void SkillListView::ProcessView(SkillView& view, int) {
  view.Selected = *CurrentSelection && view.Item() == *CurrentSelection;
}
