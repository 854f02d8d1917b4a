/*
 * Feeds quest messages to the client's quest state and checks the lists, the recommendation, the
 * seen marks and the claims that follow from them. Definitions must be pushed before the quests,
 * since a quest without one is left out and its priority, set and rewards are looked up there.
 * Quests and seen marks belong to the session's player, so several tests end the session to see
 * what is dropped and what comes back. Rewards, refresh times and access to sets are calculated
 * from definitions and player data, and are checked as tables of cases.
 */
#include "model/quests/QuestState.h"

#include "definitions/QuestDefinitions.h"
#include "engine/values/EnumInfo.h"
#include "enums/FTUETypes.h"
#include "enums/GlobalSettings.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/QuestSets.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/notifications/NotificationState.h"
#include "model/player/PrerequisiteProgress.h"
#include "model/quests/QuestSetRules.h"
#include "model/tutorial/TutorialStart.h"
#include "protocol/Definitions.h"
#include "protocol/Quests.h"
#include "saving/PropertyStore.h"
#include "ui/pages/TutorialFacts.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The last id gets no definition on purpose. The numbers matter as well: the saved list of seen
// quests further down names 101 and 104 as plain numbers.
constexpr auto kFirst = Quests(101), kSecond = Quests(102), kTaught = Quests(103),
               kDaily = Quests(104), kVip = Quests(105), kUndefined = Quests(106);

// Each test begins with no quests, a player and five definitions. The shutdown has to come first,
// as it would otherwise throw away what is pushed here.
class QuestStateTest : public StateTest {
 protected:
  QuestStateTest() {
    SessionEvents::_onShutdown();  // without what the world gave at the login
    PushMe([](Server::Player&) {});
    // A lower priority number sorts earlier, so the daily quest with -1 comes before kTaught with
    // 0 and kFirst with 1.
    server.Push(Server::UpdateGameDefinitions{
        .quests = {{.questId = kFirst, .priority = 1},
                   {.questId = kSecond, .priority = 2},
                   {.questId = kTaught, .priority = 0, .fTUETypes = FTUETypes::ArkTutorial},
                   {.questId = kDaily, .priority = -1, .set = QuestSets::Daily},
                   {.questId = kVip, .priority = 3, .set = QuestSets::Vip}},
        .ftueTutorials = {{.type = FTUETypes::ArkTutorial}}});
  }
  static QuestState& State() { return *QuestState::Instance; }
  // Keeps the order of the list, so that the expectations check sorting as well as content.
  static std::vector<std::string> Ids(const QuestState::List& quests) {
    std::vector<std::string> ids;
    for (const Ref<Quest>& quest : quests) ids.push_back(quest->ServerID);
    return ids;
  }
  // Adds or updates the quests that are named and leaves the others alone, unlike
  // UpdateDailyQuests, which replaces a whole set.
  void Push(const std::vector<Server::Quest>& quests) {
    server.Push(Server::UpdateQuestState{.quests = quests});
  }
};

