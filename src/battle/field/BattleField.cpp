/*
 * Sets up the figures of a battle wave and removes them again. Place goes through a squad's cards,
 * picks a figure for each and hands it to PlaceFigure, which clones it below the marker of its
 * place, builds the BattleGridSlot and enters it in the team; Place then fills in what is shown
 * about the card. PlaceTarget takes the same way for a building. The clones are collected in
 * figures_, so those of several waves add up until Clear destroys them.
 */
#include "battle/field/BattleField.h"

#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "engine/animation/Animator.h"
#include "engine/assets/FontAsset.h"
#include "engine/world/SpriteRenderer.h"
#include "enums/ImageTypes.h"
#include "enums/LabelTypes.h"
#include "enums/MonsterTypes.h"
#include "enums/Rarities.h"
#include "enums/SquadGridTypes.h"
#include "enums/Stats.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/Commander.h"
#include "model/cards/Monster.h"
#include "model/squads/Squad.h"
#include "texts/StringTable.h"

MEMBERS(BattleField, attackers, defenders, monsterFigure, commanderFigure, statChangePrefab, HPFont,
        foesBase, foesBanner)

namespace {

using Group = CardInventoryState::Group;
using Team = BattleSquadLayout::Team;

/// As it fought: the model keeps such cards apart from the player's own.
Ref<Card> CardOf(SquadGridTypes place, const std::string& id) {
  if (place == SquadGridTypes::Commander) {
    return CardInventoryState::Instance->GetCommanders(Group::Fake)[id];
  }
  return CardInventoryState::Instance->GetMonsters(Group::Fake)[id];
}

// Commanders, and monsters without a definition, are no bosses.
bool IsBoss(const Card& card) {
  const auto* monster = dynamic_cast<const Monster*>(&card);
  const Ref<MonsterDefinition> definition = monster ? monster->Definition() : nullptr;
  return definition && definition->MonsterType == MonsterTypes::Boss;
}

void Fill(BattleGridSlotOccupantBindings& shown, const Card& card, SquadGridTypes place, Team team,
          const BattleLogReport& report) {
  shown.SquadGridType = place;
  shown.Team = team;
  shown.Name = StringTable::GetString(card.Labels[LabelTypes::Name]);
  shown.Rarity = card.CardRarity;
  // First how many there may be: bars end there.
  shown.Stats[Stats::FinalTroopCount] = IsBoss(card) && report.battleObjectiveTotalHP > 0
                                            ? float(report.battleObjectiveTotalHP)
                                            : card.Stats[Stats::TroopCount];
  // FinalTroopCount is left out, as it would overwrite the total chosen above. With an objective
  // of 1000 HP and a boss card of 400 troops, the bar starts at 0.4.
  for (const auto& [stat, value] : card.Stats) {
    if (stat != Stats::FinalTroopCount) shown.Stats[stat] = value;
  }
}

// Where the figure lacks the part, or there is no sprite, the figure keeps the picture it came
// with.
void SetSprite(SceneObject& figure, std::string_view part, const Handle<Sprite>& sprite) {
  const Handle<SceneObject> object = figure.Find(part);
  if (object && sprite) object->Get<SpriteRenderer>()->sprite = sprite;
}

/// It moves to the left, and looks as before.
void TurnRound(const SceneObject& figure) {
  // Either part may be missing. The scale is set, not multiplied, so turning a figure twice
  // doesn't turn it back.
  for (const char* part : {"facing", "look"}) {
    if (const Handle<SceneObject> object = figure.Find(part)) {
      object->GetTransform().SetLocalScale({-1, 1, 1});
    }
  }
}

// Scales the root, so the HUD and the particles that hang below it grow too.
void MakeBoss(const SceneObject& figure) {
  figure.GetTransform().SetLocalScale({1.5f, 1.5f, 1});
  if (const Handle<SceneObject> crest = figure.Find("boss")) crest->SetActive(true);
}

/// A figure that all cards share shows whose card it is.
void WearPicture(SceneObject& figure, const Card& card) {
  const auto sprite = BundleRegistry::LoadAsset<Sprite>(card.Images[ImageTypes::Main],
                                                        BundleRegistry::Errors::Suppressed);
  SetSprite(figure, "face", sprite);
}

}  // namespace

const BattleSquadLayout& BattleField::Layout(Team team) const {
  return team == Team::Attackers ? *attackers : *defenders;
}

