#include "engine/animation/playing.h"

#include <vector>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/world.h"

namespace engine {

// Stands on the kept node, so that it runs in the order of the frame and outlives every scene.
class Players : public Component {
 public:
  static Players& Get() {
    static Weak<Players> players;
    if (!players) players = Node::Create("Players", World::Get().Kept())->Add<Players>();
    return *players.Lock();
  }

  void Add(Component& component) {
    auto* playing = dynamic_cast<Playing*>(&component);
    if (!std::exchange(playing->listed_, true)) playing_.push_back({&component, playing});
  }
  void Add(float seconds, bool unscaled, std::function<void()> call) {
    calls_.push_back({seconds, unscaled, Time().frame, std::move(call)});
  }

  void OnAnimate(float delta) override {
    const float real = Time().unscaledDelta;
    for (std::size_t i = 0, n = playing_.size(); i < n; ++i) {
      Player player = playing_[i];  // it may begin others, which moves the list
      if (player.component) CallHook(*player.component, "Advance", [&] { player.playing->Advance(delta, real); });
    }
    std::erase_if(playing_, [](const Player& p) { return !p.component; });

    for (std::size_t i = 0, n = calls_.size(); i < n; ++i) {
      Call& call = calls_[i];
      if (call.madeIn != Time().frame) call.left -= call.unscaled ? real : delta;
      if (call.left <= 0)
        if (auto due = std::exchange(call.call, nullptr)) Guarded("a call after a flight", due);
    }
    std::erase_if(calls_, [](const Call& c) { return !c.call; });
  }

 private:
  struct Player {
    Ref<Component> component;
    Playing* playing;
  };
  struct Call {
    float left;
    bool unscaled;
    std::int64_t madeIn;  // frame
    std::function<void()> call;
  };
  std::vector<Player> playing_;
  std::vector<Call> calls_;
};

void KeepPlaying(Component& component) { Players::Get().Add(component); }
void CallAfter(float seconds, bool unscaled, std::function<void()> call) { Players::Get().Add(seconds, unscaled, std::move(call)); }

}  // namespace engine
