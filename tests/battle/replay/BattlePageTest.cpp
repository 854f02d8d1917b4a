/*
 * Opens the battle page with the ids of one or more logs, waits until the replay runs and then
 * uses it as a player would: pausing, dragging the timeline, tapping its buttons. What the scene
 * shows is read back from the playback's waves, its stage and the camera. Battles that the local
 * world lacks are first pushed through a test server. The playback can be reached only once the
 * page has opened, so the tests wait before they touch it. The two tests at the end check the
 * marks over the timeline without any scene.
 */
#include "battle/replay/BattlePage.h"

#include "battle/replay/BattleResultView.h"
#include "engine/animation/SkeletalAnimation.h"
#include "engine/assets/Sprite.h"
#include "engine/content/Assets.h"
#include "engine/language/CRCUtils.h"
#include "engine/objects/Scenes.h"
#include "engine/world/Camera.h"
#include "engine/world/SpriteRenderer.h"
#include "enums/BattleLogInfoTypes.h"
#include "enums/BattleSkills.h"
#include "enums/BattleTypes.h"
#include "enums/ReportTypes.h"
#include "enums/SkillSubTypes.h"
#include "enums/SquadGridTypes.h"
#include "enums/Stats.h"
#include "enums/Terrains.h"
#include "model/arena/ArenaState.h"
#include "session/SessionTest.h"
#include "ui/pages/TutorialFacts.h"

namespace {

/// Watches battles that the player of the local world has fought.
class BattlePageTest : public SessionTest {
 protected:
  // Returns as soon as the page is asked for, so callers still have to wait for the replay. A
  // failed ASSERT here leaves this function but not the test that called it.
  void Watch(std::vector<std::string> logs) {
    Start();
    ASSERT_TRUE(EntersGame());
    MenuSystem::MoveToPage(
        {Page::s_menu_battle_anamatic, BattleLogDisplayDialogParameters(std::move(logs))});
  }
  // Needs an open battle page, since the handle is dereferenced unchecked. IsPlaying can be asked
  // at any time and answers false while there is no playback.
  static BattlePlayback& Playback() { return *Scenes::FindFirst<BattlePlayback>(); }
  static bool IsPlaying() {
    const Handle<BattlePlayback> playback = Scenes::FindFirst<BattlePlayback>();
    return playback && playback->IsPlaying;
  }

  // Expects a game that is already entered. The battle watched before may still be playing, so
  // IsPlaying alone would be true too early; the id of the first wave tells them apart.
  void WatchNext(const std::string& log) {
    MenuSystem::MoveToPage({Page::s_menu_battle_anamatic, BattleLogDisplayDialogParameters(log)});
    ASSERT_TRUE(Until([&] {
      return IsPlaying() && !Playback().Waves().empty() &&
             Playback().Waves().front().Log->Id == log;
    })) << log;
  }

  /// A battle that the world itself knows nothing of. Its id is "told".
  void WatchTold(Server::BattleLog log, Server::BattleLogReport battle) {
    TestServer server{world.game};
    Start();
    ASSERT_TRUE(EntersGame());
    // Overwrites the ids and the type of whatever report the test hands in, so a test can't choose
    // those itself.
    battle.battleLogId = log.id = log.logHash = "told";
    battle.battleType = BattleTypes::PlayerTile;
    log.report = Server::Report{.type = ReportTypes::BattleLog, .battleLogReport = battle};
    server.Push(log);
    MenuSystem::MoveToPage(
        {Page::s_menu_battle_anamatic, BattleLogDisplayDialogParameters("told")});
    // Waits for the result and not for playing, because some tests tell a battle without a single
    // step.
    ASSERT_TRUE(Until([] {
      const auto result = Scenes::FindFirst<BattleResultView>();
      return result && *result->IsShown;
    }));
  }

