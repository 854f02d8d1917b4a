/*
 * Draws small scenes through cameras onto a picture of ten by ten pixels and looks at single
 * pixels. The fixture connects the painter with the screen and makes a camera; At runs a frame and
 * turns one pixel into a letter, so each check sees the changes made just before it. The tests
 * cover what hides what, layers, materials, meshes, perspective, and errors that must stay with
 * the object that caused them. The last one reads sorting layers and materials from content files.
 */
#include <gmock/gmock.h>

#include "engine/drawing/Painter.h"
#include "engine/world/Camera.h"
#include "engine/world/MeshRenderer.h"
#include "engine/world/ScenePainter.h"
#include "engine/world/Screen.h"
#include "engine/world/SpriteRenderer.h"
#include "support/EngineTest.h"

namespace {

const Colour kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1};

/// Lies on the screen itself.
class Corner : public Drawable {
 public:
  bool OnScreen() const override { return true; }
  void Draw(ScenePainter& painter) override {
    Triangles all;
    all.AddRect({0, 0, 3, 3}, {}, kBlue);
    // The clip is smaller than the square, so of its nine pixels only (0, 0) may turn blue. Each
    // PushClip needs its PopClip, or later drawing would be cut as well.
    painter.PushClip({0, 0, 1, 1}, GetTransform().LocalToWorld());
    painter.Draw(all, {}, GetTransform().LocalToWorld());
    painter.PopClip();
  }
};

/// A camera of ten pixels, one for each unit of the world.
struct SceneDrawingTest : EngineTest {
  // The order of these members matters: the painter refers to the canvas and the sprite to the
  // texture, so each must be made after what it uses and go before it.
  Picture canvas{10, 10};
  Painter painter{canvas};
  Texture white{Picture(200, 200, {255, 255, 255})};
  Sprite square{&white};  // two units wide
  Camera* camera = nullptr;

  SceneDrawingTest() {
    Screen::SetPainter(&painter);
    camera = &SceneObject::New("camera").Add<Camera>();
    camera->orthographic = true;
  }
  // The painter is a member and dies right after this body, so the screen has to let go of it
  // first.
  ~SceneDrawingTest() override { Screen::SetPainter(nullptr); }

  // The world's origin lies in the middle of the canvas, between pixels 4 and 5. A sprite there,
  // two units wide, covers just these two in each direction.
  SpriteRenderer& MakeSprite(Vector3 position, Colour colour) {
    SceneObject& object = SceneObject::New("sprite");
    object.GetTransform().SetPosition(position);
    SpriteRenderer& renderer = object.Add<SpriteRenderer>();
    renderer.sprite = &square;
    renderer.colour = colour;
    return renderer;
  }
  /// What a new frame shows at a pixel: a letter for a plain colour.
  char At(int x, int y) {
    Frames(1);
    Colour8 seen = canvas.At(x, y);
    if (seen == Colour8(kRed)) return 'r';
    if (seen == Colour8(kGreen)) return 'g';
    if (seen == Colour8(kBlue)) return 'b';
    // The question mark stands for any other colour, such as the white of an untinted sprite.
    return seen == Colour8{0, 0, 0} ? '.' : '?';
  }
};

TEST_F(SceneDrawingTest, LayerThenOrderThenDistanceDecideWhatCovers) {
  SpriteRenderer& near = MakeSprite({0, 0, 1}, kRed);
  SpriteRenderer& far = MakeSprite({0, 0, 5}, kGreen);
  EXPECT_EQ(At(5, 5), 'r');
  // Distance is measured along the view and may be negative: the red sprite is now at -2 and the
  // green one at 2, so red stays in front.
  camera->GetTransform().SetPosition({0, 0, 3});
  EXPECT_EQ(At(5, 5), 'r') << "behind the camera is nearer still";
  // Turned round, the signs swap and the green sprite becomes the nearer one.
  camera->GetTransform().SetRotation(Quaternion::Euler({0, 180, 0}));
  EXPECT_EQ(At(5, 5), 'g');
  camera->GetTransform().SetRotation({});
  far.sortingOrder = 1;
  EXPECT_EQ(At(5, 5), 'g');
  // The three steps are undone one by one: order has beaten distance, and now the layer beats the
  // order.
  near.sortingLayer = {1};
  EXPECT_EQ(At(5, 5), 'r');
  near.SetEnabled(false);
  EXPECT_EQ(At(5, 5), 'g');
  far.Object().Destroy();
  EXPECT_EQ(At(5, 5), '.') << "what was destroyed shows no more in the same frame";
}

