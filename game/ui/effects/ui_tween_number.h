// Counts the number in a label up or down to another one.
//
//   UITweenNumber::Create(coins, 650)->SetFormatter("{0}/800");
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/scene/node.h"
#include "engine/scene/tween.h"

namespace engine {
class Label;
}

namespace Vantrel {
using namespace engine;

class UITweenNumber : public Component {
  DESCRIBED(UITweenNumber, Component);
  FIELD(bool, autoPlay, true);      // in its first frame
  FIELD(int, from);
  FIELD(int, to);
  FIELD(float, duration, 0.3f);
  FIELD(bool, currentAsFrom);       // from the number that the label shows: the 12 of "12/20"
  FIELD(std::string, format);       // "": only the number, as "15,410"

 public:
  using Call = std::function<void(const Ref<Node>& label)>;
  Call onComplete;

  // One for each label. Without `from` it begins at the number that the label shows by then. Empty when there is no label.
  static Ref<UITweenNumber> Create(const Ref<Label>& label, int to, float duration = 0.3f, bool autoPlay = true,
                                   Call onComplete = nullptr, std::optional<int> from = {});
  void SetFormatter(std::string formatter) { format = std::move(formatter); }

  void Play();                        // from its start
  void Kill(bool callback = false);   // stays where it is
  void Complete(bool callback = true);
  bool IsCounting() const { return tween_ || (autoPlay && !started_); }  // or will from its first frame on
  int Current() const;
  void Show(int number);

  void OnFirstFrame() override;
  void OnDestroy() override { Kill(); }

 private:
  void End(bool callback);
  Ref<Tween> tween_;
  bool started_ = false;
};

// The number that a label shows: 15410 of "15,410", 12 of "12/20"; none: nothing.
std::optional<int> NumberIn(const Ref<Label>& label);

// Counts up to a number, or shows it at once when that is to take no time. An empty format gives "15,410".
void SetOrTweenNumber(const Ref<Label>& label, int number, float seconds = 0, const std::string& format = "",
                      const UITweenNumber::Call& onComplete = nullptr);

}  // namespace Vantrel