  /// Where everybody stands, how many troops they have, who is seen, and where the camera is.
  static std::vector<float> Picture() {
    // A flat list in a fixed order, so that two pictures can be compared number by number. A slot
    // takes 11 numbers: four for its root, four for its figure, then troops, highlight and the
    // length of its text. A mismatch at index 19 is thus the troop count of the second slot.
    std::vector<float> picture;
    const auto add = [&](const SceneObject& object) {
      const Vector3 at = object.GetTransform().Position();
      picture.insert(picture.end(), {at.x, at.y, at.z, float(object.ActiveSelf())});
    };
    for (const BattleWave& wave : Playback().Waves()) {
      for (const Ref<BattleTeam>& team : {wave.Attackers, wave.Defenders}) {
        for (const auto& [place, slot] : team->Slots) {
          add(*slot->AnimationRoot);
          add(*slot->Figure);
          picture.push_back(slot->OccupantBindings->Stats[Stats::TroopCount]);
          picture.push_back(float(*slot->Bindings->Highlight));
          picture.push_back(float(slot->OccupantBindings->SkillOutcomeText->size()));
        }
      }
    }
    // The camera supplies the last four numbers.
    add(Playback().stage->animationCamera->Object());
    return picture;
  }
  // Takes the same way as a drag of the timeline, with 0 for its start and 1 for its end. The ten
  // frames let the scene catch up before anyone looks at it.
  void Seek(float part) {
    Playback().OnTimelineValueChanged(part);
    Frames(10, 0.05);
  }
};

// A siege without a defender, one with him, a ballista from outside, a revival, effects that come
// and go, and a log that nobody can make sense of.
TEST_F(BattlePageTest, AnyMomentLooksAsIfItHadBeenPlayedTo) {
  // This battle merely brings the player into the game; the loop watches the others one after
  // another.
  Watch({"nest"});
  ASSERT_TRUE(Until(IsPlaying));
  for (const char* log : {"forest", "gate", "watchtower", "boss", "rumour"}) {
    WatchNext(log);
    Playback().SetPlaying(false);
    Seek(0);
    const std::vector<float> beginning = Picture();
    // The loop has no step of its own: the replay moves on by 37 frames, about 1.2 s, and its
    // progress becomes the next part. Each round goes on from the moment sought at the end of the
    // one before.
    for (float part = 0; part < 0.99f;) {
      Playback().SetPlaying(true);
      Frames(37, 1 / 30.0);
      Playback().SetPlaying(false);
      part = Playback().PlaybackProgressScale;
      const std::vector<float> played = Picture();
      Seek(0);
      // Going back has to restore the beginning almost exactly, while a moment sought again may
      // differ from the played one by up to half a unit.
      EXPECT_THAT(Picture(), testing::Pointwise(testing::FloatNear(0.001f), beginning)) << part;
      Seek(part);
      ASSERT_THAT(Picture(), testing::Pointwise(testing::FloatNear(0.5f), played))
          << log << " at " << part;
    }
  }
}

TEST_F(BattlePageTest, ThePlayerStopsGoesBackAndWatchesAgain) {
  Watch({"forest"});
  ASSERT_TRUE(Until(IsPlaying));
  TapOnceThere("pause");
  EXPECT_EQ(Camera::InOrder().size(), 1u) << "nobody else's world is seen";
  EXPECT_FALSE(Search("city", SceneObject::Inactive::Skipped));
  EXPECT_FALSE(IsPlaying());
  // Counts the defenders of the first wave who are out of troops at the moment shown.
  const auto fallen = [] {
    const auto& slots = Playback().Waves().front().Defenders->Slots;
    return std::ranges::count_if(slots, [](const auto& one) {
      return one.value->OccupantBindings->Stats[Stats::TroopCount] == 0;
    });
  };
  // The point is given in parts of the widget's size: nine tenths along the line, at half its
  // height.
  Tap("timeline", {0.9f, 0.5f});
  EXPECT_TRUE(Until([&] { return fallen() == 2; }));
  Tap("timeline", {0.1f, 0.5f});
  EXPECT_TRUE(Until([&] { return fallen() == 0; })) << "they stand up again";
  // Moving along the timeline must not start a replay that the player has stopped.
  EXPECT_FALSE(IsPlaying());
  TapOnceThere("to_result");
  ASSERT_TRUE(Until([this] { return bool(UsableWidget("again")); }));
  // A tap at the far left edge of the shade puts the result away, so that it can be called up a
  // second time.
  Tap("shade", {0.01f, 0.5f});
  TapOnceThere("to_result");
  TapOnceThere("again");
  EXPECT_TRUE(Until([] { return IsPlaying() && Playback().PlaybackProgressScale < 0.1f; }));
}

TEST_F(BattlePageTest, NothingHappensWhileTheGuideSpeaks) {
  Watch({"forest"});
  ASSERT_TRUE(Until(IsPlaying));
  bool speaks = true;
  // The replay asks this function while it runs, so changing the local variable is enough to let
  // it go on.
  TutorialFacts::AwaitsPlayer = {kNoOwner, [&] { return speaks; }};
  const float before = Playback().PlaybackProgressScale;
  // Forty frames make two seconds. The comparison below is exact: not even one frame may slip
  // through.
  Frames(40, 0.05);
  EXPECT_EQ(Playback().PlaybackProgressScale, before);
  speaks = false;
  EXPECT_TRUE(Until([&] { return Playback().PlaybackProgressScale > before; }));
}

TEST_F(BattlePageTest, AfterAPauseOfTheDeviceItGoesOnWhereItStood) {
  Watch({"forest"});
  ASSERT_TRUE(Until(IsPlaying));
  const float before = Playback().PlaybackProgressScale;
  // One single frame of ten seconds, as after the device was asleep. Counted in full, it would
  // carry the replay far ahead.
  Frames(1, 10);
  EXPECT_NEAR(Playback().PlaybackProgressScale, before, 0.05f);
  // A touch on the field hides the controls, which the next line makes sure of before the back key
  // is tried.
  TapOnceThere("touch");
  ASSERT_FALSE(UsableWidget("controls/close"));
  Hit(Key::Back);
  EXPECT_TRUE(Reaches(Page::s_menu_city_map)) << "also without the controls";
}

TEST_F(BattlePageTest, ABattleThatIsNoLongerKeptLeadsBackWithAWord) {
  // One missing log is enough to give up the whole replay, although the first battle is there.
  Watch({"forest", "long gone"});
  EXPECT_TRUE(Shows(Page::s_dialog_general_info));
  EXPECT_TRUE(Reaches(Page::s_menu_city_map));
}

TEST_F(BattlePageTest, TheFieldFillsWindowsOfAnyShape) {
  Watch({"gate"});
  ASSERT_TRUE(Until(IsPlaying));
  Playback().SetPlaying(false);
  // Gives the screen x of a point that lies x units beside the object's middle. The scale is taken
  // without its sign, so that in a mirrored picture a negative x still means the left edge.
  const auto onScreen = [](const SceneObject& object, float x) {
    const Transform& place = object.GetTransform();
    const Vector3 edge{x * std::abs(place.WorldScale().x), 0, 0};
    return Playback().stage->animationCamera->WorldToScreen(place.Position() + edge).x;
  };
  // From a very wide window, 3.56 to 1, down to an almost square one, 1.33 to 1.
  for (const Vector2 size : {Vector2{1600, 720}, {2560, 720}, {960, 720}}) {
    // Sought before the window changes, so that the check below shows whether the resize has moved
    // the timeline.
    Seek(0.9f);
    Screen::size = size;
    Frames(3);
    EXPECT_NEAR(Playback().PlaybackProgressScale, 0.9f, 0.01f) << "it goes on where it was";
    for (const float part : {0.9f, 0.0f}) {  // the siege takes the camera to the right
      Seek(part);
      for (const char* layer : {"ground", "back", "front"}) {
        // Starts with the edges swapped: if no sprite of the layer is found, left stays at the
        // full width and both checks fail.
        float left = size.x, right = 0;
        for (const Handle<SpriteRenderer>& drawn : Scenes::FindAll<SpriteRenderer>()) {
          if (!drawn->Name().starts_with(layer) || !drawn->sprite) continue;
          // The sprite's width in pixels becomes world units, and half of that reaches from the
          // middle to an edge.
          const float half = drawn->sprite->part.size.x / Sprite::kUnits / 2;
          left = std::min(left, onScreen(drawn->Object(), -half));
          right = std::max(right, onScreen(drawn->Object(), half));
        }
        EXPECT_LE(left, 0) << layer << size.x << " at " << part;
        EXPECT_GE(right, size.x) << layer << size.x << " at " << part;
      }
    }
    const auto& attackers = Playback().Waves().front().Attackers->Slots;
    // The last moment sought was 0, so this looks at the commander where the battle begins: he
    // must not be cut off on the left, even in the narrowest window.
    EXPECT_GT(onScreen(*(**attackers.Find(SquadGridTypes::Commander)).Figure, -0.4f), 0);
    float last = 0;  // of the marks over the timeline
    for (const Handle<TimelineBookmarkIcon>& mark : Scenes::FindAll<TimelineBookmarkIcon>()) {
      last = std::max(last, On(mark->Object()).x);
    }
    EXPECT_NEAR(last, On("marks", {1, 0.5f}).x, 30) << "the siege ends the line";
  }
}

// The report of a battle that an ally has won speaks of a victory, too.
TEST_F(BattlePageTest, AnAllysDefenceIsAVictory) {
  Server::BattleLogReport battle;
  battle.attackerPlayerId = "5";  // Corvane, an enemy
  // Neither side is the player himself, whose id is "1". Whether he has won has to follow from the
  // side his ally is on.
  battle.defenderPlayerId = battle.victorId = "4";
  WatchTold({.log = Server::BattleLogEntry()}, battle);
  EXPECT_TRUE(Scenes::FindFirst<BattleResultView>()->HasWon);
  const Handle<BattlePage> page = Scenes::FindFirst<BattlePage>();
  // The attacker is the enemy here, so the colours go by friend and foe, not by attack and
  // defence.
  EXPECT_EQ(*page->AttackerFill, page->foesFill) << "each side has its colour";
  EXPECT_EQ(*page->DefenderFill, page->ownFill);
}

TEST_F(BattlePageTest, WhoHasLostHisLandIsToldSo) {
  Server::BattleLogReport battle{.mapLocation = Server::Coord{43, 27}, .linkedLand = true};
  // The attacker wins against the player, who has the id "1" and was the defender of linked land.
  battle.attackerPlayerId = battle.victorId = "5";
  battle.defenderPlayerId = "1";
  WatchTold({.log = Server::BattleLogEntry()}, battle);
  EXPECT_EQ(*TextOf("no_gain")->text, "The land was taken.");
}

// Each blow also burns: the parts of the skill take turns.
TEST_F(BattlePageTest, WhatHappensToOneFighterKeepsItsOrder) {
  // Both squads are a single wolf with 100 troops in the same place, so attacker and defender
  // differ only in their player.
  const auto wolf = [](const char* player) {
    Server::BattleSquadSlot slot{.squadGridType = SquadGridTypes::FrontTop,
                                 .cardId = CRCUtils::GenerateInt("MistWolf")};
    slot.stats = {{Stats::TroopCount, 100}};
    return Server::BattleSquad{.cards = {slot}, .playerId = player};
  };
  Server::BattleAnimationSkillCast cast{
      .skillInfo = Server::BattleSkillInfo{.type = int(BattleSkills::Basic)},
      .caster =
          Server::BattleAnimationParticipant{.attackerSquadGridType = SquadGridTypes::FrontTop},
      .defenderReceiverSquadGridTypes = {SquadGridTypes::FrontTop}};
  float troops = 100;
  // Ten troops go with each part: 100 to 90, 90 to 80, and so on down to 50. If all attacks were
  // shown before the burns, the last change would be the one from 70 to 60 and the count would end
  // at 60.
  for (SkillSubTypes part : {SkillSubTypes::Attack, SkillSubTypes::Inflict, SkillSubTypes::Attack,
                             SkillSubTypes::Inflict, SkillSubTypes::Attack}) {
    // Takes the old count and lowers the running one in a single step, so each outcome begins
    // where the one before it ended.
    const float before = std::exchange(troops, troops - 10);
    cast.outcomes.push_back(
        {.stat = Server::BattleAnimationStatChange{Stats::TroopCount, before, troops},
         .target =
             Server::BattleAnimationParticipant{.defenderSquadGridType = SquadGridTypes::FrontTop},
         .skillInfo = Server::BattleSkillInfo{.type = int(BattleSkills::Basic),
                                              .subType = {std::int32_t(part)}}});
  }
  Server::BattleLogEntry strike{.type = BattleLogInfoTypes::Caster};
  strike.battleAnimationSkillCasts = {cast};
  Server::BattleLog log{.log = Server::BattleLogEntry{.type = BattleLogInfoTypes::Log}};
  // The passive skills form the opening; the strike follows as a step of its own.
  log.log->children = {Server::BattleLogEntry{.type = BattleLogInfoTypes::RunPassiveSkills},
                       strike};
  log.attacker = wolf("1");
  log.defender = wolf("5");
  WatchTold(log, {});
  EXPECT_EQ(*Playback().DefenderTroops, 50);
}

TEST_F(BattlePageTest, LandThatIsFoughtForLiesOnTheGround) {
  constexpr float kShore = 0.64f;  // of the screen's height: behind it are the lake and the sky
  Server::BattleLogReport battle;
  battle.mapLocation = Server::Coord{43, 27};
  // Without a terrain the picture of the land has to come from elsewhere; the test expects a tile
  // of grass.
  battle.mapLocationTerrainType = battle.mapLocationBattleTerrainType = Terrains::None;
  WatchTold({.log = Server::BattleLogEntry()}, battle);
  const Handle<SpriteRenderer> land = Named("land").Get<SpriteRenderer>();
  ASSERT_TRUE(land->sprite == Assets::Find<Sprite>("tiles/grass-0"));
  const Vector3 place = Scenes::FindFirst<Camera>()->WorldToScreen(land->GetTransform().Position());
  // Screen y counts from below, so on a screen 720 high the land must lie under 460.8.
  EXPECT_LT(place.y / Screen::size.y, kShore);
}

TEST_F(BattlePageTest, AFigureWithASkeletonBreathesWithTheTimeline) {
  WritePage("example_empty");  // links the game's content
  // Both files have to be written before Watch starts the game. The lengths matter: idle and
  // attack last two seconds, so the short waits below don't reach the end of either.
  WriteContent("skeletons/beast.json", R"({"picture": "battle/fighters/bear",
    "parts": [{"name": "body", "area": [0, 0, 20, 20]}],
    "animations": {"idle": {"length": 2}, "attack": {"length": 2}, "hit": {"length": 0.4}}})");
  WriteContent("templates/fighter_bear.json", R"({"name": "fighter",
    "components": {"Animator": {"controller": "battle_fall"}},
    "children": [{"name": "figure",
      "components": {"SkeletalAnimation": {"skeleton": "beast", "animation": "idle"}}}]})");
  Watch({"forest"});
  ASSERT_TRUE(Until(IsPlaying));
  Handle<SkeletalAnimation> bear;
  for (const auto& [place, slot] : Playback().Waves().front().Attackers->Slots) {
    // Figures without a skeleton are passed over; the bear gets one from the template written
    // above.
    if (const auto found = slot->Figure->Get<SkeletalAnimation>()) bear = found;
  }
  ASSERT_TRUE(bear);
  Playback().SetPlaying(false);
  float before = bear->Time();
  Frames(5, 0.05);
  // Compared exactly, because a stopped replay must hold the skeleton still as well.
  EXPECT_EQ(bear->Time(), before);

  Playback().SetPlaying(true);
  // The bear has to leave idle first. Waiting for idle alone would succeed at once, before any
  // blow.
  ASSERT_TRUE(Until([&] { return bear->animation != "idle"; }));
  ASSERT_TRUE(Until([&] { return bear->animation == "idle"; }));
  before = bear->Time();
  Frames(5, 0.05);
  EXPECT_GT(bear->Time(), before) << "it goes on after its blow";
}

