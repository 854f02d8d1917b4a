/*
 * Fetches the logs of all waves of a fight, sets the scene and hands the logs to the playback.
 * OnShow asks for each log, OnBattleLog collects the answers in whatever order they come, and
 * ShowBattle runs once none is missing. The spinner doubles as the sign that loading is still
 * going on. The first wave speaks for the attacker and the terrain, the last for the defender.
 * OnHide takes the scene down, and OnClosePressed decides where the player goes next.
 */
#include "battle/replay/BattlePage.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <ranges>

#include "definitions/GameDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "engine/assets/Sprite.h"
#include "engine/world/Camera.h"
#include "engine/world/Screen.h"
#include "engine/world/SpriteRenderer.h"
#include "enums/Entities.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Strings.h"
#include "model/alliance/AllianceState.h"
#include "model/arena/ArenaState.h"
#include "model/battles/BattleLogState.h"
#include "model/cards/SkillInfoParameters.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/MenuSystem.h"
#include "views/reports/BattleLogReportView.h"

MEMBERS(BattlePage, playback, fallbackTerrain, terrainRoot, ownFill, foesFill, AttackerNameText,
        DefenderNameText, AttackerAllianceNameText, DefenderAllianceNameText, AttackerAvatar,
        DefenderAvatar, HasDefenderAvatar, AttackerFill, DefenderFill, OnPlayerDetailsPressed,
        OnPlayerAllianceDetailsPressed, OnSkillButtonPressed, OnReportPressed, OnClosePressed)

using enum GuiPageIdentifier;

static constexpr float kBuildingWidth = 2.4f;
static constexpr float kLowerWhenTaller = -0.9f;

// Loading

void BattlePage::OnShow(const GuiPageParameters& parameters) {
  const auto* battle = parameters.As<BattleLogDisplayDialogParameters>();
  // Parameters of another type leave no battle and no ids, and the page closes again at once.
  opened_ = battle ? std::optional(*battle) : std::nullopt;
  logIds_ = battle ? battle->logData->logIds : std::vector<std::string>();
  // A null marks a wave whose log hasn't come yet.
  logs_.assign(logIds_.size(), nullptr);
  if (logIds_.empty()) return OnClosePressed();
  // Must exist before the first request: an answer may come at once, and OnBattleLog ignores
  // answers while there is no spinner.
  spinner_.emplace();
  for (std::size_t wave = 0; wave < logIds_.size(); ++wave) {
    const std::string id = logIds_[wave];  // the answer may come at once, and close the page
    BattleLogState::Instance->RequestBattleLog(id, true,
                                               {this, [this, wave, id](const Ref<BattleLog>& log) {
                                                  // By the time of the answer the page may be closed
                                                  // or show another fight. The log is taken only if
                                                  // this wave still asks for the same id.
                                                  if (wave < logIds_.size() && logIds_[wave] == id)
                                                    OnBattleLog(wave, log);
                                                }});
  }
}

void BattlePage::OnBattleLog(std::size_t wave, const Ref<BattleLog>& log) {
  if (!spinner_) return;  // one of the others has failed
  if (!log || !log->Log) {
    // Closing also drops the spinner, so the answers still to come are ignored and the message
    // appears once.
    OnClosePressed();
    return GeneralInfoDialog::ShowDialog({Strings::BATTLE_NOT_KEPT, Strings::BATTLE_NOT_KEPT_HINT});
  }
  logs_[wave] = log;
  if (std::ranges::find(logs_, nullptr) == logs_.end()) ShowBattle();
}

void BattlePage::ShowBattle() {
  spinner_.reset();  // also where something can't be shown
  const BattleLogReport& report = *logs_.front()->Report;
  // Has to come before FitScreen, which scales the terrain and what stands in front of it.
  ShowTerrain(report);
  ShowPlayers();
  FitScreen();
  playback->Prepare(logs_);
  playback->playButtonsRoot->SetActive(true);  // hidden at the last one, perhaps
  playback->SetPlaying(true);
}

