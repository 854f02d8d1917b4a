/*
 * Lets the player fill the two places of a synthesis, sends the attempt to SynthesisState and goes
 * on from its result. Changes are made to a copy of `choice_`; Choose stores it and brings the
 * bound values, card views, skill list, inventory offer and hint into line. Choose and End are
 * where `choice_` is replaced, and both first take the marks off the old choice's skills. With
 * animations on, an attempt waits in `watched_` until the page is shown again; without them the
 * panel goes on at once.
 */
#include "squads/synthesis/SynthesisPanel.h"

#include <algorithm>

#include "definitions/EntityDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "engine/language/Format.h"
#include "engine/objects/Members.h"
#include "enums/LabelTypes.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "model/cards/BattleSkill.h"
#include "model/cards/CardDetailDialogParameters.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/Synthesis.h"
#include "model/entities/Entity.h"
#include "model/entities/EntityState.h"
#include "model/player/PlayerState.h"
#include "squads/inventory/InventoryPage.h"
#include "squads/synthesis/dialogs/SynthesisOutcome.h"
#include "texts/OptionallyLocalisedString.h"
#include "texts/StringTable.h"
#include "ui/gestures/InputDropHandler.h"
#include "ui/lists/DropDownBox.h"
#include "ui/pages/GuiPage.h"
#include "ui/settings/GraphicsSettingManager.h"
#include "views/cards/CardView.h"

MEMBERS(SynthesisPanel, shown, inventory, synthesiseCardView, sacrificeCardView, skills,
        dropHandler, IsAcquire, HasCard, HasSacrifice, IsReady, HasOneSkill, CanChooseSkill,
        SkillToUpdate, BringsSkill, SkillToAcquire, StandardChanceOfSuccess, PremiumChanceOfSuccess,
        Hint, HasPrice, StandardCost, PremiumCost, IsVariant, VariantName, ShowSynthesis,
        ShowSynthesisEnhance, ShowSynthesisAcquire, TryStandard, TryPremium, Close)

namespace {

std::string NameOf(const Ref<BattleSkill>& skill, LabelTypes label = LabelTypes::Name) {
  const Ref<Entity> entity = skill ? skill->Entity() : nullptr;
  return entity ? definitions::GetString(entity->Definition()->Labels, label) : "";
}

/// Why none of the player's monsters can be sacrificed for it.
std::string WhyNoneFits(const Monster& card, SynthesisType type) {
  using enum Strings;
  if (type == SynthesisType::Enhance) {
    return StringTable::GetString(Synthesis::AllSkillsMaxed(card) ? FUSION_NONE_TO_SACRIFICE
                                                                  : SKILL_ENHANCE_NEEDS_SAME_KIND);
  }
  std::vector<std::string> sorts;
  std::string listed;
  // Each sort is listed once, and only if its skill can be replaced: replaceable skills of sorts
  // A, B and A give "A / B".
  for (const Ref<BattleSkill>& skill : card.Skills) {
    const std::string sort = NameOf(skill, LabelTypes::SubDescription);
    if (!Synthesis::IsReplaceable(skill.get()) || std::ranges::count(sorts, sort) > 0) continue;
    listed += (sorts.empty() ? "" : " / ") + sort;
    sorts.push_back(sort);
  }
  return sorts.empty() ? StringTable::GetString(SKILL_ACQUIRE_DEFAULT)
                       : OptionallyLocalisedString(SKILL_ACQUIRE_NEEDS_OTHER, {listed}).ToString();
}

/// What becomes of it.
std::string Describe(const Ref<BattleSkill>& skill, SynthesisType type) {
  if (!skill) return "";
  if (skill->IsEmptySlot()) {
    const std::string sort = NameOf(skill, LabelTypes::SubDescription);
    return sort.empty()
               ? StringTable::GetString(Strings::FUSION_IN_FREE_PLACE)
               : OptionallyLocalisedString(Strings::FUSION_IN_FREE_PLACE_OF, {sort}).ToString();
  }
  // A skill X at level 3 reads "X 3 → 4" when enhanced; for an acquire, "X 3" is what gets
  // replaced.
  const std::string now = Format("{0} {1}", NameOf(skill), skill->Level());
  return type == SynthesisType::Acquire
             ? OptionallyLocalisedString(Strings::FUSION_IN_PLACE_OF, {now}).ToString()
             : Format("{0} → {1}", now, skill->Level() + 1);
}

}  // namespace