TEST_F(BattlePageTest, TheReplayWaitsWhileThePlayerReadsOfASkill) {
  Watch({"watchtower"});
  ASSERT_TRUE(Until(IsPlaying));
  ASSERT_TRUE(Until([] { return *Playback().stage->SkillText == "Dazzle"; }));
  Frames(10, 0.02);  // its name appears
  ASSERT_TRUE(UsableWidget("skill"));
  Tap(*UsableWidget("skill"));
  ASSERT_TRUE(Until([] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_skill_info; }));
  // Opening the dialog pauses the replay and closing it starts it again, without any tap on the
  // controls.
  EXPECT_FALSE(IsPlaying());
  DialogSystem::CloseCurrentPage();
  EXPECT_TRUE(Until(IsPlaying));
}

// Nothing happened in it, and yet there is a way out.
TEST_F(BattlePageTest, AnEmptyBattleCanBeLeft) {
  Watch({"silence"});
  // Doesn't wait for the replay to play, since there is nothing to play.
  TapOnceThere("leave");
  EXPECT_TRUE(Reaches(Page::s_menu_city_map));
}

TEST_F(BattlePageTest, ABattleThatIsGoneLeadsBack) {
  Watch({"unknown"});
  EXPECT_TRUE(Until([] { return MenuSystem::CurrentlyOpenPage() == Page::s_menu_city_map; }));
  // Had the spinner stayed, the player would be back on the map but unable to touch anything.
  EXPECT_TRUE(Until([] { return !GlobalSpinner::BlocksTouches(); }));
}

