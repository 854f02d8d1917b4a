#include "squads/synthesis/SynthesisPanel.h"

#include "engine/language/CRCUtils.h"
#include "enums/GuiPageIdentifier.h"
#include "model/cards/BattleSkill.h"
#include "protocol/Cards.h"
#include "squads/CardsPageTest.h"
#include "squads/inventory/InventoryPage.h"
#include "ui/pages/DialogSystem.h"
#include "ui/settings/GraphicsSettingManager.h"
#include "world/game/Cards.h"

namespace {

// Of the local world: m2 and m13 are stags, m9 and m14 toads. m2 and m9 are in squads.
class SynthesisPanelTest : public CardsPageTest {
 protected:
  SynthesisPanelTest() {
    Add("MireToad");
    ShowPage(
        R"({ "template": "card_inventory", "name": "monsters", "rect": { "left": 0, "top": 0, "width": 600, "height": 700 } },
                { "template": "synthesis_panel", "rect": { "right": 0, "top": 0, "width": 600, "height": 700 },
                  "components": { "SynthesisPanel": { "inventory": "monsters:InventoryPage" } } })");
  }
  void Add(const std::string& kind) {
    const Server::Card& card =
        world.Shared<Cards>().Add({.cardId = CRCUtils::GenerateInt(kind), .statLevel = 1});
    server.Push(Server::UpdateInventoryState{.cardsAdded = {card}});
    added = *card.id;
  }
  std::string added;
  SynthesisPanel& Panel() { return The<SynthesisPanel>("synthesis_panel"); }
};

TEST_F(SynthesisPanelTest, AToadIsGivenUpForAnother) {
  EXPECT_FALSE(SynthesisState::Instance->IsActive);
  GraphicsSettingManager::Instance->EnableSynthesisAnimation = false;
  Panel().ShowSynthesisEnhance();
  Frames(2);
  EXPECT_TRUE(SynthesisState::Instance->IsActive);
  EXPECT_EQ(Shown(), "m14 ") << "which has another of its kind, and a skill that can rise";
  TapCard("m14");
  Frames(2);
  EXPECT_EQ(Shown(), added + " ");
  TapCard(added);
  EXPECT_TRUE(Panel().IsReady);
  Frames(2);
  const int level = Owned("m14")->Skills[0]->Level();
  Tap("premium");
  Frames(20, 0.05);
  if (!DialogSystem::Empty()) Tap("ok");
  EXPECT_TRUE(Until([&] { return !Owned(added); }));
  EXPECT_TRUE(Until([&] { return !SynthesisState::Instance->IsRequesting(); }));
  EXPECT_EQ(Owned("m14")->Skills[0]->Level(), level + 1);
  EXPECT_FALSE(Panel().HasSacrifice);
  EXPECT_TRUE(Until([] { return !DialogSystem::Empty(); })) << "tells what came of it";
  DialogSystem::CloseAllPages();
  Frames(20, 0.05);
  Tap("close_synthesis");
  EXPECT_FALSE(SynthesisState::Instance->IsActive);
  Frames(2);
  EXPECT_EQ(Shown(), "m1 m11 m13 m12 m14 ");
}

}  // namespace
