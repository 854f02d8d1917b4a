#pragma once

#include "model/battles/BattleLog.h"
#include "model/cards/Card.h"
#include "ui/lists/DynamicListView.h"

/// A line of the written log: an entry that says something, and how many such entries it is part
/// of.
struct BattleLogLine {
  std::string text;
  Colour colour;
  TextAlignment alignment{};
  int depth = 0;
};

/// Shows one of them; those in the middle are not moved in.
class BattleLogEntryView : public ItemView<Ref<BattleLogLine>> {
 public:
  Bindable<std::string> Text;
  Bindable<::Colour> Colour;
  Bindable<bool> IsCentred;

  void Refresh() override;
};

/// A battle as it was written down: both squads, what was won, and line by line what happened.
class BattleLogView : public ItemView<Ref<BattleLog>> {
 public:
  Handle<DynamicListView<BattleLogEntryView>> lines;

  Bindable<Ref<Squad>> AttackerSquad, DefenderSquad;
  Bindable<std::vector<Ref<Card>>> AttackerMonsters, DefenderMonsters;
  Bindable<bool> ShowsMonsters;  ///< the player has seen them
  Bindable<std::vector<ResourceAmount>> Loot;
  Bindable<bool> AttackerWon;
  Bindable<DateTime> TimeStamp;
  Bindable<::Colour> AttackerColour, DefenderColour;  ///< the enemy's is red

  void Refresh() override;

  /// Entries without a text are left out, and don't move in what belongs to them.
  static std::vector<Ref<BattleLogLine>> LinesOf(const BattleLogEntry& log);
};