TEST_F(QuestStateTest, ListsWhatIsDoneAndWhatIsNext) {
  std::vector<std::string> touched;
  QuestState::QuestStateUpdated +=
      {kNoOwner, [&](const QuestState::List& quests) { touched = Ids(quests); }};
  // The order is mixed so that sorting shows. Two entries share kVip but have different server
  // ids, and therefore are two quests.
  Push({{.questId = kSecond, ._id = "second"},
        {.questId = kUndefined, ._id = "undefined"},
        {.questId = kFirst, .target = -2, ._id = "first"},
        {.questId = kDaily, ._id = "daily"},
        {.questId = kVip, .completed = true, .target = 5, ._id = "vip"},
        {.questId = kVip, .completed = true, .claimed = true, ._id = "claimed"}});
  // The event lists the pushed quests in the order of the message, without the undefined one.
  EXPECT_THAT(touched, ElementsAre("second", "first", "daily", "vip", "claimed"));
  // Completed quests lead whatever their priority: "vip" has 3 and still stands before -1, 1 and
  // 2.
  EXPECT_THAT(Ids(State().UnclaimedQuests), ElementsAre("vip", "daily", "first", "second"));
  EXPECT_THAT(Ids(State().UnclaimedCompleteQuests), ElementsAre("vip"));
  EXPECT_THAT(Ids(State().CompletedQuests), ElementsAre("vip", "claimed"));
  // Not the plain order by priority: "first" with 1 stands before "daily" with -1, while
  // UnclaimedQuests has them the other way round.
  EXPECT_THAT(Ids(State().IncompleteQuests), ElementsAre("first", "daily", "second"));
  EXPECT_TRUE(State().RecommendedQuest()->Recommended);
  // The message gave no progress; a completed quest is shown at its full target.
  EXPECT_EQ(State().Quests["vip"]->Progress, 5);
  // The target of -2 is raised to 1, so progress is never measured against zero or less here.
  EXPECT_EQ(State().Quests["first"]->Target, 1);
  EXPECT_EQ(NotificationState::UnseenNotifications[NotificationBadges::Quests], 1);
  // For kVip the count is 1 although two of its quests are completed.
  for (const auto& [quest, count] : {std::pair(kVip, 1), {kFirst, 0}, {kUndefined, 0}}) {
    EXPECT_EQ(PrerequisiteProgress::CurrentCount(Server::Prerequisite{
                  .prerequisiteType = PrerequisiteTypes::QuestCompletion, .questId = quest}),
              count);
  }

  // The same object goes on; the next one is recommended.
  const Ref<Quest> first = State().Quests["first"];
  // Marks the quest as waiting for the server; the push that follows has to take the mark off
  // again.
  first->NetworkUpdateRequested();
  Push({{.questId = kFirst, .completed = true, ._id = "first"}});
  EXPECT_EQ(State().Quests["first"], first);
  EXPECT_FALSE(first->NetworkBusy);
  EXPECT_THAT(touched, ElementsAre("first"));
  EXPECT_EQ(State().RecommendedQuest()->ServerID, "second");
}

TEST_F(QuestStateTest, SortsByPriorityThenProgressThenId) {
  struct Case {
    Server::Quest earlier, later;
  };
  // Each case isolates one rule. Completion beats priority, and priority beats progress: kFirst at
  // 0 comes before kSecond at 1 of 2. With equal priority the larger share done wins, not the
  // larger amount: 1 of 2 is 0.5 and comes before 49 of 100, which is 0.49.
  const Case cases[] = {
      {{.questId = kSecond, .completed = true}, {.questId = kFirst}},
      {{.questId = kFirst}, {.questId = kSecond, .target = 2, .progress = 1}},
      {{.questId = kFirst, .target = 10, .progress = 5},
       {.questId = kFirst, .target = 10, .progress = 3}},
      {{.questId = kFirst, .target = 2, .progress = 1},
       {.questId = kFirst, .target = 100, .progress = 49}},
  };
  for (const Case& c : cases) {
    const Quest earlier(c.earlier), later(c.later);
    // The pointer difference is the index of the case, so that a failure names it.
    EXPECT_LT(earlier.CompareTo(&later), 0) << &c - cases;
    EXPECT_GT(later.CompareTo(&earlier), 0) << &c - cases;
    EXPECT_EQ(later.CompareTo(&later), 0) << &c - cases;
  }
  // A quest sorts before a null one.
  EXPECT_LT(Quest(cases[0].later).CompareTo(nullptr), 0);
  // With priority and progress equal the id decides, compared with its sign: -5 comes before 5. As
  // unsigned numbers they would change places.
  server.Push(Server::UpdateGameDefinitions{
      .quests = {{.questId = Quests(-5), .priority = 1}, {.questId = Quests(5), .priority = 1}}});
  const Quest negative({.questId = Quests(-5)}), positive({.questId = Quests(5)});
  EXPECT_LT(negative.CompareTo(&positive), 0);
}

