#include "game/level/walk/a_star.h"

#include <algorithm>
#include <cmath>

#include "engine/base/log.h"

namespace Vantrel {

static constexpr float _straightCost = 1;

static bool Has(const PointPath& list, const Ref<PointNode>& node) {
  return std::find(list.begin(), list.end(), node) != list.end();
}

bool AStar2::findPath(Ref<PointNode> start, Ref<PointNode> end) {
  _startNode = start;
  _endNode = end;
  _open.clear();
  _closed.clear();
  start->g = 0;
  start->h = manhattan(*start);
  start->f = start->g + start->h;
  _open.push_back(start);
  return search();
}

bool AStar2::search() {
  while (!isEnd) {
    // The earliest of the cheapest; the last one takes its place.
    auto best = std::min_element(_open.begin(), _open.end(), [](auto& a, auto& b) { return a->f < b->f; });
    Ref<PointNode> node = *best;
    *best = _open.back();
    _open.pop_back();
    _closed.push_back(node);

    Vec3 here = node->node->WorldPosition();
    for (const Weak<PointNode>& way : node->connects) {
      Ref<PointNode> next = way.Lock();
      if (!next || next == node) continue;
      float g = node->g + (next->node->WorldPosition() - here).Length();
      float h = diagonal(*next);
      bool isNew = !Has(_open, next) && !Has(_closed, next);
      if (isNew) _open.push_back(next);
      if (isNew || g + h < next->f) {
        next->g = g;
        next->h = h;
        next->f = g + h;
        next->parent = node;
      }
      isEnd |= next == _endNode;
    }
    if (_open.empty()) {
      LogInfo("player not find path");
      isEnd = true;
      return false;
    }
  }
  buildPath();
  return true;
}

float AStar2::manhattan(const PointNode& node) const {
  Vec3 away = node.node->WorldPosition() - _endNode->node->WorldPosition();
  return _straightCost * std::abs(away.x) + _straightCost * std::abs(away.y);
}

float AStar2::diagonal(const PointNode& node) const {
  Vec3 away = node.node->WorldPosition() - _endNode->node->WorldPosition();
  float both = std::min(std::abs(away.x), std::abs(away.y));
  return _straightCost * (1 - 2 * both) + 1.4f * both;
}

void AStar2::buildPath() {
  _path = {_endNode};
  while (_path.back() != _startNode) _path.push_back(_path.back()->parent.Lock());
}

}  // namespace Vantrel
