// Looks at every pack that there is, on the device itself: those of the app are copied anew, those of the server fetched, and all of them
// opened. For developers; ten taps on each lower corner of the settings, twice, leave the game for it.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/resources/asset_bundle.h"
#include "game/resources/version_info.h"

namespace Vantrel {
using namespace engine;

class EnterAssetCheck : public Component {
  DESCRIBED(EnterAssetCheck, Component);
  METHOD(LeftOnClick);
  METHOD(RightOnClick);

 public:
  void LeftOnClick() { ++left_, Enter(); }
  void RightOnClick() { ++right_, Enter(); }

 private:
  void Enter();
  int left_ = 0, right_ = 0, roundsLeft_ = 1;
  bool entered_ = false;
};

class AssetCheck : public Component {
  DESCRIBED(AssetCheck, Component);
  FIELD(Ref<ScrollView>, scrollControl);
  FIELD(Ref<Label>, text);

 public:
  static void CheckStart();  // there is no way back into the game

  void Log(const std::string& line, bool refresh = false);  // refresh: in place of the line before, when that was such a one too
  void Fail(const std::string& line);
  void Result();
  const std::string& Lines() const { return log_; }
  bool Over() const { return over_; }

 private:
  Routine<> CheckAll();
  Routine<> InitVersion();
  Routine<> CheckInitPackage();
  Routine<> DownLoadAllAsset();
  Routine<> CheckAsset(std::vector<std::string> packs);
  void CheckObjects(AssetBundle& pack);
  void CheckTemplate(const std::string& pack, const std::string& name, std::string_view layout);
  Routine<> ShowEnd();

  std::string log_;
  std::size_t lastLine_ = 0;
  bool lastRefreshes_ = false, failed_ = false, over_ = false;
  std::shared_ptr<VersionInfo> localVersion_, remoteVersion_;
};

}  // namespace Vantrel
