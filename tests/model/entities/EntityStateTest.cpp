/*
 * Checks how the client keeps the player's entities: pushes from the test server go in, and the
 * lists, upgrade queues, events and outgoing requests are read back. A push replaces the objects
 * it names, so a test holds an old Ref to watch an open request and looks the id up again for the
 * present state. A request makes its entity busy until it is answered and dirty while the order is
 * open. Refuse, Hold, Release and Cut on the test server decide how that ends. Further tests cover
 * what an entity derives from its definitions, such as levels, locks and free minutes.
 */
#include "model/entities/EntityState.h"

#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "enums/Entities.h"
#include "enums/EntityCategories.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/ResearchCategories.h"
#include "enums/Resources.h"
#include "model/StateFacts.h"
#include "model/StateTest.h"
#include "model/entities/CityFacts.h"
#include "model/player/PrerequisiteProgress.h"
#include "net/SessionEvents.h"
#include "protocol/AllianceHelp.h"
#include "protocol/Definitions.h"
#include "support/ComeBackSoon.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum EntityCategories;

// The numbers only tie the definitions in the fixture to the entities pushed by the tests.
// Entities(99) is left undefined on purpose of the tests that need an unknown type.
constexpr auto kHut = Entities(1), kRock = Entities(2), kGate = Entities(3), kNode = Entities(4),
               kAllied = Entities(5), kSkill = Entities(6), kSolo = Entities(7),
               kConqueror = Entities(8);
constexpr auto kHere = CityTiles(1), kThere = CityTiles(2);
constexpr auto kBite = SkillTypes(9);
constexpr auto kGrey = ResearchCategories(5);

/// Nothing stands in the player's city at first.
class EntityStateTest : public StateTest {
 protected:
  // The shutdown empties the state before the definitions go in. The listeners are added last, so
  // that heard starts without the pushes made here.
  EntityStateTest() {
    SessionEvents::_onShutdown();
    // Level 0 is one of the entries: levels(5) makes six of them and a highest level of 5, while
    // levels(0) makes a thing that cannot be raised.
    auto levels = [](int highest) {
      std::vector<Server::EntityUpgradeDefinition> all;
      for (int i = 0; i <= highest; ++i) all.push_back({.level = i});
      return all;
    };
    server.Push(Server::UpdateGameDefinitions{
        .entities = {
            {.type = kHut, .upgrades = levels(5), .category = City, .canDelete = true},
            {.type = kRock,
             .upgrades = levels(1),
             .category = City,
             .canDelete = true,
             .startLocked = true},
            {.type = kGate, .upgrades = levels(3), .category = City, .startLocked = true},
            {.type = kNode,
             .upgrades = levels(2),
             .category = ResearchTree,
             .researchCategory = kGrey},
            {.type = kAllied, .upgrades = levels(4), .category = AllianceResearch},
            {.type = kSkill, .upgrades = levels(1), .category = MonsterSkill, .skillType = kBite},
            {.type = kSolo, .upgrades = levels(0), .category = City},
            {.type = kConqueror,
             .upgrades = levels(1),
             .category = ResearchTree,
             .researchCategory = ResearchCategories::FarmerConqueror}}});
    PushMe([](auto&) {});
    // All three events write into one string, so a test sees their order as well: "-a c " means
    // that a was destroyed before c was updated.
    auto hear = [this](std::string kind) {
      return Callback<void(const EntityState::List&)>{kNoOwner, [=, this](const auto& entities) {
                                                        for (const auto& one : entities) {
                                                          heard += kind + one->ID + " ";
                                                        }
                                                      }};
    };
    EntityState::EntitiesUpdated += hear("");
    EntityState::EntitiesDestroyed += hear("-");
    EntityState::EntitiesUnlocked += hear("!");
  }

  static EntityState& State() { return *EntityState::Instance; }
  // Gives null for an id that is not there, which the tests use to check that something is gone.
  static Ref<Entity> Get(const std::string& id) { return State().EntitiesById[id]; }
  Ref<Entity> Push(Server::Entity record) {
    // The id is copied first because the record is moved into the message. The result is null when
    // the state does not keep the entity.
    const std::string id = record.id;
    server.Push(Server::UpdateEntityState{.entities = {std::move(record)}});
    return Get(id);
  }
  /// An upgrade that runs for a minute from then on.
  static Server::EntityUpgrade Running(double from, int level = 2) {
    return {.startTime = In(from), .endTime = In(from + 60), .level = level};
  }
  // Hands out what was heard and empties it, so each check sees only what came since the last one.
  std::string Heard() { return std::exchange(heard, ""); }
  static std::string Ids(const EntityState::List& entities) {
    std::string ids;
    for (const Ref<Entity>& one : entities) ids += one->ID + " ";
    return ids;
  }

