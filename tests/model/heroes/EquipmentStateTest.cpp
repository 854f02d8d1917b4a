/*
 * Checks how EquipmentState keeps a player's pieces, what is worn in which slot, and what becomes
 * of requests to equip, take off or destroy. Pieces and worn slots arrive in separate pushes, and
 * the slot of a piece follows from the definition of its type. A request marks its piece busy and
 * the state as requesting until an answer or a lost connection ends it. The first pieces pushed
 * after the player's record count as old stock, later ones as new.
 */
#include "model/heroes/EquipmentState.h"

#include "definitions/GameDefinitions.h"
#include "enums/EquipmentSlots.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/heroes/Equipment.h"
#include "protocol/Definitions.h"
#include "protocol/Equipment.h"
#include "support/ComeBackSoon.h"
#include "ui/pages/DialogSystem.h"

namespace {

using enum EquipmentSlots;
using testing::ElementsAre;
using Update = Server::UpdateEquipmentState;

constexpr auto kHelm = Resources(201), kBoots = Resources(202), kUndefined = Resources(203),
               kIron = Resources(204);

class EquipmentStateTest : public StateTest {
 protected:
  // The shutdown comes first, as it forgets the pieces from the login. The player's record is then
  // pushed again without equipment, so that no slot is filled when a test begins.
  EquipmentStateTest() {
    SessionEvents::_onShutdown();  // without what the world gave at the login
    PushMe([](Server::Player& me) { me.equipment.clear(); });
    server.Push(Server::UpdateGameDefinitions{
        .heroEquipment = {{.type = kHelm, .slot = Head}, {.type = kBoots, .slot = Feet}}});
  }
  static EquipmentState& State() { return *EquipmentState::Instance; }
  static Ref<Equipment> Piece(const std::string& id) { return State().HeroEquipment[id]; }
  // Sends one piece per push. This matters for IsNew, which depends on whether pieces have come
  // before.
  void Add(const std::string& id, Resources type, int level = 1) {
    server.Push(Update{.equipmentAdded = {{.equipmentId = id, .level = level, .type = type}}});
  }
  // An empty id empties the slot.
  void Wear(const std::string& id, EquipmentSlots slot) {
    server.Push(Server::UpdateEquippedState{.equippedItems = {{.equipmentId = id, .slot = slot}}});
  }
};

TEST_F(EquipmentStateTest, PiecesStayTheSameWhileTheServerChangesThem) {
  Add("a", kHelm, 2);
  const Ref<Equipment> helm = Piece("a");
  EXPECT_EQ(helm->Slot, Head);
  // The first push after the session began is what the player already had, so the piece is not
  // new. "b" comes with a second push and is.
  EXPECT_FALSE(helm->IsNew);
  Add("b", kBoots);
  EXPECT_TRUE(Piece("b")->IsNew);
  helm->NetworkUpdateRequested();
  // The same id with another type and level updates the held object. Its slot moves to Feet with
  // the new type, and the update also ends the busy state set just before.
  Add("a", kBoots, 3);
  EXPECT_EQ(Piece("a"), helm);
  EXPECT_EQ(helm->Slot, Feet);
  EXPECT_EQ(helm->Level, 3);
  EXPECT_FALSE(helm->NetworkBusy);
  EXPECT_FALSE(helm->IsNew);
  EXPECT_THAT(State().GetEquipmentByResourceType(kBoots), ElementsAre(helm, Piece("b")));
  // With a level given, the helm no longer matches, as it is at level 3 by now.
  EXPECT_THAT(State().GetEquipmentByResourceType(kBoots, 1), ElementsAre(Piece("b")));

  SessionEvents::_onShutdown();
  EXPECT_FALSE(Piece("a"));
  // A new session starts with the player's record, so the next pieces count as old stock again,
  // even "b", which was new before.
  PushMe([](Server::Player&) {});
  Add("b", kBoots);
  EXPECT_FALSE(Piece("b")->IsNew);
}

TEST_F(EquipmentStateTest, AKindWithoutDefinitionDoesNotHideThePiecesAfterIt) {
  // The undefined kind goes first on purpose: if it stopped the loading, "a" would be missing. It
  // is kept itself, with the default slot.
  server.Push(Update{.equipmentAdded = {{.equipmentId = "x", .level = 1, .type = kUndefined},
                                        {.equipmentId = "a", .level = 1, .type = kHelm}}});
  EXPECT_EQ(Piece("x")->Slot, EquipmentSlots());
  EXPECT_TRUE(Piece("a"));
}

TEST_F(EquipmentStateTest, WhatIsTakenOffStaysOffWhenNewPiecesCome) {
  // The record names "a" as worn before the piece is known, and the link must work once the piece
  // arrives.
  PushMe([](Server::Player& me) { me.equipment = {{.equipmentId = "a", .slot = Head}}; });
  Add("a", kHelm);
  EXPECT_TRUE(State().IsEquipped(Head, "a"));
  EXPECT_FALSE(State().IsEquipped(Feet, "a"));
  Add("b", kHelm);
  Wear("b", Head);
  // The player's record still names "a" for the head. A push of new pieces must not apply it again
  // over the later change to "b".
  Add("c", kBoots);
  EXPECT_EQ(State().GetEquipped(Head), Piece("b"));
  EXPECT_FALSE(State().IsEquipped("a"));
  Wear("", Head);
  EXPECT_FALSE(State().IsEquipped("b"));
  // An id without a piece leaves the slot reading as empty.
  Wear("unknown", Feet);
  EXPECT_FALSE(State().GetEquipped(Feet));
}

TEST_F(EquipmentStateTest, TellsWhatATakenApartPieceGave) {
  Add("a", kHelm);
  Wear("a", Head);
  std::vector<std::string> pieces;
  std::vector<ResourceAmount> materials;
  EquipmentState::_onEquipmentDestroyed +=
      {kNoOwner, [&](const std::vector<Ref<Equipment>>& gone, const auto& granted) {
         // The handler receives the pieces themselves, so it can read their ids even though the
         // state gives them up.
         for (const Ref<Equipment>& one : gone) pieces.push_back(one->Id);
         materials = granted;
       }};
  // The unknown id is left out of what listeners hear. The worn piece must also leave its slot.
  server.Push(
      Server::EquipmentDestroyed{.equipmentIds = {"unknown", "a"},
                                 .grantedMaterials = {{.type = kIron, .amount = 2, .level = 3}}});
  EXPECT_THAT(pieces, ElementsAre("a"));
  EXPECT_THAT(materials, ElementsAre(ResourceAmount(kIron, 2, 3)));
  EXPECT_FALSE(State().GetEquipped(Head));
}

TEST_F(EquipmentStateTest, ListsWhatAPieceDoesAtItsLevel) {
  // An effect without a level applies at all levels. One with a mark needs the same number in
  // shiny, so shiny 2 brings delta 6 but not delta 4. The hidden effect is not listed.
  server.Push(
      Server::UpdateGameDefinitions{.resources = {{.type = kHelm,
                                                   .buffs = {{.delta = 1, .level = 1},
                                                             {.delta = 2, .level = 2},
                                                             {.delta = 3},
                                                             {.delta = 4, .marked = 1},
                                                             {.delta = 5, .hiddenOnClient = true},
                                                             {.delta = 6, .marked = 2}}}}});
  struct Case {
    int level, shiny;
    std::vector<std::pair<int, int>> effects;  // and what the piece adds
  };
  // Modifiers are matched by place in the finished list, not in the definition, and are rounded
  // down: 1.9 gives 1 and -2.1 gives -3. In the second case the third effect has no modifier left
  // and gets 0.
  for (const Case& c : {Case{1, 0, {{1, 1}, {3, -3}}}, Case{2, 2, {{2, 1}, {3, -3}, {6, 0}}},
                        Case{3, 1, {{3, 1}, {4, -3}}}}) {
    const Equipment piece(Server::HeroEquipment{
        .level = c.level, .type = kHelm, .statDeltas = {1.9f, -2.1f}, .shiny = c.shiny});
    std::vector<std::pair<int, int>> effects;
    for (const EquipmentEffect& one : piece.Effects())
      effects.emplace_back(one.delta, one.Modifier);
    EXPECT_EQ(effects, c.effects) << c.level;
  }
}

TEST_F(EquipmentStateTest, RequestsFreeThePieceWhateverTheAnswer) {
  Add("a", kHelm);
  const Ref<Equipment> helm = Piece("a");
  std::vector<int> heard;
  const EquipmentState::Answered answered{kNoOwner, [&](int status) { heard.push_back(status); }};
  world.game.Refuse<Server::ModifyEquipment>();
  State().RequestEquip(helm, answered);
  EXPECT_TRUE(helm->NetworkBusy);
  EXPECT_EQ(State().Status(), StateStatus::Requesting);
  const auto request = server.Next<Server::ModifyEquipment>();
  EXPECT_EQ(request.equipmentId, "a");
  // The caller passes no slot. It comes from the helm's definition.
  EXPECT_EQ(request.slot, Head);
  EXPECT_TRUE(Until([&] { return heard.size() == 1; }));
  EXPECT_FALSE(helm->NetworkBusy);

  // The helm has to be worn first, so that taking off what is on the head concerns this piece.
  Wear("a", Head);
  State().RequestUnequip(Head);
  const auto off = server.Next<Server::ModifyEquipment>();
  // Taking off uses the same request as putting on, with an empty id for the slot.
  EXPECT_EQ(off.equipmentId, "");
  EXPECT_EQ(off.slot, Head);
  EXPECT_TRUE(Until([&] { return !helm->NetworkBusy; }));

  world.game.Refuse<Server::DestroyEquipment>();
  // The refusal leaves the helm in place, so the second pass can ask for the same piece again.
  for (bool grantMaterials : {false, true}) {
    State().RequestDestroy(helm, grantMaterials);
    const auto destroy = server.Next<Server::DestroyEquipment>();
    EXPECT_EQ(destroy.playerId, Me().PlayerId);
    EXPECT_EQ(destroy.equipmentId, "a");
    EXPECT_EQ(destroy.grantRewards, grantMaterials);
    EXPECT_TRUE(Until([&] { return !helm->NetworkBusy; }));
  }
  world.game.Hold<Server::DestroyEquipment>();
  State().RequestDestroy(helm, true, answered);
  Frames(5);
  world.game.Cut();
  EXPECT_TRUE(Until([&] { return heard.size() == 2; }));
  // The refusal was heard as 1 and the lost line as -1. The requests sent without a callback added
  // nothing.
  EXPECT_THAT(heard, ElementsAre(1, -1));
  EXPECT_FALSE(helm->NetworkBusy);
  EXPECT_EQ(State().Status(), StateStatus::Idle);
  // Asking does not remove a piece; the server's word that it is destroyed does.
  EXPECT_TRUE(Piece("a"));
}

TEST_F(EquipmentStateTest, OnlyWhatALostLineLeftUndoneIsMissed) {
  ComeBackSoon(world);
  Add("a", kHelm);
  Add("b", kHelm);
  // Both pieces want the head, so the later request for "b" is what counts. If the server shows
  // "b" worn when the line is lost, nothing was missed and no dialog opens, though "a" was never
  // put on. The done case runs first because a dialog opened by the other one could still be open.
  for (const bool isDone : {true, false}) {
    world.game.Hold<Server::ModifyEquipment>();
    State().RequestEquip(Piece("a"));
    State().RequestEquip(Piece("b"));
    // Losing the line before a request is held would prove nothing, so the test stops here if that
    // fails.
    ASSERT_TRUE(Until([this] { return world.game.IsHolding(); }));
    Wear(isDone ? "b" : "", Head);
    LoseLine();
    EXPECT_TRUE(Until([] { return State().Status() == StateStatus::Idle; }));
    EXPECT_EQ(DialogSystem::PageIsOpen(GuiPageIdentifier::s_dialog_general_info), !isDone);
  }
}

}  // namespace