void SynthesisPanel::OnEnable() {
  Listen(SynthesisState::_onResult, &SynthesisPanel::OnResult);
  Listen(SynthesisState::_onNoResult, &SynthesisPanel::End);
  ListenWhileOpen(CardInventoryState::_onUpdateInventoryState, &SynthesisPanel::Check);
  ListenWhileOpen(EntityState::EntitiesUpdated, &SynthesisPanel::Check);
  Listen(inventory->Taken, &SynthesisPanel::Take);
  Listen(synthesiseCardView->_onSelected, &SynthesisPanel::ClearSynthesisSlot);
  Listen(sacrificeCardView->_onSelected, &SynthesisPanel::ClearSacrificeSlot);
  Listen(dropHandler->Dropped, [this](SceneObject& dropped, Vector2) {
    const Handle<CardView> view = dropped.Get<CardView>();
    if (view) Take(view->Item());
  });
}

void SynthesisPanel::OnDisable() { End(); }

void SynthesisPanel::OnShow(const GuiPageParameters& parameters) {
  // Taken out at once, so that the panel goes on from an attempt just once, and not at all if the
  // page was opened with new parameters.
  const std::optional<SynthesisAttempt> watched = std::exchange(watched_, {});
  auto* given = parameters.As<SynthesisParameters>();
  if (!given) return watched ? GoOn(*watched, true) : Check();
  const SynthesisParameters begin = *given;
  given->Sacrifice = {};  // the page doesn't begin it again, should it be loaded anew
  // A card given without a sacrifice locks the panel to it. With both, the attempt is resumed, but
  // only after Open has filled the panel.
  Open(begin, begin.Card && !begin.Sacrifice);
  if (!begin.Sacrifice) return;
  SynthesisState::Instance->Resume(begin.Type, begin.Card, begin.Sacrifice,
                                   begin.Skill ? begin.Skill->EntityId() : "");
}

void SynthesisPanel::ShowSynthesis() {
  const auto& owned = CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real);
  // A choice without a card asks whether a monster could be the card. Acquire is opened only if
  // some monster fits it and none fits Enhance, so a player without monsters gets Enhance.
  const auto fits = [&](SynthesisType type) {
    return std::ranges::any_of(owned, [choice = SynthesisChoice({.Type = type})](const auto& card) {
      return Synthesis::IsFree(*card.value) && choice.Accepts(*card.value);
    });
  };
  const bool onlyAcquires = !fits(SynthesisType::Enhance) && fits(SynthesisType::Acquire);
  ChooseType(onlyAcquires ? SynthesisType::Acquire : SynthesisType::Enhance);
}

/// The card stays where it can.
void SynthesisPanel::ChooseType(SynthesisType type) {
  const Ref<Monster> card = choice_.Card();
  const bool isLocked = card && LockedToCard;
  // A locked card stays even if the type doesn't accept it; an unlocked one is dropped then. Skill
  // and sacrifice are not carried over.
  const bool stays = isLocked || (card && SynthesisChoice({.Type = type}).Accepts(*card));
  Open({.Type = type, .Card = stays ? card : nullptr}, isLocked);
}

void SynthesisPanel::Open(const SynthesisParameters& begin, bool isLocked) {
  LockedToCard = isLocked;
  shown->SetActive(true);
  SynthesisState::Instance->IsActive = true;
  Choose(SynthesisChoice(begin));
}

// The card is taken by value: Close passes a reference into `choice_`, which End empties before
// the card is used. LockedToCard outlives End and still tells whether to lead back to the card's
// details.
void SynthesisPanel::Leave(Ref<Monster> card) {
  End();
  if (!LockedToCard || !card) return;
  card->IsInSquad() ? CardDetailDialogParameters::InSquad(card).Show()
                    : inventory->ShowDetails(card);
}

