// Subtitles for a video or a voice, from a SubRip file (.srt), which consists of numbered blocks:
//
//   1
//   00:00:01,000 --> 00:00:02,500
//   Welcome to the coast!
//
// In a layout, two labels at the same position show them, for cross-fades:
//
//   Subtitles size=1000,80 + CGSubtitleDisplayer Text=A Text2=B
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"

namespace engine {
class Label;
}  // namespace engine

namespace Vantrel {
using namespace engine;

struct SubtitleBlock {
  int Index = 0;
  double From = 0, To = 0;  // seconds since the start of the video
  std::string Text;
};

class CGSubtitleParser {
 public:
  explicit CGSubtitleParser(std::string_view file) : subtitles_(Load(file)) {}
  static std::vector<SubtitleBlock> Load(std::string_view file);  // `file`: the text of the file; skips invalid lines
  // Returns Blank between two subtitles and nullptr after the last subtitle. `time` must not decrease from call to call.
  const SubtitleBlock* GetForTime(double time);
  static const SubtitleBlock Blank;

 private:
  std::vector<SubtitleBlock> subtitles_;
  std::size_t next_ = 0;
};

class CGSubtitleDisplayer : public Component {
  DESCRIBED(CGSubtitleDisplayer, Component);
  FIELD(Ref<Label>, Text);
  FIELD(Ref<Label>, Text2);
  FIELD(float, FadeTime, 0.3f);  // seconds

 public:
  RoutineHandle Begin(std::string_view file) { return StartRoutine(Display(CGSubtitleParser(file))); }

 private:
  Routine<> Display(CGSubtitleParser subtitles);
};

}  // namespace Vantrel
