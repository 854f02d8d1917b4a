/*
 * Tests the choice of two bases between which squads can go, and the checks before two squads
 * change places. A UnitTransfer starts from one base, offers the partners in OtherBases and keeps
 * the chosen one in ToBase; after a base has changed, Refresh brings list and choice up to date.
 * SwapSquads is static and independent of that choice: it looks at two squads and either sends the
 * request or returns false.
 */
#include "model/squads/UnitTransfer.h"

#include "engine/language/CRCUtils.h"
#include "enums/ArkStates.h"
#include "enums/Entities.h"
#include "enums/SquadGridTypes.h"
#include "enums/SquadStates.h"
#include "model/StateTest.h"
#include "model/bases/BaseState.h"
#include "model/squads/SquadState.h"
#include "protocol/Bases.h"
#include "protocol/Cards.h"
#include "protocol/Squads.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"

namespace {

using testing::ElementsAre;

class UnitTransferTest : public StateTest {
 protected:
  static Ref<Base> At(const std::string& id) { return BaseState::Instance->GetBase(id); }
  // Pushes a whole record, so the same call adds an ark that isn't there yet and changes the state
  // of one that is.
  void PushArk(const std::string& id, ArkStates state) {
    server.Push(Server::UpdateBaseStates{
        .bases = {{.baseId = id, .baseType = Entities::Ark, .state = state, .playerId = "1"}}});
  }
  static std::vector<std::string> Others(const UnitTransfer& transfer) {
    std::vector<std::string> ids;
    for (const Ref<Base>& base : transfer.OtherBases) ids.push_back(base->ServerId);
    return ids;
  }
};

TEST_F(UnitTransferTest, GoesBetweenTheCityAndItsDockedArks) {
  UnitTransfer transfer(At("b1"));
  EXPECT_THAT(Others(transfer), ElementsAre("b3")) << "the other ark is away";
  // Counts from 1, as a player would read it; 0 is left for having no partner.
  EXPECT_EQ(transfer.ToBaseIndex(), 1);
  PushArk("b4", ArkStates::Docked);
  PushArk("b5", ArkStates::Docked);
  transfer.Refresh();
  EXPECT_THAT(Others(transfer), ElementsAre("b3", "b4", "b5"));

  // Choose counts from 0, unlike ToBaseIndex, so this is "b5", the last of three. One step on
  // leads round to "b3", and one step back to "b5" again.
  transfer.Choose(2);
  transfer.Step(1);
  EXPECT_EQ(transfer.ToBase, At("b3"));
  transfer.Step(-1);
  EXPECT_EQ(transfer.ToBase, At("b5"));
  PushArk("b4", ArkStates::Landed);
  transfer.Refresh();
  EXPECT_EQ(transfer.ToBase, At("b5")) << "the choice stays";
  // With "b4" gone from the list the same ark moves from third to second place. The choice is kept
  // by base, not by position.
  EXPECT_EQ(transfer.ToBaseIndex(), 2);
  PushArk("b5", ArkStates::Landed);
  transfer.Refresh();
  // The chosen ark itself is gone now, so the choice falls back to one that is left.
  EXPECT_EQ(transfer.ToBase, At("b3"));

  UnitTransfer fromArk(At("b3"));
  // An ark that sets off can't be the start of a transfer either. Refresh clears FromBase, and a
  // step through the empty list has to leave ToBase empty instead of reaching into it.
  PushArk("b3", ArkStates::Deploying);
  fromArk.Refresh();
  EXPECT_FALSE(fromArk.FromBase);
  EXPECT_EQ(fromArk.ToBaseIndex(), 0);
  fromArk.Step(1);
  EXPECT_FALSE(fromArk.ToBase);
}

TEST_F(UnitTransferTest, TellsWhyTwoCannotChangePlaces) {
  using enum SquadStates;
  // 1048576 troops in one card, far more than a base can take in. The squad "huge" below carries
  // it.
  server.Push(Server::UpdateInventoryState{
      .cardsAdded = {
          {.id = "m2", .cardId = CRCUtils::GenerateInt("HeathStag"), .statTroopCount = 1 << 20}}});
  // Each squad but "here" has one thing against it: under way, in a base that doesn't exist, or
  // too large. The reset removes the army of the local world.
  server.Push(Server::UpdateSquadStates{
      .squads = {{.squadId = "here", .baseId = "b1", .state = Idle},
                 {.squadId = "away", .baseId = "b3", .state = Deploying},
                 {.squadId = "lost", .baseId = "gone", .state = Idle},
                 {.squadId = "huge",
                  .cards = {{.squadGridType = SquadGridTypes::FrontTop, .inventoryId = "m2"}},
                  .baseId = "b3",
                  .state = Idle}},
      .reset = true});
  const auto& squads = SquadState::Instance->Squads;
  using enum Strings;
  for (const auto& [id, reason] : {std::pair("away", SQUAD_SWAP_ILLEGAL_NOT_IDLE_BODY),
                                   std::pair("lost", SQUAD_SWAP_ILLEGAL_NO_BASE_BODY),
                                   std::pair("huge", SQUAD_SWAP_ILLEGAL_TROOPS_EXCEED_MAX_BODY)}) {
    // Tried both ways round, because the fault can lie with either squad and the reason has to be
    // the same.
    for (const bool isFirst : {true, false}) {
      const Ref<Squad> one = squads[isFirst ? id : "here"], other = squads[isFirst ? "here" : id];
      EXPECT_FALSE(UnitTransfer::SwapSquads(one, other));
      // The newest page is the last one. Dialogs of earlier rounds are still open below it.
      const GuiPageData shown = DialogSystem::GetAllPageDatas().back();
      EXPECT_EQ(shown.parameters.As<GeneralInfoDialogParameters>()->infoText.ToString(),
                StringTable::GetString(reason));
    }
  }
}

TEST_F(UnitTransferTest, OnlySquadsAtHomeChangePlaces) {
  using enum SquadStates;
  server.Push(
      Server::UpdateSquadStates{.squads = {{.squadId = "here", .baseId = "b1", .state = Idle},
                                           {.squadId = "there", .baseId = "b3", .state = Idle},
                                           {.squadId = "away", .baseId = "b3", .state = Deploying}},
                                .reset = true});
  const auto& squads = SquadState::Instance->Squads;
  EXPECT_FALSE(UnitTransfer::SwapSquads(squads["here"], squads["away"]));
  // A squad can't change places with itself, even when it is at home.
  EXPECT_FALSE(UnitTransfer::SwapSquads(squads["here"], squads["here"]));
  EXPECT_TRUE(UnitTransfer::SwapSquads(squads["here"], squads["there"]));
  // The first swap request that the server finds is the one for "here" and "there", so the refused
  // calls before it sent nothing.
  const auto request = server.Next<Server::RequestSwapSquads>();
  EXPECT_EQ(request.firstSquadId, "here");
  EXPECT_EQ(request.secondSquadId, "there");
}

}  // namespace