  std::string heard;
};

TEST_F(EntityStateTest, EveryPushBringsNewObjects) {
  const Ref<Entity> first = Push({.id = "a", .type = kHut, .level = 1, .location = {kHere}});
  Push({.id = "b", .type = kHut, .level = 2, .location = {kThere}});
  EXPECT_EQ(State().EntitiesByType[kHut], Get("b"));
  const Ref<Entity> second = Push({.id = "a", .type = kHut, .level = 2, .location = {kHere}});
  // The old object stays as it was. Whoever holds it, such as an open page, keeps reading level 1
  // until he looks the id up again.
  EXPECT_NE(first, second);
  EXPECT_EQ(first->Level, 1);
  // An entity that is replaced moves to the end of the list, so a now stands behind b.
  EXPECT_EQ(Ids(State().Entities), "b a ");
  EXPECT_EQ(Heard(), "a b a ");
  EXPECT_EQ(State().EntitiesAtLevel(kHut, 2), 2);
  EXPECT_EQ(State().HighestEntityLevel(kNode), 0);

  // What is gone is told as it is now, and another one of its kind takes its place.
  Push({.id = "a", .type = kHut, .level = 0});
  EXPECT_EQ(Heard(), "-a ");
  EXPECT_FALSE(Get("a"));
  EXPECT_EQ(State().EntitiesByType[kHut], Get("b"));
  EXPECT_EQ(Ids(State().Entities), "b ");

  Push({.id = "x", .type = Entities(99), .level = 1});  // its type is not defined
  EXPECT_FALSE(Get("x"));
  SessionEvents::_onShutdown();
  EXPECT_THAT(State().Entities, IsEmpty());
  EXPECT_FALSE(State().CurrentUpgrade(City));
}

TEST_F(EntityStateTest, WhatHasNoLevelMayStayOrGo) {
  struct Case {
    Entities type;
    bool isUpgraded, isKept, isFake;
  };
  // A hut without a level is gone unless it is being built. A gate starts locked and is kept, so
  // that it can be unlocked. Research is kept as a fake one that can still be started, and as a
  // real one once it runs; the conqueror's category is left out of this.
  for (const Case& c : {Case{kHut, false, false, false}, Case{kHut, true, true, false},
                        Case{kGate, false, true, false}, Case{kNode, false, true, true},
                        Case{kNode, true, true, false}, Case{kConqueror, false, false, false}}) {
    Server::Entity record{.id = "a", .type = c.type, .level = 0};
    if (c.isUpgraded) record.upgrades = {Running(0, 1)};
    const Ref<Entity> kept = Push(record);
    EXPECT_EQ(bool(kept), c.isKept) << int(c.type);
    EXPECT_EQ(kept && kept->IsFake, c.isFake) << int(c.type);
    // When the entity is not kept both sides are null, so the place by type must have been cleared
    // as well.
    EXPECT_EQ(State().EntitiesByType[c.type], kept);
  }
}

TEST_F(EntityStateTest, TheAlliancesResearchEndsWithTheMembership) {
  Push({.id = "a", .type = kAllied, .level = 3});
  Push({.id = "b", .type = kHut, .level = 1});
  Heard();
  // The clearing comes before the entities of the same push, otherwise c would be removed with the
  // rest. The hut is of another category and is not touched.
  server.Push(Server::UpdateEntityState{.entities = {{.id = "c", .type = kAllied, .level = 1}},
                                        .clearAllianceResearch = true});
  EXPECT_EQ(Heard(), "-a c ");
  EXPECT_FALSE(Get("a"));
  EXPECT_EQ(State().EntitiesByType[kAllied]->Level, 1);
}

TEST_F(EntityStateTest, SkillsAreFoundByTheirKind) {
  // The first skill is pushed at two levels and still listed once: the replaced object must leave
  // this list, too.
  for (int level : {1, 2}) Push({.id = "a", .type = kSkill, .level = level});
  Push({.id = "b", .type = kSkill, .level = 1});
  EXPECT_EQ(Ids(State().GetEntitiesBySkillType(kBite)), "a b ");
  EXPECT_THAT(State().GetEntitiesBySkillType(SkillTypes(3)), IsEmpty());
}

