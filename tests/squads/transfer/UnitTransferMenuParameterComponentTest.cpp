/*
 * Checks that the button has page parameters only while its entity is a dock where a base lies,
 * and that they then name that base.
 */
#include "squads/transfer/UnitTransferMenuParameterComponent.h"

#include "enums/Entities.h"
#include "model/StateTest.h"
#include "model/bases/BaseState.h"
#include "model/squads/UnitTransfer.h"
#include "protocol/Bases.h"

namespace {

using UnitTransferMenuParameterComponentTest = StateTest;

TEST_F(UnitTransferMenuParameterComponentTest, ADockLeadsToTheArkThatLiesThere) {
  auto& button = SceneObject::New("button").Add<UnitTransferMenuParameterComponent>();
  EXPECT_FALSE(button.PageParameters());
  // Each entity made here has the id "dock". The city at the end therefore still matches the ark's
  // entityId, and only its type makes the parameters empty.
  const auto entity = [](Entities type) {
    return New<Entity>(Server::Entity{.id = "dock", .type = type});
  };
  button.DockEntity = entity(Entities::Dock);
  EXPECT_FALSE(button.PageParameters()) << "nothing lies there";
  server.Push(Server::UpdateBaseStates{
      .bases = {{.baseId = "b9", .baseType = Entities::Ark, .entityId = "dock", .playerId = "1"}}});
  const GuiPageParameters parameters = button.PageParameters();
  ASSERT_TRUE(parameters);
  EXPECT_EQ(parameters.As<UnitTransferMenuParameters>()->squadBase->ServerId, "b9");
  button.DockEntity = entity(Entities::City);
  EXPECT_FALSE(button.PageParameters());
}

}  // namespace
