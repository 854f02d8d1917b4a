#pragma once

#include "ui/pages/GuiPageContent.h"
#include "views/squads/SquadView.h"

/// Shows one squad: the player's own or, once the server has told of it, anybody's. It closes when
/// the squad has come home; somebody else's, when its march is over.
class SquadOverviewDialog : public GuiPageContent {
 public:
  Handle<SquadView> squadView;

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;

 private:
  void Show(const Ref<Squad>& squad);
  void RequestDetails();
  void OnDialogClosed();
  void OnEnemySquadDetails(const Server::EnemySquadDetails& details);
  void OnSquadsUpdated(const Server::UpdateSquadStates& update);
  void OnMovements(const Server::SquadMovements& update);
  void CloseIfArrived();

  std::string squadId_;  // of the one that the dialog is open for; also while another covers it
  bool isAway_ = false;
};
