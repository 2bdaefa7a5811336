// The two films of the test service. Layers and texts stand in content/ui/HotelUI/FilmPlayer.layout, their motion here.
#pragma once

#include <vector>

#include "engine/scene/node.h"

namespace Vantrel {
using namespace engine;

struct Film {
  struct Line {
    float from;  // seconds
    const char* text;
    float size;
  };
  const char* scene;  // its node
  float seconds;
  const char* music;
  float volume;
  std::vector<Line> lines;
  void (*move)(const Ref<Node>& scene, float second);  // everything to where it is at that moment
};
extern const std::vector<Film> kFilms;

}  // namespace Vantrel
