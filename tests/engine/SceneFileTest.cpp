/*
 * Writes small JSON scenes and templates, loads them and checks the objects that come out, or the
 * message when the file holds a mistake. The fixture supplies one template, "row", and the tests
 * use it through a scene called "page", overriding parts of it with fields such as "components",
 * "set", "children" and "rect". What was loaded is read back as a line of text from the Note
 * components, so one comparison shows their order, their owners and their values.
 */
#include "engine/objects/SceneFile.h"

#include "engine/objects/Members.h"
#include "engine/objects/RectTransform.h"
#include "support/EngineTest.h"

namespace {

// The default colour tells where a note came from: one that prints black got no colour from the
// template or the scene.
class Note : public Component {
 public:
  std::string text, colour = "black";
  Handle<Note> next;
};
MEMBERS(Note, text, colour, next)

class SceneFileTest : public EngineTest {
 protected:
  SceneFileTest() {
    // "row" has a red note, "title" a note without a colour and "icon" none at all, so a case can
    // fill in a component that is there or bring one that is not.
    WriteContent("templates/row.json", R"({
      "name": "row", "rect": {"right": 10, "width": 30},
      "components": {"Note": {"text": "row", "colour": "red"}},
      "children": [{"name": "title", "rect": {}, "components": {"Note": {"text": "title"}}},
                   {"name": "icon", "rect": {}}]})");
  }

  /// Loads a scene of these objects and answers with its first root.
  SceneObject& Show(const std::string& objects) {
    // The objects stand in a list, so several of them with commas between become several roots.
    // Load answers with the text of the error, which is empty on success.
    WriteContent("scenes/page.json", R"({"objects": [)" + objects + "]}");
    EXPECT_EQ(Load("page"), "");
    return *Scenes::Find("page")->Roots().at(0);
  }
  /// The texts and colours of all notes below, in order.
  static std::string Notes(const SceneObject& object) {
    std::string all;
    for (const auto& note : object.GetAllInChildren<Note>()) {
      all += note->Name() + ":" + note->text + ":" + note->colour + " ";
    }
    return all;
  }
};

TEST_F(SceneFileTest, WhatATemplateBringsIsFilledInAndWhatItLacksIsAdded) {
  // In the first case only the text is given, so the template's red stays. In the second the first
  // entry of the list fills the note that the template has and the second becomes a new, black
  // one. Under "set", a key without a colon means the root, and "title:" goes to the object of
  // that name below it.
  const std::pair<const char*, const char*> cases[] = {
      {R"("components": {"Note": {"text": "a"}})", "row:a:red title:title:black "},
      {R"("components": {"Note": [{"text": "a"}, {"text": "b"}]})",
       "row:a:red row:b:black title:title:black "},
      {R"("set": {"Note.text": "a", "title:Note.text": "b"})", "row:a:red title:b:black "},
      {R"("set": {"title:Note": {"colour": "blue"}, "icon:Note": {"text": "new"}})",
       "row:row:red title:title:blue icon:new:black "},
      // The template's own title is meant, and that of the child keeps its text.
      {R"("children": [{"name": "title", "in": "icon", "components": {"Note": {"text": "c"}}}],
          "set": {"title:Note.text": "b"})",
       "row:row:red title:b:black title:c:black "},
  };
  for (const auto& [parts, notes] : cases) {
    SceneObject& row = Show(std::string(R"({"template": "row", )") + parts + "}");
    EXPECT_EQ(Notes(row), notes) << parts;
    // Loading a scene again does not replace the one that is there, so the page must be gone
    // before the next case loads another of the same name.
    Scenes::Unload("page");
    Frames(1);
  }
}

TEST_F(SceneFileTest, AnInnerObjectIsPlacedAndHidden) {
  SceneObject& row = Show(R"({"template": "row", "rect": {"width": 50},
    "set": {"title:active": false, "icon:rect": {"left": 4, "width": 20}}})");
  // The template puts the right edge 10 inside its parent, which gives -10. The scene changes only
  // the width, so the left side moves from -10 - 30 = -40 to -10 - 50 = -60.
  EXPECT_EQ(row.GetTransform().AsRect()->OffsetMax().x, -10) << "a new width keeps the edge";
  EXPECT_EQ(row.GetTransform().AsRect()->OffsetMin().x, -60);
  EXPECT_FALSE(row.Find("title")->ActiveInHierarchy());
  EXPECT_EQ(row.Find("icon")->GetTransform().AsRect()->OffsetMin().x, 4);
}

TEST_F(SceneFileTest, TheRootsOfASceneReferToOneAnother) {
  // "first" refers to objects that stand later in the file, and "third" to a child of another root
  // by its bare name, so references can be resolved only once all the roots exist.
  SceneObject& first = Show(R"(
    {"name": "first", "components": {"Note": {"next": "second/inner"}}},
    {"name": "second", "components": {"Note": {"next": "first"}}, "children": [
      {"name": "inner", "components": {"Note": {"next": "third"}}}]},
    {"name": "third", "components": {"Note": {"next": "inner"}}})");
  std::string names;
  Handle<Note> note = first.Get<Note>();
  // "inner" and "third" refer to each other, so the chain has no end and the count has to stop it.
  for (int i = 0; i < 4; ++i, note = note->next) names += note->Name() + " ";
  EXPECT_EQ(names, "first inner third inner ");
}

TEST_F(SceneFileTest, AMistakeIsNamedByItsPlaceInTheFile) {
  // A child without a name of its own is named by its template and its place among its siblings,
  // hence [1]. The third case holds two mistakes and expects both, one to a line. The loop puts
  // the file name before the first line only, so the second has it written out.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"template": "rwo"})", "page/rwo[1].template: there is no template \"rwo\""},
      {R"({"template": "row", "set": {"titel:Note.text": "a"}})",
       "page/row[1].set.titel:Note.text: \"row\" has no \"titel\" below it"},
      {R"({"template": "row", "set": {"title:Note.txt": "a", "Note.text": 1}})",
       "page/row[1].set.title:Note.txt: there is no such field\n"
       "scenes/page.json: page/row[1].set.Note.text: expected a text"},
      {R"({"template": "row", "set": {"title:Nte": {}}})",
       "page/row[1].set.title:Nte: there is no component class of that name"},
      {R"({"name": "a", "in": "nowhere"})",
       "page.children[1].in: \"page\" has no \"nowhere\" below it"},
      {R"({"name": "a", "rect": {"left": 1, "right": 2, "width": 3}})",
       "page/a.rect.width: follows from \"left\" and \"right\""},
      {R"({"name": "a", "components": {"Note": {}, "Note": {}}})",
       "page/a: \"Note\" stands twice in one { }"},
      {R"({"name": "a", "rect": {"lfet": 1}})", "page/a.rect.lfet: rectangles have no such field"},
  };
  for (const auto& [child, message] : cases) {
    // The child "x" takes place 0, which makes the tested one number 1.
    WriteContent("scenes/page.json",
                 std::string(R"({"objects": [{"name": "page", "children": [{"name": "x"}, )") +
                     child + "]}]}");
    EXPECT_EQ(Load("page"), std::string("scenes/page.json: ") + message);
  }
}

}  // namespace
