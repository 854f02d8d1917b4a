/*
 * Checks what stands between the wish to attack a tile and the attack itself. TileAttack either
 * calls its attack at once or opens a dialog that refuses, asks or warns. Begin() starts from an
 * empty dialog system and gives the page that came up, and Confirm() accepts it, which may lead to
 * the next question. The tests change the tile, the player and the squads between such rounds.
 */
#include "squads/selection/TileAttack.h"

#include "enums/BaseSubTypes.h"
#include "enums/Entities.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/TileStates.h"
#include "model/alliance/AllianceState.h"
#include "model/alliance/Subjugator.h"
#include "model/cards/ArmyTest.h"
#include "model/map/MapData.h"
#include "protocol/Conquest.h"
#include "protocol/Map.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "views/squads/AscensionWarningDialog.h"

namespace {

class TileAttackTest : public ArmyTest {
 protected:
  using Page = GuiPageIdentifier;

  TileAttackTest() {
    attack.tile = New<Tile>(70, 70, nullptr);
    attack.attack = {kNoOwner, [this] { ++attacks; }};
  }
  // Read through the attack each time, so it follows when a test sets another tile.
  Tile& tile() { return *attack.tile; }
  /// The dialog that stands in the way; None where there is none.
  Page Begin() {
    // Pages and counter of the round before must go first, or they would be taken for the result
    // of this one.
    DialogSystem::CloseAllPages(true);
    attacks = 0;
    attack.Begin();
    const std::vector<GuiPageData> asked = DialogSystem::GetAllPageDatas();
    return asked.empty() ? Page::None : asked.back().identifier;
  }
  static void Confirm() {
    // Copied before the pages are closed. The action comes last, because it may open the next
    // question, which the closing would remove.
    const GuiPageData question = DialogSystem::GetAllPageDatas().back();
    DialogSystem::CloseAllPages(true);
    question.parameters.As<ConfirmationDialogParameters>()->okAction();
  }

  TileAttack attack;
  int attacks = 0;
};

TEST_F(TileAttackTest, SomeCantBeMade) {
  EXPECT_EQ(Begin(), Page::None);
  EXPECT_EQ(attacks, 1);
  Me().AllianceId.clear();
  tile().BuildingType = Entities::RaidBoss;
  EXPECT_EQ(Begin(), Page::s_dialog_alliance_required);

  tile().BuildingType = Entities::City;
  tile().PlayerId = Me().PlayerId;
  EXPECT_EQ(Begin(), Page::None);
  // The protection still lasts a second, which stops the attack on the player's own city but not
  // on that of player 2.
  Me().SubjugationSelfProtectionEndTime = ServerTime::CurrentTime() + TimeSpan::FromSeconds(1);
  EXPECT_EQ(Begin(), Page::s_dialog_general_info);
  EXPECT_EQ(attacks, 0);
  tile().PlayerId = "2";
  EXPECT_EQ(Begin(), Page::None);
  Me().Subjugator = New<Subjugator>(Server::Subjugator());
  EXPECT_EQ(Begin(), Page::s_dialog_general_info);
  // A subjugated player was just kept from the city; the same tile without a building is open to
  // him.
  tile().BuildingType = Entities::None;
  EXPECT_EQ(Begin(), Page::None);
}

TEST_F(TileAttackTest, OfOthersThePlayerIsWarned) {
  Me().IsUnderNewPlayerProtection = true;
  attack.warning = "It rains.";
  EXPECT_EQ(Begin(), Page::s_dialog_confirmation) << "of the rain";
  Confirm();
  EXPECT_EQ(attacks, 1);
  tile().PlayerId = "another";
  EXPECT_EQ(Begin(), Page::s_dialog_confirmation) << "of his protection";
  // Two reasons give two questions, one after the other: the first yes leads from the protection
  // to the rain, and only the second one starts the attack.
  Confirm();
  EXPECT_EQ(attacks, 0);
  Confirm();
  EXPECT_EQ(attacks, 1);

  // What has appeared on the land belongs to nobody.
  tile().BuildingType = Entities::Horde;
  EXPECT_FALSE(TileAttack::IsOnLandOnly(tile()) || TileAttack::EndsProtection(tile()));
}

TEST_F(TileAttackTest, AscensionTowersAskForMore) {
  MapData::RequestCurrentMapView(44, 25);
  // The land around the tower has to be loaded before its neighbours can count. The tile at 70, 70
  // further down has no such neighbour.
  ASSERT_TRUE(Until([] { return bool(MapData::MainTileContainer().GetTile(43, 25)); }));
  Server::BaseTileData tower{.baseId = "tower", .baseType = Entities::DebrisTower};
  tower.raceRestriction = kBog;
  attack.tile = New<Tile>(43, 25, nullptr);  // beside the player's land
  tile().BuildingType = Entities::DebrisTower;
  tile().TileBase = New<const Server::BaseTileData>(tower);
  tile().AttackMinAllianceLevel = 1;
  Own(Card("toad", kToad));
  Own(Card("wolf", kWolf));
  const auto squadOf = [this](const std::string& card) {
    return Own(Server::Squad{.squadId = card, .cards = {{SquadGridTypes::FrontTop, card}}});
  };
  attack.squads = {squadOf("toad")};
  AscensionWarningDialogParameters asked = attack.TowerRequirements();
  EXPECT_TRUE(asked.adjacentToLinkableLand && asked.meetsRaceRestriction && !asked.isDormant);
  // The other requirements are met here, so the whole depends on the alliance level alone.
  EXPECT_EQ(asked.AreMet(), asked.meetsAllianceLevel);
  // The toad meets the restriction to kBog, the wolf does not, and one such squad is enough to
  // fail. With no squad at all it is not met either.
  attack.squads.push_back(squadOf("wolf"));
  EXPECT_FALSE(attack.TowerRequirements().meetsRaceRestriction);
  EXPECT_EQ(Begin(), Page::s_dialog_ascension_warning);
  attack.squads.clear();
  EXPECT_FALSE(attack.TowerRequirements().meetsRaceRestriction);
  tile().AttackMinAllianceLevel = 1000;
  EXPECT_FALSE(attack.TowerRequirements().meetsAllianceLevel);
  attack.tile = New<Tile>(70, 70, nullptr);
  EXPECT_FALSE(attack.TowerRequirements().adjacentToLinkableLand);
}

}  // namespace
