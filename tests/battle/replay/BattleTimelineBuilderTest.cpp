/*
 * Invents battles in a few entries and checks what the replay makes of them. Small functions build
 * fighters, blows and steps; Tell wraps them in a complete log, pushes it to the test server and
 * returns its id, and Watch or WatchToEnd opens the page with such ids. The game has to be entered
 * once before that, and then one test can tell many battles. Results are read from the playback's
 * counters, its stage, the slots of its waves and the result view.
 */
#include "battle/replay/BattleTimelineBuilder.h"

#include "battle/replay/BattlePlayback.h"
#include "battle/replay/BattleResultView.h"
#include "engine/language/CRCUtils.h"
#include "engine/objects/Scenes.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/Text.h"
#include "engine/world/Camera.h"
#include "enums/BattleLogInfoTypes.h"
#include "enums/BattleSkills.h"
#include "enums/BattleTypes.h"
#include "enums/Entities.h"
#include "enums/ReportTypes.h"
#include "enums/SkillEffectTypes.h"
#include "enums/SkillSubTypes.h"
#include "enums/SquadGridTypes.h"
#include "enums/Stats.h"
#include "model/battles/BattleLogDisplayDialogParameters.h"
#include "session/SessionTest.h"

namespace {

using enum BattleLogInfoTypes;
using SquadGridTypes::BackTop, SquadGridTypes::FrontMiddle, SquadGridTypes::FrontTop;
using Cast = Server::BattleAnimationSkillCast;
using Entry = Server::BattleLogEntry;
using Fighters = std::vector<Server::BattleSquadSlot>;
using Participant = Server::BattleAnimationParticipant;

// Sets one of the two places and leaves the other at the enum's zero value. Blow relies on this to
// tell the sides apart.
Participant Attacker(SquadGridTypes place) { return {.attackerSquadGridType = place}; }
Participant Defender(SquadGridTypes place) { return {.defenderSquadGridType = place}; }

// A fighter with no troops is valid: he has already fallen and still has a slot, which a revival
// needs.
Server::BattleSquadSlot Fighter(SquadGridTypes place, float troops, const char* kind = "MistWolf") {
  Server::BattleSquadSlot slot{.squadGridType = place, .cardId = CRCUtils::GenerateInt(kind)};
  slot.stats = {{Stats::TroopCount, troops}};
  return slot;
}

/// A plain blow that changes one thing.
Cast Blow(Participant caster, Participant target, Server::BattleAnimationStatChange change) {
  // The side that is hit follows from the target. A blow on Defender(FrontTop) fills only the list
  // of receiving defenders, because the attacker's place in it is zero.
  Cast cast{.skillInfo = Server::BattleSkillInfo{.type = int(BattleSkills::Basic)},
            .caster = caster};
  (target.attackerSquadGridType != SquadGridTypes() ? cast.attackerReceiverSquadGridTypes
                                                    : cast.defenderReceiverSquadGridTypes) = {
      target.attackerSquadGridType != SquadGridTypes() ? target.attackerSquadGridType
                                                       : target.defenderSquadGridType};
  // Exactly one outcome, with the cast's own skill. Tests reach for outcomes.front() to add an
  // effect or take the change away.
  cast.outcomes = {{.stat = change, .target = target, .skillInfo = cast.skillInfo}};
  return cast;
}
Entry Step(BattleLogInfoTypes type, std::vector<Cast> casts = {}) {
  Entry entry{.type = type};
  entry.battleAnimationSkillCasts = std::move(casts);
  return entry;
}

/// Watches battles of which only the test knows, each told in a few words.
class BattleTimelineBuilderTest : public SessionTest {
 protected:
  struct Told {
    std::vector<Entry> entries;
    // A squad that is left out is one wolf with 100 troops. An empty list that is given means
    // something else: nobody stands there.
    Fighters attackers = {Fighter(FrontTop, 100)}, defenders = {Fighter(FrontTop, 100)};
    Server::BattleLogReport report{};
  };

