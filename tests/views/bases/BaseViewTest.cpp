/*
 * Puts bases into a BaseView and reads back its properties, to pin down what a row shows as the
 * base, its troops or the player's level change. Data comes in as server messages: definitions
 * describe a kind of base, and base updates change one that the view already holds. Rename
 * requests go the other way and are read from the server's side. Several tests give the same view
 * one base after another, so nothing of the former base may show through. The loot test finally
 * hands its view to a LootEventListView.
 */
#include "views/bases/BaseView.h"

#include "definitions/GameDefinitions.h"
#include "enums/ArkStates.h"
#include "enums/BaseSubTypes.h"
#include "enums/Entities.h"
#include "enums/ImageTypes.h"
#include "enums/LabelTypes.h"
#include "enums/LootEventTypes.h"
#include "enums/Resources.h"
#include "enums/SquadGridTypes.h"
#include "enums/Strings.h"
#include "model/bases/BaseState.h"
#include "model/cards/ArmyTest.h"
#include "protocol/Bases.h"
#include "views/bases/BaseLists.h"
#include "views/bases/LootEventListView.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum LootEventTypes;

class BaseViewTest : public ArmyTest {
 protected:
  // This hides the Own functions of ArmyTest, which take cards and squads, so tests that need
  // those must write ArmyTest::Own. The base is looked up again at each call.
  static Ref<Base> Own(const char* id) { return BaseState::Instance->GetBase(id); }
  void Define(Server::EntityDefinition kind) {
    server.Push(Server::UpdateGameDefinitions{.entities = {std::move(kind)}});
  }
  // GoogleTest builds a fixture per test, so each test begins with a view that has no item.
  BaseView& view = SceneObject::New("view").Add<BaseView>();
};

TEST_F(BaseViewTest, FollowsTheBaseThroughAllThatChangesIt) {
  // The record is kept and pushed twice. The second time it differs in hit points and squads, so
  // the later changes come from those fields and from the squad added in between.
  Server::Base record = Own("b4")->ToServerData();
  record.lastHitPointUpdate = In(0);
  server.Push(Server::UpdateBaseStates{.bases = {record}});
  view.SetItem(Own("b4"));
  EXPECT_EQ(*view.Name, "Heron");
  EXPECT_TRUE(view.IsArk && view.CanRename && view.BelongsToLocalPlayer && view.ShowHPBar);
  EXPECT_EQ(view.TotalTroops, 0);

  ArmyTest::Own(Card("toad", kToad, 1, 20));
  // The squad holds a single card with 20 troops, which is where the total of 20 comes from once
  // the base's record names the squad.
  ArmyTest::Own(Server::Squad{.squadId = "s",
                              .cards = {{SquadGridTypes::FrontTop, "toad"}},
                              .location = Server::FloatCoord{},
                              .baseId = "b4"});
  EXPECT_EQ(view.MaxSquads, 1);
  record.hitPoints = record.maxHitPoints;
  record.squadIds = {"s"};
  server.Push(Server::UpdateBaseStates{.bases = {record}});
  EXPECT_EQ(view.Item(), Own("b4"));
  EXPECT_FALSE(view.ShowHPBar);
  EXPECT_EQ(view.TotalTroops, 20);

  struct : Trackable {
    bool isShownAgain = false;
  } typed;
  // A refused rename leaves the name as it was, yet Changed must still fire: a field that holds
  // what the player typed has to be told to show the old name again.
  view.Name.Changed += {&typed, [&] { typed.isShownAgain = true; }};
  world.game.Refuse<Server::RequestRenameBase>();
  view.Rename("Rude");
  EXPECT_TRUE(Until([&] { return typed.isShownAgain; }));

  view.SetItem({});
  EXPECT_EQ(view.TotalTroops + view.MaxSquads + view.Hitpoints, 0);
  EXPECT_EQ(*view.Name, "");
  // No expectation follows these two calls. They pass if renaming without a base, and an update of
  // the base that was just let go, do not crash.
  view.Rename("Nobody");
  server.Push(Server::UpdateBaseStates{.bases = {record}});
}

TEST_F(BaseViewTest, RenamesOnlyArksAndShowsTheNameAgainOtherwise) {
  int shown = 0;
  view.SetItem(Own("b3"));
  view.Name.Changed += {kNoOwner, [&] { ++shown; }};
  // Both names are turned down without a request: each call raises Changed once, which makes 2,
  // and the first request that the server sees below is the one for "Tern".
  view.Rename("");
  view.Rename("Gull");
  EXPECT_EQ(shown, 2);
  view.Rename("Tern");
  EXPECT_EQ(server.Next<Server::RequestRenameBase>().name, "Tern");
  EXPECT_TRUE(Until([&] { return *view.Name == "Tern"; }));
  view.SetItem(Own("b1"));
  EXPECT_FALSE(view.CanRename);
}

TEST_F(BaseViewTest, ARowThatIsUsedAgainKeepsNothingOfTheFormerBase) {
  constexpr auto kHut = Entities(1), kTent = Entities(2);
  Define({.type = kHut,
          .mapBuildings = {{.level = 1,
                            .reignCost = 7,
                            .label = {{LabelTypes::Description, Strings::MENU_CITY}}}}});
  // The tent is defined for level 3 alone, while its base below has level 4. No building entry
  // matches, so the cost must fall from the hut's 7 to 0 and the description must become empty,
  // not stay as they were.
  Define({.type = kTent, .mapBuildings = {{.level = 3, .reignCost = 9}}});
  view.SetItem(New<Base>(Server::Base{.baseType = kHut, .upgradeLevel = 1}));
  EXPECT_EQ(view.AdditionalReignCost, 7);
  EXPECT_NE(*view.Labels[LabelTypes::Description], "");
  view.SetItem(New<Base>(Server::Base{.baseType = kTent, .upgradeLevel = 4}));
  EXPECT_EQ(view.AdditionalReignCost, 0);
  EXPECT_EQ(*view.Labels[LabelTypes::Description], "");
}

