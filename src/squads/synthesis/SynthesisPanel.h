#pragma once

#include <optional>

#include "definitions/ResourceAmount.h"
#include "engine/objects/Bindable.h"
#include "squads/synthesis/SynthesisChoice.h"
#include "ui/pages/GuiPageContent.h"

class Card;
class CardView;
class DropDownBox;
class InputDropHandler;
class InventoryPage;

/// Where the player chooses two monsters of his, one to improve and one to give up for it, and
/// tries it. It belongs to the army page, whose grid of monsters offers what fits: a tap puts a
/// monster into the place that is open, and so does dragging it here. While it is open it shows its
/// object `shown`, and SynthesisState::IsActive is true.
class SynthesisPanel : public GuiPageContent {
 public:
  // What the scene sets.
  Handle<SceneObject> shown;
  Handle<InventoryPage> inventory;
  Handle<CardView> synthesiseCardView, sacrificeCardView;
  Handle<DropDownBox> skills;  ///< of which the player chooses one
  Handle<InputDropHandler> dropHandler;

  // What it shows.
  Bindable<bool> IsAcquire, HasCard, HasSacrifice, IsReady;
  Bindable<bool> LockedToCard;                 ///< whoever opened it has chosen the card
  Bindable<bool> HasOneSkill, CanChooseSkill;  ///< of the card's, to raise or to replace
  Bindable<std::string> SkillToUpdate;
  Bindable<bool> BringsSkill;  ///< the sacrifice does, to the place of that one
  Bindable<std::string> SkillToAcquire;
  Bindable<int> StandardChanceOfSuccess, PremiumChanceOfSuccess;  ///< in percent
  Bindable<std::string> Hint;  ///< what the player chooses next, or why he can't
  Bindable<bool> HasPrice;     ///< which depends on the sacrifice, or is that of any that fits
  Bindable<ResourceAmount> StandardCost, PremiumCost;
  Bindable<bool> IsVariant;  ///< the card would be promoted, to the monster of that name
  Bindable<std::string> VariantName;

  // For buttons.
  /// Of the kind for which the player has monsters.
  void ShowSynthesis();
  void ShowSynthesisEnhance() { ChooseType(SynthesisType::Enhance); }
  void ShowSynthesisAcquire() { ChooseType(SynthesisType::Acquire); }
  void ClearSynthesisSlot();
  void ClearSacrificeSlot();
  void TryStandard() { Try(false); }
  void TryPremium() { Try(true); }
  /// Leads whoever came from a card's details back there.
  void Close() { Leave(choice_.Card()); }

  /// For tutorials: a success with the chosen cards, of which the server knows nothing.
  void ShowFakeAnimation() const;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }

 private:
  void ChooseType(SynthesisType type);
  void Open(const SynthesisParameters& begin, bool isLocked);
  void Leave(Ref<Monster> card);
  void End();
  void Check();
  void Take(const Ref<Card>& card);
  void Choose(const SynthesisChoice& choice);
  void ShowSkills();
  void ShowHint();
  using SkillList = std::vector<std::pair<Ref<BattleSkill>, std::string>>;
  void ListSkills(const SkillList& possible);
  void MarkSkills(bool marked) const;

  void Try(bool premium) const;
  void OnResult(const SynthesisAttempt& attempt, SynthesisResult result);
  void GoOn(const SynthesisAttempt& attempt, bool wasPlayed);

  SynthesisChoice choice_;
  SkillList listedSkills_;
  std::optional<SynthesisAttempt> watched_;  // its animation, on another page
};