TEST_F(SceneDrawingTest, CamerasDrawTheirLayersOverEachOther) {
  MakeSprite({0, 0, 1}, kRed);
  SpriteRenderer& other = MakeSprite({2, 0, 1}, kGreen);
  other.Object().layer = 4;
  EXPECT_EQ(At(7, 5), 'g');
  // The green sprite is on layer 4, which this camera no longer shows.
  camera->layers = {0, 3};
  EXPECT_EQ(At(7, 5), '.');
  EXPECT_EQ(At(5, 5), 'r');

  Camera& second = SceneObject::New("second").Add<Camera>();
  second.orthographic = true;
  second.layers = {4};
  // Looks straight at the green sprite, which therefore appears in the middle, over the red one of
  // the first camera.
  second.GetTransform().SetPosition({2, 0, 0});
  EXPECT_EQ(At(5, 5), 'g');
  // A lower depth is drawn earlier, so the first camera now paints over the second.
  second.depth = -1;
  EXPECT_EQ(At(5, 5), 'r');
  camera->background = kBlue;
  EXPECT_EQ(At(1, 1), 'b');
  SceneObject::New("corner").Add<Corner>();
  // Without a background the blue seen next can only come from the corner.
  camera->background.reset();
  EXPECT_EQ(At(0, 0), 'b');
  EXPECT_EQ(At(1, 0), '.');
}

TEST_F(SceneDrawingTest, SpritesKeepTheirSizeAndCanBeMirrored) {
  // Takes each pixel from one texel, so the border between the white and the red half isn't
  // blended.
  white.picture.filter = Picture::Filter::Nearest;
  for (int y = 0; y < 200; ++y) {
    for (int x = 100; x < 200; ++x) white.picture.Set(x, y, kRed);
  }
  SpriteRenderer& sprite = MakeSprite({0, 0, 1}, {});
  EXPECT_EQ(At(5, 5), 'r');
  EXPECT_EQ(At(4, 5), '?');
  EXPECT_EQ(At(6, 5), '.');
  EXPECT_EQ(At(5, 6), '.');
  sprite.flipX = true;
  EXPECT_EQ(At(5, 5), '?');
  EXPECT_EQ(At(4, 5), 'r');
}

TEST_F(SceneDrawingTest, ASharedMaterialChangesAllAndAnOwnOneOnlyOne) {
  SpriteRenderer& left = MakeSprite({-3, 0, 1}, {});
  SpriteRenderer& right = MakeSprite({3, 0, 1}, {});
  Material material;
  left.sharedMaterial = right.sharedMaterial = &material;
  material.colour = kRed;
  EXPECT_EQ(At(2, 5), 'r');
  EXPECT_EQ(At(8, 5), 'r');
  // Gives the left sprite a material of its own; the right one keeps the shared red.
  left.OwnMaterial().colour = kGreen;
  EXPECT_EQ(At(2, 5), 'g');
  EXPECT_EQ(At(8, 5), 'r');

  left.sharedMaterial = &material;
  material.colour = {0.5f, 0, 0, 1};
  // The shade is twice the product of both colours: red is 2 * 0.5 * 1 = 1 and opacity 2 * 1 * 0.5
  // = 1, the plain red that At knows.
  material.tint = {1, 1, 1, 0.5f};  // twice as bright, as opaque
  EXPECT_EQ(At(2, 5), 'r');
  material.tint.a = 0;
  EXPECT_EQ(At(2, 5), '.');
}

