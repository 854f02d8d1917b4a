#pragma once

#include <functional>

#include "battle/field/BattleGridSlot.h"
#include "engine/animation/Curve.h"

class Animator;
class Camera;
enum class BattleLogInfoTypes : std::int32_t;

/// What a replay is played with: the camera, the banners, how figures move, and what widgets show
/// of the moment.
class BattleStage : public Component {
 public:
  Handle<Camera> animationCamera;
  Handle<Animator> cameraAnimator;
  Handle<SceneObject> roundAnimation;      ///< the banner
  Handle<SceneObject> skillAnimationRoot;  ///< what a skill from outside is called
  Handle<SceneObject> screenDarkenRoot;
  Handle<SceneObject> deathParticles;
  Handle<FontAsset> HPFont, StatFont;

  Vector3 siegeOffset{375, 0, 0};  ///< by which attackers advance to a building
  Vector3 waveOffset{50, 0, 0};    ///< from where the next defenders come
  Vector3 zoomOffset{0, 0, 30};
  Vector3 hitOffset{5, 0, 0};
  /// How far along the way somebody is; the last key says how long it takes.
  Curve monsterWaveMoveInCurve, monsterSiegeMoveCurve, monsterSkillCastMoveCurve,
      monsterHitReactionMoveCurve, cameraZoomCurve, cameraFocusMoveCurve, cameraSiegeMoveCurve;

  Colour healColor{0, 1, 0, 1}, damageColor{1, 0, 0, 1};
  Colour statBuffColor{0, 1, 0, 1}, statDeBuffColor{1, 0, 0, 1};
  Colour statUnchangedColor{0.5f, 0.5f, 0.5f, 1};

  /// Steps of a battle whose casts come from nobody on the field, whose effects are not shown on
  /// those who are hit, and whose skills are not named.
  std::vector<BattleLogInfoTypes> externalCasterTypes, hiddenReceiverParticleTypes,
      hiddenSkillDescriptionTypes;

  Bindable<std::string> BattlePhaseText, BannerText, SkillText;
  Bindable<Ref<BattleSkill>> CurrentSkill;  ///< that a fighter uses, and the player can ask about
  Bindable<BattleSquadLayout::Team> CastingTeam;
  Bindable<bool> BattleComplete, AttackerWon, BattleUnfinished;

  /// Slows the replay down for a deadly blow, or ends that.
  std::function<void(bool)> SetSlowMotion = [](bool) {};
  /// The building that stands in the terrain; none where there is none.
  Handle<SiegedBuilding> siegedBuilding;
};