/// Once the player lets the window's edge rest.
void BattlePage::OnUpdate() {
  // The size must be the same in two updates running. While the edge is being dragged it keeps
  // changing, and nothing is rearranged.
  const bool isResting = std::exchange(screen_, Screen::size) == Screen::size;
  if (!terrain_ || !isResting || fittedTo_ == screen_) return;
  playback->Rearrange([this] { FitScreen(); });
}

/// Squarer screens show as much of the field from side to side, and more of the land above it.
/// Wider ones show more land beside it.
void BattlePage::FitScreen() {
  fittedTo_ = Screen::size;
  Camera& camera = *playback->stage->animationCamera;
  // Kept from the first call, because the camera's own value is overwritten below; otherwise each
  // fit would widen the view further.
  if (!wideView_) wideView_ = camera.fieldOfView;
  // Measured against 16:9, where both are 1. A 4:3 screen gives wider 0.75 and taller 1.33, a 21:9
  // screen wider 1.31 and taller 1.
  const float wider = camera.Aspect() * 9 / 16, taller = std::max(1.0f, 1 / wider);
  const float half = *wideView_ / 2 * std::numbers::pi_v<float> / 180;
  // The visible height grows with the tangent of half the angle, not with the angle. For 60
  // degrees and taller 1.33, tan 30 becomes 0.77 and the view about 75 degrees.
  camera.fieldOfView = std::atan(taller * std::tan(half)) * 360 / std::numbers::pi_v<float>;
  terrain_->GetTransform().SetLocalScale({taller, taller, 1});
  if (front_) {
    // It hangs on the camera, so it has to fill the larger view by itself: 1.33 both ways at 4:3,
    // but 1.31 by 1 at 21:9. Starting from frontScale_ keeps repeated fits from adding up.
    const Vector3 grown{std::max(wider, taller), taller, 1};
    front_->GetTransform().SetLocalScale(frontScale_ * grown);
  }
  for (const auto& side : {playback->field->attackers, playback->field->defenders}) {
    // At 4:3 both sides move down by 0.3, which is 0.9 times 0.33.
    side->GetTransform().SetLocalPosition({0, kLowerWhenTaller * (taller - 1), 0});
  }
}

void BattlePage::ShowTerrain(const BattleLogReport& report) {
  const Ref<TerrainDefinition> land =
      GameDefinitions::Terrains[report.mapLocationBattleTerrainType];
  Handle<SceneObject> terrain = BundleRegistry::LoadAsset<SceneObject>(land ? land->sceneCrc : 0);
  // Stands in both for an unknown terrain type and for a scene that can't be loaded.
  if (!terrain) terrain = fallbackTerrain;
  terrain_ = &SceneObject::Clone(*terrain, terrainRoot);
  // What stands in front frames the picture, wherever the camera goes.
  const Handle<SceneObject> front = terrain_->Find("front");
  if (front) {
    // From here on it is no longer part of the terrain, so FitScreen scales it separately and
    // OnHide destroys it separately.
    front->GetTransform().SetParent(&playback->stage->animationCamera->GetTransform());
    frontScale_ = front->GetTransform().LocalScale();
  }
  // Assigned even when empty, so that nothing of an earlier terrain is left in it.
  front_ = front;
  playback->stage->siegedBuilding = ShowBuilding(report);
}