// It also runs from OnDisable, so it tests for the state, the object and the inventory instead of
// expecting them.
void SynthesisPanel::End() {
  MarkSkills(false);
  choice_ = {};
  if (SynthesisState::Instance) SynthesisState::Instance->IsActive = false;
  if (shown) shown->SetActive(false);
  if (inventory) inventory->StopOffering();
}

/// The player's cards or their skills have changed.
void SynthesisPanel::Check() {
  // A closed panel must not reach Choose, which would have the inventory offer cards for it.
  if (!shown->ActiveSelf()) return;
  SynthesisChoice choice = choice_;
  choice.Check();
  Choose(choice);
}

/// The one that was taken before is given back.
void SynthesisPanel::Take(const Ref<Card>& card) {
  const Ref<Monster> monster = RefCast<Monster>(card);
  SynthesisChoice choice = choice_;
  if (!monster) return;
  if (monster == choice.Sacrifice()) {
    choice.Remove(*monster);
  } else if (!choice.Put(monster)) {
    return;
  }
  Choose(choice);
}

void SynthesisPanel::ClearSynthesisSlot() {
  if (!LockedToCard) Choose(SynthesisChoice({.Type = choice_.Type()}));
}

void SynthesisPanel::ClearSacrificeSlot() {
  SynthesisChoice choice = choice_;
  if (choice.Sacrifice()) choice.Remove(*choice.Sacrifice());
  Choose(choice);
}

void SynthesisPanel::Choose(const SynthesisChoice& choice) {
  // The marks sit on the skills themselves, so the old choice loses them before it is replaced. In
  // another order a skill no longer chosen would keep its mark.
  MarkSkills(false);
  choice_ = choice;
  MarkSkills(true);
  IsAcquire = choice.Type() == SynthesisType::Acquire;
  HasCard = bool(choice.Card());
  HasSacrifice = bool(choice.Sacrifice());
  IsReady = choice.IsReady();
  BringsSkill = IsAcquire && HasSacrifice;
  SkillToAcquire = NameOf(choice.SacrificedSkill());
  StandardChanceOfSuccess = choice.Chance(false);
  PremiumChanceOfSuccess = choice.Chance(true);
  // An acquire has no price until the sacrifice is known; for an enhance the card is enough. Cost
  // needs one of the two monsters, so without a price it isn't called and the costs keep their
  // last values.
  HasPrice = HasSacrifice || (HasCard && !IsAcquire);
  if (HasPrice) {
    StandardCost = choice.Cost(false);
    PremiumCost = choice.Cost(true);
  }
  const Ref<MonsterDefinition> promotion = choice.Promotion();
  IsVariant = bool(promotion);
  VariantName = promotion ? definitions::GetString(promotion->Labels, LabelTypes::Name) : "";
  ShowSkills();
  synthesiseCardView->SetItem(choice.Card());
  sacrificeCardView->SetItem(choice.Sacrifice());
  // The filter reads `choice_` whenever it is asked, so the new choice has to be stored before.
  inventory->OfferCards({this,
                         [this](const Card& card) {
                           const auto* monster = dynamic_cast<const Monster*>(&card);
                           return monster && choice_.Accepts(*monster);
                         }},
                        choice.Sacrifice());
  // Comes after the offer, as it goes by the inventory's count of cards.
  ShowHint();
}

void SynthesisPanel::ShowHint() {
  using enum Strings;
  const bool nothingFits = inventory->CardCount == 0;
  if (HasSacrifice) {
    Hint = "";
  } else if (!HasCard) {
    Hint = StringTable::GetString(nothingFits ? FUSION_NONE_TO_IMPROVE : FUSION_CHOOSE_MONSTER);
  } else {
    Hint = nothingFits ? WhyNoneFits(*choice_.Card(), choice_.Type())
                       : StringTable::GetString(FUSION_CHOOSE_SACRIFICE);
  }
}

