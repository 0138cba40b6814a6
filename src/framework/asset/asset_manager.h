#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/assets/basic_assets.h"
#include "engine/gfx/shader.h"
#include "engine/ui/graphics/label.h"
#include "framework/asset/asset_bundle_provider.h"
#include "framework/core/singleton_organizer.h"

namespace zarn::Moxa::Asset {

using Core::AssetReference;
class ShaderIndex;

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
  std::string FallbackLanguage;
  std::string InstallChannel;
  std::vector<std::string> LocaledConfigUrl;
};

// The way to all content and to the local files. Whoever loads something names an object that holds it:
// the asset stays loaded at least as long as that lives.
class AssetManagerBase : public Core::SingletonBehaviour<AssetManagerBase>, public Core::IAsyncInitSingleton {
 public:
  template <class T> using Callback = Delegate<void(Ptr<T>)>;

  Task<> InitAsync() override;
  PROPERTY virtual std::string AccountID() const = 0;  // empty when nobody is signed in

  // A path with a dot names one asset of a bundle: "UI/Icons.sword". Null when there is no such asset.
  template <class T> Ptr<T> LoadAsset(const std::string& refPath, Ptr<Object> retainer,
                                      AssetLogType logType = AssetLogType::Warning) {
    return Cast<T>(LoadAsset(&TypeOf<T>(), refPath, retainer, logType));
  }
  template <class T> Task<Ptr<T>> LoadAssetAsync(std::string refPath, Ptr<Object> retainer,
                                                 AssetLogType logType = AssetLogType::Warning) {
    const Ptr<NamedObject> asset = co_await LoadAssetAsync(&TypeOf<T>(), std::move(refPath), retainer, logType);
    co_return Cast<T>(asset);
  }
  Ptr<NamedObject> LoadAsset(const Type* type, std::string refPath, Ptr<Object> retainer,
                             AssetLogType logType = AssetLogType::Warning);
  Ptr<NamedObject> LoadSubAsset(const Type* type, const std::string& refPath, const std::string& assetName,
                                Ptr<Object> retainer, AssetLogType logType = AssetLogType::Warning);
  Task<Ptr<NamedObject>> LoadAssetAsync(const Type* type, std::string refPath, Ptr<Object> retainer,
                                        AssetLogType logType = AssetLogType::Warning);
  Task<Ptr<NamedObject>> LoadSubAssetAsync(const Type* type, std::string refPath, std::string assetName, Ptr<Object> retainer,
                                           AssetLogType logType = AssetLogType::Warning);
  Ptr<NamedObject> LoadAssetByGUID(const Type* type, Guid guid, const std::string& assetName, Ptr<Object> retainer);
  HIDDEN Task<Ptr<NamedObject>> LoadAssetByGUIDAsync(const Type* type, Guid guid, std::string assetName, Ptr<Object> retainer);

  // An instance holds its template. Null when there is none.
  Ptr<GameObject> InstantiatePrefab(const std::string& refPath, Ptr<Object> retainer = nullptr,
                                    Ptr<Transform> parent = nullptr, AssetLogType logType = AssetLogType::Warning);
  Task<Ptr<GameObject>> InstantiatePrefabAsync(std::string refPath, Ptr<Object> retainer = nullptr,
                                               Ptr<Transform> parent = nullptr,
                                               AssetLogType logType = AssetLogType::Warning);
  Ptr<GameObject> DoInstantiate(Ptr<GameObject> original, Ptr<Transform> parent);

  // Text assets, whose path is taken whole.
  HIDDEN std::optional<std::string> GetBytes(const std::string& refPath, AssetLogType logType = AssetLogType::Warning);
  std::optional<std::string> GetString(const std::string& refPath, AssetLogType logType = AssetLogType::Warning) {
    return GetBytes(refPath, logType);
  }
  // Where a file lies that is no bundle: sounds, movies.
  HIDDEN std::string FindRawFile(const std::string& path) const { return m_assetProvider ? m_assetProvider->FindRawFile(path) : path; }
  std::optional<std::string> LoadRawText(const std::string& pathWithExt, AssetLogType logType = AssetLogType::Warning);

  // By the shader's own name; null when no bundle has it.
  static Ptr<Shader> FindShader(const std::string& shaderName);
  Ptr<Shader> FindShaderImpl(const std::string& shaderName);
  // Shows the progress in `text` when it takes long: `original` is a format with the percentage.
  void WarmUpAllShader(Ptr<Label> text, const std::string& original, Delegate<void()> onFinished = nullptr);

  void RetainAsset(Ptr<NamedObject> asset, Ptr<Object> retainer);
  void ReleaseAsset(Ptr<NamedObject> asset, Ptr<Object> retainer);
  void ReleaseRetainer(Ptr<Object> retainer);
  void CollectAssets();

  GameVersionInfo VersionInfo;
  GameConstConfig ConstConfig;
  PROPERTY std::string FullVersion() const;
  PROPERTY const std::string& PatchCachePath() const { return m_patchCachePath; }
  PROPERTY const std::string& PatchInfoPath() const { return m_patchinfoPath; }
  PROPERTY std::string PatchRoot() const { return m_assetProvider ? m_assetProvider->PatchRoot() : ""; }
  PROPERTY std::string DlcRoot() const { return m_assetProvider ? m_assetProvider->DlcRoot() : ""; }
  PROPERTY bool PatchLocked() const { return m_assetProvider && m_assetProvider->IsPatchLocked(); }
  void SetPatchLocked(bool locked) { m_assetProvider->SetIsPatchLocked(locked); }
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

  static void WriteString(const std::string& path, const std::string& data, uint32_t keyHash);
  static std::optional<std::string> ReadString(const std::string& path, uint32_t keyHash);

 protected:
  void UninitSingleton() override;

 private:
  Task<> SetupProvider(Ref<AssetManagerBase> self);
  void ReadVersionInfo();
  Ptr<ShaderIndex> ShaderIndexOrNull();
  void OnAssetLoadFailed(std::string refPath, std::string assetName, AssetLoadFailedReason reason);

  std::string m_patchCachePath, m_versionPath, m_patchinfoPath;
  Own<AssetBundleProvider> m_assetProvider;
  Ptr<ShaderIndex> m_shaderIndex;  // once somebody needed it
};

class AssetManager : public AssetManagerBase {
 public:
  std::string AccountID() const override;
};

// The asset manager for those who don't hold it. Without one, nothing is found and nothing happens.
struct AssetHelper {
  template <class T> static Ptr<T> LoadAsset(const std::string& refPath, Ptr<Object> retainer,
                                             AssetLogType logType = AssetLogType::Warning) {
    const auto manager = AssetManagerBase::Instance();
    return manager ? manager->LoadAsset<T>(refPath, retainer, logType) : nullptr;
  }
  HIDDEN static Ptr<NamedObject> LoadAssetByGUID(const Type& type, Guid guid, Ptr<Object> retainer);
  HIDDEN static Task<Ptr<NamedObject>> LoadAssetByGUIDAsync(const Type& type, Guid guid, Ptr<Object> retainer);
  static Ptr<GameObject> InstantiatePrefab(const std::string& path, Ptr<Object> retainer = nullptr,
                                           AssetLogType logType = AssetLogType::Warning);
  static std::string GetString(const std::string& refPath);  // empty when it is missing
  static void ReleaseAsset(Ptr<NamedObject> asset, Ptr<Object> retainer);
  static void ReleaseRetainer(Ptr<Object> retainer);
};

}  // namespace zarn::Moxa::Asset
