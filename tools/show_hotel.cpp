// show_hotel MAP PICTURE.png: draws a map as it is built, with its ways, key points and tap areas over it, for who makes one.
#include <cstdio>
#include <fstream>

#include "engine/base/assets.h"
#include "engine/graphics/device.h"
#include "engine/graphics/image_file.h"
#include "engine/graphics/painter.h"
#include "engine/graphics/renderer.h"
#include "engine/platform/app.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/screen_canvas.h"
#include "game/level/walk/key_points.h"
#include "game/level/walk/point_graph.h"

using namespace Vantrel;

constexpr Colour kWay{0.48f, 0.23f, 0.41f, 1}, kArea{0.18f, 0.36f, 0.66f, 1};
constexpr float kPen = 3;

struct MapLines : Component {
  Ref<Node> map;

  void Line(Painter& painter, Vec2 from, Vec2 to, Colour colour) {
    Vec2 along = to - from;
    float length = along.Length();
    if (length == 0) return;
    Affine place{along.x / length, along.y / length, -along.y / length, along.x / length, from.x, from.y};
    static const Picture pen = Picture::Named("white");
    painter.Draw(pen, place * Affine{length / pen->size.x, 0, 0, kPen / pen->size.y, length / 2, 0}, colour);
  }
  void Draw(Painter& painter) override {
    for (const Ref<PointNode>& point : map->Find("Path")->GetAllBelow<PointNode>()) {
      Vec2 at = point->node->position, dot = {2 * kPen, 2 * kPen};
      painter.Fill({at - dot, at + dot}, kWay);
      for (const Weak<PointNode>& next : point->connects) Line(painter, at, next->node->position, kWay);
    }
    for (const Ref<Node>& area : map->Find("ResponseArea")->Children()) {
      Vec2 half = area->size * 0.5f, middle = area->position;
      Vec2 corners[] = {middle - half, middle + Vec2{half.x, -half.y}, middle + half, middle + Vec2{-half.x, half.y}};
      for (int i = 0; i < 4; ++i) Line(painter, corners[i], corners[(i + 1) % 4], kArea);
    }
  }
};

static void Write(const std::string& text, Vec2 at, const Ref<Node>& parent, float size) {
  Ref<Node> node = Node::Create("text", parent);
  node->position = at;
  node->size = {200, size * 1.2f};
  Ref<Label> label = node->Add<Label>();
  label->SetText(text);
  label->style = "caption";
  label->size = size;
}

int main(int count, char** words) {
  if (count != 3) {
    std::fprintf(stderr, "show_hotel MAP PICTURE.png\n");
    return 2;
  }
  AddAssetSource(AssetFolder(ProgramFolder() + "/content"));
  World world;
  Ref<Node> canvas = Node::Create("Canvas", nullptr);
  Ref<Node> map = MakeFromTemplate(Cat("UI/HotelMaps/", words[1], "/", words[1]), canvas);
  if (!map) return 1;
  SetScreenSize(static_cast<int>(map->size.x / kUnitsPerPixel), static_cast<int>(map->size.y / kUnitsPerPixel));
  canvas->Add<ScreenCanvas>()->reference = map->size;
  Ref<PointNodeParent> graph = map->Find("Path")->Add<PointNodeParent>();
  Ref<Node> lines = Node::Create("lines", graph->GetLayer(10000));
  lines->Add<MapLines>()->map = map;
  OrderedMap<int, std::string> roles;
  for (auto& [role, point] : ReadKeyPoints(map->Find("KeyPoints"))) roles[point] += Cat(" ", NameOf(role));
  float step = 0;  // neighbours' names don't lie on each other
  for (const Ref<PointNode>& point : map->Find("Path")->GetAllBelow<PointNode>()) {
    const std::string* role = roles.Find(point->id);
    Write(Cat(point->id, role ? *role : ""), Vec2(point->node->position) + Vec2{0, 12 + 12 * step}, lines, 11);
    step = step == 3 ? 0 : step + 1;
  }
  for (const Ref<Node>& area : map->Find("ResponseArea")->Children()) Write(area->name, area->position, lines, 18);
  world.Frame(0);
  DrawWorld();
  std::string png = WritePng(ReadScreen());
  std::ofstream(words[2], std::ios::binary).write(png.data(), static_cast<std::streamsize>(png.size()));
  return 0;
}
