/*
 * Loads assets for the game through one bundle provider, and at the start brings the version
 * record and the patches in line with the running app. InitAsync has to set up the provider first,
 * since the constants and the shader index are loaded through it. Loads by path, by GUID or from
 * AssetHelper meet in LoadAssetImpl or its asynchronous twin, which ask the provider. Without a
 * provider, during its setup or after UninitSingleton, they give null. Retainers are passed on to
 * the provider, which keeps the book of holders. The remaining code builds writable paths and
 * reads and writes keyed files.
 */
#include "framework/asset/asset_manager.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <set>

#include "engine/core/data_reader.h"
#include "engine/core/data_writer.h"
#include "engine/core/format.h"
#include "engine/core/type.h"
#include "engine/scene/scene.h"
#include "engine/text/text_style.h"
#include "framework/asset/asset_hooks.h"
#include "framework/asset/keyed_file.h"
#include "framework/asset/unbound_parts.h"
#include "framework/debug/log_tool.h"
#include "framework/format_constants.h"
#include "framework/locale/localization_manager.h"
#include "framework/native/criteria.h"
#include "framework/native/game_files.h"
#include "framework/native/host_files.h"
#include "framework/native/host_info.h"
#include "framework/text_hash.h"

namespace zarn::Moxa::Asset {

namespace fs = std::filesystem;

namespace {

using Clock = std::chrono::steady_clock;
// There is one beginning for all, so pairs of StartSyncLoading and EndSyncLoading can't be nested:
// an inner start would replace the outer one.
Clock::time_point syncLoadingBegan;

// Fields that the record doesn't have are left alone: newer builds may know more.
template <class T> void FillKnown(T& record, const std::string& text, const std::string& name) {
  DataReader reader(name);
  const Json data = Json::Parse(text);
  Json known = Json::Object();
  for (const auto& [key, value] : data.Members())
    if (TypeOf<T>().FindField(key)) known.Set(key, value);
  // A problem is thrown only after the filling, so the record may be partly filled by then; a
  // caller that goes on has to reset it, as ReadVersionInfo does.
  reader.Fill(record, known);
  reader.ThrowProblems();
}

// The part of the last language: every look for an asset asks for it.
class I18nPartCache {
 public:
  // "de" gives "i18n/de/", and no language gives an empty part, so paths can be joined without a
  // check. The reference shows another part once the language changes; the callers below return
  // copies.
  const std::string& Of(const std::string& language) {
    if (language != last) {
      last = language;
      part = language.empty() ? "" : "i18n/" + language + "/";
    }
    return part;
  }

