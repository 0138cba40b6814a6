#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/assets/basic_assets.h"
#include "engine/ui/graphics/label.h"
#include "framework/asset/asset_bundle_provider.h"
#include "framework/asset/shader_index.h"
#include "framework/core/singleton_organizer.h"

namespace zarn::Moxa::Asset {

using Core::AssetReference;

// The version that the local files belong to.
struct GameVersionInfo {
  std::optional<std::string> AppVersion;
  uint32_t PatchVersion = 0;
  std::optional<std::string> PatchChecksum;
};

// What was fixed when the client was built.
struct GameConstConfig {
  std::string AppId;
  std::string AppKey;
  int32_t GameId = 0;
  std::string ChannelId;
  bool TinyClient = false;
  bool ClearPatch = false;
  std::optional<bool> UseMobileUI;  // none: as the program's start has it
  std::string FallbackLanguage;
  std::string InstallChannel;
  std::vector<std::string> LocaledConfigUrl;
};

// The way to all content and to the local files. Whoever loads something names an object that holds it:
// the asset stays loaded at least as long as that lives.
class AssetManagerBase : public Core::SingletonBehaviour<AssetManagerBase>, public Core::IAsyncInitSingleton {
 public:
  template <class T> using Callback = Delegate<void(Ptr<T>)>;

  std::string m_gameConstPath = "Data/ConfigJson/GameConstConfig";
  std::string m_shaderIndexPath = ShaderIndex::RefPath;

  // How long the present frame waited for assets, in ticks of 100 ns.
  static inline uint64_t SyncLoadingTicksStatistic = 0;
  static void StartSyncLoading();
  static void EndSyncLoading();
  static inline int32_t ResolutionLevel = 1;  // at 0 there are small pictures
  static inline bool EnableOnAssetLoadFailedWarning = true;

  Task<> InitAsync() override;
  PROPERTY virtual std::string AccountID() const = 0;  // empty when nobody is signed in
  virtual void ReplaceShader(std::vector<Ptr<NamedObject>>) {}

  // A path with a dot names one asset of a bundle: "UI/Icons.sword". Null when there is no such asset, which the
  // callback is told too.
  template <class T> Ptr<T> LoadAsset(std::string refPath, Ptr<Object> retainer, const Callback<T>& callback = nullptr,
                                      AssetLogType logType = AssetLogType::Warning) {
    const std::string name = ExtractAssetName(refPath);
    return LoadSubAsset<T>(refPath, name, retainer, callback, logType);
  }
  Ptr<NamedObject> LoadAsset(const Type* type, std::string refPath, Ptr<Object> retainer,
                             Callback<NamedObject> callback = nullptr, AssetLogType logType = AssetLogType::Warning);
  Ptr<NamedObject> LoadAsset(const std::string& refPath, Ptr<Object> retainer, Callback<NamedObject> callback = nullptr);
  Ptr<NamedObject> LoadAsset(const std::string& refPath, const std::string& assetName, Ptr<Object> retainer,
                             Callback<NamedObject> callback = nullptr) {
    return LoadSubAsset(refPath, assetName, retainer, std::move(callback));
  }
  Ptr<NamedObject> LoadAsset(const AssetReference& reference, Ptr<Object> retainer,
                             Callback<NamedObject> callback = nullptr) {
    return LoadAsset(reference.m_refPath, retainer, std::move(callback));
  }
  // The path is taken whole.
  template <class T> Ptr<T> LoadSubAsset(const std::string& refPath, const std::string& assetName, Ptr<Object> retainer,
                                         const Callback<T>& callback = nullptr,
                                         AssetLogType logType = AssetLogType::Warning) {
    const Ptr<T> asset = Cast<T>(LoadAssetImpl(&TypeOf<T>(), refPath, assetName, retainer, logType));
    callback(asset);
    return asset;
  }
  Ptr<NamedObject> LoadSubAsset(const Type* type, const std::string& refPath, const std::string& assetName,
                                Ptr<Object> retainer, Callback<NamedObject> callback = nullptr,
                                AssetLogType logType = AssetLogType::Warning);
  Ptr<NamedObject> LoadSubAsset(const std::string& refPath, const std::string& assetName, Ptr<Object> retainer,
                                Callback<NamedObject> callback = nullptr);
  Ptr<NamedObject> LoadAssetImpl(const Type* type, const std::string& refPath, const std::string& assetName,
                                 Ptr<Object> retainer, AssetLogType logType);

