#pragma once

#include "engine/objects/Bindable.h"
#include "model/arena/ArenaState.h"
#include "ui/pages/GuiPageContent.h"

class ServerContent;

/// s_menu_arena_contests: the stages of a campaign. The player chooses one, and the squad that
/// fights there.
class ArenaCampaignContestsPage : public GuiPageContent {
 public:
  Handle<ServerContent> content;

  Bindable<Ref<ArenaCampaign>> Campaign;
  Bindable<std::vector<Ref<ArenaContest>>> Contests;
  Bindable<Ref<ArenaContest>> SelectedContest;
  Bindable<Ref<::Squad>> Squad;
  Bindable<bool> IsReady;           ///< the contests are there, and none is about to begin
  Bindable<bool> IsLocked;          ///< the chosen one: another must be won first
  Bindable<bool> IsValidForBattle;  ///< it can begin, as far as the squad can fight

  // For buttons.
  void ShowUnitScreen();
  void EnterContest();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }

 private:
  void ShowSquad();
  void AskForContests(const AckHandler& answered);
  void LoadContests();
  void OnContestSelected(const Ref<ArenaContest>& contest, bool selected);
  void UpdateReadyState();
};