 private:
  std::string last, part;
};
// There are two caches, so that asking for the current and the fallback language in turn doesn't
// rebuild the part each time.
I18nPartCache i18nPartCache, i18nFallbackCache;

// Strings serve as byte buffers here. The copies go by length, so zero bytes survive them both
// ways.
std::string AsText(const Bytes& bytes) { return {bytes.begin(), bytes.end()}; }
Bytes AsBytes(const std::string& text) { return {text.begin(), text.end()}; }
// No value stays no value, which keeps a missing file apart from an empty one.
std::optional<Bytes> AsBytes(const std::optional<std::string>& text) {
  return text ? std::optional(AsBytes(*text)) : std::nullopt;
}

}  // namespace

Task<> AssetManagerBase::InitAsync() {
  const Ref<AssetManagerBase> self(this);
  m_patchCachePath = GetTempWritablePath("PatchCache");
  m_versionPath = GetWritablePath("GameVersionInfo");
  m_patchinfoPath = GetWritablePath("PatchInfoMeta");
  std::error_code failure;  // without it there are no updates
  fs::create_directories(m_patchCachePath, failure);
  if (failure) Debug::LogTool::LogError("Asset", "Can't write to " + m_patchCachePath + ": " + failure.message());
  co_await SetupProvider(self);
  // SetupProvider throws when the manager has ended during its wait, so self is used from here on
  // without another check.
  self->ReadVersionInfo();
  const std::optional<std::string> constants = self->GetString(self->m_gameConstPath);
  if (!constants) throw IoError(self->m_gameConstPath + " is missing");
  // The constants have to be read before the versions are compared, because ClearPatch is among
  // them.
  FillKnown(self->ConstConfig, *constants, self->m_gameConstPath);
  // A constant that isn't set leaves the present choice as it is.
  Criteria::UseMobileUI = self->ConstConfig.UseMobileUI.value_or(Criteria::UseMobileUI);

  const std::string version = Native::HostInfo::appVersion;
  // With ClearPatch set, a record of "1.2" under app "1.3" clears the patches. With no version
  // recorded they are cleared only if HasPatches finds none, so patches that count outlive a lost
  // record. In either case the running version is recorded, and the next start with it skips this
  // block.
  if (self->VersionInfo.AppVersion != version) {
    // Patches of another version go, but not because the record is lost.
    if (self->ConstConfig.ClearPatch && (self->VersionInfo.AppVersion || !self->HasPatches())) {
      self->CleanPatch();
      self->CleanPatchCache();
      // The provider in use has read its manifest before the patches went, so another one has to
      // be set up.
      co_await self->SetupProvider(self);
    }
    self->VersionInfo.AppVersion = version;
    self->SaveVersionInfo();
  }
  // The manager is its own retainer here, so CollectAssets doesn't unload the index while the
  // manager lives.
  self->m_shaderIndex = self->LoadAsset<ShaderIndex>(self->m_shaderIndexPath, self);
  self->SetupRunetext();
  zarn::Scene::source = [](std::string name, std::vector<Own<GameObject>>& objects) -> Task<> {
    // The manager is looked up at each change of scene instead of being captured, as this function
    // is stored outside it and may be called after it has gone.
    const Ref<AssetManagerBase> manager(Instance());
    const Ptr<SceneAsset> scene = co_await manager->LoadAssetAsync<SceneAsset>("Scene/" + name, nullptr);
    // A scene that didn't come because the manager or its provider went away is a cancelled
    // change, not a missing file, and the two are thrown as different errors.
    if (!scene && (!Instance() || !Instance()->m_assetProvider)) throw CancelledError();  // stopped meanwhile
    if (!scene) throw IoError("There is no scene " + name);
    objects = scene->MakeObjects();
  };
  self->Init();
}

Task<> AssetManagerBase::SetupProvider(Ref<AssetManagerBase> self) {
  // The old provider goes before the new one is made, and the new one is stored only once its
  // InitAsync has finished. Loads in between give null instead of meeting a provider without a
  // manifest.
  self->m_assetProvider = nullptr;
  Own<AssetBundleProvider> provider = MakeOwn<AssetBundleProvider>(GetWritablePath(""));
  co_await provider->InitAsync();
  if (!self) throw CancelledError();  // stopped meanwhile
  provider->OnAssetLoadFailed = {self.Get(), &AssetManagerBase::OnAssetLoadFailed};
  self->m_assetProvider = std::move(provider);
  // The flag is cleared even if nobody has set forgetContent, so one change of content is told at
  // most once. This comes after the new provider is in place, so whatever is fetched again comes
  // from it.
  if (std::exchange(isContentNew, false) && forgetContent) forgetContent();
}

// Materials name shaders, and rich texts fonts and sprites, without knowing of bundles.
void AssetManagerBase::SetupRunetext() {
  // The text that asks becomes the retainer, so its fonts and sprites are held for as long as it
  // lives.
  TextResources::load = [](const std::string& path, const Type& wanted, Ptr<Object> text) -> Any {
    return LoadAssetForRunetext(wanted, path, text);
  };
  Shader::findOther = [](const std::string& name) { return Ref<Shader>(FindShader(name)); };
}

// Each is told once. Whoever only tries asks without warnings.
void AssetManagerBase::OnAssetLoadFailed(std::string refPath, std::string assetName, Ptr<Object>, AssetLoadFailedReason) {
  static std::set<std::string> told;
  // A miss of "gold" in "UI/Icons" is told as "UI/Icons/gold", while a miss without an asset name
  // is told by the path alone.
  const std::string name = refPath + (assetName.empty() ? "" : "/" + assetName);
  // The name is put in the set only while warnings are enabled, so a miss that went by in silence
  // can still be told later.
  if (EnableOnAssetLoadFailedWarning && told.insert(name).second)
    Debug::LogTool::LogWarning("Asset", "there is no asset: '" + name + "'");
}

// Whatever can't be read counts as no record; then patches stay.
void AssetManagerBase::ReadVersionInfo() {
  VersionInfo = {};
  try {
    // A file that isn't there gives no text; the record then stays empty, without a warning.
    if (const auto text = KeyedFile::ReadString(m_versionPath, FormatConstants::versionKey))
      FillKnown(VersionInfo, *text, m_versionPath);
  } catch (const Error&) {
    Debug::LogTool::DoLog(Debug::LogLevel::Warning, "Asset",
                          m_versionPath + " can't be read; it begins anew: " + DescribeCurrentError());
    // FillKnown may have set some fields before it threw, and half a record must not count as one.
    VersionInfo = {};
  }
}

void AssetManagerBase::SaveVersionInfo() {
  KeyedFile::WriteString(m_versionPath, DataWriter().Write(VersionInfo).Write(), FormatConstants::versionKey);
}

void AssetManagerBase::UninitSingleton() {
  // Changes of scene that come now have lost their reason.
  zarn::Scene::source = [](std::string, std::vector<Own<GameObject>>&) -> Task<> {
    throw CancelledError();
    // Though never reached, this makes the lambda a coroutine, so the error arrives when the task
    // is awaited and not at the call itself.
    co_return;
  };
  const Own<AssetBundleProvider> provider = std::move(m_assetProvider);  // whoever still waits finds it gone
  if (provider) provider->ReleaseAllAssets();
}

void AssetManagerBase::StartSyncLoading() { syncLoadingBegan = Clock::now(); }
void AssetManagerBase::EndSyncLoading() {
  using Ticks = std::chrono::duration<uint64_t, std::ratio<1, 10'000'000>>;
  // A tick is 100 nanoseconds, so a load of 2 milliseconds adds 20,000. The rest below a whole
  // tick is dropped.
  SyncLoadingTicksStatistic += std::chrono::duration_cast<Ticks>(Clock::now() - syncLoadingBegan).count();
}

Ptr<NamedObject> AssetManagerBase::LoadAssetImpl(const Type* type, const std::string& refPath, const std::string& assetName,
                                                 Ptr<Object> retainer, AssetLogType logType) {
  return m_assetProvider ? m_assetProvider->LoadAsset(*type, refPath, assetName, retainer, logType) : nullptr;
}

Ptr<NamedObject> AssetManagerBase::LoadSubAsset(const Type* type, const std::string& refPath, const std::string& assetName,
                                                Ptr<Object> retainer, Callback<NamedObject> callback, AssetLogType logType) {
  const Ptr<NamedObject> asset = LoadAssetImpl(type, refPath, assetName, retainer, logType);
  // The callback is called for a miss too, with null. LoadSubAssetAsync differs: it calls back
  // only when there is an asset.
  callback(asset);
  return asset;
}
Ptr<NamedObject> AssetManagerBase::LoadSubAsset(const std::string& refPath, const std::string& assetName,
                                                Ptr<Object> retainer, Callback<NamedObject> callback) {
  return LoadSubAsset(&TypeOf<NamedObject>(), refPath, assetName, retainer, std::move(callback));
}

Ptr<NamedObject> AssetManagerBase::LoadAsset(const Type* type, std::string refPath, Ptr<Object> retainer,
                                             Callback<NamedObject> callback, AssetLogType logType) {
  // ExtractAssetName also shortens refPath, which is why it is taken by value: "UI/Icons.gold"
  // asks for "gold" in "UI/Icons".
  const std::string name = ExtractAssetName(refPath);
  return LoadSubAsset(type, refPath, name, retainer, std::move(callback), logType);
}
Ptr<NamedObject> AssetManagerBase::LoadAsset(const std::string& refPath, Ptr<Object> retainer,
                                             Callback<NamedObject> callback) {
  return LoadAsset(&TypeOf<NamedObject>(), refPath, retainer, std::move(callback));
}

Task<Ptr<NamedObject>> AssetManagerBase::LoadAssetAsyncImpl(const Type* type, std::string refPath, std::string assetName,
                                                            Ptr<Object> retainer, AssetLogType logType) {
  if (!m_assetProvider) return FinishedTask(Ptr<NamedObject>());
  return m_assetProvider->LoadAssetAsync(*type, std::move(refPath), std::move(assetName), retainer, logType);
}

// The strings are taken by value because the coroutine goes on after the caller's own may have
// gone.
Task<Ptr<NamedObject>> AssetManagerBase::LoadSubAssetAsync(const Type* type, std::string refPath, std::string assetName,
                                                           Ptr<Object> retainer, Callback<NamedObject> callback,
                                                           AssetLogType logType) {
  const Ptr<NamedObject> asset =
      co_await LoadAssetAsyncImpl(type, std::move(refPath), std::move(assetName), retainer, logType);
  if (asset) callback(asset);
  co_return asset;
}

Task<Ptr<NamedObject>> AssetManagerBase::LoadAssetAsync(const Type* type, std::string refPath, Ptr<Object> retainer,
                                                        Callback<NamedObject> callback, AssetLogType logType) {
  // This needs a statement of its own: refPath must be shortened before it is moved into the call,
  // and arguments have no fixed order of evaluation.
  std::string name = ExtractAssetName(refPath);
  return LoadSubAssetAsync(type, std::move(refPath), std::move(name), retainer, std::move(callback), logType);
}

Ptr<NamedObject> AssetManagerBase::LoadAssetByGUID(const Type* type, Guid guid, const std::string& assetName,
                                                   Ptr<Object> retainer) {
  // The path belongs to the manifest of the provider, so it is used at once and not kept. A GUID
  // that the manifest doesn't know gives null here without a warning.
  const std::string* path = m_assetProvider ? m_assetProvider->GetRefPath(guid) : nullptr;
  return path == nullptr ? nullptr : LoadAssetImpl(type, *path, assetName, retainer, AssetLogType::Warning);
}

Task<Ptr<NamedObject>> AssetManagerBase::LoadAssetByGUIDAsync(const Type* type, Guid guid, std::string assetName,
                                                              Ptr<Object> retainer) {
  const std::string* path = m_assetProvider ? m_assetProvider->GetRefPath(guid) : nullptr;
  if (path == nullptr) return FinishedTask(Ptr<NamedObject>());
  // The path is copied into the parameter, so the load doesn't depend on the manifest while it
  // waits.
  return LoadAssetAsyncImpl(type, *path, std::move(assetName), retainer, AssetLogType::Warning);
}

// Despite the parameter's name this is a whole reference path, which may carry an asset name after
// a dot. The function is static and looks up the manager at each call, so the hooks hold no
// pointer to it.
Ptr<NamedObject> AssetManagerBase::LoadAssetForRunetext(const Type& type, const std::string& assetName, Ptr<Object> text) {
  return Instance() ? Instance()->LoadAsset(&type, assetName, text) : nullptr;
}

Ptr<GameObject> AssetManagerBase::InstantiatePrefab(const std::string& refPath, Ptr<Object> retainer,
                                                    Callback<GameObject> callback, std::optional<Vector3> position,
                                                    std::optional<Quaternion> rotation, Ptr<Transform> parent,
                                                    AssetLogType logType) {
  const Ptr<GameObject> original = LoadAsset<GameObject>(refPath, retainer, nullptr, logType);
  // When the prefab is missing, the callback isn't called at all.
  return original ? DoInstantiate(original, std::move(callback), position, rotation, parent) : nullptr;
}

Task<Ptr<GameObject>> AssetManagerBase::InstantiatePrefabAsync(std::string refPath, Ptr<Object> retainer,
                                                               Callback<GameObject> callback,
                                                               std::optional<Vector3> position,
                                                               std::optional<Quaternion> rotation, Ptr<Transform> parent,
                                                               AssetLogType logType) {
  const Ref<AssetManagerBase> self(this);
  // Errors of the load, the copying and the callback all end here: they are logged and the task
  // gives null, so whoever awaits it has to check the result rather than catch.
  try {
    const Ptr<GameObject> original = co_await LoadAssetAsync<GameObject>(std::move(refPath), retainer, nullptr, logType);
    co_return original ? self->DoInstantiate(original, std::move(callback), position, rotation, parent) : nullptr;
  } catch (const std::exception&) {
    Debug::LogTool::LogError("Asset", "Exception occurred: " + DescribeCurrentError());
  }
  co_return nullptr;
}

Ptr<GameObject> AssetManagerBase::DoInstantiate(Ptr<GameObject> original, Callback<GameObject> callback,
                                                std::optional<Vector3> position, std::optional<Quaternion> rotation,
                                                Ptr<Transform> parent) {
  const Ptr<GameObject> instance = original ? Instantiate(original) : nullptr;
  if (instance) {
    TellUnboundParts(*original);
    // The copy itself holds the prefab's bundle, so what it shares with the prefab stays loaded
    // after the caller's retainer lets go. As holders are known weakly, nobody has to release it
    // when the copy dies.
    RetainAsset(original, instance);
    Transform& transform = instance->transform();
    // The parent comes first, since position and rotation are local and count from it. Whatever
    // isn't given is not set here.
    if (parent) transform.SetParent(parent, false);
    if (position) transform.SetLocalPosition(*position);
    if (rotation) transform.SetLocalRotation(*rotation);
  }
  // The callback comes last, so it sees the copy already in its place.
  callback(instance);
  return instance;
}

Ptr<GameObject> AssetManagerBase::LoadResource(const std::string& resource, Vector3 position, Quaternion rotation) {
  // A missing resource isn't reported, and the result is null. Unlike in DoInstantiate, position
  // and rotation are set in the world and not relative to a parent.
  const auto original = AssetHelper::LoadAsset<GameObject>("Resources/" + resource, nullptr, nullptr, AssetLogType::None);
  const Ptr<GameObject> instance = original ? Instantiate(original) : nullptr;
  if (!instance) return nullptr;
  instance->transform().SetPosition(position);
  instance->transform().SetRotation(rotation);
  return instance;
}

AssetManagerBase::TextBytes AssetManagerBase::GetBytes2(const std::string& refPath,
                                                        const Delegate<void(std::optional<Bytes>)>& callback,
                                                        AssetLogType logType) {
  // The path goes to LoadSubAsset as it is, so a dot in it parts off no asset name. The empty name
  // asks for the main asset, or else for a named one that is a text.
  TextBytes found{{}, LoadSubAsset<TextAsset>(refPath, "", nullptr, nullptr, logType)};
  // The key comes from the name of the asset, so a text that is renamed has to be encoded anew
  // under its new name. Without an asset the bytes stay without a value, and the callback is told
  // so.
  if (found.asset) found.bytes = KeyedFile::DecodeBytes(found.asset->text(), CalculateHash(found.asset->name()));
  if (callback) callback(AsBytes(found.bytes));
  return found;
}

std::optional<Bytes> AssetManagerBase::GetBytes(Ptr<TextAsset> asset) {
  if (!asset) return std::nullopt;
  return AsBytes(KeyedFile::DecodeBytes(asset->text(), CalculateHash(asset->name())));
}

std::optional<Bytes> AssetManagerBase::GetBytes(const std::string& refPath, Delegate<void(std::optional<Bytes>)> callback,
                                                AssetLogType logType) {
  return AsBytes(GetBytes2(refPath, callback, logType).bytes);
}

std::optional<std::string> AssetManagerBase::GetText(const std::string& refPath,
                                                     Delegate<void(std::optional<std::string>)> callback) {
  const std::optional<std::string> text = GetString(refPath);
  // A missing text is told to the callback as no value, not as an empty text.
  callback(text);
  return text;
}

std::optional<Bytes> AssetManagerBase::LoadRawBytes(const std::string& pathWithExt, AssetLogType logType) {
  return AsBytes(LoadRawText(pathWithExt, logType));
}
// The path keeps its ending here and isn't split at the dot. No key is applied at this level,
// unlike in GetBytes.
std::optional<std::string> AssetManagerBase::LoadRawText(const std::string& pathWithExt, AssetLogType logType) {
  return m_assetProvider ? m_assetProvider->LoadRawBytes(pathWithExt, logType) : std::nullopt;
}

// Without a provider this and the calls below do nothing: there is no book of holders to change.
void AssetManagerBase::RetainAsset(Ptr<NamedObject> asset, Ptr<Object> retainer) {
  if (m_assetProvider) m_assetProvider->RetainAsset(asset, retainer);
}
void AssetManagerBase::ReleaseAsset(Ptr<NamedObject> asset, Ptr<Object> retainer) {
  if (m_assetProvider) m_assetProvider->ReleaseAsset(asset, retainer);
}
void AssetManagerBase::RetainAsset(const std::string& refPath, Ptr<Object> retainer) {
  if (m_assetProvider) m_assetProvider->RetainAsset(refPath, retainer);
}
void AssetManagerBase::ReleaseAsset(const std::string& refPath, Ptr<Object> retainer) {
  if (m_assetProvider) m_assetProvider->ReleaseAsset(refPath, retainer);
}
void AssetManagerBase::ReleaseRetainer(Ptr<Object> retainer) {
  if (m_assetProvider) m_assetProvider->ReleaseRetainer(retainer);
}
// Releasing only lets go; bundles stay open until this is called, and then go if no living holder
// is left.
void AssetManagerBase::CollectAssets() {
  if (m_assetProvider) m_assetProvider->CollectAssets();
}

std::string AssetManagerBase::FullVersion() const {
  // Version "1.4" with patch 12 gives "1.4.12". Without a recorded version the text begins with
  // the dot.
  return Format("{0}.{1}", VersionInfo.AppVersion.value_or(""), VersionInfo.PatchVersion);
}

void AssetManagerBase::CleanPatch() {
  // The files go before the record is reset. If removing them throws, the record still names the
  // patch and the next start can try again. AppVersion is left to InitAsync, which sets it
  // afterwards.
  if (!PatchRoot().empty()) ClearDirectory(PatchRoot());
  if (!m_patchinfoPath.empty()) fs::remove(m_patchinfoPath);
  SetPatchLocked(false);
  VersionInfo.PatchVersion = 0;
  VersionInfo.PatchChecksum = "";
  SaveVersionInfo();
}

void AssetManagerBase::CleanPatchCache() {
  std::error_code ignored;  // the start has told of it
  fs::remove_all(m_patchCachePath, ignored);
  // The folder is made again, because InitAsync has created it before and doesn't do so after this
  // call.
  fs::create_directories(m_patchCachePath, ignored);
}

void AssetManagerBase::ClearDirectory(const std::string& path) {
  // Both calls throw on failure, unlike those in CleanPatchCache; CleanPatch relies on this to
  // stop early.
  fs::remove_all(Native::FileToWrite(path));
  fs::create_directories(path);
}

const std::string& AssetManagerBase::SharePath() const { return Native::HostFolders::persistent; }

std::string AssetManagerBase::GetWritablePath(const std::string& relativePath) {
  const std::string root = Native::IO::GetWritablePath();
  // An empty path gives the root itself without a slash at the end, which is what the provider is
  // made with.
  return relativePath.empty() ? root : root + "/" + relativePath;
}
std::string AssetManagerBase::GetTempWritablePath(const std::string& relativePath) {
  return Native::HostFolders::temporaryCache + "/" + relativePath;
}

std::optional<std::string> AssetManagerBase::TryGetAccountWritablePath(const std::string& relativePath) {
  try {
    const std::string account = Instance() ? Instance()->AccountID() : "";
    // Without this check the files of nobody would land directly in the root that all accounts
    // share.
    if (account.empty()) return std::nullopt;
    // For account "42", "save/a" becomes "42/save/a" below the root, and an empty path gives the
    // folder of the account.
    return GetWritablePath(relativePath.empty() ? account : account + "/" + relativePath);
  } catch (const std::exception&) {  // there is nowhere to write
    return std::nullopt;
  }
}
std::optional<std::string> AssetManagerBase::TryMakeAccountWritablePath(const std::string& relativePath) {
  std::optional<std::string> path = TryGetAccountWritablePath(relativePath);
  std::error_code error;
  // Only the folder above the path is made, as the path may name a file: for "save/a" that is
  // "save". Without an account nothing is made, the error stays clear and the empty result is
  // returned.
  if (path) fs::create_directories(fs::path(*path).parent_path(), error);
  return error ? std::nullopt : path;
}

std::string AssetManagerBase::ExtractAssetName(std::string& refPath) {
  // The first dot counts, so folders in a reference path can't contain one: "a.b.c" becomes path
  // "a" and name "b.c". Without a dot the path stays whole and the empty name stands for the main
  // asset.
  const size_t dot = refPath.find('.');
  if (dot == std::string::npos) return {};
  std::string name = refPath.substr(dot + 1);
  refPath.resize(dot);
  return name;
}

std::string AssetManagerBase::GetI18nPart() {
  const auto texts = Localization::LocalizationManager::Instance();
  // Before there is a localization manager the part is empty, so paths then lead to the assets
  // without a language.
  return i18nPartCache.Of(texts ? texts->Language() : "");
}
std::string AssetManagerBase::GetFallBackI18nPart(const std::string& fallback) {
  const std::string configured = Instance() ? Instance()->ConstConfig.FallbackLanguage : "";
  // The configured language wins; the argument counts only while none is configured or there is no
  // manager.
  return i18nFallbackCache.Of(configured.empty() ? fallback : configured);
}

void AssetManagerBase::WriteBytes(const std::string& path, const Bytes& data, uint32_t keyHash) {
  WriteString(path, AsText(data), keyHash);
}
void AssetManagerBase::WriteString(const std::string& path, const std::string& data, uint32_t keyHash) {
  // Reading needs the same keyHash as writing, so whoever changes one has to change the other.
  KeyedFile::WriteString(Native::FileToWrite(path), data, keyHash);
}
std::optional<Bytes> AssetManagerBase::ReadBytes(const std::string& path, uint32_t keyHash) {
  return AsBytes(ReadString(path, keyHash));
}
std::optional<std::string> AssetManagerBase::ReadString(const std::string& path, uint32_t keyHash) {
  return KeyedFile::ReadString(Native::FileToRead(path), keyHash);
}
Bytes AssetManagerBase::EncodeBytes(const Bytes& data, uint32_t keyHash) {
  return AsBytes(KeyedFile::EncodeBytes(AsText(data), keyHash));
}
Bytes AssetManagerBase::DecodeBytes(const Bytes& data, uint32_t keyHash) {
  return AsBytes(KeyedFile::DecodeBytes(AsText(data), keyHash));
}
void AssetManagerBase::FastObfuscateBytes(Bytes& data, uint32_t keyHash, int32_t offset, int32_t length) {
  // The work is done on a copy that replaces the data at the end, so the data stays as it was if
  // the call throws.
  std::string text = AsText(data);
  // A negative offset counts as 0 and a negative length as the full size: -1 and -1 over 16 bytes
  // become 0 and 16.
  KeyedFile::FastObfuscateBytes(text, keyHash, static_cast<size_t>(std::max(offset, 0)),
                                length < 0 ? text.size() : static_cast<size_t>(length));
  data = AsBytes(text);
}

// Until the hook is set there is no account, and TryGetAccountWritablePath then gives no path.
std::string AssetManager::AccountID() const { return getAccountId ? getAccountId() : ""; }

Ptr<NamedObject> AssetHelper::LoadAssetByGUID(const Type& type, Guid guid, Ptr<Object> retainer,
                                              const std::string& assetName) {
  // The helpers may be called while there is no manager. Loads then give null or an empty result,
  // and retaining and releasing do nothing.
  const auto manager = AssetMgr();
  return manager ? manager->LoadAssetByGUID(&type, guid, assetName, retainer) : nullptr;
}
Task<Ptr<NamedObject>> AssetHelper::LoadAssetByGUIDAsync(const Type& type, Guid guid, Ptr<Object> retainer,
                                                         std::string assetName) {
  const auto manager = AssetMgr();
  return manager ? manager->LoadAssetByGUIDAsync(&type, guid, std::move(assetName), retainer)
                 : FinishedTask(Ptr<NamedObject>());
}
Ptr<GameObject> AssetHelper::InstantiatePrefab(const std::string& abPath, Ptr<Object> retainer,
                                               Callback<GameObject> callback, AssetLogType logType) {
  const auto manager = AssetMgr();
  // No position, rotation or parent is passed, so DoInstantiate leaves the placement of the copy
  // alone.
  return manager ? manager->InstantiatePrefab(abPath, retainer, std::move(callback), {}, {}, nullptr, logType) : nullptr;
}
AssetManagerBase::TextBytes AssetHelper::GetBytes(const std::string& refPath, AssetLogType logType) {
  const auto manager = AssetMgr();
  return manager ? manager->GetBytes2(refPath, logType) : AssetManagerBase::TextBytes();
}
// A missing text and an empty one look the same here; whoever must tell them apart asks GetBytes
// and checks its bytes.
std::string AssetHelper::GetString(const std::string& refPath) { return GetBytes(refPath).bytes.value_or(""); }
void AssetHelper::RetainAsset(Ptr<NamedObject> asset, Ptr<Object> retainer) {
  if (const auto manager = AssetMgr()) manager->RetainAsset(asset, retainer);
}
void AssetHelper::ReleaseAsset(Ptr<NamedObject> asset, Ptr<Object> retainer) {
  if (const auto manager = AssetMgr()) manager->ReleaseAsset(asset, retainer);
}
void AssetHelper::ReleaseRetainer(Ptr<Object> retainer) {
  if (const auto manager = AssetMgr()) manager->ReleaseRetainer(retainer);
}

}  // namespace zarn::Moxa::Asset
