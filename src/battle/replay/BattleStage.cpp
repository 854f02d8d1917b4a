/*
 * Lists the members of `BattleStage` for `MEMBERS` and holds no behaviour of its own;
 * `SetSlowMotion` and `siegedBuilding` are not among them, and the former gets its function from
 * `BattlePlayback::Prepare` before the timeline is built.
 */
#include "battle/replay/BattleStage.h"

#include "engine/animation/Animator.h"
#include "engine/assets/FontAsset.h"
#include "engine/world/Camera.h"
#include "enums/BattleLogInfoTypes.h"

MEMBERS(BattleStage, animationCamera, cameraAnimator, roundAnimation, skillAnimationRoot,
        screenDarkenRoot, deathParticles, HPFont, StatFont, siegeOffset, waveOffset, zoomOffset,
        hitOffset, monsterWaveMoveInCurve, monsterSiegeMoveCurve, monsterSkillCastMoveCurve,
        monsterHitReactionMoveCurve, cameraZoomCurve, cameraFocusMoveCurve, cameraSiegeMoveCurve,
        healColor, damageColor, statBuffColor, statDeBuffColor, statUnchangedColor,
        externalCasterTypes, hiddenReceiverParticleTypes, hiddenSkillDescriptionTypes,
        BattlePhaseText, BannerText, SkillText, CurrentSkill, CastingTeam, BattleComplete,
        AttackerWon, BattleUnfinished)
