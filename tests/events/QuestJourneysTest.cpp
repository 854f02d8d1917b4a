// What the player works for, from the city's quest button to the gift for his first medal, by
// touches.
#include "engine/language/CRCUtils.h"
#include "enums/InterstitialTypes.h"
#include "events/quests/QuestSetView.h"
#include "model/entities/EntityState.h"
#include "model/gifts/GiftState.h"
#include "model/interstitials/InterstitialState.h"
#include "model/quests/QuestState.h"
#include "session/SessionTest.h"
#include "views/quests/QuestView.h"

namespace {

class QuestJourneysTest : public SessionTest {
 protected:
  // The id of a quest is the number CRCUtils makes from its name, so the name has to match the
  // data letter for letter.
  static Ref<Quest> Find(const char* name) {
    return QuestState::Instance->FindQuestById(Quests(CRCUtils::GenerateInt(name)));
  }
  // Opens the quest dialog from the city and picks the tab by its set, not by its place in the
  // list. A failed assertion ends only this method, not the test.
  void OpenToday() {
    TapOnceThere("news/quests");
    ASSERT_TRUE(Shows(Page::s_dialog_quests));
    Frames(10, 0.05);
    const auto today = The<DynamicListView<QuestSetView>>("tabs").FindView(
        [](const QuestSetView& tab) { return tab.Set == QuestSets::Daily; });
    Tap(today->Object());
    Frames(10, 0.05);
  }
  static bool HasNewsOfAMedal() {
    const auto& news = InterstitialState::Instance->Interstitials;
    return std::any_of(news.begin(), news.end(), [](const auto& entry) {
      return entry.value->Type() == InterstitialTypes::EventMilestone;
    });
  }
  // Looks for the row that shows this very quest object, so the place of the quest in the list
  // does not matter. The tab with the quest must be open, or no row is found.
  void TapQuest(const Ref<Quest>& quest, const char* button) {
    const auto row = The<QuestListView>("quest_list").FindView([&](const QuestView& view) {
      return view.Item() == quest;
    });
    ASSERT_TRUE(row);
    Tap(*row->Object().Find(button));
  }
};

TEST_F(QuestJourneysTest, WorkInTheCityBringsRewardsAMedalAndAGift) {
  Start();
  ASSERT_TRUE(EntersGame());
  // Later checks compare with this number, as the player may own gifts already: one more after the
  // medal, and the same again once it is claimed.
  const std::size_t gifts = GiftState::Instance->Gifts.size();
  ASSERT_FALSE(HasNewsOfAMedal());
  const Ref<Quest> daily = Find("DailyBuild"), next = Find("DailyResearch");
  DialogSystem::SuppressPages({Page::s_dialog_event_interstitial});  // which may come at any time
  EntityState::Instance->RequestEntityUpgrade(EntityState::Instance->EntitiesById["c10"], true);
  // The upgrade alone has to complete the quest; nothing else is done for it.
  ASSERT_TRUE(Until([&] { return daily->Completed; }));

  OpenToday();
  TapQuest(daily, "collect");
  EXPECT_TRUE(Until([&] { return daily->Claimed; }));
  Frames(5, 0.05);
  // The button closes the dialog as well as leading to the research page, which the check for an
  // empty DialogSystem confirms.
  TapQuest(next, "show_me");
  ASSERT_TRUE(Reaches(Page::s_menu_research_categories));
  EXPECT_TRUE(DialogSystem::Empty());
  TapOnceThere("back");
  ASSERT_TRUE(Reaches(Page::s_menu_city_map));

  ASSERT_TRUE(Until([&] { return GiftState::Instance->Gifts.size() == gifts + 1; }));
  // The news is waited for while its page is still suppressed. So it is surely there when the
  // suppression ends, and the dialog can open without another cause.
  ASSERT_TRUE(Until(HasNewsOfAMedal));
  TapOnceThere("world");
  DialogSystem::UnsuppressPages();  // not before, or it might open under the finger
  ASSERT_TRUE(Shows(Page::s_dialog_event_interstitial));
  TapOnceThere("buttons/details");
  ASSERT_TRUE(Shows(Page::s_dialog_event_details));
  ASSERT_TRUE(Until([this] { return Named("for_medals").ActiveInHierarchy(); }));
  TapOnceThere("close");
  ASSERT_TRUE(Until([] { return DialogSystem::Empty(); }));
  TapOnceThere("city");
  TapOnceThere("gifts");
  ASSERT_TRUE(Reaches(Page::s_menu_player_inventory));
  TapOnceThere("claim");
  // Claiming takes the gift out of the state, which brings the count back to where it began.
  EXPECT_TRUE(Until([&] { return GiftState::Instance->Gifts.size() == gifts; }));
}

}  // namespace
