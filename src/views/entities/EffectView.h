#pragma once

#include "definitions/EffectDefinitions.h"
#include "ui/lists/DynamicListView.h"

/// One line of what a level, an item or a skill does. Where the effect has no words or icon of its
/// own, it shows those of its subject: the resource, building, monster, setting or role it acts on.
class EffectView : public ItemView<EffectDefinition> {
 public:
  bool subtractVipBonus = false;  ///< from totals

  Bindable<EffectTypes> EffectType;
  Bindable<int> Delta;
  /// "+5%"; for settings that are shown as a total the new total, "25".
  Bindable<std::string> FormattedValue;
  /// All in one sentence; empty for what has no text for it.
  Bindable<std::string> Sentence;
  Bindable<bool> IsDuration, Reduced, HideLabel;
  Bindable<int> Marked;
  LabelCells SubjectLabels;
  ImageCells SubjectImages;

  void Refresh() override;
  int CompareTo(const EffectView* other) const;

 private:
  std::string FormatEffectValue() const;
};

/// Without what weakens and what is kept from players.
class EffectListView : public DynamicListView<EffectView> {
 public:
  std::vector<EffectTypes> effectTypesToIgnore;

 protected:
  bool IncludeItem(const EffectDefinition& effect) override;
};
