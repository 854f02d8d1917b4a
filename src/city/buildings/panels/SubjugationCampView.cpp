/*
 * Works out whether the player may strike at his own occupied city, and opens the squad selection
 * for it. Refresh fills the bindings from player, city and server time; ShowAttack requests the
 * city's tile, and OnTileListResponse turns the answer into the dialog. AttackNetworkBusy links
 * the two: it is set with the request, marks the answer as awaited and falls with the
 * acknowledgement.
 */
#include "city/buildings/panels/SubjugationCampView.h"

#include <algorithm>

#include "enums/GuiPageIdentifier.h"
#include "enums/Tasks.h"
#include "model/alliance/Subjugator.h"
#include "model/bases/BaseState.h"
#include "model/map/Tile.h"
#include "model/player/PlayerState.h"
#include "model/squads/SquadSelectDialogParameters.h"
#include "net/GameServer4X.h"
#include "net/ServerTime.h"
#include "protocol/Map.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(SubjugationCampView, Attackable, AttackNetworkBusy, SelfProtectionExpired,
        ProtectionTimeEnd, CityTileFieldHP, CityTileTotalFieldHP, ShowAttack)

bool SubjugationCampView::CanFreeCity() {
  // Needs a subjugator with an id and a protection time that is over; at the very instant it ends,
  // the attack is already allowed.
  const Ref<Player>& me = PlayerState::me;
  return me && me->Subjugator && !me->Subjugator->Id.empty() &&
         ServerTime::CurrentTime() >= me->SubjugationSelfProtectionEndTime;
}

void SubjugationCampView::OnEnable() {
  AdditionalBuildingInfoView::OnEnable();
  Listen(GameServer4X::_onCityUpdate, &SubjugationCampView::Refresh);
  Listen(GameServer4X::_tileListResponse, &SubjugationCampView::OnTileListResponse);
}

void SubjugationCampView::Refresh() {
  AdditionalBuildingInfoView::Refresh();
  if (!PlayerState::me) return;
  ProtectionTimeEnd = PlayerState::me->SubjugationSelfProtectionEndTime;
  SelfProtectionExpired = ServerTime::CurrentTime() >= *ProtectionTimeEnd;
  // Unlike SelfProtectionExpired, this also needs a subjugator.
  Attackable = CanFreeCity();

  const Ref<Base>& city = BaseState::Instance->City();
  const std::optional<CityInfo>& info = BaseState::Instance->CityInfo();
  // Without city data the field's hit points keep their last values.
  if (!city || !info) return;
  const Tile::HitPoints field =
      Tile::GenerateFieldHP(info->CityHP, info->LastCityHPUpdateTime, city->Type,
                            city->UpgradeLevel, info->CityFieldHPBoost);
  CityTileFieldHP = field.now;
  CityTileTotalFieldHP = field.total;
}

void SubjugationCampView::ShowAttack() {
  const Ref<Base>& city = BaseState::Instance->City();
  // A second call while the request is under way sends nothing.
  if (AttackNetworkBusy || !city) return;
  AttackNetworkBusy = true;
  const IntVector2 place = IntVector2::FromVector2(city->Location);
  // The answer comes before the acknowledgement.
  GameServer4X::Send(Server::TileListRequest{.coordinates = {{place.x, place.y}}},
                     {this, [this] { AttackNetworkBusy = false; }});
}

void SubjugationCampView::OnTileListResponse(const Server::TileListResponse& response) {
  // Tile lists asked for elsewhere can arrive here too, so one counts only while this view waits.
  if (!AttackNetworkBusy || !Attackable || !response.mapRegion) return;
  const IntVector2 place = IntVector2::FromVector2(BaseState::Instance->City()->Location);
  const auto& tiles = response.mapRegion->fullTiles;
  // The region may hold other tiles; the position picks the city's.
  const auto own = std::ranges::find_if(tiles, [&](const Server::TileData& tile) {
    return tile.position && tile.position->x == place.x && tile.position->y == place.y;
  });
  if (own == tiles.end()) return;  // somebody else has asked, too
  DialogSystem::EnqueuePage(
      {GuiPageIdentifier::s_dialog_squad_selection,
       SquadSelectDialogParameters{.TaskType = Tasks::Attack,
                                   .TileData = cityTile_.AddTile(*own, *response.mapRegion)}});
}
