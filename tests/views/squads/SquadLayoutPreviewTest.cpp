/*
 * Checks that the preview of a squad marks the place of one card apart from those of the others,
 * by counting which picture each of its seven places shows.
 */
#include "views/squads/SquadLayoutPreview.h"

#include "engine/content/Assets.h"
#include "engine/objects/SceneObject.h"
#include "model/cards/CardInventoryState.h"
#include "model/squads/Squad.h"
#include "session/SessionTest.h"

namespace {

class SquadLayoutPreviewTest : public SessionTest {};

TEST_F(SquadLayoutPreviewTest, ShowsWhereACardStandsAmongTheOthers) {
  Start();
  ASSERT_TRUE(EntersGame());
  Ref<Monster> inside, outside;
  // Keeps the last card of each kind, so the player needs at least one card in a squad and one
  // outside.
  for (const auto& [id, monster] :
       CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real)) {
    (monster->IsInSquad() ? inside : outside) = monster;
  }
  ASSERT_TRUE(inside && outside);

  auto& preview = SceneObject::New("preview").Add<SquadLayoutPreview>();
  // The two pictures must be different and set before SetItem, as they are all that tells the
  // places apart.
  preview.PopulatedSlotWithThisMonster = Assets::Find<Sprite>("kit/fill-gold");
  preview.PopulatedSlotWithOtherMonster = Assets::Find<Sprite>("kit/fill");
  auto shown = [&] {
    int own = 0, others = 0;
    for (const Handle<Sprite>& picture :
         {preview.Commander.Value(), preview.FrontTop.Value(), preview.FrontMiddle.Value(),
          preview.FrontBottom.Value(), preview.BackTop.Value(), preview.BackMiddle.Value(),
          preview.BackBottom.Value()}) {
      // An empty place has no picture and counts for neither, even if one of the two pictures were
      // missing.
      own += picture && picture == preview.PopulatedSlotWithThisMonster;
      others += picture && picture == preview.PopulatedSlotWithOtherMonster;
    }
    return std::pair(own, others);
  };
  preview.SetItem(inside);
  // One place belongs to the card itself and the rest to the others: a squad of three gives 1 and
  // 2.
  const int filled = int(inside->Squad()->SquadCards.size());
  EXPECT_EQ(shown(), std::pair(1, filled - 1));
  // The same preview is used again, so the marks of the squad before have to be cleared.
  preview.SetItem(outside);
  EXPECT_EQ(shown(), std::pair(0, 0));
}

}  // namespace