  void Enter() {
    Start();
    ASSERT_TRUE(EntersGame());
  }
  // Works on its own copy, so the same battle can be told from a constant table.
  std::string Tell(Told told) {
    // A new id for each battle keeps it apart from those told earlier in the same test.
    const std::string id = "told" + std::to_string(++told_);
    told.report.battleLogId = id;
    // Overwrites players and victor: the watching player "1" always attacks and wins, whatever the
    // report said.
    told.report.attackerPlayerId = told.report.victorId = "1";
    told.report.defenderPlayerId = "5";
    told.report.attackersPerspective = true;
    // A type that was not chosen becomes an arena battle; tests about land or buildings set their
    // own.
    if (told.report.battleType == BattleTypes()) told.report.battleType = BattleTypes::Arena;
    Server::BattleLog log{.id = id, .log = Step(Log), .logHash = id};
    log.log->children = std::move(told.entries);
    log.attacker = Server::BattleSquad{.cards = told.attackers, .playerId = "1"};
    log.defender = Server::BattleSquad{.cards = told.defenders, .playerId = "5"};
    // The building's strength at first. The sieges told below start from the same 300.
    log.stat = {{Stats::InitialSiege, 300}};
    log.report = Server::Report{.type = ReportTypes::BattleLog, .battleLogReport = told.report};
    server.Push(log);
    return id;
  }
  void Watch(std::vector<std::string> ids) {
    MenuSystem::MoveToPage({Page::s_menu_battle_anamatic, BattleLogDisplayDialogParameters(ids)});
    ASSERT_TRUE(Until([&] {
      const auto playback = Scenes::FindFirst<BattlePlayback>();
      // The battle watched before may still be on the page, so playing is not enough: the last
      // wave must be the last one asked for.
      return playback && playback->IsPlaying && playback->Waves().back().Log->Id == ids.back();
    }));
  }
  void WatchToEnd(std::vector<std::string> ids) {
    Watch(std::move(ids));
    // Goes to the result instead of playing through; the steps skipped on the way still have to
    // leave their values behind.
    Playback().OnResultPressed();
    ASSERT_TRUE(Until([] { return *Playback().IsFinished; }));
  }
  static BattlePlayback& Playback() { return *Scenes::FindFirst<BattlePlayback>(); }

  // Belongs to the fixture, so logs pushed by Tell stay available for as long as the test runs.
  TestServer server{world.game};

