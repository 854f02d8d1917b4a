#pragma once

#include "battle/replay/BattlePlayback.h"
#include "model/battles/BattleLogDisplayDialogParameters.h"
#include "ui/pages/GlobalSpinner.h"
#include "ui/pages/GuiPageContent.h"

enum class Strings : std::int32_t;

/// s_menu_battle_anamatic: shows a fight as it happened, once its logs and its terrain are there.
/// What can't be shown leads back.
class BattlePage : public GuiPageContent {
 public:
  Handle<BattlePlayback> playback;
  /// Stands where the land has nothing of its own, below the same object.
  Handle<SceneObject> fallbackTerrain;
  Handle<Transform> terrainRoot;
  Handle<Sprite> ownFill, foesFill;  ///< of bars

  Bindable<std::string> AttackerNameText, DefenderNameText;
  Bindable<std::string> AttackerAllianceNameText, DefenderAllianceNameText;
  BindableAsset<Sprite> AttackerAvatar;
  BindableAsset<Sprite> DefenderAvatar;  ///< or the place, where no player defends it
  Bindable<bool> HasDefenderAvatar;
  Bindable<Handle<Sprite>> AttackerFill, DefenderFill;

  void OnPlayerDetailsPressed(bool isAttacker);
  void OnPlayerAllianceDetailsPressed(bool isAttacker);
  void OnSkillButtonPressed();
  void OnReportPressed();
  void OnClosePressed();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters& parameters) override { OnShow(parameters); }
  void OnHide(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override {
    OnHide(parameters);
    OnShow(parameters);
  }
  void OnUpdate() override;

 private:
  void OnBattleLog(std::size_t wave, const Ref<BattleLog>& log);
  bool IsArena() const;
  void ShowBattle();
  void FitScreen();
  void ShowTerrain(const BattleLogReport& report);
  Handle<SiegedBuilding> ShowBuilding(const BattleLogReport& report) const;
  void ShowPlayers();
  /// Attackers stay from wave to wave; of the defenders, the last ones count.
  const BattleLogReport& ReportOf(bool isAttacker) const;
  /// Tells it, where the battle was fought elsewhere.
  bool IsFromThisWorld(Strings title, Strings body) const;
  void OnSkillInfoClosed();

  std::optional<BattleLogDisplayDialogParameters> opened_;
  std::vector<std::string> logIds_;
  std::vector<Ref<BattleLog>> logs_;  // by wave; none for those that are awaited
  Handle<SceneObject> terrain_, front_;
  std::optional<float> wideView_;  // the camera's, as the scene has it
  Vector3 frontScale_;             // as the terrain has it
  Vector2 screen_, fittedTo_;      // its size in the last frame, and when the field was made
  std::optional<AnswerSpinner> spinner_;
};
