#pragma once

#include "engine/world/Screen.h"
#include "enums/GuiPageIdentifier.h"
#include "model/map/MapViewPageParameters.h"
#include "support/ContentFolder.h"
#include "support/GameTest.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"

/// Plays the game with empty pages, so that a test sees which of them open and for what.
class MapPageTest : public GameTest {
 protected:
  MapPageTest() {
    Screen::size = Vector2{1000, 500};
    std::filesystem::create_directories(folder / "scenes");
    const char* gui = "scenes/s_gui.json";
    std::filesystem::create_symlink(ContentFolder() / gui, folder / gui);
    Folders::content = folder;
    EXPECT_EQ(Load("s_gui"), "");
  }

  void WritePage(const std::string& name, const std::string& order) {
    WriteContent("scenes/" + name + ".json", R"({"objects": [{"name": "page", "rect": {},
      "components": {"Canvas": {}, "CanvasGroup": {}, "GuiPage": {"sortOrder": ")" +
                                                 order + R"("}}}]})");
  }

  /// The page's record, once it is open; null where it opens without one.
  template <class Parameters>
  const Parameters* Shown(GuiPageIdentifier page) {
    EXPECT_TRUE(TestServer::WaitUntil([&] {
      Frames(1);  // pages take their time to change
      return !GuiPageLoader::IsLoading() &&
             (MenuSystem::CurrentlyOpenPage() == page || DialogSystem::CurrentlyOpenPage() == page);
    })) << EnumName(page);
    return GuiPageLoader::GetLoadedPage(page)->Parameters().As<Parameters>();
  }
  MapViewPageParameters ShownOnMap() {
    const auto* view = Shown<MapViewPageParameters>(GuiPageIdentifier::s_menu_main_map);
    return view ? *view : MapViewPageParameters();
  }
};