TEST_F(SceneDrawingTest, WhatReachesOntoTheScreenShowsAlsoFromOutside) {
  // Its middle is outside: it spans 4.5 to 6.5, while the screen ends at 5.
  SpriteRenderer& sprite = MakeSprite({5.5f, 0, 1}, kRed);
  EXPECT_EQ(At(9, 5), 'r');
  sprite.GetTransform().SetLocalScale({100, 100, 1});
  // Now 200 units wide, it spans -20 to 180 across and -100 to 100 upwards. A test of its corners
  // alone would leave it out.
  sprite.GetTransform().SetPosition({80, 0, 1});
  EXPECT_EQ(At(0, 0), 'r') << "no corner lies on the screen";
  // Spans 10 to 210 and so lies wholly to the right of the screen.
  sprite.GetTransform().SetPosition({110, 0, 1});
  EXPECT_EQ(At(9, 5), '.');

  auto mesh = New<Mesh>();
  mesh->vertices = {{-900, -1, -9}, {0, -1, 900}, {900, -1, -9}, {0, 900, 900}};
  mesh->colours = {kGreen, kGreen, kGreen, kGreen};
  mesh->triangles = {0, 1, 2, 0, 1, 3, 1, 2, 3};
  SceneObject::New("hill").Add<MeshRenderer>().mesh = mesh;
  EXPECT_EQ(At(5, 5), 'g');
  // A floor one unit below the camera that reaches far behind it. With perspective the part behind
  // can't be projected and has to be cut off without losing the rest.
  mesh->vertices = {{-900, -1, 1}, {0, -1, 900}, {900, -1, 1}, {0, -1, -900}};
  mesh->triangles = {0, 1, 2, 0, 3, 2};
  camera->orthographic = false;
  EXPECT_EQ(At(5, 1), 'g') << "a part of it lies behind the camera";
}

TEST_F(SceneDrawingTest, MeshesLieInSpaceAndShowFromBothSides) {
  auto mesh = New<Mesh>();
  mesh->vertices = {{-2, 0, -2}, {-2, 0, 2}, {2, 0, 2}, {2, 0, -2}};
  mesh->colours = {kRed, kRed, kRed, kRed};
  mesh->triangles = {0, 1, 2, 0, 3, 2};  // wound both ways
  SceneObject& ground = SceneObject::New("ground");
  ground.Add<MeshRenderer>().mesh = mesh;
  camera->GetTransform().SetRotation(Quaternion::Euler({30, 0, 0}));
  EXPECT_EQ(At(4, 5), 'r');
  EXPECT_EQ(At(5, 4), 'r');
  // The ground is 4 units deep, but seen at 30 degrees it shows only 4 * sin 30 = 2 units high,
  // which is rows 4 and 5.
  EXPECT_EQ(At(5, 7), '.') << "half as high as wide";

  camera->orthographic = false;
  camera->GetTransform().SetPosition({0, 1, -2.5f});
  EXPECT_EQ(At(5, 4), 'r');
  camera->GetTransform().SetPosition({0, 1, 0});
  Frames(1);  // a part of it lies behind the camera
  EXPECT_TRUE(logged.empty());
}

TEST_F(SceneDrawingTest, AMovingMeshKeepsItsPlaceInTheOrderAndCanBeTinted) {
  auto mesh = New<Mesh>();
  mesh->vertices = {{-2, -2}, {-2, 2}, {2, 2}, {2, -2}};
  mesh->triangles = {0, 1, 2, 0, 2, 3};
  SceneObject& figure = SceneObject::New("figure");
  figure.GetTransform().SetPosition({0, 0, 5});
  MeshRenderer& shown = figure.Add<MeshRenderer>();
  shown.mesh = mesh;
  shown.colour = kRed;
  EXPECT_EQ(At(5, 5), 'r');
  MakeSprite({0, 0, 4}, kGreen);
  EXPECT_EQ(At(5, 5), 'g');
  // The vertices move to a depth of 2, in front of the sprite at 4. The order still goes by the
  // object's own position at 5, so the sprite keeps covering it.
  for (Vector3& vertex : mesh->vertices) vertex.z -= 3;  // it leans forward
  EXPECT_EQ(At(5, 5), 'g');
}

