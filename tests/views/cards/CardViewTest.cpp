/*
 * Checks what a card's view shows and sends as its card changes, is swapped for another, or has a
 * request refused or lost. A view is bound to a card by SetItem and follows it from then on, so a
 * test can push a new record under the same id and read the view again. Changes made by the player
 * show at once, before the server answers, and are taken back on a refusal. The last test goes
 * through a lost line with requests still open.
 */
#include "views/cards/CardView.h"

#include "enums/CardTypes.h"
#include "enums/Entities.h"
#include "enums/ErrorTypes.h"
#include "enums/ImageTypes.h"
#include "enums/LabelTypes.h"
#include "enums/SquadGridTypes.h"
#include "model/cards/ArmyTest.h"
#include "protocol/Squads.h"
#include "support/ComeBackSoon.h"
#include "support/HearsAnswers.h"
#include "ui/pages/DialogSystem.h"
#include "views/cards/CardLists.h"
#include "views/cards/CardStatsView.h"

namespace {

class CardViewTest : public ArmyTest {
 protected:
  CardView& ViewOf(const Ref<::Card>& card) {
    auto& view = SceneObject::New("card").Add<CardView>();
    view.SetItem(card);
    return view;
  }
};

TEST_F(CardViewTest, TellsTheOneThingThatMattersMost) {
  Set({{GlobalSettings::LowStaminaThreshold, "50"}});
  const Ref<Monster> wolf = Own(Card("a", kWolf));
  const CardView& view = ViewOf(wolf);
  // Each record starts afresh from the wolf with one change, so what an earlier push had set is
  // gone again.
  auto push = [&](auto change) {
    Server::Card record = Card("a", kWolf);
    change(record);
    Own(record);
    return *view.MessageText;
  };
  EXPECT_EQ(*view.MessageText, "Low stamina");  // exactly the threshold counts as low
  EXPECT_TRUE(view.MessageIsWarning);
  EXPECT_EQ(push([](auto& card) { card.statTroopsInProduction = 3; }), "In training");
  EXPECT_FALSE(view.CanModify);
  // The card still has its 3 troops in production here, so the march outranks the training.
  Own(Server::Squad{
      .squadId = "s", .cards = {{SquadGridTypes::FrontTop, "a"}}, .state = SquadStates::Deploying});
  EXPECT_EQ(*view.MessageText, "On its way");
  EXPECT_TRUE(view.AwayFromBase);
  // The squad is still on its way, yet one unspent point goes before it.
  EXPECT_EQ(push([](auto& card) { card.statStatPoints = 1; }), "Level up!");
  EXPECT_TRUE(view.HasMessage && !view.MessageIsWarning);
}

TEST_F(CardViewTest, NothingIsLeftOfTheCardBefore) {
  CardView& view = ViewOf(Own(Card("a", kWolf, 7)));
  EXPECT_EQ(view.Stats[Stats::Level], 7);
  EXPECT_TRUE(view.IsMonster);
  view.ValidSlots[SquadGridTypes::BackTop] = true;  // of a commander before
  view.SetItem(New<Commander>(kReeve));
  EXPECT_FALSE(view.ValidSlots[SquadGridTypes::BackTop]);
  EXPECT_EQ(view.Stats[Stats::Attack], 0);
  EXPECT_FALSE(view.IsMonster);
  EXPECT_EQ(view.MonsterType, MonsterTypes::TypeNone);
  // Skills and a picture are put in by hand because the next card can fill neither: whatever
  // remains would be left over from before.
  view.Skills = {New<BattleSkill>(Entities(1), 1, 0, 0, true)};
  view.Images[ImageTypes::Variant].SetCRC(1);
  view.SetItem(New<Monster>(Monsters(999)));  // a kind that has no definition
  EXPECT_TRUE(view.Skills->empty());
  EXPECT_TRUE(view.Images[ImageTypes::Variant].IsNull());
  view.SetItem({});
  EXPECT_TRUE(view.Skills->empty());
  EXPECT_FALSE(view.ValidItemSet);
}

TEST_F(CardViewTest, ShowsStaminaAsItComesBack) {
  const CardView& view = ViewOf(Own(Card("a", kWolf)));
  EXPECT_EQ(view.StaminaPercent, 0.5f);
  Skip(600);
  // The clock has already jumped; these frames give the view the time to notice. Half full at
  // first, it must have gained at least a tenth.
  Frames(62, 1);
  EXPECT_GE(view.StaminaPercent, 0.6f);
}

TEST_F(CardViewTest, AnAnswerIsForTheCardThatWasAskedAbout) {
  const Ref<Monster> first = Own(Card("a", kWolf)), second = Own(Card("b", kWolf));
  CardView& view = ViewOf(first);
  world.game.Refuse<Server::FavouriteCard>(int(ErrorTypes::ALLIANCE_NOT_FOUND));
  view.ToggleFavourite();
  EXPECT_TRUE(first->IsFavourite);
  // The view moves on while the request for the first card is open. The refusal must undo the
  // first card's mark and leave the second alone.
  view.SetItem(second);
  EXPECT_TRUE(Until([&] { return !first->NetworkBusy; }));
  EXPECT_FALSE(first->IsFavourite);
  EXPECT_FALSE(second->IsFavourite);
}

TEST_F(CardViewTest, ATapChoosesWhereCardsAreChosen) {
  CardView& view = ViewOf(Own(Card("a", kWolf)));
  int taps = 0;
  view._onSelected += {kNoOwner, [&](CardView&) { ++taps; }};
  // Where a tap selects, the card cannot be dragged.
  view.SetButton(CardView::SelectionType::Select);
  EXPECT_FALSE(view.CanBeDragged());
  view.OnSelected();
  EXPECT_TRUE(view.IsSelected);
  view.OnSelected();
  EXPECT_FALSE(view.IsSelected);
  EXPECT_EQ(taps, 2);
}

TEST_F(CardViewTest, PointsAreAppliedOnceAndComeBackFromARefusal) {
  Server::Card record = Card("a", kWolf);
  record.statStatPoints = 2;
  const Ref<Monster> wolf = Own(record);
  auto& view = SceneObject::New("stats").Add<CardStatsView>();
  view.SetItem(wolf);
  // Five points are asked for but two are there, so two are assigned. Attack goes from 100 to 102,
  // one for each point.
  view.ModifyPoints(Stats::Attack, 5);
  EXPECT_EQ(view.TotalPointsAssigned, 2);
  EXPECT_EQ(view.FutureValues[Stats::Attack], 102);

  world.game.Refuse<Server::SpendStatPoints>(int(ErrorTypes::ALLIANCE_NOT_FOUND));
  view.ApplyStatPoints();
  // The second call comes while the first is unanswered and must send nothing: below, one request
  // can be taken and then no other.
  view.ApplyStatPoints();
  EXPECT_EQ(wolf->Stats[Stats::Attack], 102);
  EXPECT_TRUE(Until([&] { return !wolf->NetworkBusy; }));
  EXPECT_EQ(wolf->Stats[Stats::Attack], 100);
  EXPECT_TRUE(world.game.Take<Server::SpendStatPoints>());
  EXPECT_FALSE(world.game.Take<Server::SpendStatPoints>());
}

TEST_F(CardViewTest, OnlyWhatALostLineLeftUndoneIsMissed) {
  ComeBackSoon(world);
  Server::Card wolf = Card("a", kWolf), crow = Card("b", kCrow);
  auto& stats = SceneObject::New("stats").Add<CardStatsView>();
  for (const bool isDone : {true, false}) {
    // Both records are set back, since the round before may have changed them.
    wolf.statStatPoints = 2;
    crow.favourite = false;
    stats.SetItem(Own(wolf));
    stats.ModifyPoints(Stats::Attack, 2);
    // Both requests are held, so neither is answered before the line is lost.
    world.game.Hold<Server::SpendStatPoints>();
    world.game.Hold<Server::FavouriteCard>();
    stats.ApplyStatPoints();
    Own(crow)->SetFavourite(true);
    Frames(5);
    if (isDone) {
      wolf.statStatPoints = 0;
      crow.favourite = true;
    }
    // These records are what the client knows when the line goes. In the first round the points
    // are spent and the crow is a favourite, so nothing is missed and no dialog opens. In the
    // second both are as before the orders, and a dialog has to be there.
    Own(wolf);
    Own(crow);
    LoseLine();
    EXPECT_TRUE(Until(HearsAnswers()));
    EXPECT_EQ(DialogSystem::Empty(), isDone);
  }
}

}  // namespace
