// The fixed choices about packs: which folders make packs, in which groups, and which of them the app brings along.
//
// content/settings/AssetConfigPrototype.json is written by people, with patterns for folders. The pack tool fills
// AssetConfigController from it and from the folders that there are (docs/resources.md).
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "build_settings.h"
#include "engine/base/describe.h"
#include "engine/graphics/atlas_file.h"

namespace Vantrel {
using namespace engine;

struct BundleState {  // a folder that makes a pack
  DESCRIBED(BundleState);
  FIELD(std::string, Path);      // the pack's name without ".ab"; in the prototype its last part is a regular expression
  FIELD(bool, InInitialPacket);  // the app brings it along
  FIELD(bool, FromOutside);      // of a public library, which the next three tell
  FIELD(std::string, NameOutside);
  FIELD(std::string, GroupOutside);
  FIELD(std::string, PathOutside);  // in the prototype {0} stands for the last part of the folder
};

struct BundleGroup {
  DESCRIBED(BundleGroup);
  FIELD(std::string, GroupName);
  FIELD(std::string, Version);
  FIELD(int, GroupIndex);
  FIELD(std::vector<BundleState>, Paths);
  FIELD(bool, UpdateWholeAB);

  // `inside`: the group's own packs, otherwise those of libraries.
  std::vector<std::string> GetBundlePaths(bool inside) const;
  std::vector<std::string> GetInInitialPacketPaths(bool inside) const;  // in lower case
  bool IsInInitialPacket(std::string_view pack) const;                  // by its name with ".ab"
  std::vector<BundleState> GetOutsideBundles() const;
  std::vector<BundleState> GetInInitialPacketOutsideBundles() const;
  const BundleState* GetBundleByPathOutside(std::string_view pack) const;
};

struct AssetConfigController {
  DESCRIBED(AssetConfigController);
  FIELD(std::string, RootVersion, "v1_0_0");
  FIELD(std::string, VersionCode, "1");  // the newest version file on the server is "Version.1.txt"
  FIELD(bool, UseAssetBundle);           // the game loads from packs; false in a run from loose assets
  FIELD(bool, CopyBundleToDownloadPath);
  FIELD(bool, ResPubLibraryUseAssetBundle, true);
  FIELD(std::vector<BundleGroup>, Groups);
  FIELD(std::vector<std::string>, ActivityResPaths);  // of live events: they come from elsewhere
  FIELD_WITH(NotStored, std::string, EnhancedEncryptionSecret, BuildSettings::kPackSecret);

  static AssetConfigController& Instance();  // of the app; as new when it has none
  static void ReadAnew();                    // another run may have other assets
  bool LocalMode() const { return CopyBundleToDownloadPath; }
  bool BundleMode() const { return !CopyBundleToDownloadPath || UseAssetBundle; }
  bool IsPathsNoRepetition() const;
};

struct AssetConfigPrototype {
  DESCRIBED(AssetConfigPrototype);
  FIELD(std::string, RootVersion, "v1_0_0");
  FIELD(std::string, VersionCode, "1");
  FIELD(std::vector<BundleGroup>, Groups);
  FIELD(std::vector<std::string>, ActivityResPaths);

  // Fills the groups with the folders below `exported` that match. Those of libraries stay as they are, unless they are included.
  void Modify(AssetConfigController& config, const std::string& exported, bool includeOutside = false) const;
};

// Where each atlas lies, in full size and in a small one for weak devices.
struct AtlasPathNode {
  DESCRIBED(AtlasPathNode);
  FIELD(std::string, AtlasName);
  FIELD(std::string, HdPath);  // as ResourcesManager takes it
  FIELD(std::string, SdPath);
};
struct AtlasConfigController {
  DESCRIBED(AtlasConfigController);
  FIELD(std::vector<AtlasPathNode>, AtlasPathNodeList);

  static AtlasConfigController& Instance();
  const AtlasPathNode* GetAtlasPath(std::string_view atlasName) const;  // with or without a folder in front; nullptr: there is none
  void ParseAtlasPath(const AtlasIndex& atlases);  // that the build has made
};

}  // namespace Vantrel
