/*
 * Follows the alliance's monument from the server's updates to what MonumentView and
 * DonateMonumentView show, and a gift back to the server. The fixture defines two levels with
 * small round costs, so that shares and limits can be worked out by hand. Tests push a state with
 * the totals given so far, set what the player owns, and then read the properties. Both views must
 * follow updates that come after they were made, as other members give and the stage moves on.
 */
#include "views/bases/MonumentView.h"

#include "definitions/GameDefinitions.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/MonumentStates.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/alliance/AllianceState.h"
#include "model/bases/MonumentState.h"
#include "protocol/Definitions.h"
#include "protocol/Monument.h"
#include "protocol/Resources.h"
#include "support/ComeBackSoon.h"
#include "ui/pages/DialogSystem.h"
#include "views/bases/DonateMonumentView.h"

namespace {

using enum Resources;
using Update = Server::AllianceMonumentUpdate;

class MonumentViewTest : public StateTest {
 protected:
  MonumentViewTest() {
    // The levels differ on purpose: resources are counted against the next level, Wood 2000 and
    // Stone 1000, but souls and guardians against the present one, 40 and 5. Costs taken from the
    // wrong level would give other fractions.
    server.Push(Server::UpdateGameDefinitions{
        .monumentTiers = {
            {.level = 1, .cost = {{Wood, 100}, {Souls, 40}}, .guardians = 5, .monumentTokens = 9},
            {.level = 2, .cost = {{Wood, 2000}, {Stone, 1000}, {Souls, 70}}}}});
  }
  // One guardian soul is part of every push, which makes 1 of 5 = 0.2 in the guardian stage.
  void Push(MonumentStates state, std::vector<Server::ResourceAmount> given, int level = 1) {
    server.Push(Update{.monumentId = "m",
                       .location = Server::Coord{5, 6},
                       .resourceTotals = std::move(given),
                       .monumentState = state,
                       .level = level,
                       .guardianSouls = 1});
  }
  void Have(Resources type, int amount) {
    server.Push(Server::UpdatePlayerResources{.resources = {{.type = type, .amount = amount}}});
  }
};

TEST_F(MonumentViewTest, ResourcesAreForTheNextLevelAndSoulsForThisOne) {
  auto& view = SceneObject::New("view").Add<MonumentView>();
  const struct {
    MonumentStates state;
    float done;
    const char* counted;
  } cases[] = {{MonumentStates::ResourceDonation, 0.5f, "Resources given"},
               {MonumentStates::SoulDonation, 0.25f, "Souls given"},
               {MonumentStates::GuardianDefeated, 1, ""},
               {MonumentStates::Guardian, 0.2f, "Guardians beaten"}};
  for (const auto& [state, done, counted] : cases) {
    // The totals are the same for all four states, so the state alone picks what is counted: (1200
    // + 300) / 3000 = 0.5 for resources, without the souls, and 10 / 40 = 0.25 for souls.
    Push(state, {{Wood, 1200}, {Stone, 300}, {Souls, 10}});
    EXPECT_EQ(view.StageCompletionFraction, done) << EnumName(state);
    EXPECT_EQ(*view.Counted, counted);
  }
  // Souls are left out of this sum: 2000 + 1000, without the 70 that level 2 asks for.
  EXPECT_EQ(view.TotalResourceNeeded, 3000);
  EXPECT_EQ(view.RequiredMonsterSouls, 40);
  EXPECT_EQ(*view.Location, Vector2(5, 6));
  Push(MonumentStates::SoulDonation, {});
  EXPECT_EQ(view.StageCompletionFraction, 0) << "souls of the step before";
  // The unary plus turns the lambdas into plain function pointers, which gives both the same type
  // for the list. They are two ways to lose the monument, through the alliance's end or through an
  // empty update, and both must clear the view.
  for (const auto& leave : {+[] { AllianceState::OnFormerAllianceOver(); },
                            +[] { GameServer4X::_onAllianceMonumentUpdateReceived(Update()); }}) {
    // The monument is pushed again in each round, since the way of leaving before it has cleared
    // everything.
    Push(MonumentStates::SoulDonation, {{Souls, 10}});
    EXPECT_TRUE(view.Exists && view.TakesDonations);
    leave();
    EXPECT_FALSE(view.Exists || view.TakesDonations);
    EXPECT_EQ(view.Level, 0);
    EXPECT_EQ(*view.Location, Vector2());
  }
}

TEST_F(MonumentViewTest, TheNextLevelBeginsOnceAllGuardiansAreDefeated) {
  auto& view = SceneObject::New("view").Add<MonumentView>();
  // Level 9 has no successor among the defined levels, so beating all the guardians there opens
  // nothing.
  for (const auto& [state, level, canBegin] : {std::tuple(MonumentStates::Guardian, 1, false),
                                               {MonumentStates::AllGuardiansDefeated, 1, true},
                                               {MonumentStates::AllGuardiansDefeated, 9, false}}) {
    Push(state, {}, level);
    EXPECT_EQ(view.CanUpgrade, canBegin) << EnumName(state) << level;
  }
}

TEST_F(MonumentViewTest, APlayerGivesWhatHeHasAndWhatIsNeeded) {
  Have(Wood, 500);
  Have(Stone, 5000);
  Push(MonumentStates::ResourceDonation, {{Stone, 1100}});
  auto& form = SceneObject::New("form").Add<DonateMonumentView>();
  EXPECT_EQ(form.MaxDonationResources[Wood], 500);
  // Stone needs 1000 and has 1100, which would leave -100; the limit stops at 0. Wood is bound by
  // the 500 that the player owns, not by the 2000 needed.
  EXPECT_EQ(form.MaxDonationResources[Stone], 0) << "they gave too much";
  // Shares are of the limit of 500 and give whole amounts: 0.2504 makes 125.2 and gives 125,
  // 0.6667 makes 333.35 and gives 333. A share of 7 is held at the limit.
  for (const auto& [part, amount] :
       {std::pair(0.5f, 250), {0.2504f, 125}, {0.6667f, 333}, {7.0f, 500}, {0.5f, 250}}) {
    form.SetDonationAmountWood(part);
    EXPECT_EQ(form.DonateAmountResources[Wood], amount);
  }
  form.SetDonationAmountStone(1);
  // The wood falls below the 250 already chosen, so the gift must shrink to 100. Stone was chosen
  // at a limit of 0 and is left out of the message, which is why one resource is sent.
  Have(Wood, 100);
  form.Donate();
  EXPECT_EQ(form.DonateAmountResources[Wood], 0);
  const auto sent = server.Next<Server::DonateToMonument>().resources;
  ASSERT_EQ(sent.size(), 1u);
  EXPECT_EQ(sent[0].amount, 100);
}

TEST_F(MonumentViewTest, OthersGiveMeanwhile) {
  Have(Wood, 500);
  Have(Souls, 500);
  Push(MonumentStates::ResourceDonation, {});
  auto& form = SceneObject::New("form").Add<DonateMonumentView>();
  form.SetDonationAmountWood(1);
  // Of 2000 wood only 100 is still missing, so the 500 chosen before comes down to 100 without a
  // touch by the player.
  Push(MonumentStates::ResourceDonation, {{Wood, 1900}});
  EXPECT_EQ(form.DonateAmountResources[Wood], 100);
  EXPECT_TRUE(form.CanDonate);
  Push(MonumentStates::SoulDonation, {});
  EXPECT_FALSE(form.CanDonate) << "for the step before";
  EXPECT_EQ(form.MaxDonationResources[Souls], 40);
}

TEST_F(MonumentViewTest, AGiftThatIsLostWithTheLineIsMissedThoughOthersHaveGiven) {
  Have(Wood, 500);
  Push(MonumentStates::ResourceDonation, {});
  auto& form = SceneObject::New("form").Add<DonateMonumentView>();
  form.SetDonationAmount(1, Wood);
  ComeBackSoon(world);
  world.game.Hold<Server::DonateToMonument>();
  form.Donate();
  // The request must have reached the server before the line is lost, otherwise this would test a
  // gift that was never sent.
  ASSERT_TRUE(Until([this] { return world.game.IsHolding(); }));
  // This update raises the totals without the player's wood. It must not be taken for a sign that
  // his own gift has arrived, so the player still gets told.
  Push(MonumentStates::ResourceDonation, {{Stone, 900}});
  LoseLine();
  EXPECT_TRUE(
      Until([] { return DialogSystem::PageIsOpen(GuiPageIdentifier::s_dialog_general_info); }));
}

TEST_F(MonumentViewTest, TheLogTellsWhoGave) {
  auto& log = SceneObject::New("log").Add<MonumentDonationsView>();
  EXPECT_TRUE(log.Loading);
  EXPECT_TRUE(Until([&] { return !log.Loading; }));
  EXPECT_EQ(log.DonationsList->size(), 2u);
}

}  // namespace
