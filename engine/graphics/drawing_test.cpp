// Draws small scenes without a window and looks at single pixels.
#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/device.h"
#include "engine/graphics/image_file.h"
#include "engine/graphics/material.h"
#include "engine/graphics/painter.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

// Fills its node's rectangle with a colour, or draws a picture there.
struct Paint : Component {
  DESCRIBED(Paint, Component);
  FIELD(Colour, colour);
  FIELD(Picture, picture);

 public:
  void Draw(Painter& painter) override {
    painter.SetAdding(adding);
    painter.SetMaterial(material.get());
    if (picture) painter.Draw(picture, painter.rectangle(), colour);
    else painter.Fill(painter.rectangle(), colour);
  }
  bool adding = false;
  Ref<Material> material;
};
COMPONENT(Paint);

constexpr Colour kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1};

class DrawingTest : public testing::Test {
 protected:
  void SetUp() override {
    SetScreenSize(100, 100);
    root = Node::Create("canvas", nullptr);  // one unit is one pixel, (0, 0) the middle
    root->scale = {0.0768f, 0.0768f, 1};
    root->size = {100, 100};
  }
  Ref<Paint> Box(Vec2 at, Vec2 size, Colour colour, Ref<Node> parent = nullptr) {
    Ref<Node> node = Node::Create("box", parent ? parent : root);
    node->position = at;
    node->size = size;
    Ref<Paint> paint = node->Add<Paint>();
    paint->colour = colour;
    return paint;
  }
  void Draw() {
    DrawWorld();
    screen = ReadScreen();
  }
  // "f00" for red: one digit a channel, at a place counted from the middle.
  std::string At(int x, int y) const {
    const std::uint8_t* p = &screen.pixels[static_cast<std::size_t>((50 - 1 - y) * 100 + 50 + x) * 4];
    std::string digits;
    for (int c = 0; c < 3; ++c) digits += "0123456789abcdef"[(p[c] + 8) / 17];
    return digits;
  }
  World world;
  Ref<Node> root;
  Image screen;
};

TEST_F(DrawingTest, LaterCoversEarlierAndCanvasesSort) {
  Box({0, 0}, {60, 60}, kRed);
  Ref<Paint> green = Box({0, 0}, {40, 40}, kGreen);
  Box({0, 0}, {20, 20}, kBlue);
  Draw();
  EXPECT_EQ(At(-25, 0) + At(-15, 0) + At(0, 0), "f000f000f");
  EXPECT_EQ(At(40, 0), "000");
  Ref<Canvas> canvas = green->node->Add<Canvas>();
  canvas->sortingOrder = 1;
  Draw();
  EXPECT_EQ(At(-25, 0) + At(-15, 0) + At(0, 0), "f000f00f0");
  canvas->sortingOrder = -1;
  Draw();
  EXPECT_EQ(At(-25, 0) + At(-15, 0) + At(0, 0), "f00f0000f");
  green->node->SetActive(false);
  Draw();
  EXPECT_EQ(At(-15, 0), "f00");
}

TEST_F(DrawingTest, GroupsFadeAndLightAdds) {
  Box({0, 0}, {90, 90}, kRed);
  Ref<Paint> green = Box({-20, 0}, {30, 30}, kGreen);
  green->node->Add<CanvasGroup>()->alpha = 0.5f;
  Box({20, 0}, {30, 30}, kBlue)->adding = true;
  Draw();
  EXPECT_EQ(At(-20, 0), "780");
  EXPECT_EQ(At(20, 0), "f0f");
}

TEST_F(DrawingTest, MasksCutUprightTurnedAndByPicture) {
  Ref<Node> view = Node::Create("view", root);
  view->size = {40, 40};
  Ref<Mask> mask = view->Add<Mask>();
  Ref<Paint> inner = Box({10, 0}, {60, 10}, kRed, view);
  inner->node->rotation.z = 45;
  Draw();
  EXPECT_EQ(At(10, 0) + At(18, 8) + At(23, 13), "f00f00000");
  view->rotation.z = 45;  // a diamond now; the bar stands upright
  Draw();
  EXPECT_EQ(At(7, 7) + At(-18, 0) + At(7, 25), "f00000000");
  view->rotation = {0, 180, 0};
  Draw();
  EXPECT_EQ(At(-10, 0) + At(-23, 13), "f00000");

  std::vector<std::uint8_t> half(16 * 16 * 4);
  for (int y = 0; y < 16; ++y)
    for (int x = 0; x < 8; ++x) half[(y * 16 + x) * 4 + 3] = 255;
  mask->picture = MakePicture("left half", 16, 16, half.data());
  view->rotation = {};
  inner->node->rotation = {};
  Ref<Paint> after = Box({0, -40}, {60, 10}, kGreen);
  Draw();
  EXPECT_EQ(At(-10, 0) + At(10, 0) + At(20, -40), "f000000f0");
}

TEST_F(DrawingTest, AFadingPictureMaskStillCuts) {
  Ref<Node> view = Node::Create("view", root);
  view->size = {40, 40};
  view->Add<CanvasGroup>()->alpha = 0.4f;
  std::vector<std::uint8_t> full(16 * 16 * 4, 255);
  view->Add<Mask>()->picture = MakePicture("full", 16, 16, full.data());
  Box({0, 0}, {60, 10}, kRed, view);
  Draw();
  EXPECT_EQ(At(0, 0) + At(25, 0), "600000");
}

