/*
 * Lists what a base gives, with one row for each event in the LootPerEvent of a BaseView. SetUp
 * makes the rows and hands each its event and rewards; the row then finds its own header and
 * description.
 */
#include "views/bases/LootEventListView.h"

#include "enums/LootEventTypes.h"
#include "texts/StringTable.h"
#include "views/bases/BaseView.h"

MEMBERS(LootEventView, Rewards, HeaderText, DescriptionText)
MEMBERS(LootEventListView, LootEvents)

namespace {

struct Words {
  Strings header = Strings::NONE, description = Strings::NONE;
};

// The four kinds of complete capture share their texts. An event that is not listed gets NONE for
// both, and its row still carries the rewards.
Words WordsFor(LootEventTypes type) {
  using enum LootEventTypes;
  using enum Strings;
  switch (type) {
    case Victory:
      return {REWARD_TITLE_VICTORY, REWARD_DESC_VICTORY};
    case Discovery:
      return {REWARD_TITLE_DISCOVERY, REWARD_DESC_DISCOVERY};
    case FirstCapture:
      return {REWARD_TITLE_FIRSTCAP, REWARD_DESC_FIRSTCAP};
    case GuardianDefeat:
      return {REWARD_TITLE_GUARDIAN, REWARD_DESC_GUARDIAN};
    case CompleteCapture:
    case CompleteCaptureTower:
    case CompleteCaptureRaidBoss:
    case CompleteCaptureRuin:
      return {REWARD_TITLE_CAPTURE, REWARD_DESC_CAPTURE};
    case HordeDefeat:
      return {REWARD_TITLE_HORDE_DEFEAT, REWARD_DESC_HORDE_DEFEAT};
    case HordeFirstDefeat:
      return {REWARD_TITLE_HORDE_FIRST, REWARD_DESC_HORDE_FIRST};
    default:
      return {};
  }
}

}  // namespace

void LootEventView::SetLootEventData(LootEventTypes type,
                                     const std::vector<ResourceAmount>& rewards) {
  Rewards = rewards;
  const Words words = WordsFor(type);
  HeaderText = StringTable::GetString(words.header);
  DescriptionText = StringTable::GetString(words.description);
}

void LootEventListView::SetUp(const BaseView& baseView) {
  const auto& loot = baseView.LootPerEvent;
  // Without a base no rows are asked for, even if LootPerEvent still holds entries.
  const auto views = Populate(baseView.Item() ? int(loot.size()) : 0);
  auto view = views.begin();
  for (const auto& [type, rewards] : loot) {
    // Keeps the iterator inside the rows when there are fewer of them than events, as with no base
    // and three entries left.
    if (view == views.end()) break;
    (*view++)->SetLootEventData(type, rewards);
  }
  // Set last, so that whoever follows LootEvents finds the rows filled.
  LootEvents = views;
}
