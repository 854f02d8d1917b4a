/*
 * Feeds the hero, portrait and equipment views with records pushed as the server would send them,
 * then checks what the views offer and which requests go back. The fixtures push the definitions
 * first, since the limits and required levels come from there. Where an action asks a question,
 * its request goes out only with okAction, which Question takes from the newest dialog. By then
 * the view may show something else, and the request still has to name the one who was asked about.
 */
#include "views/heroes/HeroView.h"

#include "definitions/GameDefinitions.h"
#include "enums/EquipmentSlots.h"
#include "enums/GlobalSettings.h"
#include "enums/HeroAvatars.h"
#include "enums/LabelTypes.h"
#include "enums/Strings.h"
#include "model/StateTest.h"
#include "model/heroes/EquipmentState.h"
#include "model/rewards/LootDialogParameters.h"
#include "protocol/Definitions.h"
#include "protocol/Equipment.h"
#include "protocol/Heroes.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "views/heroes/EquipmentView.h"
#include "views/heroes/HeroAvatarView.h"

namespace {

using enum GlobalSettings;

// The page is copied into a static, so the reference outlives a dialog that closes while okAction
// runs. The next call overwrites it, so it should be used at once.
const ConfirmationDialogParameters& Question() {
  static GuiPageData page;
  page = DialogSystem::GetAllPageDatas().back();
  return *page.parameters.As<ConfirmationDialogParameters>();
}

class HeroViewTest : public StateTest {
 protected:
  HeroViewTest() {
    Frames(1);
    server.Push(Server::UpdateGameDefinitions{
        .globalSettings = {{.type = PrisonCapacity, .value = "2"},
                           {.type = MinimumCastleCaptureLevel, .value = "5"},
                           {.type = SacrificeCaptureDurationSeconds, .value = "60"}}});
    Hold({});
  }
  /// Rhea and Sten are the player's subjects.
  void Hold(std::vector<std::string> captives) {
    PushMe([&](Server::Player& me) {
      me.heroInfo->subjects = {"rhea", "sten"};
      me.heroInfo->captives = captives;
    });
  }
  // The state change is dated to the present, so each call starts the wait for the sacrifice from
  // the beginning.
  void Tell(const std::string& id, int castle, HeroStates state = HeroStates::Free) {
    server.Push(Server::UpdatePlayerData{
        .players = {{.playerId = id,
                     .heroInfo = Server::HeroInfo{
                         .heroState = state, .lastStateChange = In(0), .castleLevel = castle}}}});
  }
  static Ref<HeroInfo> HeroOf(const std::string& id) {
    return PlayerState::GetPlayer(id, false)->HeroInfo;
  }
  // A member initializer runs before the constructor's body, so the view is there before the
  // fixture pushes its definitions.
  HeroView& view = SceneObject::New("hero").Add<HeroView>();
};

TEST_F(HeroViewTest, SubjectsCanBeCapturedWhereTheirCastleAndThePrisonAllowIt) {
  struct Case {
    int castle;
    std::vector<std::string> captives;
    bool canCapture;
  };
  Tell("rhea", 5);
  view.SetItem(HeroOf("rhea"));
  // A castle of 4 is below the required 5. One captive leaves a place in a prison for 2, and two
  // captives fill it. Release does not depend on either.
  for (const Case& c :
       {Case{4, {}, false}, Case{5, {}, true}, Case{5, {"a"}, true}, Case{5, {"a", "b"}, false}}) {
    Hold(c.captives);
    Tell("rhea", c.castle);  // the view has the record from before
    EXPECT_EQ(view.CastleLevel, c.castle);
    EXPECT_EQ(view.CanCaptureHero, c.canCapture);
    EXPECT_TRUE(view.CanReleaseHero);
  }
  // For the player's own hero none of the three is offered.
  view.SetItem(Me().HeroInfo);
  EXPECT_FALSE(view.CanCaptureHero || view.CanReleaseHero || view.CanSacrificeHero);
}

TEST_F(HeroViewTest, TheOneWhomThePlayerWasAskedAboutIsSacrificed) {
  Tell("rhea", 5, HeroStates::Captured);
  Tell("sten", 5, HeroStates::Captured);
  view.SetItem(HeroOf("rhea"));
  EXPECT_FALSE(view.CanSacrificeHero);
  // One second more than the 60 that a captive has to be held.
  Skip(61);
  Frames(12, 0.05);  // nobody tells that the time has come
  ASSERT_TRUE(view.CanSacrificeHero && view.CanShameHero);

  view.SacrificeHero();
  // The view moves on before the player agrees. If okAction asked the view for its hero, the
  // request would name "sten".
  view.SetItem(HeroOf("sten"));
  Question().okAction();
  EXPECT_EQ(server.Next<Server::RequestSacrificeHero>().playerId, "rhea");
  view.ReleaseHero();
  view.SetItem({});
  Question().okAction();
  EXPECT_EQ(server.Next<Server::RequestReleaseHero>().playerId, "sten");
}

// The portrait on offer is Hero02 throughout, and what changes is the one the player has. With
// none yet it costs nothing, with another it costs 100 gold, and his own cannot be selected and
// shows a cost of 0.
TEST_F(HeroViewTest, TheFirstPortraitIsFree) {
  auto& portrait = SceneObject::New("portrait").Add<HeroAvatarView>();
  const auto show = [&](HeroAvatars avatar) {
    PushMe([&](Server::Player& me) { me.heroInfo->heroAvatar = avatar; });
    portrait.SetItem(GameDefinitions::HeroAvatars[HeroAvatars::Hero02]);
  };
  show(HeroAvatars());
  EXPECT_TRUE(portrait.CanSelect);
  EXPECT_EQ(portrait.ChangeAvatarCost->Amount, 0);
  show(HeroAvatars::Hero01);
  EXPECT_EQ(*portrait.ChangeAvatarCost, ResourceAmount::Gold(100));
  show(HeroAvatars::Hero02);
  EXPECT_TRUE(portrait.IsPlayerAvatar && !portrait.CanSelect);
  EXPECT_EQ(portrait.ChangeAvatarCost->Amount, 0);

  show(HeroAvatars());
  portrait.SelectAvatar();
  EXPECT_EQ(server.Next<Server::RequestSelectAvatar>().avatarId, HeroAvatars::Hero02);
}

constexpr auto kHelm = Resources(811), kCrown = Resources(812);

class EquipmentViewTest : public StateTest {
 protected:
  using Line = Server::EffectDefinition;
  using enum EquipmentEffectSlot;