  // Here the callback is told only of an asset that was found.
  template <class T> Task<Ptr<T>> LoadAssetAsync(std::string refPath, Ptr<Object> retainer, Callback<T> callback = nullptr,
                                                 AssetLogType logType = AssetLogType::Warning) {
    std::string name = ExtractAssetName(refPath);
    return LoadSubAssetAsync<T>(std::move(refPath), std::move(name), retainer, std::move(callback), logType);
  }
  template <class T> Task<Ptr<T>> LoadSubAssetAsync(std::string refPath, std::string assetName, Ptr<Object> retainer,
                                                    Callback<T> callback = nullptr,
                                                    AssetLogType logType = AssetLogType::Warning) {
    const Ptr<NamedObject> found =
        co_await LoadAssetAsyncImpl(&TypeOf<T>(), std::move(refPath), std::move(assetName), retainer, logType);
    const Ptr<T> asset = Cast<T>(found);
    if (asset) callback(asset);
    co_return asset;
  }
  Task<Ptr<NamedObject>> LoadAssetAsync(const Type* type, std::string refPath, Ptr<Object> retainer,
                                        Callback<NamedObject> callback = nullptr,
                                        AssetLogType logType = AssetLogType::Warning);
  Task<Ptr<NamedObject>> LoadSubAssetAsync(const Type* type, std::string refPath, std::string assetName,
                                           Ptr<Object> retainer, Callback<NamedObject> callback = nullptr,
                                           AssetLogType logType = AssetLogType::Warning);
  Task<Ptr<NamedObject>> LoadAssetAsyncImpl(const Type* type, std::string refPath, std::string assetName,
                                            Ptr<Object> retainer, AssetLogType logType);

  Ptr<NamedObject> LoadAssetByGUID(const Type* type, Guid guid, const std::string& assetName, Ptr<Object> retainer);
  Task<Ptr<NamedObject>> LoadAssetByGUIDAsync(const Type* type, Guid guid, std::string assetName, Ptr<Object> retainer);
  // What a rich text names; the text holds it.
  HIDDEN static Ptr<NamedObject> LoadAssetForRunetext(const Type& type, const std::string& assetName, Ptr<Object> text);

  // An instance holds its template. Null when there is none; then nobody is called back.
  Ptr<GameObject> InstantiatePrefab(const std::string& refPath, Ptr<Object> retainer = nullptr,
                                    Callback<GameObject> callback = nullptr, std::optional<Vector3> position = {},
                                    std::optional<Quaternion> rotation = {}, Ptr<Transform> parent = nullptr,
                                    AssetLogType logType = AssetLogType::Warning);
  Ptr<GameObject> InstantiatePrefab(const AssetReference& reference, Ptr<Object> retainer = nullptr,
                                    Callback<GameObject> callback = nullptr, std::optional<Vector3> position = {},
                                    std::optional<Quaternion> rotation = {}, Ptr<Transform> parent = nullptr,
                                    AssetLogType logType = AssetLogType::Warning) {
    return InstantiatePrefab(reference.m_refPath, retainer, std::move(callback), position, rotation, parent, logType);
  }
  Task<Ptr<GameObject>> InstantiatePrefabAsync(std::string refPath, Ptr<Object> retainer = nullptr,
                                               Callback<GameObject> callback = nullptr, std::optional<Vector3> position = {},
                                               std::optional<Quaternion> rotation = {}, Ptr<Transform> parent = nullptr,
                                               AssetLogType logType = AssetLogType::Warning);
  // Position and rotation are those below its parent.
  Ptr<GameObject> DoInstantiate(Ptr<GameObject> original, Callback<GameObject> callback = nullptr,
                                std::optional<Vector3> position = {}, std::optional<Quaternion> rotation = {},
                                Ptr<Transform> parent = nullptr);
  // Of the templates below "Resources".
  static Ptr<GameObject> LoadResource(const std::string& resource, Vector3 position, Quaternion rotation);

