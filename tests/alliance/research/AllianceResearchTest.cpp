/*
 * Covers giving to alliance research: the detail dialog of a node, the dialog for renewing
 * contributions, and the ranking of donors. The fixture opens pages and pushes entities or stocks,
 * and the open dialogs are expected to follow these pushes without being opened again. Gifts are
 * checked by the messages that arrive at the server and by the page the player is led to when
 * something is missing. Two further tests run on GivenOnceTest, which repeats a whole action from
 * opening the page to the last press.
 */
#include "alliance/research/AllianceDonationLeaderboardPage.h"
#include "alliance/research/AllianceResearchDetailDialog.h"
#include "alliance/research/ResetContributionsPage.h"
#include "definitions/GameDefinitions.h"
#include "engine/language/CRCUtils.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LeaderboardPeriods.h"
#include "enums/Resources.h"
#include "model/GivenOnceTest.h"
#include "model/StateTest.h"
#include "model/entities/EntityState.h"
#include "protocol/Alliance.h"
#include "protocol/AllianceResearch.h"
#include "protocol/Definitions.h"
#include "protocol/Resources.h"
#include "ui/pages/DialogSystem.h"
#include "ui/widgets/ServerContent.h"
#include "views/research/ResearchView.h"

namespace {

using enum GuiPageIdentifier;
using Ranking = Server::AllianceDonationLeaderboard;

class AllianceResearchTest : public StateTest {
 protected:
  AllianceResearchTest() { EXPECT_EQ(Load("s_gui"), ""); }

