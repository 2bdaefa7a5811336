// The packs that are open, and the way to open one without holding up the game.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "game/resources/asset_bundle.h"
#include "game/resources/version_info.h"

namespace Vantrel {

// By name, with a count of who uses them.
class OnMemoryAssetBundleManager {
 public:
  void AddAssetBundle(std::shared_ptr<AssetBundle> bundle, const AssetBundleInfo& info);  // one that is there already stays
  std::shared_ptr<AssetBundle> GetAssetBundle(const std::string& name);                   // counts one user more
  std::shared_ptr<AssetBundle> Find(const std::string& name) const;                       // doesn't count
  bool CheckAssetBundleExists(const std::string& name) const { return bundles_.contains(name); }
  std::vector<std::string> GetNoOnMemoryNames(const std::vector<std::string>& names) const;
  void Unload(const std::string& name, bool force);  // one user less; the last one closes it. What was taken from it stays
  void Clear() { bundles_.clear(); }

 private:
  struct OnMemoryAssetBundle {
    std::shared_ptr<AssetBundle> bundle;
    int refCount = 0;
  };
  std::unordered_map<std::string, OnMemoryAssetBundle> bundles_;
};

enum class LoadState { State_None, State_Loading, State_Complete };

// Opens one pack after those that it needs. There is one for each pack that was ever asked for in this way.
class AssetBundleAsyncLoader : public std::enable_shared_from_this<AssetBundleAsyncLoader> {
 public:
  // The bundle is empty when the file is missing or damaged.
  using LoaderCompleteHandler = std::function<void(const std::shared_ptr<AssetBundle>& bundle)>;
  explicit AssetBundleAsyncLoader(AssetBundleInfo info) : assetBundleInfo(std::move(info)) {}

  const AssetBundleInfo assetBundleInfo;
  std::vector<LoaderCompleteHandler> onComplete;  // each is called once
  LoadState state = LoadState::State_None;

  void Start();  // answers at once when the pack is open already
  void Complete(std::shared_ptr<AssetBundle> bundle);

 private:
  bool WaitsFor(const AssetBundleAsyncLoader& other) const;
  std::vector<std::shared_ptr<AssetBundleAsyncLoader>> waitsFor_;  // that it waits for
  std::size_t waitsForCount_ = 0;
};

}  // namespace Vantrel
