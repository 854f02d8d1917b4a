/*
 * Gives the page tests a screen, a content folder of their own and a way to see what pages go
 * through. PagesTest writes scene files in which each page carries a Diary; the page systems load
 * them, and the Diary hooks append events to one shared text. Tests read and empty that text
 * through Heard or HeardOnceLoaded, and may set a reaction that runs inside a hook. The text and
 * the reaction are static, so they are cleared for each test.
 */
#pragma once

#include "core/CoroutineUtils.h"
#include "diagnostics/native/StandIns.h"
#include "engine/widgets/Text.h"
#include "enums/GuiPageIdentifier.h"
#include "support/ContentFolder.h"
#include "support/WidgetTest.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/GuiPageContent.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"

using enum GuiPageIdentifier;

/// What the pages of the tests are opened with.
struct Subject {
  std::string name;
  // Lets records of the same page be told apart by name, which the way back to "ann" past "bob"
  // depends on.
  bool operator==(const Subject&) const = default;
};

/// Writes down what its page hears: "+vip(gold)", "-vip", "*vip".
class Diary : public GuiPageContent {
 public:
  static inline std::string written;
  /// What a page does in its own OnShow or OnHide.
  static inline std::function<void(const std::string& event)> reaction;

 protected:
  void OnShow(const GuiPageParameters& parameters) override {
    // Null when the page was opened without a Subject; the event then has no brackets.
    const auto* subject = parameters.As<Subject>();
    Write("+" + Page() + (subject ? "(" + subject->name + ")" : ""));
  }
  void OnHide(const GuiPageParameters&) override { Write("-" + Page()); }
  void OnReset(const GuiPageParameters&) override { Write("*" + Page()); }
  void GatherPageMetrics(VNPlugin::TelemetryParams& metrics) override {
    if (const auto* subject = ParentPage().Parameters().As<Subject>()) {
      metrics.Add("subject", subject->name);
    }
  }

 private:
  std::string Page() const {
    const std::string& scene = Object().GetScene()->name;
    // The search starts at index 2 to pass over the underscore of "s_": in "s_menu_city_map" it
    // finds the one at 6, which leaves "city_map".
    return scene.substr(scene.find('_', 2) + 1);
  }
  static void Write(const std::string& event) {
    written += event + " ";
    // Comes after the event is written, so that whatever the reaction sets off stands behind it in
    // the text.
    if (reaction) reaction(event);
  }
};

/// Plays with pages as a player does. Each fills the screen and has the buttons it is given.
class PagesTest : public WidgetTest {
 protected:
  PagesTest() {
    Diary::written.clear();
    Diary::reaction = nullptr;
    Screen::size = Vector2{1000, 500};
    std::filesystem::create_directories(folder / "scenes");
    const char* gui = "scenes/s_gui.json";
    // The scene s_gui is the real one, linked in because the content folder is replaced by the
    // test's own on the next line.
    std::filesystem::create_symlink(ContentFolder() / gui, folder / gui);
    Folders::content = folder;
    StandIns::Provide();
    SceneObject::New("services").Add<CoroutineUtils>();
    EXPECT_EQ(Load("s_gui"), "");
  }
  // Reactions often refer to local variables of a test, which are gone by now.
  ~PagesTest() override { Diary::reaction = nullptr; }

  // The text in page is put behind the last GuiPage setting and so has to begin with a comma;
  // children is a list of objects without its brackets. Names that do not start with "s_menu" get
  // the sort order of dialogs, overlays included. The content starts inactive and is switched on
  // by the page.
  void WritePage(const std::string& name, const std::string& page = "",
                 const std::string& children = "") {
    const bool isMenu = name.starts_with("s_menu");
    WriteContent("scenes/" + name + ".json", R"({"objects": [{"name": ")" + name +
                                                 R"(", "rect": {}, "components": {
      "Canvas": {}, "CanvasRaycaster": {}, "CanvasGroup": {}, "Diary": {},
      "GuiPage": {"objectsToActivate": ["content"], "sortOrder": ")" +
                                                 (isMenu ? "Menu" : "Dialog") + "\"" + page + R"(}},
      "children": [{"name": "content", "active": false, "rect": {"fill": 0},
        "components": {"Image": {}}, "children": [)" +
                                                 children + "]}]}]}");
  }
  void WritePages(std::initializer_list<std::string> names) {
    for (const std::string& name : names) WritePage(name);
  }

  /// What the pages heard since the last time.
  std::string Heard() {
    std::string heard = std::exchange(Diary::written, {});
    // Drops the blank that follows the last event.
    if (!heard.empty()) heard.pop_back();
    return heard;
  }
  /// Until everything that was asked for is loaded.
  std::string HeardOnceLoaded() {
    // Runs at least three frames even if nothing is loading, and gives up after 300, where the
    // check below fails.
    for (int i = 0; i < 300 && (i < 3 || GuiPageLoader::IsLoading()); ++i) Frames(1);
    EXPECT_FALSE(GuiPageLoader::IsLoading());
    return Heard();
  }
};
