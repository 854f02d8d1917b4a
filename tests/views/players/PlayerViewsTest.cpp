/*
 * Checks the views that present a player, both for the local player and for others whose data
 * arrives later. Views are added to fresh scene objects and given an id or a player; the tests
 * then compare what shows at once with what shows after waiting for the server. Pushed messages
 * change definitions, membership and gold, while held or throwing handlers play out slow and
 * refused requests. The bio test is one long sequence in which each step starts from the text the
 * former one left.
 */
#include "engine/widgets/InputField.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/GlobalSettings.h"
#include "enums/ResourceRestrictionTypes.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "enums/Strings.h"
#include "model/StateTest.h"
#include "model/player/ResourceInventoryInfo.h"
#include "protocol/Alliance.h"
#include "protocol/Definitions.h"
#include "protocol/Profile.h"
#include "protocol/Resources.h"
#include "protocol/Store.h"
#include "texts/StringTable.h"
#include "ui/pages/GlobalSpinner.h"
#include "views/players/DeferredPlayerView.h"
#include "views/players/EditPlayerBio.h"
#include "views/players/LocalPlayerStateView.h"
#include "views/players/PlayerView.h"

namespace {

using testing::ElementsAre;

class PlayerViewsTest : public StateTest {
 protected:
  // The object is active from the start, so this suits views that need nothing set beforehand. A
  // component with fields to connect first is built on an inactive object instead, as in the bio
  // test.
  template <class View>
  static View& New() {
    return SceneObject::New("player").Add<View>();
  }
};

TEST_F(PlayerViewsTest, OfAnIdAPlayerShowsAsSoonAsHeIsKnown) {
  auto& view = New<DeferredPlayerView>();
  view.SetItem("2");
  EXPECT_TRUE(view.Loading);
  EXPECT_EQ(*view.Name, "");
  EXPECT_TRUE(Until([&] { return !view.Loading; }));
  EXPECT_EQ(*view.Name, "Maerwyn");
  EXPECT_NE(*view.Role, "");
  EXPECT_EQ(*view.AllianceName, "Lantern Watch");
  EXPECT_TRUE(view.IsOnline);
  EXPECT_NE(view.VipIcon.GetCRC(), 0);

  // The view still holds the player "2" here. An unknown id has to clear his role at once, and an
  // empty id leaves no player at all.
  view.SetItem("nobody");
  EXPECT_EQ(*view.Role, "");
  view.SetItem("");
  EXPECT_FALSE(*view.Player);
}

TEST_F(PlayerViewsTest, AReusedViewShowsTheOtherPlayerOnly) {
  auto& view = New<PlayerView>();
  // Set before the first player is given, so that the flag already holds when the view takes him.
  view.shouldRequestBio = true;
  view.SetItem(PlayerState::me);
  EXPECT_TRUE(view.IsLocalPlayer);
  EXPECT_EQ(view.Stats[Stats::Level], 3);
  EXPECT_EQ(*view.Bio, StringTable::GetString(Strings::PLAYER_PROFILE_BIO_EMPTY_LOCAL));
  EXPECT_FALSE(view.Resources->empty());

  EXPECT_GT(view.Power, 0);
  view.SetPlayer("5");
  // No frame runs between SetPlayer and these lines, so they see the view before an answer can
  // come. Name, power and level of the former player must already be gone, or they would stand
  // under the new one for a while.
  EXPECT_EQ(*view.PlayerName, "");
  EXPECT_EQ(view.Power, 0);
  EXPECT_EQ(view.Stats[Stats::Level], 0);
  EXPECT_TRUE(Until([&] { return *view.PlayerName == "Corvane"; }));
  EXPECT_FALSE(view.IsLocalPlayer || view.IsInLocalPlayerAlliance);
  EXPECT_EQ(view.Stats[Stats::Level], 11);
  EXPECT_TRUE(Until([&] { return *view.Bio == "The marsh remembers."; }));
}

TEST_F(PlayerViewsTest, SomeResourcesAreForSomePlayers) {
  using enum ResourceRestrictionTypes;
  auto& view = New<PlayerView>();
  view.SetItem(PlayerState::me);
  // Looks for wood alone, the one resource whose restriction the cases change; what else is listed
  // does not matter.
  const auto isListed = [&] {
    return std::ranges::any_of(*view.Resources,
                               [](const auto& one) { return one->Type == Resources::Wood; });
  };
  // With advancedFrom "1" the player counts as advanced, with "9" he does not. So AdvancedPlayer
  // lists wood at "1" and hides it at "9", and BeginnerPlayerInAlliance does the reverse.
  // AllianceLord follows the role: the leader sees wood even at "9", the member does not even at
  // "1". Disabled hides it from the leader too.
  struct Case {
    ResourceRestrictionTypes restriction;
    AllianceMemberLevels role;
    const char* advancedFrom;  // castle level
    bool listed;
  };
  const auto member = AllianceMemberLevels::Member, leader = AllianceMemberLevels::Leader;
  for (const Case& c :
       {Case{Disabled, leader, "1", false}, Case{AllianceLord, member, "1", false},
        Case{AllianceLord, leader, "9", true}, Case{AdvancedPlayer, member, "1", true},
        Case{AdvancedPlayer, member, "9", false}, Case{BeginnerPlayerInAlliance, member, "9", true},
        Case{BeginnerPlayerInAlliance, member, "1", false}}) {
    server.Push(Server::UpdateGameDefinitions{
        .globalSettings = {{.type = GlobalSettings::CastleLevelForAdvanceThreshold,
                            .value = c.advancedFrom}},
        .resources = {{.type = Resources::Wood, .restriction = c.restriction}}});
    server.Push(Server::AllianceMemberUpdate{
        .allianceId = "a1", .membersUpdated = {{.playerId = "1", .memberLevel = c.role}}});
    // Both messages have to be in before the list is built again, since a case depends on
    // definitions and role together.
    view.Refresh();
    EXPECT_EQ(isListed(), c.listed) << EnumName(c.restriction) << c.advancedFrom;
  }
}

TEST_F(PlayerViewsTest, ARefusedTextAboutThePlayerIsTakenBack) {
  server.Push(Server::UpdateGameDefinitions{
      .globalSettings = {{.type = GlobalSettings::PlayerBioMaxCharacters, .value = "200"}}});
  SceneObject& object = SceneObject::New("bio");
  // Kept inactive until inputField is connected, so that the component finds its field when it
  // wakes and can hand it the limit of 200 pushed above.
  object.SetActive(false);
  auto& field = object.Add<InputField>();
  auto& edit = object.Add<EditPlayerBio>();
  edit.inputField = &field;
  object.SetActive(true);
  EXPECT_EQ(field.greatestLength, 200);
  // Somebody else's bio cannot be edited: StartEditing is simply without effect.
  edit.Player = PlayerState::GetPlayer("2", true);
  edit.StartEditing();
  EXPECT_FALSE(edit.IsEditingBio);

  edit.Player = PlayerState::me;
  edit.StartEditing();
  EXPECT_TRUE(edit.IsEditingBio);
  field.text = "Hello";
  edit.Submit();
  // The new text shows before the server has answered. The same check after the spinner is gone
  // proves that the answer did not undo it.
  EXPECT_EQ(Me().Bio, "Hello");
  EXPECT_TRUE(Until([] { return !GlobalSpinner::BlocksTouches(); }));
  EXPECT_EQ(Me().Bio, "Hello");

  world.game.On<Server::RequestChangeBio>(
      [](auto&, const auto&) { throw std::runtime_error("rude"); });
  field.text = "";
  edit.Submit();
  // The emptied bio is likewise taken over at once. When the handler throws, the former "Hello"
  // returns both to the player and to the field.
  EXPECT_FALSE(Me().HasBio);
  EXPECT_TRUE(Until([] { return Me().HasBio; }));
  EXPECT_EQ(*field.text, "Hello");

  // What was lost with the line, or covered by a message, he need not write again.
  world.game.Hold<Server::RequestChangeBio>();
  edit.StartEditing();
  field.text = "Hello, moor";
  edit.Submit();
  // The request is still held when the line is lost, so no answer to it has come. The text must
  // survive as a draft, even when the same player is set again.
  LoseLine();
  EXPECT_TRUE(Until([] { return !GlobalSpinner::BlocksTouches(); }));
  edit.Player = PlayerState::me;
  edit.StartEditing();
  EXPECT_EQ(*field.text, "Hello, moor");
  field.text = "Hello, moor and";
  // Switching the object off and on stands for being covered. Text typed but not yet submitted has
  // to outlast that.
  object.SetActive(false);
  object.SetActive(true);
  edit.StartEditing();
  EXPECT_EQ(*field.text, "Hello, moor and");
  // Cancelling is what discards the draft; the next editing starts from the player's stored bio
  // again.
  edit.CancelEditing();
  edit.StartEditing();
  EXPECT_EQ(*field.text, Me().Bio);

  world.game.Hold<Server::RequestChangeBio>();
  field.text = "Hello, sea";
  edit.Submit();
  // Editing begins again while the first request is held. Its answer concerns "Hello, sea" and
  // must leave the newer text in the field alone.
  edit.StartEditing();
  field.text = "Hello, hills";  // before the answer, as he can in a tunnel
  world.game.Release();
  EXPECT_TRUE(Until([] { return !GlobalSpinner::BlocksTouches(); }));
  EXPECT_EQ(*field.text, "Hello, hills");
}

TEST_F(PlayerViewsTest, ThePlayersGoldIsToldWhenHeAsks) {
  auto& view = New<LocalPlayerStateView>();
  EXPECT_EQ(*view.PlayerId, "1");
  // The split pushed here was not asked for, and the view leaves PurchasedGold at 0. It takes the
  // numbers once RequestPurchasedGoldSplit has been answered.
  server.Push(Server::PurchasedGoldUpdate{.goldFree = 1, .goldPurchased = 2});
  EXPECT_EQ(view.PurchasedGold, 0);
  view.RequestPurchasedGoldSplit();
  EXPECT_TRUE(Until([&] { return !view.RequestingGoldSplit; }));
  EXPECT_EQ(view.FreeGold, Me().GetResourceCurrentAmount(Resources::Gold));

  EXPECT_FALSE(view.TeleportCooldownTimeValid);
  PushMe([](Server::Player& me) {
    me.teleporting = Server::PlayerTeleport{.cooldownEndTime = In(60)};
  });
  EXPECT_TRUE(view.TeleportCooldownTimeValid);
}

}  // namespace
