#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/bundle_format.h"
#include "engine/core/any.h"
#include "engine/core/task.h"
#include "engine/scene/named_object.h"

namespace zarn {

// An open file of assets. Assets refer to those of other bundles by path, so whoever opens one opens
// those that it depends on first.
class AssetBundle : public Object {
 public:
  // The bundle may begin anywhere in the file. Throws IoError and BundleError.
  static Ref<AssetBundle> Open(const std::string& file, uint64_t offset = 0);
  static Ref<AssetBundle> Read(std::string bytes);

  const std::string& Path() const { return path; }
  // Assets of others refer to it by `refPath` from now on: it may be the variant of that path for this language.
  void StandFor(const std::string& refPath);

  // Makes all of its objects, at the first call, in the order of the file: the main asset is the first.
  // Throws DataError or BundleError when one can't be made; then there are none.
  std::vector<Ptr<NamedObject>> LoadAll();
  // Over as many frames as it takes without holding one up. Whoever can't wait may call LoadAll meanwhile.
  Task<std::vector<Ptr<NamedObject>>> LoadAllAsync();

  // Closes it. Its objects end with it, or live on as long as somebody holds them.
  void Unload(bool destroyObjects);
  static void UnloadAll(bool destroyObjects);
  // Ends objects of closed bundles that nobody holds any more.
  static void UnloadUnused();

  static size_t OpenCount();
  // What a path in authored data stands for: the main asset of an open bundle, or with "Path.Name" another
  // one of it. None when there is no such asset of that type.
  static Any FindAsset(std::string_view path, const Type& wanted);

 private:
  explicit AssetBundle(std::string bytes);
  void Close();
  bool LoadNext();  // false when all are there

  std::string bytes;  // both until it is loaded
  BundleContent content;
  std::string path;
  std::vector<Own<NamedObject>> objects;
  size_t next = 0;  // of the entries
  bool isLoaded = false;
  bool isLoading = false;
};

// A bundle that is being opened by a worker.
class BundleRequest : public Object {
 public:
  BundleRequest(std::string file, uint64_t offset);

  bool IsDone() const { return done.IsCompleted(); }
  // Whoever can't wait opens it here and now. Throws what went wrong, in both ways.
  Ref<AssetBundle> Bundle();
  Task<Ref<AssetBundle>> Opened() const { return done.GetTask(); }
  void Cancel() { done.TrySetCancelled(); }  // then nothing is opened any more

 private:
  const std::string file;
  const uint64_t offset;
  TaskSource<Ref<AssetBundle>> done;
};

}  // namespace zarn
