/*
 * Turns a written battle into values that the page can show. BattleLogView::Refresh copies squads,
 * loot and outcome, and has LinesOf flatten the tree of entries into a list. A BattleLogEntryView
 * then works out indent and colour for its line of that list.
 */
#include "battle/reports/BattleLogView.h"

#include <cmath>

#include "model/cards/Monster.h"
#include "model/squads/Squad.h"

MEMBERS(BattleLogEntryView, Text, Colour, IsCentred)
LIST(BattleLogEntryListView, BattleLogEntryView)
MEMBERS(BattleLogView, lines, AttackerSquad, DefenderSquad, AttackerMonsters, DefenderMonsters,
        ShowsMonsters, Loot, AttackerWon, TimeStamp, AttackerColour, DefenderColour)

namespace {

/// Pure red can't be read on night.
constexpr float kPale = 0.4f;

// The kit's ink and its red, on linen.
constexpr Colour kFriendly{0x2b / 255.0f, 0x20 / 255.0f, 0x30 / 255.0f, 1};
constexpr Colour kHostile{0xa0 / 255.0f, 0x2c / 255.0f, 0x20 / 255.0f, 1};

// Parents come before their children. The depth is a copy that grows only if the entry has a text:
// below a silent root the first entry gets 0 and its own children 1, while its siblings stay at 0.
void AddLines(const BattleLogEntry& entry, int depth, std::vector<Ref<BattleLogLine>>& lines) {
  if (entry.logMessage.HasContent()) {
    lines.push_back(
        New<BattleLogLine>(entry.logMessage.ToString(), entry.colour, entry.alignment, depth++));
  }
  for (const BattleLogEntry& child : entry.children) AddLines(child, depth, lines);
}

std::vector<Ref<Card>> MonstersOf(const Squad& squad) {
  const std::vector<Ref<Monster>> monsters = squad.GetMonsters();
  return {monsters.begin(), monsters.end()};
}

}  // namespace

void BattleLogEntryView::Refresh() {
  ItemView::Refresh();
  if (!Item()) return;
  const BattleLogLine& line = *Item();
  IsCentred = line.alignment == TextAlignment::UpperCentre ||
              line.alignment == TextAlignment::MiddleCentre ||
              line.alignment == TextAlignment::LowerCentre;
  // Four spaces for each level, so depth 2 begins with 8. In a centred line they would push the
  // text out of the middle.
  Text = (IsCentred ? "" : std::string(std::size_t(line.depth) * 4, ' ')) + line.text;
  // Goes four tenths of the way to white: a red of 1, 0, 0 becomes 1, 0.4, 0.4.
  Colour = ::Colour::Lerp(line.colour, {1, 1, 1}, kPale);
}

std::vector<Ref<BattleLogLine>> BattleLogView::LinesOf(const BattleLogEntry& log) {
  std::vector<Ref<BattleLogLine>> lines;
  AddLines(log, 0, lines);
  return lines;
}

void BattleLogView::Refresh() {
  ItemView::Refresh();
  const Ref<BattleLog> log = Item();
  if (log) {
    AttackerSquad = log->AttackerSquad;
    DefenderSquad = log->DefenderSquad;
    ShowsMonsters = log->Report->CanViewBattle();
    AttackerMonsters = MonstersOf(*log->AttackerSquad);
    DefenderMonsters = MonstersOf(*log->DefenderSquad);
    Loot = log->Loot;
    // Fractions are cut off downwards, so 12.9 is shown as 12.
    for (const auto& [stat, value] : log->Stats) Stats[stat] = std::floor(value);
    BindingUtils::Populate(Flags, log->Flags);
    TimeStamp = log->GetTimeStamp();
    AttackerWon = log->Report->AttackerWon();
    const bool isFriend = log->Report->IsAttackerFriend();
    AttackerColour = isFriend ? kFriendly : kHostile;
    DefenderColour = isFriend ? kHostile : kFriendly;
  }
  // Without a log the list is emptied, so that no lines of the former battle remain.
  if (lines)
    lines->SetItems(log && log->Log ? LinesOf(*log->Log) : std::vector<Ref<BattleLogLine>>());
}
