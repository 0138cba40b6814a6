#pragma once

#include <map>
#include <optional>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/assets/bundle.h"
#include "engine/core/delegate.h"
#include "engine/core/task.h"
#include "engine/core/text.h"
#include "framework/asset/asset_context.h"
#include "framework/asset/asset_manifest.h"
#include "framework/asset/asset_provider.h"

namespace zarn::Moxa::Asset {

enum class AssetLoadFailedReason : int32_t { NotFound = 0, InvalidAssetBundle = 1, AssetNotInBundle = 2 };

// Finds the bundle of a reference path, in the patches first, opens it after those it depends on, and
// gives out its assets. What it opens stays open while somebody holds it.
class AssetBundleProvider : public Object {
 public:
  explicit AssetBundleProvider(std::string writableRoot);
  ~AssetBundleProvider() override;

  // Of an asynchronous load that several wait for, `retainer` is only the first holder.
  Delegate<void(std::string refPath, std::string assetName, Ptr<Object> retainer, AssetLoadFailedReason reason)>
      OnAssetLoadFailed;

  Task<> InitAsync();  // reads the manifest

  // Null when there is no such asset; then it is reported if `logType` says so.
  Ptr<NamedObject> LoadAsset(const Type& type, std::string refPath, std::string assetName, Ptr<Object> retainer,
                             AssetLogType logType);
  Task<Ptr<NamedObject>> LoadAssetAsync(const Type& type, std::string refPath, std::string assetName, Ptr<Object> retainer,
                                        AssetLogType logType);
  const std::string* GetRefPath(Guid guid) const { return manifest ? manifest->GetRefPath(guid) : nullptr; }
  // A file that is no bundle, by its path with the ending.
  std::string FindRawFile(const std::string& path) const;  // the path itself when there is none
  std::optional<std::string> LoadRawBytes(const std::string& path, AssetLogType logType);

  void RetainAsset(const Ptr<NamedObject>& asset, const Ptr<Object>& retainer) {
    contexts.Retain(contexts.Get(asset), retainer);
  }
  void ReleaseAsset(const Ptr<NamedObject>& asset, const Ptr<Object>& retainer) {
    contexts.Release(contexts.Get(asset), retainer);
  }
  void RetainAsset(const std::string& refPath, const Ptr<Object>& retainer) {
    contexts.Retain(contexts.Get(ToLower(refPath)), retainer);
  }
  void ReleaseAsset(const std::string& refPath, const Ptr<Object>& retainer) {
    contexts.Release(contexts.Get(ToLower(refPath)), retainer);
  }
  void ReleaseRetainer(const Ptr<Object>& retainer) { contexts.ReleaseRetainer(retainer); }
  void CollectAssets() { contexts.Collect(); }
  void ReleaseAllAssets();

  const std::string& PatchRoot() const { return patchRoot; }
  const std::string& DlcRoot() const { return dlcRoot; }
  bool HasPatches() const;     // that count
  bool IsPatchLocked() const;  // then patches don't count
  void SetIsPatchLocked(bool locked);

 private:
  struct Location {
    std::string file;
    std::string bundlePath;
  };
  // An asynchronous load that several may wait for.
  struct Operation : Object {
    std::vector<Ptr<Object>> retainers;
    TaskSource<Ptr<AssetContext>> done;
  };

  std::optional<std::string> GetResolvedPath(std::string_view refPath) const;
  std::optional<Location> DeduceAssetPath(const std::string& refPath, bool appendExt) const;
  std::vector<std::string> GetDependencies(const Location& location) const;
  bool GoOnWithout(const std::string& refPath, const std::string& file, bool isOpen);
  void ReportMiss(const std::string& refPath, const std::string& assetName, const Ptr<Object>& retainer,
                  AssetLoadFailedReason reason, AssetLogType logType);
  Ptr<NamedObject> Take(const Ptr<AssetContext>& context, const Type& type, const std::string& refPath,
                        const std::string& assetName, const Ptr<Object>& retainer, AssetLogType logType);

  std::optional<Location> Locate(const std::string& refPath, const Ptr<Object>& retainer, AssetLogType logType);
  Ptr<AssetContext> LoadBundle(const std::string& refPath, const Ptr<Object>& retainer, AssetLogType logType,
                               std::vector<std::string>& opening);
  Ptr<AssetContext> AddContext(const std::string& refPath, const Ref<AssetBundle>& bundle,
                               const std::vector<std::string>& dependencies);
  Ref<Operation> LoadBundleAsync(const std::string& refPath, const Ptr<Object>& retainer, AssetLogType logType,
                                 std::vector<std::string> opening);
  Task<Ptr<AssetContext>> OpenAsync(Ref<AssetBundleProvider> self, std::string refPath, Ref<Operation> operation,
                                    AssetLogType logType, std::vector<std::string> opening);

  const std::string packageBundles, patchRoot, patchBundles, dlcRoot, patchLock;
  bool isLocked = false;  // where the lock can't be written
  std::optional<AssetManifest> manifest;
  AssetContextDataBase contexts;
  std::unordered_set<std::string> missing;                         // reference paths without a file, or a whole one
  std::unordered_map<std::string, Ref<Operation>> operations;      // by reference path
  std::unordered_map<std::string, Ref<BundleRequest>> requests;    // bundles being opened, by file
};

}  // namespace zarn::Moxa::Asset