TEST_F(EntityStateTest, QueuesGoByTheStart) {
  // This upgrade runs beside the queue. It is missing from the order and from the count of 3, yet
  // its entity counts as upgrading.
  Server::EntityUpgrade aside = Running(0);
  aside.excludeFromQueue = true;
  // The upgrades of a are given with the later one first. Sorted by their start at 10, 20 and 30
  // they become b2, a2 and a3, across the entities.
  server.Push(Server::UpdateEntityState{
      .entities = {{.id = "a", .type = kHut, .level = 1, .upgrades = {Running(30, 3), Running(20)}},
                   {.id = "b", .type = kHut, .level = 1, .upgrades = {Running(10)}},
                   {.id = "c", .type = kHut, .level = 1, .upgrades = {aside}}}});
  std::string order;
  for (const auto& upgrade : State().UpgradeQueues[City]) {
    order += upgrade->Parent()->ID + std::to_string(upgrade->Level) + " ";
  }
  EXPECT_EQ(order, "b2 a2 a3 ");
  EXPECT_EQ(State().EntitiesUpgrading(City), 3);
  EXPECT_EQ(State().EntitiesUpgrading(ResearchTree), 0);
  EXPECT_TRUE(StateFacts::IsUpgrading("c"));
  EXPECT_FALSE(StateFacts::IsUpgrading("d"));

  // From here b waits for an answer. CurrentUpgrade still gives the first in the queue, while
  // GetUpgradeInProgress passes over b and gives a.
  State().RequestEntityHelp(Get("b"));
  EXPECT_EQ(State().CurrentUpgrade(City)->Parent()->ID, "b");
  EXPECT_EQ(State().GetUpgradeInProgress(City)->Parent()->ID, "a");
  EXPECT_EQ(server.Next<Server::RequestAllianceHelpRequest>().entity->upgrades.size(), 1u);

  // An upgrade outlives the push that replaces its entity.
  const Ref<EntityUpgrade> held = Get("a")->CurrentUpgrade();
  Push({.id = "a", .type = kHut, .level = 3});
  EXPECT_EQ(held->Parent()->Level, 1);
}

TEST_F(EntityStateTest, RequestsSayWhatIsWanted) {
  const Ref<Entity> hut =
      Push({.id = "a", .type = kHut, .level = 3, .location = {kHere}, .upgrades = {Running(0, 4)}});
  for (bool instant : {false, true}) {
    State().RequestEntityUpgrade(hut, instant);
    const auto upgrade = server.Next<Server::RequestEntityUpgrade>();
    EXPECT_EQ(upgrade.id, "a");
    EXPECT_EQ(upgrade.type, kHut);
    // The request carries the level the hut has, 3, and not the 4 it is going to.
    EXPECT_EQ(upgrade.level, 3);
    EXPECT_EQ(upgrade.instant, instant);
    State().RequestEntityRemoval(hut, instant);
    const auto removal = server.Next<Server::RequestEntityRemoval>();
    EXPECT_EQ(removal.id, "a");
    EXPECT_EQ(removal.instant, instant);
  }
  State().RequestEntitySpeedup(hut->CurrentUpgrade(), Resources(5), 7);
  const auto speedup = server.Next<Server::RequestEntitySpeedup>();
  EXPECT_EQ(speedup.id, "a");
  EXPECT_EQ(speedup.speedupType, Resources(5));
  EXPECT_EQ(speedup.amount, 7);
  State().RequestEntityOversight(hut);
  EXPECT_EQ(server.Next<Server::RequestEntityOversight>().id, "a");
}