TEST_F(QuestStateTest, RecommendsATutorialOnlyWhileItCanStart) {
  std::vector<std::string> told;
  // Both hooks write to one list, so that the order between waiting and ending is checked too.
  TutorialFacts::AwaitElement = {
      kNoOwner, [&](const Ref<Quest>& quest) { told.push_back("await " + quest->ServerID); }};
  TutorialFacts::End = {kNoOwner, [&](FTUETypes type) { told.push_back("end " + EnumName(type)); }};
  const std::vector<Server::Quest> quests = {{.questId = kTaught, ._id = "taught"},
                                             {.questId = kDaily, ._id = "daily"}};
  Push(quests);  // nothing fits, so it is the first one
  EXPECT_EQ(State().RecommendedQuest()->ServerID, "daily");
  EXPECT_TRUE(State().RecommendedQuest()->Recommended);
  // Now the tutorial quest may be recommended. It is chosen although "daily" sorts ahead of it,
  // because a daily quest is taken only when nothing else fits.
  TutorialStart::CanLead = true;
  Push(quests);
  EXPECT_EQ(State().RecommendedQuest()->ServerID, "taught");
  Push({{.questId = kTaught, .completed = true, ._id = "taught"}});
  // Three pushes give two waits, and the completion ends the tutorial without a further wait.
  EXPECT_THAT(told, ElementsAre("await taught", "await taught", "end ArkTutorial"));
}

TEST_F(QuestStateTest, ATimedSetIsReplacedAsAWhole) {
  Push({{.questId = kFirst, ._id = "first"}, {.questId = kDaily, ._id = "old"}});
  const Ref<Quest> old = State().Quests["old"];
  // "old" is sent again under the same id and still becomes a new object. The state then holds
  // three quests: "first", "old" and "new".
  server.Push(Server::UpdateDailyQuests{
      .quests = {{.questId = kDaily, ._id = "old"}, {.questId = kDaily, ._id = "new"}},
      .set = QuestSets::Daily});
  EXPECT_NE(State().Quests["old"], old);
  EXPECT_EQ(State().Quests.size(), 3u);
  // An empty message for the set removes both daily quests and doesn't touch those of other sets.
  server.Push(Server::UpdateDailyQuests{.set = QuestSets::Daily});
  EXPECT_THAT(Ids(State().UnclaimedQuests), ElementsAre("first"));

  // Ending the session drops the quests but not the definitions: the next push is accepted without
  // sending them again.
  SessionEvents::_onShutdown();
  EXPECT_TRUE(State().Quests.empty());
  Push({{.questId = kSecond, ._id = "second"}});
  EXPECT_THAT(Ids(State().UnclaimedQuests), ElementsAre("second"));
}

TEST_F(QuestStateTest, OnlyTheServerMakesAQuestClaimed) {
  Push({{.questId = kFirst, .completed = true, ._id = "first"}});
  const Ref<Quest> quest = State().Quests["first"];
  std::vector<int> heard;
  const AckHandler acknowledged{kNoOwner, [&](int, int status) { heard.push_back(status); }};
  // A refusal is reported as status 1, a line cut before the answer as -1. Neither may mark the
  // quest as claimed.
  world.game.Refuse<Server::RequestClaimQuest>();
  State().ClaimReward(*quest, acknowledged);
  EXPECT_EQ(server.Next<Server::RequestClaimQuest>().quest->questId, kFirst);
  EXPECT_TRUE(Until([&] { return heard.size() == 1; }));
  world.game.Hold<Server::RequestClaimQuest>();
  State().ClaimReward(*quest, acknowledged);
  // Gives the request time to go out, so that the cut falls between question and answer.
  Frames(5);
  world.game.Cut();
  EXPECT_TRUE(Until([&] { return heard.size() == 2; }));
  EXPECT_THAT(heard, ElementsAre(1, -1));
  EXPECT_FALSE(quest->Claimed);
}

