// What an alliance gives, by touches.
#include "alliance/trade/RequestTradeResourcesDialog.h"
#include "city/alerts/TradeResourcesAlert.h"
#include "engine/language/CRCUtils.h"
#include "enums/EntityCategories.h"
#include "enums/Resources.h"
#include "model/alliance/AllianceHelpState.h"
#include "model/alliance/AllianceState.h"
#include "model/entities/EntityState.h"
#include "protocol/AllianceHelp.h"
#include "session/SessionTest.h"
#include "views/alliance/OpenAllianceTradeMenu.h"
#include "views/research/ResearchView.h"

namespace {

class AllianceGivingTest : public SessionTest {
 protected:
  // Returns void because ASSERT_TRUE leaves the function it stands in with a plain return.
  void Begin() {
    Start();
    ASSERT_TRUE(EntersGame());
  }
  // The conditions below call this anew at each poll instead of keeping the reference, so they see
  // what the latest news have made of the request.
  static const AllianceResourceRequestDefinition& Wanted(const std::string& player,
                                                         Resources type) {
    return AllianceState::me->Alliance()->GetMember(player)->RequestedResources[type];
  }
};

TEST_F(AllianceGivingTest, ThePlayerAsksForResourcesCollectsThemAndSendsSome) {
  Begin();
  OpenAllianceTradeMenu::AttemptOpenTradingPage();
  ASSERT_TRUE(Reaches(Page::s_menu_trading));
  TapOnceThere("ask");
  ASSERT_TRUE(Shows(Page::s_dialog_trade_request));
  ASSERT_TRUE(Until([this] { return The<TradeResourceView>("want_wood").Weight > 0; }));
  Frames(10, 0.05);
  // Where the tap lands matters here: far along the widget, not in its middle.
  Tap("want_iron/part", {0.9f, 0.5f});
  TapOnceThere("tell");
  ASSERT_TRUE(Shows(Page::None));
  // Queued and Received are two stages of the same wish. Somebody's gift raises Queued first;
  // Received is looked at only after the alert in the city has been activated.
  ASSERT_TRUE(Until([] { return Wanted("1", Resources::Iron).Queued > 0; })) << "somebody sends it";

  TapOnceThere("trade_wish_row/give");
  ASSERT_TRUE(Shows(Page::s_dialog_player_donate));
  TapOnceThere("send");
  ASSERT_TRUE(Shows(Page::None));
  EXPECT_TRUE(Until([] { return AllianceState::me->DonateCount == 1; }));

  MenuSystem::MoveToPage({Page::s_menu_city_map});
  ASSERT_TRUE(Reaches(Page::s_menu_city_map));
  const auto alert = [] { return Scenes::FindAll<TradeResourcesAlert>(); };
  // The alerts are searched again at each poll, and the test for an empty list guards front().
  ASSERT_TRUE(Until([&] { return !alert().empty() && *alert().front()->CanActivate; }));
  EXPECT_TRUE(alert().front()->Activate());
  EXPECT_TRUE(Until([] { return Wanted("1", Resources::Iron).Received > 0; }));
}

TEST_F(AllianceGivingTest, MembersHelpEachOther) {
  Begin();
  DialogSystem::ShowPage({Page::s_dialog_alliance_help});
  ASSERT_TRUE(Shows(Page::s_dialog_alliance_help));
  TapOnceThere("research/ask");
  // Goes from the research that is running to the request for its entity. No request yet counts as
  // not helped, so Until simply goes on polling.
  const auto isHelped = [] {
    const auto running = EntityState::Instance->CurrentUpgrade(EntityCategories::ResearchTree);
    const auto request = AllianceHelpState::Instance->FindHelpForEntity(running->Parent()->ID);
    return request && !request->contributors.empty();
  };
  EXPECT_TRUE(Until(isHelped));
  TapOnceThere("all");
  EXPECT_TRUE(Until([] { return AllianceHelpState::Instance->HelpRequests.size() == 4; }))
      << "the server tells of them again";
  // With everybody helped there is nothing left for the button to do.
  EXPECT_FALSE(UsableWidget("all"));
}

TEST_F(AllianceGivingTest, AGiftCompletesAResearchThatThenBegins) {
  Begin();
  // The entity's id is computed from its name.
  ResearchView::ShowDetail(nullptr, Entities(CRCUtils::GenerateInt("SharedAxes")));
  ASSERT_TRUE(Shows(Page::s_dialog_alliance_research_detail));
  const auto gifts = [] { return PlayerState::StockOf(Resources::ResearchContributions); };
  // Gives all but one away: from a stock of 3 it taps at 3 and at 2, and 1 is left. Each round
  // waits until the stock has fallen below its own count, so no tap is sent before the last one
  // has worked.
  for (int left = gifts(); left > 1; --left) {
    TapOnceThere("research_donation");
    ASSERT_TRUE(Until([&] { return gifts() < left; }));
    Frames(20, 0.05);  // until the next one may follow
  }
  TapOnceThere("start");
  // CurrentUpgrade is empty until the research has begun, hence the conversion to bool.
  EXPECT_TRUE(Until([] {
    return bool(EntityState::Instance->CurrentUpgrade(EntityCategories::AllianceResearch));
  }));
}

}  // namespace