TEST_F(EntityStateTest, ARefusedRequestLeavesAllAsItWas) {
  world.game.Refuse<Server::RequestEntityUpgrade>();
  world.game.Refuse<Server::RequestEntitySpeedup>();
  Ref<Entity> hut = Push({.id = "a", .type = kHut, .level = 1, .upgrades = {Running(0)}});
  // Watches the object the request was made with, which is the one that has to be freed even if a
  // push has replaced it.
  auto settles = [&] { return Until([&] { return !hut->NetworkBusy; }); };

  Heard();
  State().RequestEntityUpgrade(hut, false);
  // All three marks are set within the call, before the server has heard of it, so a page can
  // block its buttons at once.
  EXPECT_TRUE(hut->NetworkBusy && hut->CurrentUpgrade()->NetworkBusy && State().IsDirty(*hut));
  EXPECT_TRUE(settles());
  EXPECT_FALSE(hut->CurrentUpgrade()->NetworkBusy);
  EXPECT_FALSE(State().IsDirty(*hut));
  // Once when the request is sent and once when it is refused, so that pages redraw both times.
  EXPECT_EQ(Heard(), "a a ");

  int status = 0;
  AckHandler answered{kNoOwner, [&](int, int s) { status = s; }};
  State().RequestEntitySpeedup(hut->CurrentUpgrade(), Resources(5), 2, answered);
  EXPECT_TRUE(settles());
  EXPECT_EQ(status, 1);

  // A push that comes in between is what shows from then on. The order is open all the same.
  world.game.Hold<Server::RequestEntityUpgrade>();
  State().RequestEntityUpgrade(hut, false);
  const Ref<Entity> newer = Push({.id = "a", .type = kHut, .level = 2});
  // The new object was not part of the request. It is dirty because it has the same id, so the
  // order stays visible after the push.
  EXPECT_TRUE(State().IsDirty(*newer));
  Ref<Entity> told;
  // Added after the push, so the first thing it hears is the refusal. That has to name the entity
  // shown now, not the old one that the request holds.
  EntityState::EntitiesUpdated +=
      {kNoOwner, [&](const EntityState::List& list) { told = list.front(); }};
  world.game.Release();
  EXPECT_TRUE(settles());
  EXPECT_EQ(told, newer);
  EXPECT_FALSE(State().IsDirty(*newer));
  // The upgrade belongs to the old object and the newer one has none, so no request is made and
  // the hut does not become busy.
  State().RequestEntitySpeedup(hut->CurrentUpgrade(), Resources(5), 1);  // it is over
  EXPECT_FALSE(hut->NetworkBusy);
}

TEST_F(EntityStateTest, ThePlayerHearsOfEveryRefusal) {
  world.game.Refuse<Server::RequestEntityUpgrade>();
  world.game.Refuse<Server::RequestEntityRemoval>();
  world.game.Refuse<Server::RequestEntityCancelUpgrade>();
  world.game.Refuse<Server::RequestEntitySpeedup>();
  const Ref<Entity> hut = Push({.id = "a", .type = kHut, .level = 1, .upgrades = {Running(0)}});
  const std::function<void()> orders[] = {
      [&] { State().RequestEntityUpgrade(hut, false); },
      [&] { State().RequestEntityRemoval(hut, false); },
      [&] { State().RequestEntityCancelUpgrade(hut); },
      [&] { State().RequestEntitySpeedup(hut->CurrentUpgrade(), Resources::InstantComplete, 1); }};
  const auto isTold = [] {
    return DialogSystem::PageIsOpen(GuiPageIdentifier::s_dialog_general_info);
  };
  for (const std::function<void()>& order : orders) {
    order();
    // Nothing may be said when the order is given; the dialog belongs to the answer. It is closed
    // after each order, as it would otherwise pass for the answer to the next.
    EXPECT_FALSE(isTold());
    EXPECT_TRUE(Until(isTold)) << &order - orders;
    DialogSystem::CloseAllPages(true);
  }

  // It ends by itself before the order arrives.
  world.game.Hold<Server::RequestEntityCancelUpgrade>();
  State().RequestEntityCancelUpgrade(hut);
  // The new record has no upgrade left, so by the time the refusal arrives there is nothing to
  // cancel, and the player need not hear of it.
  Push({.id = "a", .type = kHut, .level = 2});
  world.game.Release();
  EXPECT_TRUE(Until([&] { return !hut->NetworkBusy; }));
  EXPECT_FALSE(isTold());
}

TEST_F(EntityStateTest, WhatIsDoneBeforeItCouldBeStoppedIsNoRefusal) {
  world.game.Refuse<Server::RequestEntityCancelUpgrade>();
  const Ref<Entity> hut = Push({.id = "a", .type = kHut, .level = 1, .upgrades = {Running(0)}});
  State().RequestEntityCancelUpgrade(hut);
  // Unlike above nothing is held: the push is sent while the order is still on its way. The frames
  // after the wait give a late dialog the time to show itself.
  Push({.id = "a", .type = kHut, .level = 2});
  EXPECT_TRUE(Until([&] { return !hut->NetworkBusy; }));
  Frames(5, 0.1);
  EXPECT_FALSE(DialogSystem::PageIsOpen(GuiPageIdentifier::s_dialog_general_info));
}

TEST_F(EntityStateTest, WhoAskedForHelpWaitsForTheAnswerOnly) {
  // The handler sends no push, so it can only be the answer that clears both marks. A building
  // that was ordered stays dirty at this point, as it has yet to come.
  world.game.On<Server::RequestAllianceHelpRequest>([](auto&, const auto&) {});
  const Ref<Entity> hut = Push({.id = "a", .type = kHut, .level = 1, .upgrades = {Running(0)}});
  State().RequestEntityHelp(hut);
  EXPECT_TRUE(State().IsDirty(*hut));
  EXPECT_TRUE(Until([&] { return !hut->NetworkBusy && !State().IsDirty(*hut); }));
}

