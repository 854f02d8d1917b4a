/*
 * Tracks where arks are being deployed and which ones are moving on the map, both by ark id, and
 * sends the player's orders to them. Server updates replace or remove entries, OnUpdate drops
 * movements whose time is over, and an event after each tells the views. Orders change nothing in
 * these lists; their effect comes back with later updates. An order that is still open for an ark
 * blocks another of the same kind for it.
 */
#include "model/bases/ArkMapState.h"

#include "core/math/VectorExtensions.h"
#include "engine/objects/Members.h"
#include "enums/ArkStates.h"
#include "enums/Entities.h"
#include "model/bases/BaseState.h"
#include "model/map/Tile.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "net/ServerTime.h"
#include "protocol/Bases.h"
#include "protocol/Map.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(ArkMapState)

Global<Event<>> ArkMapState::DeploymentStateChanged;
Global<Event<>> ArkMapState::MovementStateChanged;

namespace {

/// So long an ark that has arrived stays on the map, for the server to tell what follows.
constexpr double kStaysForSeconds = 5;

/// Where a response says which arks move: one chunk from its corner, however large it is.
bool IsInFirstChunk(Vector2 position, const Server::MapDataRegion& region) {
  // Tiles are centred on whole coordinates, so the region begins half a tile before its corner.
  // With xMin 10 and a chunk size of 8, x counts from 9.5 up to, but not including, 17.5.
  const Vector2 offset = position - Vector2{float(region.xMin) - 0.5f, float(region.yMin) - 0.5f};
  const auto size = float(Grid::ChunkSize());
  return offset.x >= 0 && offset.x < size && offset.y >= 0 && offset.y < size;
}

bool EndsAtPlayersCity(const ArkMapMovement& movement) {
  const Ref<Base> city = BaseState::Instance ? BaseState::Instance->City() : nullptr;
  return !movement.Clamped && city &&
         VectorExtensions::Approximately(movement.EndLocation, city->Location);
}

/// A login may bring another one in its place before that.
AckHandler UnlessObeyed(const Base& asked) {
  // The state before is read when the handler is made, so this must be called before the order can
  // take effect. The order counts as obeyed once the ark with this id is in a different state.
  return RefusalMessage::Unless({kNoOwner, [id = asked.ServerId, before = asked.ArkState()] {
                                   const Ref<Base> now = BaseState::Instance->GetBase(id);
                                   return now && now->ArkState() != before;
                                 }});
}

}  // namespace

void ArkMapState::OnEnable() {
  Listen(GameServer4X::_onArkDeploymentInfoReceived, &ArkMapState::DeploymentReceived);
  Listen(GameServer4X::_regionResponse, &ArkMapState::RegionResponseReceived);
}

void ArkMapState::ResetState() {
  Deployments.Clear();
  DeploymentStateChanged();
  Movements.Clear();
  MovementStateChanged();
}

void ArkMapState::DeploymentReceived(const Server::UpdateArkDeployment& update) {
  bool hasChanged = false;
  for (const Server::ArkDeploymentInfo& record : update.deployments) {
    // The old entry goes in any case, so a record that lacks a location serves to end a
    // deployment. It counts as a change only if there was an entry to remove.
    hasChanged |= Deployments.Remove(record.arkId.value_or(""));
    // The constructor of ArkDeploymentInfo dereferences both locations, so this check has to stay
    // before it.
    if (!record.startLocation || !record.endLocation) continue;
    Deployments[record.arkId.value_or("")] = New<ArkDeploymentInfo>(record);
    hasChanged = true;
  }
  if (hasChanged) DeploymentStateChanged();
}

void ArkMapState::RegionResponseReceived(const Server::RegionResponse& response) {
  // Must run before the new records are added, or it would remove those that have just come for
  // the same region.
  if (response.mapRegion) ForgetOutdated(response);
  for (const Server::ArkMapMovement& record : response.arks) Add(record);
  MovementStateChanged();
}

