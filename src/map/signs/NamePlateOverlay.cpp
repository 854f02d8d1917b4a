/*
 * Fills the name plate over a tile, either with the player who owns it or with the objective that
 * stands there. FaceOf makes that choice for both IsMeantFor and Refresh, so the two agree.
 * ShowOwner and ShowObjective set the same fields, because one plate can change from one face to
 * the other; a field added to one has to be set in the other too. Both also set player_, which
 * GoToOwnerPlayerProfile uses later.
 */
#include "map/signs/NamePlateOverlay.h"

#include "definitions/AllianceDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "enums/Entities.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/ImageTypes.h"
#include "enums/TileStates.h"
#include "map/camera/MapCamera.h"
#include "map/land/MapView.h"
#include "map/land/TileSelection.h"
#include "model/alliance/AllianceState.h"
#include "model/bases/ArkInfoDialogParameters.h"
#include "model/bases/BaseState.h"
#include "model/player/Player.h"
#include "model/player/PlayerState.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(NamePlateOverlay, Name, IsPlayer, Level, HasLevel, Holder, HasHolder, HolderColour,
        MemberLevelIcon, RaceRestriction, ShowConqueror, HasProfile, GoToOwnerPlayerProfile)

namespace {

enum class Face { None, Owner, Objective };

bool IsSelected(const Tile& tile) {
  const Ref<Tile>& selected = MapView::Instance->selection->Selected();
  // Compared by index, so a different Tile object for the same cell still counts as selected.
  return selected && selected->Index() == tile.Index();
}

Face FaceOf(const Tile& tile) {
  const Face owner = tile.PlayerId.empty() ? Face::None : Face::Owner;
  const Entities building = tile.BuildingType;
  // Objectives show their own face whether held or not. Only a held tower changes to its owner's
  // face, and only while it is selected.
  if (Base::ShowObjectiveNamePlates(building)) {
    const bool isHeldTower = Base::IsTowerObjective(building) && owner == Face::Owner;
    return isHeldTower && IsSelected(tile) ? Face::Owner : Face::Objective;
  }
  const bool isKnownByOwner = Base::ShowLandOwnerNamePlates(building) || building == Entities::Ark;
  // Held land of other kinds shows its owner only while selected; the listed buildings and arks
  // show him at all times. Land without an owner stays at None even when selected.
  return isKnownByOwner || IsSelected(tile) ? owner : Face::None;
}

std::int32_t IconOfRace(MonsterTypes race) {
  const Ref<MonsterTypeDefinition> definition = GameDefinitions::MonsterTypes[race];
  return definition ? definition->Images[ImageTypes::Icon] : 0;
}

}  // namespace

bool NamePlateOverlay::IsMeantFor(const ::Tile& tile) const { return FaceOf(tile) != Face::None; }

std::int32_t NamePlateOverlay::IconOfRole(const Player& player) {
  const Ref<AllianceData> alliance = player.Alliance();
  if (!alliance) return 0;
  const AllianceMemberLevels role =
      player.AllianceMemberLevel != AllianceMemberLevels()
          ? player.AllianceMemberLevel
          : AllianceData::GetAllianceMemberLevel(alliance, player.PlayerId);
  const Ref<AllianceMemberLevelDefinition> definition = GameDefinitions::AllianceMemberLevels[role];
  return definition ? definition->Images[ImageTypes::Icon] : 0;
}

void NamePlateOverlay::OnEnable() {
  TileOverlay::OnEnable();
  // Players whom nobody knew have a name as soon as the server has told of them.
  Listen(PlayerState::_onPlayersUpdated, &NamePlateOverlay::RefreshTile);
  Listen(AllianceState::OnAllianceUpdated, &NamePlateOverlay::RefreshTile);
  Listen(AllianceState::OnMemberListUpdated, &NamePlateOverlay::RefreshTile);
  Listen(BaseState::_onUpdateBaseStates, &NamePlateOverlay::RefreshTile);
}

void NamePlateOverlay::Refresh() {
  // None would count as the owner's face here, since only Objective is told apart.
  IsPlayer = FaceOf(Tile()) != Face::Objective;
  IsPlayer ? ShowOwner() : ShowObjective();
  // These two follow from what the chosen method has just set, so they must come after it.
  HasHolder = !Holder->empty();
  HasProfile = !player_.empty();
}

void NamePlateOverlay::ShowOwner() {
  player_ = Tile().PlayerId;
  const Ref<Player> owner = PlayerState::GetPlayer(player_, true);
  const Ref<AllianceData> alliance = owner ? owner->Alliance() : nullptr;
  // A player not yet known leaves the name empty until _onPlayersUpdated refreshes the plate.
  Name = owner ? owner->Name() : "";
  Level = Tile().BuildingLevel;
  // An ark or a merely selected tile shows no level, though Level itself is set.
  HasLevel = Base::ShowLandOwnerNamePlates(Tile().BuildingType) && Level > 0;
  Holder = alliance ? alliance->AllianceName : "";
  HolderColour = Colour();
  MemberLevelIcon.SetCRC(owner ? IconOfRole(*owner) : 0);
  RaceRestriction.SetCRC(0);
  ShowConqueror = owner && owner->IsSubjugated();
}

void NamePlateOverlay::ShowObjective() {
  const Ref<Base> base = Tile().FindTileBase();
  const bool isHeld = base && !base->PlayerId.empty();
  // Stays empty unless the base itself is held, and then the plate offers no profile, even if the
  // tile names a player.
  player_ = isHeld ? base->PlayerId : "";
  // Without a held base, the tile's own player still decides the colour of the side.
  const std::string& holderId = isHeld ? base->PlayerId : Tile().PlayerId;
  const Ref<Player> holder = PlayerState::GetPlayer(holderId, true);
  Name = base ? base->GetName(false) : "";
  Level = base ? base->UpgradeLevel : 1;
  HasLevel = Level > 0;
  // A holder known only from the tile is named on towers alone. On other objectives he gives the
  // plate its colour but not his name.
  const bool isNamed = isHeld || Base::IsTowerObjective(Tile().BuildingType);
  Holder = isNamed && holder ? holder->Name() : "";
  const Ref<TileStateDefinition>& side =
      GameDefinitions::TileStates[::Tile::CalculateTileRelationshipToLocal(holderId)];
  HolderColour = side ? side->color : Colour();
  MemberLevelIcon.SetCRC(0);
  RaceRestriction.SetCRC(base ? IconOfRace(base->RaceRestriction) : 0);
  ShowConqueror = false;
}

void NamePlateOverlay::GoToOwnerPlayerProfile() {
  if (MapView::Instance->BookmarkPreview() || player_.empty()) return;
  const Ref<Base> own = Tile().GetDetailedBaseData();
  // An ark leads to its own dialog; all else, also a tile without base data, leads to the player's
  // profile.
  if (!own || !own->IsArk()) return PlayerState::Instance->ShowPlayerProfile(player_, false);
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_ark_info, ArkInfoDialogParameters{.Ark = own}});
}
