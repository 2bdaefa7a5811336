// The player's profile: four roots of records, saved on the device within a second of a change and kept in step with the server.
//
//   StorageManager::Instance().GetStorage<StorageHotel>().SetMaxLevel(11002);
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/framework/manager.h"
#include "game/sdk/storage/record.h"

namespace Vantrel {

class StorageManager : public Manager<StorageManager> {
 public:
  struct Root {
    const Type* type;
    std::shared_ptr<void> record;
    std::shared_ptr<void> (*makeNew)();
  };
  static std::vector<Root> NewProfile();  // StorageCommon, StorageCook, StorageHotel and StorageHome, all empty

  // Takes the roots and fills them with the stored profile. Once: later calls do nothing.
  void Init(std::vector<Root> roots = NewProfile());
  bool Inited() const { return !storageMap.empty(); }

  // The same record for the whole run: keep references to it as you like. An older root that isn't part of the profile lives
  // under a preference key of its own. A new kind of root gets a line in roots.cpp.
  template <class T>
  T& GetStorage();

  void SaveToLocal();                       // all of it, now; the disk is written on another thread
  std::string ToJson() const;
  // Fills the roots that the text names; lists grow, so clear them first. False, and nothing is changed, when it can't be read.
  bool FromJson(const std::string& json);
  void Clear();                             // every record to its empty state
  bool RunOnce(const std::function<void()>& callback);  // once an installation; true: it ran now
  void ClearAll();                          // for developers: the preferences and the profile

  // The version counts changes; the server acknowledges versions.
  std::uint64_t LocalVersion() const { return profileChanges.LocalVersion; }
  void SetLocalVersion(std::uint64_t version) { profileChanges.LocalVersion = version; }
  std::uint64_t RemoteVersionACK() const { return remoteAck_; }
  void SetRemoteVersionACK(std::uint64_t version);
  std::uint64_t RemoteVersionSYN() const { return remoteSyn_; }
  void SetRemoteVersionSYN(std::uint64_t version);

  float LocalInterval = 1;  // seconds of game time between saves that nobody forces

  // What others add to the frame; set when they start.
  std::function<void(float deltaTime)> upload;  // the copy on the server
  std::function<void()> refreshCommon;          // device and attribution fields; after 1, 3, 7, 15 ... then every 64 seconds

  void OnFrame(float deltaTime) override;
  void OnPause(bool paused) override;
  void OnQuit() override;

 private:
  void* Find(const Type& type, Root (*make)());
  void ReadFromLocal();
  void SaveSideRoots();
  std::vector<Root> storageMap;
  std::vector<Root> sideRoots_;
  std::vector<std::string> savedSideRoots_;
  std::uint64_t lastSavedLocalVersion = 0, remoteAck_ = 0, remoteSyn_ = 0;
  float LocalTickTime = 0, refreshTick = 0, refreshInterval = 1;
};

}  // namespace Vantrel
