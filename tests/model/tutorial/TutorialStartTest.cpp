/*
 * Checks when a tutorial may start and what disappears once it is complete. The first test stores
 * one definition after another and asks ValidateFTUEType for a verdict, using the local world's
 * player as the state to judge against. The second loads a small scene and completes a tutorial to
 * see which objects leave it.
 */
#include "model/tutorial/TutorialStart.h"

#include "definitions/GameDefinitions.h"
#include "definitions/TutorialDefinitions.h"
#include "enums/Entities.h"
#include "enums/FTUEPrerequisites.h"
#include "enums/FTUETypes.h"
#include "enums/Monsters.h"
#include "model/StateTest.h"

namespace {

/// With the army and the city of the local world's player.
class TutorialStartTest : public StateTest {
 protected:
  TutorialStartTest() { TutorialStart::CanLead = true; }

  // Each call replaces the stored definition for ArkTutorial, so no prerequisite carries over from
  // one case to the next.
  static bool MayStart(Server::FTUETutorialDefinition definition) {
    definition.type = FTUETypes::ArkTutorial;
    GameDefinitions::FTUETutorialDefinitions.Set(
        definition.type, New<FTUETutorialDefinition>(std::move(definition)));
    return TutorialStart::ValidateFTUEType(FTUETypes::ArkTutorial);
  }
};

TEST_F(TutorialStartTest, AsksForWhatTheTutorialShows) {
  using enum FTUEPrerequisites;
  struct Case {
    Server::FTUETutorialDefinition tutorial;
    bool mayStart;
  };
  // Cases come in pairs where they can: a Castle at level 1 passes while level 99 fails, and a
  // Castle is found while a Monument is not.
  const Case cases[] = {
      {{}, true},
      {{.prerequisites = {ArkDocked}}, true},  // the server sees to that
      {{.prerequisites = {UnitNotMoving, TroopsNotReinforcing}}, true},
      {{.squadIndex = 9, .prerequisites = {UnitNotMoving}}, false},
      {{.prerequisites = {FTUEPrerequisites::Entity}, .entity = Entities::Castle}, true},
      {{.prerequisites = {FTUEPrerequisites::Entity}, .entity = Entities::Monument}, false},
      {{.prerequisites = {EntityLevel}, .entity = Entities::Castle, .entityLevel = 1}, true},
      {{.prerequisites = {EntityLevel}, .entity = Entities::Castle, .entityLevel = 99}, false},
      {{.prerequisites = {EntityMissing}, .entity = Entities::Castle}, false},
      {{.prerequisites = {HasCommanderAssigned, TroopsNotProducing}}, true},
      {{.prerequisites = {RemainingReignLTOET}, .intValue = -1'000'000}, false},
      {{.statPoints = 1}, false},  // of which card?
  };
  for (std::size_t i = 0; i < std::size(cases); ++i) {
    EXPECT_EQ(MayStart(cases[i].tutorial), cases[i].mayStart) << "case " << i;
  }
  PushMe([](Server::Player& me) { me.ftueTypesCompleted.push_back(FTUETypes::ArkTutorial); });
  // The empty definition passed as the first case, so only the completed tutorial can be the
  // reason for this refusal.
  EXPECT_FALSE(MayStart({}));
}

TEST_F(TutorialStartTest, WhatBelongsToATutorialGoesWithIt) {
  WriteContent("scenes/hint.json", R"({"objects": [
    {"name": "hint", "components": {"FTUETutorialValidity": {"validTutorial": "Intro"}}},
    {"name": "later", "components": {"FTUETutorialValidity": {"validTutorial": "OnRails"}}}]})");
  EXPECT_EQ(Load("hint"), "");
  const std::size_t before = Scenes::Find("hint")->Roots().size();
  TutorialStart::OnTutorialComplete(FTUETypes::Intro);
  Frames(1);
  // Only the object tied to Intro goes; the one tied to OnRails stays, hence exactly one root
  // fewer.
  EXPECT_EQ(Scenes::Find("hint")->Roots().size(), before - 1);
}

}  // namespace
