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
      LogError("no point of the way: ", child->name);
      continue;
    }
    point->id = id;
    if (points_.Has(id)) LogError("a point twice: ", id);
    else points_[id] = point;
  }
}

void PointNodeParent::ReadLayers() {
  layersNode_ = node->Find(kLayers);
  if (!layersNode_) {
    LogError("no layers: ", kLayers);
    layersNode_ = Node::Create(kLayers, node);
  }
  for (const Ref<Node>& layer : layersNode_->Children()) {
    if (!layer) continue;
    Ref<Canvas> canvas = layer->Get<Canvas>();
    if (!canvas) {
      LogError("a layer without a canvas: ", layer->name);
      continue;
    }
    if (int number; ReadWhole(layer->name, number)) layerOrders_[number] = canvas->sortingOrder;
    canvases_[canvas->sortingOrder] = layer;
    ++count_;
  }
}

void PointNodeParent::Connect() {
  for (const Ref<PointNode>& point : node->GetAllBelow<PointNode>()) {
    if (!point->node->ActiveInScene()) continue;
    for (const Ref<Node>& way : point->node->Children()) {
      int to;
      if (!ReadWhole(way->name, to)) LogError("no point of the way: ", point->node->name, "/", way->name);
      else if (Ref<PointNode> next = GetNodeByID(to)) point->connects.push_back(next);
    }
    if (const int* order = layerOrders_.Find(point->orderInLayer)) point->orderInLayer = *order;
    else LogError("the point ", point->node->name, " has no layer ", point->orderInLayer);
  }
}

PointPath PointNodeParent::GetPath(int from, int to) {
  Ref<PointNode> start = GetNodeByID(from), end = GetNodeByID(to);
  if (!start || !end) {
    LogError("GetPath: there is no point ", start ? to : from, start ? " to go to" : " to come from");
    return {};
  }
  static AStar2 search;
  if (!search.findPath(start, end)) {
    LogWarning("no path");
    return {};
  }
  std::reverse(search.path().begin(), search.path().end());
  return std::move(search.path());
}

Ref<PointNode> PointNodeParent::GetNodeByID(int id) const {
  const Ref<PointNode>* found = points_.Find(id);
  return found ? *found : nullptr;
}

Vec2 PointNodeParent::GetNodePosById(int id) const {
  Ref<PointNode> point = GetNodeByID(id);
  return point ? Vec2(point->node->LocalPosition()) : Vec2{};
}

int PointNodeParent::GetLayerByName(int named) const {
  const int* order = layerOrders_.Find(named);
  return order ? *order : 0;
}

Ref<Node> PointNodeParent::GetLayer(int order) {
  if (const Ref<Node>* known = canvases_.Find(order); known && *known) return *known;
  Ref<Node> like = canvases_.empty() ? nullptr : canvases_.begin()->second;
  Ref<Node> made = Node::Create(Cat("New", count_++), layersNode_);
  made->layer = like ? like->layer : layersNode_->layer;
  Ref<Canvas> canvas = made->Add<Canvas>();
  canvas->sortingOrder = order;
  if (like) canvas->sortingLayer = like->Get<Canvas>()->sortingLayer;
  canvases_[order] = made;
  if (std::find(madeOrders_.begin(), madeOrders_.end(), order) == madeOrders_.end()) madeOrders_.push_back(order);
  return made;
}

void PointNodeParent::OnFrame(float seconds) {
  if (madeOrders_.empty() || (_Elapsed += seconds) < _Interval) return;
  _Elapsed = 0;
  ClearCanvas();
}

void PointNodeParent::ClearCanvas() {
  constexpr int kAtOnce = 10;
  std::size_t at = 0;
  for (int looked = 0; looked < kAtOnce && at < madeOrders_.size(); ++looked) {
    int order = madeOrders_[at];
    Ref<Node>* canvas = canvases_.Find(order);
    if (!canvas || (*canvas)->ChildCount() > 0) {
      ++at;
      continue;
    }
    (*canvas)->Destroy();
    canvases_.Erase(order);
    madeOrders_.erase(madeOrders_.begin() + static_cast<std::ptrdiff_t>(at));
  }
}

}  // namespace Vantrel