TEST_F(BattlePageTest, WavesFollowEachOtherToTheEnd) {
  Watch({"nest", "gate"});
  ASSERT_TRUE(Until(IsPlaying));
  ASSERT_EQ(Playback().Waves().size(), 2u);
  // The same squad fights both waves, so they share one team object instead of a copy.
  EXPECT_EQ(Playback().Waves()[0].Attackers, Playback().Waves()[1].Attackers);
  // The reference is kept through all the seeks below, which rely on slots that are not rebuilt
  // while the timeline moves.
  const BattleGridSlot& commander =
      **Playback().Waves()[1].Defenders->Slots.Find(SquadGridTypes::Commander);
  float advanced = 0;  // the siege takes the camera there
  for (float part = 0.3f; part < 1; part += 0.05f) {
    Seek(part);
    EXPECT_FALSE(commander.OccupantBindings->HUDRoot->ActiveSelf()) << "he has no troops";
    const float place = Playback().stage->animationCamera->GetTransform().Position().x;
    // Measured against the farthest place so far: the camera may sway back by up to two units, but
    // not return to where the wave began.
    EXPECT_GT(place, advanced - 2) << "it goes back at " << part;
    advanced = std::max(advanced, place);
  }
  // Without this, a camera that never moved would pass the loop above.
  EXPECT_GT(advanced, 3);
  Seek(1);
  // At the very end there is nothing left to play, so starting the replay has to stop it again and
  // complete the battle.
  Playback().SetPlaying(true);
  EXPECT_TRUE(Until([] { return !IsPlaying(); })) << "it stops at its end";
  EXPECT_TRUE(Playback().stage->BattleComplete);
  TapOnceThere("again");
  EXPECT_TRUE(Until([] { return Playback().PlaybackProgressScale < 0.1f; })) << "and begins anew";
  EXPECT_FALSE(Playback().stage->BattleComplete);
  TapOnceThere("close");
  EXPECT_TRUE(Reaches(Page::s_menu_city_map));
  // The playback object is still found after leaving, but it no longer holds any battle.
  EXPECT_TRUE(Playback().Waves().empty());
}

