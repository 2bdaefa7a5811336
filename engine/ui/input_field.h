// A line or paragraph that the player types.
//
//   Name size=400,56 + Image picture=card_well + InputField label=View/Text limit=12
//     View stretch=16,8,16,8 + Mask
//       Text stretch=0,0,0,0 + Label align=Left tags=false shrinks=false   # moves so that the caret shows
#pragma once

#include <cmath>
#include <functional>

#include "engine/base/describe.h"
#include "engine/base/signal.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"

namespace engine {

class InputField : public Component, public PointerTarget, public RayTarget {
  DESCRIBED(InputField, Component);
  FIELD(std::string, text);      // change it with Set
  FIELD(Ref<Label>, label);
  FIELD(Ref<Node>, hint);        // shown while nothing is typed
  FIELD(int, limit);             // UTF-16 units; 0: none
  FIELD(bool, manyLines);        // Enter begins a line instead of submitting

 public:
  std::function<char32_t(const std::string& text, std::size_t at, char32_t typed)> validator;  // what is typed instead; 0: nothing
  Signal<const std::string&> changed, submitted;

  int Length() const;  // of what counts for the limit
  void Set(std::string value);  // cut to the limit; tells its listeners
  void OnFirstFrame() override { Show(); }
  void OnFrame(float delta) override;
  void OnDisable() override;
  void ForgetListeners() override { changed.Clear(), submitted.Clear(); }
  void Draw(Painter& painter) override;  // caret and selection
  unsigned Handles() const override { return PointerDown | PointerClick | PointerDrag | PointerSelect | PointerDeselect; }
  bool DragsAlong(Vec2 way) const override { return std::abs(way.x) >= std::abs(way.y); }  // else a list that it lies in
  void OnPointer(PointerEvent& event) override;
  bool CatchesRays() const override { return true; }

 private:
  void Show();
  void KeepCaretInView();
  void Type(std::string_view typed);
  void Remove(std::size_t from, std::size_t to);
  void MoveCaret(std::size_t to, bool selects = false);
  std::size_t Before(std::size_t at) const;
  std::size_t After(std::size_t at) const;
  std::size_t caret_ = 0, anchor_ = 0;  // bytes; what lies between them is selected
  Vec2 scrolled_;  // how far the label was moved for the caret
  float blink_ = 0;
  bool selected_ = false;
};

// The desktop's clipboard and on-screen keyboard; set by the platform.
struct TextServices {
  std::function<std::string()> paste = [] { return std::string(); };
  std::function<void(const std::string&)> copy = [](const std::string&) {};
  std::function<void(bool)> typing = [](bool) {};
};
TextServices& Typing();

}  // namespace engine
