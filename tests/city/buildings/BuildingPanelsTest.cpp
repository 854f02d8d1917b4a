// What buildings show of their own business.
#include "city/buildings/panels/EntranceGateSimpleView.h"
#include "city/buildings/panels/ResourceBuildingSimpleView.h"
#include "city/buildings/panels/SubjugationCampView.h"
#include "enums/Entities.h"
#include "enums/EntrenchmentPhaseTypes.h"
#include "enums/EntrenchmentTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "model/StateTest.h"
#include "protocol/Definitions.h"
#include "protocol/Map.h"
#include "ui/pages/DialogSystem.h"

namespace {

class BuildingPanelsTest : public StateTest {
 protected:
  // Puts the view on a scene object of its own, outside any city, and hands it the building. The
  // reference stays usable after the call because the scene object holds the component.
  template <class View>
  static View& Show(const Ref<Entity>& building) {
    auto& view = SceneObject::New("view").Add<View>();
    view.SetItem(building);
    return view;
  }
};

TEST_F(BuildingPanelsTest, TheGateShowsWhatProtectsTheCityNowOrEndsFirst) {
  using Kind = EntrenchmentTypes;
  using Phase = EntrenchmentPhaseTypes;
  // Makes a protection of the given kind that ends so many seconds from now, which lets the cases
  // below differ in nothing but kind, phase and end.
  const auto in = [](Kind kind, Phase phase, int seconds) {
    return Server::Entrenchment{
        .type = kind, .phase = Server::EntrenchmentPhase{.type = phase, .endTime = In(seconds)}};
  };
  auto& gate = Show<EntranceGateSimpleView>(New<Entity>(Entities::Castle, 1));
  EXPECT_FALSE(gate.IsPhaseActive);
  // With no protection at all the end lies at the greatest possible time, so an earliest end can
  // be found by plain comparison.
  EXPECT_EQ(*gate.EntrenchmentPhaseEndTime, DateTime::Max);
  // The member "shown" refers to the gate's own value, so it is read afresh after each push. In
  // the first case the active holiday protection wins though the daily recovery ends sooner, hence
  // 90. In the second both are active and the sooner end counts, 20 and not 50. The third and
  // fourth differ in kind alone: recovery from an emergency has a flag of its own.
  struct {
    std::vector<Server::Entrenchment> all;
    const Bindable<bool>& shown;
    int ends;
  } const cases[] = {{{in(Kind::Daily, Phase::Recovery, 10), in(Kind::Holiday, Phase::Active, 90)},
                      gate.IsShieldActivePhase,
                      90},
                     {{in(Kind::Daily, Phase::Active, 50), in(Kind::Emergency, Phase::Active, 20)},
                      gate.IsEntrenchmentActivePhase,
                      20},
                     {{in(Kind::Emergency, Phase::Recovery, 30)}, gate.IsRecoveryInstantPhase, 30},
                     {{in(Kind::Daily, Phase::Recovery, 30)}, gate.IsRecoveryPhase, 30},
                     {{in(Kind::Holiday, Phase::Preparation, 30)}, gate.IsPreparationPhase, 30}};
  for (const auto& [all, shown, ends] : cases) {
    // The list is replaced as a whole, so nothing of the case before it remains.
    PushMe([&](Server::Player& me) { me.entrenchments = all; });
    EXPECT_TRUE(shown) << ends;
    EXPECT_EQ(*gate.EntrenchmentPhaseEndTime, TimeUtils::FromUnixTime(In(ends)));
  }
}

TEST_F(BuildingPanelsTest, OversightEndsBeforeItCanBeginAnew) {
  server.Push(Server::UpdateGameDefinitions{
      .globalSettings = {
          {.type = GlobalSettings::ProductionFacilityOversightUnlockLevel, .value = "3"}}});
  Server::Entity sawmill{.id = "s", .type = Entities::Sawmill, .level = 2};
  // The definitions set the unlock level to 3: a sawmill of level 2 is below it, and one of
  // exactly 3 has reached it.
  EXPECT_FALSE(Show<ResourceBuildingSimpleView>(New<Entity>(sawmill)).IsOversightUnLocked);
  sawmill.level = 3;
  sawmill.oversight = Server::EntityOversight{.endTime = In(10), .cooldownEndTime = In(20)};
  auto& view = Show<ResourceBuildingSimpleView>(New<Entity>(sawmill));
  EXPECT_TRUE(view.IsOversightUnLocked);
  // Oversight ends after 10 seconds and its cooldown after 20. The pairs are read at 0, 10 and 20:
  // active, then cooling down, then neither. Each limit thus already belongs to the phase that
  // follows it.
  const std::pair<bool, bool> phases[] = {{true, false}, {false, true}, {false, false}};
  for (const auto& [isActive, coolsDown] : phases) {
    EXPECT_EQ(view.IsOversightActive, isActive);
    EXPECT_EQ(view.IsOversightCooldown, coolsDown);
    Skip(10);
    // The jump in time alone sends no message about the building, so the view is made to look at
    // the clock again.
    view.Refresh();
  }
}

TEST_F(BuildingPanelsTest, ASubjugatedCityIsFreedFromTheCamp) {
  auto& camp = Show<SubjugationCampView>(New<Entity>(Entities::Castle, 1));
  // Without a subjugator there is nobody to fight, so the camp offers no attack until the player's
  // data names one.
  EXPECT_FALSE(camp.Attackable);
  PushMe([](Server::Player& me) {
    me.subjugator = Server::Subjugator{.subjugatorId = "7", .isPlayer = true};
    me.subjugationSelfProtectionStartTime = 1;
  });
  camp.Refresh();
  EXPECT_TRUE(camp.Attackable);

  camp.ShowAttack();
  EXPECT_TRUE(
      Until([] { return DialogSystem::PageIsOpen(GuiPageIdentifier::s_dialog_squad_selection); }));
  // The first request must be over before the next one, otherwise the busy flag checked below
  // could be left from it.
  EXPECT_TRUE(Until([&] { return !camp.AttackNetworkBusy; }));

  // With the answer held back the flag can fall for no other reason than the lost connection.
  world.game.Hold<Server::TileListRequest>();
  camp.ShowAttack();
  EXPECT_TRUE(camp.AttackNetworkBusy);
  LoseLine();
  EXPECT_TRUE(Until([&] { return !camp.AttackNetworkBusy; })) << "the player can try again";
}

}  // namespace