TEST_F(EntityStateTest, WhatIsFreeIsAskedForOnce) {
  const Ref<Entity> hut = Push({.id = "a", .type = kHut, .level = 1, .upgrades = {Running(0)}});
  // The second tap comes while the first request is open and must not send another. One request is
  // taken below, and then none may follow.
  for (int tap = 0; tap < 2; ++tap) {
    State().RequestEntitySpeedup(hut->CurrentUpgrade(), Resources::InstantComplete, 1);
  }
  server.Next<Server::RequestEntitySpeedup>();
  Frames(5, 0.1);
  EXPECT_FALSE(world.game.Take<Server::RequestEntitySpeedup>());
}

TEST_F(EntityStateTest, ABrokenConnectionFreesWhatWaits) {
  for (bool sessionIsOver : {false, true}) {
    const Ref<Entity> hut = Push({.id = "a", .type = kHut, .level = 1});
    // The request is held, so no answer can free the hut. Only the end of the connection can.
    world.game.Hold<Server::RequestEntityRemoval>();
    State().RequestEntityRemoval(hut, false);
    Frames(3, 0.1);
    EXPECT_TRUE(hut->NetworkBusy);
    if (sessionIsOver) SessionEvents::_onShutdown();
    Heard();
    // Set back before the cut, so that the wait at the end sees the state of the new login and not
    // that of the old one. The second round needs a working line.
    hasState = false;
    world.game.Cut();
    EXPECT_TRUE(Until([&] { return !hut->NetworkBusy; }));
    EXPECT_FALSE(State().IsDirty(*hut));
    // While the session goes on the freed hut is announced after the entities that the login
    // brings, hence the blank in front. After a shutdown nobody is told, since the hut belongs to
    // a session that is over.
    EXPECT_EQ(Heard().ends_with(" a "), !sessionIsOver);  // after what the login brings
    EXPECT_TRUE(Until([&] { return hasState; }));         // connected again
  }
}

TEST_F(EntityStateTest, ResearchThatWasStoppedOnceIsMissedWhenItsNextStartIsLost) {
  ComeBackSoon(world);
  // Without level and upgrades the node is kept as a fake, just as it looks before its first
  // start.
  const Server::UpdateEntityState stopped{.entities = {{.id = "n", .type = kNode}}};
  server.Push(stopped);
  world.game.Hold<Server::RequestEntityUpgrade>();
  State().RequestEntityUpgrade(State().EntitiesByType[kNode], false);
  // The same record arrives again while the start is under way. It must not be taken for the
  // answer, or the loss of the request would pass in silence.
  server.Push(stopped);  // as each login does
  LoseLine();
  EXPECT_TRUE(
      Until([] { return DialogSystem::PageIsOpen(GuiPageIdentifier::s_dialog_general_info); }));
}

TEST_F(EntityStateTest, ABuildingThatIsAskedForIsPendingUntilItComes) {
  // The server accepts the order but sends no building, so the test can look at the time between
  // the answer and the push.
  world.game.On<Server::RequestEntityUpgrade>([](auto&, const auto&) {});
  for (int level : {0, 1}) {  // under construction, or made at once
    const Ref<Entity> planned = New<Entity>(kHut, kHere, 0);
    State().RequestEntityUpgrade(planned, level == 1);
    const auto request = server.Next<Server::RequestEntityUpgrade>();
    // What is only planned has no id. The server gets type and tile instead, and these also tie
    // the building that comes to the plan.
    EXPECT_EQ(request.id, "");
    EXPECT_THAT(request.location, ElementsAre(kHere));
    EXPECT_TRUE(Until([&] { return !planned->NetworkBusy; }));
    // The answer ends the waiting, but the plan stays dirty until its building is there. In the
    // second round that comes at level 1 though the plan has 0, so the level must not count in the
    // match.
    EXPECT_TRUE(State().IsDirty(*planned));
    Push({.id = "a", .type = kHut, .level = level, .location = {kHere}, .upgrades = {Running(0)}});
    EXPECT_TRUE(Until([&] { return !State().IsDirty(*planned); })) << level;
  }
}

