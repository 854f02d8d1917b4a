#pragma once

#include "city/buildings/panels/AdditionalBuildingInfoView.h"
#include "model/map/TileContainer.h"

namespace Server {
struct TileListResponse;
}

/// For a player whose city another one holds: from the camp he can attack it to be free again, once
/// the time in which both are protected is over.
class SubjugationCampView : public AdditionalBuildingInfoView {
 public:
  Bindable<bool> Attackable, AttackNetworkBusy;
  Bindable<bool> SelfProtectionExpired;
  Bindable<DateTime> ProtectionTimeEnd;
  Bindable<int> CityTileFieldHP, CityTileTotalFieldHP;  // -1 while they are not known

  void Refresh() override;
  /// Asks for the city's place on the map, where the attack is planned.
  void ShowAttack();

  /// Whether the player can attack his own city now.
  static bool CanFreeCity();

 protected:
  void OnEnable() override;

 private:
  void OnTileListResponse(const Server::TileListResponse& response);

  TileContainer cityTile_{1, 1};
};
