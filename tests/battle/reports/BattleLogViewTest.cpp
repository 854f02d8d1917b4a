/*
 * Flattens nested log entries into lines and checks that an entry without text yields neither a
 * line nor a level of depth.
 */
#include "battle/reports/BattleLogView.h"

#include <gmock/gmock.h>

namespace {

Server::BattleLogEntry Entry(const std::string& text,
                             std::vector<Server::BattleLogEntry> children) {
  Server::BattleLogEntry entry{.children = std::move(children)};
  if (!text.empty()) entry.output = Server::OptionallyLocalisedString{.content = text};
  return entry;
}

TEST(BattleLogViewTest, EntriesWithoutATextLeaveTheirsWhereTheyAre) {
  // The strike hangs under a blank entry below "round", yet it gets depth 1, just like "fall".
  const BattleLogEntry log(Entry("", {Entry("round", {Entry("", {Entry("strike", {})}),
                                                      Entry("fall", {Entry("smoke", {})})})}));
  std::string shown;
  for (const Ref<BattleLogLine>& line : BattleLogView::LinesOf(log)) {
    shown += std::to_string(line->depth) + line->text + " ";
  }
  EXPECT_EQ(shown, "0round 1strike 1fall 2smoke ");
}

}  // namespace
