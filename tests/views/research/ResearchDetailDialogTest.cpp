#include "engine/input/EventSystem.h"
#include "engine/language/CRCUtils.h"
#include "enums/Resources.h"
#include "model/PagesTest.h"
#include "model/entities/EntityState.h"

namespace {

using enum GuiPageIdentifier;

class ResearchDetailDialogTest : public PagesTest {
 protected:
  void Open(const char* name) {
    const Ref<Entity> node = New<Entity>(Entities(CRCUtils::GenerateInt(name)), 0);
    DialogSystem::ShowPage({s_dialog_research_detail, ResearchDetailParameters{node, node->Type}});
    ASSERT_TRUE(Shows(s_dialog_research_detail));
    Frames(20, 0.05);
  }
  /// What two taps on the button cost.
  int Research(double secondsBetween) {
    const auto points = [] { return PlayerState::StockOf(Resources::HeroPoints); };
    const int before = points();
    TapTwice(On("research/start"), secondsBetween);
    Frames(20, 0.05);
    return before - points();
  }
};

/// What a hero learns is ready at once, and the next level costs more.
TEST_F(ResearchDetailDialogTest, ADoubleTapBuysOneLevel) {
  Open("GreenThumb");
  EXPECT_EQ(Research(0.1), 1);
}

TEST_F(ResearchDetailDialogTest, WhoTapsAgainAfterASecondMeansIt) {
  Open("GreenThumb");
  EXPECT_EQ(Research(1), 1 + 2);
}

TEST_F(ResearchDetailDialogTest, TheWayToWhatIsMissingTakesEachTap) {
  Open("SharpSaws");
  const auto way = Usable("requirement_row/go");
  ASSERT_TRUE(way);
  int missed = 0;
  for (int frame = 0; frame < 200; ++frame) {  // its row counts meanwhile what the player has
    Frames(1, 0.033);
    missed += !EventSystem::current->HasBeenSeen(way->Object());
  }
  EXPECT_EQ(missed, 0);
}

}  // namespace