  // Text assets, whose path is taken whole; nothing when one is missing. The callbacks are told in any case.
  struct TextBytes {
    std::optional<std::string> bytes;
    Ptr<TextAsset> asset;
  };
  TextBytes GetBytes2(const std::string& refPath, AssetLogType logType = AssetLogType::Warning) {
    return GetBytes2(refPath, nullptr, logType);
  }
  TextBytes GetBytes2(const std::string& refPath, const Delegate<void(std::optional<Bytes>)>& callback,
                      AssetLogType logType = AssetLogType::Warning);
  static std::optional<Bytes> GetBytes(Ptr<TextAsset> asset);
  std::optional<Bytes> GetBytes(const std::string& refPath, Delegate<void(std::optional<Bytes>)> callback = nullptr,
                                AssetLogType logType = AssetLogType::Warning);
  std::optional<std::string> GetString(const std::string& refPath, AssetLogType logType = AssetLogType::Warning) {
    return GetBytes2(refPath, logType).bytes;
  }
  std::optional<std::string> GetText(const std::string& refPath,
                                     Delegate<void(std::optional<std::string>)> callback = nullptr);
  static std::optional<Bytes> GetBytesInEditor(const std::string&) { return std::nullopt; }

  // Files that are no bundles: sounds, movies.
  HIDDEN std::string FindRawFile(const std::string& path) const {
    return m_assetProvider ? m_assetProvider->FindRawFile(path) : path;
  }
  std::optional<Bytes> LoadRawBytes(const std::string& pathWithExt, AssetLogType logType = AssetLogType::Warning);
  std::optional<std::string> LoadRawText(const std::string& pathWithExt, AssetLogType logType = AssetLogType::Warning);

  // By the shader's own name; null when no bundle has it.
  static Ptr<Shader> FindShader(const std::string& shaderName);
  Ptr<Shader> FindShaderImpl(const std::string& shaderName);
  // Shows the progress in `text` when it takes long: `original` is a format with the percentage.
  void WarmUpAllShader(Ptr<Label> text, const std::string& original, Delegate<void()> onFinished = nullptr);

  void RetainAsset(Ptr<NamedObject> asset, Ptr<Object> retainer);
  void ReleaseAsset(Ptr<NamedObject> asset, Ptr<Object> retainer);
  void RetainAsset(const std::string& refPath, Ptr<Object> retainer);
  void ReleaseAsset(const std::string& refPath, Ptr<Object> retainer);
  void ReleaseRetainer(Ptr<Object> retainer);
  void CollectAssets();
  void Dump() {}  // for builds that look into their assets

  GameVersionInfo VersionInfo;
  GameConstConfig ConstConfig;
  PROPERTY std::string AppVersion() const { return VersionInfo.AppVersion.value_or(""); }
  PROPERTY uint32_t PatchVersion() const { return VersionInfo.PatchVersion; }
  PROPERTY std::string FullVersion() const;
  PROPERTY const std::string& PatchCachePath() const { return m_patchCachePath; }
  PROPERTY const std::string& PatchInfoPath() const { return m_patchinfoPath; }
  PROPERTY const std::string& SharePath() const;
  PROPERTY std::string PatchRoot() const { return m_assetProvider ? m_assetProvider->PatchRoot() : ""; }
  PROPERTY std::string DlcRoot() const { return m_assetProvider ? m_assetProvider->DlcRoot() : ""; }
  HIDDEN bool HasPatches() const { return m_assetProvider && m_assetProvider->HasPatches(); }
  PROPERTY bool PatchLocked() const { return m_assetProvider && m_assetProvider->IsPatchLocked(); }
  void SetPatchLocked(bool locked) {
    if (m_assetProvider) m_assetProvider->SetIsPatchLocked(locked);
  }
  void SaveVersionInfo();
  void CleanPatch();
  void CleanPatchCache();

  static std::string GetWritablePath(const std::string& relativePath);
  static std::string GetTempWritablePath(const std::string& relativePath);
  // In the folder of the player who is signed in; nothing without one.
  static std::optional<std::string> TryGetAccountWritablePath(const std::string& relativePath);
  static std::optional<std::string> TryMakeAccountWritablePath(const std::string& relativePath);  // and its folder
  static void ClearDirectory(const std::string& path);
  // "i18n/en/", or nothing.
  static std::string GetI18nPart();
  static std::string GetFallBackI18nPart(const std::string& fallback);
  // "UI/Icons.sword" is the asset "sword" of "UI/Icons".
  static std::string ExtractAssetName(std::string& refPath);

