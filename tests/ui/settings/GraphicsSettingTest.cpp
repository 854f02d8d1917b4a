/*
 * Taps a toggle of the settings page and checks that the choice reaches the setting and is stored
 * without a separate save, while a setting that wasn't touched stays on.
 */
#include "engine/widgets/Toggle.h"
#include "saving/PropertyStore.h"
#include "support/WidgetTest.h"
#include "ui/settings/GraphicsSettingManager.h"

namespace {

class GraphicsSettingTest : public WidgetTest {};

TEST_F(GraphicsSettingTest, WhatThePlayerSwitchesOffStaysOff) {
  Show(R"(
    {"name": "settings", "rect": {"fill": 0}, "components": {"GraphicsSettingManager": {},
       "GraphicsSettingView": {"enableCardDrawAnimationToggle": "draw",
                               "enableSynthesisAnimationToggle": "synthesis"}}, "children": [
      {"template": "toggle", "name": "draw", "rect": {"left": 0, "top": 0}},
      {"template": "toggle", "name": "synthesis", "rect": {"left": 0, "top": 100}}]})");
  // Load reads from this folder, so it has to be set first.
  Folders::persistentData = folder;
  PropertyStore::Load();
  GraphicsSettingManager& settings = *GraphicsSettingManager::Instance;
  EXPECT_TRUE(settings.EnableGoldPurchaseWarning);
  EXPECT_TRUE(*The<Toggle>("synthesis").on);
  Tap("synthesis");
  EXPECT_FALSE(settings.EnableSynthesisAnimation);

  // This changes the value in memory alone. The Load below brings back false, which can come only
  // from what the tap had stored.
  settings.EnableSynthesisAnimation = true;
  PropertyStore::Load();
  EXPECT_FALSE(settings.EnableSynthesisAnimation) << "the choice was saved at once";
  EXPECT_TRUE(settings.EnableCardDrawAnimation);
}

}  // namespace
