/*
 * Draws small pages into a picture in memory and reads back what can be seen. Most tests describe
 * widgets as JSON, change a component or an object, and call Look, which runs one frame and turns
 * five pixels into a short text to compare. Others count layouts instead, through the static
 * counters of Text and LayoutGroup, to show that work is done only where it is needed. Changes
 * take effect in the picture with the next frame, so Look has to come after them.
 */
#include "engine/widgets/Canvas.h"

#include "engine/drawing/Painter.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/LayoutGroup.h"
#include "engine/widgets/Shadow.h"
#include "engine/widgets/Text.h"
#include "engine/world/Camera.h"
#include "engine/world/SpriteRenderer.h"
#include "support/WidgetTest.h"

namespace {

/// What widgets look like on a screen of 40 x 20 pixels.
class CanvasTest : public WidgetTest {
 protected:
  // The painter is a member of this fixture, so Screen must let go of it before the members are
  // destroyed.
  ~CanvasTest() override { Screen::SetPainter(nullptr); }

  /// Shows widgets and names the colours of five pixels across the middle: r g b, w, or . for none.
  std::string Look() {
    Screen::SetPainter(&painter);
    Frames(1);
    std::string seen;
    // These are the middles of five columns 8 pixels wide. Boxes in the tests have edges at
    // multiples of 8, so no sample falls on an edge.
    for (int x : {4, 12, 20, 28, 36}) {
      Colour8 c = picture.At(x, 10);
      int bright = std::max({c.r, c.g, c.b});
      // Greys are told apart before the single colours, since in a grey all channels equal the
      // brightest and it would pass for red.
      seen += bright < 50                ? '.'
              : c.r == c.b && c.g == c.r ? (bright > 200 ? 'w' : 'h')
              : c.r == bright            ? 'r'
              : c.g == bright            ? 'g'
                                         : 'b';
    }
    return seen;
  }
  // Left and right are edges in pixels on a parent 40 wide, turned into insets: 16 and 32 become
  // insets of 16 and 8. Below a narrower parent they are still insets from its edges. More
  // components are passed with a leading comma, because they follow the Image.
  static std::string Box(const char* name, const char* colour, int left, int right,
                         const std::string& more = "", const std::string& children = "") {
    return std::string(R"({"name": ")") + name + R"(", "rect": {"fill": [)" + std::to_string(left) +
           ", 0, " + std::to_string(40 - right) +
           R"(, 0]}, "components": {"Image": {"sprite": "white", "colour": ")" + colour + "\"}" +
           more + "}, \"children\": [" + children + "]}";
  }

