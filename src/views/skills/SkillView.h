#pragma once

#include "views/skills/SkillIconView.h"

class Entity;
class Monster;
enum class SynthesisType;

/// A skill of a monster in full: how likely it works, and what could make it better. The
/// EntityView beside it, which gets the SkillEntity, has its research.
class SkillView : public SkillIconView {
 public:
  float RequestStatsDelayTime = 1;  ///< seconds before the server is asked for what it has not told

  Bindable<Ref<Entity>> SkillEntity;
  Bindable<bool> Selected;  ///< in its list
  Bindable<bool> CanEnhance, CanAcquire, CanResearch;
  Bindable<bool> ActivationChanceKnown;  ///< the server has told what follows
  Bindable<int> ActivationChance, ActivationNextLevelChance, ActivationMaxChance;

  /// The monster that has it; none for a skill by itself.
  Ref<Monster> ParentCard() const;

  void Refresh() override;

  // For buttons.
  void OnSelect();
  void OpenSkillInfoPage();
  void SelectEnhance();
  void SelectAcquire();
  void SelectResearch();

 protected:
  void OnDisable() override;

 private:
  void Synthesise(SynthesisType type);
  void ShowActivationChance(const Ref<Monster>& card);
  Task AskForActivationChance(Ref<Monster> card);

  Ref<Entity> askedFor_;  // as it was when the server was asked for its chances
};

/// The skills of a monster by their slots, of which the player can choose one.
class SkillListView : public DynamicListView<SkillView> {
 public:
  SkillListView() { defaultSorting = false; }

  bool SelectFirst = false;  ///< one is always chosen
  Bindable<Ref<BattleSkill>> CurrentSelection;

  void SetItems(const std::vector<Ref<BattleSkill>>& skills) override;
  void Select(const Ref<BattleSkill>& skill);

 protected:
  void ProcessView(SkillView& view, int) override;
};
