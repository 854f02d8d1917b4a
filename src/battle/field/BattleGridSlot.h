#pragma once

#include <map>

#include "battle/field/BattleSquadLayout.h"
#include "engine/math/Vector3.h"
#include "engine/values/Ref.h"
#include "ui/binding/BindingUtils.h"

class BattleSkill;
class FontAsset;
class Image;
class ParticleSystem;
class Slider;
class Sprite;
enum class Rarities : std::int32_t;
enum class SkillEffectTypes : std::int32_t;

enum class BattleGridSlotHighlightState { Empty, Inactive, Active, Dead };

/// What a place on the battlefield shows.
class BattleGridSlotBindings : public Component {
 public:
  Bindable<BattleGridSlotHighlightState> Highlight;
  Bindable<SquadGridTypes> SquadGridType;
  Bindable<bool> IsTeamCasting;
};

/// What is shown about a fighter, above and below it.
class BattleGridSlotOccupantBindings : public Component {
 public:
  /// The animators for what happens to it: a stat that changes, its skill, its plain attack.
  Handle<SceneObject> BuffRoot, SkillRoot, BasicAttackRoot;
  Handle<SceneObject> HUDRoot, EffectsRoot;

  Bindable<std::string> Name;
  Bindable<Rarities> Rarity;
  Bindable<BattleSquadLayout::Team> Team;
  Bindable<SquadGridTypes> SquadGridType;
  StatCells Stats;
  Bindable<bool> IsCasting, IsTeamCasting, IsTargeted;
  Bindable<Ref<BattleSkill>> Skill;

  Bindable<std::string> SkillOutcomeText;
  Bindable<Colour> SkillOutcomeColor;
  Bindable<Handle<FontAsset>> SkillOutcomeFont;
  Bindable<bool> IsSkillOutcomeStatBuff;
  DictionaryWithNew<SkillEffectTypes, Bindable<int>>
      SkillOutcomeEffects;  ///< how many of each last
  Bindable<bool> SkillOutcomeEffectsActive;
};

/// The bar of a fighter's troops, which warns when few are left.
class BattleTroopBar : public Component {
 public:
  Handle<Slider> bar;
  Handle<Image> fill;
  Handle<Sprite> many, half, few;

 protected:
  void OnEnable() override;

 private:
  void Refresh();
};

/// The effects that last on a fighter, beside each other.
class BattleSkillEffectLayout : public Component {
 public:
  std::map<std::string, Handle<Sprite>> icons;  ///< by the effects' names
  Handle<SceneObject> mark;                     ///< is copied for each, and shows it by its "icon"
  Handle<BattleGridSlotOccupantBindings> fighter;
  bool HasIcon(SkillEffectTypes effect) const;

 protected:
  void OnEnable() override;

 private:
  void Refresh();

  std::vector<Handle<SceneObject>> marks_;
};

/// A building that is besieged, in the scene of the terrain.
class SiegedBuilding : public Component {
 public:
  Handle<ParticleSystem> effect;
  Handle<SceneObject> undamagedInstance, destroyedInstance;
  /// Where it is land that was fought for: its picture, and the banner of whoever takes it.
  Handle<SceneObject> land, banner;
  Handle<SceneObject> foot;  ///< what hits it is told above this point
};

/// A fighter in its place, of one wave of a battle.
struct BattleGridSlot {
  BattleSquadLayout::Team Team{};
  SquadGridTypes Place{};
  bool IsBuilding = false;            // nobody stands there: it tells what hits a building
  Handle<SceneObject> AnimationRoot;  // moves over the field; all about the fighter hangs below it
  Handle<SceneObject> Figure;         // plays its animations, and is hidden when it has fallen
  Handle<SceneObject> ParticleRoot;
  Handle<SceneObject> OutlineRoot;  // the animator of the place
  Handle<BattleGridSlotBindings> Bindings;
  Handle<BattleGridSlotOccupantBindings> OccupantBindings;
  Vector3 OccupantPosition;  // at the point up to which the timeline has been built
  Vector3 AttackerPosition;  // where those stand who strike it
  std::map<std::int32_t, Handle<ParticleSystem>> ParticleSystems;  // by the template's id
};
