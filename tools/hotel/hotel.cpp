#include "tools/hotel/hotel.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <stdexcept>

#include "engine/base/json.h"
#include "engine/base/math.h"
#include "engine/base/text.h"
#include "game/map/names.h"

namespace hotel {
namespace {

using namespace Vantrel;  // and engine

constexpr float kUnitsPerPixel = 768.0f / 1080.0f;  // as for all pictures
constexpr int kLevels = 3;                          // looks of a facility: <picture>_l1 .. _l3 are its levels 0 .. 2
constexpr float kGoodsSize = 52;                    // of a 96 pixel item that stands on a shelf
constexpr float kGoodsRise = 20;                    // its middle above the place where it stands

// ---- the authored file. Pixels at 1920 x 1080, y down; a box is left, top, width, height.

using Numbers = std::vector<float>;
using NumberOf = OrderedMap<std::string, int>;
using TextOf = OrderedMap<std::string, std::string>;

struct Still {
  DESCRIBED(Still);
  FIELD(std::string, picture);
  FIELD(Numbers, box);
  FIELD(std::string, layer);
};
struct Facility {
  DESCRIBED(Facility);
  FIELD(int, id);
  FIELD(std::string, name);
  FIELD(eHotelComponentType, type);
  FIELD(int, point);                // where staff stand to work it
  FIELD(int, inside);               // a second point, such as in a hot spring
  FIELD(int, dependsOn);            // ids of other facilities
  FIELD(int, source);
  FIELD(std::string, layer);
  FIELD(Numbers, tap);
  FIELD(std::string, use);          // a template with its looks; or
  FIELD(std::string, picture);      // "": another facility's picture shows it
  FIELD(Numbers, box);                  // of the picture
  FIELD(Numbers, foot);  // the middle of its foot, which stays when it hops
  FIELD(Still, back);               // what belongs to it but is drawn further back
  FIELD(std::string, goods);        // a picture, and where it stands at each level: x, y, x, y, ...
  FIELD(std::vector<Numbers>, places);
  FIELD(std::string, effect);       // a recipe that plays at each of its places: steam over coffee
};
struct Placed {
  DESCRIBED(Placed);
  FIELD(std::string, name);
  FIELD(std::string, use);
  FIELD(Numbers, at);
};
struct Point {
  DESCRIBED(Point);
  FIELD(int, id);
  FIELD(float, x);
  FIELD(float, y);
  FIELD(std::string, layer);
};
struct Hotel {
  DESCRIBED(Hotel);
  FIELD(Numbers, size);
  FIELD(std::string, atlas);
  FIELD(NumberOf, layers);  // from back to front
  FIELD(TextOf, key_layers);
  FIELD(std::vector<Still>, pictures);
  FIELD(std::vector<Facility>, facilities);
  FIELD(std::vector<Placed>, placed);
  FIELD(std::vector<Point>, points);
  FIELD(std::vector<std::vector<int>>, ways);           // both ways
  FIELD(std::vector<std::vector<int>>, one_ways);
  FIELD(NumberOf, key_points);
};

class Maker {
 public:
  Maker(std::string_view file, std::string_view name, std::string_view json) : file_(file), name_(name), json_(json) {}

  MapFiles Make() {
    JsonResult read = FromJson(hotel_, json_);
    if (!read) throw std::runtime_error(Cat(file_, ": ", read.error));
    for (const auto& [key, at, type] : read.unknown)
      Wrong(Cat('"', key.substr(key.rfind('.') + 1), '"'), Cat("nothing here is called ", key));
    Check();
    if (problems_.empty()) WriteScene();
    if (!problems_.empty()) throw std::runtime_error(problems_);
    return {scene_, ToJson(areas_)};
  }

 private:
  // ---- problems

  void Wrong(std::string_view near, std::string_view what) {
    std::size_t at = json_.find(near);
    auto line = 1 + std::count(json_.begin(), json_.begin() + static_cast<std::ptrdiff_t>(at == json_.npos ? 0 : at), '\n');
    problems_ += Cat(problems_.empty() ? "" : "\n", file_, ":", line, ": ", what);
  }
  static std::string Quoted(std::string_view name) { return Cat('"', name, '"'); }