TEST_F(BaseViewTest, EveryKindOfRaidBossHasPicturesOfItsOwn) {
  const std::int32_t lair = CRCUtils::GenerateInt("tiles/lair");
  // A banner in the definition decides whether the sub type counts. With one, sub type 4 turns the
  // icon "tiles/lair" into "tiles/lair_4"; without one, the plain icon stays.
  for (const bool hasBanner : {false, true}) {
    Server::EntityDefinition kind{.type = Entities::RaidBoss, .image = {{ImageTypes::Icon, lair}}};
    if (hasBanner) kind.image.push_back({ImageTypes::Banner, lair});
    Define(kind);
    view.SetItem(New<Base>(Server::Base{.baseType = Entities::RaidBoss, .subType = 4}));
    EXPECT_EQ(view.Images[ImageTypes::Icon].GetCRC(),
              CRCUtils::GenerateInt(hasBanner ? "tiles/lair_4" : "tiles/lair"));
  }
}

TEST_F(BaseViewTest, TellsWhatABaseGivesThePlayerNow) {
  using enum Entities;
  const int guardian = GameDefinitions::BaseSubTypeValues[BaseSubTypes::DebrisTowerGuardian];
  // The level 4 set here decides about HordeFirstDefeat for hordes: a horde of level 5 still gives
  // it, one of level 4 no longer does.
  PushMe([](Server::Player& me) { me.hordeLevel = 4; });
  // Rows that differ in one column show what that column does. Ruin 6 gives nothing because loot
  // is defined for levels 4 and 5 alone. Sub type 8 adds Victory to the loot of sub type 0 and
  // does not replace it. For the guardian's tower, the owner decides between GuardianDefeat and
  // CompleteCapture.
  const struct {
    Entities type;
    int level, subType;
    const char* owner;
    std::vector<LootEventTypes> given;
  } cases[] = {
      {Ruin, 5, 0, "", {GuardianDefeat, CompleteCapture, FirstCapture, HordeFirstDefeat}},
      {Ruin, 6, 0, "", {}},
      {Monument, 5, 0, "", {CompleteCapture, FirstCapture, HordeFirstDefeat}},
      {Horde, 5, 0, "", {GuardianDefeat, CompleteCapture, FirstCapture, HordeFirstDefeat}},
      {Horde, 4, 0, "", {GuardianDefeat, CompleteCapture, FirstCapture}},
      {Horde, 5, 8, "", {GuardianDefeat, CompleteCapture, FirstCapture, HordeFirstDefeat, Victory}},
      {DebrisTower, 5, guardian, "1", {GuardianDefeat, FirstCapture, HordeFirstDefeat}},
      {DebrisTower, 5, guardian, "5", {CompleteCapture, FirstCapture, HordeFirstDefeat}},
  };
  for (const auto& [type, level, subType, owner, given] : cases) {
    Server::EntityDefinition kind{.type = type};
    for (const LootEventTypes event :
         {GuardianDefeat, CompleteCapture, FirstCapture, HordeFirstDefeat, Victory}) {
      // Loot is defined twice per event, once for each level, so a view that ignored the level
      // would show too much. A horde gets 5 * 2 = 10 entries, of which at most 5 may show.
      for (int at : {4, 5}) {
        if (event == Victory && type != Horde) continue;
        kind.loot.push_back(
            {.loot = Server::Loot{.resourceAmount =
                                      Server::ResourceAmount{.type = Resources::Wood, .amount = 3}},
             .entityLevel = at,
             .lootEventType = event,
             .subType = event == Victory ? 8 : 0});
      }
    }
    Define(kind);
    view.SetItem(New<Base>(Server::Base{
        .baseType = type, .upgradeLevel = level, .subType = subType, .playerId = owner}));
    std::vector<LootEventTypes> shown;
    for (const auto& [event, loot] : view.LootPerEvent) shown.push_back(event);
    // The order of the events is no part of the promise, so both sides are sorted before they are
    // compared.
    std::ranges::sort(shown);
    std::vector<LootEventTypes> expected = given;
    std::ranges::sort(expected);
    EXPECT_EQ(shown, expected) << EnumName(type) << level << " " << subType << owner;
    EXPECT_EQ(view.Loot->size(), given.size());
  }

  // The view still holds the last case, the tower of player "5" with three events, and that gives
  // the list its 3 rows. Prefab and container must be set before SetUp, which builds the rows from
  // them.
  auto& list = SceneObject::New("list").Add<LootEventListView>();
  list.ViewPrefab = &SceneObject::New("event").Add<LootEventView>();
  list.Container = &list.GetTransform();
  list.SetUp(view);
  ASSERT_EQ(list.LootEvents->size(), 3u);
  EXPECT_EQ(list.LootEvents->front()->Rewards->size(), 1u);
  EXPECT_NE(*list.LootEvents->front()->HeaderText, "");
  view.SetItem({});
  list.SetUp(view);
  EXPECT_TRUE(list.LootEvents->empty());
}

}  // namespace
