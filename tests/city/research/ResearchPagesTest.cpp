// How players research, by touches.
#include "city/research/ResearchCategoryView.h"
#include "engine/language/CRCUtils.h"
#include "enums/EntityCategories.h"
#include "enums/LabelTypes.h"
#include "enums/Resources.h"
#include "model/entities/EntityState.h"
#include "session/SessionTest.h"
#include "views/research/ResearchView.h"

namespace {

// Drives the research pages of a running session by touches and compares what they did with the
// client's entity and player state. ASSERT_TRUE works only in functions that return void, so the
// helpers that use it hand nothing back.
class ResearchPagesTest : public SessionTest {
 protected:
  // The page is reached first, and ten steps of 0.05 then give it time to settle before anything
  // is tapped.
  void Open(Page page) {
    Start();
    ASSERT_TRUE(EntersGame());
    MenuSystem::MoveToPage({page});
    ASSERT_TRUE(Reaches(page));
    Frames(10, 0.05);
  }
  /// The one that says so.
  template <class View>
  void TapView(const std::string& name) {
    // Filled in by the search below, which Until repeats because a page may create its views only
    // some frames after it opens. Inactive objects are skipped, so a hidden view of the same name
    // isn't tapped.
    Handle<View> named;
    const auto isThere = [&] {
      Scenes::VisitAll(SceneObject::Inactive::Skipped, [&](SceneObject& root) {
        for (const Handle<View>& view : root.GetAllInChildren<View>()) {
          if (*view->Labels[LabelTypes::Name] == name) named = view;
        }
        return bool(named);
      });
      return bool(named);
    };
    ASSERT_TRUE(Until(isThere)) << name;
    Frames(10, 0.05);
    Tap(named->Object());
  }
  static Ref<EntityUpgrade> Running() {
    return EntityState::Instance->CurrentUpgrade(EntityCategories::ResearchTree);
  }
  static int Owned(Resources type) { return PlayerState::me->GetResourceCurrentAmount(type); }
};

TEST_F(ResearchPagesTest, AFieldOpensAsATreeWhoseNodesAreResearched) {
  Open(Page::s_menu_research_categories);
  // Somebody is busy with another one.
  EntityState::Instance->RequestEntitySpeedup(Running(),
                                              Resources(CRCUtils::GenerateInt("Hourglass60")), 1);
  // The next research can start only when the earlier one is gone from the state, so the speedup
  // has to take effect first.
  ASSERT_TRUE(Until([] { return !Running(); }));

  TapView<ResearchCategoryView>("Husbandry");
  ASSERT_TRUE(
      Until([] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_research_tree; }));
  TapView<ResearchView>("Sharp saws");
  ASSERT_TRUE(
      Until([] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_research_detail; }));
  Frames(10, 0.05);
  EXPECT_FALSE(UsableWidget("at_once")) << "gold does not make up for the academy";
  DialogSystem::CloseCurrentPage();
  // Closing the detail page leads back to the tree beneath it, where the next node is tapped.
  ASSERT_TRUE(
      Until([] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_research_tree; }));
  TapView<ResearchView>("Deep quarries");
  TapOnceThere("start");
  ASSERT_TRUE(Until([] { return bool(Running()); }));
  // The upgrade's parent is the entity being researched, which ties the touch on "Deep quarries"
  // to the entity "r2".
  EXPECT_EQ(Running()->Parent()->ID, "r2");
}

TEST_F(ResearchPagesTest, AHeroTakesBackWhatHeLearnt) {
  Open(Page::s_menu_research_hero);
  // Both amounts are noted before the reset, as the checks below compare with them.
  const int points = Owned(Resources::HeroPoints), gold = Owned(Resources::Gold);
  int spent = 0;
  for (const auto& field : Scenes::FindAll<ResearchCategoryView>(SceneObject::Inactive::Skipped)) {
    spent += field->AssignedPoints;
  }
  // The one assigned point is also what has to come back: `points + 1` below.
  EXPECT_EQ(spent, 1);
  TapOnceThere("reset");
  TapOnceThere("question/ok");
  TapOnceThere("question/ok");  // for gold
  // The lesson "r4" disappears from the known entities once the reset has gone through. The points
  // are waited for separately, and the gold is compared after that.
  ASSERT_TRUE(Until([] { return !EntityState::Instance->EntitiesById["r4"]; }));
  EXPECT_TRUE(Until([=] { return Owned(Resources::HeroPoints) == points + 1; }));
  EXPECT_EQ(Owned(Resources::Gold), gold - 250);
  EXPECT_FALSE(UsableWidget("reset")) << "nothing is left to take back";
}

}  // namespace
