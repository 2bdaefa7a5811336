// Small movements that all windows share.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/routine.h"
#include "engine/scene/tween.h"

namespace engine {
class Animator;
class Label;
class Slider;
}  // namespace engine

namespace Vantrel {
using namespace engine;

// A panel pops in from nothing, beyond its size and back; and out again. The callback always comes, unless the panel is gone;
// also while the game's time is held.
Ref<Tween> TweenOpen(const Ref<Node>& panel, std::function<void()> callback = nullptr);
Ref<Tween> TweenClose(const Ref<Node>& panel, std::function<void()> callback = nullptr);

// A tapped thing swells and shrinks back; with `checkTag`, all of it that carries the tag "DoScale".
void DoScale(const Ref<Node>& target, bool checkTag);
void Refuse(const Ref<Node>& target);  // one that is of no use now shakes its head
std::vector<Ref<Node>> FindDoScaleChildren(const Ref<Node>& root);

// In 30 steps a second, the last one exact. Start them on a component.
Routine<> DoProgressJump(Ref<Slider> slider, float from, float to, float time, std::function<void()> callback);
Routine<> DoNumberJump(Ref<Label> label, int from, int to, float time, std::string suffix);

// Plays a state, and when it has ended another one (or none, "") and the action. A state that isn't there takes a second.
Routine<> PlayAnimation(Ref<Animator> animator, std::string play, std::string end, std::function<void()> action);
float GetAnimTime(const Ref<Animator>& animator, std::string_view state);

// Runs the action when a tween over the node's own size has ended: a delay that dies with the node.
void TransformDelayWork(const Ref<Node>& node, float delay, std::function<void()> action);

void SetLocal(const Ref<Node>& node);                // the texts of all labels below it become terms
std::string GetSignResName(std::string_view type);  // the picture behind a "prize" or what is "new"

}  // namespace Vantrel
