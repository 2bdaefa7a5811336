// The player's friends: to whom he may send energy today, whom he may ask for some, and the way to bring new ones.
#pragma once

#include <optional>
#include <string>

#include "game/ui/widgets/ui_list.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class FriendRow : public UIListItem<std::string> {  // by Facebook id
 public:
  FriendRow(Ref<Node> row, bool isAsk) : UIListItem(std::move(row)), isAsk_(isAsk) {}
  void OnBindData(const std::string& facebookId) override;

 private:
  bool isAsk_;
};

class InviteBackgroundController : public UIWindowController {
  DESCRIBED(InviteBackgroundController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/InviteBackground"};
  enum TabType { Send = 1, Ask = 2, Invite = 3 };

  void Show(TabType tab = Send);  // Invite, as long as Facebook isn't connected
  void SelectTab(TabType tab);
  void Refresh();

  void PrivateAwake() override;
  void AddEventListener() override;
  void OnOpenWindow(const Arguments&) override;
  void Tick(float) override;
  void OnPause(bool pause) override;

 private:
  using Friends = UIList<FriendRow, std::string>;
  Friends& List() { return tab_ == Ask ? *asks_ : *sends_; }
  void ShowTexts();
  void ShowPanels();
  void Remove(TabType tab, const std::vector<std::string>& facebookIds);
  void SetButton(const char* name, bool shown);
  void OpenLogin(const Arguments& from);
  void Cheer(std::size_t guest);  // then the next one

  int tab_ = 0;  // a TabType, once one is chosen
  std::optional<Friends> sends_, asks_;
  bool knowsOfAnswers_ = false;  // where they come
  bool hasShared_ = false;  // the player has left the game for it
};

}  // namespace Vantrel
