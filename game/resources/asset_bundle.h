// A resource pack: all assets of one folder in one file. docs/resources.md tells how it is written; `head -1 x.ab | jq` reads
// what is in it.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/assets.h"
#include "engine/base/describe.h"

namespace Vantrel {
using namespace engine;

class AssetBundle {
 public:
  // Reads only what is in it. nullptr when there is no such file; a damaged one is logged too.
  static std::shared_ptr<AssetBundle> LoadFromFile(const std::string& path, std::string_view secret = "");
  ~AssetBundle();
  AssetBundle(const AssetBundle&) = delete;

  const std::string& Name() const { return head_.Name; }
  std::vector<std::string> GetAllAssetNames() const;
  Bytes LoadAsset(std::string_view name);  // nullptr: it has none, or is damaged there

  struct Asset {
    DESCRIBED(Asset);
    FIELD(std::string, Name);
    FIELD(int, Block);
    FIELD(int, At);  // in the unpacked block
    FIELD(int, Size);
  };
  struct Block {  // they follow each other after the first line
    DESCRIBED(Block);
    FIELD(int, Size);      // in the file
    FIELD(int, Unpacked);  // the same for one that isn't packed
  };
  struct Head {
    DESCRIBED(Head);
    FIELD(std::string, Name);
    FIELD(std::vector<Asset>, Assets);  // in the order of their names
    FIELD(std::vector<Block>, Blocks);
  };

 private:
  AssetBundle() = default;
  std::string ReadHead();  // what is wrong, "" when nothing
  Bytes Unpack(int block) const;

  std::string path_, secret_;
  int file_ = -1;  // stays the same when a newer pack takes its place on the disk
  Head head_;
  std::vector<std::int64_t> starts_;  // of the blocks
  std::vector<Bytes> shared_;         // unpacked blocks that hold more than one asset
};

// The pack's bytes. The same assets give the same ones.
std::string WriteAssetBundle(const std::string& name, const std::map<std::string, std::string>& assets,
                             std::string_view secret = "");

}  // namespace Vantrel
