#include "tools/hotel/hotel.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <stdexcept>

namespace hotel {
namespace {

using testing::HasSubstr;

constexpr std::string_view kInn = R"({
 "size": [1080, 1080],
 "atlas": "inn",
 "layers": {"back": 0, "bar": 30, "floor": 50, "marks": 95},
 "pictures": [{"picture": "wall", "box": [0, 0, 1080, 1080], "layer": "back"}],
 "facilities": [
  {"id": 1, "name": "Juice", "type": "Tool", "point": 2, "picture": "bar", "box": [500, 400, 100, 200], "foot": [550, 590], "layer": "bar",
   "tap": [500, 400, 100, 200], "goods": "item_juice", "places": [[520, 500], [520, 500], [520, 500, 580, 500]]}
 ],
 "points": [{"id": 1, "x": 0, "y": 540, "layer": "floor"}, {"id": 2, "x": 540, "y": 540, "layer": "floor"}],
 "ways": [[1, 2]],
 "key_points": {"GuestEnter": 1}
})";

std::string With(std::string_view old, std::string_view now) {
  std::string json(kInn);
  std::size_t at = json.find(old);
  if (at == json.npos) throw std::logic_error("the inn has no " + std::string(old));
  return json.replace(at, old.size(), now);
}

TEST(MapMakerTest, WritesTheNamesThatTheLevelLooksFor) {
  MapFiles map = MakeMap("maps/Inn.json", "Inn", kInn);
  for (const char* line : {"Inn size=768,768 + Canvas sortingLayer=Map\n",
                           "    Juice at=7.11,-35.56 + Canvas sortingLayer=Map sortingOrder=30 + Animator "
                           "clips=UI/HotelMaps/Facility\n"  // its foot, from the middle of the map
                           "      Level0 tag=DoScale size=71.11,142.22 pivot=0.5,0.05 + Image picture=inn/bar_l1 takesTaps=false + "
                           "Animator clips=UI/HotelMaps/Look\n"
                           "        Items\n"
                           "          Level0\n"
                           "            Item1 ",
                           "      Level2 tag=DoScale active=false ", "            Item2 ",
                           "    1_50 at=-384,0\n      2\n    2_50\n      1\n    OrderInLayer\n      50 + Canvas sortingLayer=Map "
                           "sortingOrder=50\n",
                           "  KeyPoints\n    GuestEnter_1\n", "  ResponseArea\n    Juice size=71.11,142.22 at=7.11,28.44\n"})
    EXPECT_THAT(map.scene, HasSubstr(line));
  EXPECT_THAT(map.areas, HasSubstr(R"({"Id":1,"HungNode":"Juice","PathNode":2,)"));
}

TEST(MapMakerTest, NamesLineAndCureOfWhatIsWrong) {
  struct Case {
    std::string_view old, now, message;
  };
  for (const Case& c : {
           Case{"\"atlas\"", "\"atlsa\"", "maps/Inn.json:3: nothing here is called atlsa"},
           {"\"GuestEnter\"", "\"GuestEntr\"", ":12: there is no key point GuestEntr, did you mean GuestEnter?"},
           {"\"layer\": \"bar\"", "\"layer\": \"bars\"", "Juice: there is no layer bars, did you mean bar?"},
           {"[[1, 2]]", "[[1, 3]]", "a way leads to point 3, which isn't there"},
           {"[[1, 2]]", "[]", ":7: Juice: no way leads there from GuestEnter"},
           {"{\"id\": 2, \"x\"", "{\"id\": 1, \"x\"", "there are two points 1"},
           {", [520, 500, 580, 500]]", "]", ":7: Juice: places takes a list for each of 3 levels"},
           {"\"tap\": [500, 400, 100, 200]", "\"tap\": [500]", "Juice: tap takes 4 numbers"},
           {"\"Tool\"", "\"Tol\"", "facilities[0].type"},
       }) {
    try {
      MakeMap("maps/Inn.json", "Inn", With(c.old, c.now));
      ADD_FAILURE() << c.now << " is taken";
    } catch (const std::runtime_error& e) {
      EXPECT_THAT(e.what(), HasSubstr(c.message)) << c.now;
    }
  }
}

}  // namespace
}  // namespace hotel