void SynthesisPanel::ShowSkills() {
  const std::vector<Ref<BattleSkill>> possible = choice_.Skills();
  HasOneSkill = possible.size() == 1;
  CanChooseSkill = possible.size() > 1;
  SkillToUpdate = Describe(choice_.Skill(), choice_.Type());
  SkillList list;
  for (const auto& skill : possible) list.emplace_back(skill, Describe(skill, choice_.Type()));
  // Picking an entry runs Choose and comes back here. Which skills are possible doesn't depend on
  // the chosen one, so the list is equal then, and the entry whose callback is running is not
  // cleared. A risen level changes the text and so builds the list anew.
  if (list != listedSkills_) ListSkills(list);
  const auto chosen = std::ranges::find(possible, choice_.Skill());
  skills->SelectEntry(int(chosen - possible.begin()));
}

void SynthesisPanel::ListSkills(const SkillList& possible) {
  listedSkills_ = possible;
  skills->ClearEntries();
  for (const auto& [skill, text] : possible) {
    skills->AddEntry(text, {this, [this, skill = skill] {
                              SynthesisChoice choice = choice_;
                              choice.ChooseSkill(skill);
                              Choose(choice);
                            }});
  }
}

/// Skill icons show what the synthesis does to them.
void SynthesisPanel::MarkSkills(bool marked) const {
  const Ref<BattleSkill>&changed = choice_.Skill(), brought = choice_.SacrificedSkill();
  // The card's skill is ready only if the sacrifice brings one. MarkChanged comes after both
  // flags, so that whoever reacts to it sees them together.
  if (changed) {
    changed->IsSynthesisToUpdate = marked;
    changed->IsSynthesisReady = marked && brought;
    changed->NetworkBusy.MarkChanged();
  }
  if (!brought) return;
  brought->IsSynthesisReady = marked;
  brought->NetworkBusy.MarkChanged();
}

void SynthesisPanel::Try(bool premium) const {
  if (!choice_.IsReady()) return;
  SynthesisState::Instance->Begin(choice_.Type(), choice_.Card(), choice_.Sacrifice(),
                                  choice_.Skill(), premium);
}

void SynthesisPanel::ShowFakeAnimation() const {
  const Ref<Monster>&card = choice_.Card(), sacrifice = choice_.Sacrifice();
  if (!card || !sacrifice) return;
  const Ref<BattleSkill>& skill = choice_.Skill();
  // No souls are gained here, so the stock before is set lower by what the sacrifice would yield:
  // with 500 in stock and 20 for the sacrifice, it is 480, and the true 500 fits as the stock
  // afterwards.
  SynthesisOutcome{
      {.Type = SynthesisType::Enhance,
       .Card = card,
       .Sacrifice = sacrifice,
       .SkillId = skill ? skill->EntityId() : "",
       .SoulsBefore = PlayerState::StockOf(Resources::Souls) - Synthesis::SoulsFor(*sacrifice)},
      SynthesisResult::Success}
      .Play();
}

void SynthesisPanel::OnResult(const SynthesisAttempt& attempt, SynthesisResult result) {
  // With the animation on, the panel goes on in OnShow, once the page is shown again without
  // parameters. Otherwise it does so here, before the outcome is shown; after a failure card and
  // skill stay and just the sacrifice is cleared.
  if (GraphicsSettingManager::Instance->EnableSynthesisAnimation) {
    watched_ = attempt;
  } else if (result == SynthesisResult::Success) {
    GoOn(attempt, false);
  } else {
    ClearSacrificeSlot();
  }
  SynthesisOutcome{attempt, result}.Show();
}

/// With another sacrifice, as long as the same skill can rise further.
void SynthesisPanel::GoOn(const SynthesisAttempt& attempt, bool wasPlayed) {
  const Ref<BattleSkill> skill = attempt.Skill();
  // The skill is tested anew because it may have reached its limit. If it can still rise, the
  // panel opens with the same card and skill and an empty place for the sacrifice.
  if (attempt.Type == SynthesisType::Enhance && Synthesis::CanEnhance(*attempt.Card, skill.get())) {
    Open({.Type = attempt.Type, .Card = attempt.Card, .Skill = skill}, LockedToCard);
  } else if (LockedToCard || wasPlayed) {
    Leave(attempt.Card);
  } else {
    // The panel stays open, with its type, for another card.
    ClearSynthesisSlot();
  }
}