TEST_F(EntityStateTest, TellsWhatThePlayerHasUnlocked) {
  world.game.On<Server::RequestEntityUpgrade>([](auto&, const auto&) {});
  Push({.id = "a", .type = kGate, .level = 0});
  Push({.id = "b", .type = kGate, .level = 0});
  // Only a was ordered by the player. Both gates rise to level 1 in one push, but the unlocking is
  // told for a alone, and after the updates.
  State().RequestEntityUpgrade(Get("a"), false);
  Heard();
  server.Push(Server::UpdateEntityState{.entities = {{.id = "a", .type = kGate, .level = 1},
                                                     {.id = "b", .type = kGate, .level = 1}}});
  EXPECT_EQ(Heard(), "a b !a ");
}

// The speed-up dialog does so whenever its upgrade ends.
TEST_F(EntityStateTest, AListenerThatLeavesHidesNobody) {
  struct Leaver : Trackable {
    // Takes itself off the event while the event is being raised. The listener added after it is
    // the one that would be passed over if the list moved up under the loop.
    void Hear() { EntityState::EntitiesUpdated -= {this, &Leaver::Hear}; }
  } leaver;
  int heardAfter = 0;
  EntityState::EntitiesUpdated += {&leaver, &Leaver::Hear};
  EntityState::EntitiesUpdated += {kNoOwner, [&] { ++heardAfter; }};
  Push({.id = "a", .type = kHut, .level = 1});
  EXPECT_EQ(heardAfter, 1);
}

TEST_F(EntityStateTest, ResearchIsCompleteWhileAllItsNodesAre) {
  // The node goes up to level 2, so 1 is not enough, and a push back to 0 must take the completion
  // away again.
  auto isMaxedOut = [&](int level) {
    Push({.id = "n", .type = kNode, .level = level});
    return State().IsResearchMaxedOut(kGrey);
  };
  EXPECT_FALSE(State().IsResearchMaxedOut(kGrey));
  EXPECT_FALSE(isMaxedOut(1));
  EXPECT_TRUE(isMaxedOut(2));
  EXPECT_FALSE(isMaxedOut(0));  // reset
  // A category without nodes is not complete, although no node of it is unfinished.
  EXPECT_FALSE(State().IsResearchMaxedOut(ResearchCategories(77)));
}

TEST_F(EntityStateTest, CountsWhatRequirementsAskFor) {
  Push({.id = "a", .type = kHut, .level = 3});
  Push({.id = "b", .type = kHut, .level = 1});
  Push({.id = "c", .type = kNode, .level = 2});
  struct Case {
    Entities type;
    int level, count;
  };
  // The level asked for is a minimum: both huts have 0 or more, one has 2, none has 4. Without a
  // type all kinds count, so the hut of level 3 and the node of level 2 make two.
  for (const Case& c : {Case{kHut, 0, 2}, Case{kHut, 2, 1}, Case{kHut, 4, 0}, Case{{}, 2, 2}}) {
    const Prerequisite needed(
        Server::Prerequisite{.prerequisiteType = PrerequisiteTypes::EntityLevel,
                             .entityType = c.type,
                             .level = c.level});
    EXPECT_EQ(PrerequisiteProgress::CurrentCount(needed), c.count) << c.level;
  }
}

TEST_F(EntityStateTest, AnEntityKnowsItsLevels) {
  struct Case {
    Entities type;
    int level, maxLevel, nextLevel;
    bool hasNext, canGo, isLocked;
  };
  // At the top, or beyond it as with the hut of level 9, the next level stays at 5 and has no
  // definition. The rock is locked while it stands and the gate until it has a level. An unknown
  // type gives -1. canGo does not follow canDelete: the gate lacks that flag and has a definition,
  // while kSolo with its single level has none.
  for (const Case& c :
       {Case{kHut, 1, 5, 2, true, true, false}, Case{kHut, 5, 5, 5, false, true, false},
        Case{kSolo, 0, 0, 0, false, false, false}, Case{kRock, 1, 1, 1, false, true, true},
        Case{kRock, 0, 1, 1, true, true, false}, Case{kGate, 0, 3, 1, true, true, true},
        Case{kGate, 1, 3, 2, true, true, false}, Case{Entities(99), 0, -1, -1, false, false, false},
        Case{kHut, 9, 5, 5, false, true, false}}) {
    const Ref<Entity> entity = New<Entity>(c.type, c.level);
    // Type and level in one number, so 105 in a failure is the hut at level 5.
    SCOPED_TRACE(int(c.type) * 100 + c.level);
    EXPECT_EQ(entity->MaxLevel(), c.maxLevel);
    EXPECT_EQ(entity->NextLevel(), c.nextLevel);
    EXPECT_EQ(bool(entity->NextLevelDefinition()), c.hasNext);
    EXPECT_EQ(bool(entity->DemolishDefinition()), c.canGo);
    EXPECT_EQ(entity->IsLocked(), c.isLocked);
    EXPECT_FALSE(entity->HasRealID());
  }
}