void ArkMapState::ForgetOutdated(const Server::RegionResponse& response) {
  const Server::MapDataRegion& region = *response.mapRegion;
  if (!response.isBroadcast) {  // an answer lists all that move there
    for (const auto& [id, movement] : Movements) {
      // Goes by where the ark is now, not by where it started or will end. The id is copied
      // because it belongs to the entry being removed.
      if (IsInFirstChunk(movement->CurrentPosition(), region)) Movements.Remove(std::string(id));
    }
  }
  for (const Server::TileData& tile : region.fullTiles) {  // those that stand are drawn as tiles
    const Server::BaseTileData* base = TileDataExtensions::GetFilteredBase(tile);
    if (base && base->baseType == Entities::Ark) Movements.Remove(base->baseId.value_or(""));
  }
}

void ArkMapState::Add(const Server::ArkMapMovement& record) {
  const Ref<ArkMapMovement> movement = New<ArkMapMovement>(record);
  // An ark that arrives at 12:00:00 stays until 12:00:05, but one that ends at the player's own
  // city goes at 12:00:00.
  const double grace = EndsAtPlayersCity(*movement) ? 0 : kStaysForSeconds;
  movement->RemovalTime = movement->EndTime + TimeSpan::FromSeconds(grace);
  // A newer record for the same ark takes the place of the former one, along with its removal
  // time.
  Movements[record.arkId] = movement;
}

void ArkMapState::OnUpdate() {
  const DateTime now = ServerTime::CurrentTime();
  bool hasChanged = false;
  for (const auto& [id, movement] : Movements) {
    if (movement->RemovalTime > now) continue;
    Movements.Remove(std::string(id));
    hasChanged = true;
  }
  if (hasChanged) MovementStateChanged();
}

void ArkMapState::RequestArkQuickReturn(Base& ark, Callback<void()> onRequest) {
  const auto order = PlayerOrder::Of<Server::RequestArkQuickReturn>(ark.ServerId);
  // Only an ark on its way back can be hurried. In all other cases nothing is sent and onRequest
  // is not called.
  if (!ark.IsArk() || ark.arkState != ArkStates::Returning || order.IsOpen()) return;
  SetStatus(StateStatus::Requesting);
  onRequest();
  GameServer4X::Send(
      Server::RequestArkQuickReturn{.arkId = ark.ServerId},
      order.UntilAnswered(ark, {this, [this, told = UnlessObeyed(ark)](int id, int status) {
                                  // Runs whatever the status is, so that a refusal does not leave
                                  // the state at Requesting.
                                  SetStatus(StateStatus::Idle);
                                  told(id, status);
                                }}));
}

void ArkMapState::RequestDeployArk(Base& ark, Vector2 destination,
                                   const Callback<void()>& deployed) {
  const auto order = PlayerOrder::Of<Server::RequestDeployArk>(ark.ServerId);
  if (order.IsOpen()) return;
  const IntVector2 to = IntVector2::FromVector2(destination);
  GameServer4X::Send(
      Server::RequestDeployArk{.arkId = ark.ServerId, .location = Server::Coord{to.x, to.y}},
      order.UntilAnswered(ark, {this, [deployed, told = UnlessObeyed(ark)](int id, int status) {
                                  // The refusal check comes first; deployed runs only for a
                                  // handled status, so it is no sign of a mere attempt.
                                  told(id, status);
                                  if (IsHandled(status)) deployed();
                                }}));
}

void ArkMapState::RequestCancelDeployment(Base& ark) {
  const auto order = PlayerOrder::Of<Server::RequestCancelArkDeployment>(ark.ServerId);
  // The ark's state is not looked at here; only an open cancellation for the same ark holds the
  // request back.
  if (order.IsOpen()) return;
  GameServer4X::Send(Server::RequestCancelArkDeployment{.arkId = ark.ServerId},
                     order.UntilAnswered(ark, UnlessObeyed(ark)));
}
