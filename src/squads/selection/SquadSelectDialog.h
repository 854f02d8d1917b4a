#pragma once

#include "model/squads/SquadSelectDialogParameters.h"
#include "protocol/Packet.h"
#include "ui/pages/GuiPageContent.h"
#include "views/squads/SquadListView.h"

class DropDownBox;
class LightweightTileInfo;
enum class Strings : std::int32_t;
namespace Server {
struct UpdatePlayerReports;
}

/// Lets the player choose squads and sends them out: to a tile of the map, against a monster nest
/// of the city, or into the arena, where a copy of the squad fights.
class SquadSelectDialog : public GuiPageContent {
 public:
  Handle<SquadListView> squads;  // those of the chosen base
  Handle<DropDownBox> bases;
  Handle<LightweightTileInfo> tileInfo;

  Bindable<Tasks> TaskType;
  Bindable<std::string> TargetName;
  Bindable<bool> HasTile, HasTarget, HasBases;       // there is something to show of them
  Bindable<std::vector<Ref<Squad>>> SelectedSquads;  // and those on their way to the tile
  Bindable<int> GoingSquads;                         // of these, also from other bases
  Bindable<bool> SelectedSquadsMaxedOut, CanSendSquad;
  Bindable<bool> CanAttack, CanReinforce;
  Bindable<Strings> Deed;  // what the squads are chosen for
  Bindable<int> TotalSiegeDamage;
  Bindable<bool> HasToBesiege;  // else a victory alone takes the place
  Bindable<float> Distance;     // from the chosen base to the tile
  Bindable<int> StaminaCost;
  Bindable<bool> RequestingData;  // squads were sent, and the server has not answered yet

  void Attack();
  void Reinforce();
  /// The player sends nobody: the map shows the tile again.
  void OnCancel();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters& parameters) override;

 private:
  bool IsForMap() const { return bool(opened_.TileData); }
  std::string FindTargetName() const;
  void CloseIfTargetIsGone();
  Server::Coord Destination() const;
  bool IsOnItsWayHere(const Squad& squad) const;
  void ListBases();
  void ShowBase(const std::string& baseId);
  void ShowSquads();
  void OnDialogClosed();
  void PrepareViews();
  bool CanChoose(const Squad& squad) const;
  void Toggle(const Ref<Squad>& squad);
  void RefreshSelection();

  std::vector<Ref<Squad>> Leaving() const;
  void Send(Tasks task);
  void SendOut(Tasks task, const Ref<Squad>& squad);
  void SendRequest(Packet message, const Ref<Squad>& squad);
  void BattleNest(const Squad& squad);
  void CopyIntoArena(const Squad& squad);
  void OnReports(const Server::UpdatePlayerReports& update);

  SquadSelectDialogParameters opened_;
  std::string baseId_;
  std::vector<std::string> chosen_;  // ids: squads may be sent anew
  bool isInUse_ = false;             // open, or covered by another dialog
  bool awaitsNest_ = false;
  int timesClosed_ = 0;  // answers may come when it is open for something else
};