// Two squads wait in the second contest: the player watches both battles as one.
TEST_F(BattlePageTest, AContestInTheArenaCanHaveSeveralBattles) {
  Start();
  ASSERT_TRUE(EntersGame());
  ArenaState& arena = *ArenaState::Instance;
  // Campaign and squad are set before the request, and the contest below before it is entered.
  arena.CampaignId = "heath";
  arena.SquadId = "arena";
  arena.RequestArenaCampaigns();
  ASSERT_TRUE(Until([&] { return arena.IsUpToDate(); }));
  for (const char* contest : {"heath1", "heath2"}) {
    arena.ContestId = contest;
    // A contest can be entered only after the one before has been dealt with.
    ASSERT_TRUE(Until([] { return !ArenaState::IsEntering(); }));
    arena.EnterArenaCampaignContest();
    ASSERT_TRUE(Until([&] {
      // May be null until the contests have been brought up to date, hence the check before
      // HasWon. The id of the first log then makes sure that it isn't the previous contest that is
      // still playing.
      const Ref<ArenaContest> fought = arena.Contests[contest];
      return IsPlaying() && fought && fought->HasWon &&
             Playback().Waves().front().Log->Id == fought->BattleLogIds.front();
    })) << contest;
  }
  EXPECT_EQ(Playback().Waves().size(), 2u);
  // At the end of both battles the attackers have paid with some troops and the defenders have
  // none left.
  Seek(1);
  EXPECT_LT(Playback().AttackerTroops, *Playback().AttackerTroopsAtFirst);
  EXPECT_EQ(*Playback().DefenderTroops, 0);
}