  template <class V>
  static std::vector<std::string_view> KeysOf(const OrderedMap<std::string, V>& map) {
    std::vector<std::string_view> keys;
    for (auto& [key, value] : map) keys.push_back(key);
    return keys;
  }
  static std::string DidYouMean(std::string_view name, const std::vector<std::string_view>& known) {
    std::string_view closest = Closest(name, known);
    return closest.empty() ? "" : Cat(", did you mean ", closest, "?");
  }
  bool HasPoint(int id) const {
    return std::any_of(hotel_.points.begin(), hotel_.points.end(), [&](const Point& p) { return p.id == id; });
  }
  void NeedPoint(int id, std::string_view who) {
    if (!HasPoint(id)) Wrong(Quoted(who), Cat(who, ": there is no point ", id));
  }
  void NeedLayer(const std::string& layer, std::string_view who) {
    if (!hotel_.layers.Has(layer))
      Wrong(Quoted(who), Cat(who, ": there is no layer ", layer, DidYouMean(layer, KeysOf(hotel_.layers))));
  }
  void NeedNumbers(const Numbers& numbers, std::size_t count, std::string_view who, std::string_view what) {
    if (numbers.size() != count) Wrong(Quoted(who), Cat(who, ": ", what, " takes ", static_cast<int>(count), " numbers"));
  }

  void Check() {
    NeedNumbers(hotel_.size, 2, "size", "it");
    for (const Still& still : hotel_.pictures) {
      NeedNumbers(still.box, 4, still.picture, "box");
      NeedLayer(still.layer, still.picture);
    }
    std::set<int> ids;
    for (const Point& point : hotel_.points) {
      if (!ids.insert(point.id).second) Wrong(Cat("\"id\": ", point.id, ","), Cat("there are two points ", point.id));
      NeedLayer(point.layer, Cat("point ", point.id));
    }
    for (const auto* ways : {&hotel_.ways, &hotel_.one_ways})
      for (const std::vector<int>& way : *ways) {
        if (way.size() != 2) Wrong("\"ways\"", "a way leads from one point to another");
        for (int id : way)
          if (!HasPoint(id)) Wrong("\"ways\"", Cat("a way leads to point ", id, ", which isn't there"));
      }
    for (auto& [role, point] : hotel_.key_points) {
      eScenePointType type;
      if (!FromName(role, type))
        Wrong(Quoted(role), Cat("there is no key point ", role, DidYouMean(role, NamesOf<eScenePointType>())));
      NeedPoint(point, role);
    }
    for (auto& [role, layer] : hotel_.key_layers) {
      eSceneLayerType type;
      if (!FromName(role, type))
        Wrong(Quoted(role), Cat("there is no key layer ", role, DidYouMean(role, NamesOf<eSceneLayerType>())));
      NeedLayer(layer, role);
    }
    std::set<std::string> names;
    std::set<int> reached = ReachedFromTheDoor();
    for (const Facility& f : hotel_.facilities) {
      if (!names.insert(f.name).second) Wrong(Quoted(f.name), Cat("there are two facilities ", f.name));
      NeedNumbers(f.tap, 4, f.name, "tap");
      NeedNumbers(f.foot, 2, f.name, "foot");
      NeedLayer(f.layer, f.name);
      NeedPoint(f.point, f.name);
      if (f.use.empty()) {
        NeedNumbers(f.box, 4, f.name, "box");
        if (f.type == eHotelComponentType::Stage || f.type == eHotelComponentType::Slot || f.type == eHotelComponentType::HotSpring)
          Wrong(Quoted(f.name), Cat(f.name, ": a ", NameOf(f.type), " needs a template: \"use\""));
      }
      if (!f.back.picture.empty()) {
        NeedNumbers(f.back.box, 4, f.name, "the box of back");
        NeedLayer(f.back.layer, f.name);
      }
      if ((!f.goods.empty() || !f.places.empty()) && f.places.size() != kLevels)
        Wrong(Quoted(f.name), Cat(f.name, ": places takes a list for each of ", kLevels, " levels"));
      for (const Numbers& places : f.places)
        if (places.size() % 2) Wrong(Quoted(f.name), Cat(f.name, ": a place is an x and a y"));
      if (f.type != eHotelComponentType::Reception && HasPoint(f.point) && !reached.contains(f.point))
        Wrong(Quoted(f.name), Cat(f.name, ": no way leads there from GuestEnter"));
    }
    for (const Placed& placed : hotel_.placed) NeedNumbers(placed.at, 2, placed.name, "at");
  }

