#include "framework/asset/asset_manager.h"

#include <filesystem>

#include "engine/core/data_reader.h"
#include "engine/core/data_writer.h"
#include "engine/core/format.h"
#include "engine/core/type.h"
#include "engine/scene/scene.h"
#include "framework/asset/asset_hooks.h"
#include "framework/asset/asset_paths.h"
#include "framework/asset/keyed_file.h"
#include "framework/debug/log_tool.h"
#include "framework/format_constants.h"
#include "framework/native/host_files.h"
#include "framework/native/host_info.h"
#include "framework/text_hash.h"

namespace zarn::Moxa::Asset {

namespace fs = std::filesystem;

namespace {

constexpr const char* gameConstPath = "Data/ConfigJson/GameConstConfig";

// Fields that the record doesn't have are left alone: newer builds may know more.
template <class T> void FillKnown(T& record, const std::string& text, const std::string& name) {
  DataReader reader(name);
  const Json data = Json::Parse(text);
  Json known = Json::Object();
  for (const auto& [key, value] : data.Members()) if (TypeOf<T>().FindField(key)) known.Set(key, value);
  reader.Fill(record, known);
  reader.ThrowProblems();
}

std::string I18nPart(const std::string& language) { return language.empty() ? "" : "i18n/" + language + "/"; }

}  // namespace

Task<> AssetManagerBase::InitAsync() {
  const Ref<AssetManagerBase> self(this);
  m_patchCachePath = GetTempWritablePath("PatchCache");
  m_versionPath = GetWritablePath("GameVersionInfo");
  m_patchinfoPath = GetWritablePath("PatchInfoMeta");
  fs::create_directories(m_patchCachePath);
  co_await SetupProvider(self);
  self->ReadVersionInfo();
  const std::optional<std::string> constants = self->GetString(gameConstPath);
  if (!constants) throw IoError(std::string(gameConstPath) + " is missing");
  FillKnown(self->ConstConfig, *constants, gameConstPath);

  const std::string version = Native::HostInfo::appVersion;
  if (self->VersionInfo.AppVersion != version) {
    if (self->ConstConfig.ClearPatch) {
      self->CleanPatch();
      self->CleanPatchCache();
      co_await self->SetupProvider(self);
    }
    self->VersionInfo.AppVersion = version;
    self->SaveVersionInfo();
  }
  zarn::Scene::source = [](std::string name, std::vector<Own<GameObject>>& objects) -> Task<> {
    const Ref<AssetManagerBase> manager(Instance());
    const Ptr<SceneAsset> scene = co_await manager->LoadAssetAsync<SceneAsset>("Scene/" + name, nullptr);
    if (!scene) throw IoError("There is no scene " + name);
    objects = scene->MakeObjects();
  };
  self->Init();
}

Task<> AssetManagerBase::SetupProvider(Ref<AssetManagerBase> self) {
  self->m_assetProvider = nullptr;
  Own<AssetBundleProvider> provider = MakeOwn<AssetBundleProvider>(GetWritablePath(""));
  co_await provider->InitAsync();
  if (!self) throw CancelledError();  // stopped meanwhile
  provider->OnAssetLoadFailed = {self.Get(), &AssetManagerBase::OnAssetLoadFailed};
  self->m_assetProvider = std::move(provider);
}

void AssetManagerBase::OnAssetLoadFailed(std::string refPath, std::string assetName, AssetLoadFailedReason reason) {
  Debug::LogTool::LogWarning("Asset", Format("{0} {1}: {2}", refPath, assetName, static_cast<int32_t>(reason)));
}

// Whatever can't be read counts as no record.
void AssetManagerBase::ReadVersionInfo() {
  VersionInfo = {};
  try {
    if (const auto text = ReadString(m_versionPath, FormatConstants::versionKey)) FillKnown(VersionInfo, *text, m_versionPath);
  } catch (const Error&) {
    VersionInfo = {};
  }
}

void AssetManagerBase::SaveVersionInfo() {
  WriteString(m_versionPath, DataWriter().Write(VersionInfo).Write(), FormatConstants::versionKey);
}

void AssetManagerBase::UninitSingleton() {
  zarn::Scene::source = nullptr;
  if (m_assetProvider) m_assetProvider->ReleaseAllAssets();
  m_assetProvider = nullptr;
}

Ptr<NamedObject> AssetManagerBase::LoadAsset(const Type* type, std::string refPath, Ptr<Object> retainer, AssetLogType logType) {
  const std::string name = AssetPaths::ExtractAssetName(refPath);
  return LoadSubAsset(type, refPath, name, retainer, logType);
}

Ptr<NamedObject> AssetManagerBase::LoadSubAsset(const Type* type, const std::string& refPath, const std::string& assetName,
                                                Ptr<Object> retainer, AssetLogType logType) {
  return m_assetProvider ? m_assetProvider->LoadAsset(*type, refPath, assetName, retainer, logType) : nullptr;
}

Task<Ptr<NamedObject>> AssetManagerBase::LoadAssetAsync(const Type* type, std::string refPath, Ptr<Object> retainer,
                                                        AssetLogType logType) {
  std::string name = AssetPaths::ExtractAssetName(refPath);
  return LoadSubAssetAsync(type, std::move(refPath), std::move(name), retainer, logType);
}

Task<Ptr<NamedObject>> AssetManagerBase::LoadSubAssetAsync(const Type* type, std::string refPath, std::string assetName,
                                                           Ptr<Object> retainer, AssetLogType logType) {
  if (!m_assetProvider) return FinishedTask(Ptr<NamedObject>());
  return m_assetProvider->LoadAssetAsync(*type, std::move(refPath), std::move(assetName), retainer, logType);
}

Ptr<NamedObject> AssetManagerBase::LoadAssetByGUID(const Type* type, Guid guid, const std::string& assetName, Ptr<Object> retainer) {
  const std::string* path = m_assetProvider ? m_assetProvider->GetRefPath(guid) : nullptr;
  return path == nullptr ? nullptr : LoadSubAsset(type, *path, assetName, retainer);
}

Task<Ptr<NamedObject>> AssetManagerBase::LoadAssetByGUIDAsync(const Type* type, Guid guid, std::string assetName,
                                                              Ptr<Object> retainer) {
  const std::string* path = m_assetProvider ? m_assetProvider->GetRefPath(guid) : nullptr;
  if (path == nullptr) return FinishedTask(Ptr<NamedObject>());
  return LoadSubAssetAsync(type, *path, std::move(assetName), retainer);
}

Ptr<GameObject> AssetManagerBase::InstantiatePrefab(const std::string& refPath, Ptr<Object> retainer, Ptr<Transform> parent,
                                                    AssetLogType logType) {
  const Ptr<GameObject> original = LoadAsset<GameObject>(refPath, retainer, logType);
  return original ? DoInstantiate(original, parent) : nullptr;
}

Task<Ptr<GameObject>> AssetManagerBase::InstantiatePrefabAsync(std::string refPath, Ptr<Object> retainer, Ptr<Transform> parent,
                                                               AssetLogType logType) {
  const Ref<AssetManagerBase> self(this);
  try {
    const Ptr<GameObject> original = co_await LoadAssetAsync<GameObject>(std::move(refPath), retainer, logType);
    co_return original ? self->DoInstantiate(original, parent) : nullptr;
  } catch (const std::exception&) {
    Debug::LogTool::LogError("Asset", "Exception occurred: " + DescribeCurrentError());
  }
  co_return nullptr;
}

Ptr<GameObject> AssetManagerBase::DoInstantiate(Ptr<GameObject> original, Ptr<Transform> parent) {
  if (!original) return nullptr;
  const Ptr<GameObject> instance = Instantiate(original, parent);
  RetainAsset(original, instance);
  return instance;
}

std::optional<std::string> AssetManagerBase::GetBytes(const std::string& refPath, AssetLogType logType) {
  const Ptr<TextAsset> asset = Cast<TextAsset>(LoadSubAsset(&TypeOf<TextAsset>(), refPath, "", nullptr, logType));
  if (!asset) return std::nullopt;
  return KeyedFile::DecodeBytes(asset->text(), CalculateHash(asset->name()));
}

std::optional<std::string> AssetManagerBase::LoadRawText(const std::string& pathWithExt, AssetLogType logType) {
  return m_assetProvider ? m_assetProvider->LoadRawBytes(pathWithExt, logType) : std::nullopt;
}

void AssetManagerBase::RetainAsset(Ptr<NamedObject> asset, Ptr<Object> retainer) {
  if (m_assetProvider) m_assetProvider->RetainAsset(asset, retainer);
}
void AssetManagerBase::ReleaseAsset(Ptr<NamedObject> asset, Ptr<Object> retainer) {
  if (m_assetProvider) m_assetProvider->ReleaseAsset(asset, retainer);
}
void AssetManagerBase::ReleaseRetainer(Ptr<Object> retainer) {
  if (m_assetProvider) m_assetProvider->ReleaseRetainer(retainer);
}
void AssetManagerBase::CollectAssets() {
  if (m_assetProvider) m_assetProvider->CollectAssets();
}

std::string AssetManagerBase::FullVersion() const {
  return Format("{0}.{1}", VersionInfo.AppVersion.value_or(""), VersionInfo.PatchVersion);
}

void AssetManagerBase::CleanPatch() {
  if (!PatchRoot().empty()) ClearDirectory(PatchRoot());
  if (!m_patchinfoPath.empty()) fs::remove(m_patchinfoPath);
  VersionInfo.PatchVersion = 0;
  VersionInfo.PatchChecksum = "";
  SaveVersionInfo();
}

void AssetManagerBase::CleanPatchCache() { ClearDirectory(m_patchCachePath); }

void AssetManagerBase::ClearDirectory(const std::string& path) {
  fs::remove_all(path);
  fs::create_directories(path);
}

std::string AssetManagerBase::GetWritablePath(const std::string& relativePath) {
  const std::string root = Native::IO::GetWritablePath();
  return relativePath.empty() ? root : root + "/" + relativePath;
}
std::string AssetManagerBase::GetTempWritablePath(const std::string& relativePath) {
  return Native::HostFolders::temporaryCache + "/" + relativePath;
}

std::optional<std::string> AssetManagerBase::TryGetAccountWritablePath(const std::string& relativePath) {
  const std::string account = Instance() ? Instance()->AccountID() : "";
  if (account.empty()) return std::nullopt;
  return GetWritablePath(relativePath.empty() ? account : account + "/" + relativePath);
}
std::optional<std::string> AssetManagerBase::TryMakeAccountWritablePath(const std::string& relativePath) {
  std::optional<std::string> path = TryGetAccountWritablePath(relativePath);
  std::error_code error;
  if (path) fs::create_directories(fs::path(*path).parent_path(), error);
  return error ? std::nullopt : path;
}

std::string AssetManagerBase::GetI18nPart() { return I18nPart(getLanguage ? getLanguage() : ""); }
std::string AssetManagerBase::GetFallBackI18nPart(const std::string& fallback) {
  const std::string configured = Instance() ? Instance()->ConstConfig.FallbackLanguage : "";
  return I18nPart(configured.empty() ? fallback : configured);
}

void AssetManagerBase::WriteString(const std::string& path, const std::string& data, uint32_t keyHash) {
  KeyedFile::WriteString(path, data, keyHash);
}
std::optional<std::string> AssetManagerBase::ReadString(const std::string& path, uint32_t keyHash) {
  return KeyedFile::ReadString(path, keyHash);
}

std::string AssetManager::AccountID() const { return getAccountId ? getAccountId() : ""; }

Ptr<NamedObject> AssetHelper::LoadAssetByGUID(const Type& type, Guid guid, Ptr<Object> retainer) {
  const auto manager = AssetManagerBase::Instance();
  return manager ? manager->LoadAssetByGUID(&type, guid, "", retainer) : nullptr;
}
Task<Ptr<NamedObject>> AssetHelper::LoadAssetByGUIDAsync(const Type& type, Guid guid, Ptr<Object> retainer) {
  const auto manager = AssetManagerBase::Instance();
  return manager ? manager->LoadAssetByGUIDAsync(&type, guid, "", retainer) : FinishedTask(Ptr<NamedObject>());
}
Ptr<GameObject> AssetHelper::InstantiatePrefab(const std::string& path, Ptr<Object> retainer, AssetLogType logType) {
  const auto manager = AssetManagerBase::Instance();
  return manager ? manager->InstantiatePrefab(path, retainer, nullptr, logType) : nullptr;
}
std::string AssetHelper::GetString(const std::string& refPath) {
  const auto manager = AssetManagerBase::Instance();
  return manager ? manager->GetString(refPath).value_or("") : "";
}
void AssetHelper::ReleaseAsset(Ptr<NamedObject> asset, Ptr<Object> retainer) {
  if (const auto manager = AssetManagerBase::Instance()) manager->ReleaseAsset(asset, retainer);
}
void AssetHelper::ReleaseRetainer(Ptr<Object> retainer) {
  if (const auto manager = AssetManagerBase::Instance()) manager->ReleaseRetainer(retainer);
}

}  // namespace zarn::Moxa::Asset