  // Node types are addressed by the hash of their name, so a test can use the name from the
  // definitions directly.
  static Entities Node(const char* name) { return Entities(CRCUtils::GenerateInt(name)); }
  void Open(const GuiPageData& page) {
    DialogSystem::ShowPage(page);
    EXPECT_TRUE(Until([&] { return DialogSystem::CurrentlyOpenPage() == page.identifier; }));
    // Half a second of frames lets the page settle before a test reads or presses anything in it.
    Frames(10, 0.05);
  }
  AllianceResearchDetailDialog& OpenNode(const char* name) {
    Open({s_dialog_alliance_research_detail, ResearchDetailParameters{nullptr, Node(name)}});
    return The<AllianceResearchDetailDialog>("research");
  }
  void Push(Server::Entity entity) {
    server.Push(Server::UpdateEntityState{.entities = {std::move(entity)}});
  }
  // The amount replaces the stock and is not added to it: Own(Resources::Wood, 1) after 1000
  // leaves the player with 1.
  void Own(Resources type, int amount) {
    server.Push(Server::UpdatePlayerResources{.resources = {{.type = type, .amount = amount}}});
  }
};

TEST_F(AllianceResearchTest, OffersWhatCanBeDoneForANode) {
  auto& dialog = OpenNode("SharedAxes");
  // Joins the visible groups into one text, so that each comparison also fails when a group shows
  // that shouldn't. The order is fixed: give, begin, runs, full.
  const auto groups = [&] {
    return std::string(dialog.ShowDonateGroup ? "give " : "") +
           (dialog.ShowInitiateGroup ? "begin " : "") + (dialog.ShowUpgradingGroup ? "runs " : "") +
           (dialog.QueueFull ? "full " : "");
  };
  Server::Entity node{.id = "a1/1", .type = Node("SharedAxes"), .level = 1};
  Push(node);
  EXPECT_EQ(groups(), "give ");
  // With 40 points the node has all it needs for the next level, so beginning takes the place of
  // giving.
  node.researchPoints = 40;
  Push(node);
  EXPECT_EQ(groups(), "begin ");
  EXPECT_TRUE(dialog.CanInitiate);
  // Another node being researched fills the queue. The group for beginning stays visible, but it
  // can't be used.
  Server::Entity other{.id = "a1/2", .type = Node("SharedQuarries"), .level = 1};
  other.upgrades = {{.id = "up", .startTime = In(-10), .endTime = In(900), .level = 2}};
  Push(other);
  EXPECT_EQ(groups(), "begin full ");
  EXPECT_FALSE(dialog.CanInitiate);
  // The other node has to stop first, so that the next step shows this node running with a free
  // queue.
  other.upgrades.clear();
  Push(other);
  node.upgrades = {{.id = "up", .startTime = In(-10), .endTime = In(900), .level = 2}};
  Push(node);
  EXPECT_EQ(groups(), "runs ");
  Push({.id = "a1/1", .type = Node("SharedAxes"), .level = 4});
  EXPECT_EQ(groups(), "") << "at its highest level";
}

TEST_F(AllianceResearchTest, WhoLacksSomethingIsLedToIt) {
  auto& dialog = OpenNode("SharedQuarries");
  Own(Resources::Wood, 1000);
  Own(Resources::ResearchContributions, 1);
  // Both calls come before any answer. The first makes the dialog busy and the second must then do
  // nothing.
  dialog.Donate(Resources::Wood);
  dialog.Donate(Resources::Wood);
  EXPECT_EQ(server.Next<Server::RequestDonateToResearchNode>().donation.front().amount, 100);
  // Only after the answer is it certain that no second message is still to come.
  ASSERT_TRUE(Until([&] { return !dialog.Busy; }));
  EXPECT_FALSE(world.game.Take<Server::RequestDonateToResearchNode>()) << "two taps, one gift";

  // The client had been told 1. Taking one off by itself would give 0, so the 2 comes from the
  // server's answer.
  EXPECT_EQ(PlayerState::StockOf(Resources::ResearchContributions), 2) << "as the server counts";
  // Wood is still there, so the missing contribution alone leads to the dialog for renewing them.
  Own(Resources::ResearchContributions, 0);
  dialog.Donate(Resources::Wood);
  ASSERT_TRUE(Until(
      [] { return DialogSystem::CurrentlyOpenPage() == s_dialog_reset_research_contributions; }));
  EXPECT_EQ(The<ResetContributionsPage>("more").ResetCost->Amount, 50);
  // Once there is a contribution again, that dialog gives way to the node by itself.
  Own(Resources::ResearchContributions, 1);
  EXPECT_TRUE(
      Until([] { return DialogSystem::CurrentlyOpenPage() == s_dialog_alliance_research_detail; }));
  // Now it is the other way round: one contribution is left but hardly any wood, so the way leads
  // to the store.
  Own(Resources::Wood, 1);
  dialog.Donate(Resources::Wood);
  EXPECT_TRUE(Until([] { return DialogSystem::CurrentlyOpenPage() == s_dialog_general_store; }));
}

TEST_F(AllianceResearchTest, ARefusedGiftSaysSo) {
  auto& dialog = OpenNode("SharedQuarries");
  Own(Resources::Wood, 5000);
  Own(Resources::ResearchContributions, 5);
  world.game.Refuse<Server::RequestDonateToResearchNode>();
  dialog.Donate(Resources::Wood);
  EXPECT_TRUE(Until([] { return DialogSystem::CurrentlyOpenPage() == s_dialog_general_info; }));
  DialogSystem::CloseCurrentPage();
  EXPECT_TRUE(Until([&] { return !dialog.Busy; })) << "he may try again";
}

TEST_F(AllianceResearchTest, ARankingIsKeptUntilTheNextOne) {
  Open({s_dialog_contribution_ranking});
  auto& page = The<AllianceDonationLeaderboardPage>("ranking");
  // Counts the requests sent since the last look. It takes them out as it counts, so each call
  // starts from zero; the frames first let a pending one go out.
  const auto asked = [this] {
    std::size_t count = 0;
    Frames(5);
    while (world.game.Take<Server::RequestAllianceDonationLeaderboard>()) ++count;
    return count;
  };
  ASSERT_TRUE(Until([&] { return page.Entries->size() == 4; }));
  EXPECT_EQ(asked(), 1u);
  Press("ever");
  EXPECT_EQ(server.Next<Server::RequestAllianceDonationLeaderboard>().period,
            LeaderboardPeriods::AllTime);
  ASSERT_TRUE(Until([&] { return !page.Entries->empty(); }));
  const int points = page.Entries->front()->researchPoints;
  // The first ranking was kept, so it is there at once, with no waiting and no new request.
  Press("today");
  EXPECT_LT(page.Entries->front()->researchPoints, points);
  // An empty ranking for another period must not replace the one on view.
  server.Push(Ranking{.generationTime = In(0), .period = LeaderboardPeriods::Weekly});
  EXPECT_EQ(page.Entries->size(), 4u) << "not the one that shows";
  EXPECT_EQ(asked(), 0u);

  Skip(2 * 3600);
  bool asksAgain = false;
  // Taking a message removes it, so the finding is kept in a variable for as long as the condition
  // is polled.
  ASSERT_TRUE(Until([&] {
    return asksAgain |= bool(world.game.Take<Server::RequestAllianceDonationLeaderboard>());
  })) << "its time is over";
  // The count below means something only after the answer. If the new ranking were at once taken
  // for outdated, requests would go on and be counted there.
  ASSERT_TRUE(Until([&] { return *page.content->IsAnswered; }));
  EXPECT_EQ(asked(), 0u) << "although the new one is as old by this clock";

  // The player himself is removed from the alliance, so the rankings kept for it must go as well.
  server.Push(Server::AllianceMemberUpdate{.allianceId = "a1", .membersRemoved = {"1"}});
  page.ViewPeriod(0);
  EXPECT_TRUE(page.Entries->empty()) << "of the former alliance";
}

TEST_F(GivenOnceTest, AGiftForTheResearch) {
  Get(Resources::Wood, 1000);
  // The action includes opening the dialog, so it can be run again from any state.
  const auto give = [this] {
    Open({s_dialog_alliance_research_detail,
          ResearchDetailParameters{nullptr, Entities(CRCUtils::GenerateInt("SharedQuarries"))}});
    PressIfLet("research_donation");
  };
  GiveTwice<Server::RequestDonateToResearchNode>(give);
  GiveAgain<Server::RequestDonateToResearchNode>(give);
}

TEST_F(GivenOnceTest, MoreGiftsForTheResearch) {
  server.Push(
      Server::UpdatePlayerResources{.resources = {{.type = Resources::ResearchContributions}}});
  // Buying takes two presses, the button in the dialog and the "ok" of the question that follows.
  GiveTwice<Server::RequestResourcePurchase>([this] {
    Open({s_dialog_reset_research_contributions});
    PressIfLet("more/buy");
    PressIfLet("question/ok");
  });
}

}  // namespace