  template <class E>
  static std::vector<std::string_view> NamesOf() {
    std::vector<std::string_view> names;
    for (const EnumName& e : TypeOf<E>().names) names.push_back(e.name);
    return names;
  }

  std::set<int> ReachedFromTheDoor() const {
    const int* door = hotel_.key_points.Find("GuestEnter");
    std::vector<int> next = {door ? *door : 0};
    std::set<int> reached(next.begin(), next.end());
    auto visit = [&](int from, int here, int to) {
      if (from == here && reached.insert(to).second) next.push_back(to);
    };
    while (!next.empty()) {
      int here = next.back();
      next.pop_back();
      for (const std::vector<int>& way : hotel_.ways)
        if (way.size() == 2) visit(way[0], here, way[1]), visit(way[1], here, way[0]);
      for (const std::vector<int>& way : hotel_.one_ways)
        if (way.size() == 2) visit(way[0], here, way[1]);
    }
    return reached;
  }

  // ---- the scene

  static float Short(float number) { return std::round(number * 100) / 100 + 0.0f; }  // never "-0"
  static float Unit(float pixels) { return Short(pixels * kUnitsPerPixel); }
  static std::string Pair(float x, float y) { return Cat(Unit(x), ",", Unit(y)); }
  // From one place of the map to another, with y up as nodes have it.
  static std::string At(Vec2 from, Vec2 to) { return from == to ? "" : Cat(" at=", Pair(to.x - from.x, from.y - to.y)); }
  static Vec2 Middle(const Numbers& box) { return {box[0] + box[2] / 2, box[1] + box[3] / 2}; }
  static Vec2 Spot(const Numbers& xy) { return {xy[0], xy[1]}; }
  std::string Picture(std::string_view name) const { return Cat(" + Image picture=", hotel_.atlas, "/", name, " takesTaps=false"); }
  std::string Sorted(const std::string& layer) const {
    return Cat(" + Canvas sortingLayer=Map sortingOrder=", *hotel_.layers.Find(layer));
  }

  // A node, and what `inside` writes below it.
  template <class F>
  void Write(std::string_view line, F inside) {
    scene_.append(depth_ * 2, ' ');
    scene_ += Cat(line, "\n");
    ++depth_;
    inside();
    --depth_;
  }
  void Write(std::string_view line) {
    Write(line, [] {});
  }
  template <class F = void (*)()>
  void WritePicture(
      std::string_view name, std::string_view picture, const Numbers& box, Vec2 from, bool shown = true, F inside = [] {}) {
    Write(Cat(name, " size=", Pair(box[2], box[3]), At(from, Middle(box)), shown ? "" : " active=false", Picture(picture)), inside);
  }

  void WriteScene() {
    middle_ = Spot(hotel_.size) * 0.5f;
    Write(Cat(name_, " size=", Pair(hotel_.size[0], hotel_.size[1]), " + Canvas sortingLayer=Map"), [&] {
      Write("Hotel", [&] {
        WriteBackground();
        for (const Facility& f : hotel_.facilities) WriteFacility(f);
        Write(Cat("UILayer", Sorted("marks")), [&] {
          for (const Facility& f : hotel_.facilities) WriteMarks(f);
          Write("EffectRoot");
        });
      });
      Write("Npc");
      WriteGraph();
      Write("KeyPoints", [&] {
        for (auto& [role, point] : hotel_.key_points) Write(Cat(role, "_", point));
      });
      Write("KeyLayers", [&] {
        for (auto& [role, layer] : hotel_.key_layers) Write(Cat(role, "_", *hotel_.layers.Find(layer)));
      });
      Write("ResponseArea", [&] {
        for (const Facility& f : hotel_.facilities)
          Write(Cat(f.name, " size=", Pair(f.tap[2], f.tap[3]), At(middle_, Middle(f.tap))));
      });
      for (const Placed& placed : hotel_.placed) Write(Cat(placed.name, " use=", placed.use, At(middle_, Spot(placed.at))));
      Write("VisibilityControl stretch=0,0,0,0");
      Write("MaskControl stretch=0,0,0,0");
    });
  }

