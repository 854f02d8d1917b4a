/*
 * Checks how much time a number of items saves, where the count stops, and what the dialog reports
 * when it ends. The server tells the definitions and the stock, then the dialog is opened on a
 * task with a given time left. Its callback adds each result to one list, so the expected values
 * build on the rounds before.
 */
#include "views/spending/ConsumeMultipleDialog.h"

#include "definitions/GameDefinitions.h"
#include "enums/GlobalSettings.h"
#include "enums/ResourceClasses.h"
#include "enums/Resources.h"
#include "net/ServerTime.h"
#include "protocol/Definitions.h"
#include "protocol/Resources.h"
#include "session/SessionTest.h"

namespace {

// Types of this test alone. Enter gives them their meaning: 50 percent, 20 percent and 60 seconds.
constexpr auto kHalf = Resources(901), kFifth = Resources(902), kMinute = Resources(903);

class ConsumeMultipleDialogTest : public SessionTest {
 protected:
  void Enter() {
    Start();
    ASSERT_TRUE(EntersGame());
    using enum ResourceClasses;
    world.game.Tell(Server::UpdateGameDefinitions{
        .globalSettings = {{GlobalSettings::ProductionSpeedupPercentMultiUseCap, "5"}},
        .resources = {{.type = kHalf, .behaviour = ProductionSpeedUpPercent},
                      {.type = kFifth, .behaviour = ProductionSpeedUpPercent},
                      {.type = kMinute, .behaviour = SpeedUp}},
        .resourceEffects = {
            {.type = kHalf, .resourceType = {Resources::Duration}, .amount = {50}},
            {.type = kFifth, .resourceType = {Resources::Duration}, .amount = {20}},
            {.type = kMinute, .resourceType = {Resources::Duration}, .amount = {60}}}});
    world.game.Tell(Server::UpdatePlayerResources{.resources = {{.type = kHalf, .amount = 9},
                                                                {.type = kFifth, .amount = 9},
                                                                {.type = kMinute, .amount = 9}}});
    // The amount of the last item in the message shows that the stock has arrived. Before that the
    // dialog could open with nothing to use.
    ASSERT_TRUE(Until([] { return PlayerState::me->GetResourceCurrentAmount(kMinute) == 9; }));
  }
  ConsumeMultipleDialog& Open(Resources item, double secondsLeft) {
    const DateTime now = ServerTime::CurrentTime();
    // The task starts now by the server's clock, so the whole time that is given is still left.
    // The nine items are more than any of the rounds uses.
    DialogSystem::ShowPage(
        {Page::s_dialog_consume_multiple,
         ConsumeMultipleDialogParameters{
             .ResourceToConsume = {item, 9},
             .ConsumedCallback = {kNoOwner, [this](int count) { used.push_back(count); }},
             .Task = {{"A wall", now, now + TimeSpan::FromSeconds(secondsLeft)}}}});
    EXPECT_TRUE(
        Until([] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_consume_multiple; }));
    return The<ConsumeMultipleDialog>("consume");
  }
  std::vector<int> used;
};

TEST_F(ConsumeMultipleDialogTest, ShowsWhatSoManySaveAndTakesNoMore) {
  Enter();
  // Each item takes its part of what the others have left.
  for (const auto& [item, savings] :
       {std::pair(kHalf, std::vector{300, 450, 525}), {kFifth, {120, 216}}}) {
    ConsumeMultipleDialog& dialog = Open(item, 600);
    for (int seconds : savings) {
      // The count starts at 1, so the yield is read before each Plus. With halves, 600 seconds
      // give 300, then 300 + 150 = 450, then 450 + 75 = 525; with fifths, 120 and then 120 + 96 =
      // 216. The tolerance of 3 covers the time that passes meanwhile.
      EXPECT_NEAR(dialog.CurrentYield.Value().Amount, seconds, 3);
      dialog.Plus();
    }
    // Closing without a choice still calls back, with a count of 0. That makes one zero for each
    // of the two rounds.
    DialogSystem::CloseAllPages(true);
    Frames(20, 0.05);
  }
  EXPECT_EQ(used, (std::vector{0, 0}));  // the player has changed his mind

  ConsumeMultipleDialog& dialog = Open(kMinute, 90);
  // Two minutes cover the 90 seconds and one does not, so the limit is 2 although nine items are
  // there. The first Plus reaches it and the other three change nothing.
  EXPECT_EQ(dialog.MaxCount, 2);
  for (int i = 0; i < 4; ++i) dialog.Plus();
  EXPECT_EQ(dialog.CurrentCount, 2);
  TapOnceThere("consume/use");
  EXPECT_EQ(used.back(), 2);
  EXPECT_EQ(used.size(), 3u);

  // The dialog closes by itself when the task ends, and reports 0 as if the player had closed it.
  // The entry before was 2, so the zero must be new.
  Open(kMinute, 1);  // the wall is done before he decides
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
  EXPECT_EQ(used.back(), 0);
}

}  // namespace
