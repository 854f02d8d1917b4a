#pragma once

#include "definitions/GameDefinitions.h"
#include "engine/math/Colour.h"
#include "model/cards/BattleSkill.h"
#include "net/NetworkItemView.h"
#include "ui/lists/VisibilityListView.h"

enum class ColourTypes : std::int32_t;

/// A skill of a card as a small badge: its icon and level, and what a synthesis does to it.
class SkillIconView : public NetworkItemView<ItemView<Ref<BattleSkill>>> {
 public:
  DictionaryWithNew<ColourTypes, Bindable<Colour>> Colours;
  Bindable<int> CurrentLevel, ActiveSlot;
  Bindable<bool> MaxedOut;
  Bindable<bool> IsValid, IsFake;  ///< as BattleSkill tells them
  Bindable<bool> HasLevel;         ///< there is a skill, and its place is open
  Bindable<bool> IsDefaultSkill;
  Bindable<bool> SynthesisReady, SynthesisToUpdate;
  Bindable<bool> IsOnCard;  ///< and not in a list of skills

  void Refresh() override;
  /// Shown in place of the view's own, as what a synthesis would put there; none for its own.
  void SetSynthesisAcquireSkill(const Ref<BattleSkill>& skill);

 protected:
  void OnEnable() override;

 private:
  void OnEntitiesUpdated(const std::vector<Ref<Entity>>& entities);
  void Show(const BattleSkill& skill);

  Ref<BattleSkill> acquireSkill_;
  Entities shownType_{};
};

/// The skills of a card, by their slots.
class SkillIconListView : public VisibilityListView<SkillIconView> {
 public:
  SkillIconListView() { defaultSorting = false; }

  bool IsOnCard = false;

  /// Shows in every slot that takes part in the synthesis what it would hold then.
  void SetSynthesisAcquireSkill(const Ref<BattleSkill>& skill);

 protected:
  void ProcessView(SkillIconView& view, int) override { view.IsOnCard = IsOnCard; }
};
