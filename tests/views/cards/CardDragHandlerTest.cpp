/*
 * Drives the dragging of a card with a simulated finger, on a small page that has an event system,
 * a gesture monitor and a canvas with a card list and a layer named "air". The handler is given
 * that layer as its drag area, and a started drag shows as a copy of the card below it. So the
 * tests look for that copy: found means the card was lifted, an empty handle means it stayed. The
 * finger must be raised before the next press, which is what Drop is for.
 */
#include "views/cards/CardDragHandler.h"

#include "engine/widgets/ScrollView.h"
#include "model/cards/ArmyTest.h"
#include "views/cards/CardView.h"

namespace {

/// A wolf among the player's cards, which hangs on "air" while it is dragged.
class CardDragHandlerTest : public ArmyTest {
 protected:
  CardDragHandlerTest() {
    Screen::size = Vector2{1000, 500};
    WriteContent("scenes/page.json", R"({"objects": [
      {"name": "events", "components": {"EventSystem": {}, "InputModule": {}}},
      {"name": "gestures", "components": {
        "EventSystemModuleManager": {"eventSystem": "events"}, "GestureMonitor": {}}},
      {"name": "canvas", "rect": {}, "components": {"Canvas": {}, "CanvasRaycaster": {}},
       "children": [
         {"name": "cards", "rect": {"fill": 0}, "children": [
           {"template": "card_view", "rect": {"left": 100, "bottom": 100}}]},
         {"name": "air", "rect": {"fill": 0}}]}]})");
    EXPECT_EQ(Load("page"), "");
    The<CardView>("card_view").SetItem(wolf);
    auto& handler = The<CardDragHandler>("card_view");
    handler.dragArea = &Named("air");
    handler.dragAreaRoot = &Named("cards");
    Frames(3);
  }

  /// What follows the finger, once that has been on the card for a while.
  Handle<SceneObject> Lift() {
    finger.Down(On("card_view"));
    Frames(5);
    // The nudge comes after five frames of holding still and is measured from the card's own
    // place, not from the last touch.
    finger.Move(On("card_view") + Vector2{4, 4});
    Frames(5);
    return Named("air").Find("card_view_dragObject");
  }
  void Drop() {
    finger.Up();
    Frames(3);
  }

  // Though declared last, the member is made before the constructor's body runs, so SetItem gets a
  // finished card there.
  const Ref<Monster> wolf = Own(Card("a", kWolf, 7));
};

TEST_F(CardDragHandlerTest, TheSameCardFollowsTheFinger) {
  const Handle<SceneObject> copy = Lift();
  ASSERT_TRUE(copy);
  EXPECT_EQ(copy->Get<CardView>()->Item(), wolf);
  EXPECT_EQ(copy->Get<CardView>()->Stats[Stats::Level], 7);
  EXPECT_FALSE(The<CardView>("card_view").IsSelected);
  finger.Move({700, 300});
  Frames(2);
  const Vector2 at = copy->GetTransform().Position().XY();
  EXPECT_NEAR(at.x, 700, 1);
  EXPECT_NEAR(at.y, 300, 1);
  Drop();
  // The handle may still be asked after the drop: it turns false once the copy is gone.
  EXPECT_FALSE(copy);
}

TEST_F(CardDragHandlerTest, OutOfItsListACardComesAlongAtOnce) {
  ScrollView& list = Named("cards").Add<ScrollView>();
  list.content = Named("card_view").GetTransform().AsRect();
  The<CardDragHandler>("card_view").timeToBeginDrag = 0.5f;
  for (const auto& [way, comesAlong] :
       {std::pair{Vector2{140, 20}, true}, {Vector2{20, 140}, false}}) {
    // Starting at 0.25 the first way is walked as (35, 5), (70, 10), (105, 15), (140, 20);
    // starting at 1 it is a single jump to (140, 20). Quarters are exact in a float, so the step
    // at 1 is not lost to rounding.
    for (const float firstSeen : {0.25f, 1.0f}) {  // a busy device sees only its end
      finger.Down(On("card_view"));
      Frames(1);
      for (float part = firstSeen; part <= 1; part += 0.25f) {
        finger.Move(On("card_view") + way * part);
        Frames(1);
      }
      EXPECT_EQ(bool(Named("air").Find("card_view_dragObject")), comesAlong) << way.x;
      Drop();
    }
  }
}

TEST_F(CardDragHandlerTest, ACardStaysWhereItMayNotBeDragged) {
  CardView& view = The<CardView>("card_view");
  // True sets the obstacle up and false takes it away. Lifting the card again afterwards shows
  // that this obstacle alone had held it, and leaves the card free for the next case.
  const std::pair<const char*, std::function<void(bool)>> cases[] = {
      {"no squads to drag into", [&](bool is) { view.CanConfigure = !is; }},
      {"disabled", [&](bool is) { view.SetDisabled(is); }},
      {"without a place to hang on",
       [&](bool is) {
         The<CardDragHandler>("card_view").dragArea =
             is ? Handle<SceneObject>() : Handle<SceneObject>(Named("air"));
       }},
      {"its squad marches",
       [&](bool is) {
         // The squad view stays on in both halves, so the squad's state alone decides.
         view.SetInSquadView(true);
         Own(Server::Squad{.squadId = "s",
                           .cards = {{SquadGridTypes::FrontTop, "a"}},
                           .state = is ? SquadStates::Deploying : SquadStates::Idle});
         Frames(3);
       }},
  };
  for (const auto& [name, forbid] : cases) {
    forbid(true);
    EXPECT_FALSE(Lift()) << name;
    Drop();
    forbid(false);
    EXPECT_TRUE(Lift()) << name;
    Drop();
  }
}

}  // namespace