TEST_F(QuestStateTest, RewardsGrowWithTheCastle) {
  struct Case {
    const char* what;
    // The third value of the reward says whether the amount is scaled by the castle level.
    Server::QuestRewardDefinition reward;
    int castleLevel;
    // A percentage, sent as text because global settings carry their values that way.
    const char* experienceBonus;
    int amount;
  };
  using enum Resources;
  // Scaling multiplies by the tier of the quest's castle level and drops the fraction: 5 * 1.5 =
  // 7.5 gives 7. Level 9 has no tier, so the amount is 0. Only HeroXP gets the bonus, on top of
  // the scaling: 100 * 1.5 = 150, and 25 percent more makes 187.5, cut to 187. Half a percent of
  // 100 would be lost, so a bonus above zero adds at least 1. The last amount keeps its low 32
  // bits: 2^32 + 7 becomes 7.
  const Case cases[] = {
      {"fixed", {Wood, 100, false}, 3, "25", 100},
      {"scaled and cut", {Wood, 5, true}, 3, "25", 7},
      {"no such level", {Wood, 100, true}, 9, "25", 0},
      {"bonus", {HeroXP, 100, false}, 3, "25", 125},
      {"bonus of 1 at least", {HeroXP, 100, false}, 3, "0.5", 101},
      {"no bonus", {HeroXP, 100, false}, 3, "0", 100},
      {"scaled with its bonus", {HeroXP, 100, true}, 3, "25", 187},
      {"the low 32 bits", {Wood, (1ll << 32) + 7, false}, 3, "0", 7},
  };
  for (const Case& c : cases) {
    // Definitions are pushed for each case before its quest is made, since the amount depends on
    // the setting, the rewards and the tier together.
    server.Push(Server::UpdateGameDefinitions{
        .globalSettings = {{.type = GlobalSettings::HeroXPBonus, .value = c.experienceBonus}},
        .quests = {{.questId = kFirst, .rewards = {c.reward}}},
        .questRewardTiers = {{.castleLevel = 3, .multiplier = 1.5f}}});
    const Quest quest({.questId = kFirst, .castleLevel = c.castleLevel});
    EXPECT_THAT(quest.CalculateRewards(), ElementsAre(ResourceAmount(c.reward.type, c.amount)))
        << c.what;
  }
}

TEST_F(QuestStateTest, EachPlayersSetsAreRenewedAtATimeOfHisOwn) {
  struct Case {
    const char* now;
    int startHour, durationHours, hoursEast;
    const char* next;
  };
  // Refreshes fall on the start hour in the player's own time plus his delay of 11:52, and repeat
  // after the duration. Starting at 6 with 8 hours gives 06:11:52 and 14:11:52, so at 13:00 the
  // second is next. Two hours east, midnight is 22:00 UTC, hence 22:11:52. A refresh due at this
  // very second still counts as the next one. A duration of zero or less gives the default date.
  const Case cases[] = {
      // player 1 has a delay of 712 seconds
      {"10/06/2026 00:10:00", 0, 24, 0, "10/06/2026 00:11:52"},
      {"10/06/2026 00:11:52", 0, 24, 0, "10/06/2026 00:11:52"},
      {"10/06/2026 00:12:00", 0, 24, 0, "11/06/2026 00:11:52"},
      {"10/06/2026 13:00:00", 6, 8, 0, "10/06/2026 14:11:52"},
      {"10/06/2026 23:00:00", 0, 24, 2, "11/06/2026 22:11:52"},
      {"10/06/2026 01:00:00", 0, 24, -3, "10/06/2026 03:11:52"},
      {"10/06/2026 01:00:00", 0, 0, 0, "01/01/0001 00:00:00"},
      {"10/06/2026 01:00:00", 0, -5, 0, "01/01/0001 00:00:00"},
  };
  constexpr const char* pattern = "dd/MM/yyyy HH:mm:ss";
  auto next = [&](const Case& c, QuestSets set) {
    Me().TimezoneOffset = TimeSpan::FromHours(c.hoursEast);
    // Moves the clock by the gap between the wanted time and the server time, so that ServerTime
    // gives the wanted time even if it differs from the local clock.
    DateTime::SetUtcNow(DateTime::UtcNow() +
                        (*ParseDate(c.now, pattern) - ServerTime::CurrentTime()));
    const Server::QuestSetDefinition record{
        .questSet = set, .durationHours = c.durationHours, .startHour = c.startHour};
    return ToText(QuestSetRules::GetNextRefreshTime(QuestSetDefinition(record)), pattern);
  };
  for (const Case& c : cases) EXPECT_EQ(next(c, QuestSets::Daily), c.next) << c.now;
  // The hours are those of the first case; it is the set itself that has no refresh.
  EXPECT_EQ(next(cases[0], QuestSets::Tharnum), "01/01/0001 00:00:00");
}

