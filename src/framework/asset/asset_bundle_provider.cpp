/*
 * Finds bundles by path, opens them together with what they depend on and records who retains
 * them. A file in the patch folder goes before the packaged one; if a patch turns out bad, all
 * patches are locked and the packaged file is tried. LoadAsset does this within the call, while
 * LoadAssetAsync shares one Operation per path among its callers. Both get their context from
 * AddContext and their asset from Take. InitAsync has to come first, because dependencies are
 * known only from the manifest.
 */
#include "framework/asset/asset_bundle_provider.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "engine/core/damaged_files.h"
#include "engine/core/lz4.h"
#include "engine/core/main_loop.h"
#include "engine/core/text.h"
#include "engine/core/type.h"
#include "framework/asset/asset_hooks.h"
#include "framework/asset/asset_manager.h"
#include "framework/asset/asset_provider.h"
#include "framework/debug/log_tool.h"
#include "framework/native/host_files.h"
#include "framework/patch/folder_install.h"

namespace zarn::Moxa::Asset {

namespace fs = std::filesystem;
using Debug::LogTool;

AssetBundleProvider::AssetBundleProvider(std::string writableRoot)
    : packageBundles(Native::HostFolders::package + "/AssetBundle"),
      patchRoot(writableRoot + "/Patch"),
      patchBundles(patchRoot + "/AssetBundle"),
      dlcRoot(patchRoot + "/dlc"),
      patchLock(writableRoot + "/Patch.lock") {
  AssetBundle::UnloadAll(true);
  try {
    FolderInstall::Finish(patchRoot);
    fs::create_directories(patchBundles);
    fs::create_directories(dlcRoot + "/AssetBundle");
  } catch (const std::exception&) {  // there are no patches, and can be none
    LogTool::LogException("Asset", std::current_exception());
  }
}

AssetBundleProvider::~AssetBundleProvider() { contexts.ReleaseAll(); }

Task<> AssetBundleProvider::InitAsync() {
  const Ref<AssetBundleProvider> self(this);
  // A second round comes only after a patched manifest has failed: the patches are locked by then,
  // so the packaged one is found. If that fails too, the error goes to the caller.
  while (!self->manifest) {
    const std::optional<Location> location = self->DeduceAssetPath("manifest", false);
    if (!location) throw IoError("There is no manifest in " + self->packageBundles);
    try {
      // The worker gets its own copy of the path. A file that can't be read is handed on as empty
      // data.
      AssetManifest read = co_await MainLoop::RunOnWorker(
          [file = location->file] { return AssetManifest(DecompressLz4(Native::IO::ReadAllBytes(file).value_or(""))); });
      self->manifest = std::move(read);
    } catch (const CancelledError&) {
      // Cancelling says nothing about the file, so it must not reach the handler below, which
      // could lock the patches.
      throw;
    } catch (const Error& error) {
      if (!self->GoOnWithout("manifest", location->file, false)) throw IoError(location->file + ": " + error.what());
    }
  }
}

bool AssetBundleProvider::HasPatches() const {
  std::error_code none;
  // With the error code, a folder that can't be opened gives the end iterator and counts as empty
  // instead of throwing.
  return !IsPatchLocked() && fs::directory_iterator(patchBundles, none) != fs::directory_iterator();
}
bool AssetBundleProvider::IsPatchLocked() const { return isLocked || fs::exists(patchLock); }
// The file counts by its existence alone and keeps the lock beyond the life of this object. The
// flag holds the lock here even if the file could not be written.
void AssetBundleProvider::SetIsPatchLocked(bool locked) {
  isLocked = locked;
  isContentNew = true;
  if (locked) std::ofstream(patchLock, std::ios::trunc);
  else fs::remove(patchLock);
}

namespace {

// Of the file, so that another try would meet it again. Memory and open files may be free by then.
bool IsLastingError() {
  // Throws the current exception again to learn its type, so it may be called only while one is
  // being handled. The first handler that matches wins, which is why IoError stands before Error.
  try {
    throw;
  } catch (const IoError&) {
    return false;
  } catch (const Error&) {
    return true;
  } catch (...) {
    return false;
  }
}

}  // namespace

// After an error while reading: whether the packaged file can take the place of this one. Then no patch counts any
// more, since they belong together. A packaged one that could be opened is whole, but has a mistake in it: it is left
// out from now on.
bool AssetBundleProvider::GoOnWithout(const std::string& refPath, const std::string& file, bool isOpen) {
  // The bundle did open, and the cause may pass. Nothing is locked or left out, so a later load
  // tries the same file again.
  if (isOpen && !IsLastingError()) {
    LogTool::LogError("AssetTracking", file + "\n " + DescribeCurrentError());
    return false;
  }
  const bool isPatch = file.starts_with(patchBundles);
  // From here on DeduceAssetPath skips the patch folder. The answer is true only for a patch, so a
  // caller that tries again comes to the packaged file and can't go round for ever.
  if (isPatch) SetIsPatchLocked(true);
  if (isPatch || !isOpen) DamagedFiles::Report(file, DescribeCurrentError());
  else {
    LogTool::LogError("AssetTracking", file + "\n " + DescribeCurrentError());
    missing.insert(refPath);
  }
  return isPatch;
}

std::optional<std::string> AssetBundleProvider::GetResolvedPath(std::string_view refPath) const {
  // Until the manifest is read nothing resolves, and DeduceAssetPath takes the path as it was
  // given. The manifest itself is found that way.
  if (!manifest) return std::nullopt;
  for (const std::string& candidate : IAssetProvider::GetCandidatePaths(std::string(refPath), "")) {
    if (const std::string* path = manifest->GetLowerCase(candidate)) return *path;
  }
  return std::nullopt;
}

std::optional<AssetBundleProvider::Location> AssetBundleProvider::DeduceAssetPath(const std::string& refPath,
                                                                                  bool appendExt) const {
  const std::string resolved = GetResolvedPath(refPath).value_or(refPath);
  const std::string name = "/" + resolved + (appendExt ? IAssetProvider::AB_EXT : "");
  if (Native::IO::Exists(patchBundles + name) && !IsPatchLocked()) return Location{patchBundles + name, resolved};
  if (Native::IO::Exists(packageBundles + name)) return Location{packageBundles + name, resolved};
  return std::nullopt;
}

std::vector<std::string> AssetBundleProvider::GetDependencies(const Location& location) const {
  // The key is the resolved path without folder and extension, not the file.
  const auto* dependencies = manifest ? manifest->GetDependencies(location.bundlePath) : nullptr;
  return dependencies == nullptr ? std::vector<std::string>() : *dependencies;
}

void AssetBundleProvider::ReportMiss(const std::string& refPath, const std::string& assetName, const Ptr<Object>& retainer,
                                     AssetLoadFailedReason reason, AssetLogType logType) {
  if (logType != AssetLogType::None) OnAssetLoadFailed(refPath, assetName, retainer, reason);
}

Ptr<NamedObject> AssetBundleProvider::Take(const Ptr<AssetContext>& context, const Type& type, const std::string& refPath,
                                           const std::string& assetName, const Ptr<Object>& retainer, AssetLogType logType) {
  if (!context) return nullptr;
  const Ptr<NamedObject> asset = context->Find(assetName, type);
  // A context is retained here only if it has the asset; asking for a wrong name adds no hold.
  if (asset) contexts.Retain(context, retainer);
  else ReportMiss(refPath, assetName, retainer, AssetLoadFailedReason::AssetNotInBundle, logType);
  return asset;
}

Ptr<NamedObject> AssetBundleProvider::LoadAsset(const Type& type, std::string refPath, std::string assetName,
                                                Ptr<Object> retainer, AssetLogType logType) {
  if (refPath.empty()) return nullptr;
  refPath = ToLower(refPath);
  std::vector<std::string> opening;
  AssetManagerBase::StartSyncLoading();
  const Ptr<NamedObject> asset =
      Take(LoadBundle(refPath, retainer, logType, opening), type, refPath, assetName, retainer, logType);
  AssetManagerBase::EndSyncLoading();
  return asset;
}

// Where the bundle lies. Nothing when there is none: then nobody looks for it again.
std::optional<AssetBundleProvider::Location> AssetBundleProvider::Locate(const std::string& refPath,
                                                                         const Ptr<Object>& retainer, AssetLogType logType) {
  std::optional<Location> location;
  if (!missing.contains(refPath)) location = DeduceAssetPath(refPath, true);
  if (location) return location;
  // True only for the first miss of a path. If the manifest knows that path, its file ought to be
  // in the package, and Found is raised once, until ReleaseAllAssets empties the list.
  const bool isNew = missing.insert(refPath).second;
  if (const std::optional<std::string> known = GetResolvedPath(refPath); known && isNew) {
    DamagedFiles::Found.Raise(packageBundles + "/" + *known + IAssetProvider::AB_EXT);
  }
  ReportMiss(refPath, "", retainer, AssetLoadFailedReason::NotFound, logType);
  return std::nullopt;
}

Ptr<AssetContext> AssetBundleProvider::LoadBundle(const std::string& refPath, const Ptr<Object>& retainer,
                                                  AssetLogType logType, std::vector<std::string>& opening) {
  if (const Ptr<AssetContext> open = contexts.Get(refPath)) return open;
  const std::optional<Location> location = Locate(refPath, retainer, logType);
  if (!location) return nullptr;
  // `opening` is the chain from the outermost bundle down to this one. If a needs b and c, and
  // both need d, the chain is {a, c} when d comes up again, which is no circle.
  if (std::ranges::find(opening, location->bundlePath) != opening.end()) {
    LogTool::LogError(
        "Asset", "\"" + location->bundlePath + "\" circle reference detected. unordered stack:\n " + Join(opening, "\n"));
    return nullptr;
  }
  opening.push_back(location->bundlePath);
  const std::vector<std::string> dependencies = GetDependencies(*location);
  // The results are not looked at: a bundle is opened even if one of its dependencies failed. They
  // have no retainer yet, since AddContext gives them one.
  for (const std::string& dependency : dependencies) LoadBundle(dependency, nullptr, logType, opening);
  opening.pop_back();
  bool isOpen = false;
  try {
    // An async load may be busy with the same file. Its bundle is used then, instead of opening
    // the file twice.
    const auto pending = requests.find(location->file);
    const Ref<AssetBundle> bundle =
        pending != requests.end() ? pending->second->Bundle() : AssetBundle::Open(location->file);
    // Tells GoOnWithout whether opening failed or only what came after it.
    isOpen = true;
    return AddContext(refPath, bundle, dependencies);
  } catch (...) {
    // The chain was popped before, so the second try doesn't take this bundle for a circle.
    // Dependencies that are open by now are found in `contexts`.
    return GoOnWithout(refPath, location->file, isOpen) ? LoadBundle(refPath, retainer, logType, opening) : nullptr;
  }
}

// The bundle's main asset holds what the bundle depends on.
Ptr<AssetContext> AssetBundleProvider::AddContext(const std::string& refPath, const Ref<AssetBundle>& bundle,
                                                  const std::vector<std::string>& dependencies) {
  // Another load may have added the path in the meantime; there must be one context for it.
  if (const Ptr<AssetContext> open = contexts.Get(refPath)) return open;
  bundle->StandFor(refPath);
  std::vector<Ptr<NamedObject>> assets;
  try {
    assets = bundle->LoadAll();
  } catch (...) {
    // Nothing else holds on to this bundle yet, so it is unloaded before the error goes on and the
    // packaged file is opened in its place.
    bundle->Unload(true);
    throw;
  }
  if (assets.empty()) {
    bundle->Unload(true);
    return nullptr;
  }
  const auto context = MakeRef<AssetContext>(refPath, bundle, assets);
  contexts.Add(context);
  // Works only for dependencies that are open already, so both loads deal with them before they
  // come here.
  for (const std::string& dependency : dependencies) contexts.Retain(contexts.Get(dependency), assets.front());
  return context;
}

Task<Ptr<NamedObject>> AssetBundleProvider::LoadAssetAsync(const Type& type, std::string refPath, std::string assetName,
                                                           Ptr<Object> retainer, AssetLogType logType) {
  // Keeps the provider alive while the coroutine waits.
  const Ref<AssetBundleProvider> self(this);
  if (refPath.empty()) co_return nullptr;
  refPath = ToLower(refPath);
  Ptr<AssetContext> context = contexts.Get(refPath);
  if (!context) {
    const Ref<Operation> operation = LoadBundleAsync(refPath, retainer, logType, {});
    context = co_await operation->done.GetTask();
  }
  co_return self->Take(context, type, refPath, assetName, retainer, logType);
}

Ref<AssetBundleProvider::Operation> AssetBundleProvider::LoadBundleAsync(const std::string& refPath,
                                                                         const Ptr<Object>& retainer, AssetLogType logType,
                                                                         std::vector<std::string> opening) {
  Ref<Operation>& entry = operations[refPath];
  if (entry) {
    // Joins the load that is under way; the callback below retains the context for everyone on
    // this list.
    if (retainer) entry->retainers.push_back(retainer);
    return entry;
  }
  // The entry is set before the load starts, so that further calls for the path join it. After
  // that only `operation` is used, because the callback erases the entry and would leave the
  // reference dangling.
  const Ref<Operation> operation = entry = MakeRef<Operation>();
  if (retainer) operation->retainers.push_back(retainer);
  OpenAsync(Ref<AssetBundleProvider>(this), refPath, operation, logType, std::move(opening))
      .Then([self = Ref<AssetBundleProvider>(this), refPath, operation](const Task<Ptr<AssetContext>>& task) {
        const auto entry = self->operations.find(refPath);  // a newer load of the path may have taken the place
        if (entry != self->operations.end() && entry->second == operation) self->operations.erase(entry);
        if (task.Error()) LogTool::LogException("Asset", task.Error());
        if (operation->done.IsCompleted()) return;  // everything was released meanwhile
        // A load that failed or was cancelled still completes the operation, with null, or its
        // callers would wait for ever.
        const Ptr<AssetContext> context = task.IsDone() ? task.Result() : nullptr;
        // Retains come before the result, so the context is held when the waiting callers go on.
        for (const Ptr<Object>& retainer : operation->retainers) self->contexts.Retain(context, retainer);
        operation->done.SetResult(context);
      });
  return operation;
}

Task<Ptr<AssetContext>> AssetBundleProvider::OpenAsync(Ref<AssetBundleProvider> self, std::string refPath,
                                                       Ref<Operation> operation, AssetLogType logType,
                                                       std::vector<std::string> opening) {
  if (const Ptr<AssetContext> open = self->contexts.Get(refPath)) co_return open;
  const Ptr<Object> holder = operation->retainers.empty() ? nullptr : operation->retainers.front();
  const std::optional<Location> location = self->Locate(refPath, holder, logType);
  if (!location) co_return nullptr;
  opening.push_back(refPath);
  const std::vector<std::string> dependencies = self->GetDependencies(*location);
  std::vector<Ref<Operation>> loads;
  for (const std::string& dependency : dependencies) {
    // A circle has to be caught before waiting: two operations that wait for each other would
    // never end. Each load gets its own copy of the chain, so branches don't disturb one another.
    if (std::ranges::find(opening, dependency) != opening.end()) {
      LogTool::LogError("Asset",
                        "\"" + dependency + "\" circle reference detected. unordered stack:\n " + Join(opening, "\n"));
    } else if (const Ptr<AssetContext> open = self->contexts.Get(dependency)) {
      // The operation holds the dependency while the others are still loading, as no asset of this
      // bundle can do so yet.
      self->contexts.Retain(open, operation);
    } else {
      loads.push_back(self->LoadBundleAsync(dependency, operation, logType, opening));
    }
  }
  // All loads were started above and run side by side; this only waits for the slowest.
  for (const Ref<Operation>& load : loads) co_await load->done.GetTask();
  if (operation->done.IsCompleted()) co_return nullptr;  // everything was released meanwhile
  // A synchronous load may have opened the bundle during the wait.
  if (const Ptr<AssetContext> open = self->contexts.Get(refPath)) co_return open;

  // LoadBundle looks here too, so that it can take over a file that is being opened.
  Ref<BundleRequest>& entry = self->requests[location->file];
  if (!entry) entry = MakeRef<BundleRequest>(location->file, 0);
  const Ref<BundleRequest> request = entry;
  // The deleter runs even for a null pointer, and on every way out, errors included. After a
  // failed patch it runs when the second try is over; that one has another file and so another
  // entry.
  const std::shared_ptr<void> end(nullptr, [self, file = location->file](void*) { self->requests.erase(file); });
  Ref<AssetBundle> bundle;
  Ptr<AssetContext> context;
  bool isOpen = false, isReplaced = false;
  try {
    bundle = co_await request->Opened();
    isOpen = true;
    // Looks again after the wait, since a synchronous load may have made a context from this very
    // request.
    if (const Ptr<AssetContext> open = self->contexts.Get(refPath)) co_return open;
    // The waiting is done here, because AddContext calls LoadAll and can't wait without blocking.
    co_await bundle->LoadAllAsync();
    context = self->AddContext(refPath, bundle, dependencies);
  } catch (const CancelledError&) {
    throw;
  } catch (const std::exception&) {
    // Such an error may come from the release itself, so it must not lock patches or mark the path
    // as missing.
    if (operation->done.IsCompleted()) co_return nullptr;  // everything was released meanwhile
    // Has to be called inside the handler, since it looks at the current exception.
    isReplaced = self->GoOnWithout(refPath, location->file, isOpen);
    if (bundle) bundle->Unload(true);
  }
  // By now the main asset of a successful bundle holds the dependencies, so the operation can let
  // go. Done before AddContext, this could leave them without a holder.
  for (const std::string& dependency : dependencies) self->contexts.Release(self->contexts.Get(dependency), operation);
  if (!isReplaced) co_return context;
  // The second try puts the path on the chain again itself.
  opening.pop_back();
  co_return co_await OpenAsync(self, refPath, operation, logType, std::move(opening));
}

std::optional<std::string> AssetBundleProvider::LoadRawBytes(const std::string& path, AssetLogType logType) {
  std::optional<std::string> bytes;
  try {
    // Raw files have no bundle extension, but patches go first here as well. An error while
    // reading is logged and not reported as a miss.
    if (const std::optional<Location> location = DeduceAssetPath(path, false))
      bytes = Native::IO::ReadAllBytes(location->file);
  } catch (...) {
    LogTool::LogException("Asset", std::current_exception());
    return std::nullopt;
  }
  if (!bytes) ReportMiss(path, "", nullptr, AssetLoadFailedReason::NotFound, logType);
  return bytes;
}

std::string AssetBundleProvider::FindRawFile(const std::string& path) const {
  const std::optional<Location> location = DeduceAssetPath(path, false);
  // Without a file of ours the path goes back unchanged.
  return location ? location->file : path;
}

void AssetBundleProvider::ReleaseAllAssets() {
  // Paths that were given up may be tried again after this.
  missing.clear();
  contexts.ReleaseAll();
  // The map is emptied before anyone is woken, since callers that go on may start new loads in it.
  // The operations complete before the requests are cancelled, so that OpenAsync and its callback
  // see that they are over and don't set a second result.
  for (const auto& [path, operation] : std::exchange(operations, {})) operation->done.TrySetResult(nullptr);
  for (const auto& [file, request] : std::exchange(requests, {})) request->Cancel();
  AssetBundle::UnloadAll(true);
}

}  // namespace zarn::Moxa::Asset
