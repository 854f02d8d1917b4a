/*
 * Tests the row that names a requirement, tells how much of it is there and whether it is met,
 * together with the list that hides met rows and the checks on names. State comes from pushed
 * messages or from what the player starts with; a prerequisite is then set on the row and its
 * properties are read. A row that is already set has to follow later pushes by itself.
 */
#include "views/requirements/RequirementView.h"

#include "enums/AllianceSettings.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/LabelTypes.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/entities/EntityState.h"
#include "model/heroes/HeroInfo.h"
#include "model/player/ValidationUtils.h"
#include "protocol/Definitions.h"
#include "protocol/Resources.h"

namespace {

using enum PrerequisiteTypes;

class RequirementViewTest : public StateTest {
 protected:
  static Prerequisite Building(PrerequisiteTypes type, int level) {
    Prerequisite needed;
    needed.prerequisiteType = type;
    needed.entityType = Entities::Residence;
    needed.level = level;
    return needed;
  }
  RequirementView& view = SceneObject::New("row").Add<RequirementView>();
};

TEST_F(RequirementViewTest, TellsWhatIsThereAndFollowsIt) {
  server.Push(Server::UpdatePlayerResources{
      .resources = {{.type = Resources::Stone, .amount = 30, .lastUpdate = In(0)}}});
  view.SetItem(Prerequisite(Resources::Stone, 1000, 1, true));
  EXPECT_EQ(*view.Needed, "30 / 1,000");
  EXPECT_FALSE(view.RequirementMet);
  EXPECT_TRUE(view.CanGotoRequirement);
  EXPECT_TRUE(view.Purchasable);
  // SetItem is not called again, so the row must notice the new stock. Once met, it drops the
  // owned part, from 30 / 1,000 to 1,000, and offers no way to get more.
  server.Push(Server::UpdatePlayerResources{
      .resources = {{.type = Resources::Stone, .amount = 1000, .lastUpdate = In(0)}}});
  EXPECT_TRUE(Until([&] { return *view.RequirementMet; }));
  EXPECT_FALSE(view.CanGotoRequirement);
  EXPECT_EQ(*view.Needed, "1,000");

  // Neither of these can be bought, but they differ in whether the row knows a way to them.
  for (const auto& [type, hasWay] :
       {std::pair(Resources::HeroPoints, false), {Resources::CrystalTickets, true}}) {
    view.SetItem(Prerequisite(type, 100000, 1, true));
    EXPECT_FALSE(view.Purchasable);
    EXPECT_EQ(view.CanGotoRequirement, hasWay);
  }
}

/// What must go is there at any level.
TEST_F(RequirementViewTest, ABuildingIsThereOrGone) {
  struct Case {
    PrerequisiteTypes type;
    int level;
    bool met;
  };
  const int highest = EntityState::Instance->HighestEntityLevel(Entities::Residence);
  // The removal case with level 1 needs a building above that level, or it would not show that a
  // higher one still stands in the way.
  ASSERT_GT(highest, 1);
  auto& list = SceneObject::New("list").Add<RequirementListView>();
  list.ViewPrefab = &SceneObject::New("template").Add<RequirementView>();
  // With this filter the list is empty exactly when its single requirement is met, so the same
  // table checks both row and list.
  list.filterOutMetRequirements = true;
  // Removal turns the level case round: at level 1 it is unmet, as the building stands higher than
  // that, and at highest + 1 it is met, as nothing has reached that level.
  for (const Case& c : {Case{EntityLevel, highest, true}, Case{EntityLevel, highest + 1, false},
                        Case{EntityRemoval, 1, false}, Case{EntityRemoval, highest + 1, true}}) {
    view.SetItem(Building(c.type, c.level));
    EXPECT_EQ(view.RequirementMet, c.met) << int(c.type) << " " << c.level;
    EXPECT_EQ(view.CanGotoRequirement, !c.met);
    EXPECT_EQ(view.CurrentLevel, highest);
    // The words belong to the kind of requirement and are there whether it is met or not.
    EXPECT_EQ(*view.Needed == "Must go", c.type == EntityRemoval);
    list.SetItems({Building(c.type, c.level)});
    EXPECT_EQ(list.Items().empty(), c.met);
  }
  EXPECT_EQ(*view.Labels[LabelTypes::Name], "Homestead");
  // The row is used again, so the name of the building before must be cleared.
  view.SetItem(Prerequisite());  // a kind that has no texts
  EXPECT_EQ(*view.Labels[LabelTypes::Name], "");
}

TEST_F(RequirementViewTest, EveryKindSaysWhatIsNeeded) {
  const int heroLevel = Me().HeroInfo->HeroLevel;
  struct Case {
    Server::Prerequisite needed;
    std::string name, needs;
    bool met;
  };
  // The texts rest on a hero who starts at level 3, so level 4 is the first one unmet. The castle
  // case leaves its level out: needing level 0 means that the building must be gone, and it is
  // unmet because the castle stands.
  for (const Case& c :
       {Case{{.prerequisiteType = ConquerorLevel, .level = heroLevel}, "Hero", "Level 3", true},
        Case{
            {.prerequisiteType = ConquerorLevel, .level = heroLevel + 1}, "Hero", "Level 4", false},
        Case{{.prerequisiteType = MonsterLevel, .level = 90}, "Monsters", "Level 90", false},
        Case{{.prerequisiteType = AllianceMembership}, "Be in an alliance", "", true},
        Case{{.prerequisiteType = SquadMonsterCount, .count = 1}, "Troops in one squad", "", true},
        Case{{.prerequisiteType = EntityLevel, .entityType = Entities::Castle},
             "Castle",
             "Must go",
             false}}) {
    view.SetItem(Prerequisite(c.needed));
    EXPECT_EQ(*view.Labels[LabelTypes::Name], c.name);
    EXPECT_EQ(*view.Needed, c.needs) << c.name;
    EXPECT_EQ(view.RequirementMet, c.met) << c.name << " " << c.needs;
  }
}

TEST_F(RequirementViewTest, NamesKeepTheServersRules) {
  using Reason = TextUtils::ValidationFailureReason;
  // A good name gives no failure, and blanks around it do no harm. A name equal to the second
  // argument is refused in the next line.
  EXPECT_FALSE(ValidationUtils::ValidatePlayerName(" Ysolde ", "Wulf"));
  EXPECT_EQ(ValidationUtils::ValidatePlayerName("Wulf", "Wulf")->Reason, Reason::InvalidOutput);
  // One letter above the limit fails, and IntValue carries the limit itself, so that a message can
  // tell it.
  EXPECT_EQ(ValidationUtils::ValidatePlayerName(std::string(17, 'a'), "")->IntValue, 16);
  EXPECT_EQ(ValidationUtils::ValidatePlayerBio("  ")->Reason, Reason::EmptyInput);
  EXPECT_EQ(ValidationUtils::ValidateAllianceName(std::string(25, 'a'))->IntValue, 24);
  // A value that is no number is not taken as zero: the limit becomes 100 instead of the 24
  // before, so 100 letters pass and 101 fail.
  server.Push(Server::UpdateGameDefinitions{
      .allianceSettings = {
          {.type = GlobalSettings(AllianceSettings::NameMaxSize), .value = "many"}}});
  EXPECT_FALSE(ValidationUtils::ValidateAllianceName(std::string(100, 'a')));
  EXPECT_EQ(ValidationUtils::ValidateAllianceName(std::string(101, 'a'))->IntValue, 100);
}

}  // namespace