  // Files in the keyed form, see KeyedFile.
  static void WriteBytes(const std::string& path, const Bytes& data, uint32_t keyHash);
  static void WriteString(const std::string& path, const std::string& data, uint32_t keyHash);
  static std::optional<Bytes> ReadBytes(const std::string& path, uint32_t keyHash);
  static std::optional<std::string> ReadString(const std::string& path, uint32_t keyHash);
  static Bytes EncodeBytes(const Bytes& data, uint32_t keyHash);
  static Bytes DecodeBytes(const Bytes& data, uint32_t keyHash);
  // From `offset` to in front of `length`; to the end when that is below 0.
  static void FastObfuscateBytes(Bytes& data, uint32_t keyHash, int32_t offset, int32_t length);
  static void ObfuscateBytes(Bytes& data, uint32_t keyHash, int32_t offset, int32_t length) {
    FastObfuscateBytes(data, keyHash, offset, length);
  }

 protected:
  void UninitSingleton() override;

 private:
  Task<> SetupProvider(Ref<AssetManagerBase> self);
  void ReadVersionInfo();
  void SetupRunetext();
  void OnAssetLoadFailed(std::string refPath, std::string assetName, Ptr<Object> retainer, AssetLoadFailedReason reason);

  std::string m_patchCachePath, m_versionPath, m_patchinfoPath;
  Own<AssetBundleProvider> m_assetProvider;
  Ptr<ShaderIndex> m_shaderIndex;
};

class AssetManager : public AssetManagerBase {
 public:
  std::string AccountID() const override;
  HIDDEN void LateUpdate() override { SyncLoadingTicksStatistic = 0; }
};

// The asset manager for those who don't hold it. Without one, nothing is found and nothing happens.
struct AssetHelper {
  template <class T> using Callback = AssetManagerBase::Callback<T>;

  PROPERTY static Ptr<AssetManagerBase> AssetMgr() { return AssetManagerBase::Instance(); }

  template <class T> static Ptr<T> LoadAsset(const std::string& refPath, Ptr<Object> retainer,
                                             const Callback<T>& callback = nullptr,
                                             AssetLogType logType = AssetLogType::Warning) {
    const auto manager = AssetMgr();
    return manager ? manager->LoadAsset<T>(refPath, retainer, callback, logType) : nullptr;
  }
  template <class T> static Ptr<T> LoadSubAsset(const std::string& refPath, const std::string& assetName,
                                                Ptr<Object> retainer, const Callback<T>& callback = nullptr,
                                                AssetLogType logType = AssetLogType::Warning) {
    const auto manager = AssetMgr();
    return manager ? manager->LoadSubAsset<T>(refPath, assetName, retainer, callback, logType) : nullptr;
  }
  template <class T> static Task<Ptr<T>> LoadAssetAsync(std::string refPath, Ptr<Object> retainer,
                                                        AssetLogType logType = AssetLogType::Warning) {
    const auto manager = AssetMgr();
    return manager ? manager->LoadAssetAsync<T>(std::move(refPath), retainer, nullptr, logType) : FinishedTask(Ptr<T>());
  }
  template <class T> static bool TryLoadAsset(const std::string& refPath, Ptr<T>& asset, Ptr<Object> retainer) {
    asset = LoadAsset<T>(refPath, retainer, nullptr, AssetLogType::None);
    return static_cast<bool>(asset);
  }
  HIDDEN static Ptr<NamedObject> LoadAssetByGUID(const Type& type, Guid guid, Ptr<Object> retainer,
                                                 const std::string& assetName = {});
  HIDDEN static Task<Ptr<NamedObject>> LoadAssetByGUIDAsync(const Type& type, Guid guid, Ptr<Object> retainer,
                                                            std::string assetName = {});
  static Ptr<GameObject> InstantiatePrefab(const std::string& abPath, Ptr<Object> retainer = nullptr,
                                           Callback<GameObject> callback = nullptr,
                                           AssetLogType logType = AssetLogType::Warning);
  HIDDEN static AssetManagerBase::TextBytes GetBytes(const std::string& refPath,
                                                     AssetLogType logType = AssetLogType::Warning);
  static std::string GetString(const std::string& refPath);  // empty when it is missing
  static void RetainAsset(Ptr<NamedObject> asset, Ptr<Object> retainer);
  static void ReleaseAsset(Ptr<NamedObject> asset, Ptr<Object> retainer);
  static void ReleaseRetainer(Ptr<Object> retainer);
};

}  // namespace zarn::Moxa::Asset
