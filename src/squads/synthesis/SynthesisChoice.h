#pragma once

#include <vector>

#include "model/cards/SynthesisParameters.h"

struct MonsterDefinition;
struct ResourceAmount;

/// What the player has chosen for a synthesis so far: the monster to improve, which of its skills
/// changes, and the monster to give up for it.
class SynthesisChoice {
 public:
  SynthesisChoice() = default;
  /// Without a type, it is one that the card allows. A skill that can't take part is replaced by
  /// one that can.
  explicit SynthesisChoice(const SynthesisParameters& chosen);

  SynthesisType Type() const { return chosen_.Type; }
  const Ref<Monster>& Card() const { return chosen_.Card; }
  const Ref<Monster>& Sacrifice() const { return chosen_.Sacrifice; }
  /// Of the card: it rises, or is replaced. None where the card can only be promoted.
  const Ref<BattleSkill>& Skill() const { return chosen_.Skill; }

  /// The card's skills that can take part.
  std::vector<Ref<BattleSkill>> Skills() const;
  /// What the sacrifice brings.
  Ref<BattleSkill> SacrificedSkill() const;
  /// The server can be asked.
  bool IsReady() const;

  /// Could be the card, while there is none, and else the sacrifice.
  bool Accepts(const Monster& monster) const;
  /// False where the monster is not accepted.
  bool Put(const Ref<Monster>& monster);
  /// Takes it out again; without the card there is no sacrifice.
  void Remove(const Monster& monster);
  /// The player's cards have changed: what is gone or no longer fits is taken out. When another
  /// skill takes the place of the chosen one, so is the sacrifice: the player looks at it anew.
  void Check();
  void ChooseSkill(const Ref<BattleSkill>& skill);

  /// In whole percent.
  int Chance(bool premium) const;
  /// Without a sacrifice: of one of the card's own kind.
  ResourceAmount Cost(bool premium) const;
  /// What the card would become; none where the sacrifice does not promote it.
  Ref<MonsterDefinition> Promotion() const;

 private:
  bool IsAcquire() const { return Type() == SynthesisType::Acquire; }

  SynthesisParameters chosen_;
};
