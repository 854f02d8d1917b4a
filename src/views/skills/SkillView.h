#pragma once

#include "views/skills/SkillIconView.h"

class CardView;
class EntityUpgradeDefinition;
class Monster;
struct EffectDefinition;
enum class SynthesisType;

/// A skill of a monster in full: how likely it works, and what could make it better. The
/// EntityView beside it, which gets the SkillEntity, has its research.
class SkillView : public SkillIconView {
 public:
  float RequestStatsDelayTime = 1;  ///< seconds before the server is asked for what it has not told

  Bindable<Ref<Entity>> SkillEntity;
  Bindable<bool> Selected;  ///< in its list
  Bindable<bool> CanEnhance, CanAcquire, CanResearch;
  Bindable<std::string> EnhanceObstacle, AcquireObstacle;  ///< why it can't, for the player
  Bindable<std::string> WhenItOpens;                       ///< empty for a place that is open
  Bindable<std::string> Kind;  ///< its sort; of a place that isn't open, when it opens
  Bindable<std::vector<EffectDefinition>> Effects;  ///< of its present level
  Bindable<bool> ActivationChanceKnown;             ///< the server has told what follows
  Bindable<int> ActivationChance, ActivationNextLevelChance, ActivationMaxChance;
  Bindable<bool> HasNextLevel;

  /// The monster that has it; none for a skill by itself.
  Ref<Monster> ParentCard() const;
  /// Among those that the client knows.
  static Ref<Monster> OwnerOf(const BattleSkill& skill);

  /// What the skill gives on a card of that rarity, in its slot and at its level.
  static std::vector<EffectDefinition> EffectsOf(const Monster& card, const BattleSkill& skill);
  /// All levels that give something, or open another slot.
  static std::vector<Ref<EntityUpgradeDefinition>> LevelsOf(const Monster& card,
                                                            const BattleSkill& skill);

  void Refresh() override;

  // For buttons.
  void OnSelect();
  void OpenSkillInfoPage();
  void SelectEnhance();
  void SelectAcquire();
  void SelectResearch();
  void ShowUpgradeBreakdown();

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Synthesise(SynthesisType type);
  void ShowActivationChance(const Ref<Monster>& card);
  Task AskForActivationChance(Ref<Monster> card, Ref<Entity> entity);

  Ref<Entity> askedFor_;  // as it was when the server was asked for its chances
};

/// The skills of a monster by their slots, of which the player can choose one.
class SkillListView : public DynamicListView<SkillView> {
 public:
  SkillListView() { defaultSorting = false; }

  Handle<CardView> cardView;  ///< whose skills they are, where it is not around them
  bool SelectFirst = false;   ///< one is always chosen
  Bindable<Ref<BattleSkill>> CurrentSelection;

  void SetItems(const std::vector<Ref<BattleSkill>>& skills) override;
  void Select(const Ref<BattleSkill>& skill);

 protected:
  void ProcessView(SkillView& view, int) override;
};