  void WriteBackground() {
    Write("BackgroundLayer", [&] {
      for (auto& [layer, order] : hotel_.layers) {
        auto isHere = [&](const Still& still) { return still.layer == layer; };
        if (std::none_of(hotel_.pictures.begin(), hotel_.pictures.end(), isHere)) continue;
        Write(Cat(layer, Sorted(layer)), [&] {
          for (const Still& still : hotel_.pictures)
            if (isHere(still)) WritePicture(still.picture, still.picture, still.box, middle_);
        });
      }
      Write("LayerBack", [&] {
        for (const Facility& f : hotel_.facilities)
          if (!f.back.picture.empty())
            Write(Cat(f.name, At(middle_, Spot(f.foot)), Sorted(f.back.layer)), [&] {
              for (int level = 0; level < kLevels; ++level)
                WritePicture(Cat("Level", level), Cat(f.back.picture, "_l", level + 1), f.back.box, Spot(f.foot), level == 0);
            });
      });
    });
  }

  void WriteFacility(const Facility& f) {
    areas_.push_back({f.id, f.name, f.point, f.id, f.source, f.dependsOn, f.inside});
    std::string line = Cat(f.name, f.use.empty() ? "" : Cat(" use=", f.use), At(middle_, Spot(f.foot)), Sorted(f.layer));
    Write(line + " + Animator clips=UI/HotelMaps/Facility", [&] {
      if (!f.use.empty()) return;
      for (int level = 0; level < kLevels; ++level) f.type == eHotelComponentType::Room ? WriteRoom(f, level) : WriteLook(f, level);
      WriteLock(f);
      WriteEffect("vfx_upgrade", "facility_upgraded", Spot(f.foot), Middle(f.tap), false);
    });
  }

  // Effects are measured with the whole map in view, at 0.8 of its size.
  void WriteEffect(std::string_view name, std::string_view recipe, Vec2 from, Vec2 at, bool shown) {
    Write(Cat(name, At(from, at), shown ? "" : " active=false", " + Effect recipe=", recipe, " size=1.25"));
  }

  // One of a facility's levels; only the present one is shown.
  template <class F>
  void WriteLevel(int level, std::string_view look, F inside) {
    Write(Cat("Level", level, " tag=DoScale", level ? " active=false" : "", look, " + Animator clips=UI/HotelMaps/Look"), inside);
  }

  void WriteLook(const Facility& f, int level) {
    std::string picture = Cat(f.picture, "_l", level + 1);
    if (f.type == eHotelComponentType::Fountain)  // its water moves in a node of its own
      return WriteLevel(level, "", [&] {
        WritePicture("Fountain", picture, f.box, Spot(f.foot), true, [&] {
          if (!f.places.empty())
            WriteEffect("vfx_spray", "vfx_spray", Middle(f.box), Spot(f.places[static_cast<std::size_t>(level)]), false);
        });
      });
    Vec2 middle = f.picture.empty() ? Spot(f.foot) : Middle(f.box);
    Vec2 pivot = {(f.foot[0] - f.box[0]) / f.box[2], 1 - (f.foot[1] - f.box[1]) / f.box[3]};
    std::string look = Cat(" size=", Pair(f.box[2], f.box[3]), " pivot=", Short(pivot.x), ",", Short(pivot.y), Picture(picture));
    WriteLevel(level, f.picture.empty() ? "" : look, [&] {
      if (!f.goods.empty()) WriteGoods(f, level, middle);
    });
  }

