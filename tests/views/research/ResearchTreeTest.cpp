/*
 * Tests a research tree made of a few invented nodes: the lines between them, how an open tree
 * follows what is learnt, when a node is locked, and the way from a node's details to the research
 * it needs. The fixture pushes the definitions before each test begins. Learn then raises one node
 * to level 1, which can light the lines that leave it and, when the other needs are met too,
 * unlock the node behind them.
 */
#include "engine/language/CRCUtils.h"
#include "enums/EntityCategories.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/PrerequisiteTypes.h"
#include "model/StateTest.h"
#include "model/entities/EntityState.h"
#include "model/entities/ResearchTreeDialogParameters.h"
#include "protocol/Definitions.h"
#include "ui/pages/DialogSystem.h"
#include "views/research/ResearchTreeTier.h"
#include "views/research/ResearchView.h"

namespace {

using enum PrerequisiteTypes;
using Rows = ResearchTreeTier::Rows;
using Lines = ResearchTreeTier::LinePositions;

constexpr auto kTree = ResearchCategories(71);
constexpr auto kLow = Entities(7101), kMid = Entities(7102), kTop = Entities(7103),
               kAstray = Entities(7104);  // its column is a mistake

/// Low and mid stand in the first column, and top needs both of them.
class ResearchTreeTest : public StateTest {
 protected:
  ResearchTreeTest() {
    server.Push(Server::UpdateGameDefinitions{
        .entities = {Node(kLow, 1, Rows::Bottom), Node(kMid, 1, Rows::Middle),
                     Node(kAstray, 1000, Rows::Top),
                     Node(kTop, 2, Rows::Top,
                          {{.prerequisiteType = EntityLevel, .entityType = kLow, .level = 1},
                           {.prerequisiteType = EntityLevel, .entityType = kMid, .level = 1}})}});
  }
  static Server::EntityDefinition Node(Entities type, int tier, Rows row,
                                       std::vector<Server::Prerequisite> needs = {}) {
    Server::EntityDefinition node{.type = type};
    node.category = EntityCategories::ResearchTree;
    node.researchCategory = kTree;
    node.tier = tier;
    node.row = int(row);
    // The needs belong to the step up to level 1; level 0 is the node before anything is learnt.
    node.upgrades = {{.level = 0}, {.level = 1, .prerequisites = std::move(needs)}};
    return node;
  }
  // The id is made from the type, so learning one node does not replace another.
  void Learn(Entities type) {
    server.Push(Server::UpdateEntityState{
        .entities = {{.id = std::to_string(int(type)), .type = type, .level = 1}}});
  }
};

TEST_F(ResearchTreeTest, LinesLeadToWhatNeedsTheNodes) {
  auto& tier = SceneObject::New("tier").Add<ResearchTreeTier>();
  const Ref<Entity> low = New<Entity>(kLow, 0), mid = New<Entity>(kMid, 0);
  // The node objects given to the tier stay at level 0, so the light has to come from what the
  // player has learnt.
  Learn(kLow);
  tier.SetNodes({low, mid});
  EXPECT_EQ(*tier.Nodes[Rows::Bottom], low);
  EXPECT_FALSE(*tier.Nodes[Rows::Top]);
  EXPECT_TRUE(tier.ShowLines);
  struct Case {
    Lines piece;
    bool drawn, lit;
  };
  // Only low is learnt. The pieces that carry low alone are lit, while MiddleToTop and TopFar also
  // carry mid and stay dark. TopNear and BottomFar carry no node, so nothing unlearnt darkens
  // them, but as they are not drawn, their light is not seen.
  for (const Case& c :
       {Case{Lines::BottomNear, true, true}, Case{Lines::MiddleNear, true, false},
        Case{Lines::TopNear, false, true}, Case{Lines::TopFar, true, false},
        Case{Lines::BottomFar, false, true}, Case{Lines::BottomToMiddle, true, true},
        Case{Lines::MiddleToTop, true, false}}) {
    EXPECT_EQ(tier.Lines[c.piece], c.drawn) << int(c.piece);
    EXPECT_EQ(tier.LineHighlights[c.piece], c.lit) << int(c.piece);
  }
  tier.SetNodes({});
  EXPECT_FALSE(tier.ShowLines);
  EXPECT_FALSE(*tier.Nodes[Rows::Bottom]);
}

TEST_F(ResearchTreeTest, AnOpenTreeFollowsWhatIsLearnt) {
  EXPECT_EQ(Load("s_gui"), "");
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_research_tree, ResearchTreeDialogParameters{kTree}});
  std::vector<Handle<ResearchTreeTier>> tiers;
  // The grid may be missing in the first frames, so the tiers are gathered anew at each try.
  EXPECT_TRUE(Until([&] {
    const Handle<SceneObject> grid = Search("tiers", SceneObject::Inactive::Skipped);
    if (grid) tiers = grid->GetAllInChildren<ResearchTreeTier>();
    // Tiers 1 and 2 make two columns; the node placed at 1000 must not add to them.
    return tiers.size() == 2;
  }));
  EXPECT_EQ(tiers[1]->Nodes[Rows::Top].Value()->Type, kTop);
  EXPECT_FALSE(tiers[0]->LineHighlights[Lines::MiddleNear]);
  Learn(kMid);
  // There is no wait here: when Learn returns, the open tree must already show it.
  EXPECT_TRUE(tiers[0]->LineHighlights[Lines::MiddleNear]);
}

TEST_F(ResearchTreeTest, ANodeOpensWithThoseBeforeIt) {
  auto& view = SceneObject::New("node").Add<ResearchView>();
  view.SetItem(New<Entity>(kTop, 0));
  EXPECT_TRUE(view.Locked);
  Learn(kLow);
  Learn(kMid);
  // The view was filled before the nodes were learnt, so it is told to look again now and not in a
  // later frame.
  view.RefreshImmediate();
  EXPECT_FALSE(view.Locked);
  // A view without a node counts as locked, even though the one it held before was open.
  view.SetItem({});
  EXPECT_TRUE(view.Locked);
}

/// The tree waits behind it.
TEST_F(ResearchTreeTest, TheArrowBesideANeededResearchShowsIt) {
  Screen::size = Vector2{1280, 720};
  EXPECT_EQ(Load("s_gui"), "");
  // The player has this node, but no level is given, so it is still missing for the top one.
  server.Push(Server::UpdateEntityState{.entities = {{.id = "low", .type = kLow}}});
  using enum GuiPageIdentifier;
  const auto shows = [this](GuiPageIdentifier page) {
    return Until([=] { return DialogSystem::CurrentlyOpenPage() == page; });
  };
  DialogSystem::ShowPage({s_dialog_research_tree, ResearchTreeDialogParameters{kTree}});
  ASSERT_TRUE(shows(s_dialog_research_tree));
  ResearchView::ShowDetail({}, kTop);
  ASSERT_TRUE(shows(s_dialog_research_detail));
  Press("go");
  // The same page was open before the press, so its identifier alone would not tell old from new;
  // the node shown does.
  ASSERT_TRUE(Until([this] { return The<ResearchView>("node").Type == kLow; }));
  EXPECT_TRUE(shows(s_dialog_research_detail));
}

}  // namespace