void BattleField::Place(const Squad& squad, BattleTeam& team, const BattleLogReport& report) {
  // Attackers are foes when the attacker is no friend, defenders when he is. With a friendly
  // attacker, true != true makes the attackers no foes, and true != false makes the defenders
  // foes.
  team.IsFoe = report.IsAttackerFriend() != (team.Type == Team::Attackers);
  for (const auto& [place, id] : squad.SquadCards) {
    const Ref<Card> card = CardOf(place, id);
    // Must come before PlaceFigure, which dereferences the marker. Cards that the model doesn't
    // know are left out as well.
    if (!card || !Layout(team.Type).OccupantPlace(place)) continue;
    const Handle<SceneObject> own = BundleRegistry::LoadAsset<SceneObject>(
        card->Images[ImageTypes::Prefab], BundleRegistry::Errors::Suppressed);
    const Handle<SceneObject> shared =
        place == SquadGridTypes::Commander ? commanderFigure : monsterFigure;
    const Ref<BattleGridSlot> slot = PlaceFigure(own ? *own : *shared, place, team);
    // Only the shared figures need the card's picture; a figure of its own already looks like the
    // card.
    if (!own) WearPicture(*slot->AnimationRoot, *card);
    if (IsBoss(*card)) MakeBoss(*slot->AnimationRoot);
    Fill(*slot->OccupantBindings, *card, place, team.Type, report);
    // A commander leads no troops of his own.
    slot->OccupantBindings->HUDRoot->SetActive(place != SquadGridTypes::Commander);
  }
}

// Uses the shared monster figure just to get a complete slot, then hides the figure and its HUD.
// The place must have a marker.
Ref<BattleGridSlot> BattleField::PlaceTarget(BattleTeam& team, SquadGridTypes place) {
  const Ref<BattleGridSlot> slot = PlaceFigure(*monsterFigure, place, team);
  slot->IsBuilding = true;
  slot->Figure->SetActive(false);
  slot->OccupantBindings->HUDRoot->SetActive(false);
  slot->OccupantBindings->Team = team.Type;
  slot->OccupantBindings->SquadGridType = place;
  slot->OccupantBindings->Stats[Stats::TroopCount] = 1;  // it has not fallen
  return slot;
}

// The place must have a marker on this side. A slot that the team already has for the same place
// is replaced, while its figure stays in figures_ until Clear.
Ref<BattleGridSlot> BattleField::PlaceFigure(const SceneObject& figure, SquadGridTypes place,
                                             BattleTeam& team) {
  const BattleSquadLayout& layout = Layout(team.Type);
  const SceneObject& marker = *layout.OccupantPlace(place);
  SceneObject& root = SceneObject::Clone(figure, &marker.GetTransform());
  figures_.push_back(&root);

  const auto slot = New<BattleGridSlot>();
  slot->Team = team.Type;
  slot->Place = place;
  slot->AnimationRoot = &root;
  slot->Figure = root.Find("figure");
  if (team.IsFoe) {
    SetSprite(root, "base", foesBase);
    SetSprite(root, "banner", foesBanner);
  }
  if (team.Type == Team::Defenders) TurnRound(root);
  slot->ParticleRoot = &SceneObject::New("particles", &root.GetTransform());
  slot->OccupantPosition = root.GetTransform().Position();
  // A commander has no such place, so his AttackerPosition keeps its initial value.
  if (const Handle<SceneObject> from = layout.AttackPlace(place)) {
    slot->AttackerPosition = from->GetTransform().Position();
  }
  // These bindings belong to the marker, not to the clone. They outlive the figure and are shared
  // by whichever slots use this place, which is why Clear has to reset their highlight.
  slot->Bindings = marker.GetInChildren<BattleGridSlotBindings>();
  slot->Bindings->SquadGridType = place;
  if (const auto outline = slot->Bindings->Object().GetInChildren<Animator>()) {
    slot->OutlineRoot = &outline->Object();
  }
  // These, by contrast, hang below the new root: each slot has its own, and they go when the
  // figure is destroyed.
  slot->OccupantBindings = SceneObject::Clone(*statChangePrefab, &root.GetTransform())
                               .GetInChildren<BattleGridSlotOccupantBindings>();
  slot->OccupantBindings->SkillOutcomeFont = HPFont;
  return team.Slots[place] = slot;
}

void BattleField::Clear() {
  // The list is emptied first, so a second Clear finds nothing to destroy. Figures that have gone
  // in the meantime are skipped.
  for (const Handle<SceneObject>& figure : std::exchange(figures_, {})) {
    if (figure) figure->Destroy();
  }
  for (const auto& layout : {attackers, defenders}) {
    // The markers stay in the scene, and without this the next battle would begin with the
    // highlights of the last one.
    for (const auto& place : layout->Object().GetAllInChildren<BattleGridSlotBindings>()) {
      place->Highlight = BattleGridSlotHighlightState::Empty;
    }
  }
}
