/*
 * Keeps the bound values, the building picture and the place of one ark in step with its
 * ArkMapMovement. Refresh reads the movement into the values and has the nameplate and the picture
 * follow; news of players repeats all of it, news of alliances the nameplate alone. The position
 * is read from the movement in each late update, apart from Refresh.
 */
#include "map/marches/ArkMovementView.h"

#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "enums/ArkStates.h"
#include "enums/Entities.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/TileStates.h"
#include "map/signs/NamePlateOverlay.h"
#include "model/alliance/AllianceState.h"
#include "model/bases/ArkInfoDialogParameters.h"
#include "model/bases/BaseState.h"
#include "model/map/Tile.h"
#include "model/player/Player.h"
#include "model/player/PlayerState.h"
#include "ui/pages/DialogSystem.h"
#include "views/tiles/TilePool.h"

MEMBERS(ArkMovementView, IsLocalPlayer, UpgradeLevel, State, Colour, PlayerName, AllianceName,
        IsInAlliance, ShowConqueror, MemberLevelIcon, ShowInfoDialog)

void ArkMovementView::OnEnable() {
  ItemView::OnEnable();
  Listen(PlayerState::_onPlayersUpdated, &ArkMovementView::Refresh);
  Listen(AllianceState::OnAllianceUpdated, &ArkMovementView::SetupNameplate);
  Listen(AllianceState::OnMemberListUpdated, &ArkMovementView::SetupNameplate);
}

void ArkMovementView::Refresh() {
  ItemView::Refresh();
  if (!Item()) return;
  SetupNameplate();
  const ArkMapMovement& movement = *Item();
  IsLocalPlayer = PlayerState::IsMe(movement.OwnerId);
  UpgradeLevel = movement.Level;
  State = movement.State;
  const Ref<TileStateDefinition>& side =
      GameDefinitions::TileStates[Tile::CalculateTileRelationshipToLocal(movement.OwnerId)];
  constexpr float kLighter = 0.2f;
  Colour = ::Colour::Lerp(side ? side->color : ::Colour(), {}, kLighter);
  ShowPicture();
}

/// As it stands on a tile.
void ArkMovementView::ShowPicture() {
  // Refresh may come here often, so the picture is changed only with the level. picture_ is tested
  // too, since shownLevel_ starts at 0 and could match before anything was fetched.
  if (picture_ && shownLevel_ == UpgradeLevel) return;
  TilePool& pool = *TilePool::Instance;
  // The old picture goes back to the pool before its handle is overwritten below, or it would be
  // left standing with the new one.
  if (picture_) pool.GiveBackWhole(*picture_);
  shownLevel_ = UpgradeLevel;
  picture_ = pool.GetMapBuilding(Entities::Ark, shownLevel_, 0, false, GetTransform(), true,
                                 TilePool::Parts::Standing);
}

/// Of an owner who is not known yet, as soon as the server has told of him.
void ArkMovementView::SetupNameplate() {
  // Without an owner the names become empty, the flags false and the icon 0, so that nothing of an
  // earlier owner stays.
  const Ref<Player> owner = Item() ? PlayerState::GetPlayer(Item()->OwnerId, true) : nullptr;
  const Ref<AllianceData> alliance = owner ? owner->Alliance() : nullptr;
  PlayerName = owner ? owner->Name() : "";
  IsInAlliance = bool(alliance);
  AllianceName = alliance ? alliance->AllianceName : "";
  ShowConqueror = owner && owner->IsSubjugated();
  MemberLevelIcon.SetCRC(owner ? NamePlateOverlay::IconOfRole(*owner) : 0);
}

void ArkMovementView::OnLateUpdate() {
  if (!Item()) return;
  const Vector2 cell = Item()->CurrentPosition();
  GetTransform().SetLocalPosition(Grid::GridReferenceToPosition(cell.x, cell.y));
}

void ArkMovementView::ShowInfoDialog() {
  if (!Item()) return;
  // Another's ark leads to the profile of its owner. For the player's own, nothing opens when no
  // base is found under its ArkId.
  if (!IsLocalPlayer) return PlayerState::Instance->ShowPlayerProfile(Item()->OwnerId, false);
  if (const Ref<Base> ark = BaseState::Instance->GetBase(Item()->ArkId)) {
    DialogSystem::ShowPage(
        {GuiPageIdentifier::s_dialog_ark_info, ArkInfoDialogParameters{.Ark = ark}});
  }
}