/// Where something on the map was fought for, the terrain shows it. Land stays as it is, with the
/// winner's banner.
Handle<SiegedBuilding> BattlePage::ShowBuilding(const BattleLogReport& report) const {
  const Handle<SiegedBuilding> building = terrain_->GetInChildren<SiegedBuilding>();
  const bool isLand = report.mapLocationEntityType == Entities::None;
  // Only fights from the map, over land or over something that can be besieged, show a building.
  // Otherwise the stage gets an empty handle.
  if (!building || !report.IsFromMap || !(isLand || report.IsSiegable())) return {};
  const Handle<Sprite> picture = BattleLogReportView::PictureOfPlace(report);
  if (!picture) return {};
  const Handle<SceneObject> shown = isLand ? building->land : building->undamagedInstance;
  shown->Get<SpriteRenderer>()->sprite = picture;
  // Divides by the picture's width, so every picture ends up kBuildingWidth wide: one with twice
  // the pixels gets half the scale. Depth stays 1.
  shown->GetTransform().SetLocalScale(Vector3{1, 1, 0} *
                                          (kBuildingWidth * Sprite::kUnits / picture->part.size.x) +
                                      Vector3{0, 0, 1});
  if (isLand) {
    // The ground of a tile is half as high as wide. Woods and hills stand on it.
    const float height = kBuildingWidth * picture->part.size.y / picture->part.size.x;
    // A picture twice as wide as high is 1.2 high and isn't lifted. A square one is 2.4 high and
    // goes up by 0.6, which keeps its lower edge where the flat one has it.
    const Vector3 above{0, (height - kBuildingWidth / 2) / 2, 0};
    shown->GetTransform().SetLocalPosition(shown->GetTransform().LocalPosition() + above);
    // Land isn't destroyed: the banner takes the place of the ruin, so whatever brings up the
    // destroyed building brings up the banner.
    building->destroyedInstance = building->banner;
    if (!report.IsAttackerFriend()) {
      building->banner->Get<SpriteRenderer>()->sprite = playback->field->foesBanner;
    }
  }
  building->Object().SetActive(true);
  return building;
}

void BattlePage::OnHide(const GuiPageParameters&) {
  spinner_.reset();
  // The page may go while the skill's dialog is still open. Without this, closing the dialog would
  // start a playback that has ended.
  DialogSystem::OnSystemClosed -= {this, &BattlePage::OnSkillInfoClosed};
  playback->End();
  for (const Handle<SceneObject>& part : {terrain_, front_}) {
    if (part) part->Destroy();
  }
  // With no ids left, answers that come late fail the test in OnShow and are dropped.
  logIds_.clear();
  logs_.clear();
}

// Needs the logs at both ends of the list to be there, since it dereferences them.
const BattleLogReport& BattlePage::ReportOf(bool isAttacker) const {
  return *(isAttacker ? logs_.front() : logs_.back())->Report;
}

void BattlePage::ShowPlayers() {
  const BattleLogReport &attacker = ReportOf(true), &defender = ReportOf(false);
  AttackerNameText = attacker.attackerName;
  AttackerAllianceNameText = attacker.attackerAllianceName;
  DefenderNameText = defender.GetDefenderName();
  DefenderAllianceNameText = defender.defenderAllianceName;
  const auto thumb = [](HeroAvatars avatar, HeroStates state) {
    const Ref<HeroAvatarDefinition> hero = GameDefinitions::HeroAvatars[avatar];
    return hero ? hero->AvatarThumbs[state] : 0;
  };
  AttackerAvatar.SetCRC(thumb(attacker.attackerHeroAvatarType, attacker.attackerHeroStateType));
  DefenderAvatar.SetCRC(thumb(defender.defenderHeroAvatarType, defender.defenderHeroStateType));
  // Both colours follow from the attacker's report alone, so the two sides never get the same
  // fill.
  AttackerFill = attacker.IsAttackerFriend() ? ownFill : foesFill;
  DefenderFill = attacker.IsAttackerFriend() ? foesFill : ownFill;
  const Handle<Sprite> place = BattleLogReportView::PictureOfPlace(defender);
  // Replaces the hero set above with the picture of the place. That may be empty, and then the
  // line below reports no avatar.
  if (defender.defenderNPC) DefenderAvatar = place;
  HasDefenderAvatar = !defender.defenderNPC || place;
}

// Buttons

bool BattlePage::IsFromThisWorld(Strings title, Strings body) const {
  // The first log's world decides for all waves. Without any logs the answer is the dialog as
  // well.
  if (!logs_.empty() && logs_.front()->TharnumId == *GameServer4X::ServerName) return true;
  GeneralInfoDialog::ShowDialog({title, body});
  return false;
}