TEST_F(SceneDrawingTest, PerspectiveMakesTheFarSmall) {
  camera->orthographic = false;
  // At 90 degrees the view reaches as far up as it is deep. At a distance of 1 the sprite fills
  // the canvas; at 5 the view is ten units high and the sprite covers two pixels again.
  camera->fieldOfView = 90;
  MakeSprite({0, 0, 1}, kRed);
  EXPECT_EQ(At(0, 0), 'r');
  camera->GetTransform().SetPosition({0, 0, -4});
  EXPECT_EQ(At(5, 5), 'r');
  EXPECT_EQ(At(6, 5), '.');
}

TEST_F(SceneDrawingTest, OthersMayDrawAroundACameraAndErrorsStayWithTheirObject) {
  struct Broken : Drawable {
    void Draw(ScenePainter&) override { throw std::runtime_error("torn"); }
  };
  SceneObject::New("broken").Add<Broken>();
  MakeSprite({0, 0, 1}, kRed);
  std::string order;
  camera->BeforeDrawing += {kNoOwner, [&] { order += "before "; }};
  // Runs after the camera's objects are painted, so the captured picture already holds the red
  // sprite.
  camera->AfterDrawing +=
      {kNoOwner, [&](Painter& on) { order += on.Capture().At(5, 5).r ? "red" : ""; }};
  EXPECT_EQ(At(5, 5), 'r');
  EXPECT_EQ(order, "before red");
  // The drawable that throws costs one log entry, which names its object, and the sprite after it
  // is still drawn.
  ASSERT_EQ(logged.size(), 1u);
  EXPECT_NE(logged[0].find("broken"), std::string::npos);
}

TEST_F(SceneDrawingTest, ADamagedPictureEndsNeitherTheFrameNorTheOthers) {
  Picture broken(200, 200, [](Colour8*) { throw std::runtime_error("damaged"); });
  broken.reduces = false;
  Texture damaged{std::move(broken)};
  Sprite unseen{&damaged};
  MakeSprite({0, 0, 1}, kRed);
  SpriteRenderer& last = MakeSprite({3, 0, 1}, kGreen);
  last.sprite = &unseen;
  // Puts the damaged sprite last, so that its error comes after the red one has been drawn.
  last.sortingOrder = 1;
  Frames(1);
  EXPECT_EQ(logged.size(), 1u);
  EXPECT_EQ(At(5, 5), 'r');
  // A second frame has run inside At, and the same damage isn't reported again.
  EXPECT_EQ(logged.size(), 1u);
}

TEST_F(SceneDrawingTest, ContentNamesSortingLayersAndMaterials) {
  WriteContent("sorting_layers.json", R"(["Ground", /* comments count */ "Air"])");
  WriteContent("materials/gold.json", R"({"colour": "#ffff00", "textureScale": [1, 8]})");
  WriteContent("scenes/s.json", R"({"objects": [{"name": "a", "components": {
    "SpriteRenderer": {"sortingLayer": "Air", "sharedMaterial": "gold"}}}]})");
  EXPECT_EQ(Load("s"), "");
  auto sprite = Scenes::FindFirst<SpriteRenderer>();
  // Places count from zero in the order of the file, so "Air" is 1.
  EXPECT_EQ(sprite->sortingLayer.place, 1);
  EXPECT_EQ(sprite->sharedMaterial->Shade(), (Colour{1, 1, 0, 1}));
  EXPECT_EQ(sprite->sharedMaterial->textureScale, (Vector2{1, 8}));
  WriteContent("scenes/t.json", R"({"objects": [
    {"name": "a", "components": {"SpriteRenderer": {"sortingLayer": "Sea"}}}]})");
  // An unknown layer name is reported as a load error instead of quietly falling back to some
  // layer.
  EXPECT_THAT(Load("t"), testing::HasSubstr("there is no sorting layer \"Sea\""));
}

}  // namespace
