/*
 * Answers what scripts ask about the client: platform-dependent values, a description of the
 * device and app, and the active save slot. Config tables are searched by name below
 * BoxSimpleConfig and remembered; the platform lookups read the one called "PlatformConfig",
 * through its columns Tag, Mobile and PC. On init both singletons attach their script behaviours.
 */
#include "host/values/config_data_manager.h"

#include <algorithm>

#include "engine/core/data_writer.h"
#include "framework/asset/asset_manager.h"
#include "framework/asset/record_file.h"
#include "framework/extension/util.h"
#include "framework/native/host_info.h"
#include "framework/text_hash.h"
#include "host/script/js_util.h"
#include "host/utility/trans_query.h"

namespace zarn {

using Moxa::Asset::AssetManagerBase;

std::optional<PlatformCriteria::Entry> PlatformCriteria::Preset() const {
  // The order of this list is the priority, not the order of the entries: if entries hold Unknown,
  // then Android, and the running platform has none, Android is taken.
  for (const Moxa::Platform wanted : {Moxa::Criteria::RuntimePlatform, Moxa::Platform::Android, Moxa::Platform::Unknown}) {
    const auto found =
        std::find_if(entries.begin(), entries.end(), [&](const Entry& entry) { return entry.Platform == wanted; });
    if (found != entries.end()) return *found;
  }
  return std::nullopt;
}

void ConfigDataManager::InitSingleton() {
  m_mapSimpleConfig.clear();
  Js::JsUtil::AddJsBehaviourWithScript(&gameObject(), "Manager/TsConfigDataManager");
}

Ptr<SimpleConfig> ConfigDataManager::GetSimpleConfig(const std::string& name) {
  const auto known = m_mapSimpleConfig.find(name);
  // A remembered pointer that has become null counts as unknown, so the table is searched again
  // and its place in the map overwritten.
  if (known != m_mapSimpleConfig.end() && known->second) return known->second;
  const auto found = TransQuery::Query<SimpleConfig>(BoxSimpleConfig, name);
  // Only hits are kept, so a table that appears below the box later can still be found.
  if (found) m_mapSimpleConfig[name] = found;
  return found;
}

std::string ConfigDataManager::GetPlatformVal(const std::string& tag) {
  const auto table = GetSimpleConfig("PlatformConfig");
  const int32_t row = table ? table->GetRowIndex("Tag", tag) : -1;
  return row < 0 ? "" : table->GetCellStr(row, "Mobile");
}

std::string ConfigDataManager::FindCounterpart(const std::string& val, const std::string& column) {
  const auto table = GetSimpleConfig("PlatformConfig");
  for (int32_t row = 0; table && row < table->RowCount(); ++row) {
    // Either column may match, so a value already in the wanted form returns itself: with Mobile
    // "a" and PC "b", the column Mobile gives "a" for both. The first matching row wins.
    if (table->GetCellStr(row, "Mobile") == val || table->GetCellStr(row, "PC") == val)
      return table->GetCellStr(row, column);
  }
  return "";
}

std::string ConfigDataManager::ReplaceToPlatformVal(const std::string& val) { return FindCounterpart(val, "Mobile"); }
std::string ConfigDataManager::ReplaceToConfigVal(const std::string& val) { return FindCounterpart(val, "PC"); }

bool ConfigDataManager::PlatformTagHasMember(const std::string& tag, const std::string& val) {
  const auto table = GetSimpleConfig("PlatformConfig");
  const int32_t row = table ? table->GetRowIndex("Tag", tag) : -1;
  if (row < 0) return false;
  // The whole row is compared, the Tag cell included, so a tag counts as a member of itself.
  const std::vector<std::string> cells = table->GetRowAll(row);
  return std::find(cells.begin(), cells.end(), val) != cells.end();
}

Json ConfigDataManager::ClientBasicInfo() const {
  const auto assets = AssetManagerBase::Instance();
  Json info;
  info.Set("appId", assets->ConstConfig.AppId);
  info.Set("appKey", assets->ConstConfig.AppKey);
  info.Set("device", Moxa::Native::HostInfo::deviceModel);
  info.Set("deviceId", Moxa::Native::HostInfo::deviceId);
  // Enums go out as numbers, here 12 for MobilexAndroid and 20 for Android.
  info.Set("terminalType", static_cast<int32_t>(TerminalType()));
  info.Set("osType", static_cast<int32_t>(OsType()));
  info.Set("channel", std::to_string(Moxa::Native::HostInfo::publisher));
  info.Set("clientVersion", assets->FullVersion());
  return info;
}

std::string ConfigDataManager::TerminalTypeStr() { return EnumName(TerminalType()); }
std::string ConfigDataManager::OsTypeStr() { return EnumName(OsType()); }

void ConfigDataManager::SaveDebugGameConstConfig() const {
  Json config = DataWriter().Write(AssetManagerBase::Instance()->ConstConfig);
  config.Remove("AppKey");
  AssetManagerBase::WriteString(AssetManagerBase::GetWritablePath("DebugGameConstConfig"), config.Write(2), 0);
}

int32_t ConfigDataManager::GetActiveArchiveSlot() {
  try {
    const auto path = AssetManagerBase::TryGetAccountWritablePath("PlayerData");
    const auto text = path ? Moxa::Asset::RecordFile::Read(*path, Moxa::Util::Salt()) : std::nullopt;
    if (!text) return 1;
    // Slots start at 1: a stored 0 or -3 becomes 1, while 3 stays.
    return std::max(1, Json::Parse(*text)["ActiveArchive"].ToInt(1));
  } catch (const Error&) {
    return 1;
  }
}

void DataSaveManager::InitSingleton() { Js::JsUtil::AddJsBehaviourWithScript(&gameObject(), "Manager/TsDataSaveManager"); }

}  // namespace zarn
