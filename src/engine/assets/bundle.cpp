#include "engine/assets/bundle.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <unordered_map>

#include "engine/assets/asset_kind.h"
#include "engine/assets/bundle_format.h"
#include "engine/core/frame_time.h"
#include "engine/core/hash.h"
#include "engine/core/main_loop.h"
#include "engine/core/wait.h"

namespace zarn {

namespace {

struct Store {
  // The last one opened of a path counts.
  std::unordered_map<std::string, Ref<AssetBundle>, TextHashIgnoreCase, TextEqualIgnoreCase> open;
  std::vector<Own<NamedObject>> leftOver;  // of bundles that were closed without their objects
};
Store& Bundles() {
  static auto* store = new Store;
  return *store;
}

class File {
 public:
  explicit File(const std::string& name) : name(name), descriptor(open(name.c_str(), O_RDONLY | O_CLOEXEC)) {
    if (descriptor < 0) Fail();
  }
  ~File() { close(descriptor); }

  void Read(char* to, size_t size, uint64_t offset) const {
    while (size > 0) {
      const ssize_t got = pread(descriptor, to, size, static_cast<off_t>(offset));
      if (got < 0 && errno == EINTR) continue;
      if (got < 0) Fail();
      if (got == 0) throw BundleError(name + " ends too early");
      to += got;
      size -= static_cast<size_t>(got);
      offset += static_cast<uint64_t>(got);
    }
  }
  uint64_t Size() const {
    struct stat status;
    if (fstat(descriptor, &status) != 0) Fail();
    return static_cast<uint64_t>(status.st_size);
  }

 private:
  [[noreturn]] void Fail() const { throw IoError(name + ": " + std::strerror(errno)); }

  const std::string& name;
  const int descriptor;
};

std::string ReadBundleBytes(const std::string& name, uint64_t offset) {
  const File file(name);
  const uint64_t end = file.Size();
  // Most files are one bundle, and read at once.
  std::string bytes(offset == 0 ? end : BundleContent::headSize, '\0');
  file.Read(bytes.data(), bytes.size(), offset);
  const size_t size = BundleContent::SizeOf(bytes), done = bytes.size();
  if (offset + size > end) throw BundleError(name + " ends too early");
  bytes.resize(size);
  if (size > done) file.Read(bytes.data() + done, size - done, offset + done);
  return bytes;
}

}  // namespace

AssetBundle::AssetBundle(std::string bytes)
    : bytes(std::move(bytes)), content(BundleContent::Read(this->bytes)), path(content.path) {}

Ref<AssetBundle> AssetBundle::Read(std::string bytes) {
  const Ref<AssetBundle> bundle(new AssetBundle(std::move(bytes)));
  Bundles().open[bundle->path] = bundle;
  return bundle;
}

Ref<AssetBundle> AssetBundle::Open(const std::string& file, uint64_t offset) { return Read(ReadBundleBytes(file, offset)); }

void AssetBundle::StandFor(const std::string& refPath) {
  if (EqualsIgnoreCase(path, refPath)) return;
  const Ref<AssetBundle> keep(this);
  Close();
  path = refPath;
  Bundles().open[path] = keep;
}

void AssetBundle::Close() {
  const auto found = Bundles().open.find(path);
  if (found != Bundles().open.end() && found->second == Ptr<AssetBundle>(this)) Bundles().open.erase(found);
}

bool AssetBundle::LoadNext() {
  if (isLoading) throw BundleError(path + " refers to itself");
  if (isLoaded) return false;
  isLoading = true;
  bool isFine = false;
  const std::shared_ptr<void> end(nullptr, [&](void*) {
    isLoading = false;
    if (isFine) return;
    objects.clear();
    next = 0;
  });
  if (next < content.entries.size()) {
    const BundleContent::Entry& entry = content.entries[next];
    const AssetKind* kind = AssetKind::Find(entry.kind);
    if (kind == nullptr) throw BundleError(path + " holds an asset of an unknown kind: " + entry.kind);
    DataReader reader(path);
    reader.findAsset = &FindAsset;
    AssetSource source{entry.name, entry.bytes, reader};
    Own<NamedObject> object = kind->read(source);
    reader.ThrowProblems();
    if (object) objects.push_back(std::move(object));
    ++next;
  }
  isFine = true;
  if (next < content.entries.size()) return true;
  isLoaded = true;
  content = {};
  std::string().swap(bytes);  // = {} would keep the memory
  return false;
}

std::vector<Ptr<NamedObject>> AssetBundle::LoadAll() {
  while (LoadNext()) {
  }
  return {objects.begin(), objects.end()};
}

Task<std::vector<Ptr<NamedObject>>> AssetBundle::LoadAllAsync() {
  const Ref<AssetBundle> self(this);
  constexpr double share = 0.004;  // seconds of a frame
  double end = FrameTime::RealTime() + share;
  while (self->LoadNext()) {
    if (FrameTime::RealTime() < end) continue;
    co_await WaitNextFrame();
    if (!self) throw CancelledError("a bundle was closed while its assets were loading");
    end = FrameTime::RealTime() + share;
  }
  co_return self->LoadAll();
}

void AssetBundle::Unload(bool destroyObjects) {
  const Ref<AssetBundle> keep(this);
  std::vector<Own<NamedObject>> ended = std::move(objects);
  if (!destroyObjects) std::ranges::move(ended, std::back_inserter(Bundles().leftOver));
  Close();
  End();
}

void AssetBundle::UnloadAll(bool destroyObjects) {
  while (!Bundles().open.empty()) Bundles().open.begin()->second->Unload(destroyObjects);
  if (destroyObjects) Bundles().leftOver.clear();
}

void AssetBundle::UnloadUnused() {
  std::erase_if(Bundles().leftOver, [](const Own<NamedObject>& object) { return !object->IsShared(); });
}

size_t AssetBundle::OpenCount() { return Bundles().open.size(); }

Any AssetBundle::FindAsset(std::string_view wantedPath, const Type& wanted) {
  auto bundle = Bundles().open.find(wantedPath);
  std::string_view name;
  if (bundle == Bundles().open.end()) {
    const size_t dot = wantedPath.find('.', wantedPath.rfind('/') + 1);
    if (dot == std::string_view::npos) return {};
    name = wantedPath.substr(dot + 1);
    bundle = Bundles().open.find(wantedPath.substr(0, dot));
    if (bundle == Bundles().open.end()) return {};
  }
  for (const Ptr<NamedObject>& object : bundle->second->LoadAll()) {
    const bool isCalled = name.empty() || EqualsIgnoreCase(object->name(), name);
    const Type* type = TypeOf(*object);
    if (isCalled && type != nullptr && type->Is(wanted)) return object;
  }
  return {};
}

BundleRequest::BundleRequest(std::string file, uint64_t offset) : file(std::move(file)), offset(offset) {
  MainLoop::RunOnWorker([file = this->file, offset] {
    return ReadBundleBytes(file, offset);
  }).Then([self = Ref<BundleRequest>(this)](const Task<std::string>& bytes) {
    if (self->IsDone()) return;
    try {
      self->done.SetResult(AssetBundle::Read(bytes.Result()));
    } catch (...) {
      self->done.SetError(std::current_exception());
    }
  });
}

Ref<AssetBundle> BundleRequest::Bundle() {
  if (!IsDone()) {
    try {
      done.SetResult(AssetBundle::Open(file, offset));
    } catch (...) {
      done.SetError(std::current_exception());
    }
  }
  return done.GetTask().Result();
}

}  // namespace zarn
