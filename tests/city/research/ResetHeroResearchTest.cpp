/*
 * Checks how resetting a hero's research deals with a refusal and with a lost connection. The
 * first test builds a lesson whose gains are in use and expects an explanation in place of a
 * request. The second lets the server cut the line during the request, once before and once after
 * the lessons are forgotten. Both call the dialogs' callbacks directly, reading them from the
 * parameters of the page opened last.
 */
#include "city/research/ResetHeroResearch.h"

#include "enums/EffectTypes.h"
#include "enums/Entities.h"
#include "enums/EntityCategories.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/ResearchCategories.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/store/SpendGate.h"
#include "protocol/Definitions.h"
#include "protocol/Entities.h"
#include "protocol/Resources.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "world/game/Holdings.h"

namespace {

constexpr auto kLesson = Entities(71);

// Gives a copy of the last page's parameters, since the list they are read from is gone on return.
// With no page open, or parameters of another type, it gives a default T.
template <class T>
T LastDialog() {
  const auto pages = DialogSystem::GetAllPageDatas();
  const T* parameters = pages.empty() ? nullptr : pages.back().parameters.As<T>();
  return parameters ? *parameters : T();
}

/// A lesson gave room for more reign and another base, and both are in use.
TEST_F(StateTest, NobodyForgetsWhatHeCannotDoWithout) {
  ASSERT_EQ(Load("s_gui"), "");
  Server::EntityDefinition lesson{.type = kLesson};
  lesson.researchCategory = ResearchCategories::AlchemistConqueror;
  lesson.category = EntityCategories::ResearchTree;
  // Each step names both the resource and the entity type; the kind of effect decides which of
  // them counts.
  const auto step = [](int level, EffectTypes gain, int amount) {
    return Server::EntityUpgradeDefinition{.level = level,
                                           .effects = {{.type = gain,
                                                        .delta = amount,
                                                        .resourceType = Resources::Reign,
                                                        .entityType = Entities::FrontierBase}}};
  };
  // The lesson is at level 2 below, so the 95 reign of level 1 and the one base of level 2 are in
  // force. Level 3 with its 9 bases isn't learnt and must not enter the sum.
  lesson.upgrades = {
      step(0, EffectTypes::NoEffectType, 0), step(1, EffectTypes::MaxResourceAmount, 95),
      step(2, EffectTypes::MaxEntityInstances, 1), step(3, EffectTypes::MaxEntityInstances, 9)};
  server.Push(Server::UpdateGameDefinitions{
      .entities = {
          lesson,
          {.type = Entities::FrontierBase, .category = EntityCategories::Map, .maxInstances = 1}}});
  server.Push(
      Server::UpdatePlayerResources{.resources = {{.type = Resources::Reign, .amount = 10}}});
  server.Push(
      Server::UpdateEntityState{.entities = {{.id = "lesson", .type = kLesson, .level = 2}}});

  auto& reset = SceneObject::New("reset").Add<ResetHeroResearch>();
  ASSERT_TRUE(reset.CanReset);
  reset.RequestReset();
  // Agreeing leads to an info dialog that lists the obstacles. No answer is awaited afterwards,
  // because no request went out.
  LastDialog<ConfirmationDialogParameters>().okAction();
  const std::string told = LastDialog<GeneralInfoDialogParameters>().infoText.ToString();
  EXPECT_EQ(std::ranges::count(told, '\n'), 2) << told;
  // The player holds 10 reign, more than the 5 he would have room for.
  EXPECT_THAT(told, testing::HasSubstr(" 5 ")) << "the reign that would remain";
  EXPECT_FALSE(reset.AwaitingResponse);
}

TEST_F(StateTest, AResetThatIsLostWithTheLineIsMissedOnlyWhereTheLessonsAreStillKnown) {
  ASSERT_EQ(Load("s_gui"), "");
  auto& reset = SceneObject::New("reset").Add<ResetHeroResearch>();
  for (const bool isDone : {false, true}) {
    world.game.On<Server::RequestResetHeroResearch>([=, this](auto&, const auto&) {
      // Multiplies by 1 or 0: levels stay as they are when isDone is false and drop to 0 when it
      // is true. The line is cut in both cases, so the client gets no answer and has to judge by
      // the lessons it sees later.
      for (Server::Entity& one : world.Shared<Holdings>().all) one.level *= !isDone;
      world.game.Cut();
    });
    reset.RequestReset();
    LastDialog<ConfirmationDialogParameters>().okAction();
    // Two frames let the purchase dialog follow the confirmation. Its callback is what sends the
    // request.
    Frames(2);
    LastDialog<PurchaseConfirmationDialogParameters>().Callback();
    ASSERT_TRUE(reset.AwaitingResponse);
    ASSERT_TRUE(Until([&] { return !reset.AwaitingResponse; }));
    // The player is told of a failure only if his lessons are still there. If they are gone, the
    // reset worked despite the lost answer.
    EXPECT_EQ(DialogSystem::PageIsOpen(GuiPageIdentifier::s_dialog_general_info), !isDone);
    // Otherwise the info dialog of the first round would still be open and spoil the check of the
    // second.
    DialogSystem::CloseAllPages(true);
  }
}

}  // namespace