TEST_F(EntityStateTest, ThingsAreTheSameByIdOrPlace) {
  auto real = [](const std::string& id, Entities type, int level, CityTiles place) {
    return New<Entity>(Server::Entity{.id = id, .type = type, .level = level, .location = {place}});
  };
  const Ref<Entity> hut = real("a", kHut, 1, kHere), node = real("n", kNode, 1, {});
  struct Case {
    Ref<Entity> one, other;
    bool isSame, isSameAtAnyLevel;
  };
  // With two ids only these count, whatever type or place says. If one side is a plan, type and
  // tile decide, and the level too unless the second argument is true. Research has no tile and is
  // found by its type at either level. Two skills without ids are not the same, as there can be
  // many of a kind.
  for (const Case& c : {Case{hut, real("a", kGate, 4, kThere), true, true},
                        Case{hut, real("b", kHut, 1, kHere), false, false},
                        Case{hut, New<Entity>(kHut, kHere, 1), true, true},
                        Case{New<Entity>(kHut, kHere, 0), hut, false, true},
                        Case{hut, New<Entity>(kHut, kThere, 1), false, false},
                        Case{node, New<Entity>(kNode, 0), true, true},
                        Case{New<Entity>(kSkill, 1), New<Entity>(kSkill, 1), false, false}}) {
    EXPECT_EQ(c.one->IsSameEntity(*c.other), c.isSame);
    EXPECT_EQ(c.one->IsSameEntity(*c.other, true), c.isSameAtAnyLevel);
  }
  const Ref<Entity> wide =
      New<Entity>(Server::Entity{.id = "w", .type = kHut, .level = 1, .location = {kThere, kHere}});
  // The wide building covers both tiles and so also that of the hut, but not the other way round.
  // The node stands nowhere and belongs to neither.
  EXPECT_TRUE(hut->IsDependencyOf(*wide));
  EXPECT_FALSE(wide->IsDependencyOf(*hut));
  EXPECT_FALSE(node->IsDependencyOf(*wide));
  EXPECT_THAT(wide->ToMessage().location, ElementsAre(kThere, kHere));
}

TEST_F(EntityStateTest, TheLevelsOfASkillDependOnItsMonster) {
  constexpr auto race = MonsterTypes(3);
  constexpr auto slot = Entities(20);
  server.Push(Server::UpdateGameDefinitions{
      .globalSettings = {{.type = GlobalSettings::SkillUpgradeLevels, .value = "7"}},
      .troopProductionCosts = {{.race = race}},
      .entities = {{.type = slot, .category = MonsterSkillSlot}}});
  const Ref<Entity> skill = Push({.id = "s", .type = kSkill, .level = 1});
  // A real skill takes its highest level from the monster it belongs to. As long as OwnerOfSkill
  // gives no answer that is -1, and there is no next level.
  EXPECT_EQ(skill->MaxLevel(), -1);  // nobody knows whose it is
  EXPECT_FALSE(skill->NextLevelDefinition());
  StateFacts::OwnerOfSkill = {kNoOwner, [=](const std::string&) {
                                return StateFacts::SkillOwner{race, Rarities(1)};
                              }};
  // Now the 7 of the global setting holds, though the type itself defines no more than level 1.
  // The object is the same as before, so the owner is asked for at each call.
  EXPECT_EQ(skill->MaxLevel(), 7);
  EXPECT_EQ(Push({.id = "t", .type = slot, .level = 0})->MaxLevel(), 1);
  EXPECT_EQ(New<Entity>(kSkill, 0)->MaxLevel(), 1);  // to look at: as its type says
}