// Falls that lie close together share a mark, with a half for each side.
TEST(BattlePlaybackTest, MarksAreMerged) {
  using enum BattleBookmark::Kind;
  using Mark = BattlePlayback::Mark;
  // With a reach of 110, the falls at 10, 60, 70 and 90 form one group at 10: two attackers in one
  // half, two defenders in the other. The fall at 300 is too far away and keeps a whole mark. The
  // new round at 15 is no fall, so it stays by itself.
  const std::vector<Mark> merged = BattlePlayback::Merge({{AttackerMonsterDeath, 10},
                                                          {NewRound, 15},
                                                          {AttackerMonsterDeath, 60},
                                                          {DefenderMonsterDeath, 70},
                                                          {DefenderMonsterDeath, 90},
                                                          {DefenderMonsterDeath, 300}},
                                                         110);
  ASSERT_EQ(merged.size(), 4u);
  EXPECT_EQ(std::tuple(merged[0].count, merged[0].isHalf), std::tuple(2, true));
  EXPECT_EQ(merged[1].kind, NewRound);
  EXPECT_EQ(std::tuple(merged[2].count, merged[2].isHalf, merged[2].x), std::tuple(2, true, 10.0f));
  EXPECT_EQ(std::tuple(merged[3].count, merged[3].isHalf), std::tuple(1, false));
}

TEST(BattlePlaybackTest, NoMarkCoversAnother) {
  using enum BattleBookmark::Kind;
  // The two halves belong together at 100, although a round lies between them in the list. The
  // round at 105 is pushed to 130 or beyond, and the one at 290 is drawn back to 240 or less,
  // because the siege keeps its place at 300.
  std::vector<BattlePlayback::Mark> marks = {{AttackerMonsterDeath, 100, 1, true},
                                             {NewRound, 105},
                                             {DefenderMonsterDeath, 100, 1, true},
                                             {NewRound, 290},
                                             {Siege, 300}};
  BattlePlayback::SpreadOut(marks, 300);
  EXPECT_EQ(marks[0].x, 100);
  EXPECT_EQ(marks[1].x, 100) << "halves stand together";
  EXPECT_GE(marks[2].x, 130);
  EXPECT_LE(marks[3].x, 240) << "the damage stands before the mark of the siege";
  EXPECT_EQ(marks[4].x, 300);
}

}  // namespace