void BattlePage::OnPlayerDetailsPressed(bool isAttacker) {
  // Asked first, so that pressing a defender who is no player does nothing, instead of bringing up
  // the message about other worlds.
  if ((!isAttacker && ReportOf(false).defenderNPC) ||
      !IsFromThisWorld(Strings::MENU_PROFILE_UNAVAILABLE_TITLE,
                       Strings::MENU_PROFILE_UNAVAILABLE_BODY)) {
    return;
  }
  const BattleLogReport& report = ReportOf(isAttacker);
  const auto& id = isAttacker ? report.attackerPlayerId : report.defenderPlayerId;
  if (id && !id->empty()) {
    DialogSystem::EnqueuePage({s_dialog_player_profile, PlayerPageParameters{*id}});
  }
}

void BattlePage::OnPlayerAllianceDetailsPressed(bool isAttacker) {
  if ((!isAttacker && ReportOf(false).defenderNPC) ||
      !IsFromThisWorld(Strings::MENU_ALLIANCE_PROFILE_UNAVAILABLE_TITLE,
                       Strings::MENU_ALLIANCE_PROFILE_UNAVAILABLE_BODY)) {
    return;
  }
  const BattleLogReport& report = ReportOf(isAttacker);
  const std::string& id = isAttacker ? report.attackerAllianceId : report.defenderAllianceId;
  // Somebody without an alliance gets his player profile instead.
  if (id.empty()) return OnPlayerDetailsPressed(isAttacker);
  DialogSystem::ShowPage(
      {s_dialog_alliance_summary, AlliancePageParameters{AllianceState::GetAlliance(id, true)}});
}

/// The skill that somebody uses at this moment. The replay waits until the player has read of it.
void BattlePage::OnSkillButtonPressed() {
  const Ref<BattleSkill>& skill = *playback->stage->CurrentSkill;
  // Nobody is using a skill at the moment, so the replay isn't stopped either.
  if (!skill) return;
  playback->SetPlaying(false);
  // Subscribed before the dialog opens, so that its closing can't be missed.
  DialogSystem::OnSystemClosed += {this, &BattlePage::OnSkillInfoClosed};
  DialogSystem::ShowPage({s_dialog_skill_info, SkillInfoParameters{skill}});
}

void BattlePage::OnSkillInfoClosed() {
  // Serves one closing only; otherwise any later dialog that closes would set the replay going.
  DialogSystem::OnSystemClosed -= {this, &BattlePage::OnSkillInfoClosed};
  playback->SetPlaying(true);
}

void BattlePage::OnReportPressed() {
  if (logIds_.empty()) return;
  DialogSystem::ShowPage({s_dialog_battle_report, BattleLogDisplayDialogParameters(logIds_)});
}

/// The arena asks by the very list that it has handed over.
bool BattlePage::IsArena() const {
  return opened_ && ArenaState::Instance->IsPlayingBattle(opened_->logData->logIds);
}

void BattlePage::OnClosePressed() {
  spinner_.reset();
  // The arena takes over from here: neither the previous page nor the report is opened by this
  // page.
  if (IsArena()) return ArenaState::Instance->OnEndBattle(opened_->logData->logIds);
  // Copied because leaving the page can run OnHide, which empties logIds_, and both are needed
  // afterwards.
  const std::vector<std::string> shown = logIds_;
  const auto opened = opened_;
  MenuSystem::MoveToPreviousPage();
  // Nothing was played if there are no ids, so there is no report to return to.
  if (!opened || shown.empty() || !opened->showDetailsDialogOnClose) return;
  DialogSystem::ShowPage({s_dialog_battle_report, *opened});
  for (const GuiPageData& dialog : opened->dialogsBehind | std::views::reverse) {
    DialogSystem::EnqueuePage(dialog);
  }
}