  // One set of goods for each level of the goods, each with a node for every slot.
  void WriteGoods(const Facility& f, int level, Vec2 middle) {
    const Numbers& places = f.places[static_cast<std::size_t>(level)];
    Write("Items", [&] {
      for (int look = 0; look < kLevels; ++look)
        Write(Cat("Level", look, look ? " active=false" : ""), [&] {
          for (std::size_t i = 0; i < places.size(); i += 2) {
            Numbers box = {places[i] - kGoodsSize / 2, places[i + 1] - kGoodsRise - kGoodsSize / 2, kGoodsSize, kGoodsSize};
            WritePicture(Cat("Item", i / 2 + 1), f.goods, box, middle, true, [&] {
              if (!f.effect.empty()) WriteEffect(f.effect, f.effect, {}, {0, -kGoodsSize / 4}, true);
            });
          }
        });
    });
  }

  void WriteRoom(const Facility& f, int level) {
    Vec2 foot = Spot(f.foot);
    WriteLevel(level, "", [&] {
      WritePicture("RoomTrash", "room_dirty", f.box, foot, false);
      WritePicture("DoorOpen", Cat(f.picture, "_door_open"), f.box, foot);
      WritePicture("DoorClosed", Cat(f.picture, "_door_closed"), f.box, foot, false);
      WritePicture("Doorframe", Cat(f.picture, "_frame"), f.box, foot, true, [&] {
        Write("vfx_GameIn_bubble", [&] {
          for (const char* moment : {"bubble", "star"})
            WriteEffect(moment, Cat("vfx_GameIn_bubble/", moment), Middle(f.box), Middle(f.tap), false);
        });
      });
    });
  }

  // What isn't bought yet: its shadow, with a lock.
  void WriteLock(const Facility& f) {
    Write("Lock active=false", [&] {
      if (f.type == eHotelComponentType::Room) WritePicture("Door", Cat(f.picture, "_door_closed"), f.box, Spot(f.foot));
      else if (!f.picture.empty())
        Write(Cat("Shadow size=", Pair(f.box[2], f.box[3]), At(Spot(f.foot), Middle(f.box)), Picture(Cat(f.picture, "_l1")),
                  " colour=#3A254659"));
      Write(Cat("Sign use=UI/HotelMaps/Marks/Lock", At(Spot(f.foot), Middle(f.tap))));
    });
  }

  // What shows over everybody's heads.
  void WriteMarks(const Facility& f) {
    Vec2 middle = Middle(f.tap), corner = {f.tap[2] / 2 - 27, f.tap[3] / 2 - 56}, top = {0, -f.tap[3] / 2 - 26};
    auto mark = [&](std::string_view name, Vec2 at) { Write(Cat(name, " use=UI/HotelMaps/Marks/", name, At({}, at))); };
    Write(Cat(f.name, At(middle_, middle)), [&] {
      if (f.type == eHotelComponentType::Room) mark("RoomYes", {}), mark("RoomNo", {});
      mark("Hint", {});
      mark("Rest", top);
      mark("WorkTimer", top);
      mark("MoveCheck", corner);
    });
    if (f.type == eHotelComponentType::Fountain) Write(Cat("FountainTimer", At(middle_, middle)), [&] { mark("WorkTimer", top); });
  }

  void WriteGraph() {
    Write("Path", [&] {
      for (const Point& point : hotel_.points)
        Write(Cat(point.id, "_", *hotel_.layers.Find(point.layer), At(middle_, {point.x, point.y})), [&] {
          for (const std::vector<int>& way : hotel_.ways)
            if (way[0] == point.id || way[1] == point.id) Write(Cat(way[0] == point.id ? way[1] : way[0]));
          for (const std::vector<int>& way : hotel_.one_ways)
            if (way[0] == point.id) Write(Cat(way[1]));
        });
      Write("OrderInLayer", [&] {
        for (auto& [layer, order] : hotel_.layers)
          if (std::any_of(hotel_.points.begin(), hotel_.points.end(), [&](const Point& p) { return p.layer == layer; }))
            Write(Cat(order, Sorted(layer)));
      });
    });
  }

  std::string file_, name_;
  std::string_view json_;
  Hotel hotel_;
  std::string problems_, scene_;
  std::vector<ResponseAreaConfig> areas_;
  Vec2 middle_;  // of the map: where all that hangs from its root is measured from
  std::size_t depth_ = 0;
};

}  // namespace

MapFiles MakeMap(std::string_view file, std::string_view name, std::string_view json) { return Maker(file, name, json).Make(); }

}  // namespace hotel
