#include "game/level/walk/point_graph.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/graphics/canvas.h"
#include "engine/scene/component_class.h"
#include "game/level/walk/a_star.h"
#include "game/map/names.h"

namespace Vantrel {

COMPONENT(PointNode);
COMPONENT(PointNodeParent);

static constexpr const char* kLayers = "OrderInLayer";
static constexpr float _Interval = 30;  // seconds between two ClearCanvas

void PointNodeParent::OnCreate() {
  ReadPoints();
  ReadLayers();
  Connect();
}

void PointNodeParent::ReadPoints() {
  for (const Ref<Node>& child : node->Children()) {
    if (!child || child->name == kLayers) continue;
    Ref<PointNode> point = child->Add<PointNode>();
    auto [number, layer] = SplitName(child->name);
    int id;
    if (!ReadWhole(number, id) || !ReadWhole(layer, point->orderInLayer)) {
      LogError("路径点配置错误", child->name);
      continue;
    }
    point->id = id;
    if (_dicNode.Has(id)) LogError("重复的路径点", id);
    else _dicNode[id] = point;
  }
}

void PointNodeParent::ReadLayers() {
  _orderInLayerNode = node->Find(kLayers);
  if (!_orderInLayerNode) {
    LogError("层级配置错误 ", kLayers);
    _orderInLayerNode = Node::Create(kLayers, node);
  }
  for (const Ref<Node>& layer : _orderInLayerNode->Children()) {
    if (!layer) continue;
    Ref<Canvas> canvas = layer->Get<Canvas>();
    if (!canvas) {
      LogError("层级配置错误 ", layer->name);
      continue;
    }
    if (int number; ReadWhole(layer->name, number)) _dicLayer[number] = canvas->sortingOrder;
    _dicCanvasLayer[canvas->sortingOrder] = layer;
    ++_count;
  }
}

void PointNodeParent::Connect() {
  for (const Ref<PointNode>& point : node->GetAllBelow<PointNode>()) {
    if (!point->node->ActiveInScene()) continue;
    for (const Ref<Node>& way : point->node->Children()) {
      int to;
      if (!ReadWhole(way->name, to)) LogError("路径点配置错误", point->node->name, "/", way->name);
      else if (Ref<PointNode> next = GetNodeByID(to)) point->connects.push_back(next);
    }
    if (const int* order = _dicLayer.Find(point->orderInLayer)) point->orderInLayer = *order;
    else LogError("层级配置错误 node ", point->node->name, " orderInLayer ", point->orderInLayer);
  }
}

PointPath PointNodeParent::GetPath(int from, int to) {
  Ref<PointNode> start = GetNodeByID(from), end = GetNodeByID(to);
  if (!start || !end) {
    LogError("GetPath-无法在路径上获取", start ? "to" : "from", "点：", start ? to : from);
    return {};
  }
  AStar2 search;
  if (!search.findPath(start, end)) {
    LogWarning("no path");
    return {};
  }
  std::reverse(search.path().begin(), search.path().end());
  return std::move(search.path());
}

Ref<PointNode> PointNodeParent::GetNodeByID(int id) const {
  const Ref<PointNode>* found = _dicNode.Find(id);
  return found ? *found : nullptr;
}

Vec2 PointNodeParent::GetNodePosById(int id) const {
  Ref<PointNode> point = GetNodeByID(id);
  return point ? Vec2(point->node->LocalPosition()) : Vec2{};
}

int PointNodeParent::GetLayerByName(int named) const {
  const int* order = _dicLayer.Find(named);
  return order ? *order : 0;
}

Ref<Node> PointNodeParent::GetLayer(int order) {
  if (const Ref<Node>* known = _dicCanvasLayer.Find(order); known && *known) return *known;
  Ref<Node> like = _dicCanvasLayer.empty() ? nullptr : _dicCanvasLayer.begin()->second;
  Ref<Node> made = Node::Create(Cat("New", _count++), _orderInLayerNode);
  made->layer = like ? like->layer : _orderInLayerNode->layer;
  Ref<Canvas> canvas = made->Add<Canvas>();
  canvas->sortingOrder = order;
  if (like) canvas->sortingLayer = like->Get<Canvas>()->sortingLayer;
  _dicCanvasLayer[order] = made;
  if (std::find(_newIncOrders.begin(), _newIncOrders.end(), order) == _newIncOrders.end()) _newIncOrders.push_back(order);
  return made;
}

void PointNodeParent::OnFrame(float seconds) {
  if (_newIncOrders.empty() || (_Elapsed += seconds) < _Interval) return;
  _Elapsed = 0;
  ClearCanvas();
}

void PointNodeParent::ClearCanvas() {
  constexpr int kAtOnce = 10;
  std::size_t at = 0;
  for (int looked = 0; looked < kAtOnce && at < _newIncOrders.size(); ++looked) {
    int order = _newIncOrders[at];
    Ref<Node>* canvas = _dicCanvasLayer.Find(order);
    if (!canvas || (*canvas)->ChildCount() > 0) {
      ++at;
      continue;
    }
    (*canvas)->Destroy();
    _dicCanvasLayer.Erase(order);
    _newIncOrders.erase(_newIncOrders.begin() + static_cast<std::ptrdiff_t>(at));
  }
}

}  // namespace Vantrel