TEST_F(EntityStateTest, LeadsToABuildingThatCanBeOverseen) {
  constexpr auto mill = Entities(30);
  server.Push(Server::UpdateGameDefinitions{
      .entities = {{.type = mill, .category = City, .canOversight = true}}});
  CityTiles selected{};
  bool isShown = false;
  // False says that the city cannot select anything yet. The jump has to be kept and tried again
  // in later frames until this returns true.
  CityFacts::SelectTile = {kNoOwner, [&](CityTiles tile, Entities) {
                             if (isShown) selected = tile;
                             return isShown;
                           }};
  // The times are counted from now, so a negative one means an oversight that has run out.
  auto mills = [&](double endOfFirst, double endOfSecond) {
    auto one = [](const char* id, CityTiles tile, double end) {
      return Server::Entity{.id = id,
                            .type = mill,
                            .level = 1,
                            .location = {tile},
                            .oversight = Server::EntityOversight{.endTime = In(end)}};
    };
    server.Push(Server::UpdateEntityState{
        .entities = {one("a", kHere, endOfFirst), one("b", kThere, endOfSecond)}});
    EntityState::JumpToOversightBuilding();
  };
  // The first mill is overseen for another minute and the second is free, so b is the goal. In the
  // later call both are taken, and the way leads to the first one all the same.
  mills(60, -60);
  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), GuiPageIdentifier::None);
  Frames(3, 0.1);
  EXPECT_EQ(selected, CityTiles{});
  isShown = true;  // the city has been loaded
  Frames(2, 0.1);
  EXPECT_EQ(selected, kThere);
  mills(60, 60);
  Frames(2, 0.1);
  EXPECT_EQ(selected, kHere);
}

TEST_F(EntityStateTest, EachKindHasItsFreeMinutes) {
  using enum GlobalSettings;
  // Three different values, so that a category which reads the wrong setting shows. Both kinds of
  // research differ here: that of the alliance goes by the time for buildings.
  server.Push(Server::UpdateGameDefinitions{
      .globalSettings = {{.type = EntityFreeCompletionTime, .value = "1"},
                         {.type = SkillFreeCompletionTime, .value = "2"},
                         {.type = ResearchFreeCompletionTime, .value = "3"}}});
  for (auto [category, seconds] : {std::pair(City, 1),
                                   {AllianceResearch, 1},
                                   {MonsterSkill, 2},
                                   {MonsterSkillSlot, 2},
                                   {ResearchTree, 3}}) {
    EXPECT_EQ(EntityUpgrade::GetEntityFreeSpeedupTime(category), TimeSpan::FromSeconds(seconds));
  }
}

// Whole seconds count, as they are shown.
TEST_F(EntityStateTest, TheLastMinutesOfAnUpgradeAreFree) {
  server.Push(Server::UpdateGameDefinitions{
      .globalSettings = {{.type = GlobalSettings::EntityFreeCompletionTime, .value = "300"}}});
  const Ref<Entity> hut =
      Push({.id = "a",
            .type = kHut,
            .level = 1,
            .upgrades = {{.startTime = In(0), .endTime = In(3600 + 301.5), .level = 2}}});
  const Ref<EntityUpgrade> upgrade = hut->CurrentUpgrade();
  EXPECT_TRUE(upgrade->CanBeHelped());
  // 301.5 s are left, which is 301 whole ones and too many. The steps below leave 300.5, then 0.5,
  // and then -0.5, which still counts as zero seconds and is free. One more second makes -1.5, and
  // the offer ends.
  Skip(3600);  // the device slept
  EXPECT_FALSE(upgrade->CanInstantComplete());
  for (double step : {1.0, 300.0, 1.0}) {
    Skip(step);
    EXPECT_TRUE(upgrade->CanInstantComplete()) << step;
  }
  EXPECT_FALSE(upgrade->CanBeHelped());
  Skip(1);
  EXPECT_FALSE(upgrade->CanInstantComplete());
}

TEST_F(EntityStateTest, WhatWasLookedAtCostsWhatNewDefinitionsSay) {
  server.Push(Server::UpdateEntityState{
      .entities = {{.id = "hut", .type = kHut, .level = 1, .location = {kHere}}}});
  const Ref<Entity> hut = EntityState::Instance->EntitiesById["hut"];
  // Asks the same object each time for its next level, which is 2. The first call makes sure that
  // the old definition has been used before the new ones arrive.
  const auto wood = [&] { return hut->NextLevelDefinition()->GetResourceCosts()[Resources::Wood]; };
  EXPECT_EQ(wood(), 0);
  int shown = 0;
  // Reads the price inside the event, as an open page would. The new definitions must be in place
  // before the update is told, or this would still see 0.
  EntityState::EntitiesUpdated += {kNoOwner, [&] { shown = wood(); }};
  const std::vector<Server::ResourceAmount> cost{{.type = Resources::Wood, .amount = 70}};
  server.Push(Server::UpdateGameDefinitions{
      .entities = {{.type = kHut,
                    .upgrades = {{.level = 0}, {.level = 1}, {.level = 2, .cost = cost}},
                    .category = City}}});
  EXPECT_EQ(shown, 70) << "on open pages, too";
}

}  // namespace