// A gloss over a button and its caption, only where the button's picture is.
TEST_F(DrawingTest, WhatIsDrawnAboveCoversAllBelowAndMayKeepToAShape) {
  struct Gloss : Component {
    void DrawAbove(Painter& painter) override {
      painter.ClipToDrawing(*node->Get<Paint>(), painter.rectangle());
      painter.Fill({{-50, 5}, {50, 10}}, kBlue);
    }
  };
  Ref<Paint> button = Box({0, 0}, {40, 40}, kRed);
  Box({0, 0}, {20, 20}, kGreen, button->node);
  button->node->Add<Gloss>();
  Box({0, 0}, {2, 40}, kGreen);
  Draw();
  EXPECT_EQ(At(8, 8) + At(8, 0) + At(18, 8) + At(25, 8) + At(0, 8), "00f0f000f0000f0");
}

TEST_F(DrawingTest, CamerasShowTheirLayersAndTargets) {
  Ref<Paint> red = Box({0, 0}, {50, 50}, kRed), green = Box({0, 0}, {30, 30}, kGreen);
  green->node->layer = "OutUI";
  Ref<Camera> camera = Node::Create("camera", nullptr)->Add<Camera>();
  camera->hiddenLayers = {"OutUI"};
  camera->background = kBlue;
  Draw();
  EXPECT_EQ(At(0, 0) + At(40, 0), "f0000f");
  EXPECT_EQ(Camera::Main(), camera);
  Vec2 pixel = camera->WorldToScreen(root->ToWorld({10, 20}));
  EXPECT_NEAR(pixel.x, 60, 0.01);
  EXPECT_NEAR(camera->ScreenToWorld(pixel).y, root->ToWorld({10, 20}).y, 0.001);

  Ref<Camera> second = Node::Create("second", nullptr)->Add<Camera>();
  second->target = RenderTexture::Make(10, 10);
  second->onlyLayers = {"OutUI"};
  Draw();
  std::vector<std::uint8_t> pixels = second->target->Read();
  EXPECT_EQ(pixels[(5 * 10 + 5) * 4 + 1], 255);
  EXPECT_EQ(At(0, 0), "f00");
}

TEST_F(DrawingTest, MaterialsColour) {
  Ref<Paint> red = Box({-20, 0}, {30, 30}, kRed), veil = Box({20, 0}, {40, 90}, kRed);
  red->material = Material::Make(Look::Fill);
  red->material->Set("_FillColor", kBlue);
  red->material->Set("_FillPhase", 1);
  veil->material = Material::Make(Look::RoundHole);
  veil->material->Set("_Center", Colour{0, 10, 0, 0});
  veil->material->Set("_Silder", 8);
  veil->material->Set("_Gradient", 4);
  Draw();
  EXPECT_EQ(At(-20, 0), "00f");
  EXPECT_EQ(At(20, 10) + At(20, -20), "000f00");
  EXPECT_EQ(LastFrame().calls, 2);
}

TEST_F(DrawingTest, GlyphsAreCutAtTheirEdge) {
  struct Letter : Component {
    void Draw(Painter& painter) override { painter.DrawGlyph(area, {1, 0, 0, 1, -16, -16}, {}, edge, 0.02f); }
    PageArea area;
    float edge = 0.5f;
  };
  std::vector<std::uint8_t> ramp(32 * 32);
  for (int i = 0; i < 32 * 32; ++i) ramp[i] = static_cast<std::uint8_t>(i % 32 * 8);
  Ref<Letter> letter = Node::Create("letter", root)->Add<Letter>();
  letter->area = AddGlyph(32, 32, ramp.data());
  Draw();
  EXPECT_EQ(At(-3, 0) + At(3, 0), "000fff");
  letter->edge = 0.3f;
  Draw();
  EXPECT_EQ(At(-3, 0) + At(-8, 0), "fff000");
}

TEST_F(DrawingTest, ABrokenDrawAndAMissingPictureLeaveTheRest) {
  struct Broken : Component {
    void Draw(Painter&) override { node->Find("none")->SetActive(true); }
  };
  Node::Create("broken", root)->Add<Broken>();
  Box({0, 0}, {30, 30}, kRed);
  LogCapture log;
  EXPECT_TRUE(Picture::Named("no such picture"));  // striped, in a development build
  Draw();
  EXPECT_EQ(At(0, 0), "f00");
  EXPECT_TRUE(log.Has("there is no picture no such picture"));
  EXPECT_TRUE(log.Has("Broken.Draw on Scene/canvas/broken"));
}

TEST_F(DrawingTest, ASteadyFrameOfManyQuadsIsOneCall) {
  for (int i = 0; i < 1000; ++i) Box({static_cast<float>(i % 90 - 45), static_cast<float>(i / 12 - 40)}, {4, 4}, kRed);
  Draw();
  EXPECT_EQ(LastFrame().calls, 1);
  EXPECT_EQ(LastFrame().quads, 1000);
}

TEST(ImageFile, ReadsBackWhatItWroteAndRefusesDamage) {
  Image image{3, 2, std::vector<std::uint8_t>(24, 200)};
  std::string png = WritePng(image), jpeg = WriteJpeg(image, 90);
  EXPECT_EQ(ReadImage(png).pixels, image.pixels);
  EXPECT_EQ(ReadImage(jpeg).width, 3);
  for (std::size_t size : {std::size_t{0}, std::size_t{5}, std::size_t{40}, png.size() / 2})
    EXPECT_THROW(ReadImage(std::string_view(png).substr(0, size)), std::runtime_error) << size;
  for (std::size_t size : {std::size_t{2}, std::size_t{100}}) EXPECT_THROW(ReadImage(std::string_view(jpeg).substr(0, size)), std::runtime_error);
  std::string huge = png;
  huge[16] = huge[20] = 0x7F;  // its width and height
  EXPECT_THROW(ReadImage(huge), std::runtime_error);
}

}  // namespace
}  // namespace engine
