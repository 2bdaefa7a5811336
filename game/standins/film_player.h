// Shows a film of the test service over everything. What it pays for comes only to those who have seen its end.
#pragma once

#include <functional>
#include <string>

#include "game/standins/films.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class FilmPlayerController : public UIWindowController {
  DESCRIBED(FilmPlayerController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/FilmPlayer", UIWindowType::Fixed};
  using Ended = std::function<void(bool watched)>;

  void Show(bool pays, const std::string& placement, Ended ended);
  void PrivateAwake() override;
  void Tick(float) override;
  void OnDestroy() override;

 private:
  float Left() const;  // until it may be closed
  void ShowTime();
  void Leave();
  void AskToLeave(bool asks);

  const Film* film_ = nullptr;
  float second_ = 0;  // it is at
  const char* line_ = nullptr;
  bool pays_ = false, asks_ = false;
  float timeScale_ = 1;  // of the game, which stands still meanwhile
  Ended ended_;
};

}  // namespace Vantrel
