// Art of rooms that comes from the resource server when it is asked for, by keys that the server's path file explains:
//
//   chair_ = remote.Load<Node>("SpringChair", [](const LoadedAsset& chair) { ... });   // keep what it gives: it holds the asset
//
// A file is fetched once a run and checked against the digest beside it. What nobody holds is given up, but for the last three.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/framework/path_manager.h"
#include "game/framework/subsystem.h"
#include "game/home/remote/res_object.h"

namespace Vantrel {

class NewDecoAssetManager : public GlobalSystem<NewDecoAssetManager>, public IInitable, public IUpdatable {
 public:
  using Done = std::function<void(bool success)>;
  using Handle = std::shared_ptr<ResObject>;

  void Init() override;
  void Release() override {}
  void Update(float deltaTime) override;

  void DownPathFile(Done done);                    // when it is another one now
  void Download(const std::string& key, Done done);
  // Out of a pack: Node or Picture. Nothing, and `ready` hears so, when the key is unknown; a failed download stays silent.
  template <class T>
  Handle Load(const std::string& key, ResObject::Ready ready) {
    return Load(key, std::is_same_v<T, Picture>, std::move(ready));
  }
  Handle LoadJpeg(const std::string& key, ResObject::Ready ready);  // a picture that is a file of its own
  void CleanUnusedAsset(std::size_t keep);
  void ClearDownloadDir();                         // of what holds for one run only

  static inline PathFile g_pathFile;

 private:
  using Read = std::function<LoadedAsset(const std::string& path)>;
  Handle Load(const std::string& key, bool isPicture, ResObject::Ready ready);
  Handle LoadWith(const std::string& key, ResObject::Ready ready, Read read);
  void DownloadPath(const std::string& path, Done done);
  void DownResources(const std::string& path, const std::string& md5, Done done);
  bool ReadPathFile();
  std::string PathOf(const std::string& key) const;

  std::map<std::string, AssetData> assets_;        // by key
  std::map<std::string, std::vector<Done>> running_;  // who waits for a file
  std::string remote_;
  float sinceCleaning_ = 0;
};

}  // namespace Vantrel
