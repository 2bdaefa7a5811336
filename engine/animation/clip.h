// Clips that move nodes and change what their components show, written as short text files (docs/animation.md):
//
//   # a clip a line; below it a line for each thing that it changes: node, field, time:value ...
//   Appear
//     Root  scale                  0:0 0.16:1.1 0.24:1
//     Veil  CanvasGroup.alpha      0:0 linear 0.2:1
//     call  0.24:OnShown
//   Wait loop=true
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/curve.h"
#include "engine/scene/template.h"

namespace engine {

struct ComponentClass;

struct AnimationClip {
  struct Step {
    float time;
    std::string value;
  };
  struct Channel {
    std::string path;                           // of the node
    const ComponentClass* component = nullptr;  // nullptr: the node itself
    const Member* member = nullptr;             // nullptr: whether it is switched on
    int first = 0, values = 0;                  // which of the field's numbers; none: it changes in steps
    std::vector<Segment> segments;              // of one number after the other
    std::vector<Step> steps;
  };
  struct Call {
    float time;
    Binding method;
  };
  std::string name;
  float length = 0, speed = 1;
  bool loop = false;
  std::string next;  // begins when this one has ended
  std::vector<Channel> channels;
  std::vector<Call> calls;
};

// Reads all it can; what is wrong is left out and told.
std::vector<AnimationClip> ReadClips(std::string_view file, std::string_view text, std::vector<TemplateProblem>& problems);

// Of "<path>.clip", read once; nullptr with a log line when there is none.
const std::vector<AnimationClip>* LoadClips(std::string_view path);

}  // namespace engine