  // The painter is built from the picture, so the picture has to be declared first.
  Picture picture{40, 20};
  Painter painter{picture};
};

TEST_F(CanvasTest, LaterWidgetsCoverEarlierOnes) {
  Show(Box("a", "#ff0000", 0, 24) + "," + Box("b", "#0000ff", 16, 32) + "," +
       R"({"name": "light", "rect": {}, "components": {"Image": {}}})");
  // Box a covers the first three samples and b the third and fourth, so the third shows which is
  // on top. The image without a sprite comes last and still leaves no trace.
  EXPECT_EQ(Look(), "rrbb.");
  Named("a").GetTransform().SetAsLast();
  EXPECT_EQ(Look(), "rrrb.");
  The<Image>("a").colour = Colour{0, 1, 0, 1};
  EXPECT_EQ(Look(), "gggb.");
  Named("a").SetActive(false);
  EXPECT_EQ(Look(), "..bb.");
  Named("b").Destroy();
  EXPECT_EQ(Look(), ".....");
}

TEST_F(CanvasTest, GroupsMasksAndCanvasesHideWhatIsBelowThem) {
  // The child's insets are -8 and -20, so it reaches from 0 to 44 and would fill the screen. The
  // mask cuts it down to its parent, 8 to 24, which holds two samples.
  Show(Box("a", "#ff0000", 8, 24, R"(, "CanvasGroup": {}, "Mask": {}, "Canvas": {})",
           Box("b", "#0000ff", -8, 60)));
  EXPECT_EQ(Look(), ".bb..");
  The<CanvasGroup>("a").opacity = 0;
  EXPECT_EQ(Look(), ".....");
  // A disabled group no longer has a say, so its opacity of 0 stops counting. A disabled canvas
  // does the opposite and hides what is below it, while the objects stay active.
  The<CanvasGroup>("a").SetEnabled(false);
  EXPECT_EQ(Look(), ".bb..");
  The<Canvas>("a").SetEnabled(false);
  EXPECT_EQ(Look(), ".....");
  EXPECT_TRUE(Named("b").ActiveInHierarchy());
}

// A map has a thousand name plates, of which the player sees a few.
TEST_F(CanvasTest, InTheWorldItIsDrawnWhileItsRectangleIsSeen) {
  Camera& camera = SceneObject::New("camera").Add<Camera>();
  camera.orthographic = true;
  camera.orthographicSize = 10;
  SceneObject& plate = SceneObject::NewRect("plate");
  RectTransform& rect = *plate.GetTransform().AsRect();
  plate.Add<Canvas>().inWorld = true;
  rect.SetSize({10, 4});
  plate.Add<Text>().text = "Veshmoor";
  Screen::SetPainter(&painter);
  const int before = Text::layouts;
  // The camera shows 20 units to each side. At 40 the plate begins at 35, out of sight, and its
  // text isn't even laid out; at 24 it begins at 19. The count runs on from before the loop, so 1
  // is the total.
  for (auto [x, drawn] : {std::pair(40, 0), {24, 1}}) {  // half a plate reaches onto the screen
    rect.SetPosition({float(x), 0, 0});
    Frames(1);
    EXPECT_EQ(Text::layouts - before, drawn) << x;
  }
}

TEST_F(CanvasTest, FiguresOnAPageAreDrawnAmongItsWidgets) {
  // The front figure is listed first, and would be covered by the green one if its sortingOrder of
  // 2 didn't put it on top.
  Show(Box("a", "#ff0000", 0, 24, R"(, "CanvasGroup": {})", R"(
         {"name": "figure", "children": [
           {"name": "front", "components": {"SpriteRenderer": {
             "sprite": "white", "colour": "#0000ff", "sortingOrder": 2}}},
           {"name": "back", "components": {"SpriteRenderer": {
             "sprite": "white", "colour": "#00ff00"}}}]})") +
       "," + Box("b", "#0000ff", 32, 40));
  const Vector2 size = The<SpriteRenderer>("front").sprite->part.size;
  // One unit holds 100 pixels of a sprite, so a scale of 800 / width makes it 8 units wide, which
  // is 8 pixels on this page. It stands in the middle of a, at 8 to 16, and covers the second
  // sample only.
  Named("figure").GetTransform().SetLocalScale({800 / size.x, 2000 / size.y, 1});
  Camera& camera = SceneObject::New("camera").Add<Camera>();
  camera.orthographic = true;
  camera.orthographicSize = 1000;  // it would see them, too
  EXPECT_EQ(Look(), "rbr.b") << "8 pixels of it, in the middle of the red ones";
  Named("front").SetActive(false);
  EXPECT_EQ(Look(), "rgr.b");
  // The group of the page fades figures as it does widgets, so both the red box and the figure in
  // it go.
  The<CanvasGroup>("a").opacity = 0;
  EXPECT_EQ(Look(), "....b");
}

TEST_F(CanvasTest, EffectsChangeTheMeshInTheirOrder) {
  // The second shadow copies the mesh that the first has already extended. Red covers 0 to 16 and
  // green 8 to 24; blue then repeats both 8 further right, up to 32, and shows at the fourth
  // sample. With the first one disabled, blue copies only red and ends at 24.
  Show(Box("a", "#ff000080", 0, 16, R"(, "Shadow": [
    {"effectColour": "#00ff00", "effectDistance": [8, 0]},
    {"effectColour": "#0000ff", "effectDistance": [8, 0]}])"));
  EXPECT_EQ(Look(), "rrgb.");
  The<Shadow>("a").SetEnabled(false);
  EXPECT_EQ(Look(), "rrb..");
}

TEST_F(CanvasTest, ACanvasWithItsOwnOrderLeavesThatOfTheHierarchy) {
  Show(Box("a", "#ff0000", 0, 24, R"(, "Canvas": {"sortingOrder": 1})") + "," +
       Box("b", "#0000ff", 16, 32));
  // The sortingOrder of 1 has no effect yet, as it counts only once ownOrder is set.
  EXPECT_EQ(Look(), "rrbb.");
  The<Canvas>("a").ownOrder = true;
  EXPECT_EQ(Look(), "rrrb.");
  // An order of its own doesn't free a canvas from those above it: when the outer one is disabled,
  // the inner one goes as well.
  The<Canvas>("canvas").SetEnabled(false);
  EXPECT_EQ(Look(), ".....");
}

TEST_F(CanvasTest, OneScreenFitsTheReferenceWhateverItsShape) {
  Show(Box("a", "#ff0000", 0, 40));
  Canvas& canvas = The<Canvas>("canvas");
  canvas.referenceResolution = {100, 50};
  const RectTransform& rect = *Named("canvas").GetTransform().AsRect();
  for (bool seen : {false, true}) {
    // The smaller ratio decides, so the whole reference fits. It is 2 in all three cases: 400 x
    // 100 gives min(4, 2) and a canvas of 200 x 50, while 200 x 400 gives min(2, 8) and 100 x 200.
    for (Vector2 size : {Vector2{200, 100}, {400, 100}, {200, 400}}) {
      Screen::size = size;
      Frames(1);
      float scale = std::min(size.x / 100, size.y / 50);
      EXPECT_EQ(rect.Size(), size / scale);
      EXPECT_FLOAT_EQ(canvas.PixelsPerUnit(), scale);
      auto corners = rect.WorldCorners();
      // Without a camera the corners are already in pixels. With one they lie somewhere in the
      // world and have to pass through the camera to be compared with the screen.
      Vector3 far = seen ? canvas.camera->get()->WorldToScreen(corners[2]) : corners[2];
      EXPECT_NEAR(far.x, size.x, 1e-2f);
      EXPECT_NEAR(far.y, size.y, 1e-2f);
    }
    // The second round repeats the sizes with a camera that is moved and turned, so the canvas
    // must place itself in front of it.
    Camera& camera = SceneObject::New("camera").Add<Camera>();
    camera.GetTransform().SetPosition({3, 4, 5});
    camera.GetTransform().SetRotation(Quaternion::Euler({10, 20, 30}));
    canvas.camera = &camera;
  }
}

TEST_F(CanvasTest, AnUnchangedPageLaysOutNothing) {
  Show(R"({"name": "column", "rect": {}, "components": {"VerticalLayout": {"fitHeight": true}},
           "children": [{"template": "label", "name": "a"}, {"template": "button"}]})");
  Screen::SetPainter(&painter);
  // The first frames lay out the new page; the counts are taken only after that has settled.
  Frames(2);
  int texts = Text::layouts, layouts = LayoutGroup::updates;
  Frames(5);
  // Colour, scale and position change how the page looks but not the room its texts need, so
  // neither counter may move.
  Colour faded = *The<Text>("a").colour;
  faded.a = 0.5f;
  The<Text>("a").colour = faded;
  Named("a").GetTransform().SetLocalScale({2, 2, 1});
  Named("column").GetTransform().SetLocalPosition({7, 7});
  Frames(1);
  EXPECT_EQ(texts, Text::layouts);
  EXPECT_EQ(layouts, LayoutGroup::updates);
  The<Text>("a").text = std::string(200, 'a') + " b";
  Frames(1);
  EXPECT_LT(texts, Text::layouts);
  // The longer text wraps and changes the height of its row, and the column is arranged once for
  // it, not repeatedly.
  EXPECT_EQ(layouts + 1, LayoutGroup::updates);
  EXPECT_GT(Named("a").GetTransform().AsRect()->Size().y, 50);
}

TEST_F(CanvasTest, AListenerMayRewriteATextBeforeItIsSeen) {
  Show(R"({"template": "label", "name": "a", "set": {"Text.text": "<b>x</b>"}})");
  Text& text = The<Text>("a");
  // The listener assigns the text again from inside the event that its change has raised. The
  // limit of 8 characters ends this: "hey" gets five more. Without it, each assignment would cause
  // the next.
  text.VerticesChanged += {kNoOwner, [&] {
                             if (text.text->size() < 8) text.text = *text.text + "!";
                           }};
  text.text = "hey";
  EXPECT_EQ(*text.text, "hey!!!!!");
  text.richText = true;
  // TryLayout measures another text in the widget's own style. With richText on, the tags take up
  // no width, so a single letter is left to compare with eight characters.
  EXPECT_LT(text.TryLayout("<b>x</b>").preferredWidth, text.Layout().preferredWidth);
  EXPECT_EQ(text.TryLayout("a\nb\nc").lines.size(), 3u);
}

}  // namespace