TEST_F(QuestStateTest, SomeSetsAreForMembersOnly) {
  for (const auto& [isVip, alliance] : {std::pair(false, ""), {true, ""}, {false, "a1"}}) {
    Me().IsVip = isVip;
    Me().AllianceId = alliance;
    EXPECT_TRUE(QuestSetRules::AllowedToCollect(QuestSets::Daily));
    EXPECT_EQ(QuestSetRules::AllowedToCollect(QuestSets::Vip), isVip);
    EXPECT_EQ(QuestSetRules::AllowedToCollect(QuestSets::Alliance), !Me().AllianceId.empty());
  }
  // Without a player not even the daily set may be collected, though it is open to everybody
  // above.
  PlayerState::me = Ref<Player>();
  EXPECT_FALSE(QuestSetRules::AllowedToCollect(QuestSets::Daily));
}

TEST_F(QuestStateTest, RemembersWhatThePlayerHasLookedAt) {
  Push({{.questId = kFirst, ._id = "first"},
        {.questId = kDaily, ._id = "daily"},
        {.questId = kVip, .completed = true, .claimed = true, ._id = "vip"}});
  int marked = 0;
  // Told only when a mark is new: once for the VIP set and once for "first". The repeated quest
  // and the null one add nothing.
  QuestState::QuestMarkedSeen += {kNoOwner, [&] { ++marked; }};
  EXPECT_EQ(State().CountUnseenQuests(), 3);
  State().MarkQuestsSeen(QuestSets::Vip);
  State().MarkQuestSeen(State().Quests["first"]);
  State().MarkQuestSeen(State().Quests["first"]);
  State().MarkQuestSeen({});
  EXPECT_EQ(marked, 2);
  EXPECT_EQ(State().CountUnseenQuests(), 1);
  EXPECT_EQ(State().CountUnseenQuests(QuestSets::Daily), 1);
  EXPECT_EQ(State().CountUnseenQuests(QuestSets::Tharnum), 0);

  // The player's id is part of the key, which keeps the marks of several players apart in one
  // store.
  const std::string key = "SEEN_QUEST_IDS" + Me().PlayerId;
  std::string saved, damaged;
  // Notes what the state has written for this key and then puts the damaged text in its place, so
  // that the Load after it reads the damage.
  PropertyStore::AddSaveHandler({kNoOwner, [&](PropertyList& properties) {
                                   saved = properties.AsString(key);
                                   properties.AddProperty(key, damaged);
                                 }});
  // The first four texts can't be used as a list, and every quest counts as new again. In the last
  // one the unusable entries are skipped and the repeated 104, which is kDaily, does no harm.
  for (const auto& [text, isNew] : {std::pair("", true),
                                    {R"({"Seen":[101,)", true},
                                    {R"({"Seen":"101"})", true},
                                    {R"(["Seen"])", true},
                                    {R"({"Seen":["x",104,104,null]})", false}}) {
    damaged = text;
    PropertyStore::Save();
    PropertyStore::Load();
    EXPECT_EQ(State().IsNew(kDaily), isNew) << text;
  }
  // Written by the fifth Save, before its text was replaced. It shows what the fourth text left
  // behind: an empty list, not the marks from before.
  EXPECT_EQ(saved, R"({"Seen":[]})");
}

TEST_F(QuestStateTest, EachPlayerHasHisOwn) {
  // The old session has to end before the next player's data comes, as it does when players
  // change.
  const auto logIn = [this](const char* player) {
    SessionEvents::_onShutdown();
    server.Push(Server::UpdatePlayerData{.players = {{.isMe = true, .playerId = player}}});
  };
  Push({{.questId = kFirst, .completed = true, ._id = "first"}});
  State().MarkQuestSeen(State().Quests["first"]);
  logIn("another");
  EXPECT_TRUE(State().CompletedQuests.empty() && State().UnclaimedCompleteQuests.empty());
  EXPECT_FALSE(State().RecommendedQuest());
  EXPECT_TRUE(State().IsNew(kFirst)) << "for him";
  logIn("1");
  // The mark of player "1" outlasted the other's session, without a call to Save in this test.
  EXPECT_FALSE(State().IsNew(kFirst));
}

}  // namespace
