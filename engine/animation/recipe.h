// What an effect draws at a moment. It depends on nothing but recipe, seed and time; content/art/effects/README.md is the
// definition, and all is measured as there: pixels at 1920 x 1080, y downwards, degrees clockwise.
#pragma once

#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/curve.h"
#include "engine/base/math.h"
#include "engine/graphics/picture.h"

namespace engine {

struct Recipe {
  struct Range {
    float from = 0, to = 0;
    float At(float u) const { return from + (to - from) * u; }
  };
  struct Course {  // a value over time
    std::vector<Segment> segments;
    float At(float time) const;
  };
  struct View {
    std::string name;
    mutable Picture picture;
    mutable bool looked = false;
    Picture Get() const;
  };
  struct Looks {  // what particles and flying pictures have in common
    std::vector<View> views;  // none: the game sets the picture
    float frames = 0;
    std::vector<Colour> colours = {{}};
  };
  struct Part : Looks {
    double at = 0, rate = 0;
    int count = 0;  // 0: no end
    Range life{1, 1}, direction{0, 360}, radius, speed, size{32, 32}, turn, spin, tumble;
    Vec2 origin, area, sway{0, 1};
    float flat = 1, gravity = 0, drag = 0, tall = 1;
    Course grow, opacity;
    bool aim = false, adding = false, behind = false, inside = false, flight = false;
  };
  struct Flight : Looks {
    int count = 1;
    double gap = 0.03;
    float time = 0.8f, scatter = 0, size = 64, spin = 0;
    Range bendX{-0.4f, 0.4f}, bendY{0.2f, 0.9f};
    Course grow;
    std::string landName;
    const Recipe* land = nullptr;
  };
  struct Pop {
    float at = 0;
    Course width, height;
  };
  struct Sound {
    float time;
    std::string name;
  };

  std::string name;
  float length = 0;  // 0: it runs until it is stopped
  float warm = 0;
  std::vector<Sound> sounds;
  std::vector<Part> parts;
  std::optional<Flight> flight;
  std::vector<Pop> pops;

  static const std::vector<Recipe>& All();            // of effects/effects.json
  static const Recipe* Named(std::string_view name);  // nullptr when there is none
};

// Throws what is wrong.
std::vector<Recipe> ReadRecipes(std::string_view json);

struct Moment {
  double time = 0;
  std::uint32_t seed = 1;
  Vec2 start, end;                    // of a flight; particles without one are born at the start
  std::optional<Vec2> control;        // bends the first picture's way; without it chance does, as for the others
  float flightTime = 0;               // 0: the recipe's
  bool lands = true;                  // with the effect that the recipe names for it
  double stopped = std::numeric_limits<double>::infinity();  // nothing is born after it
};
struct Particle {
  const Recipe::View* view;  // nullptr: the picture that the game sets
  float x, y, size, tall, turn, opacity;
  Colour colour;
  bool adding, behind, inside;
};
void Show(const Recipe& recipe, const Moment& moment, std::vector<Particle>& particles);  // appended, first drawn first
Vec2 PopOf(const Recipe& recipe, double time);  // factors on width and height of what the effect belongs to

}  // namespace engine