  // Both pieces have a line of the same setting and one known only by its label, and just the helm
  // has a third. So the comparison meets lines that are shared and one that is not.
  EquipmentViewTest() {
    Frames(1);
    const std::vector<Server::Label> named{{.type = LabelTypes::Name, .id = Strings::BUTTON_OK}};
    server.Push(Server::UpdateGameDefinitions{
        .resources = {{.type = kHelm,
                       .buffs = {{.delta = 5, .settingType = HeroXPBonus},
                                 {.delta = 3, .label = named},
                                 {.delta = 1, .settingType = PrisonCapacity}}},
                      {.type = kCrown,
                       .buffs = {{.delta = 7, .settingType = HeroXPBonus},
                                 {.delta = 3, .label = named}}}},
        .heroEquipment = {{.type = kHelm, .slot = EquipmentSlots::Head, .reqHeroLevel = 3},
                          {.type = kCrown, .slot = EquipmentSlots::Head, .reqHeroLevel = 4}}});
    server.Push(Server::UpdateEquipmentState{
        .equipmentAdded = {{.equipmentId = "h", .level = 1, .type = kHelm, .statDeltas = {2.5f}},
                           {.equipmentId = "c", .level = 2, .type = kCrown}}});
  }
  static Ref<Equipment> Piece(const char* id) {
    return EquipmentState::Instance->HeroEquipment[id];
  }
  EquipmentView& view = SceneObject::New("piece").Add<EquipmentView>();
};

TEST_F(EquipmentViewTest, TellsWhatAPieceDoesAndWhetherItIsBetter) {
  view.SetItem(Piece("h"));
  // The definition gives 5 and the piece's own 2.5 adds two, as the fraction does not count.
  EXPECT_EQ(view.Effects[One]->delta, 7);  // two of them its own
  EXPECT_TRUE(view.HasEffect[Three] && !view.HasEffect[Four]);
  EXPECT_TRUE(view.HeroLevelMet && view.IsEquipment);
  view.SetItem(Piece("c"));
  EXPECT_FALSE(view.HeroLevelMet || view.HasEffect[Three]);
  // Made from type and level alone, without an id. The required level of 4, which was not met for
  // "c", is not held against it.
  view.SetItem(New<Equipment>(kCrown, 1));
  EXPECT_TRUE(view.HeroLevelMet);  // nobody wants to wear it
  view.SetItem({});
  EXPECT_FALSE(view.HeroLevelMet || view.HeroLevelRequired > 0);
  view.SetItem(Piece("c"));

  auto& other = SceneObject::New("other").Add<EquipmentView>();
  SceneObject& object = SceneObject::New("comparison");
  // On an inactive object the component does not start yet, so both views can be set before it
  // first needs them.
  object.SetActive(false);
  auto& comparison = object.Add<EquipmentComparisonView>();
  comparison.equipmentView = &view;
  comparison.comparisonEquipmentView = &other;
  object.SetActive(true);
  view.SetItem(Piece("h"));
  other.SetItem(Piece("c"));
  using enum EquipmentComparisonView::StatComparisonResult;
  EXPECT_EQ(*comparison.StatComparisons[One], Lower);  // by their kinds
  EXPECT_EQ(*comparison.StatComparisons[Two], Same);
  // Only the helm has this line, hence Added. The fourth exists in neither piece, hence None.
  EXPECT_EQ(*comparison.StatComparisons[Three], Added);
  EXPECT_EQ(*comparison.StatComparisons[Four], None);
  EXPECT_TRUE(comparison.IsBetter[Three] && comparison.IsWorse[One]);
}

TEST_F(EquipmentViewTest, ThePieceThatThePlayerWasAskedAboutIsTakenApart) {
  const auto rewards = [] {
    int count = 0;
    for (const GuiPageData& page : DialogSystem::GetAllPageDatas()) {
      count += page.parameters.As<LootChestRewardDialogParameters>() ? 1 : 0;
    }
    return count;
  };
  // The view is emptied before the player agrees, so the id in the request can only come from the
  // question.
  const auto takeApart = [&](const char* id) {
    view.SetItem(Piece(id));
    view.DestroyItem();
    view.SetItem({});
    Question().okAction();
    EXPECT_EQ(server.Next<Server::DestroyEquipment>().equipmentId, id);
  };
  world.game.Refuse<Server::DestroyEquipment>();
  takeApart("h");
  // The refusal has to release the piece, or it could not be taken apart in the second round.
  EXPECT_TRUE(Until([&] { return !Piece("h")->NetworkBusy; }));
  // An id that the player does not have opens no reward dialog.
  server.Push(Server::EquipmentDestroyed{.equipmentIds = {"unknown"}});
  EXPECT_EQ(rewards(), 0);

  // An empty handler keeps the server silent, so that the only answer is the one pushed below with
  // its materials.
  world.game.On<Server::DestroyEquipment>([](auto&, const auto&) {});
  takeApart("h");
  server.Push(Server::EquipmentDestroyed{.equipmentIds = {"h"},
                                         .grantedMaterials = {{.type = kCrown, .amount = 2}}});
  EXPECT_EQ(rewards(), 1);
}

TEST_F(EquipmentViewTest, AnEmptySlotForgetsWhatWasOwned) {
  SceneObject& object = SceneObject::New("slot");
  object.SetActive(false);
  auto& slot = object.Add<EquipmentSlotView>();
  slot.equipmentSlot = EquipmentSlots::Head;
  object.SetActive(true);
  server.Push(Server::UpdateEquippedState{
      .equippedItems = {{.equipmentId = "c", .slot = EquipmentSlots::Head}}});
  EXPECT_EQ(*slot.Worn, Piece("c"));
  EXPECT_TRUE(slot.HasEquipped && slot.EquipmentOwned);
  // An entry with a slot but no id takes the worn piece off.
  server.Push(Server::UpdateEquippedState{.equippedItems = {{.slot = EquipmentSlots::Head}}});
  EXPECT_FALSE(slot.HasEquipped);
  // The ids are gathered first, because the push removes entries from the very map that the loop
  // walks over.
  std::vector<std::string> all;
  for (const auto& [id, piece] : EquipmentState::Instance->HeroEquipment) all.push_back(id);
  server.Push(Server::UpdateEquipmentState{.equipmentRemoved = all});
  EXPECT_FALSE(slot.EquipmentOwned);
}

}  // namespace
