// A busy hotel on the screen: the map, 60 walking characters and a HUD of 300 pictures and letters.
#include <fstream>
#include <string>
#include <vector>

#include "bench/frame_table.h"
#include "engine/animation/skeleton_graphic.h"
#include "engine/base/assets.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/device.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/screen_canvas.h"
#include "engine/platform/app.h"

using namespace engine;

static Ref<Node> Show(const char* picture, Vec2 at, Ref<Node> parent, Vec2 size = {}) {
  Ref<Node> node = Node::Create(picture, std::move(parent));
  node->position = at;
  Ref<Image> image = node->Add<Image>();
  image->picture = Picture::Named(picture);
  image->SetNativeSize();
  if (size.x > 0) node->size = size;
  return node;
}

static void Write(const std::string& text, Vec2 at, Ref<Node> parent) {
  Ref<Node> node = Node::Create("text", std::move(parent));
  node->position = at;
  node->size = {120, 36};
  Ref<Label> label = node->Add<Label>();
  label->text = text;
  label->style = "button";
}

static void Build() {
  Ref<Node> canvas = Node::Create("Canvas", nullptr);
  canvas->Add<ScreenCanvas>();
  Ref<Node> map = Node::Create("map", canvas), hud = Node::Create("hud", canvas);
  map->scale = {0.8f, 0.8f, 1};
  Show("hotel11/background", {}, map);
  const char* furniture[] = {"hotel11/reception_l2", "hotel11/sofa_l2", "hotel11/fountain_l2", "hotel11/bar_l2", "hotel11/vending_l2", "hotel11/plant_palm"};
  for (int i = 0; i < 24; ++i) Show(furniture[i % 6], {static_cast<float>(i % 12 * 130 - 720), i < 12 ? -320.0f : 40.0f}, map);
  const char* skins[] = {"business", "elderly", "surfer", "student", "artist", "chef", "waiter", "receptionist", "musician"};
  for (int i = 0; i < 60; ++i) {
    Ref<Node> guest = Node::Create("guest", map);
    guest->position = {static_cast<float>(i % 20 * 78 - 740), static_cast<float>(i / 20 * 190 - 340)};
    guest->scale = {kUnitsPerPixel, kUnitsPerPixel, 1};
    Ref<SkeletonGraphic> graphic = guest->Add<SkeletonGraphic>();
    graphic->skin = skins[i % 9];
    graphic->Play("walk", true);
  }
  hud->Add<Canvas>()->sortingOrder = 60;
  for (int i = 0; i < 12; ++i) {
    Ref<Node> pill = Show("pill_currency", {static_cast<float>(i % 6 * 220 - 560), i < 6 ? 340.0f : -340.0f}, hud, {180, 50});
    Show(i % 2 ? "icon_coin" : "icon_diamond", {-70, 0}, pill, {48, 48});
    Write(std::to_string(i * 137 + 1000), {10, 0}, pill);
  }
}

int main(int count, char** words) {
  AddAssetSource(AssetFolder(ProgramFolder() + "/content"));
  SetScreenSize(1280, 720);
  World world;
  world.layout = LayOutAll;
  Build();
  PrintFrameTable();
  if (count > 1) std::ofstream(words[1], std::ios::binary) << WritePng(ReadScreen());  // to see what was measured
}
