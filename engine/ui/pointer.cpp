#include "engine/ui/pointer.h"

#include <algorithm>

#include "engine/base/input.h"
#include "engine/base/log.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/canvas.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"

namespace engine {
namespace {

constexpr float kThumb = 62;      // canvas units: no tap area is narrower, however small its picture
constexpr float kDragStart = 14;  // canvas units that a finger may tremble

// ---- the ray

struct Hit {
  int order;
  std::string_view sortingLayer;
  int place;  // in the tree
  Ref<Node> node;
};

struct Walk {
  Vec2 world, screen;
  std::vector<Hit> hits;
  int visited = 0;

  void Visit(const Ref<Node>& node, int order, std::string_view layer, std::vector<RayFilter*> filters) {
    if (!node->ActiveInScene() || node->layer == "OutUI") return;
    ++visited;
    bool inside = false, thumb = false;
    Vec2 local = node->FromWorld(world);
    Box box = node->Rectangle();
    const RayTarget* target = nullptr;
    for (const Ref<Component>& c : node->Components()) {
      if (!c->Running()) continue;
      if (auto* canvas = dynamic_cast<Canvas*>(c.get()); canvas && canvas->overrideSorting) {
        order = canvas->sortingOrder;
        layer = canvas->sortingLayer;
      }
      if (auto* group = dynamic_cast<CanvasGroup*>(c.get()); group && !group->blocksRaycasts) return;
      if (dynamic_cast<Mask*>(c.get()) && !box.Contains(local)) return;
      if (auto* filter = dynamic_cast<RayFilter*>(c.get())) filters.push_back(filter);
      if (auto* ray = dynamic_cast<RayTarget*>(c.get()); ray && ray->CatchesRays()) target = ray;
      thumb |= dynamic_cast<Button*>(c.get()) != nullptr;
    }
    if (target) {
      if (thumb) {
        Vec2 more = {std::max(0.0f, kThumb - box.size().x) / 2, std::max(0.0f, kThumb - box.size().y) / 2};
        box = {box.min - more, box.max + more};
      }
      inside = box.Contains(local);
    }
    if (inside) {
      bool hit = true;
      for (RayFilter* filter : filters) hit = hit && filter->IsHit(screen);
      if (hit && node) hits.push_back({order, layer, visited, node});
    }
    for (const Ref<Node>& child : std::vector(node->Children().begin(), node->Children().end())) Visit(child, order, layer, filters);
  }
};

// ---- the fingers

struct Finger {
  int id;
  Vec2 pressedAt;
  Ref<Node> down, click, drag, over;
  bool dragging = false, clickable = true, free = false;
};

std::vector<Finger> g_fingers;
Ref<Node> g_selected, g_hovered;
bool g_manyFingers = true;
Signal<PointerEvent&> g_freePress;

bool Takes(const Ref<Node>& node, unsigned kinds) {
  for (const Ref<Component>& c : node->Components())
    if (c->Running())
      if (auto* target = dynamic_cast<PointerTarget*>(c.get()); target && target->Handles() & kinds) return true;
  return false;
}

bool IsInteractable(const Ref<Node>& node) {
  for (Ref<Node> at = node; at; at = at->Parent())
    if (Ref<CanvasGroup> group = at->Get<CanvasGroup>(); group && !group->interactable) return false;
  return true;
}

Ref<Node> Nearest(Ref<Node> node, unsigned kinds) {
  if (!node || !IsInteractable(node)) return nullptr;
  while (node && !Takes(node, kinds)) node = node->Parent();
  return node;
}

void Tell(const Ref<Node>& node, PointerEvent& event, PointerKind kind) {
  if (!node) return;
  event.kind = kind;
  for (const Ref<Component>& c : std::vector(node->Components().begin(), node->Components().end()))
    if (auto* target = dynamic_cast<PointerTarget*>(c.get()); target && c->Running() && target->Handles() & kind)
      Guarded(PlaceOf(*c, "OnPointer"), [&] { target->OnPointer(event); });
}

void Press(const Touch& touch, PointerEvent& event) {
  Finger finger{touch.id, touch.position};
  finger.over = event.hit;
  finger.down = Nearest(event.hit, PointerDown);
  finger.click = Nearest(event.hit, PointerClick);
  finger.drag = Nearest(event.hit, PointerDrag);
  finger.free = !event.hit;
  if (g_selected && !(event.hit && event.hit->IsBelow(g_selected.get()))) Select(nullptr);
  g_fingers.push_back(finger);
  Tell(finger.down, event, PointerDown);
  if (finger.free) {
    event.kind = PointerDown;
    g_freePress(event);
  }
}

void Move(Finger& finger, const Touch& touch, PointerEvent& event) {
  float unit = ScreenSize().y / 768;
  if (!finger.dragging && (touch.position - finger.pressedAt).Length() > kDragStart * unit) {
    finger.dragging = true;
    // A list that is being scrolled takes the click from what lies on it; a button that is dragged itself keeps it.
    if (finger.drag && finger.drag != finger.click) finger.clickable = false;
    event.clickable = finger.clickable;
    Tell(finger.drag, event, PointerDragBegin);
  }
  if (!finger.dragging || touch.delta == Vec2()) return;
  Tell(finger.drag, event, PointerDrag);
  if (finger.free) {
    event.kind = PointerDrag;
    g_freePress(event);
  }
}

void Release(const Finger& finger, const Touch& touch, PointerEvent& event) {
  Tell(finger.down ? finger.down : finger.click, event, PointerUp);
  bool same = finger.click && Nearest(event.hit, PointerClick) == finger.click;
  if (touch.phase == Touch::Phase::Up && finger.clickable && same) Tell(finger.click, event, PointerClick);
  if (finger.dragging) Tell(finger.drag, event, PointerDragEnd);
  if (finger.free) {
    event.kind = PointerUp;
    g_freePress(event);
  }
}

}  // namespace

std::vector<Ref<Node>> CastRay(Vec2 screen) {
  Walk walk{ScreenToWorld(screen), screen, {}};
  for (const Ref<Node>& root : {World::Get().Root(), World::Get().Kept()}) walk.Visit(root, 0, "", {});
  std::sort(walk.hits.begin(), walk.hits.end(), [](const Hit& a, const Hit& b) {
    int first = SortingLayerPlace(a.sortingLayer), second = SortingLayerPlace(b.sortingLayer);
    return std::tie(first, a.order, a.place) > std::tie(second, b.order, b.place);
  });
  std::vector<Ref<Node>> nodes;
  for (const Hit& hit : walk.hits)
    if (hit.node) nodes.push_back(hit.node);
  return nodes;
}

void SetTakesTaps(const Ref<Node>& node, bool takes) { node->GetOrAdd<CanvasGroup>()->interactable = takes; }
void SetManyFingers(bool many) { g_manyFingers = many; }
Signal<PointerEvent&>& FreePress() { return g_freePress; }

void Select(const Ref<Node>& node) {
  if (node == g_selected) return;
  PointerEvent event{PointerDeselect, 0, {}, {}, {}, {}, node};
  Ref<Node> before = std::exchange(g_selected, node);
  Tell(before, event, PointerDeselect);
  Tell(node, event, PointerSelect);
}
Ref<Node> Selected() { return g_selected ? g_selected : nullptr; }

void DispatchPointers() {
  Input& input = TheInput();
  auto castTop = [](Vec2 screen) -> Ref<Node> {
    std::vector<Ref<Node>> hits = CastRay(screen);
    return hits.empty() ? nullptr : hits[0];
  };
  for (const Touch& touch : std::vector(input.touches)) {
    bool known = std::any_of(g_fingers.begin(), g_fingers.end(), [&](const Finger& f) { return f.id == touch.id; });
    bool comes = touch.phase == Touch::Phase::Down && !known && (g_manyFingers || g_fingers.empty());
    if (!known && !comes) continue;
    if (touch.phase == Touch::Phase::Still) continue;
    PointerEvent event{PointerDown, touch.id, touch.position, touch.delta, ScreenToWorld(touch.position), touch.position, castTop(touch.position)};
    if (comes) {
      Press(touch, event);
      continue;
    }
    auto finger = std::find_if(g_fingers.begin(), g_fingers.end(), [&](const Finger& f) { return f.id == touch.id; });
    event.pressed = finger->pressedAt;
    event.clickable = finger->clickable;
    if (touch.phase == Touch::Phase::Move) {
      Move(*finger, touch, event);
    } else {
      Finger ended = *finger;
      g_fingers.erase(finger);  // first: what it is told may open and close windows and tap again
      Release(ended, touch, event);
    }
  }
  if (input.wheel != Vec2()) {
    PointerEvent event{PointerScroll, 0, input.mouse, input.wheel, ScreenToWorld(input.mouse), input.mouse, castTop(input.mouse)};
    Tell(Nearest(event.hit, PointerScroll), event, PointerScroll);
    if (!event.hit) g_freePress(event);
  }
}

// ---- for tests and tools

void FeedTouch(Vec2 screen, bool down) {
  static bool wasDown = false;
  static Vec2 before;
  Touch touch;
  touch.position = screen;
  touch.delta = wasDown ? screen - before : Vec2();
  touch.phase = down ? (wasDown ? Touch::Phase::Move : Touch::Phase::Down) : Touch::Phase::Up;
  TheInput().touches = {touch};
  TheInput().mouse = screen;
  wasDown = down;
  before = screen;
  World::Get().Frame(1 / 60.0);
  TheInput() = {};
}

void TapAt(Vec2 screen) {
  FeedTouch(screen, true);
  FeedTouch(screen, false);
}

void Tap(const Ref<Node>& node) { TapAt(WorldToScreen(node->ToWorld(node->Rectangle().centre()))); }

}  // namespace engine