 private:
  int told_ = 0;
};

TEST_F(BattleTimelineBuilderTest, TroopsCountHoweverTheyCameAndWent) {
  const Participant wolf = Attacker(FrontTop), other = Attacker(BackTop), foe = Defender(FrontTop);
  const auto troops = [](float before, float after) {
    return Server::BattleAnimationStatChange{Stats::TroopCount, before, after};
  };
  // The numbers are the troops left on each side at the end. The text is what the result view says
  // of the attackers.
  struct Case {
    const char* what;
    Told told;
    float attackers, defenders;
    const char* attackersLeft;
  };
  const Entry opening = Step(RunPassiveSkills);
  Cast poison = Blow(foe, wolf, troops(100, 40));
  // One outcome now carries both a loss and an effect; neither may hide the other.
  poison.outcomes.front().effectAdded = Server::BattleAnimationEffect{1, SkillEffectTypes::Blight};
  Enter();
  // Troops are summed over the whole squad: the revived fighter adds 80 to the wolf's 100, which
  // makes 180. As that is more than the 100 at first, the text leaves out the "of". In the last
  // case the wolf falls before the passive skills have run, and 50 of 150 remain.
  for (const Case& c : {
           Case{"healed",
                {{opening, Step(Caster, {Blow(wolf, wolf, troops(100, 180))})}},
                180,
                100,
                "180"},
           {"revived",
            {{opening, Step(Caster, {Blow(wolf, other, troops(0, 80))})},
             {Fighter(FrontTop, 100), Fighter(BackTop, 0)}},
            180,
            100,
            "180"},
           {"a boss of whom the report tells no hit points",
            {{opening, Step(Caster, {Blow(wolf, foe, troops(900, 700))})},
             {Fighter(FrontTop, 100)},
             {Fighter(FrontTop, 900, "OldStonehorn")}},
            100,
            700,
            "100 of 100"},
           {"by a blow that also poisons",
            {{opening, Step(Caster, {poison})}},
            40,
            100,
            "40 of 100"},
           {"by the ballista of a city that nobody defends",
            {{opening,
              Step(Ballista, {Blow(Defender(SquadGridTypes::Commander), wolf, troops(100, 40))})},
             {Fighter(FrontTop, 100)},
             {}},
            40,
            0,
            "40 of 100"},
           {"in the opening",
            {{Step(Ballista, {Blow(foe, wolf, troops(100, 0))}), opening},
             {Fighter(FrontTop, 100), Fighter(BackTop, 50)}},
            50,
            100,
            "50 of 150"},
       }) {
    WatchToEnd({Tell(c.told)});
    EXPECT_EQ(*Playback().AttackerTroops, c.attackers) << c.what;
    EXPECT_EQ(*Playback().DefenderTroops, c.defenders) << c.what;
    EXPECT_EQ(*Scenes::FindFirst<BattleResultView>()->AttackersLeft, c.attackersLeft) << c.what;
  }
  // The page still shows the last case, in which the wolf in front lost all his troops during the
  // opening.
  const BattleGridSlot& fallen = **Playback().Waves().front().Attackers->Slots.Find(FrontTop);
  EXPECT_FALSE(fallen.Figure->ActiveSelf());
}

TEST_F(BattleTimelineBuilderTest, LossesOfMillionsAreToldInFull) {
  // Above 16,777,216 a float can't hold every whole number, but it holds both of these exactly, so
  // the loss is 25,000,000 to the last digit.
  const Server::BattleAnimationStatChange loss{Stats::TroopCount, 60e6f, 35e6f};
  Enter();
  // Not watched to the end, because the words over a fighter have to be caught while the blow is
  // shown.
  Watch({Tell(
      {{Step(RunPassiveSkills), Step(Caster, {Blow(Attacker(FrontTop), Defender(FrontTop), loss)})},
       {Fighter(FrontTop, 100)},
       {Fighter(FrontTop, 60e6f)}})});
  const BattleGridSlot& hit = **Playback().Waves().front().Defenders->Slots.Find(FrontTop);
  EXPECT_TRUE(Until([&] { return *hit.OccupantBindings->SkillOutcomeText == "- 25,000,000"; }));
}

// Where a catapult is in range, it strikes before the monsters do.
TEST_F(BattleTimelineBuilderTest, ABuildingFallsWhoeverBringsItDown) {
  // Aims at a place where no defender stands: what loses strength is the building, not a fighter.
  const auto siege = [](BattleLogInfoTypes who, float before, float after) {
    const Server::BattleAnimationStatChange change{Stats::Siege, before, after};
    return Step(who, {Blow(Attacker(FrontTop), Defender(FrontMiddle), change)});
  };
  Entry withoutPlace = siege(MonsterIndividualSiege, 300, 0);
  // Such an outcome names no target at all, and the building has to fall all the same.
  withoutPlace.battleAnimationSkillCasts.front().outcomes.front().target.reset();
  struct Case {
    std::vector<Entry> siege;
    bool advances;
  };
  Enter();
  // In the third case the catapult takes 300 down to 100 and the monsters do the rest. In the
  // fourth it needs no help, so the attackers have no reason to walk up to the building.
  for (const Case& c :
       {Case{{siege(MonsterIndividualSiege, 300, 0)}, true},
        {{withoutPlace}, true},
        {{siege(CatapultSiege, 300, 100), siege(MonsterIndividualSiege, 100, 0)}, true},
        {{siege(CatapultSiege, 300, 0)}, false}}) {
    // The one defender has already fallen, which leaves the way to the building open.
    Told told{.entries = {Step(RunPassiveSkills)}, .defenders = {Fighter(BackTop, 0)}};
    told.entries.insert(told.entries.end(), c.siege.begin(), c.siege.end());
    // Without these fields the battle would count as an arena fight with no place on the map, and
    // there would be no building to besiege.
    told.report.battleType = BattleTypes::PlayerTile;
    told.report.mapLocation = Server::Coord{47, 30};
    told.report.mapLocationEntityType = Entities::FrontierBase;
    told.report.mapLocationEntityLevel = 1;
    WatchToEnd({Tell(told)});
    const Handle<SiegedBuilding> building = Playback().stage->siegedBuilding;
    ASSERT_TRUE(building);
    EXPECT_FALSE(building->undamagedInstance->ActiveSelf()) << c.siege.size();
    EXPECT_TRUE(building->destroyedInstance->ActiveSelf()) << c.siege.size();
    EXPECT_EQ(Playback().Waves().front().HasAdvanced, c.advances) << c.siege.size();
    EXPECT_EQ(*Playback().DefenderTroops, 0) << "a building has none";
    const BattleGridSlot& fallen = **Playback().Waves().front().Defenders->Slots.Find(BackTop);
    // Where the attackers advance, they need the place of the fallen defender, so his slot is
    // hidden; otherwise he stays visible.
    EXPECT_EQ(fallen.Bindings->Object().ActiveSelf(), !c.advances) << "the attackers go there";
  }
}

TEST_F(BattleTimelineBuilderTest, WhatTheServerSaysOfAHitIsSeen) {
  Cast resisted = Blow(Attacker(FrontTop), Defender(FrontTop), {});
  // Leaves a hit that changes no number, so that the message is all there is to show.
  resisted.outcomes.front().stat.reset();
  resisted.outcomes.front().message = Server::OptionallyLocalisedString{.content = "Resisted"};
  Cast freed = resisted;
  // Removing an effect could bring words of its own; those of the server must still be the ones
  // seen.
  freed.outcomes.front().effectRemoved = Server::BattleAnimationEffect{1, SkillEffectTypes::Stun};
  Enter();
  for (const Cast& cast : {resisted, freed}) {
    Watch({Tell({{Step(RunPassiveSkills), Step(Caster, {cast})}})});
    const BattleGridSlot& hit = **Playback().Waves().front().Defenders->Slots.Find(FrontTop);
    const SceneObject& words = *hit.OccupantBindings->BuffRoot;
    EXPECT_TRUE(Until([&] {
      // The text alone isn't enough: it may already be set while the group around it is still
      // transparent.
      return *words.Get<Text>()->text == "Resisted" && words.Get<CanvasGroup>()->opacity > 0.9f;
    }));
  }
}

TEST_F(BattleTimelineBuilderTest, EffectsEndWithTheirBattle) {
  const auto guard = [](bool isAdded) {
    Cast cast = Blow(Attacker(FrontTop), Attacker(FrontTop), {});
    // Takes out the empty change from Blow, so the outcome does nothing but add or remove the
    // effect.
    cast.outcomes.front().stat.reset();
    (isAdded ? cast.outcomes.front().effectAdded : cast.outcomes.front().effectRemoved) =
        Server::BattleAnimationEffect{1, SkillEffectTypes::Guard};
    return cast;
  };
  Enter();
  // This battle ends with the guard still in force, since nothing in it removes the effect.
  const std::string first = Tell({{Step(RunPassiveSkills, {guard(true)})}});
  WatchToEnd({first, Tell({{Step(RunPassiveSkills, {guard(true)}),
                            Step(EffectExpired, {guard(false)})}})});
  const BattleGridSlot& slot = **Playback().Waves().back().Attackers->Slots.Find(FrontTop);
  // The second battle adds one guard and removes one. If the first battle's guard were carried
  // over, one would be left.
  EXPECT_EQ(*slot.OccupantBindings->SkillOutcomeEffects[SkillEffectTypes::Guard], 0);
}

TEST_F(BattleTimelineBuilderTest, ASkillThatMissesLeavesTheCameraWhereItIs) {
  Cast howl = Blow(Attacker(FrontTop), Defender(FrontTop), {});
  howl.skillInfo = Server::BattleSkillInfo{
      .type = CRCUtils::GenerateInt("Howl"), .subType = {int(SkillSubTypes::Attack)}, .level = 1};
  // A skill without outcomes has hit nobody, although its receivers are still listed.
  howl.outcomes.clear();
  Enter();
  // The round after the skill gives the replay something to go on to.
  Watch({Tell({{Step(RunPassiveSkills), Step(Caster, {howl}), Step(Round)}})});
  const Transform& camera = Playback().stage->animationCamera->GetTransform();
  const Vector3 rest = camera.LocalPosition();
  // Ends at the first movement or when the replay is over, whichever comes first. The comparison
  // below then tells which it was.
  ASSERT_TRUE(Until([&] { return camera.LocalPosition() != rest || *Playback().IsFinished; }));
  EXPECT_EQ(camera.LocalPosition(), rest);
}

}  // namespace
